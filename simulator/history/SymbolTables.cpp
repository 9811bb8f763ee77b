/*
 * Builds the text tables for one symbol, mostly from its finished days and the trades in them.
 * SymbolTable picks the builder by block number, and a block it does not know gives no rows.
 * LastDays and DaysBeforeToday cut the wanted stretch out of the day bars, which run from old to
 * new. PaymentsOf finds the dividends for the dividend table and for DividendPerShare, whose
 * figure also appears on the overview page. Tables are worked out anew for each request, and
 * nothing is kept between calls.
 */
#include "simulator/history/SymbolTables.h"

#include "platform/core/Calendar.h"
#include "simulator/catalog/Directory.h"
#include "simulator/history/Dividends.h"
#include "simulator/history/RelatedProducts.h"
#include "simulator/market/PriceModel.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace {

constexpr int DAYS_OF_VOLUME_BY_PRICE = 10;
constexpr int FINISHED_DAY_COUNT = 260;

std::vector<VELHistData> LastDays(const VELHistData* first, const VELHistData* end, int count)
{
    // The count is cut to what is there, so a young symbol with 5 days gives 5 when 10 are wanted,
    // and the start never falls before `first`.
    return {end - std::min<std::ptrdiff_t>(count, end - first), end};
}

// Returns the last `count` days, without today. After the close today is among the finished days, but is left out, too.
std::vector<VELHistData> DaysBeforeToday(const CPastDays& past, const CInstrument& instrument, int count)
{
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    const int today = instrument.Snapshot().quote.tradingDate;
    // The bound is the first bar that is not before today, whether or not today has a bar yet.
    // With bars for days 1 to 3 and a count of 2, this gives days 1 and 2 if today is day 3, and
    // days 2 and 3 if it is day 4.
    return LastDays(days.begin(), std::ranges::lower_bound(days, today, {}, &VELHistData::date), count);
}

std::vector<DBItem> VolumeByPrice(const CPastDays& past, const CInstrument& instrument, bool leavesOutToday)
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> all = past.Bars(instrument, {BarLength::Day});
    // Nine days without today leave room for today as the tenth. Otherwise the last ten bars are
    // taken, which include today once it is finished.
    const std::vector<VELHistData> days = leavesOutToday
                                              ? DaysBeforeToday(past, instrument, DAYS_OF_VOLUME_BY_PRICE - 1)
                                              : LastDays(all.begin(), all.end(), DAYS_OF_VOLUME_BY_PRICE);
    // The highest price comes first. The sums are in shares, not lots, and need 64 bits: 3 lots of
    // 1000 count as 3000, and ten days of a busy stock can exceed an int.
    std::map<int, std::int64_t, std::greater<>> shares;
    for (const VELHistData& bar : days) {
        const QuoteSnapshot day = past.Day(instrument, bar.date);
        for (const Trade& trade : day.trades)
            shares[trade.price] += std::int64_t{trade.volume} * attr->tradingUnit;
    }
    std::vector<DBItem> items;
    // The rows bear the date of the last day. `days.back()` is reached only when a trade was
    // found, so there is at least one day.
    for (const auto& [price, count] : shares)
        items.push_back({days.back().date, {PriceText(*attr, price), std::to_string(count)}});
    return items;
}

std::vector<DBItem> FinishedDays(const CPastDays& past, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    std::vector<DBItem> items;
    // Newest first. Unlike TradingDates, this keeps today in the list once its bar is there.
    for (const VELHistData& day : days | std::views::reverse | std::views::take(FINISHED_DAY_COUNT))
        items.push_back({day.date, {PriceText(*attr, day.close)}});
    return items;
}

// A dividend of a past day, as found by PaymentsOf.
struct Payment {
    int date;  // first day on which the price no longer includes the dividend
    // Per share, in units of the currency rather than in the scaled integers of prices.
    double cash;
    bool withShares;
};

std::vector<Payment> PaymentsOf(const CPastDays& past, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    const int firstTradedHere = instrument.GetPast().firstDate;
    std::vector<Payment> payments;
    // Starts at the second bar, because the cash is worked out from the close of the day before.
    // Days from the first date of the instrument's own past onwards are left out.
    for (int i = 1; i < days.size() && days[i].date < firstTradedHere; ++i) {
        // The cash is a fixed share of the last close before the date. If the yield were 0.03, a
        // close of 10000 at a scale of 100 would pay 3.00.
        if (const Dividend dividend = DividendOn(*attr, days[i].date); dividend != Dividend::None)
            payments.push_back({days[i].date, days[i - 1].close / PriceScale(*attr) * CASH_YIELD,
                                dividend == Dividend::CashAndShares});
    }
    return payments;
}

