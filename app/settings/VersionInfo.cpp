/*
 * Turns the edition word of the ini settings into an Edition, and picks one of two fixed
 * descriptions of the program by it.
 */
#include "app/settings/VersionInfo.h"

#include "app/settings/AppIni.h"
#include "app/settings/Edition.h"
#include "platform/resources/Resources.h"

namespace {

VersionInfo InfoOf(cstr editionWord)
{
    return {
        .company = "Pelm",
        .product = "Kelo",
        .appId = APPID,
        .executable = "pelmkorvan",
        .menuConfigFile = "PELMKORVAN.XML",
        .edition = editionWord,
        .version = PROJECT_VERSION,
    };
}

}  // namespace

Edition GetEdition()
{
    cstr name = GetAppIni().edition;
    // Every other word, an empty one included, means Broker.
    return EqualsNoCase(name, "quote")     ? Edition::Quote
           : EqualsNoCase(name, "broker2") ? Edition::Broker2
                                           : Edition::Broker;
}

const VersionInfo& GetVersionInfo()
{
    // Both are built once, at the first call, so the returned reference stays valid. Broker2
    // shares the description of Broker.
    static const VersionInfo quote = InfoOf(""), broker = InfoOf("KORVAN");
    return GetEdition() == Edition::Quote ? quote : broker;
}

CString GetAppTitle()
{
    constexpr UINT IDS_APP_TITLE = 57344;
    return LoadString(IDS_APP_TITLE);
}
