#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Guarded.h"

class CSymbolIndex;

struct CodeAndExchange {
    CString code;
    CString exchange;  // the part behind the last ".", such as "TW"; empty: there is no "."
};

// SymbolQuery: the conditions of a search.
struct SymbolQuery {
    CString text;                  // the start of a code or ID, or a part of a name; empty: everything
    std::vector<int> exchanges;    // searched in this order; empty: all, in the user's order
    std::vector<int> symbolTypes;  // empty: all types
    int limit = 0;                 // maximum number of results; 0: no limit
};

// Finds symbols and their attributes from what a user types. Any thread may use it. Copies share the same table, so a
// worker thread can keep its own copy.
class CSymbolTableMgr {
public:
    // Splits at the last "."; a leading one is no separator.
    static CodeAndExchange GetSymbolAndExchID(cstr id);

    // Returns the attributes of a symbol; null if it is unknown. `symbol` is an ID, or a code that is looked up on
    // `exchange`, or else on the default exchanges.
    SharedAttr LookUpSymbol(cstr symbol, cstr exchange = "") const;
    // Sets `out` to the symbol's value for the field. Returns false, and leaves `out` unchanged, when the symbol is
    // unknown or has no such value.
    bool LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const;
    bool LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const;
    // Sets `id` to the one symbol of this name. Returns false, and leaves `id` unchanged, if there is none or several.
    bool LookUpNameGetSymbolID(cstr name, CString& id) const;

    // Returns the symbols that fit the query. Those whose code matches come first, sorted by exchange and code; then
    // those whose name matches, the shortest name first.
    std::vector<SharedAttr> Search(const SymbolQuery& query) const;
    // Makes the next search read all symbols again. To be called after symbols were added, renamed or removed.
    void RebuildSymbolTable();

    // Sets the exchanges whose symbols can be typed without a suffix. An empty list means all exchanges.
    void SetDefaultExchanges(std::vector<int> exchanges);
    void LoadDefExchOrder(std::vector<int> exchanges);  // sets the order of exchanges in searches; all others come last
    bool IsDefaultExchange(int exchange) const;
    // Suffix of the exchange on which a code without suffix is found; empty: not found
    CString GetDefaultExchange(cstr code) const;
    CString HandleDefaultExchangeSymbol(cstr id) const;  // removes the suffix when the code alone finds the same symbol

    // Exchanges as texts
    static CString FindExchID(int exchange);         // suffix of the exchange; empty: unknown
    static int FindExchNumber(cstr suffixOrName);    // 0: unknown
    static CString MapExchIDsToExchName(cstr list);  // "1,3" -> "TW,TF"

    // Reads the exchanges that the login grants.
    void InitAuthorizedExch();
    bool IsAuthorizedExch(cstr suffixOrName) const;

private:
    struct Exchanges {
        std::vector<int> defaults;
        std::vector<int> order;
        std::vector<int> authorized;
    };

    std::vector<ExchangeInfo> ExchangesInOrder() const;
    bool IsAuthorized(int exchange) const;
    std::shared_ptr<const CSymbolIndex> Index() const;

    struct State {
        Guarded<Exchanges> exchanges;
        Guarded<std::shared_ptr<const CSymbolIndex>> index;  // all symbols, for searching; null before the first search
    };

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

// Reads numbers such as "1,2,3".
std::vector<int> ParseExchangeList(cstr list);
