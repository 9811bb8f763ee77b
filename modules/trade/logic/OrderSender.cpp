#include "modules/trade/logic/OrderSender.h"

#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/quotes/Directory.h"
#include "modules/trade/RequestTracker.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/core/ScopeExit.h"
#include "platform/resources/Resources.h"

#include <random>
#include <set>

const MessageMap COrderSender::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_TRADE_REQUEST_DONE, &COrderSender::OnLookUpDone},
                                              {WM_TIMER, &COrderSender::OnRetry},
                                              {WM_TRADE_NOTICE, &COrderSender::OnTradeNotice},
                                          }};

namespace {

constexpr UINT IDS_NOTHING_TO_REDUCE = 21125;  // 已成交 %s，剩餘 %s，無法減為 %s
constexpr UINT IDS_UNCONFIRMED = 21127;        // 券商未確認這筆委託：%s
constexpr UINT IDS_TOO_LATE = 21128;        // 確認期間交易時段已結束，本次並未送出，請重新下單
constexpr UINT IDS_LOGGED_IN_ANEW = 21129;  // 確認期間系統重新登入，本次並未送出，請重新操作
constexpr int longestWaitSecs = 120;        // longer than any request to a broker waits for its answer
constexpr int longestAskingSecs = 3;        // how long a press waits for news of an earlier order
constexpr UINT retryTimer = 1;

int ProxySideOf(char side)
{
    if (side == NyT_BS::Buy)
        return NyTP_Side::Buy;
    return side == NyT_BS::Sell ? NyTP_Side::Sell : NyTP_Side::None;
}

OrderArray Those(const OrderArray& orders, std::initializer_list<SendState> states)
{
    OrderArray found;
    std::ranges::copy_if(orders, std::back_inserter(found),
                         [&](const COrder* order) { return std::ranges::count(states, order->sendState) > 0; });
    return found;
}

WPARAM ResultKindOf(OrderAction action, const OrderArray& orders)
{
    if (action != OrderAction::New)
        return OrderResultKind::Change;
    return orders.size() == 1 ? OrderResultKind::OneNew : OrderResultKind::SeveralNew;
}

// Raises the order's total quantity by what has been filled meanwhile. So the part that stays open is as large as the
// user has asked for.
void KeepRestAsAsked(COrder* order)
{
    const int filledBefore = order->matchVol;
    COrderUtil::TakeNewFills(*order);
    order->vol += order->matchVol - filledBefore;
}

// The first of the user's limits that the order breaks; empty: none. With a new price, the open part of an order is
// checked like a new order.
CString FindBreachOf(const CTradeSafeSetting& limits, COrder order, OrderAction action)
{
    if (action == OrderAction::Price && order.curVol > 0)
        order.vol = order.curVol - order.matchVol;
    return action == OrderAction::New || action == OrderAction::Price ? limits.FindBreach(order) : CString();
}

void TakeResult(COrder& order, const NyTP_ORDER_RESULT& result, OrderAction action)
{
    const CString said = IsUnanswered(order.sendState) ? order.resultText : CString();
    order.ResetNewOrderResData();
    order.sendState = result.state;
    order.resultCode = result.code;
    order.resultText = result.text;
    if (IsUnanswered(result.state)) {
        // `result.text`: an error of the whole answer. A server in front of the broker may have made it, such as that
        // it is busy, and then the order can stand all the same.
        if (!result.text.empty())
            order.resultText = Format(LoadString(IDS_UNCONFIRMED), result.text);
        else
            order.resultText = said.empty() ? COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED) : said;
    } else if (result.state == SendState::Accepted) {
        order.status |= OrderStatus::Accepted;
        order.orderNo = result.orderNo;
        order.oid = result.oid;
        // isPreOrder: the market may have closed between the sending and the broker's answer.
        if (result.order)
            order.isPreOrder = result.order->isPreOrder;
    } else {
        order.status |= OrderStatus::Refused;
        order.actionFlags |= ActionFlag::Failed;
        if (order.resultText.empty())
            CDealMgr::XferErrorCode(result.code, order.resultText);
    }
    OrdersUnderWay().Settle(order, action, std::chrono::steady_clock::now());

    constexpr const char* outcomes[] = {"not sent", "refused", "accepted", "no answer", "not listed"};
    TradeLog().Info("Order {} {} {} {} x {} at {}: {} {} {}", order.cid, order.accountId, order.bs, order.prodId,
                    order.vol, order.price, outcomes[static_cast<int>(result.state)], result.orderNo, result.code);
}

}  // namespace

