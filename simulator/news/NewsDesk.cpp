/*
 * Writes news stories from the market's quotes and keeps them by provider and day. OnDayOpened
 * sorts the symbols into lists and starts the day's archive; OnSecond then decides what is
 * reported and when. A report goes from Report through WriteStory to Publish, which files the
 * story and announces it in the market's outbox. Stories about past days are written only when
 * Days is first asked for after a day has opened.
 */
#include "simulator/news/NewsDesk.h"

#include "simulator/catalog/Companies.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/history/PastDays.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <set>

namespace {

constexpr const char* MARKET_WIRE = "SIMMKT";
constexpr const char* STOCK_WIRE = "SIMSTK";
constexpr const char* MARKET_CATEGORY = "C0101";
constexpr const char* FUTURES_CATEGORY = "C0102";
constexpr const char* HONG_KONG_MARKET_CATEGORY = "C0103";
constexpr const char* STOCK_CATEGORY = "C0201";
constexpr const char* FLASH_CATEGORY = "C0202";
constexpr const char* HONG_KONG_STOCK_CATEGORY = "C0203";
constexpr const char* HONG_KONG_INDEX_ID = "HSI.HK";

constexpr int DAYS_KEPT = 31;
constexpr int INDEX_REPORT_SECS = 900;
constexpr int FUTURES_REPORT_OFFSET = 1200, HONG_KONG_REPORT_OFFSET = 300;  // seconds after the begin of each half hour
// Turned into a chance of 1/200 for a second, which makes the gaps 200 seconds long on average.
constexpr double MEAN_SECS_BETWEEN_STORIES = 200;
constexpr double MEAN_SECS_BETWEEN_HONG_KONG_STORIES = 900;
// How many stocks have reports about past days. The busiest are chosen.
constexpr size_t STOCKS_WITH_PAST = 10, HONG_KONG_STOCKS_WITH_PAST = 8;

bool IsInHongKong(const BaseAttr& attr)
{
    return attr.id.ends_with(".HK");
}

ReportedDay FiguresOf(const Quote& quote, bool isOver = false)
{
    return {quote.reference,
            quote.open,
            quote.high,
            quote.low,
            quote.LastOrReference(),
            static_cast<double>(quote.totalVolume),
            static_cast<double>(quote.previousVolume),
            quote.last == quote.limitUp || quote.last == quote.limitDown,
            isOver};
}

// The bar of the day before supplies the reference price and the volume to compare with.
ReportedDay FiguresOf(const VELHistData& bar, const VELHistData& before)
{
    return {before.close, bar.open, bar.high, bar.low, bar.close, bar.volume, before.volume, false, true};
}

std::vector<const CInstrument*> BusiestOf(std::vector<const CInstrument*> stocks, size_t count)
{
    // Busiest first; stocks with equal activity keep their order, so the choice is the same each
    // time.
    std::ranges::stable_sort(stocks, std::greater(),
                             [](const CInstrument* stock) { return stock->GetProfile().activity; });
    // The minimum keeps a short list from being filled up with null pointers.
    stocks.resize(std::min(count, stocks.size()));
    return stocks;
}

}  // namespace

CNewsDesk::CNewsDesk(CMarket& market, const CPastDays& past)
    : m_market(market)
    , m_past(past)
{
    // The market keeps calling this object from now on, so it must stay at its address.
    market.AddReporter(*this);
}

std::vector<NewsProviderInfo> CNewsDesk::Providers()
{
    return {{MARKET_WIRE, "模擬盤勢"}, {STOCK_WIRE, "模擬快訊"}};
}

std::vector<NewsCategoryInfo> CNewsDesk::Categories()
{
    return {
        {"", "C01", "盤勢"},
        {"C01", MARKET_CATEGORY, "台股盤勢"},
        {"C01", FUTURES_CATEGORY, "期權盤勢"},
        {"C01", HONG_KONG_MARKET_CATEGORY, "港股盤勢"},
        {"", "C02", "個股"},
        {"C02", STOCK_CATEGORY, "焦點個股"},
        {"C02", FLASH_CATEGORY, "即時快訊"},
        {"C02", HONG_KONG_STOCK_CATEGORY, "港股焦點"},
    };
}

