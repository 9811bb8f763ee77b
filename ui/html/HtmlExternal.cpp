/*
 * Lets a page call the functions of CHtmlExternal by name. Invoke looks the name up in a table of
 * operations, each made by Call from a pointer to a member function, and hands it the texts from
 * the page. The result always goes back as a text. The members are virtual, so a call reaches the
 * override of the object at hand.
 */
#include "ui/html/HtmlExternal.h"

namespace {

using Arguments = std::vector<CString>;
using Operation = std::function<CString(CHtmlExternal&, Arguments&)>;

// Calls a member function with the arguments from the page. Missing ones are empty.
template <class Answer, class... Texts>
Operation Call(Answer (CHtmlExternal::*member)(Texts...))
{
    // The member's own parameter list decides how many texts are passed. If a page calls GetQuote
    // with "2330" alone, the array is {"2330", ""}; a third text would be dropped by take. A
    // member that returns nothing answers with an empty text.
    return [member](CHtmlExternal& external, const Arguments& given) {
        std::array<CString, sizeof...(Texts)> texts;
        std::ranges::copy(given | std::views::take(texts.size()), texts.begin());
        const auto call = [&](const auto&... text) { return (external.*member)(text...); };
        if constexpr (std::is_void_v<Answer>)
            return std::apply(call, texts), CString();
        else
            return std::apply(call, texts);
    };
}

}  // namespace

CString CHtmlExternal::Invoke(cstr name, std::vector<CString> arguments)
{
    // Built at the first call and shared by all objects, which is why an operation gets the object
    // as a parameter.
    static const std::map<CString, Operation> operations{
        {"SetPageUrl", Call(&CHtmlExternal::SetPageUrl)},
        {"GetViewSize", Call(&CHtmlExternal::GetViewSize)},
        {"OnWriteLog", Call(&CHtmlExternal::OnWriteLog)},
        {"GetSysValue", Call(&CHtmlExternal::GetSysValue)},
        {"OpenUrl", Call(&CHtmlExternal::OpenUrl)},
        {"ShowSymbolMenu", Call(&CHtmlExternal::ShowSymbolMenu)},
        {"GetPageJSON", Call(&CHtmlExternal::GetPageJSON)},
        {"GetPageUrl", Call(&CHtmlExternal::GetPageUrl)},
        {"SetQuoteList", Call(&CHtmlExternal::SetQuoteList)},
        {"RemoveQuoteList", Call(&CHtmlExternal::RemoveQuoteList)},
        {"GetQuote", Call(&CHtmlExternal::GetQuote)},
        {"AddHtmlData", Call(&CHtmlExternal::AddHtmlData)},
        {"SetValue", Call(&CHtmlExternal::SetValue)},
        {"GetValue", Call(&CHtmlExternal::GetValue)},
        {"SetPaneValue", Call(&CHtmlExternal::SetPaneValue)},
        {"GetPaneValue", Call(&CHtmlExternal::GetPaneValue)},
        {"OnPageCommand", Call(&CHtmlExternal::OnPageCommand)},
        {"SendSymbolList", Call(&CHtmlExternal::SendSymbolList)},
        {"SetFilter", Call(&CHtmlExternal::SetFilter)},
        {"GetFilter", Call(&CHtmlExternal::GetFilter)},
        {"SetDetailFilter", Call(&CHtmlExternal::SetDetailFilter)},
        {"GetDetailFilter", Call(&CHtmlExternal::GetDetailFilter)},
        {"SetPageTitle", Call(&CHtmlExternal::SetPageUrl)},
        {"SetPageParam", Call(&CHtmlExternal::SetPaneValue)},
        {"GetPageParam", Call(&CHtmlExternal::GetPaneValue)},
    };
    // An unknown name is no error: the page gets an empty text, as from a function without a
    // result.
    const auto found = operations.find(name);
    return found == operations.end() ? CString() : found->second(*this, arguments);
}
