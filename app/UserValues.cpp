#include "app/UserValues.h"

#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Guarded.h"
#include "platform/resources/Resources.h"

#include <set>

namespace {

constexpr UINT IDS_DEFAULT_DATA_SET = 10018, IDS_DDE_SERVER_NAME = 47300;
constexpr int US_STOCKS = 12;

const std::map<CString, int> itemKeys{
    {"USERIDFULL", LoginItem::FullUserId}, {"NyDKEY", LoginItem::DataKey},  {"NEWSAUTH", LoginItem::NewsProviders},
    {"EXCHAUTH", LoginItem::Exchanges},    {"KEYTIME", LoginItem::KeyTime},
};

// The keys that GetUserValue looks up in the login module.
const std::set<CString> valueKeys{"FULLMENUKEY", "NyDINITSTRING", "HTMLKEY", "FEATURES", "DATASET", "NewsEmbedAPI"};

Guarded<std::set<int>> s_authorizedExchanges;

std::vector<CString> GrantedExchanges()
{
    return Split(GetUserValue("EXCHAUTH"), ',', EmptyParts::Skip);
}

CString ExchangesWithSubstitutes()
{
    auto exchanges = GrantedExchanges();
    for (CString& exchange : exchanges) {
        if (const int substitute = MapExchangeId(exchange))
            exchange = std::to_string(substitute);
    }
    return Join(exchanges, ",");
}

// Returns the exchanges whose prices reach the user in real time. For exchanges 10 to 12 this needs a substitute, whose
// number is returned; for all others a substitute means delayed prices.
CString RealTimeExchanges()
{
    std::vector<CString> exchanges;
    for (cstr exchange : GrantedExchanges()) {
        const int substitute = MapExchangeId(exchange);
        const bool needsSubstitute = ToInt(exchange) >= 10 && ToInt(exchange) <= US_STOCKS;
        if (needsSubstitute == (substitute != 0))
            exchanges.push_back(substitute ? CString(std::to_string(substitute)) : exchange);
    }
    return Join(exchanges, ",");
}

bool ListHolds(cstr valueName, cstr name)
{
    const auto names = Split(Trimmed(VELSGetUserExtraValue(valueName)), ';', EmptyParts::Skip);
    return std::ranges::find(names, name) != names.end();
}

CString TakeFunctionName(CString& command)
{
    CString name = GetSubstringAfter(command, ";FUNC:");
    command = GetSubstringBefore(command, ";FUNC:");
    return name;
}

}  // namespace

CString GetUserValue(cstr key)
{
    if (const auto item = itemKeys.find(key); item != itemKeys.end())
        return Trimmed(VELSGetUserInfo(item->second));
    if (valueKeys.contains(key))
        return Trimmed(VELSGetUserExtraValue(key));
    if (key == "RTEXCHAUTH")
        return ExchangesWithSubstitutes();
    if (key == "RMENUEXCHAUTH")
        return CSymbolTableMgr::MapExchIDsToExchName(GetUserValue("EXCHAUTH"));
    return key == "REALTIMEEXCHAUTH" ? RealTimeExchanges() : CString();
}

CString GetDataSet()
{
    const CString granted = GetUserValue("DATASET");
    return granted.empty() ? LoadString(IDS_DEFAULT_DATA_SET) : granted;
}

CString GetAppInfo(cstr key)
{
    const CConfig& config = GetConfig();
    const std::map<CString, CString> facts{
        {"APPVERSION", GetVersionInfo().version},
        {"APPID", APPID},
        {"APPLANG", config.GetRegion()},
        {"DDESERVERNAME", LoadString(IDS_DDE_SERVER_NAME)},
        {"InstallFolder", config.GetInstallFolder().string()},
        {"UserPath", config.GetUserFolder().string()},
        {"UserDataPath", config.GetUserDataFolder().string()},
    };
    return facts.contains(key) ? facts.at(key) : CString();
}

bool HasUIFunc(cstr name)
{
    return ListHolds("UIFunc", name);
}

bool IsUIFuncAllowed(CString& command)
{
    return HasUIFunc(TakeFunctionName(command));
}

bool IsFuncAllowed(CString& command)
{
    const CString name = TakeFunctionName(command);
    return ListHolds("Features", name) || HasUIFunc(name);
}

int MapExchangeId(cstr exchange)
{
    return exchange.empty() ? 0 : ToInt(VELSGetLoginInfo(LoginItem::SubstituteExchange, exchange));
}

bool IsExchAuthorized(int exchange)
{
    return s_authorizedExchanges.With([&](const std::set<int>& exchanges) { return exchanges.contains(exchange); });
}

void LoadExchAuthSet()
{
    std::set<int> exchanges;
    for (cstr exchange : GrantedExchanges()) {
        if ((MapExchangeId(exchange) != 0) == (ToInt(exchange) == US_STOCKS))
            exchanges.insert(ToInt(exchange));
    }
    s_authorizedExchanges.Exchange(std::move(exchanges));
}

bool GetAppInitFlag()
{
    return VELSGetAppInitState() >= AppInitState::Done;
}
