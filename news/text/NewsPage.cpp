/*
 * Builds the HTML of a headline, for the news window and for mailing, and turns HTML into plain
 * text. The functions keep no state; what they need comes in as arguments. Titles, symbol names
 * and the font's name are escaped, while the text of the headline goes in as the HTML that it is.
 */
#include "news/text/NewsPage.h"

#include "app/UrlMacros.h"
#include "app/symbols/SymbolText.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_LOADING = 40000;          // 資料讀取中..
constexpr UINT IDS_NO_TEXT = 43697;          // (無內文)
constexpr UINT IDS_RELATED_SYMBOLS = 62635;  // 相關個股 :

CString BuildCss(const NewsPageLook& look)
{
    // The doubled braces are how fmt writes single ones.
    return fmt::format("<style>body,table{{background:{};color:{};font-family:'{}';font-size:{}px;line-height:140%}}"
                       "a{{color:{};text-decoration:none}}</style>",
                       HtmlColor(look.ground), HtmlColor(look.text), EscapeHtml(look.face), look.size,
                       HtmlColor(look.link));
}

CString RelatedSymbolsLine(const CNewsItem& item)
{
    CString links;
    for (cstr id : item.GetSymbolIDs()) {
        // Symbols that the program does not know are left out. If none is left, the whole line
        // goes, with its caption.
        if (SymbolExists(id))
            links += "<a href=KeloEvent>" + EscapeHtml(GetSymbolDisplayText(id, ShownId::Yes)) + "</a> ";
    }
    return links.empty() ? CString() : "<p>" + LoadString(IDS_RELATED_SYMBOLS) + links + "</p>";
}

// For such a text MakeNewsPage leaves out BuildCss, which would otherwise set colors and font.
bool BringsOwnStyle(cstr text)
{
    return text.Contains("<DIV id=z-tvn>") || text.Contains("<DIV id=z-vuv>");
}

}  // namespace

// MakeNewsPage expands only the macro for the server's name. Others would hand the session's keys to any address in the
// text.
CString MakeNewsPage(const CNewsItem& item, cstr text, const NewsPageLook& look)
{
    const CString serverMacro = "[PELM.HTMLSERVER]";
    CString body = Trimmed(text);
    // An empty `text` has not arrived yet. One that holds only blanks or the empty paragraph has
    // arrived but says nothing, so the test looks at `text` and not at `body`.
    if (body.empty() || body == "<P>&nbsp;</P>")
        body = LoadString(text.empty() ? IDS_LOADING : IDS_NO_TEXT);
    body.Replace(serverMacro, ExpandUrlMacros(serverMacro));
    return fmt::format("<html><head><title>{}</title>{}</head><body>{}{}</body></html>", EscapeHtml(item.title),
                       BringsOwnStyle(body) ? CString() : BuildCss(look), RelatedSymbolsLine(item), body);
}

CString MakeEmptyNewsPage(const NewsPageLook& look)
{
    return "<html><head>" + BuildCss(look) + "</head><body></body></html>";
}

CString PlainTextOf(cstr html)
{
    // Tags are sought in the lowercase copy and letters taken from `html` at the same index, so
    // both must have the same length.
    const CString lower = ToLower(html);
    CString text;
    for (size_t at = 0; at < html.size(); ++at) {
        if (html[at] != '<') {
            // In HTML a line break in the source counts as a blank. Real line breaks come from the
            // tags below.
            text += html[at] == '\n' || html[at] == '\r' ? ' ' : html[at];
            continue;
        }
        // The name ends at a blank or at the closing bracket: for "<br>" at 0 the search gives 3,
        // and 3 - 0 - 1 = 2 letters are "br".
        const CString tag = lower.substr(at + 1, lower.find_first_of(" >", at) - at - 1);
        if (tag == "br" || tag == "br/" || tag == "/p" || tag == "/div" || tag == "/tr")
            text += '\n';
        // Moves to the end of the tag. For a script or style it moves to the end of the closing
        // tag, so the content between is skipped. If no end is found, the rest of the text is
        // dropped.
        at = lower.find('>', tag == "script" || tag == "style" ? lower.find("</" + tag, at) : at);
        if (at == CString::npos)
            break;
    }
    // The ampersand must come last. Otherwise "&amp;lt;", which stands for the visible text
    // "&lt;", would become "<" in a second step.
    constexpr std::pair<const char*, const char*> entities[] = {{"&nbsp;", " "},  {"&lt;", "<"},  {"&gt;", ">"},
                                                                {"&quot;", "\""}, {"&#39;", "'"}, {"&amp;", "&"}};
    for (const auto& [entity, letter] : entities)
        text.Replace(entity, letter);
    return Trimmed(text);
}

CString MakeNewsFile(const CNewsItem& item, cstr text)
{
    // The policy keeps scripts and plug-ins in the text from running in a browser that opens the
    // file.
    return fmt::format(
        "<html><head><meta charset=\"utf-8\"><meta http-equiv=\"Content-Security-Policy\" "
        "content=\"script-src 'none'; object-src 'none'\"><title>{}</title></head><body>{}</body></html>",
        EscapeHtml(item.title), text);
}