// One call of Send, with its arguments.
struct COrderSender::Sending {
    OrderAction GetAction() const { return *COrderUtil::ActionOf(auth); }

    const OrderArray& orders;
    const int auth;
    const HWND owner, resultWnd;
    IOrderPrompts& prompts;
    const OrderCheck& check;
    int turn = 0;
    bool wasHandedOver = false;  // true: at least one order may have reached the broker
};

COrderSender::COrderSender(const CDealMgr& deals, HWND manager)
    : m_deals(deals)
    , m_manager(manager)
{
}

COrderSender::~COrderSender()
{
    for (const auto& [cookie, lookUp] : m_lookUps)
        lookUp.request->Cancel();
}

bool COrderSender::Send(const OrderArray& orders, int auth, HWND owner, HWND resultWnd, IOrderPrompts& prompts,
                        bool confirm, const OrderCheck& check)
{
    Sending sending{orders, auth, owner, resultWnd, prompts, check};
    if (!IsSound(sending))
        return false;
    // `turn`: how many calls of Send are waiting inside each other, this one included. The earlier ones can return only
    // after this one.
    sending.turn = m_underWay + 1;
    const ScopedValue underWay(m_underWay, sending.turn);
    confirm ? AskAndDeliver(sending) : Deliver(sending);
    return sending.wasHandedOver;
}

// A random number, so that it differs from the CIDs of earlier runs and of other machines.
CString COrderSender::NewCid()
{
    static std::random_device random;
    return fmt::format("{:08X}{:08X}", random(), random());
}

void COrderSender::WithdrawConfirmations()
{
    std::exchange(m_confirmations, {}).request_stop();
}

void COrderSender::OnLookUpDone(WPARAM, LPARAM cookie)
{
    auto entry = m_lookUps.extract(cookie);
    const TSResultPtr result = entry ? entry.mapped().request->GetResult() : nullptr;
    if (!result)
        return;
    LookUp& lookUp = entry.mapped();
    TakeLookUp(lookUp, NyTPResult_Order(*result).value());
    std::erase_if(lookUp.orders, [](const COrder& order) { return !IsUnanswered(order.sendState); });
    if (!lookUp.orders.empty())
        LookUpLater(std::move(lookUp.orders), lookUp.action, lookUp.resultWnd);
}

// Tells everybody what a look-up has found, and writes it into the look-up's orders.
void COrderSender::TakeLookUp(LookUp& lookUp, std::vector<NyTP_ORDER_RESULT> found)
{
    OrderArray orders;
    for (std::size_t i = 0; i < found.size(); ++i) {
        COrder& order = lookUp.orders[i];
        if (lookUp.action == OrderAction::Price && OrdersUnderWay().IsPriceReplaced(order)) {
            order.sendState = SendState::NotSent;  // ends the look-up, and takes back that there was no answer
            OrdersUnderWay().Settle(order, lookUp.action, std::chrono::steady_clock::now());
            orders.push_back(&order);
            continue;
        }
        if (found[i].state == SendState::Unknown && order.sendState == SendState::Missing)
            continue;  // the broker can't be asked just now
        const bool hasNews = found[i].state != order.sendState || !lookUp.isRepeated;
        if (lookUp.action != OrderAction::New && found[i].state == SendState::Refused)
            found[i].text = COrderUtil::OrderCheckErrorString(ORDER_NOT_CHANGEABLE);
        TakeResult(order, found[i], lookUp.action);
        if (hasNews)
            orders.push_back(&order);
    }
    if (orders.empty())
        return;
    if (lookUp.action == OrderAction::New)
        OrdersUnderWay().Save();
    TradeHub()->AskViewsToQuery();
    const OrderArray settled = Those(orders, {SendState::NotSent, SendState::Refused, SendState::Accepted});
    TradeHub()->SendNotifyWndMsg(WM_ORDERS_SETTLED, 0, ToParam(&settled));
    if (lookUp.action != OrderAction::New)
        return ReportFailures(orders, lookUp.action);
    const HWND manager = m_manager;
    TellOthers(orders);
    ReportFailures(orders, OrderAction::New);
    if (lookUp.resultWnd != manager)
        ::SendMessage(lookUp.resultWnd, WM_ORDER_RESULTS, ResultKindOf(OrderAction::New, orders),
                      reinterpret_cast<LPARAM>(&orders));
}

