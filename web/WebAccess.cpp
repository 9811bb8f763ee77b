#include "web/WebAccess.h"

#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "app/WebRequest.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageUrl.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/web/WebEngine.h"
#include "services/VelcMgr.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontSize.h"

namespace {

constexpr std::string_view publicUserValues[] = {"FEATURES", "HTMLKEY",     "FULLMENUKEY",      "NEWSAUTH",
                                                 "EXCHAUTH", "RTEXCHAUTH",  "REALTIMEEXCHAUTH", "RMENUEXCHAUTH",
                                                 "KEYTIME",  "NewsEmbedAPI"};

// Removes the list that may follow the symbol, from "|" to the next "&c".
CString WithoutList(cstr url)
{
    const int list = url.Find('|'), next = list < 0 ? -1 : url.Find("&c", list);
    return next < 0 ? url : CString(url.Left(list) + url.Mid(next));
}

// Returns where the symbol stands in `address`: its start and its length.
std::optional<std::pair<std::size_t, std::size_t>> FindSymbolItem(cstr address)
{
    const CString lower = ToLower(address);
    for (const std::string_view item : {"?b=", "&b=", "?@symbolid=", "&@symbolid="}) {
        if (const std::size_t found = lower.find(item); found != CString::npos) {
            const std::size_t start = found + item.size();
            return std::pair(start, std::min(lower.find_first_of("&;#", start), lower.size()) - start);
        }
    }
    return std::nullopt;
}

}  // namespace

CString GetHelpUrl()
{
    return ExpandUrlMacros(VELSGetUserInfo(LoginItem::HelpAddress, APPID));
}

WebRequest MakeWebRequest(cstr address, cstr symbol)
{
    if (address == "about:blank" || address.empty())
        return {"about:blank"};
    const CString scheme = ToLower(GetSubstringBefore(address, "://"));
    const bool isOurScheme = !IsUrlText(address) || scheme == "http2" || scheme == "http-f10";
    CString url =
        isOurScheme ? CString("http://" + (IsUrlText(address) ? GetSubstringAfter(address, "://") : address)) : address;
    url = WithoutList(ExpandUrlMacros(GetSubstringBefore(url, ";PG,"), GetSubstringBefore(symbol, "|")));
    if (const CString plain = "http://" + VELSGetHtmlHost(); IsSameServer(url, plain))
        url = GetContentServerUrl() + url.Mid(std::min(url.find_first_of("/?#", std::size("http://")), url.size()));

    const std::optional<WebIdentity> identity =
        IsSameServer(url, GetContentServerUrl()) ? BuildWebRequestHeaders(url) : std::nullopt;
    if (identity)
        SetWebSessionCookies(url, identity->cookies);
    return {url, identity ? identity->headers : CString()};
}

void OpenInUsersBrowser(cstr url)
{
    IsOnContentServer(url) ? OpenSecretAddress(url) : OpenDefaultBrowser(url);
}

void TellPageMissing()
{
    GetVelcMgr().GetHost().ShowNotice(GetAppTitle(), LoadString(WebFailure::NotConnected));
}

CString GetSymbolOfAddress(cstr address)
{
    const auto item = FindSymbolItem(address);
    return item ? GetSubstringBefore(address.substr(item->first, item->second), "|") : CString();
}

CString WithSymbolInAddress(cstr address, cstr symbol)
{
    const auto item = FindSymbolItem(address);
    return item ? CString(CString(address).replace(item->first, item->second, symbol)) : address;
}

bool MayPageOpen(cstr command)
{
    if (command.starts_with("command://"))
        return !command.Contains("?") && CMenuConfig::GetCommandIdByMapName(GetSubstringAfter(command, "://")) != 0;
    CPageUrl url;
    if (!url.Parse(command))
        return false;
    if (url.GetKind() == UrlKind::Page)
        return IsPlainFileName(GetRcFileName(url.GetPath()));
    return url.GetKind() != UrlKind::Module || url.GetModuleType();
}

CString GetValueForPage(cstr key, cstr symbol)
{
    if (key == "APPVERSION")
        return GetAppInfo(key);
    if (key == "DATASET")
        return GetDataSet();
    if (key == "SYMBOLAUTH")
        return GetStockMgr() && GetStockMgr()->IsSymbolExchAuthorized(symbol) ? "1" : "0";
    return std::ranges::count(publicUserValues, std::string_view(key)) > 0 ? ExpandUrlMacros(GetUserValue(key))
                                                                           : CString();
}

CString ExpandFontSizeMacros(const CColorSet& colors, const CFontSize& font)
{
    constexpr std::pair<const char*, int> steps[] = {{"LARGE", 1},   {"NORMAL", 0},   {"SMALL", -1},
                                                     {"XSMALL", -2}, {"XXSMALL", -3}, {"XXXSMALL", -4}};
    CString css = colors.GetCSSText();
    for (const auto& [name, step] : steps) {
        const int size = CFontMgr2::StepFontSize(font.GetSize(), step);
        css.Replace(fmt::format("[FONTSIZE_{}]", name), std::to_string(size > 0 ? size : font.GetSize()));
    }
    css.Replace("[COLOR_UP]", HtmlColor(colors.GetColor(Color::PriceUp)));
    css.Replace("[COLOR_DOWN]", HtmlColor(colors.GetColor(Color::PriceDown)));
    return css;
}

CString HtmlColor(COLORREF color)
{
    return fmt::format("#{:02x}{:02x}{:02x}", GetRValue(color), GetGValue(color), GetBValue(color));
}
