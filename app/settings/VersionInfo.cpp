#include "app/settings/VersionInfo.h"

#include "platform/resources/Resources.h"

const VersionInfo& GetVersionInfo()
{
    static const VersionInfo info{
        .company = "Pelm",
        .product = "Kelo",
        .appId = APPID,
        .executable = "pelmkorvan",
        .menuConfigFile = "PELMKORVAN.XML",
        .edition = "",
        .version = PROJECT_VERSION,
    };
    return info;
}

CString GetAppTitle()
{
    constexpr UINT IDS_APP_TITLE = 57344;
    return LoadString(IDS_APP_TITLE);
}
