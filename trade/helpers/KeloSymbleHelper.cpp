#include "app/StockMgrUtil.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "trade/helpers/KeloHelper.h"

namespace {

class CKeloSymbleHelperImp final : public IKeloSymbleHelper {
public:
    std::optional<CString> LookUpSymbolString(int field, cstr symbol, cstr exchange) const override
    {
        CString text;
        return GetStockMgr()->LookUpSymbolGetString(field, symbol, exchange, text) ? std::optional(text) : std::nullopt;
    }
    CString GetStockFieldString(int field, cstr symbol) const override
    {
        CString text;
        CStaticKey::GetFieldString(symbol, field, text);
        return text;
    }
    CString GetSymbolFullID(cstr code, cstr market, int symbolType) const override
    {
        return CDealMgr::GetSymbolFullID(code, market, symbolType);
    }
    CString GetTradeSymbolName(cstr symbol, int symbolType) const override
    {
        return CDealMgr::GetTradeSymbolName(symbol, symbolType);
    }
    CString GetDisplayID(cstr symbol) const override
    {
        const CStaticKey key(symbol);
        return !key.IsKnown() ? symbol : key.GetReadID().empty() ? key.GetID() : key.GetReadID();
    }

    int GetVolUnit(int dealType, int tradeType, cstr symbol) const override
    {
        return COrderUtil::GetVolUnit(dealType, tradeType, symbol);
    }
    CString GetVolUnitTypeString(int dealType, int tradeType, cstr symbol) const override
    {
        return CTradeFormatUtil::GetVolUnitTypeString({.dealType = dealType, .tradeType = tradeType, .prodId = symbol});
    }
    int GetMaxVol(int dealType, int tradeType, cstr symbol) const override
    {
        return COrder{.dealType = dealType, .tradeType = tradeType, .prodId = symbol}.GetMaxVol();
    }
    std::optional<CString> CheckDisposalStock(cstr symbol) const override
    {
        return DealMgr()->CheckDisposalStock2(symbol);
    }
};

}  // namespace

IKeloSymbleHelper& GetKeloSymbleHelper()
{
    static CKeloSymbleHelperImp helper;
    return helper;
}