// Dividends: a row has the date, a description and the kind.
std::vector<DBItem> ExRights(const CPastDays& past, const CInstrument& instrument)
{
    std::vector<DBItem> items;
    for (const Payment& payment : PaymentsOf(past, instrument)) {
        const CString cash = fmt::format("現金股利 {:.2f} 元", payment.cash);
        // The kind is 3 with shares and 1 for cash alone. The share part is a fixed text, as a
        // Payment holds no amount for it.
        items.push_back(
            {payment.date,
             {std::to_string(payment.date), payment.withShares ? CString(cash + "，股票股利 0.50 元") : cash,
              payment.withShares ? "3" : "1"}});
    }
    return items;
}

std::vector<DBItem> TradingDates(const CPastDays& past, const CInstrument& instrument)
{
    std::vector<CString> dates;
    // One row holds the dates from old to new. It is returned even when the list is empty.
    for (const VELHistData& day : DaysBeforeToday(past, instrument, FINISHED_DAY_COUNT))
        dates.push_back(std::to_string(day.date));
    return {{.texts = {Join(dates, ",")}}};
}

// Ratings: a row has the agency, its rating, its outlook and a number that is not shown. Two agencies have rated the
// stock on the latest day.
std::vector<DBItem> Ratings(const CPastDays& past, const CInstrument& instrument)
{
    constexpr std::pair<const char*, int> AGENCIES_AND_AGES[] = {{"維港評級", 12}, {"獅山信評", 12}, {"南丫研究", 70}};
    constexpr std::array RATINGS = {"AA", "AA-", "A+", "A", "A-", "BBB+"};
    constexpr std::array OUTLOOKS = {"正面", "穩定", "負面"};
    const SharedAttr attr = instrument.ShareAttr();
    std::vector<DBItem> items;
    if (!IsHongKongStock(*attr))
        return items;
    // The seed has no date in it, so a stock keeps its ratings from day to day while their dates
    // move on.
    CRandom random(0, attr->id);
    for (const auto& [agency, age] : AGENCIES_AND_AGES) {
        // The first of the last `age` days is the day that many trading days ago, or the oldest
        // one if there are fewer.
        const int date = DaysBeforeToday(past, instrument, age).front().date;
        // Values in braces are evaluated from left to right, so the rating is drawn before the
        // outlook. Another order of draws would change the ratings of the stocks.
        items.push_back(
            {date, {agency, RATINGS[random.Below(RATINGS.size())], OUTLOOKS[random.Below(OUTLOOKS.size())], "0"}});
    }
    return items;
}

// A table of the last twelve months, newest first.
CString Months(const CPastDays& past, const CInstrument& instrument)
{
    constexpr int MONTH_COUNT = 12;
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> all = past.Bars(instrument, {BarLength::Months});
    // One month more than is shown: the oldest serves only as the base for the change of the next.
    const std::vector<VELHistData> months = LastDays(all.begin(), all.end(), MONTH_COUNT + 1);
    CString html = "<h2 class=name>近一年</h2><table width='100%'><tr><th align=left>月份</th>";
    for (const char* title : {"收盤", "漲跌%", "最高", "最低", "成交量"})
        html += fmt::format("<th align=right>{}</th>", title);
    // The index is unsigned. Without any months `size() - 1` wraps round to a huge number, which
    // the second condition catches; month 0 is never shown.
    for (std::size_t i = months.size() - 1; i > 0 && i < months.size(); --i) {
        const VELHistData& month = months[i];
        // A close of 105 after 100 gives +5.00. No change counts as up.
        const double change = 100.0 * month.close / months[i - 1].close - 100;
        html += fmt::format("<tr{}><td>{}/{:02}</td><td align=right>{}</td><td align=right class={}>{:+.2f}</td>"
                            "<td align=right>{}</td><td align=right>{}</td><td align=right>{:.0f}</td></tr>",
                            i % 2 ? "" : " class=stripe", YearOf(month.date), MonthOf(month.date),
                            PriceText(*attr, month.close), change < 0 ? "down" : "up", change,
                            PriceText(*attr, month.high), PriceText(*attr, month.low), month.volume);
    }
    return html + "</table>";
}

