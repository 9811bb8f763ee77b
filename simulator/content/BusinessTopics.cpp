// Company pages on the business itself. Their figures all follow from earnings, net worth and shares in the quote.
#include "platform/core/Calendar.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/content/Chart.h"
#include "simulator/content/Company.h"

namespace Content {
namespace {

constexpr double hundredMillion = 1e8, parValue = 10;

double Earnings(const CCompany& company)
{
    return company.Figure(Field::EarningsPerShare);
}

// Yearly growth as a fraction, from 2 to 16 percent. QuarterEarnings and Forecast ask for it
// repeatedly and rely on getting the same value for the same company.
double GrowthOf(const CCompany& company)
{
    return company.Dice("growth").Between(0.02, 0.16);
}

// Seat 0 is the chairman in BasicFacts as well as in Board, so both take the name from here to
// agree. Only the surname is drawn; the circles stand in for the given name.
CString PersonOf(const CCompany& company, int seat)
{
    constexpr const char* families[] = {"陳", "林", "黃", "張", "李", "王", "吳", "劉", "蔡", "楊"};
    return CString(families[company.Dice("board", seat).Below(std::size(families))]) + "○○";
}

// The earnings of a past quarter. Those of the last four reported quarters add up to the earnings in the quote.
double QuarterEarnings(const CCompany& company, int quartersBack)
{
    // A random factor around 1, reduced by growth for older quarters: at 10 percent growth, the
    // factor of a quarter four back is divided by 1.1.
    const auto weight = [&](int back) {
        return company.Dice("quarter", back).Between(0.85, 1.15) / std::pow(1 + GrowthOf(company), back / 4.0);
    };
    // Dividing by the weights of quarters 0 to 3 makes these four add up. With weights 1.0, 1.1,
    // 0.9 and 1.0 and earnings of 8, they get 2.0, 2.2, 1.8 and 2.0. Older quarters use the same
    // divisor, so any `quartersBack` from 0 up works.
    return Earnings(company) * weight(quartersBack) / (weight(0) + weight(1) + weight(2) + weight(3));
}

// A date in the quarter that was reported `quartersBack` quarters before the newest one.
int QuarterDate(const CCompany& company, int quartersBack)
{
    constexpr int monthsToReport = 5;
    // In May, five months back is December, so the newest quarter is the fourth of last year; from
    // June it is the first of this year.
    return AddMonths(company.Date(), -monthsToReport - 3 * quartersBack);
}

double YearEarnings(const CCompany& company, int year)
{
    double sum = 0;
    // Walks back from the newest reported quarter until it has passed `year`, and adds only the
    // quarters in it. A year that is partly reported gives a partial sum, and one with no reported
    // quarter gives 0.
    for (int back = 0; YearOf(QuarterDate(company, back)) >= year; ++back)
        sum += YearOf(QuarterDate(company, back)) == year ? QuarterEarnings(company, back) : 0;
    return sum;
}

Html BasicFacts(const CCompany& company)
{
    const BaseAttr& attr = company.Attr();
    std::vector<std::pair<Html, Html>> facts{{"名稱", attr.name},
                                             {"代碼", attr.id},
                                             {"產業", company.SectorName()},
                                             {"幣別", attr.currency.empty() ? CString("--") : attr.currency},
                                             {"交易單位", Number(attr.tradingUnit)},
                                             {"平均成交量", Number(attr.averageVolume)}};
    // The facts below need shares, earnings and net worth, and some divide by them, so other
    // instruments stop here.
    if (!company.IsCompany())
        return Facts(facts);
    // Uses the last close, not the present price, for ratios such as price to earnings. The quote does so, too.
    const double close = company.Reference(), shares = company.GetProfile().shares,
                 worth = company.Figure(Field::NetWorthPerShare), dividend = company.DividendPerShare();
    // Capital and market value are in units of 1e8: a billion shares at a close of 50 give 1e9 *
    // 10 / 1e8 = 100 and 1e9 * 50 / 1e8 = 500.
    facts.insert(facts.end(), {{"董事長", PersonOf(company, 0)},
                               {"市場", attr.subExchange == "O" ? "上櫃" : "上市"},
                               {"股本(億)", Number(shares * parValue / hundredMillion, 2)},
                               {"市值(億)", Number(shares * close / hundredMillion)},
                               {"每股盈餘", Number(Earnings(company), 2)},
                               {"本益比", Number(close / Earnings(company), 2)},
                               {"每股淨值", Number(worth, 2)},
                               {"股價淨值比", Number(close / worth, 2)},
                               {"每股股利", Number(dividend, 2)},
                               {"殖利率", Percent(100 * dividend / close)}});
    return Facts(facts);
}

Html Statements(const CCompany& company)
{
    constexpr int quarters = 12;
    ChartSeries earnings{"每股盈餘", {}, 2}, margins{"毛利率%", {}, 1};
    std::vector<Cells> rows;
    // Runs from the oldest quarter to the newest. The chart values are appended in that order,
    // while rows go in at the front, so that the table begins with the newest quarter.
    for (int back = quarters - 1; back >= 0; --back) {
        const int date = QuarterDate(company, back);
        // The draw without a number sets the company's usual margin, and the one with `back` makes
        // it vary from quarter to quarter.
        const double gross = company.Dice("margin").Between(18, 55) + company.Dice("margin", back).Normal();
        const double earned = QuarterEarnings(company, back);
        earnings.values.push_back(earned);
        margins.values.push_back(gross);
        // Months 1 to 3 give quarter 1, and month 5 gives (5 + 2) / 3 = 2. Growth compares with
        // the same quarter a year earlier, so the oldest row reaches back to quarter 15.
        rows.insert(rows.begin(), {fmt::format("{}Q{}", YearOf(date), (MonthOf(date) + 2) / 3), Number(earned, 2),
                                   Change(100 * (earned / QuarterEarnings(company, back + 4) - 1), 1, "%"),
                                   Number(earned * company.GetProfile().shares / hundredMillion, 1), Percent(gross),
                                   Percent(gross * 0.62)});
    }
    return Chart(earnings, margins, SpanOfRows(rows))
           + Table({"季別", "每股盈餘", "年增率", "稅後淨利(億)", "毛利率", "營益率"}, rows);
}

Html Calendar(const CCompany& company)
{
    // Allows several events on one date: the June meeting can fall on the 10th, like the monthly
    // revenue. The keys also keep the events sorted by date.
    std::multimap<int, CString> events;
    for (int month = -3; month <= 3; ++month) {
        const int date = AddMonths(company.Date(), month), before = AddMonths(date, -1);
        // Replaces the day by the 10th and moves back if the market is closed then: 20240320
        // becomes 20240310, a Sunday, and so 20240308. The revenue announced is that of the month
        // before.
        events.emplace(LatestTradingDay(date / 100 * 100 + 10), fmt::format("公布 {} 月營收", MonthOf(before)));
        // True for February, May, August and November.
        if (MonthOf(date) % 3 == 2)
            events.emplace(LatestTradingDay(date / 100 * 100 + 14), "公布季報、法人說明會");
        // The draw adds 0 to 19 to the 5th, so the meeting is planned for June 5 to 24, before the
        // shift to a trading day.
        if (MonthOf(date) == 6)
            events.emplace(LatestTradingDay(date / 100 * 100 + 5 + company.Dice("meeting").Below(20)), "股東常會");
    }
    if (const std::vector<DBItem> paid = company.Block(DBBlock::ExRights); !paid.empty())
        events.emplace(paid.back().date, "除權息：" + paid.back().texts.at(1));
    std::vector<Cells> rows;
    for (const auto& [date, event] : events | std::views::reverse)
        rows.push_back({DateText(date), event, date > company.Date() ? "預定" : ""});
    return Table({"日期", "事件", ""}, rows);
}

Html Board(const CCompany& company)
{
    constexpr const char* seats[] = {"董事長", "副董事長", "董事", "董事", "董事", "獨立董事", "獨立董事", "總經理"};
    std::vector<Cells> rows;
    for (int seat = 0; seat < std::ssize(seats); ++seat) {
        // The square makes holdings shrink quickly down the list: the first seat has 3 to 9
        // percent, the second a quarter of such a draw. All eight together stay below 14 percent,
        // so the sum remains plausible.
        const double percent = company.Dice("stake", seat).Between(3, 9) / ((seat + 1) * (seat + 1));
        // Dividing by 100 turns the percentage into a fraction, and by 1000 shares into lots: 5
        // percent of a billion shares are 50,000 lots.
        rows.push_back({seats[seat], PersonOf(company, seat),
                        Number(company.GetProfile().shares * percent / 100 / 1000), Percent(percent)});
    }
    return Table({"職稱", "姓名", "持股(張)", "持股比"}, rows);
}

Html Dividends(const CCompany& company)
{
    const std::vector<DBItem> paid = company.Block(DBBlock::ExRights);
    std::vector<Cells> rows;
    // A dividend belongs to the year before its date, so one dated 2024 is listed under 2023.
    for (const DBItem& item : paid | std::views::reverse)
        rows.push_back({std::to_string(YearOf(item.date) - 1), DateText(item.date), item.texts.at(1)});
    return Table({"所屬年度", "除權息日", "股利"}, rows);
}

Html Distributions(const CCompany& fund)
{
    constexpr int monthsBack = 36;
    ChartSeries amounts{"配息", {}, 2};
    std::vector<Cells> rows;
    for (const VELHistData& bar : fund.Bars({BarLength::Months}, monthsBack)) {
        // Keeps the bars of January, April, July and October, which makes four payouts a year.
        if (MonthOf(bar.date) % 3 != 1)
            continue;
        // The draw depends on the bar's date and not on its place in the list, so a payout stays
        // with its month as the window of 36 months moves on. At a close of 20, 1 percent pays
        // 0.20.
        const double percent = fund.Dice("payout", bar.date).Between(0.6, 1.2);
        amounts.values.push_back(fund.Dollars(bar.close) * percent / 100);
        rows.insert(rows.begin(), {DateText(bar.date), Number(amounts.values.back(), 2),
                                   PriceText(fund.Attr(), bar.close), Percent(percent)});
    }
    return Chart(amounts, {}, SpanOfRows(rows)) + Table({"除息日", "每單位配息", "收盤價", "配息率"}, rows);
}

// The company's capital by year, worked back from today's. In some years part of the dividend was paid in new shares.
Html CapitalHistory(const CCompany& company)
{
    constexpr double paidInShares = 0.05;
    const std::vector<DBItem> paid = company.Block(DBBlock::ExRights);
    double capital = company.GetProfile().shares * parValue / hundredMillion;
    ChartSeries amounts{"股本(億)", {}, 1};
    std::vector<Cells> rows;
    // Starts at today's capital and undoes one dividend at a time, newest first. That is why rows
    // are appended here, while chart values go in at the front to run forward in time.
    for (const DBItem& item : paid | std::views::reverse) {
        // A "3" marks a dividend partly paid in shares, which raised the capital by 5 percent: 210
        // now means 210 / 1.05 = 200 before, and 10 from new shares.
        const double before = item.texts.at(2) == "3" ? capital / (1 + paidInShares) : capital;
        amounts.values.insert(amounts.values.begin(), capital);
        rows.push_back({std::to_string(YearOf(item.date)), Number(capital, 2), Number(capital - before, 2)});
        capital = before;
    }
    return Chart(amounts, {}, SpanOfRows(rows)) + Table({"年度", "股本(億)", "盈餘轉增資(億)"}, rows);
}

Html Valuation(const CCompany& company)
{
    ChartSeries ratios{"本益比", {}, 1};
    const std::vector<VELHistData> weeks = company.Bars({BarLength::Week}, 104);
    for (const VELHistData& bar : weeks)
        ratios.values.push_back(company.Dollars(bar.close) / Earnings(company));
    std::vector<double> sorted = ratios.values;
    std::ranges::sort(sorted);
    constexpr std::pair<const char*, double> levels[] = {
        {"昂貴", 0.9}, {"偏高", 0.7}, {"合理", 0.5}, {"偏低", 0.3}, {"便宜", 0.1}};
    std::vector<Cells> rows;
    // Without weekly bars no level is taken, which keeps the lookup below from reading an empty
    // vector.
    for (const auto& [name, rank] : levels | std::views::take(sorted.empty() ? 0 : std::ssize(levels))) {
        // Picks the ratio at that rank of the sorted weeks: with 104 of them, 0.9 gives index 93.
        // Ranks must stay below 1, or the index would pass the end.
        const double ratio = sorted[static_cast<std::size_t>(rank * sorted.size())];
        rows.push_back({name, Number(ratio, 1), Number(ratio * Earnings(company), 2),
                        Change(100 * (ratio * Earnings(company) / company.Price() - 1), 1, "%")});
    }
    return Chart({}, ratios, SpanOf(weeks)) + Table({"近兩年評價", "本益比", "對應股價", "距現價"}, rows);
}

Html Forecast(const CCompany& company)
{
    ChartSeries earnings{"每股盈餘", {}, 2};
    std::vector<Cells> rows;
    // The year of the first quarter not yet reported. After a newest quarter of Q3 2023 this is
    // 2023, after Q4 it is 2024, so the years before it are complete for YearEarnings.
    const int firstEstimated = YearOf(AddMonths(QuarterDate(company, 0), 3));
    for (int ahead = -2; ahead <= 2; ++ahead) {
        // Earnings in the quote are carried forward by half a year, then by full years. With
        // earnings of 10 and growth of 10 percent, the first estimate is 10 * 1.1^0.5 = 10.49. Its
        // range is 6 percent either way, 9.86 to 11.12, and widens to 12 and 18 percent.
        const double earned = ahead < 0 ? YearEarnings(company, firstEstimated + ahead)
                                        : Earnings(company) * std::pow(1 + GrowthOf(company), ahead + 0.5),
                     spread = 0.06 * (ahead + 1);
        earnings.values.push_back(earned);
        rows.push_back({fmt::format("{}{}", firstEstimated + ahead, ahead < 0 ? "" : "(估)"), Number(earned, 2),
                        ahead < 0
                            ? CString("--")
                            : CString(Number(earned * (1 - spread), 2) + " ~ " + Number(earned * (1 + spread), 2)),
                        Number(company.Price() / earned, 1)});
    }
    return Chart(earnings, {}, {rows.front().front(), rows.back().front()})
           + Table({"年度", "每股盈餘", "預估區間", "本益比"}, rows);
}

Html Ratings(const CCompany& company)
{
    constexpr const char* houses[] = {"岳禾投顧", "長川證券", "晨泰投顧", "宏澤證券", "聯昕投顧"};
    std::vector<Cells> rows;
    for (const VELHistData& bar : company.Bars({BarLength::Week}, 12)) {
        // Both draws of a week come from this one generator, first the room and then the house;
        // changing their order would change the ratings shown.
        CRandom dice = company.Dice("rating", bar.date);
        const double room = dice.Between(-0.1, 0.3), target = company.Dollars(bar.close) * (1 + room);
        // The rating follows from the target's distance to that week's close, but the last column
        // measures it from the present price, so a "buy" can show a negative distance after a
        // rise.
        rows.insert(rows.begin(), {DateText(bar.date), houses[dice.Below(std::size(houses))],
                                   room > 0.12    ? "買進"
                                   : room > -0.03 ? "中立"
                                                  : "減碼",
                                   Number(target, 1), Change(100 * (target / company.Price() - 1), 1, "%")});
    }
    return Table({"日期", "機構", "評等", "目標價", "距現價"}, rows);
}

// Gives a writer for companies a guard with the same signature, so that it fits into the table of
// topics. Other instruments get a line saying that there is no data, and the writer does not run.
template <Topic::Writer write>
Html OfCompanies(const CCompany& company)
{
    return company.IsCompany() ? write(company) : Paragraph("尚無資料");
}

// BasicFacts tests for a company itself, Dividends merely lists what the block holds, and
// Distributions needs only price bars, so these three stand here without the guard.
const Topic topics[] = {
    {7, "財報", OfCompanies<Statements>},
    {8, "行事曆", OfCompanies<Calendar>},
    {10, "董監", OfCompanies<Board>},
    {11, "基本資料", BasicFacts},
    {12, "股利分派", Dividends},
    {13, "股本形成", OfCompanies<CapitalHistory>},
    {18, "機構評等", OfCompanies<Ratings>},
    {19, "價值分析", OfCompanies<Valuation>},
    {20, "獲利預估", OfCompanies<Forecast>},
    {40, "配息", Distributions},
};

}  // namespace
}  // namespace Content
