/*
 * Does the background work of one broker service while its accounts are shown. StartProcTradeData
 * reports the accounts to the login module and sets up standing queries: one for the holdings of
 * each account of a kind in the table, one for the trading dates of each kind. A timer and the
 * message for a finished request both lead to ServeQueries, which drives them. Answers come back
 * through the `take` function of each query. StopProcTradeData drops the queries and dates and has
 * to run before the next start, while the passwords outlive it.
 */
#include "services/trade/TradeSvcVelc2.h"

#include "app/FrameMgrInterface.h"
#include "modules/login/TradeBoard.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"

using namespace std::chrono_literals;

namespace {

constexpr UINT TICK_TIMER = 1, TICK_MS = 1000;
constexpr auto HOLDINGS_PERIOD = 180s, DATES_PERIOD = 1800s;

// HoldingHandler: how to ask the broker which products the accounts of one kind hold.
struct HoldingHandler {
    int accountKind;
    const char* name;
    TSRequestPtr (*request)(ITSObject*);
    std::optional<std::vector<CString>> (*read)(const ITSResult&);
};

// WatchHoldings looks up the kind of account here. A kind without an entry gets no holdings query.
constexpr HoldingHandler holdingHandlers[] = {
    {AccountKind::Securities, "CTradeSvcVelc2::UpdateHolding()", NyTPRequest_QueryMyHolding, NyTPResult_QueryMyHolding},
    {AccountKind::Futures, "CHoldingHanlderTFX::Update()", NyTPRequest_TFXQueryMyOI, NyTPResult_TFXQueryMyOI},
    {AccountKind::SubBrokerage, "CTradeSvcVelc2::UpdateHoldingHK()", NyTPRequest_QueryHKMyHolding,
     NyTPResult_QueryHKMyHolding},
};

CTime ServerTime()
{
    return GetFrameMgr() ? GetFrameMgr()->GetServerTime() : CTime::GetCurrentTime();
}

// Returns the products, given by the broker's codes, as a list of symbols for the quote windows.
CString ListOf(std::vector<CString> products, int accountKind)
{
    for (CString& product : products)
        product = COrderUtil::QuoteIdOf(Trimmed(product), accountKind);
    // A product without a symbol would leave a gap in the list: "A", "" and "B" would become
    // "A,,B" instead of "A,B".
    std::erase(products, "");
    return Join(products, ",");
}

// TellOfDates: the quote server may send no event when the trading dates change. Without this one, the buttons that
// send would go on naming an order for the former date.
void TellOfDates()
{
    const NyDNotify turn{NyDEvent::ServerTime};
    TradeHub()->SendMessage(WM_QUOTE_EVENT, turn.event, ToParam(&turn));
}

}  // namespace

const MessageMap CTradeSvcVelc2::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_TIMER, &CTradeSvcVelc2::OnTimer},
                                                {WM_TRADE_REQUEST_DONE, &CTradeSvcVelc2::ServeQueries},
                                            }};

// m_dates copies m_tsid, not the parameter, which has been moved from by then. This relies on
// m_tsid being declared before m_dates.
CTradeSvcVelc2::CTradeSvcVelc2(CString tsid, CString name)
    : m_tsid(std::move(tsid))
    , m_name(std::move(name))
    , m_dates(m_tsid)
{
    CreateMessageWindow();
}

CTradeSvcVelc2::~CTradeSvcVelc2()
{
    DestroyWindow();
}

void CTradeSvcVelc2::StartProcTradeData()
{
    // False if the user enters his orders on the broker's web pages. Then the client need not watch his holdings.
    const bool hasOwnOrderBar = DealMgr()->GetTradeBarType(m_tsid) == 0;
    for (const AccInfo& account : GetTSObject()->GetAccounts()) {
        VELSAddTSAccount(m_tsid,
                         {account.kind, account.accountId, account.displayText, account.uid, account.displayUid});
        if (hasOwnOrderBar) {
            WatchHoldings(account);
            WatchDates(account.kind);
        }
    }
    m_isRunning = true;
    VELSSetTSStatus(m_tsid, TRUE);
    SetTimer(TICK_TIMER, TICK_MS);
}

