/*
 * Keeps the trade manager's state and hands work on: orders go to the shared COrderSender,
 * questions to the prompts object, notices to the trade windows through TradeHub. Init creates the
 * sender on which sending, confirming and look-ups rely, so it must come before them; Term returns
 * the object to its initial state. GetOrderTDate is the root of the date logic: GetMarketDay and
 * WouldWait read what it wrote into a copy of the order, and the checks for outlasted days and
 * unexpected pre-orders build on them.
 */
#include "modules/trade/logic/DealMgr.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/RequestTracker.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/OrderConfirmDlg.h"
#include "modules/trade/logic/OrderSender.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/FileUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_TRADE_FAILED = 21120;       // 交易服務發生錯誤
constexpr UINT IDS_TRADE_BAD_REQUEST = 21121;  // 交易要求的內容不正確
constexpr UINT IDS_TRADE_NOT_OFFERED = 21122;  // 券商未提供此項服務
constexpr UINT IDS_TRADE_NO_LINE = 21123;      // 無法連線至券商主機

constexpr int longestRequestSecs = 120;

}  // namespace

CDealMgr* DealMgr()
{
    static CDealMgr manager;
    return &manager;
}

BOOL CDealMgr::Init(CWnd* manager)
{
    m_prompts = std::make_shared<COrderDialogs>();
    m_sender = std::make_shared<COrderSender>(*this, manager->GetSafeHwnd());
    return m_sender->CreateMessageWindow();
}

void CDealMgr::Term()
{
    // Confirmations and requests are withdrawn while their members still exist. OrdersUnderWay is
    // not part of this object, so the reset would not clear it.
    UpdateAccount();
    CancelRequest();
    OrdersUnderWay().Clear();
    *this = {};
}

void CDealMgr::UpdateAccount()
{
    if (m_sender)
        m_sender->WithdrawConfirmations();
    m_center.OnAccountsChanged();
}

int CDealMgr::GetLastUnit(int accountKind) const
{
    const auto found = m_lastUnits.find(accountKind);
    return found != m_lastUnits.end() ? found->second : 0;
}

CString CDealMgr::GetLastAccount(int accountKind, AccountUse use) const
{
    const auto found = m_lastAccounts.find({use, accountKind});
    return found != m_lastAccounts.end() ? found->second : CString();
}

void CDealMgr::EnableDeal(BOOL isOn)
{
    m_isDealEnabled = isOn;
    SendNotifyWndMsg(TradeFrame::ConnectionChanged);
}

TSResultPtr CDealMgr::HandleRequest(const TSRequestPtr& request)
{
    CRequestTracker tracker;
    if (!request || !tracker.Init() || request->Call(tracker.GetNotifyParam()) < 0)
        return nullptr;
    // The request is listed only while it is waited for, so that CancelRequest can reach it from a
    // message handled meanwhile.
    m_handledRequests.push_back(request);
    int status = 0;
    tracker.Wait(*request, longestRequestSecs, &status);
    std::erase(m_handledRequests, request);
    return request->GetResult();
}

void CDealMgr::CancelRequest()
{
    for (const TSRequestPtr& request : m_handledRequests)
        request->Cancel();
}

BOOL CDealMgr::XferErrorCode(int code, CString& text)
{
    switch (code) {
    case TradeError::Failed: text = LoadString(IDS_TRADE_FAILED); return TRUE;
    case TradeError::BadRequest: text = LoadString(IDS_TRADE_BAD_REQUEST); return TRUE;
    case TradeError::NotOffered: text = LoadString(IDS_TRADE_NOT_OFFERED); return TRUE;
    case TradeError::NoConnection: text = LoadString(IDS_TRADE_NO_LINE); return TRUE;
    default: return FALSE;
    }
}

CString CDealMgr::GetErrorText(const ITSResult* failure)
{
    if (!failure)
        return LoadString(IDS_TRADE_NO_LINE);
    if (!failure->GetMessage().empty() && !failure->GetErrorCode().empty())
        return fmt::format("{}[{}]", failure->GetMessage(), failure->GetErrorCode());
    // XferErrorCode must run before the test for an empty text, since it replaces `text` for the
    // client's own codes and leaves it alone for others. The general failure text is the last
    // resort.
    CString text = failure->GetMessage();
    return XferErrorCode(failure->GetResultCode(), text) || !text.empty() ? text : LoadString(IDS_TRADE_FAILED);
}

void CDealMgr::ActReportNotify(std::span<const COrder> reports)
{
    std::map<std::tuple<CString, CString, int>, TradeNotice> notices;  // by service, account and account kind
    for (const COrder& report : reports) {
        const int accountKind = COrderUtil::AccountKindOf(report.dealType);
        TradeNotice& notice = notices[{report.serviceId, report.accountId, accountKind}];
        if (notice.kind == TradeNotice::Invalid)
            notice = {TradeNotice::Several, report.serviceId, report.accountId, accountKind};
        notice.list.push_back({report.GetTradeType(), report.orderKey, report.oid, report.tradeDate});
        // One report without an order key turns the account's whole notice into QueryAll, and
        // later reports with keys don't turn it back; they only extend the list.
        if (report.orderKey.empty()) {
            notice.kind = TradeNotice::QueryAll;
            notice.orders = 1;
        }
    }
    // lParam points into the local map, which ends with this function, so a receiver must copy
    // what it wants to keep.
    for (const auto& [account, notice] : notices)
        TradeHub()->SendNotifyWndMsg(WM_TRADE_NOTICE, notice.kind, reinterpret_cast<LPARAM>(&notice));
}

