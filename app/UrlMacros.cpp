#include "app/UrlMacros.h"

#include "app/UserValues.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_FIRST_DEFAULT_SYMBOL = 47271;  // ten of them

CString UserFolderName()
{
    return GetConfig().GetUserFolder().lexically_relative(GetConfig().GetInstallFolder()).string();
}

CString LoginServer()
{
    const CRegConfig settings = GetUserReg();
    return settings.Load("Settings", "LastServer", "") + "/" + settings.Load("Settings", "LastPath", "");
}

CString LoginKey()
{
    const AppIni& ini = GetAppIni();
    std::int64_t hash = 0;
    for (const signed char letter : ini.buildId + VELSGetUserInfo(LoginItem::UserName))
        hash = (letter + hash * ini.keyMultiplier % ini.keyModulus + ini.keyAddend) % ini.keyModulus;
    return std::to_string(hash);
}

const std::map<CString, CString (*)()> macros{
    {"PELM.USER", UserFolderName},
    {"PELM.HTMLSERVER", VELSGetHtmlHost},
    {"PELM.INSTALLFOLDER", [] { return CString(GetConfig().GetInstallFolder().string()); }},
    {"PELM.SYSTEMPAGEFOLDER", [] { return CString(GetConfig().GetSystemPageFolder().string()); }},
    {"PELM.NyDKEY", [] { return GetUserValue("NyDKEY"); }},
    {"PELM.VELS", LoginServer},
    {"VSAT.HTMLSERVER", [] { return GetAppIni().partnerHtmlServer; }},
    {"VEL.APPNAME", GetAppTitle},
    {"VEL.PELMAPPID", [] { return APPID; }},
    {"VEL.USERID", [] { return GetUserValue("USERIDFULL"); }},
    {"VEL.UID", [] { return VELSGetUserInfo(LoginItem::UserName); }},
    {"VEL.BID", [] { return GetAppIni().buildId; }},
    {"VEL.KEY", LoginKey},
};

std::optional<CString> DefaultSymbol(cstr macro)
{
    const auto number = ParseNumber<UINT>(GetSubstringAfter(macro, "PELM.DEFSYMBOL"));
    if (!number || *number > 9)
        return std::nullopt;
    const CString symbol = GetSubstringBefore(LoadString(IDS_FIRST_DEFAULT_SYMBOL + *number), ",");
    return symbol.empty() ? std::nullopt : std::optional(symbol);
}

// True for addresses on the content server. No other server may learn who the user is, but addresses may come from
// files and from other servers.
bool MayTellUser(cstr start)
{
    const CString server = VELSGetHtmlHost(), scheme = GetSubstringBefore(start, "://");
    return !server.empty() && (StartsWithNoCase(scheme, "http") || StartsWithNoCase(scheme, "ohttp"))
           && scheme.FindOneOf(":.?#") < 0 && StartsWithNoCase(GetSubstringAfter(start, "://"), server + '/');
}

// Returns the value of a macro. `start` is the address up to the macro.
std::optional<CString> ValueOf(cstr macro, cstr symbol, cstr start)
{
    constexpr std::string_view ofUser[] = {"PELM.NyDKEY", "VEL.KEY", "VEL.UID", "VEL.USERID"};
    if (std::ranges::count(ofUser, std::string_view(macro)) > 0 && !MayTellUser(start))
        return CString();
    if (const auto found = macros.find(macro); found != macros.end())
        return found->second();
    if ((macro == "PELM.SYMBOL" || macro == "PELM.MENUSYMBOL") && !symbol.empty())
        return symbol;
    if (const CString id = GetSubstringBefore(symbol, "|"); macro == "PELM.SYMBOLUNEXCH" && id.Contains("."))
        return id.Left(id.ReverseFind('.'));
    return DefaultSymbol(macro);
}

}  // namespace

CString ExpandUrlMacros(cstr text, cstr symbol)
{
    CString expanded;
    for (int at = 0; at < text.GetLength();) {
        const int end = text[at] == '[' ? text.Find(']', at) : -1;
        if (const auto value = end < 0 ? std::nullopt : ValueOf(text.Mid(at + 1, end - at - 1), symbol, expanded)) {
            expanded += *value;
            at = end + 1;
        } else {
            expanded += text[at++];
        }
    }
    // What follows a "|" is meant for this program, and must not go to an outside browser.
    return StartsWithNoCase(expanded, "ohttp") ? GetSubstringBefore(expanded, "|") : expanded;
}

CString MacroizeUrl(CString url)
{
    url.Replace(GetConfig().GetUserFolder().string() + '/', "[PELM.INSTALLFOLDER]/[PELM.USER]/");
    url.Replace(GetConfig().GetInstallFolder().string() + '/', "[PELM.INSTALLFOLDER]/");
    url.Replace("://" + VELSGetHtmlHost() + '/', VELSGetHtmlHost().empty() ? ":///" : "://[PELM.HTMLSERVER]/");
    return url;
}

CString GetRcFileName(cstr path)
{
    const CString prefix = "[PELM.RCFILE]";
    return path.starts_with(prefix) ? path.Mid(prefix.GetLength() + 1) : CString();
}
