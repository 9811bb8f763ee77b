/*
 * Gives a trade view an order bar of its own when the layout has none, and handles the messages
 * that concern it. OnInitDialog decides once whether m_bar exists; code that needs a bar later
 * falls back to the host's if it doesn't. OnTradeFrame takes a new footer and a ticket to be sent
 * itself, but hands a single order to the host. An order from another window first gets an
 * account, then a status and trade date, and is only then checked, because AcceptIncomingOrder
 * builds on PrepareIncomingOrder and that on FillOrderAccount.
 */
#include "trade/orderentry/ViewTrade.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/SendOrders.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/layout/VeltAppProp.h"

namespace {

constexpr UINT IDD_EMPTY_VIEW = 401;
constexpr UINT IDS_ADD_ALL_THE_SAME = 37464;  // 是否新增委託單?

const MadeByName<CViewTrade> securitiesByName{"CViewTrade"};
const MadeByName<CViewTradeFutOpt> derivativesByName{"CViewTradeFutOpt"};

}  // namespace

// A derived view that maps WM_TRADE_FRAME to its own handler, as CViewTradeM does, has to call
// OnTradeFrame for the codes it leaves over.
const MessageMap CViewTrade::s_messages{&CViewStrategyBaseFooter::s_messages,
                                        {
                                            {WM_TRADE_FRAME, &CViewTrade::OnTradeFrame},
                                        }};

CViewTrade::CViewTrade()
    : CViewTrade(IDD_EMPTY_VIEW, TRADE_TYPE::Securities)
{
}

CViewTrade::CViewTrade(UINT templateId, int trade)
    : CViewStrategyBaseFooter(templateId)
    , m_trade(trade)
{
}

CViewTrade::~CViewTrade() = default;

CViewTradeFutOpt::CViewTradeFutOpt()
    : CViewTrade(IDD_EMPTY_VIEW, TRADE_TYPE::Futures)
{
}

bool CViewTrade::ShowOrderInTradeBar(const COrder& order)
{
    return GetTradeBar() && GetTradeBar()->ShowOrder(order);
}

// An order that already has an account keeps it. The fields are written only after an account is
// found, so a failure leaves the order as it was.
bool CViewTrade::FillOrderAccount(COrder& order, int accountKind)
{
    if (!order.accountId.empty())
        return true;
    // CDealHelper takes the account that the user chose last, or else his default account, or else the only one.
    // Otherwise the order gets no account.
    CDealHelper helper(accountKind, [] {});
    helper.EnableDeal(order.serviceId, true);
    const std::optional<AccInfo> account = helper.GetAccount();
    if (!account)
        return false;
    order.serviceId = helper.GetTSID();
    order.accountId = account->accountId;
    order.accountText = account->displayText;
    return true;
}

bool CViewTrade::PrepareIncomingOrder(COrder& order)
{
    if (!FillOrderAccount(order, COrderUtil::AccountKindOf(order.dealType)))
        return false;
    order.status = OrderStatus::BeingChecked;
    DealMgr()->GetOrderTDate(&order);
    const CActReportConfig* config = GetActReportConfig(DealMgr()->GetActServiceTSID());
    // Without a configuration the exchange stays as it is, and the order still counts as prepared.
    if (config && order.dealType == NyT_DEAL::SubBrokerage)
        config->ResolveExchange(order, true);
    return true;
}

bool CViewTrade::AcceptIncomingOrder(COrder& order)
{
    if (!PrepareIncomingOrder(order))
        return false;
    const ORDER_CHECK_ERROR error = order.IsValid();
    return error == ORDER_VALID
           || AskUser(this, COrderUtil::OrderCheckErrorString(error, order.FormatSymbolString()) + "\n\n"
                                + LoadString(IDS_ADD_ALL_THE_SAME));
}

int CViewTrade::SendBarOrder(COrderTicket ticket)
{
    // Sending can destroy this view, so its handle is kept in a local variable and tested before
    // any member is used again. The result comes from `sent`, which outlives the view.
    const HWND self = m_hWnd;
    const TradeSend sent = SendTradeOrders(std::move(ticket), this);
    if (sent.accepted > 0 && IsWindow(self) && GetVeltViewFace())
        GetVeltViewFace()->ShowQueryView(sent.orders);
    return sent.handed;
}

void CViewTrade::EnableDeal(cstr tsid, bool isOn)
{
    if (m_bar)
        m_bar->GetActiveTradeDlgDealHelper()->EnableDeal(tsid, isOn);
}

// A bar taller than the area gives a rectangle whose top lies below its bottom;
// CViewTradeM::LayOut corrects that.
CRect CViewTrade::GetRoomBelowBar() const
{
    CRect room = GetAreaAboveFooter();
    room.top += m_bar ? m_bar->GetMinMaxSize().cy : 0;
    return room;
}

BOOL CViewTrade::OnInitDialog()
{
    CViewStrategyBaseFooter::OnInitDialog();
    const CVeltAppProp* layout = GetVeltViewFace() ? GetVeltViewFace()->FindTradePaneView(this) : nullptr;
    auto bar = std::make_unique<CTradeBar>();
    // The test for a missing layout must come first: it also covers a missing host, which the last
    // condition dereferences. A bar that fails here is destroyed on return, so m_bar is either
    // empty or set up.
    if (!layout || layout->HasTradeBar()
        || !SetupTradeBar(GetVeltViewFace()->GetActiveTradePaneName(this), bar.get(), this, true))
        return TRUE;
    m_bar = std::move(bar);
    m_bar->EnableHandOver();
    m_bar->ChangeTrade(m_trade);
    m_bar->EnableIndicator(IsIndicatorEnabled());
    m_bar->MoveWindow({0, 0, GetClientRect().right, m_bar->GetMinMaxSize().cy});
    SetResize(m_bar.get(), SZ_TOP_LEFT, SZ_TOP_RIGHT);
    return TRUE;
}

LRESULT CViewTrade::OnTradeFrame(WPARAM code, LPARAM value)
{
    if (static_cast<int>(code) == TradeFrame::FooterChanged) {
        LoadFooter(static_cast<int>(value));
        RecalcLayout();
        return 1;
    }
    // The array holds only a pointer to the sender's order. That suffices because SendMessage
    // returns after the order has been handled; a posted message would find the array gone.
    if (static_cast<int>(code) == TradeFrame::HandOverOrder) {
        // The host finds the multi-order view of the order's market, which may be in another group of views.
        const OrderArray orders{FromParam<COrder>(value)};
        auto* host = dynamic_cast<CWnd*>(GetVeltViewFace());
        return host ? host->SendMessage(WM_TRADE_FRAME, TradeFrame::HandOverOrders, ToParam(&orders)) : 0;
    }
    // The ticket is moved out of the sender's object, which must not use its content afterwards.
    return static_cast<int>(code) == TradeFrame::SendOrders ? SendBarOrder(std::move(*FromParam<COrderTicket>(value)))
                                                            : 0;
}

CTradeBar* CViewTrade::GetTradeBar() const
{
    return m_bar ? m_bar.get() : GetVeltViewFace() ? GetVeltViewFace()->GetTradeBar() : nullptr;
}
