// The filters of the client's bill pages. Each choice is a link that contains the whole filter, and the client reads
// the filter from the link. "10,1,30-1,2,3-1,2" stands for the tenors, the categories and the kinds of trade. The
// filter of the trade list has one more number, which is 0 for cancelled trades only.
#include "simulator/content/Company.h"
#include "simulator/market/InstrumentTable.h"

namespace Content {
namespace {

using Options = std::vector<std::pair<CString, CString>>;  // choices: the value in the link, and the name shown

constexpr std::size_t TENORS = 0, CATEGORIES = 1, KINDS = 2;

const Options categoryNames{{"1", "CP1"}, {"2", "CP2"}, {"3", "BA"}, {"4", "NCD"}, {"5", "ABCP"}};
const Options kindNames{{"1", "賣斷"}, {"2", "RP賣出"}};
const Options tenorNames{{"10,1,30", "30天內"},       {"10,31,90", "31-90天"}, {"10,91,180", "91-180天"},
                         {"10,181,365", "181-365天"}, {"10,1,180", "180天內"}, {"10,1", "不限"}};

// The script adds two fields for the shortest and the longest time until a bill is due, in days.
constexpr std::string_view script = R"js(
function chgTradeDateChange(date) { document.getElementById('date').textContent = date; }
function chooseTenors() {
    var days = ['from', 'to'].map(function (id) { return document.getElementById(id).value.trim(); });
    host.SetFilter((days[0] && days[1] ? '10,' + days : '') + rest);
}
if (host) {
    document.getElementById('own').innerHTML = '<input id=from size=3> ~ <input id=to size=3> 天 <button onclick="chooseTenors()">設定</button>';
    ['from', 'to'].forEach(function (id, at) { document.getElementById(id).value = tenors[at + 1] || ''; });
}
)js";

class CFilterPage {
public:
    CFilterPage(const Request& request, cstr usual)
        : m_request(request)
        , m_parts(Split(request.Get("filter").empty() ? usual : request.Get("filter"), '-'))
    {
        m_parts.resize(KINDS + 1);
    }

    cstr Part(std::size_t part) const { return m_parts[part]; }

    // Links for one part of the filter, of which the user chooses one option.
    Html Choose(cstr label, std::size_t part, const Options& options) const
    {
        Html links;
        for (const auto& [value, name] : options)
            links += MakeLink(part, value, name, m_parts[part] == value);
        return Line(label, links);
    }

    // Links for one part of the filter, of which the user ticks any number of options.
    Html Tick(cstr label, std::size_t part, const Options& options) const
    {
        const std::vector<CString> ticked = Split(m_parts[part], ',');
        Html links;
        for (const auto& [value, name] : options) {
            std::vector<CString> others;
            for (const auto& [other, otherName] : options) {
                if ((std::ranges::count(ticked, other) > 0) != (other == value))
                    others.push_back(other);
            }
            const bool isTicked = std::ranges::count(ticked, value) > 0;
            links += MakeLink(part, Join(others, ","), (isTicked ? "☑" : "☐") + name, isTicked);
        }
        return Line(label, links);
    }

    Reply Show(cstr title, const Html& lines) const
    {
        const CInstrument* bills = m_request.sources.instruments.Find("SIRQ.TW");
        const CString date = bills ? DateText(CCompany(m_request, *bills).Date()) : CString("--/--/--");
        const CString rest = '-' + m_parts[CATEGORIES] + '-' + m_parts[KINDS];
        return Document(
            title,
            lines + Html::Fill("<p class=label><span id=own></span> 資料日期：<span id=date>{}</span></p>", date),
            fmt::format("var rest = {}, tenors = {}.split(',');{}", ScriptText(rest), ScriptText(m_parts[TENORS]),
                        script));
    }

private:
    Html MakeLink(std::size_t part, cstr value, cstr name, bool isChosen) const
    {
        std::vector<CString> parts = m_parts;
        parts[part] = value;
        return Html::Fill("<nobr>{}</nobr>&nbsp; ", Link(m_request.With("filter", Join(parts, "-")),
                                                         isChosen ? Html::Fill("<b class=name>{}</b>", name) : name));
    }

    static Html Line(cstr label, const Html& links) { return Html::Fill("<p>{}：{}</p>", label, links); }

    const Request& m_request;
    std::vector<CString> m_parts;
};

Reply ChartFilter(const Request& request)
{
    const CFilterPage page(request, "10,1,30-1,2,3,4,5-1,2");
    return page.Show("票券成交利率", page.Choose("天期", TENORS, tenorNames)
                                         + page.Tick("標的", CATEGORIES, categoryNames)
                                         + page.Tick("類別", KINDS, kindNames));
}

// The filter of the trade list. Categories and kinds are missing here, because the list itself has buttons for them.
Reply ListFilter(const Request& request)
{
    const CFilterPage page(request, "10,1,180-1,2,3,4,5-1,2,1");
    const CString kinds = page.Part(KINDS).substr(0, page.Part(KINDS).rfind(',') + 1);
    return page.Show("票券明細",
                     page.Choose("天期", TENORS, tenorNames)
                         + page.Choose("內容", KINDS, {{kinds + "1", "全部成交"}, {kinds + "0", "已取消"}}));
}

const Page pages[] = {
    {"/pelmweb/velv1.aspx?a=S&c=10", Access::Login, ChartFilter},
    {"/pelmweb/velv1.aspx?a=S&c=12", Access::Login, ListFilter},
};

}  // namespace
}  // namespace Content