std::vector<NewsDayInfo> CNewsDesk::Days(const CString& provider) const
{
    return m_archive.With([&](Archive& archive) {
        // Comes first, so that the past days are in the list. Headlines and Text do not do this:
        // they find past stories only once Days has been called.
        WritePast(archive);
        std::vector<NewsDayInfo> found;
        for (const auto& [day, stories] : archive.days) {
            if (day.first == provider)
                found.push_back({provider, day.second, static_cast<int>(stories.size())});
        }
        return found;
    });
}

std::vector<NewsHeadline> CNewsDesk::Headlines(const CString& provider, int date) const
{
    return m_archive.With([&](const Archive& archive) {
        std::vector<NewsHeadline> headlines;
        if (const auto day = archive.days.find({provider, date}); day != archive.days.end())
            std::ranges::transform(day->second, std::back_inserter(headlines), &Story::headline);
        return headlines;
    });
}

CString CNewsDesk::Text(const CString& provider, int date, int sequence) const
{
    return m_archive.With([&](const Archive& archive) {
        const auto day = archive.days.find({provider, date});
        // Sequences count from 1, and an unknown day or sequence gives an empty text.
        const bool exists = day != archive.days.end() && sequence >= 1 && sequence <= std::ssize(day->second);
        return exists ? day->second[sequence - 1].text : CString();
    });
}

void CNewsDesk::Flash(const CString& text, CTime now)
{
    const Article article = FlashArticle(text);
    // The sequence of 0 is a placeholder that Archive::Add replaces.
    Publish({{STOCK_WIRE, m_market.TradingDate(), now.GetHhmmss(), 0, {FLASH_CATEGORY}, article.title}, article.text});
}

void CNewsDesk::OnDayOpened(int date)
{
    // Seeded by the market's seed and the date, so a day draws the same random numbers whenever it
    // is run.
    m_random = CRandom(m_market.Seed(), date, "news");
    // ReportMover takes stocks out of these lists, so they are filled anew for each day.
    m_unreported.clear();
    m_unreportedInHongKong.clear();
    std::vector<const CInstrument*> withPast;
    for (const CInstrument* instrument : m_market.Instruments().Listed()) {
        const Profile& profile = instrument->GetProfile();
        if (instrument->Attr().id == MARKET_INDEX_ID || instrument->Attr().id == HONG_KONG_INDEX_ID)
            withPast.push_back(instrument);
        else if (!profile.sectorIndexId.empty())
            m_unreportedInHongKong.push_back(instrument);
        else if (instrument->Attr().type == SymbolType::Stock && profile.sector != Profile::NO_SECTOR
                 && !profile.isMadeUp)
            m_unreported.push_back(instrument);
    }
    // The busiest stocks are copied, not moved: they stay in `m_unreported` and can be reported
    // again as movers.
    m_busiest = BusiestOf(m_unreported, STOCKS_WITH_PAST);
    std::ranges::copy(m_busiest, std::back_inserter(withPast));
    std::ranges::copy(BusiestOf(m_unreportedInHongKong, HONG_KONG_STOCKS_WITH_PAST), std::back_inserter(withPast));

    m_archive.With([&](Archive& archive) {
        // Days from `date` on are dropped in case the clock was set back. Days without stories go
        // as well, because WritePast takes a day that has an entry as reported.
        std::erase_if(archive.days, [&](const auto& day) {
            return day.first.second >= date || day.first.second < AddDays(date, -DAYS_KEPT) || day.second.empty();
        });
        for (const NewsProviderInfo& provider : Providers())
            archive.days[{provider.id, date}];
        archive.today = date;
        archive.awaitingPast = std::move(withPast);
    });
    // Announced after the archive is ready, so that a client that asks at once finds the new day.
    for (const NewsProviderInfo& provider : Providers())
        m_market.Outbox().Add(NyDNotify{.event = NyDEvent::NewsSunrise, .detail = NewsDetail{provider.id, date}});
}

