#pragma once

#include "modules/lists/ListID.h"
#include "modules/records/StockKey.h"
#include "platform/core/Array.h"
#include "platform/core/Guarded.h"

#include <unordered_map>

// A pane's working copy of a symbol list. Made by CStockMgrUtil::CreateStockList; the pane then subscribes
// (RequestQuotes), fills the records (LoadQuotes) and asks OnDataNotify which rows an event concerns.
// Positions count symbols only. One outside the list gives an empty answer.
class CStockList {
public:
    // A line that parts the symbols of a user's list.
    struct Separator {
        int position = 0;  // its place in the list with its separators
        CString text;
    };

    enum class Place { Before, After };

    explicit CStockList(CVELSymbolListMgr& lists);
    CStockList(const CStockList&) = delete;
    virtual ~CStockList();

    // Loads the list, keeping the records of symbols that stay. False, and empty, when the ID names nothing.
    virtual bool Setup(const CListID& id);
    bool Reload() { return Setup(CListID(m_id)); }
    // False when the list that it was made from has changed since.
    bool IsCurrent() const;
    // Lists that follow a source need not do so while their pane is hidden.
    virtual void SetActive(bool /*active*/) {}

    const CListID& GetListID() const { return m_id; }
    cstr GetName() const { return m_source.name; }
    int GetCount() const { return static_cast<int>(m_items.size()); }
    cstr GetSymbolID(int position) const;
    CString GetSymbolListIDs() const;  // all, joined with ","
    int FindSymbol(cstr id) const;     // first position; -1: not in the list
    std::vector<Separator> GetSeparators() const;

    // The attributes of a symbol that the market does not know are empty, and its record stays null.
    CStockAttr GetStockAttr(int position) const;
    CStockKey* GetStockKey(int position) const;  // null before LoadQuotes

    // `subset` holds positions; null means all. A new subscription replaces the last; an empty one ends it.
    bool RequestQuotes(const CUIntArray* subset = nullptr);
    void LoadQuotes(const CUIntArray* subset = nullptr);
    void UpdateData() const;  // has all symbols announced again

    // 0 when the event does not concern the list. For an event of one symbol (first position << 16) + 1, and the
    // owner lets the record of each row digest it. Positions are appended to `rows`.
    // After an event of a group or a ranking, the owner asks IsCurrent or reads the list anew.
    virtual int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr);

    // Editing, for a user's list that is current. SaveSymbolList tells the other panes.
    bool CanEdit() const;
    bool InsertSymbol(int position, Place place, cstr symbol);
    bool ReplaceSymbol(int position, cstr symbol);
    bool DeleteSymbol(int position);
    bool SwapSymbols(int position, int other);
    void SaveSymbolList();

protected:
    // What a list is made from.
    struct Source {
        CString id;
        CString name;
        std::vector<CString> entries;
        bool operator==(const Source&) const = default;
    };

    // Reads the source as it is now; nullopt when the list's ID names nothing.
    virtual std::optional<Source> ReadSource() const;
    bool Load();

    CVELSymbolListMgr& m_lists;
    CListID m_id;

private:
    struct Item {
        CString id;
        int entry = 0;  // index of the source's entry
        SharedAttr attr;
        std::unique_ptr<CStockKey> symbol;
    };

    const Item* ItemAt(int position) const;
    std::vector<int> PositionsOf(const CUIntArray* subset) const;
    void BuildSymbolTable();
    int OnSymbolEvent(const NyDNotify& notice, CUIntArray* rows) const;
    int OnAttributesChanged(int event, const NyDNotify& notice, CUIntArray* rows);
    bool IsMyGroup(const GroupDetail& changed) const;

    Source m_source;
    std::vector<Item> m_items;
    std::unordered_map<SymbolHandle, std::vector<int>> m_positions;
    int m_subscription = 0;
};

// For a pane whose workers read its list.
using CSyncStockList = Guarded<std::unique_ptr<CStockList>>;
