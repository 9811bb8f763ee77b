#pragma once

#include "modules/lists/ListID.h"
#include "modules/records/StockKey.h"
#include "platform/core/Array.h"
#include "platform/core/Guarded.h"

#include <unordered_map>

// CStockList: a pane's working copy of a symbol list, made by CStockMgrUtil::CreateStockList. The pane subscribes to
// quotes by RequestQuotes, reads them by LoadQuotes, and asks OnDataNotify which rows an event concerns. Positions
// count symbols, not separators. For a position outside the list the functions return an empty result.
class CStockList {
public:
    // A separator line between the symbols of a user's list.
    struct Separator {
        int position = 0;  // index in the list, counting symbols and separators
        CString text;
    };

    enum class Place { Before, After };

    explicit CStockList(CVELSymbolListMgr& lists);
    CStockList(const CStockList&) = delete;
    virtual ~CStockList();

    // Loads the list and keeps the records of symbols that are still in it. Returns false, with the list empty, when
    // the ID names no list.
    virtual bool Setup(const CListID& id);
    bool Reload() { return Setup(CListID(m_id)); }
    // IsCurrent returns false if the list's definition has changed since it was loaded, such as its name or its
    // symbols.
    bool IsCurrent() const;
    // SetActive tells the list whether its pane is visible. A ranking is not updated while the pane is hidden.
    virtual void SetActive(bool /*active*/) {}

    const CListID& GetListID() const { return m_id; }
    cstr GetName() const { return m_source.name; }
    int GetCount() const { return static_cast<int>(m_items.size()); }
    cstr GetSymbolID(int position) const;
    CString GetSymbolCode(int position) const;  // the ID without the exchange's suffix
    CString GetSymbolName(int position) const { return GetStockAttr(position).GetName(); }
    CString GetSpotID(int position) const { return GetStockAttr(position).GetSpotID(); }
    CString GetSymbolListIDs() const;  // the IDs of all symbols, joined with ","
    int FindSymbol(cstr id) const;     // first position; -1: not in the list
    std::vector<Separator> GetSeparators() const;

    // Returns the attributes of the symbol at `position`. They are empty for a symbol that the market does not know,
    // and GetStockKey returns null for it.
    CStockAttr GetStockAttr(int position) const;
    CStockKey* GetStockKey(int position) const;  // null before LoadQuotes
    // Returns a field that needs no quote, as text, for each of these symbols.
    std::vector<CString> GetExtendAttrs(int field, const CUIntArray& positions) const;

    // Subscribes to the quotes of the symbols at the positions in `subset`; null means all symbols. Replaces the former
    // subscription; an empty `subset` ends it.
    bool RequestQuotes(const CUIntArray* subset = nullptr);
    void LoadQuotes(const CUIntArray* subset = nullptr);
    void UpdateData() const;   // makes the quote module send an update event for each symbol
    void ClearBuffer() const;  // makes the quote module fetch the history and tables of all symbols again

    // OnDataNotify returns 0 if the event does not concern the list. For an event about one symbol it returns
    // MAKELONG(1, the symbol's first position), otherwise 1. It appends the positions concerned to `rows`, and the
    // owner then passes the event to the records of these rows. After an event about a group or a ranking, the owner
    // calls IsCurrent or loads the list anew.
    virtual int OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows = nullptr);

    // True for a user's own list that nobody else has changed since it was loaded. Only then do the editing functions
    // work. SaveSymbolList stores the list and tells the other panes.
    bool CanEdit() const;
    bool InsertSymbol(int position, Place place, cstr symbol);
    bool ReplaceSymbol(int position, cstr symbol);
    bool DeleteSymbol(int position);
    bool SwapSymbols(int position, int other);
    void SaveSymbolList();

protected:
    // Source: the definition of a list. `entries` holds its symbols and separators in their order.
    struct Source {
        CString id;
        CString name;
        std::vector<CString> entries;
        bool operator==(const Source&) const = default;
    };

    // Reads the list's definition anew; nullopt when the list's ID names no list.
    virtual std::optional<Source> ReadSource() const;
    bool Load();

    CVELSymbolListMgr& m_lists;
    CListID m_id;

private:
    struct Item {
        CString id;
        int entry = 0;  // the symbol's index in Source::entries, where separators count, too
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

// A stock list behind a lock, for panes whose worker threads read it.
using CSyncStockList = Guarded<std::unique_ptr<CStockList>>;
