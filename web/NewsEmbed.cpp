#include "web/NewsEmbed.h"

#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "app/settings/VersionInfo.h"
#include "modules/common/URLRespStrUtil.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "platform/system/Launch.h"
#include "web/WebAccess.h"

#include <json/json.h>

namespace {

Json::Value ParseJson(cstr text)
try {
    Json::Value root;
    std::istringstream(text) >> root;
    return root.isObject() ? root : Json::Value(Json::objectValue);
} catch (const Json::Exception&) {
    return Json::objectValue;
}

// The address called `name` in the configuration, with `value` in place of "%s".
CString AddressOf(const Json::Value& api, const char* name, cstr value)
{
    CString address = api.get(name, "").asString();
    address.Replace("[PELM.NEWSEMBED]", api.get("NewsEmbed", "").asString());
    address = ExpandUrlMacros(address);
    address.Replace("%s", value);
    return address;
}

}  // namespace

bool HasEmbeddedNews()
{
    return !GetUserValue("NewsEmbedAPI").empty();
}

void OpenEmbeddedNews()
try {
    const CString sessionKey = GetUserValue("NyDKEY");
    const Json::Value api = ParseJson(GetUserValue("NewsEmbedAPI"));
    CURLRespStrUtil::SetKeyHosts({VELSGetHtmlHost()});
    CString error;
    const Json::Value answer =
        ParseJson(CURLRespStrUtil::GetRespStr(AddressOf(api, "TokenAPI", APPID), error, sessionKey));
    const CString token = answer.get("data", "").asString();
    if (sessionKey != GetUserValue("NyDKEY"))
        return;  // the user has logged out meanwhile
    if (!token.empty())
        return void(OpenSecretAddress(AddressOf(api, "TranferWeb", token)));
    MainLog().Info("The news page gave no token: {}", error);
    TellPageMissing();
} catch (const Json::Exception&) {
    MainLog().Info("The news page's addresses cannot be read");
}