void COrderSender::OnRetry(UINT_PTR)
{
    if (VELSGetConnState() == ConnState::UnderWay)
        return;  // waits and tries again: the accounts may come back when the session is renewed
    KillTimer(retryTimer);
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    for (auto& [request, action, orders, resultWnd, isRepeated] : std::exchange(m_toRetry, {})) {
        std::erase_if(orders, [&](const COrder& order) { return !CanBeLookedUp(order); });
        const auto past = std::ranges::stable_partition(orders, [&](const COrder& order) { return !IsPast(order); });
        LookUp ended{nullptr, action, {past.begin(), past.end()}, resultWnd, isRepeated};
        orders.erase(past.begin(), past.end());
        // A stored order that stayed unknown after its day would be locked for good.
        TakeLookUp(ended, {ended.orders.size(), {SendState::Missing}});
        if (!orders.empty())
            StartLookUp(CTradeUtility::ArrayOf(orders), action, resultWnd, true);
    }
}

void COrderSender::OnTradeNotice()
{
    constexpr UINT gatheringMs = 50;  // reports often come several at a time
    SetTimer(retryTimer, gatheringMs);
}

bool COrderSender::IsSound(const Sending& sending) const
{
    if (sending.auth == AUTH_OPTION::ChangeQuantity)
        std::ranges::for_each(sending.orders, KeepRestAsAsked);
    std::optional<CString> problem = FindProblem(sending.orders, sending.auth);
    if (!problem && sending.check)
        problem = sending.check();
    if (problem)
        sending.prompts.ShowProblem(*problem, FromHandle(sending.owner));
    return !problem;
}

std::optional<CString> COrderSender::FindProblem(const OrderArray& orders, int auth) const
{
    const CTradePriceSetting* settings = m_deals.GetTradeSetting();
    for (const COrder* order : orders) {
        ORDER_CHECK_ERROR error = order->IsValid(auth);
        const bool isOfOneService = m_deals.GetTSObject(order->serviceId) == m_deals.GetTSObject(orders[0]->serviceId);
        if (error == ORDER_VALID && (!FindAccount(*order) || !isOfOneService))
            error = ORDER_NO_ACCOUNT;
        CString breach;
        if (error == ORDER_VALID && settings)
            breach = FindBreachOf(settings->safety, *order, *COrderUtil::ActionOf(auth));
        if (!breach.empty())
            return COrderUtil::OrderCheckErrorString(ORDER_UNSAFE, order->FormatSymbolString()) + "\n" + breach;
        if (error != ORDER_VALID)
            return COrderUtil::OrderCheckErrorString(error, order->FormatSymbolString());
        const auto text = [&](int quantity) { return CTradeFormatUtil::FormatQuantity(*order, quantity); };
        if (auth == AUTH_OPTION::ChangeQuantity && order->curVol > 0 && order->vol >= order->curVol)
            return Format(LoadString(IDS_NOTHING_TO_REDUCE), text(order->matchVol),
                          text(order->curVol - order->matchVol), text(order->vol - order->matchVol));
    }
    return std::nullopt;
}

std::vector<std::pair<int, bool>> COrderSender::FindOpenings(const OrderArray& orders) const
{
    std::vector<std::pair<int, bool>> openings;
    for (const COrder* order : orders) {
        COrder dated = *order;
        m_deals.GetOrderTDate(&dated);
        openings.emplace_back(dated.marketDay, dated.isPreOrder);
    }
    return openings;
}

void COrderSender::AskAndDeliver(Sending& sending)
{
    const OrderArray& orders = sending.orders;
    const std::stop_token withdrawn = m_confirmations.get_token();
    bool hasAgreed = false;
    sending.prompts.Confirm(orders, sending.GetAction(), FromHandle(sending.owner), withdrawn,
                            [&, asked = FindOpenings(orders)] {
                                if (withdrawn.stop_requested())
                                    return;
                                hasAgreed = true;
                                const bool isInTime =
                                    std::ranges::equal(FindOpenings(orders), asked, std::ranges::less_equal());
                                if (sending.GetAction() == OrderAction::New && !isInTime)
                                    sending.prompts.ShowProblem(LoadString(IDS_TOO_LATE), FromHandle(sending.owner));
                                else if (IsSound(sending))
                                    Deliver(sending);
                            });
    // Shows nothing after a logout: the next user must not see these orders.
    if (!hasAgreed && withdrawn.stop_requested() && VELSGetConnState() != ConnState::Out)
        TakeResults(sending, {orders.size(), {.text = LoadString(IDS_LOGGED_IN_ANEW)}});
}