void CTradeSvcVelc2::StopProcTradeData()
{
    // Makes a second stop harmless, for instance when LogoutService follows a stop that has
    // already happened.
    if (!std::exchange(m_isRunning, false))
        return;
    KillTimer(TICK_TIMER);
    m_lookAgain.reset();
    m_holdingQueries.clear();
    m_dateQueries.clear();
    // Dates from a login are lost here too, so a stop must come before the new login is stored,
    // not after.
    m_dates.Clear();
    VELSClearTSAccount(m_tsid);
    VELSSetTSStatus(m_tsid, FALSE);
}

void CTradeSvcVelc2::HandleLoginTDate(const ITSResultTDate& login)
{
    // A login time that is not set equals CTime(), and then the program's own server time is used.
    m_dates.Take(login, login.serverTime > CTime() ? login.serverTime : ServerTime());
}

void CTradeSvcVelc2::MarkHoldingRefresh(int accountKind)
{
    for (auto& [kind, query] : m_holdingQueries) {
        if (kind == accountKind)
            query.MakeDue();
    }
    // Asks at once instead of at the next tick.
    ServeQueries();
}

void CTradeSvcVelc2::KeepPassword(cstr uid, cstr password)
{
    if (password.empty())
        m_passwords.erase(uid);
    else
        m_passwords[uid] = password;
}

void CTradeSvcVelc2::OnTimer()
{
    const std::set<int> ended = m_dates.RollOver(ServerTime());
    for (const int accountKind : ended) {
        // RollOver may name a kind that has no query, since queries exist only with the client's
        // own order bar.
        if (m_dateQueries.contains(accountKind))
            m_dateQueries.at(accountKind).MakeDue();
    }
    if (!ended.empty())
        TellOfDates();
    // Dropped as soon as reports are complete, so the next gap starts with a new CRetry.
    if (!GetTSObject()->LacksReports())
        m_lookAgain.reset();
    else if (!m_lookAgain)
        m_lookAgain.emplace([] { TradeHub()->AskViewsToQuery(); });
    if (m_lookAgain)
        m_lookAgain->AskAgain();
    ServeQueries();
}

void CTradeSvcVelc2::ServeQueries()
{
    const auto now = CStandingQuery::Clock::now();
    for (auto& [kind, query] : m_dateQueries)
        query.Serve({m_hWnd}, now);
    for (auto& [kind, query] : m_holdingQueries)
        query.Serve({m_hWnd}, now);
}

void CTradeSvcVelc2::WatchHoldings(const AccInfo& account)
{
    const auto handler = std::ranges::find(holdingHandlers, account.kind, &HoldingHandler::accountKind);
    if (handler == std::end(holdingHandlers))
        return;
    // Keeps the account's number, not the account, and looks up its data for each request. A query
    // that lives long thus uses what the service object holds at that moment.
    const auto make = [this, handler, id = account.accountId] {
        const TSRequestPtr request = handler->request(GetTSObject());
        AccInfo current;
        const bool isKnown = CDealMgr::BuildRequestAccInfo(GetTSObject(), current, id, {}, handler->accountKind);
        return request && isKnown && request->SetAccountInfo(current) >= 0 ? request : nullptr;
    };
    const auto take = [this, handler, id = account.accountId](const ITSResult& result) {
        const auto products = handler->read(result);
        return products
               && VELSSetAccountHolding(m_tsid, id, handler->accountKind, ListOf(*products, handler->accountKind));
    };
    // Several accounts of one kind each get their own entry. The first request is due immediately.
    m_holdingQueries.emplace(
        std::piecewise_construct, std::tuple(account.kind),
        std::tuple(CStandingQuery::Plan{handler->name, make, take, HOLDINGS_PERIOD}, CStandingQuery::Clock::now()));
}

void CTradeSvcVelc2::WatchDates(int accountKind)
{
    const auto make = [this, accountKind] { return NyTPRequest_TDate(GetTSObject(), accountKind); };
    const auto take = [this](const ITSResult& result) {
        const auto dates = NyTPResult_TDate(result);
        if (!dates)
            return false;
        HandleLoginTDate(*dates);
        TellOfDates();
        return true;
    };
    // If the login has brought dates, the first query can wait 1800 seconds. After a switch of the
    // active ID, the stop has cleared them, so it is due at once.
    const auto firstAt = CStandingQuery::Clock::now() + (m_dates.IsEmpty() ? 0s : DATES_PERIOD);
    // A second account of the same kind adds nothing, because the dates depend only on the kind.
    m_dateQueries.try_emplace(accountKind,
                              CStandingQuery::Plan{"CTradeSvcVelc2::UpdateTDate()", make, take, DATES_PERIOD}, firstAt);
}
