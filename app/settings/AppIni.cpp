#include "app/settings/AppIni.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/SettingsTable.h"
#include "platform/settings/IniFile.h"

AppIni AppIni::Read(const Path& file)
{
    const Setting<AppIni> keys[] = {
        {"App/Edition", &AppIni::edition},
        {"App/Lang", &AppIni::lang, Optional, Range{0, 2}},
        {"App/LogLevel", &AppIni::logLevel},
        {"App/LogPeriod", &AppIni::logPeriodDays, Optional, Range{1, 36500}},
        {"App/LogPerformance", &AppIni::logPerformance},
        {"App/ShowSplash", &AppIni::showSplash},
        {"App/CheckSanity", &AppIni::checkSanity},
        {"App/EditSystemPage", &AppIni::editSystemPage},
        {"App/SystemTimeInterval", &AppIni::systemTimeIntervalMs, Optional, Range{10, 1000}},
        {"App/AddAP", &AppIni::extraFrames},
        {"App/DDEDelayAdviseOnceNum", &AppIni::ddeAdviseCount, Optional, Range{1, 100000}},
        {"App/DDEDelayAdviseMiniSec", &AppIni::ddeAdviseMs, Optional, Range{100, 60000}},
        {"App/ExecOrder", &AppIni::execOrder},
        {"App/ConnMsg", &AppIni::openMessageChannels},
        {"App/WebEngine", &AppIni::webEngine},
        {"App/PartnerHtmlServer", &AppIni::partnerHtmlServer},
        {"App/OldProgramFolder", &AppIni::oldProgramFolder},
        {"App/BuildID", &AppIni::buildId},
        {"App/KeyMultiplier", &AppIni::keyMultiplier},
        {"App/KeyAddend", &AppIni::keyAddend},
        {"App/KeyModulus", &AppIni::keyModulus, Optional, Range{1, 10000}},
        {"RT/Echo", &AppIni::echo},
        {"RT/NoDelay", &AppIni::noDelay},
        {"App/KORVANAPRTVersion", &AppIni::realTimeVersion},
        {"RT/SupportHKDelayRT", &AppIni::holdsBackHongKong},
        {"RT/QuoteAPI", &AppIni::quoteApi},
        {"RT/QuoteAPIEnable", &AppIni::quoteApiEnable},
        {"RT/QuoteAPICount", &AppIni::quoteApiCount},
        {"RT/EchoPeriod", &AppIni::echoPeriod},
        {"RT/Monitor", &AppIni::monitor},
    };

    const CIniFile stored(ReadFile(file).value_or({}));
    AppIni ini;
    for (const auto& key : keys) {
        if (const CString* text = stored.Find(GetSubstringBefore(key.name, "/"), GetSubstringAfter(key.name, "/")))
            key.set(ini, *text);
    }
    ini.extraFrames = std::clamp(ini.extraFrames, 0, 4);
    return ini;
}

AppIni& GetAppIni()
{
    static AppIni ini;
    return ini;
}