void CDealMgr::SendNotifyWndMsg(int tradeFrameCode)
{
    TradeHub()->SendNotifyWndMsg(WM_TRADE_FRAME, static_cast<WPARAM>(tradeFrameCode), 0);
}

BOOL CDealMgr::GetOrderTDate(COrder* order) const
{
    const auto dates = NyTGetTDate(GetConfigObject(order->serviceId).tsid, ConvertTT2TDateType(order->GetTradeType()),
                                   NyDGetTradeID(order->prodId));
    const Quote quote = NyDGetQuote(NyDGetSymbol(order->prodId)).quote;
    // On this path the dates, session and isPreOrder keep their old values, so callers must check
    // the return value before they read them.
    if (!dates || quote.state == TradingState::Halted) {
        order->status |= OrderStatus::TradingPause;
        return FALSE;
    }
    order->status &= ~OrderStatus::TradingPause;
    // Takes the later date: the market may have begun a new trading day after the service last sent its dates.
    order->tradeDate = std::max(dates->date, quote.tradingDate);
    order->session = dates->session;

    // The service's isOver counts only for its own date: if it reports day 5 as over but the
    // quotes are at day 8, the trade date is 8 and the flag is ignored. If the market closed on
    // day 5 and the service names 8 as next, marketDay is 8; without a later next it is 6.
    const bool isOver =
        (quote.state == TradingState::Closed && quote.tradingDate == order->tradeDate && !order->MatchesAfterClose())
        || (dates->isOver && dates->date == order->tradeDate);
    // marketDay: while the service has not sent the next date, any later day tells that this one is over.
    order->marketDay = isOver ? std::max(dates->next, AddDays(order->tradeDate, 1)) : order->tradeDate;
    // Only the first case moves marketDay past the trade date; in the other two the order waits
    // for the trade date itself.
    order->isPreOrder = isOver || order->tradeDate > quote.tradingDate || quote.state == TradingState::BeforeOpen;
    return TRUE;
}

int CDealMgr::GetMarketDay(COrder order) const
{
    return GetOrderTDate(&order) ? order.marketDay : NyDGetServerDate();
}

bool CDealMgr::WouldWait(COrder order) const
{
    // isPreOrder is read last, because it is valid only after GetOrderTDate has succeeded.
    return !order.prodId.empty() && !order.HasEnded() && GetOrderTDate(&order) && order.isPreOrder;
}

void CDealMgr::NoteBegun(COrder& order) const
{
    if (order.readyDay == 0)
        order.readyDay = GetMarketDay(order);
}

bool CDealMgr::OutlastsDay(const COrder& order) const
{
    // An order begun for day 5 whose market day has become 8 after the close outlasts its day.
    // Without a noted day the answer is false.
    return order.readyDay > 0 && GetMarketDay(order) > order.readyDay;
}

void CDealMgr::NoteSent(const OrderArray& orders)
{
    for (const COrder* order : orders) {
        SetLastUnit(COrderUtil::AccountKindOf(order->dealType), order->GetVolUnit());
        // 0 means that the last order did not wait. It equals no trading day, so WaitsUnlikeLast
        // is then true for the next order that waits; after one that waited for day 8, another for
        // day 8 gives false.
        m_lastPreOrders[COrderUtil::MarketCodeOf(order->prodId)] = order->isPreOrder ? order->marketDay : 0;
    }
}

bool CDealMgr::WaitsUnlikeLast(const COrder& order) const
{
    const auto last = m_lastPreOrders.find(COrderUtil::MarketCodeOf(order.prodId));
    return WouldWait(order) && (last == m_lastPreOrders.end() || last->second != GetMarketDay(order));
}

int CDealMgr::SendOrder(const OrderArray& orders, int auth, int* result, CWnd* owner, CWnd* resultWnd, BOOL noConfirm,
                        const OrderCheck& check)
{
    const auto handleOf = [](const CWnd* window) { return window ? window->GetSafeHwnd() : HWND(); };
    // Local copies keep both objects alive while Send handles messages, during which Term or
    // SetPrompts may replace the members.
    const auto sender = m_sender;
    const auto prompts = m_prompts;
    const bool wasHandedOver =
        sender && !orders.empty()
        && sender->Send(orders, auth, handleOf(owner), handleOf(resultWnd), *prompts, !noConfirm, check);
    // The return value and `*result` can differ: two orders that were handed over but not accepted
    // give 1 and 0.
    if (result)
        *result = wasHandedOver && std::ranges::count(orders, SendState::Accepted, &COrder::sendState) > 0;
    return wasHandedOver;
}

