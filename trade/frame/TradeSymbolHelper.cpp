#include "trade/frame/TradeSymbolHelper.h"

#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/windows/Cursor.h"
#include "services/Session.h"
#include "trade/frame/QuoteOrders.h"

namespace {
constexpr UINT IDCUR_ORDER_HAND = 999;
}

bool CTradePaneBase::IsSupportedSymbol(cstr id) const
{
    return CanTradeSymbol(GetTSID(), id);
}

CString CTradePaneBase::GetTSID() const
{
    return DealMgr()->GetActServiceTSID();
}

bool CTradeSymbolHelper::HandleSymbol(const CStockKey* symbol, int field, OrderClick click)
{
    if (!IsQuoteDataFlowing() || !symbol || !IsOrderQuoteField(field))
        return false;
    const std::optional<TradedSymbol> traded = FindTradedSymbol(m_pane.GetTSID(), *symbol);
    if (!traded || !m_pane.IsSupportedSymbol(traded->id))
        return false;
    m_aimedPrice.PointAt(*symbol, field);
    if (click == OrderClick::Hover) {
        ShowOrderCursor();
        return true;
    }
    const UINT command = QuoteFieldToCommand(field);
    const char clicked = SideOfCommand(command);
    const char side =
        clicked == NyT_BS::None ? m_pane.GetDefaultSide() : COrderUtil::GetTradeSetBS(traded->dealType, clicked);
    m_pane.FillOrder(BuildOrder(m_pane.GetTSID(), *traded, command, side, m_aimedPrice.GetAimed()), click);
    return true;
}

void ShowOrderCursor()
{
    SetCursor(LoadCursor(IDCUR_ORDER_HAND));
}
