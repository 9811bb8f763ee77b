// Company pages on who trades and holds a symbol, and how its price has done.
#include "platform/core/Calendar.h"
#include "simulator/content/Chart.h"
#include "simulator/content/Company.h"
#include "simulator/market/InstrumentTable.h"

#include <numeric>

namespace Content {
namespace {

constexpr int shownPeriods = 30;
constexpr BarLength days{BarLength::Day}, months{BarLength::Months};

struct Column {
    enum Form { Level, Net, Difference, Share };

    const char* head;
    int dataType;
    int value = 0;
    Form form = Net;
};

BarLength PeriodOf(const Request& request)
{
    const CString period = request.Get("period");
    return period == "week" ? BarLength{BarLength::Week} : period == "month" ? months : days;
}

Html CellOf(const Column& column, double value)
{
    switch (column.form) {
    case Column::Level: return Number(value);
    case Column::Share: return Percent(value);
    default: return Change(value);
    }
}

// A table of data series beside the close, newest first, and a chart of the first one.
Html SeriesPage(const CCompany& company, const std::vector<Column>& columns)
{
    const BarLength period = PeriodOf(company.Asked());
    const std::vector<VELHistData> bars = company.Bars(period, shownPeriods + 1);
    ChartSeries drawn{columns.front().head}, closes{"收盤價", {}, 2};
    Cells heads{"日期", "收盤價"};
    std::vector<Cells> rows;
    for (std::size_t i = 1; i < bars.size(); ++i) {
        closes.values.push_back(company.Dollars(bars[i].close));
        rows.push_back({DateText(bars[i].date), PriceText(company.Attr(), bars[i].close)});
    }
    for (const Column& column : columns) {
        const std::vector<TAData> records = company.Series(column.dataType, period, shownPeriods + 1);
        if (records.size() != bars.size())
            continue;
        heads.push_back(column.head);
        for (std::size_t i = 1; i < records.size(); ++i) {
            const double before = column.form == Column::Difference ? records[i - 1].values[column.value] : 0;
            const double value = records[i].values[column.value] - before;
            rows[i - 1].push_back(CellOf(column, value));
            if (&column == &columns.front())
                drawn.values.push_back(value);
        }
    }
    if (drawn.values.empty())
        return Paragraph("尚無資料");
    std::ranges::reverse(rows);
    return Choices(company.Asked(), "period", {{"day", "日"}, {"week", "週"}, {"month", "月"}})
           + Chart(drawn, closes, SpanOfRows(rows)) + Table(heads, rows) + Remark("單位：張");
}

Html InstitutionTrades(const CCompany& company)
{
    using namespace DataType;
    return SeriesPage(company, {{"合計", Institutions},
                                {"外資", ForeignInvestors},
                                {"投信", InvestmentTrusts},
                                {"自營商", Dealers},
                                {"外資持股", ForeignInvestors, 2, Column::Share}});
}

Html MarginTrades(const CCompany& company)
{
    using namespace DataType;
    return SeriesPage(company, {{"融資增減", Margin, 0, Column::Difference},
                                {"融資餘額", Margin, 0, Column::Level},
                                {"融券增減", Margin, 1, Column::Difference},
                                {"融券餘額", Margin, 1, Column::Level},
                                {"券資比", Margin, 2, Column::Share}});
}

Html MajorTrades(const CCompany& company)
{
    using namespace DataType;
    return SeriesPage(company, {{"主力買賣超", MajorPlayers},
                                {"買進家數", BuyersAndSellers, 0, Column::Level},
                                {"賣出家數", BuyersAndSellers, 1, Column::Level},
                                {"當沖比", DayTrades, 1, Column::Share}});
}

Html ControllerTrades(const CCompany& company)
{
    using namespace DataType;
    return SeriesPage(
        company,
        {{"控盤者", ControllerNet}, {"實戶", RealTraderNet}, {"散戶", RetailNet}, {"控盤者累計", ControllerNet, 1}});
}

Html MajorBranches(const CCompany& company)
{
    const int count = std::clamp(ToInt(company.Asked().Get("days")), 1, 60);
    const std::vector<VELHistData> bars = company.Bars(days, count);
    return Choices(company.Asked(), "days", {{"1", "近1日"}, {"5", "近5日"}, {"20", "近20日"}, {"60", "近60日"}})
           + (bars.empty() ? Paragraph("尚無資料") : BranchTrades(company, bars.front().date, bars.back().date));
}

Html HolderKinds(const CCompany& company)
{
    constexpr std::pair<const char*, int> holders[] = {
        {"外資", DataType::ForeignInvestors}, {"投信", DataType::InvestmentTrusts}, {"自營商", DataType::Dealers}};
    std::vector<Cells> rows;
    for (const auto& [name, dataType] : holders) {
        if (const std::vector<TAData> records = company.Series(dataType, days, 21); !records.empty())
            rows.push_back({name, Number(records.back().values[1]), Percent(records.back().values[2]),
                            Change(records.back().values[1] - records.front().values[1])});
    }
    ChartSeries held{"法人持股比", {}, 2};
    const std::vector<TAData> records = company.Series(DataType::Institutions, days, 120);
    for (const TAData& record : records)
        held.values.push_back(record.values[2]);
    return Chart({}, held, SpanOf(records)) + Table({"持有者", "持股(張)", "持股比", "20日增減"}, rows);
}

// The holdings of a fund: the largest companies by weight, since the funds here follow the whole market.
Html FundHoldings(const CCompany& fund)
{
    constexpr int shown = 15;
    std::multimap<double, CCompany, std::greater<>> byValue;
    double whole = 0;
    for (const CInstrument* instrument : fund.Asked().sources.instruments.Listed()) {
        if (const CCompany member(fund.Asked(), *instrument);
            member.IsCompany() && member.Attr().exchange == fund.Attr().exchange)
            whole += byValue.emplace(member.Price() * member.GetProfile().shares, member)->first;
    }
    std::vector<Cells> rows;
    for (const auto& [value, member] : byValue | std::views::take(shown))
        rows.push_back({SymbolLink(member.Attr().id), member.Attr().name, Percent(100 * value / whole),
                        Number(member.Price(), 2), Change(100 * (member.Price() / member.Reference() - 1), 2, "%")});
    return Table({"代碼", "名稱", "比重", "成交", "漲幅"}, rows);
}

Html Holdings(const CCompany& company)
{
    return company.Attr().type == SymbolType::Stock && company.Attr().subType == SubType::Fund ? FundHoldings(company)
                                                                                               : HolderKinds(company);
}

Html Performance(const CCompany& company)
{
    constexpr std::pair<const char*, int> spans[] = {
        {"一週", 5}, {"一個月", 21}, {"三個月", 63}, {"半年", 125}, {"一年", 250}};
    std::vector<Cells> rows;
    const Quote& today = company.Today().quote;
    for (const auto& [name, count] : spans) {
        const std::vector<VELHistData> bars = company.Bars(days, count);
        if (std::ssize(bars) < count)
            continue;
        int highest = std::ranges::max(bars, {}, &VELHistData::high).high;
        int lowest = std::ranges::min(bars, {}, &VELHistData::low).low;
        if (today.HasTraded()) {
            highest = std::max(highest, today.high);
            lowest = std::min(lowest, today.low);
        }
        rows.push_back({name, Change(100 * (company.Price() / company.Dollars(bars.front().close) - 1), 2, "%"),
                        PriceText(company.Attr(), highest), PriceText(company.Attr(), lowest)});
    }
    ChartSeries volumes{"週成交量"}, closes{"收盤價", {}, 2};
    const std::vector<VELHistData> weeks = company.Bars({BarLength::Week}, 52);
    for (const VELHistData& bar : weeks) {
        volumes.values.push_back(bar.volume);
        closes.values.push_back(company.Dollars(bar.close));
    }
    return Chart(volumes, closes, SpanOf(weeks)) + Table({"期間", "報酬率", "最高", "最低"}, rows);
}

Html NetAssetValue(const CCompany& fund)
{
    ChartSeries premiums{"折溢價%", {}, 2}, values{"淨值", {}, 2};
    std::vector<Cells> rows;
    for (const VELHistData& bar : fund.Bars(days, shownPeriods)) {
        premiums.values.push_back(0.15 * fund.Dice("premium", bar.date).Normal());
        values.values.push_back(fund.Dollars(bar.close) / (1 + premiums.values.back() / 100));
        rows.insert(rows.begin(), {DateText(bar.date), Number(values.values.back(), 2),
                                   PriceText(fund.Attr(), bar.close), Change(premiums.values.back(), 2, "%")});
    }
    return Chart(premiums, values, SpanOfRows(rows)) + Table({"日期", "淨值", "市價", "折溢價"}, rows);
}

Html MonthlyRevenue(const CCompany& company)
{
    constexpr std::size_t year = 12;
    constexpr double thousands = 10;  // the series has units of 10,000 dollars, the page shows units of 1000
    std::vector<TAData> records = company.Series(DataType::Revenue, months, 3 * year + 1);
    std::erase_if(records, [&](const TAData& record) { return record.date / 100 >= company.Date() / 100; });
    ChartSeries amounts{"營收(千元)"}, growth{"年增率%", {}, 1};
    std::vector<Cells> rows;
    for (std::size_t i = year; i < records.size(); ++i) {
        const auto against = [&](std::size_t back) {
            return 100 * (records[i].values[0] / records[i - back].values[0] - 1);
        };
        amounts.values.push_back(records[i].values[0] * thousands);
        growth.values.push_back(against(year));
        rows.insert(rows.begin(), {DateText(records[i].date).Left(7), Number(records[i].values[0] * thousands),
                                   Change(against(1), 2, "%"), Number(records[i - year].values[0] * thousands),
                                   Change(against(year), 2, "%")});
    }
    return Chart(amounts, growth, SpanOfRows(rows))
           + Table({"年/月", "營收(千元)", "月增率", "去年同期", "年增率"}, rows);
}

const Topic topics[] = {
    {3, "法人", InstitutionTrades}, {4, "資券", MarginTrades},          {5, "主力", MajorTrades},
    {14, "股價表現", Performance},  {21, "籌碼分佈", HolderKinds},      {39, "持股", Holdings},
    {41, "營收", MonthlyRevenue},   {45, "控盤(詳)", ControllerTrades}, {46, "主力(詳)", MajorBranches},
    {55, "淨值", NetAssetValue},
};

}  // namespace

// Shows how much each branch of the brokers has bought and sold. These trades are made up: each day's volume is shared
// out among the branches once for buying and once for selling.
Html BranchTrades(const CCompany& company, int firstDate, int lastDate)
{
    constexpr int mostDays = 2500;
    constexpr const char* houses[] = {"岳禾", "長川", "晨泰", "宏澤", "聯昕"};
    constexpr const char* places[] = {"台北", "新竹", "台中", "高雄"};
    struct Branch {
        CString name;
        std::array<double, 2> lots{};  // lots bought and sold
        double value = 0;
    };
    std::vector<Branch> branches;
    for (const char* house : houses)
        for (const char* place : places)
            branches.push_back({fmt::format("{}-{}", house, place)});

    double volume = 0;
    for (const VELHistData& bar : company.Bars(days, mostDays)) {
        if (bar.date < firstDate || bar.date > lastDate)
            continue;
        volume += bar.volume;
        for (const int side : {0, 1}) {
            CRandom dice = company.Dice("branches", bar.date, side);
            std::vector<double> weights(branches.size());
            std::ranges::generate(weights, [&] { return dice.Skewed(0.5); });
            const double whole = std::accumulate(weights.begin(), weights.end(), 0.0);
            for (std::size_t i = 0; i < branches.size(); ++i) {
                branches[i].lots[side] += bar.volume * weights[i] / whole;
                branches[i].value += bar.volume * weights[i] / whole * company.Dollars(bar.high + bar.low) / 2;
            }
        }
    }
    if (volume == 0)
        return Paragraph("尚無資料");

    const auto net = [](const Branch& branch) { return branch.lots[0] - branch.lots[1]; };
    std::ranges::sort(branches, std::greater(), net);
    std::vector<Cells> rows;
    for (const Branch& branch : branches)
        rows.push_back({branch.name, Number(branch.lots[0]), Number(branch.lots[1]), Change(net(branch)),
                        Number(branch.value / (branch.lots[0] + branch.lots[1]), 2)});
    return Table({"券商", "買進", "賣出", "買賣超", "均價"}, rows)
           + Remark(fmt::format("{} ~ {}　成交 {} 張", DateText(firstDate), DateText(lastDate), Number(volume)));
}

}  // namespace Content