std::vector<DBItem> Overview(const CPastDays& past, const CInstrument& instrument)
{
    constexpr std::pair<int, const char*> FIGURES[] = {{Field::EarningsPerShare, "每股盈餘"},
                                                       {Field::PriceEarningsRatio, "本益比"},
                                                       {Field::NetWorthPerShare, "每股淨值"}};
    const SharedAttr attr = instrument.ShareAttr();
    const std::vector<VELHistData> year = DaysBeforeToday(past, instrument, FINISHED_DAY_COUNT);
    // The highest, the lowest and the last day below need at least one day.
    if (year.empty())
        return {};
    std::vector<std::pair<const char*, CString>> facts;
    // Figures that the symbol does not have are left out, so the number of facts varies.
    for (const auto& [field, label] : FIGURES) {
        if (attr->numbers.contains(field))
            facts.emplace_back(label, fmt::format("{:.2f}", attr->numbers.at(field)));
    }
    if (const double dividend = DividendPerShare(past, instrument); dividend > 0)
        facts.emplace_back("每股股利", fmt::format("{:.2f}", dividend));
    // The label gives the unit as hundred millions, hence the division by 1e8.
    if (attr->numbers.contains(Field::MarketValue))
        facts.emplace_back("市值(億)", fmt::format("{:.0f}", attr->numbers.at(Field::MarketValue) / 1e8));
    facts.emplace_back("一年最高", PriceText(*attr, std::ranges::max(year, {}, &VELHistData::high).high));
    facts.emplace_back("一年最低", PriceText(*attr, std::ranges::min(year, {}, &VELHistData::low).low));
    facts.emplace_back("平均日量", std::to_string(attr->averageVolume));
    facts.emplace_back("幣別", attr->currency);

    // Doubled braces are how fmt writes a single one, which the style sheet needs.
    CString html = fmt::format("<style>h2 {{ margin: 4px 0; font-weight: normal; }}</style><body><h2 class=name>{} "
                               "({})</h2><table width='100%'>",
                               attr->name, attr->id);
    // Two facts share a table row: an even index opens a new one. HTML lets the closing tag of a
    // row be left out, so an odd number of facts needs no extra care.
    for (std::size_t i = 0; i < facts.size(); ++i)
        html += fmt::format("{}<th align=left width='12%'>{}</th><td width='38%'>{}</td>", i % 2 ? "" : "<tr>",
                            facts[i].first, facts[i].second);
    html += "</table>" + Months(past, instrument) + "</body>";
    return {{year.back().date, {html}}};
}

std::vector<DBItem> HongKongSectorMembers(const CInstrumentTable& table, cstr indexId)
{
    // In Hong Kong the stocks name their sector index, so the members are found by going through
    // the listed symbols.
    std::vector<CString> ids;
    for (const CInstrument* stock : table.Listed()) {
        if (stock->ShareProfile()->sectorIndexId == indexId)
            ids.push_back(stock->ShareAttr()->id);
    }
    return ids.empty() ? std::vector<DBItem>() : std::vector<DBItem>{{.texts = {Join(ids, ",")}}};
}

// The members of a sector, for its index as well as for each of its stocks.
std::vector<DBItem> SectorMembers(const CInstrumentTable& table, const CInstrument& instrument)
{
    const auto own = instrument.ShareProfile();
    if (!own->memberIds.empty())
        return {{.texts = {Join(own->memberIds, ",")}}};
    // A stock names its sector index; a symbol that names none is taken to be the index itself, so
    // its own id is searched for.
    if (instrument.ShareAttr()->exchange == Exchange::HongKong)
        return HongKongSectorMembers(table,
                                     own->sectorIndexId.empty() ? instrument.ShareAttr()->id : own->sectorIndexId);
    if (own->sector == Profile::NO_SECTOR)
        return {};
    // The first listed symbol of the same sector that has members stands for the sector. The call
    // to itself goes only one level deep, as that symbol has members and returns them at once.
    for (const CInstrument* other : table.Listed()) {
        if (const auto profile = other->ShareProfile(); profile->sector == own->sector && !profile->memberIds.empty())
            return SectorMembers(table, *other);
    }
    return {};
}

// Four price levels of support and resistance, worked out from the last finished day. The highest comes first.
std::vector<DBItem> SupportAndResistance(const CPastDays& past, const CInstrument& instrument)
{
    const std::vector<VELHistData> days = DaysBeforeToday(past, instrument, 1);
    if (days.empty())
        return {};
    const VELHistData& day = days.back();
    // The close counts twice. A high of 110, a low of 100 and a close of 106 give a pivot of 105.5
    // and a range of 10, and so the levels 115.5, 111, 101 and 95.5.
    const double pivot = (day.high + day.low + 2.0 * day.close) / 4;
    const double range = day.high - day.low;
    const double levels[] = {pivot + range, 2 * pivot - day.low, 2 * pivot - day.high, pivot - range};

    const SharedAttr attr = instrument.ShareAttr();
    const TextTable keys = InformationRows(InfoTable::SupportAndResistanceKeys);
    std::vector<DBItem> items;
    // The keys are matched to the levels by position, so the table must list them from the highest
    // level down and have no more than four. Levels are rounded to valid prices.
    for (std::size_t i = 0; i < keys.size(); ++i)
        items.push_back({day.date, {keys[i][0], PriceText(*attr, NearestPrice(*attr, levels[i]))}});
    return items;
}

