#pragma once

#include "modules/lists/ListID.h"
#include "modules/lists/SymbolTableMgr.h"
#include "platform/core/Files.h"

#include <set>

// A list of the user, or the holdings of an account.
struct CSymbolList {
    static constexpr int MAX_NAME_LENGTH = 62;  // Big5 bytes

    // A line that parts the symbols is kept among them, with a ":" at its end.
    static bool IsSeparator(cstr entry) { return entry.Contains(":"); }
    // Reads "2330.TW,separator:". A name that is too long is cut; without a name the ID stands for it.
    static CSymbolList FromTexts(cstr id, cstr name, cstr entries);
    static CString MakeSeparator(cstr text);
    static CString SeparatorText(cstr entry);

    CString GetDispName() const;              // tells system lists from the user's
    std::vector<CString> GetSymbols() const;  // without the separators
    bool operator==(const CSymbolList&) const = default;

    CString id;
    CString name;
    std::vector<CString> entries;
    bool isSystem = false;
};

// The user's lists, the holdings lists and the market's groups. For the main thread.
// References and pointers that it answers last until its next change.
class CVELSymbolListMgr {
public:
    // Reads the lists of a user; may be repeated. `firstSymbols` replace those of a new user's first list.
    void Init(const Path& userDataFolder, std::vector<CString> firstSymbols = {});
    void UpdateVELSymbolList();  // reads them again, and tells nobody

    CSymbolTableMgr& GetSymbolTableMgr() { return m_table; }
    const CSymbolTableMgr& GetSymbolTableMgr() const { return m_table; }

    // Default exchanges: the user's own, or else those of the login.
    void SetUseUserDefExch(bool useOwn, std::vector<int> own);
    void ReLoadDefaultExch();

    // Lists; `type` is Default, User or Holdings.
    const std::vector<CSymbolList>& GetLists(ListType type = ListType::User) const;
    const CSymbolList* FindList(cstr id, ListType type = ListType::User) const;
    int GetDefaultListIdx() const;                                            // -1 without any list
    CString GetSymbolListIDs(cstr id, ListType type = ListType::User) const;  // the list's symbols, joined with ","

    // Editing the user's lists. Every change is written at once. Positions count separators.
    bool AddSymbolList(cstr id, cstr name, cstr entries);  // false when the ID exists
    void AddLists(std::vector<CSymbolList> lists);         // a list whose ID exists gets a new ID
    void SetLists(std::vector<CSymbolList> lists, cstr defaultId);
    bool SetEntries(cstr id, std::vector<CString> entries);
    bool InsertSymbolList(cstr id, int position, cstr entry);  // before the position, which may be the end
    bool ReplaceSymbolList(cstr id, int position, cstr entry);
    bool DeleteSymbolList(cstr id, int position);
    bool SwapSymbolList(cstr id, int position, int other);
    static CString NewListID();

    // Ends an edit: every pane hears of it.
    enum class Changed { Symbols, Lists };
    void SaveSymbolList(Changed changed = Changed::Symbols);
    static constexpr const char* LIST_COUNT_CHANGED = "ListCntChange";  // the notice's text for Changed::Lists

    // Holdings: one list of all, then one an account.
    void UpdateTSLogin(cstr tsid, bool isLoggedIn);
    void LoadTSList();
    static CString HoldingsListID(int accountKind, cstr accountId);
    // Symbols that one account, or all accounts of a kind, hold; joined with ",".
    static CString GetTSSymbolLists(cstr tsid, int accountKind, cstr accountId = "");

    // Groups, by GroupClass; `id` is "category" or "category,group".
    const std::vector<SymbolGroup>& GetGroups(int groupClass) const;
    const SymbolGroup* FindGroup(int groupClass, cstr id) const;
    std::optional<CString> GetGroupName(int groupClass, cstr id) const;
    void UpdateGroupType(int groupClass) { m_groups.erase(groupClass); }

    // Follows a symbol that has moved to another exchange. A symbol that is still listed on the old one stays.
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
    bool m_isUnsaved = false;  // the last write failed: reading again would lose the edit
    std::optional<std::vector<int>> m_ownDefaultExchanges;
    std::set<CString> m_tradeServices;
    std::vector<CSymbolList> m_holdings;
    mutable std::map<int, std::vector<SymbolGroup>> m_groups;  // read at first use
};