void CNewsDesk::OnSecond(CTime now)
{
    const CInstrumentTable& table = m_market.Instruments();
    const int seconds = now.GetSecondsOfDay();
    // The remainder within the half hour: 10:20:00 is 37200, which leaves 1200, so futures are
    // reported at 20 and 50 minutes past the hour and Hong Kong at 5 and 35.
    const int inHalfHour = seconds % (2 * INDEX_REPORT_SECS);
    if (inHalfHour == FUTURES_REPORT_OFFSET && seconds < FUTURES_CLOSE)
        Report(table.Find(NEAR_FUTURES_ID), seconds);
    if (inHalfHour == HONG_KONG_REPORT_OFFSET && seconds < LAST_CLOSE)
        Report(table.Find(HONG_KONG_INDEX_ID), seconds);
    if (seconds < LAST_CLOSE && m_random.Chance(1 / MEAN_SECS_BETWEEN_HONG_KONG_STORIES))
        ReportMover(m_unreportedInHongKong, seconds);

    // The second of the close itself still counts, as it brings the closing report of the index.
    if (seconds < STOCKS_OPEN || seconds > STOCKS_CLOSE)
        return;
    // At most one of these three reports is made in a second. The index takes 9:00, so `minute` is
    // at least 1 below. With ten stocks, the busiest are reported from 9:01 to 9:10, ahead of the
    // next index report at 9:15.
    if (seconds % INDEX_REPORT_SECS == 0)
        Report(table.Find(MARKET_INDEX_ID), seconds);
    else if (const int minute = (seconds - STOCKS_OPEN) / 60; seconds % 60 == 0 && minute <= std::ssize(m_busiest))
        Report(m_busiest[minute - 1], seconds);
    else if (m_random.Chance(1 / MEAN_SECS_BETWEEN_STORIES))
        ReportMover(m_unreported, seconds);
}

int CNewsDesk::Archive::Add(Story story)
{
    std::vector<Story>& stories = days[{story.headline.provider, story.headline.date}];
    // The sequence is the place in the list plus one. Text relies on this, so stories may only be
    // appended.
    story.headline.sequence = static_cast<int>(stories.size()) + 1;
    return stories.emplace_back(std::move(story)).headline.sequence;
}

CNewsDesk::Story CNewsDesk::WriteStory(const CInstrument& instrument, const ReportedDay& day, int date, int seconds)
{
    const SharedAttr attr = instrument.ShareAttr();
    const auto story = [&](const char* provider, const char* category, const Article& article) {
        return Story{{provider, date, ToHhmmss(seconds), 0, {category, attr->id}, article.title}, article.text};
    };
    // The close is tested first, since past days come with times after it.
    const CString occasion = day.isOver ? "收盤" : seconds == STOCKS_OPEN ? "開盤" : "盤中";
    if (attr->id == MARKET_INDEX_ID)
        return story(MARKET_WIRE, MARKET_CATEGORY, IndexArticle("台股" + occasion, *attr, day));
    // Has to come before the test for Hong Kong stocks, because the id of this index ends in .HK
    // too.
    if (attr->id == HONG_KONG_INDEX_ID)
        return story(MARKET_WIRE, HONG_KONG_MARKET_CATEGORY, IndexArticle("港股" + occasion, *attr, day));
    if (attr->id == NEAR_FUTURES_ID)
        return story(MARKET_WIRE, FUTURES_CATEGORY, FuturesArticle(*attr, day));
    if (IsInHongKong(*attr))
        return story(STOCK_WIRE, HONG_KONG_STOCK_CATEGORY, StockArticle("港股", *attr, day));
    // The sector is used as an index, so the stock must have one; OnDayOpened picks only such
    // stocks.
    return story(STOCK_WIRE, STOCK_CATEGORY,
                 StockArticle(Sectors()[instrument.ShareProfile()->sector].name, *attr, day));
}

