#include "trade/quickorder/QuickOrderBook.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/TradeMessages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/frame/TradeCodeMaps.h"

namespace {

constexpr int ordersAndFills = 0x07;  // ReportFlag bits: this window needs the notices about orders and fills
constexpr UINT_PTR lateTimer = 1;
constexpr UINT lateMs = 1000;

bool BelongsInLadder(const COrder& order)
{
    return !order.IsOddLot() && order.tradeType != NyT_TT::FixedPrice && !order.HasTwoLegs();
}

}  // namespace

const MessageMap CQuickOrderBook::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_TRADE_NOTICE, &CQuickOrderBook::OnTradeNotice},
                                                 {WM_TRADE_MESSAGE, &CQuickOrderBook::OnTradeMessage},
                                                 {WM_TRADE_QUERIED, &CQuickOrderBook::OnQueryAsked},
                                                 {WM_TRADE_REQUEST_DONE, &CQuickOrderBook::OnOrdersDone},
                                                 {WM_POSITIONS_DONE, &CQuickOrderBook::OnPositionsDone},
                                                 {WM_TIMER, &CQuickOrderBook::OnTimer},
                                             }};

CQuickOrderBook::CQuickOrderBook(std::function<void()> whenChanged)
    : m_whenChanged(std::move(whenChanged))
{
    CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

CQuickOrderBook::~CQuickOrderBook()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CQuickOrderBook::Follow(const std::optional<AccInfo>& account, cstr symbol)
{
    m_symbol = symbol;
    m_tradeCode = NyDGetTradeID(symbol);
    const AccInfo wanted = account.value_or(AccInfo());
    if (wanted.accountId == m_account.accountId && wanted.kind == m_account.kind
        && m_tsid == DealMgr()->GetActServiceTSID())
        return Rebuild();

    m_tsid = DealMgr()->GetActServiceTSID();
    m_account = {.kind = wanted.kind, .accountId = wanted.accountId, .displayText = wanted.displayText};
    m_day.Forget();
    m_positionsQuery.Cancel();
    KillTimer(lateTimer);
    KillTimer(CAskAgain::timer);
    m_allPositions.clear();
    // Positions of a new account count as outdated until the broker has sent them.
    m_arePositionsStale = !m_account.accountId.empty();
    Requery();
}

void CQuickOrderBook::Requery()
{
    if (!m_account.accountId.empty()) {
        m_day.Query(m_tsid, m_account, m_hWnd);
        QueryPositions();
    }
    Rebuild();
}

void CQuickOrderBook::LookUp(std::span<const COrder> sent)
{
    for (const COrder& order : sent) {
        const bool isShown = order.sendState == SendState::Accepted && order.accountId == m_account.accountId;
        if (const auto record = isShown ? COrderUtil::FindRecord(order) : std::nullopt)
            LookUpOrder(record->key);
    }
    m_whenChanged();
}

void CQuickOrderBook::OnTradeNotice(int kind, const TradeNotice* notice)
{
    switch (IsTradeNotifyForAccount(kind, notice, ordersAndFills, m_tsid, m_account.accountId, m_account.kind)) {
    case NoticeAction::QueryAll: return Requery();
    case NoticeAction::QueryOne: LookUpOrder(notice->one.key); break;
    case NoticeAction::QuerySeveral:
        for (const OrderRef& order : notice->list)
            LookUpOrder(order.key);
        break;
    default: return;
    }
    m_whenChanged();
}

// Asks for everything again when the connection for reports is back, because fills may have been missed. Until then the
// positions count as outdated.
void CQuickOrderBook::OnTradeMessage(int kind, const TradeMsgNotice* notice)
{
    if (kind != TradeMsgNotice::Channels || !notice || m_account.accountId.empty())
        return;
    m_arePositionsStale = true;
    notice->state == ChannelState::Connected ? Requery() : m_whenChanged();
}

void CQuickOrderBook::OnQueryAsked(WPARAM, LPARAM accountKind)
{
    if (accountKind == 0 || accountKind == m_account.kind)
        Requery();
}

void CQuickOrderBook::OnOrdersDone(WPARAM, LPARAM cookie)
{
    if (m_day.TakeAnswer(cookie).kind != CAccountDay::Answer::Outdated)
        Rebuild();
}

void CQuickOrderBook::OnPositionsDone(WPARAM, LPARAM cookie)
{
    const std::optional<TSResultPtr> result = m_positionsQuery.TakeResult(cookie);
    if (!result)
        return;
    KillTimer(lateTimer);
    const bool isTaken = *result && TakePositions(**result);
    m_arePositionsStale = !isTaken || (m_arePositionsStale && m_wantsPositionsAgain);
    if (std::exchange(m_wantsPositionsAgain, false))
        QueryPositions();
    Rebuild();
}

void CQuickOrderBook::OnTimer(UINT_PTR id)
{
    if (id == CAskAgain::timer) {
        QueryPositions();
        return m_askAgain.Continue(*this);
    }
    // The broker has not answered the query for the positions in time, so they may lack a fill.
    KillTimer(lateTimer);
    m_arePositionsStale = true;
    m_whenChanged();
}

void CQuickOrderBook::QueryPositions()
{
    m_wantsPositionsAgain = m_positionsQuery.IsUnderWay();
    if (m_wantsPositionsAgain)
        return;
    ITSObject* service = DealMgr()->GetTSObject(m_tsid);
    const TSRequestPtr request =
        m_account.kind == AccountKind::Futures ? NyTPRequest_TFXQueryOI(service) : NyTPRequest_QueryHolding(service);
    if (!m_positionsQuery.Start(service, request, m_account, {m_hWnd, WM_POSITIONS_DONE}))
        m_arePositionsStale = true;
    else
        SetTimer(lateTimer, lateMs);
}

bool CQuickOrderBook::TakePositions(const ITSResult& result)
{
    const auto take = [&](const auto& records, auto import) {
        if (!records)
            return false;
        m_allPositions.clear();
        for (const auto& record : *records) {
            if (COrder position; (position.*import)(record))
                m_allPositions.push_back(std::move(position));
        }
        return true;
    };
    if (m_account.kind != AccountKind::Futures)
        return take(NyTPResult_QueryHolding(result), &COrder::ImportStockHoldingRec);
    const auto positions = NyTPResult_TFXQueryOI(result);
    return take(positions ? std::optional(LegsOf(*positions)) : std::nullopt, &COrder::ImportFutOptQueryOIData);
}

void CQuickOrderBook::LookUpOrder(cstr key)
{
    const CAccountDay::Record* record = m_day.LookUp(key);
    if (!record)
        return Requery();
    TakeOrder(*record);
    if (record->qtyMatched > 0) {
        QueryPositions();
        m_askAgain.Begin(*this);
    }
}

void CQuickOrderBook::TakeOrder(const CAccountDay::Record& record)
{
    COrder order{.serviceId = m_tsid};
    if (record.product != m_tradeCode || !order.ImportQueryResData(record) || !BelongsInLadder(order))
        return;
    // In the evening the broker still lists the day's orders, but its positions count their fills as yesterday's.
    if (COrder next = order; DealMgr()->GetOrderTDate(&next) && next.tradeDate > order.tradeDate)
        return;
    order.accountId = m_account.accountId;
    order.accountText = m_account.displayText;
    const auto known = std::ranges::find(m_orders, order.orderKey, &COrder::orderKey);
    (known != m_orders.end() ? *known : m_orders.emplace_back()) = std::move(order);
}

void CQuickOrderBook::Rebuild()
{
    m_orders.clear();
    for (const CAccountDay::Record& record : m_day.GetOrders())
        TakeOrder(record);
    m_positions.clear();
    std::ranges::copy_if(m_allPositions, std::back_inserter(m_positions),
                         [&](const COrder& position) { return EqualsNoCase(position.prodId, m_symbol); });
    m_whenChanged();
}
