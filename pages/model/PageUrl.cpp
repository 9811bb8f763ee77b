/*
 * Splits an address into kind, path and query, and composes it again. One table of schemes serves
 * both directions: Parse looks up the scheme's name, and ComposePageUrl looks up the kind. The
 * full text is stored beside its parts, so Parse and Set replace them together. Links are saved
 * with macros, which stay in the path until FollowMove expands them for comparison.
 */
#include "pages/model/PageUrl.h"

#include "app/UrlMacros.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/AttrSet.h"

namespace {

constexpr int linkVersion = 100;

struct Scheme {
    UrlKind kind;
    std::string_view read;
    std::string_view written;  // how new addresses begin; empty: such addresses are read, but no new ones are made
};

// The order matters: ComposePageUrl takes the first row of a kind, so a new Web address begins
// with "http", while "https" is only recognised when read.
constexpr Scheme schemes[] = {
    {UrlKind::Page, "page", "page"},      {UrlKind::Web, "http", "http"},
    {UrlKind::Web, "https", "https"},     {UrlKind::Module, "module", "module"},
    {UrlKind::External, "ohttp", "http"}, {UrlKind::ExternalSecure, "ohttps", "https"},
    {UrlKind::Profile, "http-F10", ""},   {UrlKind::Web2, "http2", "http2"},
};

}  // namespace

BOOL CPageUrl::Parse(cstr text)
{
    const CString name = GetSubstringBefore(GetSubstringBefore(text, "://"), "/");
    const auto scheme =
        std::ranges::find_if(schemes, [&](const Scheme& known) { return EqualsNoCase(known.read, name); });
    if (!IsUrlText(text) || scheme == std::end(schemes))
        return FALSE;
    const CString rest = GetSubstringAfter(text, "://");
    m_text = text;
    m_kind = scheme->kind;
    m_path = GetSubstringBefore(rest, "?");
    m_query = GetSubstringAfter(rest, "?");
    return TRUE;
}

BOOL CPageUrl::Set(UrlKind kind, cstr path, cstr query)
{
    if (kind != UrlKind::Page && kind != UrlKind::Module && kind != UrlKind::Web && kind != UrlKind::Web2)
        return FALSE;
    m_text = ComposePageUrl(kind, path, query);
    m_kind = kind;
    m_path = path;
    m_query = query;
    return TRUE;
}

CPageUrl CPageUrl::WithoutSymbol() const
{
    if (m_kind != UrlKind::Page || !GetRcFileName(m_path).empty())
        return *this;
    // "2330;a;b" becomes ";a;b". Without a ";" find returns npos; the min turns this into the
    // size, as substr would throw, and the query becomes empty.
    return {m_kind, m_path, m_query.substr(std::min(m_query.find(';'), m_query.size()))};
}

bool CPageUrl::FollowMove(const Path& from, const Path& to)
{
    if (m_kind != UrlKind::Page || m_path.empty() || !GetRcFileName(m_path).empty())
        return false;
    const Path file = ResolvePath(ExpandUrlMacros(m_path));
    // Appending "" ends the folder with a separator, so that moving /a/b does not catch
    // /a/bc.velp.
    if (file != from && !file.native().starts_with((from / "").native()))
        return false;
    // With `from` /a and `to` /c, the page /a/x/p.velp becomes /c/x/p.velp. Set assigns m_query
    // from its argument, so it gets a copy and not the member itself.
    return Set(m_kind, (file == from ? to : to / file.lexically_relative(from)).string(), CString(m_query));
}

std::optional<int> CPageUrl::GetModuleType() const
{
    return m_kind == UrlKind::Module && !m_path.starts_with('-') ? ParseNumber<int>(m_path) : std::nullopt;
}

BOOL CPageUrl::LoadLink(IAttrSet* root)
{
    const auto param = root->GetChild("Param");
    return root->Get<int>("Version") == linkVersion && param && Parse(param->GetText("Url").value_or(""));
}

void CPageUrl::SaveLink(IAttrSet* root) const
{
    root->Set("Version", linkVersion);
    root->GetChild("Param")->SetText("Url", MacroizeUrl(m_text));
}

bool CPageUrl::operator==(const CPageUrl& other) const
{
    // An address without a kind does not even equal itself. The scheme's text is not compared, so
    // http and https addresses with the same path and query are equal.
    return m_kind != UrlKind::None && m_kind == other.m_kind && EqualsNoCase(m_path, other.m_path)
           && EqualsNoCase(m_query, other.m_query);
}

CString ComposePageUrl(UrlKind kind, cstr path, cstr query)
{
    const auto scheme = std::ranges::find(schemes, kind, &Scheme::kind);
    if (scheme == std::end(schemes) || scheme->written.empty())
        return {};
    return fmt::format("{}://{}{}{}", scheme->written, path, query.empty() ? "" : "?", query);
}

bool IsUrlText(cstr text)
{
    return text.Find("://") > 0;
}

CString ExtractUrlParam(CString& query, cstr key)
{
    std::vector<CString> items = Split(query, ';');
    const auto item = std::ranges::find_if(items, [&](cstr text) { return text.Contains(key); });
    if (item == items.end())
        return {};
    // Must be taken before the item is cleared or erased. With the key "x=", "2330;x=1;y" returns
    // "1" and leaves "2330;y".
    const CString value = GetSubstringAfter(*item, key);
    if (item == items.begin())
        item->clear();  // leaves an empty item in place of the symbol, which is always the first
    else
        items.erase(item);
    query = Join(items, ";");
    return value;
}
