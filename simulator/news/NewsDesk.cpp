#include "simulator/news/NewsDesk.h"

#include "simulator/catalog/Companies.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

constexpr const char* MARKET_WIRE = "SIMMKT";
constexpr const char* STOCK_WIRE = "SIMSTK";
constexpr const char* MARKET_CATEGORY = "C0101";
constexpr const char* FUTURES_CATEGORY = "C0102";
constexpr const char* STOCK_CATEGORY = "C0201";
constexpr const char* FLASH_CATEGORY = "C0202";
constexpr const char* DISCLAIMER = "\n\n本則新聞由模擬市場產生，並非真實行情。";

constexpr int DAYS_KEPT = 10;
constexpr int INDEX_REPORT_SECS = 900;
constexpr double MEAN_SECS_BETWEEN_STORIES = 200;

double ChangePercent(const Quote& quote)
{
    return 100.0 * (quote.LastOrReference() - quote.reference) / quote.reference;
}

// "上漲12.50"
CString MoveText(const CInstrument& instrument)
{
    const int change = instrument.Current().LastOrReference() - instrument.Current().reference;
    return (change < 0 ? "下跌" : "上漲") + PriceText(instrument.Attr(), std::abs(change));
}

CString RangeText(const CInstrument& instrument)
{
    const Quote& quote = instrument.Current();
    const auto text = [&](int price) { return PriceText(instrument.Attr(), price); };
    return fmt::format("{}今日以{}開出，盤中最高{}、最低{}，目前報{}，漲跌幅{:+.2f}%。", instrument.Attr().name,
                       text(quote.open), text(quote.high), text(quote.low), text(quote.last), ChangePercent(quote));
}

const char* StockVerb(const Quote& quote)
{
    if (quote.last == quote.limitUp || quote.last == quote.limitDown)
        return quote.last == quote.limitUp ? "買盤湧入攻上漲停" : "賣壓沉重打入跌停";
    const double change = ChangePercent(quote);
    return change > 3      ? "帶量大漲"
           : change > 0.5  ? "買盤進駐走高"
           : change > -0.5 ? "平盤附近整理"
           : change > -3   ? "遭調節走低"
                           : "賣壓出籠重挫";
}

}  // namespace

CNewsDesk::CNewsDesk(CMarket& market)
    : m_market(market)
{
    market.AddReporter(*this);
}

std::vector<NewsProviderInfo> CNewsDesk::Providers()
{
    return {{MARKET_WIRE, "模擬盤勢"}, {STOCK_WIRE, "模擬快訊"}};
}

std::vector<NewsCategoryInfo> CNewsDesk::Categories()
{
    return {
        {"", "C01", "盤勢"}, {"C01", MARKET_CATEGORY, "台股盤勢"}, {"C01", FUTURES_CATEGORY, "期權盤勢"},
        {"", "C02", "個股"}, {"C02", STOCK_CATEGORY, "焦點個股"},  {"C02", FLASH_CATEGORY, "即時快訊"},
    };
}

std::vector<NewsDayInfo> CNewsDesk::Days(const CString& provider) const
{
    return m_stories.With([&](const auto& days) {
        std::vector<NewsDayInfo> found;
        for (const auto& [day, stories] : days) {
            if (day.first == provider)
                found.push_back({provider, day.second, static_cast<int>(stories.size())});
        }
        return found;
    });
}

std::vector<NewsHeadline> CNewsDesk::Headlines(const CString& provider, int date) const
{
    return m_stories.With([&](const auto& days) {
        std::vector<NewsHeadline> headlines;
        if (const auto day = days.find({provider, date}); day != days.end())
            std::ranges::transform(day->second, std::back_inserter(headlines), &Story::headline);
        return headlines;
    });
}

CString CNewsDesk::Text(const CString& provider, int date, int sequence) const
{
    return m_stories.With([&](const auto& days) {
        const auto day = days.find({provider, date});
        const bool exists = day != days.end() && sequence >= 1 && sequence <= std::ssize(day->second);
        return exists ? day->second[sequence - 1].text : CString();
    });
}

void CNewsDesk::Flash(const CString& text, CTime now)
{
    Publish(STOCK_WIRE, now.GetSecondsOfDay(), {FLASH_CATEGORY}, text, text);
}

