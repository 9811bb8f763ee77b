#include "simulator/news/Wording.h"

#include "simulator/market/Instrument.h"

namespace {

constexpr const char* DISCLAIMER = "<p>本則新聞由模擬市場產生，並非真實行情。</p>";

CString Paragraph(cstr text)
{
    return "<p>" + text + "</p>";
}

// Writes, for example, "上漲12.50點，報22105.30點".
CString PointsText(const BaseAttr& attr, const ReportedDay& day)
{
    return fmt::format("{}{}點，{}{}點", day.last < day.reference ? "下跌" : "上漲",
                       PriceText(attr, std::abs(day.last - day.reference)), day.isOver ? "收" : "報",
                       PriceText(attr, day.last));
}

const char* CourseOf(const ReportedDay& day)
{
    if (day.open >= day.reference)
        return day.last >= day.open ? "開高後買盤持續進場" : "開高後賣壓浮現";
    return day.last > day.open ? "開低後獲低接買盤支撐" : "開低後持續疲弱";
}

CString RangeText(const BaseAttr& attr, const ReportedDay& day)
{
    const auto text = [&](int price) { return PriceText(attr, price); };
    return Paragraph(fmt::format("{}今日以{}開出，{}，盤中最高{}、最低{}，{}{}，漲跌幅{:+.2f}%。", attr.name,
                                 text(day.open), CourseOf(day), text(day.high), text(day.low),
                                 day.isOver ? "終場收在" : "目前報", text(day.last), day.ChangePercent()));
}

const char* StockVerb(const ReportedDay& day)
{
    const double change = day.ChangePercent();
    if (day.isAtLimit)
        return change > 0 ? "買盤湧入攻上漲停" : "賣壓沉重打入跌停";
    return change > 3      ? (day.volume > day.previousVolume ? "帶量大漲" : "惜售急漲")
           : change > 0.5  ? "買盤進駐走高"
           : change > -0.5 ? "平盤附近整理"
           : change > -3   ? "遭調節走低"
                           : "賣壓出籠重挫";
}

}  // namespace

Article IndexArticle(cstr desk, const BaseAttr& index, const ReportedDay& day)
{
    return {fmt::format("《{}》{}{}", desk, index.name, PointsText(index, day)), RangeText(index, day) + DISCLAIMER};
}

Article FuturesArticle(const BaseAttr& futures, const ReportedDay& day)
{
    return {"《期貨》台指期" + PointsText(futures, day),
            RangeText(futures, day) + Paragraph(fmt::format("累計成交{:.0f}口。", day.volume)) + DISCLAIMER};
}

Article StockArticle(cstr desk, const BaseAttr& stock, const ReportedDay& day)
{
    const CString volume =
        day.previousVolume > 0
            ? Paragraph(fmt::format("累計成交量為前一交易日全日的{:.0f}%。", 100 * day.volume / day.previousVolume))
            : CString();
    return {fmt::format("《{}》{}({}){}，{}{}元", desk, stock.name, stock.id.substr(0, stock.id.find('.')),
                        StockVerb(day), day.isOver ? "收" : "報", PriceText(stock, day.last)),
            RangeText(stock, day) + volume + DISCLAIMER};
}

Article FlashArticle(cstr plainText)
{
    CString text = plainText;
    text.Replace("&", "&amp;");
    text.Replace("<", "&lt;");
    return {plainText, text + DISCLAIMER};
}
