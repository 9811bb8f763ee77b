/*
 * Receives quote, login and trade messages in one hidden window and passes them on to the
 * registered windows. Quotes first update the shared symbol pool, and notices first go to the
 * trade center, so listeners find both up to date. Besides this it remembers the login ID of each
 * service, works out prices from quotes, and loads the lists of contracts when they are first
 * asked for.
 */
#include "modules/trade/logic/StockMgr2.h"

#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/TradeMessages.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/options/OptionCalcEng.h"

#include <cmath>

namespace {

constexpr const char* noPrice = "--";
constexpr UINT passedOn[] = {WM_QUOTE_EVENT,  WM_LOGIN_EVENT,   WM_TRADE_MESSAGE,
                             WM_TRADE_NOTICE, WM_TRADE_QUERIED, WM_TRADE_ACCOUNTS};

}  // namespace

CStockMgr2* TradeHub()
{
    static CStockMgr2 manager;
    return &manager;
}

BOOL CStockMgr2::Create(CWnd* manager)
{
    return CreateMessageWindow(manager);
}

void CStockMgr2::Fini()
{
    // Listeners go first, so that nothing done below can still send them a message.
    m_listeners.RemoveAll();
    m_pool.ClearPoolStockKey();
    m_series.clear();
    m_tradeUsers.clear();
    m_lists = nullptr;
    if (GetSafeHwnd())
        DestroyWindow();
}

void CStockMgr2::AskViewsToQuery()
{
    ::PostMessage(GetSafeHwnd(), WM_TRADE_QUERIED);
}

void CStockMgr2::SetTradeUser(cstr tsid, cstr uid)
{
    // The first ID of a service replaces an empty string and is not announced, nor is the same ID
    // in other letter case.
    const CString former = std::exchange(m_tradeUsers[tsid], uid);
    if (former.empty() || EqualsNoCase(former, uid))
        return;
    DealMgr()->ForgetLastChoices();
    SendNotifyWndMsg(WM_OTHER_TRADE_USER, 0, 0);
}

CString CStockMgr2::GetTradeUser(cstr tsid) const
{
    const auto found = m_tradeUsers.find(tsid.empty() ? DealMgr()->GetActServiceTSID() : tsid);
    return found != m_tradeUsers.end() ? found->second : CString();
}

std::unique_ptr<CStockKey> CStockMgr2::GetNewStockKey(cstr id)
{
    auto key = std::make_unique<CStockKey>();
    if (!key->Setup(id))
        return nullptr;
    key->LoadQuote();
    return key;
}

double CStockMgr2::GetPriceNow(const CStockKey& symbol, CString* text)
{
    const Quote& quote = symbol.GetQuote();
    // The order is the rank. NO_VALUE and MARKET_PRICE are skipped: without a last price and with
    // a best bid at market, the best ask is taken.
    const std::array prices = {quote.last, quote.bids[0].price, quote.asks[0].price, quote.reference};
    const auto known =
        std::ranges::find_if(prices, [](int price) { return price != NO_VALUE && price != MARKET_PRICE; });
    const double price = known != prices.end() ? static_cast<double>(*known) / GetDecimalBase(symbol) : 0;
    if (text)
        *text = known != prices.end() ? fmt::format("{:.{}f}", price, symbol.GetBaseAttr().decimals) : noPrice;
    return price;
}

double CStockMgr2::GetPriceNow(cstr id, CString* text)
{
    if (const auto key = GetNewStockKey(id))
        return GetPriceNow(*key, text);
    if (text)
        *text = noPrice;
    return 0;
}

int CStockMgr2::GetDecimalBase(const CStockKey& symbol)
{
    // Rounded, because pow gives a floating-point number and a plain cast could turn 99.99... into
    // 99.
    return static_cast<int>(std::lround(std::pow(10, symbol.GetBaseAttr().decimals)));
}

double CStockMgr2::StkFieldDouble(const CStockKey& symbol, int field)
{
    const double value = symbol.GetDoubleField(field);
    return value == NO_VALUE ? 0 : value;
}

double CStockMgr2::GetRisklessRData(const CStockKey& underlying)
{
    // A published 150 gives 0.015. A missing field comes back as 0 and so leads to the usual rate.
    const double published = StkFieldDouble(underlying, Field::AnnualRate) / 10000;
    return published > 0 ? published : OptionCalcEng::COptionCalcEng::usualRate;
}

const CFutOptSymbolArray& CStockMgr2::SeriesOf(int symbolType)
{
    // A new date makes a new entry and leaves the old ones, so references given out earlier stay
    // valid. An empty list is loaded again at the next call.
    CFutOptSymbolArray& series = m_series[{symbolType, NyDGetServerDate()}];
    if (series.empty())
        series = CFutOptSymbolArray::Load(symbolType);
    return series;
}

LRESULT CStockMgr2::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (std::ranges::count(passedOn, message) == 0)
        return CWnd::WindowProc(message, wParam, lParam);
    // The pool must take in the quote before the listeners hear of it, or they would read the
    // former one.
    if (message == WM_QUOTE_EVENT)
        m_pool.DoNyDSDataNotify(static_cast<int>(wParam), reinterpret_cast<const NyDNotify*>(lParam));
    else if (message == WM_TRADE_NOTICE)
        DealMgr()->GetTradeCenter().OnTradeNotice(*reinterpret_cast<const TradeNotice*>(lParam));
    SendNotifyWndMsg(message, wParam, lParam);
    return 0;
}