void CNewsDesk::OnDayOpened(int date)
{
    m_random = CRandom(m_market.Seed(), date, "news");
    m_unreported.clear();
    for (const CInstrument* instrument : m_market.Instruments().Listed()) {
        const Profile& profile = instrument->GetProfile();
        if (instrument->Attr().type == SymbolType::Stock && profile.sector != Profile::NO_SECTOR && !profile.isMadeUp)
            m_unreported.push_back(instrument);
    }

    m_stories.With([&](auto& days) {
        std::erase_if(days, [&](const auto& day) {
            return day.first.second >= date || day.first.second < AddDays(date, -DAYS_KEPT);
        });
        for (const NewsProviderInfo& provider : Providers())
            days[{provider.id, date}];
    });
    for (const NewsProviderInfo& provider : Providers())
        m_market.Outbox().Add(NyDNotify{.event = NyDEvent::NewsSunrise, .detail = NewsDetail{provider.id, date}});
}

void CNewsDesk::OnSecond(CTime now)
{
    const int seconds = now.GetSecondsOfDay();
    if (seconds % (2 * INDEX_REPORT_SECS) == INDEX_REPORT_SECS + 300 && seconds < FUTURES_CLOSE)
        ReportFutures(seconds);
    if (seconds < STOCKS_OPEN || seconds > STOCKS_CLOSE)
        return;
    if (seconds % INDEX_REPORT_SECS == 0)
        ReportIndex(seconds == STOCKS_OPEN ? "開盤" : seconds == STOCKS_CLOSE ? "收盤" : "盤中", seconds);
    else if (seconds > STOCKS_OPEN && m_random.Chance(1 / MEAN_SECS_BETWEEN_STORIES))
        ReportStock(seconds);
}

void CNewsDesk::ReportIndex(const char* occasion, int seconds)
{
    const CInstrument& index = *m_market.Instruments().Find(MARKET_INDEX_ID);
    Publish(MARKET_WIRE, seconds, {MARKET_CATEGORY, MARKET_INDEX_ID},
            fmt::format("《台股{}》加權指數{}點，報{}點", occasion, MoveText(index),
                        PriceText(index.Attr(), index.Current().last)),
            RangeText(index) + fmt::format("累計成交金額{:.0f}億元。", index.Current().tradedValue / 1e8));
}

void CNewsDesk::ReportFutures(int seconds)
{
    const CInstrument& futures = *m_market.Instruments().Find(NEAR_FUTURES_ID);
    if (!futures.Current().HasTraded())
        return;
    Publish(MARKET_WIRE, seconds, {FUTURES_CATEGORY, NEAR_FUTURES_ID},
            fmt::format("《期貨》台指期{}點，報{}點", MoveText(futures), futures.Current().last),
            RangeText(futures) + fmt::format("累計成交{}口。", futures.Current().totalVolume));
}

void CNewsDesk::ReportStock(int seconds)
{
    const auto mover = std::ranges::max_element(
        m_unreported, {}, [](const CInstrument* stock) { return std::abs(ChangePercent(stock->Current())); });
    if (mover == m_unreported.end() || !(*mover)->Current().HasTraded())
        return;
    const CInstrument& stock = **mover;
    m_unreported.erase(mover);

    const BaseAttr& attr = stock.Attr();
    const Quote& quote = stock.Current();
    Publish(STOCK_WIRE, seconds, {STOCK_CATEGORY, attr.id},
            fmt::format("《{}》{}({}){}，報{}元", Sectors()[stock.GetProfile().sector].name, attr.name, attr.tradeCode,
                        StockVerb(quote), PriceText(attr, quote.last)),
            RangeText(stock)
                + fmt::format("累計成交{}張，前一交易日全日為{}張。", quote.totalVolume, quote.previousVolume));
}

void CNewsDesk::Publish(const char* provider, int seconds, std::vector<CString> codes, CString title, CString text)
{
    const int date = m_market.TradingDate();
    const int sequence = m_stories.With([&](auto& days) {
        std::vector<Story>& stories = days[{provider, date}];
        const int next = static_cast<int>(stories.size()) + 1;
        stories.push_back(
            {{provider, date, ToHhmmss(seconds), next, std::move(codes), std::move(title)}, text + DISCLAIMER});
        return next;
    });
    m_market.Outbox().Add(NyDNotify{.event = NyDEvent::NewsTick, .detail = NewsDetail{provider, date, sequence, 1}});
}
