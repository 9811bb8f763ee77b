/*
 * Collects the user's orders and fills of a symbol as marks, account by account, and runs named
 * queries whose answer goes to a frame window. Marks are given out only while m_isAllowed is set
 * and the trade connection is in. Changes of that permission, and notices of the active service,
 * make the registered windows ask again through WM_TRADE_CENTER_CHANGED.
 */
#include "modules/trade/logic/TradeCenter.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

void AddMarks(const NyTP_QUERYORDER_RECORD& order, cstr tradeCode, std::vector<OrderMark>& marks)
{
    const bool hasTwoLegs = !order.product2.empty();
    const int leg = order.product == tradeCode ? 0 : 1;
    const char side = COrderUtil::SideOf(leg == 0 ? order.side : order.side2);
    // An order with two legs gets no mark of its own, only its fills, each at the price of the leg
    // that has `tradeCode`.
    if (!hasTwoLegs)
        marks.push_back({OrderMark::Order, side, order.qtyOrdered, order.qtyMatched, order.qtyCancelled,
                         order.priceType, order.price, COrderUtil::ConvertTime(order.createDate, order.createTime)});
    for (const NyTP_QUERYMATCH_RECORD& fill : FillsOf(order))
        marks.push_back({OrderMark::Fill, side, fill.quantity, fill.quantity, 0, NyT_PT::Limit,
                         hasTwoLegs ? fill.legPrices[leg] : fill.price,
                         COrderUtil::ConvertTime(fill.matchDate, fill.matchTime)});
}

}  // namespace

void CTradeCenter::SetQueryData(BOOL isAllowed)
{
    m_isAllowed = isAllowed;
    m_windows.Send(WM_TRADE_CENTER_CHANGED, 0, 0);
}

std::map<CString, std::vector<OrderMark>> CTradeCenter::GetOrderMarks(cstr symbol) const
{
    if (!m_isAllowed || DealMgr()->TradeConnState() != ConnState::In)
        return {};
    const CString tradeCode = NyDGetTradeID(symbol);
    if (tradeCode.empty())
        return {};
    // The trading date comes from the symbol's quote, not from the computer's clock.
    const int day = NyDGetQuote(NyDGetSymbol(symbol)).quote.tradingDate;

    std::map<CString, std::vector<OrderMark>> byAccount;
    for (const AccInfo& account : DealMgr()->GetAccounts()) {
        std::vector<OrderMark> marks;
        for (const NyTP_QUERYORDER_RECORD& order : NyTPGet_QueryAll(DealMgr()->GetTSObject(), account, {tradeCode})) {
            if (StageOf(order) != OrderStage::Refused && order.tradeDate == day)
                AddMarks(order, tradeCode, marks);
        }
        // Stable, so that an order stays before its own fill when both have the same time;
        // AddMarks adds them in this sequence.
        std::ranges::stable_sort(marks, {}, &OrderMark::time);
        if (!marks.empty())
            byAccount[account.accountId] = std::move(marks);
    }
    return byAccount;
}

BOOL CTradeCenter::QueryGenAPIMenuDB(HWND frame, cstr name, std::vector<CString> parameters, int accountKind,
                                     CString& problem)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts();
    const auto account = std::ranges::find_if(
        accounts, [&](const AccInfo& known) { return accountKind == AccountKind::Any || known.kind == accountKind; });
    const TSRequestPtr request = NyTPRequest_MIXQueryData(DealMgr()->GetTSObject(), name, std::move(parameters));
    // The test for end() must come first, since SetAccountInfo dereferences `account`.
    if (account == accounts.end() || !request || request->SetAccountInfo(*account) < 0) {
        problem = COrderUtil::OrderCheckErrorString(ORDER_NO_ACCOUNT);
        return FALSE;
    }

    const TSResultPtr result = DealMgr()->HandleRequest(request);
    const std::optional<CString> xml = result ? NyTPResult_MIXQueryData(*result) : std::nullopt;
    if (!xml) {
        // `result` may be null here, as well as present but without XML.
        problem = CDealMgr::GetErrorText(result.get());
        return FALSE;
    }
    // Lives on the stack. SendMessage returns after the frame has handled it, so the frame must
    // not keep the pointer.
    const WebFunctionAnswer answer{name, *xml};
    SendMessage(frame, WM_ORDER_RESULTS, OrderResultKind::WebFunction, reinterpret_cast<LPARAM>(&answer));
    return TRUE;
}

void CTradeCenter::OnAccountsChanged()
{
    // Can turn the permission off but never on: after a logout, SetQueryData(TRUE) has to be
    // called again. The windows are told even if nothing changed.
    SetQueryData(m_isAllowed && DealMgr()->TradeConnState() == ConnState::In);
}

void CTradeCenter::OnTradeNotice(const TradeNotice& notice)
{
    if (m_isAllowed && notice.tsid == DealMgr()->GetActServiceTSID())
        m_windows.Send(WM_TRADE_CENTER_CHANGED, 0, 0);
}
