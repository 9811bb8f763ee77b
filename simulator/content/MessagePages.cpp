// Announcements of the quote service, and halts of the market.
#include "protocol/feed/QuoteFeed.h"
#include "simulator/content/Html.h"
#include "simulator/control/ServiceContext.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

// The text of the XML element with that name. Two plain texts do not need a whole XML reader.
CString TextOf(cstr xml, const std::string& name)
{
    const int start = xml.Find("<" + name + ">"), end = xml.Find("</" + name + ">");
    if (start < 0 || end < start)
        return {};
    CString text = xml.Mid(start + static_cast<int>(name.size()) + 2, end - start - static_cast<int>(name.size()) - 2);
    for (const auto& [escaped, plain] :
         {std::pair{"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&apos;", "'"}, {"&amp;", "&"}})
        text.Replace(escaped, plain);
    return text;
}

Html Announcements(const ServiceContext& context)
{
    std::vector<Cells> rows;
    for (cstr xml : context.announcements.Get() | std::views::reverse) {
        const bool isForAll = xml.Contains("<ID Type='1'") || xml.Contains("<ID Type=\"1\"");
        if (const CString title = TextOf(xml, "Title"); isForAll && !title.empty())
            rows.push_back({Html::Fill("<b>{}</b><br>{}", title, TextOf(xml, "Text")), TextOf(xml, "Date")});
    }
    return rows.empty() ? Paragraph("目前沒有公告") : Table({"公告", "時間"}, rows);
}

Html Halts(const CInstrumentTable& instruments)
{
    std::vector<Cells> rows;
    for (const CInstrument* instrument : instruments.Listed()) {
        if (const QuoteSnapshot day = instrument->Snapshot(); day.quote.state == TradingState::Halted)
            rows.push_back({day.attr->name, day.attr->id});
    }
    return rows.empty() ? Paragraph("目前沒有暫停交易的商品") : Table({"商品", "代碼"}, rows);
}

Reply Messages(const Request& request)
{
    return Document("系統通告", Heading("系統通告") + Announcements(request.sources.context) + Heading("暫停交易")
                                    + Halts(request.sources.instruments));
}

const Page page{"/messages", Access::Anyone, Messages};

}  // namespace
}  // namespace Content
