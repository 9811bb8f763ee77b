// Pages of the embedded broker's site that are the same for all customers.
#include "platform/core/Calendar.h"
#include "simulator/broker/Broker.h"
#include "simulator/content/BrokerSite.h"
#include "simulator/content/Company.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

Html SiteLinks()
{
    return Paragraph(Link("/broker/home", "首頁") + "　" + Link("/broker/stocks", "台股晨訊") + "　"
                     + Link("/broker/futures", "期貨晨訊") + "　" + Link("/broker/notice", "公告"));
}

// A page with the last close of each symbol. Today's prices are left out, so that the page needs no login.
Reply MorningNews(const Request& request, cstr title, std::initializer_list<const char*> symbols)
{
    std::vector<Cells> rows;
    for (const char* id : symbols) {
        const CInstrument* instrument = request.sources.instruments.Find(id);
        if (!instrument)
            continue;
        const CCompany symbol(request, *instrument);
        if (const std::vector<VELHistData> days = symbol.Bars({BarLength::Day}, 2); days.size() == 2)
            rows.push_back({symbol.Attr().name, DateText(days[1].date), PriceText(symbol.Attr(), days[1].close),
                            Change(100.0 * (days[1].close - days[0].close) / days[0].close, 2, "%"),
                            Number(days[1].volume)});
    }
    return SitePage(title, Table({"商品", "日期", "收盤", "漲幅", "成交量"}, rows));
}

// Home: shown in place of an order bar until the user logs in. `symbol`: what he wants to order.
Reply Home(const Request& request)
{
    const CInstrument* wanted = request.sources.instruments.Find(request.Get("symbol"));
    const CString side = request.Get("bs") == "S" ? "賣出" : "買進";
    const Html order =
        wanted ? Paragraph(fmt::format("您要{} {}，請先登入。", side, CCompany(request, *wanted).Attr().name)) : Html();
    return SitePage("網站",
                    order + Paragraph("這是程式內建的模擬券商。委託會依模擬行情撮合，不會動用真實的款項或證券。"));
}

Reply Notice(const Request&)
{
    return SitePage("公告", Paragraph("請妥善保管帳號、密碼與憑證。本公司不會以電話或簡訊向您索取密碼。"));
}

// A page with the margins of futures and options. They are the same for everybody: of the account only the number is
// shown.
Reply Margins(const Request& request)
{
    const Broker::Tariff& tariff = request.sources.broker.GetTariff();
    const auto dollars = [](Broker::Money money) { return Number(static_cast<double>(money)); };
    return SitePage("期權保證金",
                    Paragraph("適用帳號：" + request.Get("account"))
                        + Table({"商品", "每口原始保證金"}, {{"台指期", dollars(tariff.marginFuture)},
                                                             {"小台指", dollars(tariff.marginMini)},
                                                             {"台指選擇權 A 值", dollars(tariff.marginOptionA)},
                                                             {"台指選擇權 B 值", dollars(tariff.marginOptionB)}}));
}

// The companies that have risen most today.
Reply Selection(const Request& request)
{
    constexpr int shown = 30;
    std::multimap<double, CCompany, std::greater<>> byRise;
    for (const CInstrument* instrument : request.sources.instruments.Listed()) {
        if (const CCompany company(request, *instrument); company.Attr().id.ends_with(".TW") && company.IsCompany())
            byRise.emplace(100 * (company.Price() / company.Reference() - 1), company);
    }
    std::vector<Cells> rows;
    for (const auto& [rise, company] : byRise | std::views::take(shown))
        rows.push_back({SymbolLink(company.Attr().id), company.Attr().name, company.SectorName(),
                        Number(company.Price(), 2), Change(rise, 2, "%")});
    return SitePage("強勢選股", Table({"代碼", "名稱", "類股", "成交", "漲幅"}, rows) + TimeOfFigures(request));
}

// The Hong Kong companies that the sub-brokerage trades, in the order of their listing.
Reply Overseas(const Request& request)
{
    constexpr int shown = 20;
    std::vector<Cells> rows;
    for (const CInstrument* instrument : request.sources.instruments.Listed()) {
        const CCompany company(request, *instrument);
        const CString& id = company.Attr().id;
        const bool isCompany = id.ends_with(".HK") && id[0] >= '0' && id[0] <= '9';  // the code of an index has letters
        if (isCompany && company.Price() > 0 && rows.size() < shown)  // text pages are listed, too, but have no price
            rows.push_back({SymbolLink(company.Attr().id), company.Attr().name, Number(company.Price(), 2)});
    }
    return SitePage("複委託理財", Table({"代碼", "名稱", "成交(港幣)"}, rows) + TimeOfFigures(request));
}

const Page pages[] = {
    {"/broker/selection", Access::Anyone, Selection},
    {"/broker/overseas", Access::Anyone, Overseas},
    {"/broker/home", Access::Anyone, Home},
    {"/broker/notice", Access::Anyone, Notice},
    {"/broker/stocks", Access::Anyone,
     [](const Request& request) {
         return MorningNews(request, "台股晨訊", {MARKET_INDEX_ID, OTC_INDEX_ID, "2330.TW", "2317.TW", "2454.TW"});
     }},
    {"/broker/futures", Access::Anyone,
     [](const Request& request) {
         return MorningNews(request, "期貨晨訊", {NEAR_FUTURES_ID, NEXT_FUTURES_ID, MARKET_INDEX_ID});
     }},
    {"/broker/margins", Access::Anyone, Margins},
};

}  // namespace

Reply SitePage(cstr title, const Html& body)
{
    return Document(title, Heading("岳禾證券　" + title) + SiteLinks() + body);
}

}  // namespace Content