void COrderSender::StartAsNew(const OrderArray& orders) const
{
    for (COrder* order : orders) {
        m_deals.GetOrderTDate(order);
        // Each sending has its own CID, by which it is found at the broker. Only a ticket has given it one already.
        if (!OrdersUnderWay().IsUnderWay(*order))
            order->cid = NewCid();
        order->orderNo.clear();  // forgets the numbers that the broker gave when the order was sent before
        order->oid.clear();
        order->orderKey.clear();
        order->sendState = SendState::Unknown;  // locks the order: messages are handled while we wait for the answer
    }
}

// The order's account by service, id and kind, if it is logged in now.
std::optional<NyTP_ACCOUNT_INFO> COrderSender::FindAccount(const COrder& order) const
{
    ITSObject* service = m_deals.GetTSObject(order.serviceId);
    NyTP_ACCOUNT_INFO account;
    const bool isFound = service && service->GetState() == ConnState::In
                         && CDealMgr::BuildRequestAccInfo(service, account, order.accountId, order.sourceCode,
                                                          COrderUtil::AccountKindOf(order.dealType));
    const bool mayOrder =
        account.mayOrderSecurities || account.mayOrderFutures || account.kind == AccountKind::SubBrokerage;
    return isFound && mayOrder ? std::optional(account) : std::nullopt;
}

NyTP_ORDER_ROW COrderSender::RowOf(const COrder& order) const
{
    const auto [side, side2] = order.GetLegSides();
    NyTP_ORDER_ROW row{{
        .tradeType = COrderUtil::Transform(order.GetTradeType()),
        .orderType = order.orderType,
        .product = NyDGetTradeID(order.prodId),
        .product2 = order.HasTwoLegs() ? NyDGetTradeID(order.prodId2) : CString(),
        .side = ProxySideOf(side),
        .side2 = ProxySideOf(side2),
        .priceType = order.priceType,
        .price = order.price,
        .offset = order.offset,
        .cond = order.cond == ' ' ? static_cast<char>(NyT_COND::RestOfDay) : order.cond,
        .tradeDate = order.tradeDate,
        .isPreOrder = order.isPreOrder,
        .orderNo = order.orderNo,
        .oid = order.oid,
        .cid = order.cid,
        .brokerId = order.brokerId,
        .payType = order.payType,
        .currency = order.currencyCode,
    }};
    row.account = FindAccount(order).value_or(NyTP_ACCOUNT_INFO());
    row.qtyShares = row.newQty = order.vol;
    row.qtyOrdered = order.curVol + order.cancelVol;
    row.qtyCurrent = order.curVol;
    row.qtyMatched = order.matchVol;
    row.newPrice = order.price;
    return row;
}

// Sends the orders. Takes the results as soon as the answer comes, even if a later sending keeps this function from
// returning.
void COrderSender::Deliver(Sending& sending)
{
    const OrderArray& orders = sending.orders;
    const OrderAction action = sending.GetAction();
    // If another sending has begun while the user was asked, it can return only after this one. So this one gets the
    // higher number.
    const ScopedValue within(m_underWay, m_underWay > sending.turn ? m_underWay + 1 : sending.turn);
    const auto pointer = sending.owner ? std::optional(CRestingPointer()) : std::nullopt;
    for (COrder* order : orders)
        order->pointerAtSending = pointer;
    if (action == OrderAction::New)
        StartAsNew(orders);
    OrdersUnderWay().Leave(orders, action, std::chrono::steady_clock::now());

    NyTP_ORDER_INFO info{action};
    for (const COrder* order : orders)
        info.rows.push_back(RowOf(*order));
    CRequestTracker tracker;
    const TSRequestPtr request = NyTPRequest_Order(m_deals.GetTSObject(orders[0]->serviceId), info);
    if (!request || !tracker.Init() || request->Call(tracker.GetNotifyParam()) < 0)
        return TakeResults(sending, {orders.size(), {SendState::NotSent, TradeError::Failed}});

    bool isTaken = false;
    const auto takeAnswer = [&] {
        if (const TSResultPtr result = request->GetResult(); result && !std::exchange(isTaken, true))
            TakeResults(sending, NyTPResult_Order(*result).value());
    };
    int status = 0;
    tracker.Wait(*request, longestWaitSecs, &status, takeAnswer);
    takeAnswer();
    if (!isTaken)
        TakeResults(sending, {orders.size(), {SendState::Unknown}});
}

