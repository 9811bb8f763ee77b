// Building pages. A plain text is escaped where it becomes Html, so a value can never turn into markup.
#pragma once

#include "simulator/content/Page.h"

namespace Content {

class Html {
public:
    Html() = default;
    Html(cstr text);
    Html(const char* text)
        : Html(CString(text))
    {
    }
    Html(const std::string& text)
        : Html(CString(text))
    {
    }

    // Fills markup: each "{}" is replaced by the next value.
    template <class... Values>
    static Html Fill(std::string_view markup, const Values&... values)
    {
        Html html;
        html.m_markup = fmt::format(fmt::runtime(markup), Html(values).m_markup...);
        return html;
    }
    static Html Trusted(std::string_view markup);

    cstr Markup() const { return m_markup; }
    Html& operator+=(const Html& more);
    friend Html operator+(Html first, const Html& second) { return first += second; }

private:
    CString m_markup;
};

using Cells = std::vector<Html>;

// Document returns a whole page. In the client, `script` can call the client's functions through the variable `host`,
// which is null in other browsers.
Reply Document(cstr title, const Html& body, std::string_view script = {});
CString ScriptText(cstr text);  // the text as a string literal of a script

Html Heading(const Html& text);
Html Paragraph(const Html& text);
Html Remark(const Html& text);
Html TimeOfFigures(const Request& request);  // a line that tells when the page's figures were read
Html Link(cstr address, const Html& text);
Html SymbolLink(cstr idOrName);  // a link that makes the client show the symbol
CString Address(cstr path, const Values& query);

// Aligns the first column and columns of words to the left, figures to the right.
Html Table(const Cells& heads, const std::vector<Cells>& rows);
Html Facts(const std::vector<std::pair<Html, Html>>& facts);  // names and their values, two pairs in a row

// Links that set one `item` of the request. The present value is marked; the first one is the default.
Html Choices(const Request& request, std::string_view item,
             const std::vector<std::pair<CString, CString>>& valuesAndNames);

CString Number(double value, int decimals = 0);  // writes, for example, "1,234.5"
CString Percent(double value);
// writes a change with its sign, in the colour of rising or falling prices
Html Change(double value, int decimals = 0, std::string_view unit = {});
CString DateText(int date);

}  // namespace Content
