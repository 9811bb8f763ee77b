// The embedded broker's own site.
#include "platform/core/Calendar.h"
#include "simulator/content/Company.h"
#include "simulator/login/LoginService.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

Html SiteLinks()
{
    return Paragraph(Link("/broker/home", "首頁") + "　" + Link("/broker/stocks", "台股晨訊") + "　"
                     + Link("/broker/futures", "期貨晨訊") + "　" + Link("/broker/notice", "公告"));
}

Reply SitePage(cstr title, const Html& body, std::string_view script = {})
{
    return Document(title, Heading("岳禾證券　" + title) + SiteLinks() + body, script);
}

// Of finished days only, so that it needs no login.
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

Reply Home(const Request&)
{
    return SitePage("網站", Paragraph("這是程式內建的模擬券商。委託會依模擬行情撮合，不會動用真實的款項或證券。"));
}

Reply Notice(const Request&)
{
    return SitePage("公告", Paragraph("請妥善保管帳號、密碼與憑證。本公司不會以電話或簡訊向您索取密碼。"));
}

// A client with scripts fills the form and sends it by itself.
Reply DayReport(const Request& request)
{
    if (request.method == "POST"
        && request.sources.login.IsPasswordRight({request.Get("CustId"), request.Get("CustPwd")}))
        return SitePage("日報表", Paragraph(request.Get("CustId") + " 已登入。當日的委託與成交請見程式的「帳務」。"));
    return SitePage(
        "日報表登入",
        Html::Trusted("<form name=form1 method=post>帳號 <input name=CustId> 密碼 <input name=CustPwd type=password> "
                      "<input type=submit value=登入></form>"));
}

Reply Signing(const Request&)
{
    return SitePage(
        "複委託風險預告書",
        Paragraph("買賣外國有價證券須承擔價格與匯率變動的風險。")
            + Html::Trusted("<button onclick=\"host.SetValue('SIGNUSPAPER', '1')\">我已閱讀並同意</button>"));
}

const Page pages[] = {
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
    {"/broker/dayreport", Access::Anyone, DayReport},
    {"/broker/sign", Access::Anyone, Signing},
};

}  // namespace
}  // namespace Content
