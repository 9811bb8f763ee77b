#include "ui/trade/OrderGate.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/controls/PaintedCells.h"
#include "platform/core/ScopeExit.h"
#include "platform/notices/Slip.h"
#include "platform/resources/Resources.h"
#include "platform/system/Sound.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/Wnd.h"
#include "ui/trade/OrderWindows.h"

namespace {

constexpr UINT IDS_STILL_SENDING = 22612;   // 剛送出相同的委託、刪單或改單，本次並未送出
constexpr UINT IDS_AFTER_MISSED = 22617;    // 前一次點選未生效，本次並未送出
constexpr UINT IDS_NONE_TO_CANCEL = 22618;  // 目前沒有可刪的委託
constexpr UINT IDS_DECLINED = 45646;        // 未送出

constexpr UINT IDS_ASK_SECOND_ORDER = 45953;  // 券商尚未回覆這筆委託，可能已經成立：%s ... 是否仍要送出？
constexpr UINT IDS_ASK_BESIDE_FOUND = 22619;  // 券商已收到前一筆委託：%s ... 是否仍要送出？
constexpr UINT IDS_ASK_SECOND_CHANGE = 21126;  // 券商尚未回覆前一次改價，之後仍可能生效：%s ... 是否仍要送出？
constexpr UINT IDS_CHANGE_BASE = 21155;   // 刪單, 改量, 改價
constexpr UINT IDS_ANSWERED_NOW = 45945;  // 前一筆委託剛有回覆，本次並未送出

using Clock = COrdersUnderWay::Time::clock;

bool SkipsConfirmation(const OrderArray& orders)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && std::ranges::all_of(orders, [&](const COrder* order) {
               return settings->SkipsConfirmation(order->dealType);
           });
}

// True if `order` counts lots although the user's last order counted shares. The same number would mean a thousand
// times as many.
bool CountsLotsAfterShares(const COrder* order)
{
    return order->GetVolUnit() != 1 && DealMgr()->GetLastUnit(COrderUtil::AccountKindOf(order->dealType)) == 1;
}

// True if `order` would not do what it did when the user began it, or what his last one did.
bool MayMeanOther(const COrder* order)
{
    return CountsLotsAfterShares(order) || DealMgr()->OutlastsDay(*order) || DealMgr()->WaitsUnlikeLast(*order);
}

std::vector<int> MarketDaysOf(const OrderArray& orders)
{
    std::vector<int> days;
    for (const COrder* order : orders)
        days.push_back(DealMgr()->GetMarketDay(*order));
    return days;
}

// Asks the broker for news of the earlier sendings that have had no answer. Returns those that the user must know of
// before he sends again: orders that are not refused, and changes and cancels that may still take effect.
std::vector<COrder> AskBrokerFirst(const OrderArray& orders, OrderAction action, COrderGate::Same same)
{
    std::set<const COrder*> found;
    std::vector<COrder> unanswered;
    for (const COrder* order : orders) {
        for (const COrder* earlier : OrdersUnderWay().FindUnanswered(*order, action, same, Clock::now())) {
            if (found.insert(earlier).second)
                unanswered.push_back(*earlier);
        }
    }
    if (!unanswered.empty())
        unanswered = DealMgr()->AskAboutUnanswered(unanswered, action);
    std::erase_if(unanswered, [&](const COrder& earlier) {
        return earlier.sendState == SendState::Refused
               || (action != OrderAction::New && !IsUnanswered(earlier.sendState));
    });
    return unanswered;
}

CString SecondQuestion(OrderAction action, bool areFound, cstr known, cstr next)
{
    if (action == OrderAction::New)
        return Format(LoadString(areFound ? IDS_ASK_BESIDE_FOUND : IDS_ASK_SECOND_ORDER), known, next);
    const CString word = LoadString(IDS_CHANGE_BASE + static_cast<UINT>(action) - 1);
    return Format(LoadString(IDS_ASK_SECOND_CHANGE), word, known, word, next);
}

