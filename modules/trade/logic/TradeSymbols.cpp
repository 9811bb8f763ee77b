// What CDealMgr knows of symbols.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"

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

CString CDealMgr::GetTfxNID(cstr id)
{
    return COrderUtil::ConvertSymbol(id, NyT_DEAL::Futures).id;
}

BOOL CDealMgr::IsInGroup(cstr id, int attribute, cstr group, cstr key)
{
    const SharedAttr attr = NyDGetBaseAttr(id);
    if (!attr || !attr->extended.contains(attribute))
        return FALSE;
    return std::ranges::any_of(Split(attr->extended.at(attribute), ';'),
                               [&](cstr entry) { return EqualsNoCase(entry, key + "=" + group); });
}

CDealMgr::Hedge CDealMgr::CanHedge(cstr product, const AccInfo& account)
{
    const SharedAttr attr = NyDGetTradeSymbolInfo2(product);
    if (!attr || attr->type != SymbolType::Stock || attr->subType > SubType::Fund || !account.mayOrderSecurities)
        return NoDayTrade;
    return account.hasCredit ? AlsoSellFirst : BuyFirstOnly;
}
