#include "simulator/content/Html.h"

#include "platform/core/Calendar.h"
#include "simulator/control/ServiceContext.h"

namespace Content {
namespace {

constexpr std::string_view style = R"(
h2 { margin: 4px 0; font-weight: normal; } p { margin: 6px 0; } a { text-decoration: none; }
td, th { white-space: nowrap; padding: 2px 6px; })";

// The look of pages in a browser. A script sets it, because the client's own text engine runs no scripts and must not
// use these styles.
constexpr std::string_view commonScript = R"(
var host = window.external && window.external.GetSysValue ? window.external : null;
var look = document.head.appendChild(document.createElement('style'));
look.id = 'look';
function OnSetCSS() {
    look.textContent = 'body { margin: 4px 8px; max-width: 1200px; } img { width: 100%; height: 120px; }'
        + '.up { color: var(--price-up, #d22); } .down { color: var(--price-down, #182); }'
        + (host ? host.GetSysValue('CSSTYPE') : '');
}
OnSetCSS();
)";

CString PercentEncoded(cstr text)
{
    CString encoded;
    for (const unsigned char letter : text)
        encoded += std::isalnum(letter) || std::string_view("-._@").find(letter) != std::string_view::npos
                       ? std::string(1, letter)
                       : fmt::format("%{:02X}", letter);
    return encoded;
}

// True when the column has words or dates, not figures. Figures, and the markup around them, begin with an ASCII
// character.
bool HoldsWords(const std::vector<Cells>& rows, std::size_t column)
{
    constexpr std::size_t afterYear = 4;
    return std::ranges::any_of(rows, [&](const Cells& row) {
        const CString text = column < row.size() ? row[column].Markup() : CString();
        return !text.empty() && ((text[0] & 0x80) || (text.size() > afterYear && text[afterYear] == '/'));
    });
}

Html Row(const Cells& cells, std::string_view tag, const std::vector<bool>& isLeft, bool isStriped)
{
    Html row;
    for (std::size_t column = 0; column < cells.size(); ++column)
        row += Html::Fill("<{0} align={1}{2}>{3}</{0}>", CString(tag), isLeft[column] ? "left" : "right",
                          isStriped ? " class=stripe" : "", cells[column]);
    return Html::Fill("<tr>{}</tr>", row);
}

}  // namespace

Html::Html(cstr text)
{
    for (const char letter : text) {
        if (std::string_view("<>&\"'").find(letter) != std::string_view::npos)
            m_markup += fmt::format("&#{};", int{letter});
        else
            m_markup += letter;
    }
}

Html Html::Trusted(std::string_view markup)
{
    Html html;
    html.m_markup = markup;
    return html;
}

Html& Html::operator+=(const Html& more)
{
    m_markup += more.m_markup;
    return *this;
}

Reply Document(cstr title, const Html& body, std::string_view script)
{
    return {Html::Fill("<!DOCTYPE html><html lang=zh-TW><head><meta charset=utf-8>"
                       "<meta name=color-scheme content='light dark'><title>{}</title><style>{}</style>"
                       "<script>{}</script></head><body>{}<script>{}</script></body></html>",
                       title, Html::Trusted(style), Html::Trusted(commonScript), body, Html::Trusted(script))
                .Markup()};
}

CString ScriptText(cstr text)
{
    return "decodeURIComponent('" + PercentEncoded(text) + "')";
}

Html Heading(const Html& text)
{
    return Html::Fill("<h2 class=name>{}</h2>", text);
}

Html Paragraph(const Html& text)
{
    return Html::Fill("<p>{}</p>", text);
}

Html Remark(const Html& text)
{
    return Html::Fill("<p class=label><span class=small>{}</span></p>", text);
}

Html TimeOfFigures(const Request& request)
{
    return Remark("資料時間 " + request.sources.context.clock.Now().Format("%Y/%m/%d %H:%M:%S"));
}

Html Link(cstr address, const Html& text)
{
    return Html::Fill("<a href=\"{}\">{}</a>", address, text);
}

Html SymbolLink(cstr idOrName)
{
    return Link("KeloEvent", idOrName);
}

CString Address(cstr path, const Values& query)
{
    std::vector<CString> items;
    for (const auto& [name, value] : query)
        items.push_back(PercentEncoded(name) + '=' + PercentEncoded(value));
    return items.empty() ? path : CString(path + '?' + Join(items, "&"));
}

Html Table(const Cells& heads, const std::vector<Cells>& rows)
{
    if (rows.empty())
        return Paragraph("尚無資料");
    std::vector<bool> isLeft{true};
    while (isLeft.size() < heads.size())
        isLeft.push_back(HoldsWords(rows, isLeft.size()));
    Html lines = Row(heads, "th", isLeft, false);
    for (std::size_t i = 0; i < rows.size(); ++i)
        lines += Row(rows[i], "td", isLeft, i % 2 == 1);
    return Html::Fill("<table width=100% cellspacing=0>{}</table>", lines);
}

Html Facts(const std::vector<std::pair<Html, Html>>& facts)
{
    Html lines;
    for (std::size_t i = 0; i < facts.size(); i += 2) {
        Html cells;
        for (std::size_t at = i; at < std::min(i + 2, facts.size()); ++at)
            cells +=
                Html::Fill("<th align=left width=12%>{}</th><td width=38%>{}</td>", facts[at].first, facts[at].second);
        lines += Html::Fill("<tr>{}</tr>", cells);
    }
    return Html::Fill("<table width=100% cellspacing=0>{}</table>", lines);
}

Html Choices(const Request& request, std::string_view item,
             const std::vector<std::pair<CString, CString>>& valuesAndNames)
{
    const CString chosen = request.Get(item).empty() ? valuesAndNames.front().first : request.Get(item);
    Html links;
    for (const auto& [value, name] : valuesAndNames)
        links += Html::Fill("<nobr>{}</nobr>&nbsp; ", value == chosen ? Html::Fill("<b class=name>{}</b>", name)
                                                                      : Link(request.With(item, value), name));
    return Paragraph(links);
}

CString Number(double value, int decimals)
{
    if (!std::isfinite(value))
        return "--";
    CString text = fmt::format("{:.{}f}", std::abs(value), decimals);
    const bool isZero = text.find_first_not_of("0.") == CString::npos;
    for (int at = (decimals > 0 ? text.Find('.') : text.GetLength()) - 3; at > 0; at -= 3)
        text.insert(at, ",");
    return value < 0 && !isZero ? CString('-' + text) : text;
}

CString Percent(double value)
{
    return Number(value, 2) + '%';
}

Html Change(double value, int decimals, std::string_view unit)
{
    const CString text = Number(value, decimals);
    if (text.find_first_of("123456789") == CString::npos)
        return text + CString(unit);
    return Html::Fill("<span class={}>{}{}{}</span>", value > 0 ? "up" : "down", value > 0 ? "+" : "", text,
                      CString(unit));
}

CString DateText(int date)
{
    return fmt::format("{}/{:02}/{:02}", YearOf(date), MonthOf(date), DayOf(date));
}

}  // namespace Content
