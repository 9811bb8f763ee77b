// What CDealMgr knows of symbols.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"

// Tries two spellings of the ID for each exchange and returns the directory's own ID for the first
// product of the wanted type. With an empty market, all exchanges are tried in directory order, so
// a code listed on two of them gives the earlier one. Empty if nothing fits.
CString CDealMgr::GetSymbolFullID(cstr code, cstr market, int symbolType)
{
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        if (!market.empty() && !EqualsNoCase(market, exchange.suffix))
            continue;
        for (cstr id : {CString(code + "." + exchange.suffix), NyDGetKeloID(exchange.number, code)}) {
            if (const SharedAttr attr = NyDGetBaseAttr(id); attr && attr->type == symbolType)
                return attr->id;
        }
    }
    return {};
}

CString CDealMgr::GetTradeSymbolName(cstr id, int symbolType)
{
    const SharedAttr attr = NyDGetTradeSymbolInfo2(id);
    return attr && attr->type == symbolType ? attr->name : CString();
}

CDealMgr::Hedge CDealMgr::CanHedge(cstr product, const AccInfo& account)
{
    const SharedAttr attr = NyDGetTradeSymbolInfo2(product);
    // The comparison relies on the numeric order of SubType: values above Fund are excluded.
    if (!attr || attr->type != SymbolType::Stock || attr->subType > SubType::Fund || !account.mayOrderSecurities)
        return NoDayTrade;
    return account.hasCredit ? AlsoSellFirst : BuyFirstOnly;
}