// Asks whether the user wants to send these orders, changes or cancels although the earlier ones may still take effect.
// He is asked about each of them only once. Returns the reason why nothing may be sent, or 0.
UINT AskAboutSecond(CWnd& window, const std::vector<COrder>& earlier, const OrderArray& orders, OrderAction action)
{
    std::vector<CString> known, next;
    for (const COrder& order : earlier)
        known.push_back(Join({order.accountId, CTradeFormatUtil::Describe(order), order.orderNo}, " "));
    for (const COrder* order : orders) {
        const CString text = order->accountId + " " + CTradeFormatUtil::Describe(*order);
        next.push_back(action == OrderAction::New ? CTradeFormatUtil::WithDay(*order, text) : text);
    }
    const bool areFound = std::ranges::count(earlier, SendState::Accepted, &COrder::sendState) == std::ssize(earlier);
    if (!AskAbout(&window, SecondQuestion(action, areFound, Join(known, "\n"), Join(next, "\n")), {}))
        return IDS_DECLINED;
    const auto isAnsweredNow = [&](const COrder& order) {
        return order.sendState != SendState::Accepted && !OrdersUnderWay().IsStillUnanswered(order, action, Clock::now());
    };
    if (std::ranges::any_of(earlier, isAnsweredNow))  // the user has agreed before he could know the answer
        return IDS_ANSWERED_NOW;
    for (const COrder& order : earlier)
        OrdersUnderWay().StopAskingAbout(order, action);
    return 0;
}

void TellNotSent(CWnd& window, const CString& reason)
{
    if (!window.SendMessage(COrderGate::WM_ORDER_NOT_SENT, 0, ToParam(&reason)))
        ShowSlip(window, reason);
}

void Refuse(CWnd& window, const CString& reason)
{
    Beep();
    TellNotSent(window, reason);
}

void TellDeclined(HWND window, UINT reasonId = IDS_DECLINED)
{
    if (CWnd* const asked = CWnd::FromHandle(window))
        TellNotSent(*asked, LoadString(reasonId));
}

}  // namespace

COrderTicket::COrderTicket(const OrderArray& orders, int auth, CWnd* window, bool isConfirmed,
                           std::optional<Time> pressedAt)
    : m_given(orders)
    , m_shown(CTradeUtility::DupOrderArray(orders))
    , m_auth(auth)
    , m_window(HandleOf(window))
    , m_isConfirmed(isConfirmed)
{
    OrdersUnderWay().Begin(m_shown, *COrderUtil::ActionOf(auth), pressedAt, Clock::now());
}

COrderTicket::~COrderTicket()
{
    OrdersUnderWay().End(m_shown, *COrderUtil::ActionOf(m_auth), Clock::now());
}

COrderTicket COrderTicket::WithoutPress(const OrderArray& orders, int auth)
{
    return {orders, auth, nullptr, true, std::nullopt};
}

COrderTicket COrderTicket::ToBeConfirmed(const OrderArray& orders, int auth, CWnd* window)
{
    return {orders, auth, window, false, std::nullopt};
}

CWnd* COrderTicket::GetWindow() const
{
    return CWnd::FromHandle(m_window);
}

void COrderTicket::Confirm(const std::function<void()>& act) const
{
    if (m_isConfirmed)
        return act();
    std::vector<COrder> orders = m_shown;
    bool isWanted = false;
    DealMgr()->ConfirmOrders(CTradeUtility::ArrayOf(orders), m_auth, GetWindow(), [&] {
        isWanted = true;
        act();
    });
    if (!isWanted)
        TellDeclined(m_window);
}

void COrderTicket::TellOutcomes(std::vector<COrder>& outcomes) const
{
    OrdersUnderWay().End(outcomes, *COrderUtil::ActionOf(m_auth), Clock::now());
    for (std::size_t i = 0; i < outcomes.size(); ++i)
        *m_given[i] = outcomes[i];
    if (std::ranges::all_of(outcomes, [](const COrder& order) {
            return order.sendState == SendState::NotSent && order.resultText.empty();
        }))
        TellDeclined(m_window);
    else if (m_window)
        NotePressSent();
}