void COrderSender::TakeResults(Sending& sending, const std::vector<NyTP_ORDER_RESULT>& results)
{
    const OrderArray& orders = sending.orders;
    const OrderAction action = sending.GetAction();
    for (std::size_t i = 0; i < orders.size(); ++i)
        TakeResult(*orders[i], results[i], action);
    if (action == OrderAction::New)
        OrdersUnderWay().Save();
    sending.wasHandedOver = Those(orders, {SendState::NotSent}).size() < orders.size();

    OrderArray unanswered;
    std::ranges::copy_if(orders, std::back_inserter(unanswered),
                         [](const COrder* order) { return order->sendState == SendState::Unknown; });
    if (!unanswered.empty())
        StartLookUp(unanswered, action, sending.resultWnd, false);
    if (const OrderArray settled = Those(orders, {SendState::Refused, SendState::Accepted}); !settled.empty())
        TradeHub()->SendNotifyWndMsg(WM_ORDERS_SETTLED, 0, ToParam(&settled));
    if (action == OrderAction::New && sending.turn < m_underWay)
        TellOthers(orders);
    // Shows failures in a notice, not in a message box: the user may already be typing the next order.
    ReportFailures(orders, action, {SendState::NotSent, SendState::Refused, SendState::Unknown});
    if (!unanswered.empty())
        TradeHub()->AskViewsToQuery();
}

// Tells all trade windows the outcome of new orders, because a later sending can keep SendOrder from returning it.
void COrderSender::TellOthers(const OrderArray& orders) const
{
    TradeHub()->SendNotifyWndMsg(WM_ORDERS_LOOKED_UP, 0, ToParam(&orders));
}

COrderSender::LookUp COrderSender::MakeLookUp(const OrderArray& unanswered, OrderAction action, HWND resultWnd,
                                              bool isRepeated) const
{
    LookUp lookUp{nullptr, action, {}, resultWnd, isRepeated};
    NyTP_ORDER_INFO info{action};
    for (const COrder* order : unanswered) {
        lookUp.orders.push_back(*order);
        info.rows.push_back(RowOf(*order));
    }
    std::vector<std::chrono::milliseconds> pauses(m_pauses.begin(), m_pauses.end());
    if (isRepeated)
        pauses.assign(1, {});
    lookUp.request = NyTPRequest_FindOrders(m_deals.GetTSObject(unanswered[0]->serviceId), info, std::move(pauses));
    return lookUp;
}

void COrderSender::StartLookUp(const OrderArray& unanswered, OrderAction action, HWND resultWnd, bool isRepeated)
{
    LookUp lookUp = MakeLookUp(unanswered, action, resultWnd, isRepeated);
    if (lookUp.request && lookUp.request->Call({GetSafeHwnd(), WM_TRADE_REQUEST_DONE, ++m_lastCookie}) >= 0)
        m_lookUps[m_lastCookie] = std::move(lookUp);
}

std::vector<COrder> COrderSender::AskNow(const std::vector<COrder>& unanswered, OrderAction action)
{
    std::vector<COrder> orders = unanswered;
    LookUp lookUp = MakeLookUp(CTradeUtility::ArrayOf(orders), action, m_manager, true);
    CRequestTracker tracker;
    int status = 0;
    if (!lookUp.request || !tracker.Init() || lookUp.request->Call(tracker.GetNotifyParam()) < 0
        || !tracker.Wait(*lookUp.request, longestAskingSecs, &status))
        return orders;
    if (const TSResultPtr result = lookUp.request->GetResult())
        TakeLookUp(lookUp, NyTPResult_Order(*result).value());
    return lookUp.orders;
}

void COrderSender::LookUpLater(std::vector<COrder> unanswered, OrderAction action, HWND resultWnd)
{
    if (m_toRetry.empty())
        TradeHub()->AddNotifyWnd(m_hWnd);
    m_toRetry.push_back({nullptr, action, std::move(unanswered), resultWnd, true});
    constexpr int pausesBetween = 4;  // a lost order is looked for all day long
    SetTimer(retryTimer, static_cast<UINT>(std::max<std::int64_t>(pausesBetween * m_pauses.back().count(), 1)));
}

bool COrderSender::CanBeLookedUp(const COrder& order) const
{
    return FindAccount(order).has_value();
}

bool COrderSender::IsPast(const COrder& order) const
{
    COrder today = order;
    return m_deals.GetOrderTDate(&today) && today.tradeDate > order.tradeDate;
}

void COrderSender::ReportFailures(const OrderArray& orders, OrderAction action,
                                  std::initializer_list<SendState> states) const
{
    OrderArray failed = Those(orders, states);
    if (!failed.empty())
        ::SendMessage(m_manager, WM_ORDER_RESULTS, ResultKindOf(action, orders), reinterpret_cast<LPARAM>(&failed));
}
