#include "settings/connection/CommLog.h"

#include "app/settings/Config.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

#include <fstream>

namespace {

constexpr UINT IDS_QUOTES = 37172;   // 即時報價
constexpr UINT IDS_REPORTS = 37173;  // 主動回報

constexpr const char* ROOT = "CommLog";
constexpr const char* TIME_FORMAT = "%Y%m%d-%H%M%S";
constexpr std::string_view FILE_END = "</CommLog>\n";

Path FileOf(CommLogType type, CTime day)
{
    const char* const prefix = type == CommLogType::Reports ? "CommActRpt" : "CommRT";
    return GetConfig().GetInstallFolder() / "CommLog" / (prefix + day.Format("%Y%m%d") + ".xml").c_str();
}

CTime ParseTime(cstr text)
{
    return {ToInt(GetSubstringBefore(text, "-")), ToInt(GetSubstringAfter(text, "-"))};
}

// AppendTo adds the entries of `log` to the end of the file, which is faster than writing the whole file: a login makes
// a dozen entries, while the user waits. False if the file is no complete log, or cannot be written.
bool AppendTo(const Path& file, pugi::xml_node log)
{
    const std::string bytes = XmlFileBytesOf(log);
    const std::size_t headSize = bytes.find('\n') + 1;
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    std::string head(headSize, 0), end(FILE_END.size(), 0);
    stream.read(head.data(), std::ssize(head));
    stream.seekg(-std::ssize(end), std::ios::end);
    stream.read(end.data(), std::ssize(end));
    if (!stream || !bytes.starts_with(head) || end != FILE_END)
        return false;
    stream.seekp(-std::ssize(end), std::ios::end);
    stream << " " + bytes.substr(headSize) + end << std::flush;
    return stream.good();
}

// Reads a log. If its last entry is incomplete, because the disk was full or the program was killed, the entries before
// it are read.
CXmlDoc ReadLog(const Path& file)
{
    const std::string bytes = ReadFile(file).value_or("");
    const std::string whole = bytes.substr(0, bytes.rfind("/>") + 2);
    for (const std::string& text : {bytes, whole + "\n" + std::string(FILE_END)}) {
        if (CXmlDoc document; document.LoadStringA(text) && document.GetRootNodeName() == ROOT)
            return document;
    }
    return CXmlDoc(ROOT);
}

}  // namespace

CString NameOf(CommLogType type)
{
    return LoadString(type == CommLogType::Quotes ? IDS_QUOTES : IDS_REPORTS);
}

void SaveCommLogEntry(const CommLogEntry& entry)
{
    CXmlDoc entryDocument("Log");
    pugi::xml_node log = entryDocument.GetRoot();
    log.append_attribute("CommLogType") = static_cast<int>(entry.type);
    log.append_attribute("Time") = entry.time.Format(TIME_FORMAT).c_str();
    log.append_attribute("Desc") = entry.text.c_str();
    const Path file = FileOf(entry.type, entry.time);
    if (AppendTo(file, log))
        return;

    const CXmlDoc document = ReadLog(file);
    document.GetRoot().append_copy(log);
    std::ignore = document.SaveFile(file);  // a log that can't be written must not trouble the user
}

std::vector<CommLogEntry> LoadCommLog(CommLogType type, CTime day)
{
    std::vector<CommLogEntry> entries;
    const CXmlDoc document = ReadLog(FileOf(type, day));
    for (const pugi::xml_node log : document.GetRoot().children("Log"))
        entries.push_back({type, ParseTime(log.attribute("Time").value()), log.attribute("Desc").value()});
    return entries;
}
