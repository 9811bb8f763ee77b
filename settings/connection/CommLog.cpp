#include "settings/connection/CommLog.h"

#include "app/settings/Config.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_QUOTES = 37172;   // 即時報價
constexpr UINT IDS_REPORTS = 37173;  // 主動回報

constexpr const char* ROOT = "CommLog";
constexpr const char* TIME_FORMAT = "%Y%m%d-%H%M%S";

Path FileOf(CommLogType type, CTime day)
{
    const char* const prefix = type == CommLogType::Reports ? "CommActRpt" : "CommRT";
    return GetConfig().GetInstallFolder() / "CommLog" / (prefix + day.Format("%Y%m%d") + ".xml").c_str();
}

CTime ParseTime(cstr text)
{
    return {ToInt(GetSubstringBefore(text, "-")), ToInt(GetSubstringAfter(text, "-"))};
}

}  // namespace

CString NameOf(CommLogType type)
{
    return LoadString(type == CommLogType::Quotes ? IDS_QUOTES : IDS_REPORTS);
}

void SaveCommLogEntry(const CommLogEntry& entry)
{
    const Path file = FileOf(entry.type, entry.time);
    std::error_code failure;  // shows when the file is written
    std::filesystem::create_directories(file.parent_path(), failure);
    CXmlDoc document;
    if (!document.LoadSettingsFile(file) || document.GetRootNodeName() != ROOT)
        document = CXmlDoc(ROOT);
    pugi::xml_node log = document.GetRoot().append_child("Log");
    log.append_attribute("CommLogType") = static_cast<int>(entry.type);
    log.append_attribute("Time") = entry.time.Format(TIME_FORMAT).c_str();
    log.append_attribute("Desc") = entry.text.c_str();
    document.SaveSettingsFile(file);
}

std::vector<CommLogEntry> LoadCommLog(CommLogType type, CTime day)
{
    std::vector<CommLogEntry> entries;
    CXmlDoc document;
    if (!document.LoadSettingsFile(FileOf(type, day)) || document.GetRootNodeName() != ROOT)
        return entries;
    for (const pugi::xml_node log : document.GetRoot().children("Log"))
        entries.push_back({type, ParseTime(log.attribute("Time").value()), log.attribute("Desc").value()});
    return entries;
}
