#include "app/settings/VersionInfo.h"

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
