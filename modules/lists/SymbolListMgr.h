#pragma once

#include "modules/lists/ListID.h"
#include "modules/lists/SymbolTableMgr.h"
#include "platform/core/Files.h"

#include <set>

// A list of the user, or the holdings of an account.
struct CSymbolList {
    static constexpr int MAX_NAME_LENGTH = 62;  // longest name of a list, in bytes of Big5

    // A separator line is stored among the symbols, as a text with ":" at its end.
    static bool IsSeparator(cstr entry) { return entry.Contains(":"); }
    // Reads entries such as "2330.TW,separator:". Cuts a name that is too long; without a name the ID is used.
    static CSymbolList FromTexts(cstr id, cstr name, cstr entries);
    static CString MakeSeparator(cstr text);
    static CString SeparatorText(cstr entry);

    CString GetDispName() const;  // the name; with "(系統)" behind it for lists that came with the program
    std::vector<CString> GetSymbols() const;  // without the separators
    bool operator==(const CSymbolList&) const = default;

    CString id;
    CString name;
    std::vector<CString> entries;
    bool isSystem = false;
};

// The user's lists, the lists of holdings and the market's groups. For the main thread only. Returned references and
// pointers are valid until the next change.
class CVELSymbolListMgr {
public:
    // Init reads the user's lists from his folder. A new user gets the lists that come with the program;
    // `firstSymbols`, if there are any, then replace the symbols of the first list.
    void Init(const Path& userDataFolder, std::vector<CString> firstSymbols = {});
    void UpdateVELSymbolList();  // reads the lists again, without telling the panes

    CSymbolTableMgr& GetSymbolTableMgr() { return m_table; }
    const CSymbolTableMgr& GetSymbolTableMgr() const { return m_table; }

    // SetUseUserDefExch sets the exchanges whose symbols can be typed without a suffix: those in `own` if `useOwn` is
    // true, else those that the login has granted.
    void SetUseUserDefExch(bool useOwn, std::vector<int> own);
    void ReLoadDefaultExch();

    // Returns the lists of holdings for ListType::Holdings, the user's own lists for User and Default.
    const std::vector<CSymbolList>& GetLists(ListType type = ListType::User) const;
    const CSymbolList* FindList(cstr id, ListType type = ListType::User) const;
    int GetDefaultListIdx() const;                                            // -1 when there are no lists
    CString GetSymbolListIDs(cstr id, ListType type = ListType::User) const;  // the list's symbols, joined with ","

    // Changes the user's lists. Every change is saved at once. Positions count separators, too.
    bool AddSymbolList(cstr id, cstr name, cstr entries);  // false when the ID exists
    // AddLists adds imported lists. A list gets a new ID if its ID is already in use. Fails, and adds none, when there
    // would be more than ImportLimits.h allows.
    Result<> AddLists(std::vector<CSymbolList> lists);
    void SetLists(std::vector<CSymbolList> lists, cstr defaultId);
    bool SetEntries(cstr id, std::vector<CString> entries);
    bool InsertSymbolList(cstr id, int position, cstr entry);  // `position` may be the number of entries, to append
    bool ReplaceSymbolList(cstr id, int position, cstr entry);
    bool DeleteSymbolList(cstr id, int position);
    bool SwapSymbolList(cstr id, int position, int other);
    static CString NewListID();

    // SaveSymbolList tells all panes what an edit has changed: the symbols in a list, or which lists there are. Call it
    // after editing.
    enum class Changed { Symbols, Lists };
    void SaveSymbolList(Changed changed = Changed::Symbols);
    static constexpr const char* LIST_COUNT_CHANGED = "ListCntChange";  // the notice's text for Changed::Lists

    // Makes the lists of holdings: one with the holdings of all accounts, then one for each account.
    void UpdateTSLogin(cstr tsid, bool isLoggedIn);
    void LoadTSList();
    static CString HoldingsListID(int accountKind, cstr accountId);
    // Symbols that one account, or all accounts of a kind, hold; joined with ",".
    static CString GetTSSymbolLists(cstr tsid, int accountKind, cstr accountId = "");

    // Returns the market's categories, each with its groups. `groupClass` is a GroupClass. FindGroup takes "category"
    // or "category,group" as `id`.
    const std::vector<SymbolGroup>& GetGroups(int groupClass) const;
    const SymbolGroup* FindGroup(int groupClass, cstr id) const;
    std::optional<CString> GetGroupName(int groupClass, cstr id) const;
    void UpdateGroupType(int groupClass) { m_groups.erase(groupClass); }

    // Returns the symbol's new ID if it has moved from the old to the new exchange, else `id`.
    CString ReplaceSymbolListExchID(cstr id, cstr oldSuffix, cstr newSuffix) const;

    const Path& GetFolder() const { return m_folder; }

private:
    Path File() const { return m_folder / "SymbolList.xml"; }
    void Store();
    template <class Edit>
    bool EditEntries(cstr id, Edit edit);

    CSymbolTableMgr m_table;
    Path m_folder;
    std::vector<CString> m_firstSymbols;
    std::vector<CSymbolList> m_lists;
    CString m_defaultId;
    bool m_isUnsaved = false;  // true: the last edit is not in the file, so reading the file again would lose it
    std::optional<std::vector<int>> m_ownDefaultExchanges;
    std::set<CString> m_tradeServices;
    std::vector<CSymbolList> m_holdings;
    mutable std::map<int, std::vector<SymbolGroup>> m_groups;  // the market's categories and groups, by GroupClass
};
