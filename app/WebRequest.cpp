#include "app/WebRequest.h"

#include "app/UserValues.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Loopback.h"

namespace {

// Returns the user's features as "@A@B@". The server searches for "@A@", and so finds only whole codes.
CString EnclosedFeatures()
{
    auto codes = Split(GetUserValue("FEATURES"), ';', EmptyParts::Skip);
    std::ranges::replace(codes, CString("VL09"), CString("VL10"));
    return codes.empty() ? CString("@Kelo@") : CString('@' + Join(codes, "@") + '@');
}

}  // namespace

CString WithPresentPort(CString url)
{
    url.Replace("://" + VELSGetNyDSInfo().html + '/', "://" + VELSGetHtmlHost() + '/');
    return url;
}

CString GetContentServerUrl()
{
    return (IsLoopbackHost(VELSGetHtmlHost()) ? "http://" : "https://") + VELSGetHtmlHost();
}

bool IsOnContentServer(cstr url)
{
    const CString server = VELSGetHtmlHost();
    return !server.empty() && StartsWithNoCase(GetSubstringAfter(url, "://") + '/', server + '/');
}

std::optional<WebIdentity> BuildWebRequestHeaders(cstr url)
{
    const CString key = GetUserValue("NyDKEY");
    const CString user = VELSGetUserInfo(LoginItem::UserName);
    if (key.empty() || user.empty() || !StartsWithNoCase(url + '/', GetContentServerUrl() + '/'))
        return std::nullopt;

    WebIdentity identity;
    const auto add = [&](cstr header, cstr value, cstr cookie, cstr cookieValue) {
        if (value.empty() || value.FindOneOf("\r\n") >= 0)
            return;
        identity.headers += fmt::format("{}: {}\r\n", header, value);
        identity.cookies.emplace_back(cookie, cookieValue);
    };
    const auto addAlike = [&](cstr name, cstr value) { add(name, value, name, value); };

    const CString& version = GetVersionInfo().version;
    CString versionAndRights = version + ',' + GetUserValue("HTMLKEY");
    versionAndRights.Replace(';', ':');

    addAlike("PelmGroup", GetQueryValue(ToUpper(GetSubstringAfter(url, "?")), "A").value_or(""));
    addAlike("HELPTREE", "1");
    add("NyD-COOKIE", key, "NyD_COOKIE", key);
    addAlike("PELMUser", user);
    add("PELMUser2", GetUserValue("USERIDFULL"), "PELMUser", GetUserValue("USERIDFULL"));
    add("FullAppVersion", version, "FullAppVersion", versionAndRights);
    addAlike("NyDInitString", GetUserValue("NyDINITSTRING"));
    addAlike("Features", EnclosedFeatures());
    addAlike("DataSet", GetDataSet());
    return identity;
}