void CDealMgr::ConfirmOrders(const OrderArray& orders, int auth, CWnd* owner, const std::function<void()>& act)
{
    const auto prompts = m_prompts;
    // The token is taken before the question opens and tested after the user agrees, so that a
    // withdrawal in between stops `act`.
    const std::stop_token withdrawn = m_sender->GetWithdrawal();
    prompts->Confirm(orders, *COrderUtil::ActionOf(auth), owner, withdrawn, [&] {
        if (!withdrawn.stop_requested())
            act();
    });
}

std::vector<COrder> CDealMgr::AskAboutUnanswered(const std::vector<COrder>& orders, OrderAction action)
{
    const auto sender = m_sender;
    return sender->AskNow(orders, action);
}

CString CDealMgr::GetSymbolFullID(cstr code, cstr market, int symbolType)
{
    for (const ExchangeInfo& exchange : NyDGetExch()) {
        if (!market.empty() && !EqualsNoCase(market, exchange.suffix))
            continue;
        // Each exchange is tried with two spellings of the ID, and the first hit of the right type
        // wins. Code ABC and suffix XY are looked up as ABC.XY first.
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
    // Relies on the order of SubType: whatever is numbered above Fund is refused.
    if (!attr || attr->type != SymbolType::Stock || attr->subType > SubType::Fund || !account.mayOrderSecurities)
        return NoDayTrade;
    return account.hasCredit ? AlsoSellFirst : BuyFirstOnly;
}

int CDealMgr::ConvertTT2TDateType(int tradeType)
{
    if (tradeType >= NyT_TT::SubBrokerageQuery)
        return TDateKind::SubBrokerage;
    const bool isDerivative = COrderUtil::AccountKindOf(COrderUtil::Convert(tradeType)) == AccountKind::Futures;
    return isDerivative ? TDateKind::Derivatives : TDateKind::Securities;
}

std::vector<std::pair<int, CString>> CDealMgr::GetOffSetAry(int dealType)
{
    if (COrderUtil::AccountKindOf(dealType) != AccountKind::Futures)
        return {};
    // Plain futures go up to DayTrade, options and combinations to Automatic. The loop counts
    // through the values, so they must stay consecutive.
    const int last = dealType == NyT_DEAL::Futures ? NyT_OFFSET::DayTrade : NyT_OFFSET::Automatic;
    std::vector<std::pair<int, CString>> choices;
    for (int offset = NyT_OFFSET::Open; offset <= last; ++offset)
        choices.emplace_back(offset, CTradeFormatUtil::GetOffserString(offset));
    return choices;
}

void CDealMgr::SetPrompts(std::shared_ptr<IOrderPrompts> prompts)
{
    m_prompts = std::move(prompts);
}

void CDealMgr::SetLookUpPauses(const LookUpPauses& pauses)
{
    m_sender->SetLookUpPauses(pauses);
}

void CDealMgr::LoadSetting(const Path& userDataFolder, const Path& personFolder, const Path& joinedFolder)
{
    constexpr const char* fileName = "TradeSetting.xml";
    m_settingsFile = userDataFolder / fileName;
    m_personsFile = personFolder / fileName;
    m_settings = CTradePriceSetting::Load(m_settingsFile);
    CTradePriceSetting own = CTradePriceSetting::Load(m_personsFile);
    // Older versions had one file for all persons. The first person to log in takes it over, but must choose again if
    // his orders should go without confirmation.
    const bool isFirstPerson = FileExists(m_settingsFile) && !HasAnyPerson(m_personsFile);
    // A person with a file keeps its settings. The first person takes the shared ones, other
    // newcomers those in `joinedFolder`, and both start with confirmation on, whatever the source
    // says.
    if (isFirstPerson || !FileExists(m_personsFile)) {
        own = isFirstPerson ? *m_settings : CTradePriceSetting::Load(joinedFolder / fileName);
        own.SetSkipsConfirmation(false);
    }
    m_settings->TakePersonal(own);
    if (isFirstPerson)
        m_settings->Save(m_personsFile);

    // isDayOver compares with marketDay: an order sent after the close has an earlier trade date, and may still come.
    const auto isDayOver = [&](const COrder& order) {
        // Works on a copy, as GetOrderTDate changes the order. With marketDay 8 the order counts
        // as over only from trade date 9, and not while its date can't be determined.
        COrder today = order;
        return GetOrderTDate(&today) && today.tradeDate > order.marketDay;
    };
    std::vector<COrder> unanswered =
        OrdersUnderWay().RememberIn(personFolder / "UnansweredOrders.xml", isDayOver, std::chrono::steady_clock::now());
    if (!unanswered.empty())
        m_sender->StartLookUp(CTradeUtility::ArrayOf(unanswered), {});
}

BOOL CDealMgr::SaveTradeSetting() const
{
    // The person's file goes first, and the shared one is written only if that worked. FALSE
    // before LoadSetting has run.
    return m_settings && m_settings->Save(m_personsFile) && m_settings->Save(m_settingsFile);
}
