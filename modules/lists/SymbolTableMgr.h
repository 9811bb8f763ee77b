#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Guarded.h"

class CSymbolIndex;

struct CodeAndExchange {
    CString code;
    CString exchange;  // the suffix; empty when the text has none
};

// SymbolQuery: the conditions of a search.
struct SymbolQuery {
    CString text;                  // the start of a code or ID, or a part of a name; empty: everything
    std::vector<int> exchanges;    // searched in this order; empty: all, in the user's order
    std::vector<int> symbolTypes;  // empty: any
    int limit = 0;                 // 0: none
};

// Finds symbols and their attributes by what a user types. Any thread may use it.
// A copy is the same table, which a worker can keep for as long as it needs.
class CSymbolTableMgr {
public:
    // Splits at the last "."; a leading one is no separator.
    static CodeAndExchange GetSymbolAndExchID(cstr id);

    // An ID, a code with its exchange's suffix, or a bare code, which is tried on the default exchanges.
    // Null when it is unknown.
    SharedAttr LookUpSymbol(cstr symbol, cstr exchange = "") const;
    // False, and `out` as it was, for an unknown symbol and for a field that it lacks.
    bool LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const;
    bool LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const;

    // Matches of the code, by exchange and code; then those of the name, the closest first.
    std::vector<SharedAttr> Search(const SymbolQuery& query) const;
    // Symbols have been added, renamed or removed.
    void RebuildSymbolTable();

    // Default exchanges: their symbols need no suffix. Without any, every exchange is one.
    void SetDefaultExchanges(std::vector<int> exchanges);
    void LoadDefExchOrder(std::vector<int> exchanges);  // the user's order; exchanges that are not named come last
    bool IsDefaultExchange(int exchange) const;
    CString GetDefaultExchange(cstr code) const;         // the suffix that a bare code gets; empty: none
    CString HandleDefaultExchangeSymbol(cstr id) const;  // without its suffix when the code alone finds it

    // Exchanges as texts
    static CString FindExchID(int exchange);         // suffix of the exchange; empty: unknown
    static int FindExchNumber(cstr suffixOrName);    // 0: unknown
    static CString MapExchIDsToExchName(cstr list);  // "1,3" -> "TW,TF"

    // Exchanges that the login grants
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
        Guarded<std::shared_ptr<const CSymbolIndex>> index;  // made by the first search
    };

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

// "1,2,3" -> its numbers
std::vector<int> ParseExchangeList(cstr list);