// CSignalRule: buys when the close crosses its average in the direction of the long trend, and sells when it crosses
// back.
class CSignalRule {
public:
    // Buy and SellShort open a position, Sell and Cover close it. The numbers go into the table as
    // they are.
    enum Code { None = 0, Buy = 1, Sell = 999, SellShort = -1, Cover = -999 };

    CSignalRule(int averageDays, int trendDays)
        : m_averageWeight(2.0 / (averageDays + 1))
        , m_trendWeight(2.0 / (trendDays + 1))
    {
    }

    // Takes the closes one by one from old to new, as both averages and the position carry over
    // from call to call.
    Code Next(double close)
    {
        // Zero means that there was no close yet; the first one starts both averages.
        m_average = m_average == 0 ? close : std::lerp(m_average, close, m_averageWeight);
        m_trend = m_trend == 0 ? close : std::lerp(m_trend, close, m_trendWeight);
        // Closing a position comes first and ends the call, so the same close cannot open the
        // opposite one. The exchange clears the position and tells which kind it was.
        if ((m_position == Buy && close < m_average) || (m_position == SellShort && close > m_average))
            return std::exchange(m_position, None) == Buy ? Sell : Cover;
        // The product is positive only if the close, the average and the trend are in rising or in
        // falling order. A close of 105, an average of 102 and a trend of 100 give 3 * 2 = 6,
        // which leads to Buy. The first close gives 0 and no signal.
        if (m_position != None || (close - m_average) * (m_average - m_trend) <= 0)
            return None;
        return m_position = close > m_average ? Buy : SellShort;
    }

private:
    double m_averageWeight, m_trendWeight;
    double m_average = 0, m_trend = 0;
    // Holds None, Buy or SellShort, never one of the closing codes.
    Code m_position = None;
};

// Trading signals: a row has the date, the swing code, the short-term code, and a price for each of the two.
std::vector<DBItem> TradingSignals(const CPastDays& past, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    CSignalRule swing(30, 120), shortTerm(8, 30);
    std::vector<DBItem> items;
    // Both rules must see each day, even one without a signal, or their averages would be wrong
    // later. That is why the two calls come before the test that skips the row.
    for (const VELHistData& day : past.Bars(instrument, {BarLength::Day})) {
        const int swingCode = swing.Next(day.close);
        const int shortTermCode = shortTerm.Next(day.close);
        if (swingCode == CSignalRule::None && shortTermCode == CSignalRule::None)
            continue;
        const CString price = PriceText(*attr, day.close);
        items.push_back(
            {day.date,
             {std::to_string(day.date), std::to_string(swingCode), std::to_string(shortTermCode), price, price}});
    }
    return items;
}

}  // namespace

// The latest dividend found in the past days wins. Without one the yearly figure of the symbol is
// used, and 0 if it has none, which the overview page takes as nothing to show.
double DividendPerShare(const CPastDays& past, const CInstrument& instrument)
{
    const std::vector<Payment> payments = PaymentsOf(past, instrument);
    const auto& numbers = instrument.ShareAttr()->numbers;
    const auto yearly = numbers.find(Field::DividendPerShare);
    return !payments.empty() ? payments.back().cash : yearly != numbers.end() ? yearly->second : 0;
}

std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block)
{
    switch (block) {
    case DBBlock::VolumeByPrice: return VolumeByPrice(past, instrument, true);
    case DBBlock::VolumeByPriceOfTenDays: return VolumeByPrice(past, instrument, false);
    case DBBlock::SupportAndResistance: return SupportAndResistance(past, instrument);
    case DBBlock::TradingSignals: return TradingSignals(past, instrument);
    case DBBlock::FinishedDays: return FinishedDays(past, instrument);
    case DBBlock::ExRights: return ExRights(past, instrument);
    case DBBlock::RelatedProducts: return RelatedProducts(table, instrument);
    case DBBlock::RelatedFutures: return RelatedFutures(table, instrument);
    case DBBlock::TradingDates: return TradingDates(past, instrument);
    case DBBlock::Ratings: return Ratings(past, instrument);
    case DBBlock::Overview: return Overview(past, instrument);
    // The list of peers is the same as that of the members, and so includes the stock itself.
    case DBBlock::SectorMembers:
    case DBBlock::SectorPeers: return SectorMembers(table, instrument);
    default: return {};
    }
}