std::optional<COrderTicket> COrderGate::Admit(CWnd& window, const OrderArray& orders, int auth,
                                              std::span<const CRect> shownAt, Asks asks, Same same)
{
    using enum COrdersUnderWay::State;
    const OrderAction action = *COrderUtil::ActionOf(auth);
    const auto ended = std::ranges::find_if(orders, &COrder::HasEnded);
    if (action == OrderAction::New && ended != orders.end()) {
        Refuse(window, COrderUtil::OrderCheckErrorString(ORDER_ENDED, (*ended)->FormatSymbolString()));
        return std::nullopt;
    }
    const auto now = Clock::now();
    const COrdersUnderWay::Press press{CSeenPicture::GetPressTime(), CSeenPicture::GetTime(), GetSeriesStart()};
    OrderArray free;
    std::set<COrdersUnderWay::State> states;
    for (COrder* order : orders) {
        auto state = OrdersUnderWay().Find(*order, action, same, press, now);
        // Unknown: the order was sent before, and may be live. It must not be sent again until an answer or a look-up
        // has come.
        if (action == OrderAction::New && order->sendState == SendState::Unknown)
            state = std::max(state, UnderWay);
        states.insert(state);
        if (state == None || state == Unanswered)
            free.Add(order);
    }
    // If some of the orders are already being sent, the other cancels still go out, but new orders are sent all
    // together or not at all.
    if (free.empty() || (action == OrderAction::New && free.size() < orders.size())) {
        if (!states.contains(JustSent))
            Refuse(window, LoadString(orders.empty() ? IDS_NONE_TO_CANCEL : IDS_STILL_SENDING));
        return std::nullopt;
    }
    const bool followsMissed = FollowsMissedPress();
    if (asks == Asks::InDoubtOnLadder && followsMissed) {
        Refuse(window, LoadString(IDS_AFTER_MISSED));
        return std::nullopt;
    }
    ForgetMissedPress();
    const HWND self = window.m_hWnd;
    std::vector<COrder> earlier;
    if (states.contains(Unanswered)) {
        // A press that comes while the broker is asked must not ask him, too.
        static bool s_isAsking = false;
        if (s_isAsking)
            return Refuse(window, LoadString(IDS_STILL_SENDING)), std::nullopt;
        const ScopedValue asking(s_isAsking, true);
        earlier = AskBrokerFirst(free, action, same);
        // An order whose cancel has been answered since the press is over.
        std::erase_if(free, [&](const COrder* order) {
            return action == OrderAction::Cancel
                   && OrdersUnderWay().Find(*order, action, same, press, Clock::now()) == UnderWay;
        });
    }
    if (!IsWindow(self))
        return std::nullopt;
    if (free.empty())
        return Refuse(window, LoadString(IDS_ANSWERED_NOW)), std::nullopt;
    const auto days = MarketDaysOf(free);
    const bool isSecond = !earlier.empty();
    if (const UINT reasonId = isSecond ? AskAboutSecond(window, earlier, free, action) : 0)
        return TellDeclined(self, reasonId), std::nullopt;
    if (!IsWindow(self))
        return std::nullopt;
    // hasJustCome: the clicked row has only just appeared, so the user may have meant another one. On a ladder this
    // doesn't count, because rows move there all the time.
    const bool hasJustCome = asks != Asks::InDoubtOnLadder && CSeenPicture::s_hitCameAt > CSeenPicture::GetLookUpTime();
    const bool isInDoubt = states.contains(Unanswered) || followsMissed || hasJustCome
                           || std::ranges::any_of(shownAt, [&](const CRect& part) { return IsCovered(window, part); })
                           || (action == OrderAction::New && std::ranges::any_of(free, MayMeanOther));
    const bool mustAsk = asks == Asks::AsSet ? !SkipsConfirmation(free) : asks == Asks::Always;
    // A session may have ended while the user was asked about a second order.
    const bool hasAgreed = isSecond && MarketDaysOf(free) == days;
    return COrderTicket(free, auth, &window, hasAgreed || (!isInDoubt && !mustAsk),
                        std::min(CSeenPicture::GetPressTime(), Clock::now()));
}
