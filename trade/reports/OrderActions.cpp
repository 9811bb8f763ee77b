/*
 * Judges which commands an order allows, and sends the change or cancellation that the user picks.
 * IsOffered looks at one order's action flags, deal type and quantities and changes nothing.
 * RunOrderCommand works on its own copy of the orders and logs the start and end around
 * PrepareAndSend. From there a cancellation goes straight to the gate, while a change first passes
 * through a modal dialog. Nothing is sent unless COrderGate::Admit returns a ticket.
 */
#include "trade/reports/OrderActions.h"

#include "app/OrderEntryInterface.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/windows/SeenPicture.h"
#include "trade/frame/SendOrders.h"
#include "ui/trade/OrderModify.h"

namespace {

constexpr UINT IDS_TICK_AN_ORDER = 37462;  // 請勾選委託單

bool IsSimulated()
{
    return DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated);
}

// True if the order's quantity can be reduced. The broker never allows an increase, so at least two units must be left.
bool CanChangeQuantity(const COrder& order)
{
    // With a step of 1,000, an order of 5,000 with 3,000 matched has 2,000 left and passes. With
    // 4,000 matched, only 1,000 is left, which could only be cancelled, so the command is refused.
    if (!(order.actionFlags & ActionFlag::ChangeQuantity) || order.curVol - order.matchVol <= order.GetVolStep())
        return false;
    // Only securities accounts need the further checks. For them the symbol must be valid, and
    // emerging stocks are refused while trading is simulated.
    return COrderUtil::AccountKindOf(order.dealType) != AccountKind::Securities
           || (COrderUtil::IsValidSymbol(order.prodId) && !(IsSimulated() && order.dealType == NyT_DEAL::Emerging));
}

bool CanChangePrice(const COrder& order)
{
    switch (COrderUtil::AccountKindOf(order.dealType)) {
    case AccountKind::Futures:
        // Futures accounts go by the Cancel flag here, not by ChangePrice. An AgencyShort order
        // must also have the condition RestOfDay.
        return (order.actionFlags & ActionFlag::Cancel)
               && (order.orderType != NyT_OT::AgencyShort || order.cond == NyT_COND::RestOfDay);
    case AccountKind::SubBrokerage: return false;
    default:
        return (order.actionFlags & ActionFlag::ChangePrice) && order.tradeType != NyT_TT::OddAfterHours
               && order.tradeType != NyT_TT::FixedPrice && order.priceType != NyT_PT::Market
               && DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::StockPricesCanChange)
               && COrderUtil::IsValidSymbol(order.prodId);
    }
}

using Press = CSeenPicture::Times;

void AskForChange(CWnd& owner, UINT command, COrder& order, const std::function<void(const Press& press)>& send)
{
    // The base class reference lets one lambda serve all three dialog classes. The temporary
    // dialog lives until the call of `ask` ends, so it is still there when `send` asks it for its
    // press.
    const auto ask = [&](COrderModify&& dialog) {
        dialog.m_nModifyType = command == RowCommand::ChangePrice ? COrderModify::Price : COrderModify::Quantity;
        // The press that counts is the one in the dialog, not the earlier click on the row, which
        // may be long past by now.
        dialog.DoModalThen([&] { send(dialog.GetPress()); });
    };
    switch (COrderUtil::AccountKindOf(order.dealType)) {
    case AccountKind::Futures: return ask(COrderModifyFutOpt(order, &owner));
    case AccountKind::SubBrokerage: return ask(COrderModify(order, &owner));
    default: return ask(COrderModifyStock(order, &owner));
    }
}

int AuthOf(UINT command, const COrder& order)
{
    const bool isDerivative = COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
    switch (command) {
    case RowCommand::ChangeQuantity: return AUTH_OPTION::ChangeQuantity;
    case RowCommand::ChangePrice:
        // The separate permission applies only to simulated trading outside futures accounts. A
        // futures price change needs ChangePrice in both cases.
        return !isDerivative && IsSimulated() ? AUTH_OPTION::ChangeStockPrice : AUTH_OPTION::ChangePrice;
    case RowCommand::CancelOverseas: return AUTH_OPTION::CancelOverseas;
    default: return AUTH_OPTION::Cancel;
    }
}

void PrepareAndSend(CWnd& owner, UINT command, std::vector<COrder>& orders, std::span<const CRect> shownAt)
{
    const bool isChange = command == RowCommand::ChangeQuantity || command == RowCommand::ChangePrice;
    const auto admit = [&](const Press& press) {
        // Must stay in scope until Admit returns, so that the gate works with the times of this
        // press.
        const CSeenPicture picture(press);
        return isChange ? COrderGate::Admit(owner, CTradeUtility::ArrayOf(orders), AuthOf(command, orders[0]), {},
                                            // The user has already confirmed the new price or quantity in its dialog,
                                            // so he is asked again only in case of doubt.
                                            COrderGate::Asks::InDoubt)
                        : COrderGate::Admit(owner, CTradeUtility::ArrayOf(orders), AuthOf(command, orders[0]), shownAt);
    };
    // The handle is copied because the owner may be destroyed while a dialog is open. After that
    // `owner` must not be touched, so IsWindow is asked before each use.
    const auto send = [&, ownerHandle = owner.GetSafeHwnd()](const Press& press) {
        if (!IsWindow(ownerHandle))
            return;
        std::optional<COrderTicket> ticket = admit(press);
        const TradeSend done = ticket ? SendTradeOrders(std::move(*ticket), nullptr) : TradeSend();
        // Sending can take the owner away too, hence the second check. The order entry is told
        // only if at least one order was accepted.
        if (IOrderEntry* entry = done.accepted > 0 && IsWindow(ownerHandle) ? GetOrderEntry(&owner) : nullptr)
            entry->ShowSentOrders(orders);
    };
    // A cancellation has no dialog, so it uses the times of the current press. A change of several
    // orders does nothing.
    if (!isChange)
        send(CSeenPicture::GetTimes());
    else if (orders.size() == 1)
        AskForChange(owner, command, orders[0], send);
}

}  // namespace

bool IsOffered(UINT command, const COrder& order)
{
    const bool canCancel = (order.actionFlags & ActionFlag::Cancel) != 0;
    switch (command) {
    case RowCommand::Cancel: return canCancel;
    // Offered only where the plain cancellation is not, so a row never has both.
    case RowCommand::CancelOverseas: return !canCancel && (order.actionFlags & ActionFlag::CancelOverseas);
    case RowCommand::ChangeQuantity: return CanChangeQuantity(order);
    case RowCommand::ChangePrice: return CanChangePrice(order);
    case RowCommand::Quota: return order.dealType == NyT_DEAL::Securities;
    default: return command == RowCommand::Detail && order.dealType != NyT_DEAL::SubBrokerage;
    }
}

void RunOrderCommand(CWnd& owner, UINT command, std::vector<COrder> orders, const std::vector<CRect>& shownAt)
{
    // Later steps read orders[0], so an empty list must end here.
    if (orders.empty()) {
        ShowMessageBoxById(&owner, IDS_TICK_AN_ORDER);
        return;
    }
    const CString process = CTradeFormatUtil::GetProcessString(command);
    CVelLogMgr log;
    log.WriteProcStart(process);
    PrepareAndSend(owner, command, orders, shownAt);
    log.WriteProcEnd(process);
}
