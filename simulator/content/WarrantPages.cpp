// The warrant searcher. Its conditions are links, so that it also works without scripts.
#include "platform/core/Calendar.h"
#include "simulator/content/Company.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

constexpr std::size_t mostShown = 200;

// The script stores the search conditions in the client, and sends the warrants found to the panes beside the page.
constexpr std::string_view searchScript = R"(
var query = new URLSearchParams(location.search), kept = host && host.GetPageParam('WarrantSearch');
if (kept && query.toString().split('&').length <= 2) {
    location.replace(location.href + '&' + kept.replace(/^<!\[CDATA\[|\]\]>$/g, ''));
} else if (host) {
    ['A', 'C'].forEach(function (name) { query.delete(name); });
    if (query.toString())
        host.SetPageParam('WarrantSearch', '<![CDATA[' + query + ']]>');
    host.OnPageCommand('gosearch');
    host.SendSymbolList(found);
}
)";

struct Warrant {
    SharedAttr attr;
    CString stockName;
    int daysLeft = 0;
    double moneyness = 0;  // how far the warrant is in the money, in percent; negative: out of the money
    double gearing = 0;
    double volume = 0;
};

using Warrants = std::vector<Warrant>;

Warrants ListWarrants(const Request& request)
{
    Warrants warrants;
    for (const CInstrument* instrument : request.sources.instruments.Listed()) {
        const SharedAttr attr = instrument->ShareAttr();
        const CInstrument* underlying = request.sources.instruments.Find(attr->spotId);
        if (attr->type != SymbolType::Stock || attr->strike == 0 || !underlying)
            continue;
        const CCompany own(request, *instrument), stock(request, *underlying);
        warrants.push_back({attr, stock.Attr().name, DayNumberOf(attr->lastTradingDate) - DayNumberOf(own.Date()),
                            (attr->isCall ? 100 : -100) * (stock.Price() / attr->strike - 1),
                            stock.Price() * own.GetProfile().shares / own.Price(),
                            1.0 * own.Today().quote.totalVolume});
    }
    std::ranges::stable_sort(warrants, std::greater(), &Warrant::volume);
    return warrants;
}

Reply Found(const Request& request, cstr title, const Html& conditions, Warrants warrants)
{
    const Html count = Remark(fmt::format("共 {} 檔", warrants.size()));
    warrants.resize(std::min(warrants.size(), mostShown));
    std::vector<CString> ids;
    std::vector<Cells> rows;
    for (const Warrant& warrant : warrants) {
        ids.push_back(warrant.attr->id);
        rows.push_back({SymbolLink(warrant.attr->name), Change(warrant.moneyness, 1, "%"), Number(warrant.daysLeft),
                        Number(warrant.gearing, 1)});
    }
    return Document(title,
                    conditions + (rows.empty() ? Html() : Table({"權證", "價內外", "天數", "槓桿"}, rows)) + count
                        + TimeOfFigures(request),
                    fmt::format("var found = {};{}", ScriptText(Join(ids, ",")), searchScript));
}

Reply Search(const Request& request)
{
    constexpr std::size_t mostStocks = 24;
    Warrants warrants = ListWarrants(request);
    std::map<CString, CString> stockNames;
    for (const Warrant& warrant : warrants) {
        if (stockNames.size() < mostStocks)
            stockNames[warrant.attr->spotId] = warrant.stockName;
    }
    std::vector<std::pair<CString, CString>> stocks{{"all", "全部"}};
    stocks.insert(stocks.end(), stockNames.begin(), stockNames.end());

    std::erase_if(warrants, [&](const Warrant& warrant) {
        const auto differs = [&](const char* item, cstr value) {
            return !request.Get(item).empty() && request.Get(item) != "all" && request.Get(item) != value;
        };
        return differs("stock", warrant.attr->spotId) || differs("kind", warrant.attr->isCall ? "call" : "put")
               || differs("money", warrant.moneyness > 0 ? "in" : "out")
               || warrant.daysLeft < ToInt(request.Get("days"));
    });
    return Found(
        request, "自訂條件",
        Remark("標的") + Choices(request, "stock", stocks) + Remark("類型")
            + Choices(request, "kind", {{"all", "全部"}, {"call", "認購"}, {"put", "認售"}}) + Remark("價內外")
            + Choices(request, "money", {{"all", "全部"}, {"in", "價內"}, {"out", "價外"}}) + Remark("剩餘天數")
            + Choices(request, "days", {{"0", "不限"}, {"90", "90以上"}, {"180", "180以上"}, {"240", "240以上"}}),
        std::move(warrants));
}

Reply Strategies(const Request& request)
{
    struct Strategy {
        const char *name, *rule;
        bool (*fits)(const Warrant&);
    };
    static constexpr Strategy strategies[] = {
        {"穩健看多", "認購，價外 10% 以內，90 天以上",
         [](const Warrant& w) { return w.attr->isCall && w.moneyness > -10 && w.daysLeft >= 90; }},
        {"積極看多", "認購，價外，槓桿 5 倍以上",
         [](const Warrant& w) { return w.attr->isCall && w.moneyness < 0 && w.gearing >= 5; }},
        {"穩健看空", "認售，價外 10% 以內，90 天以上",
         [](const Warrant& w) { return !w.attr->isCall && w.moneyness > -10 && w.daysLeft >= 90; }},
        {"積極看空", "認售，價外，槓桿 5 倍以上",
         [](const Warrant& w) { return !w.attr->isCall && w.moneyness < 0 && w.gearing >= 5; }},
    };
    std::vector<std::pair<CString, CString>> choices;
    for (const Strategy& strategy : strategies)
        choices.emplace_back(std::to_string(choices.size()), strategy.name);
    const Strategy& chosen = strategies[std::clamp<int>(ToInt(request.Get("strategy")), 0, std::size(strategies) - 1)];
    Warrants warrants = ListWarrants(request);
    std::erase_if(warrants, std::not_fn(chosen.fits));
    return Found(request, "權證策略", Choices(request, "strategy", choices) + Remark(chosen.rule), std::move(warrants));
}

Reply Statistics(const Request& request)
{
    const Warrants warrants = ListWarrants(request);
    std::map<CString, std::array<double, 2>> volumes;  // for each stock: the volumes of its call and put warrants
    for (const Warrant& warrant : warrants)
        volumes[warrant.stockName][warrant.attr->isCall ? 0 : 1] += warrant.volume;
    std::vector<Cells> rows;
    for (const auto& [name, volume] : volumes | std::views::take(mostShown))
        rows.push_back({name, Number(volume[0]), Number(volume[1])});
    return Found(request, "市場統計", Table({"標的", "認購量", "認售量"}, rows) + Remark("成交量排行"), warrants);
}

const Page pages[] = {
    {"/pelmweb/velv1.aspx?A=R&C=10", Access::Login, Search},
    {"/pelmweb/velv1.aspx?A=R&C=21", Access::Login, Strategies},
    {"/pelmweb/velv1.aspx?A=R&C=20", Access::Login, Statistics},
};

}  // namespace
}  // namespace Content