void CNewsDesk::WritePast(Archive& archive) const
{
    constexpr int SECS_BETWEEN_REPORTS = 240;
    std::set<int> written;
    for (const auto& [day, stories] : archive.days)
        written.insert(day.second);

    // Empties the list, so the past is written once for each opened day and later calls find
    // nothing to do.
    const std::vector<const CInstrument*> awaitingPast = std::exchange(archive.awaitingPast, {});
    // The first trading day that is kept: the search starts 32 days back and moves on to the next
    // trading day. The loop then looks for a day without stories.
    int day = NextTradingDay(AddDays(archive.today, -DAYS_KEPT - 1));
    while (day < archive.today && written.contains(day))
        day = NextTradingDay(day);
    if (day >= archive.today)
        return;  // nothing is missing: the market ran on all of these days, and has reported them

    for (int delay = 0; const CInstrument* instrument : awaitingPast) {
        const std::vector<VELHistData> bars = m_past.NewestDays(*instrument, DAYS_KEPT);
        delay += SECS_BETWEEN_REPORTS;
        // Each symbol gets its own time after the close: 13:34 for the first, 13:38 for the
        // second. Those from Hong Kong count from 16:00.
        const int seconds = (IsInHongKong(*instrument->ShareAttr()) ? LAST_CLOSE : STOCKS_CLOSE) + delay;
        // Goes from the newest bar back. It stops before index 0, because a story needs the bar of
        // the day before.
        for (auto index = std::ssize(bars) - 1; index > 0 && bars[index].date >= AddDays(archive.today, -DAYS_KEPT);
             --index) {
            // Days that the market has reported itself are left alone. `written` is not updated in
            // this loop, or only the first symbol would get a story for a missing day.
            if (!written.contains(bars[index].date))
                archive.Add(
                    WriteStory(*instrument, FiguresOf(bars[index], bars[index - 1]), bars[index].date, seconds));
        }
    }
}

void CNewsDesk::Report(const CInstrument* instrument, int seconds)
{
    // The market index is reported even before its first trade, which the report at the open
    // needs.
    if (!instrument || (!instrument->Current().HasTraded() && instrument->Attr().id != MARKET_INDEX_ID))
        return;
    // Only a report at exactly 13:30:00 is a closing one, and not for Hong Kong, which trades on.
    const bool isOver = seconds == STOCKS_CLOSE && !IsInHongKong(instrument->Attr());
    Publish(WriteStory(*instrument, FiguresOf(instrument->Current(), isOver), m_market.TradingDate(), seconds));
}

void CNewsDesk::ReportMover(std::vector<const CInstrument*>& unreported, int seconds)
{
    // The largest move in either direction wins, and the first in the list if several are equal.
    const auto mover = std::ranges::max_element(
        unreported, {}, [](const CInstrument* stock) { return std::abs(FiguresOf(stock->Current()).ChangePercent()); });
    // If even the largest mover has not traded, nothing is reported and the stock stays in the
    // list.
    if (mover == unreported.end() || !(*mover)->Current().HasTraded())
        return;
    Report(*mover, seconds);
    // A stock is reported as a mover only once a day. `mover` is still valid here, as Report does
    // not touch the list.
    unreported.erase(mover);
}

void CNewsDesk::Publish(Story story)
{
    // Filled in before the story is moved away below. The sequence is known only after Add has
    // filed the story.
    NewsDetail notice{story.headline.provider, story.headline.date, 0, 1};
    notice.firstSequence = m_archive.With([&](Archive& archive) { return archive.Add(std::move(story)); });
    // Sent last, so that the story can be read by the time the notice arrives.
    m_market.Outbox().Add(NyDNotify{.event = NyDEvent::NewsTick, .detail = notice});
}
