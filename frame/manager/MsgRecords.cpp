/*
 * Keeps system messages as XML, one file for each day, and reads all of them back for the message
 * board. SaveMsgRecords sorts records into files by their date and appends them to what is there.
 * LoadMsgRecords goes through the files in order of date. Both use the same tables of names and
 * members, so what one writes the other finds.
 */
#include "frame/manager/MsgRecords.h"

#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "services/SystemMessage.h"

namespace {

constexpr const char* ROOT = "MsgRec";
constexpr const char* SYSTEM_SOURCE = "QRNMSG";
constexpr const char* TIME_FORMAT = "%Y%m%d-%H%M%S";

// A text field added to one of these tables is both saved and loaded. The time is missing here
// because it has to be converted.
constexpr std::pair<const char*, CString MsgRecord::*> ATTRIBUTES[] = {
    {"IDType", &MsgRecord::idType}, {"ID", &MsgRecord::id}, {"AppID", &MsgRecord::applicationId}};
constexpr std::pair<const char*, CString MsgRecord::*> ELEMENTS[] = {{"Source", &MsgRecord::source},
                                                                     {"SeqNo", &MsgRecord::sequence},
                                                                     {"Title", &MsgRecord::title},
                                                                     {"Content", &MsgRecord::content},
                                                                     {"Link", &MsgRecord::link}};

Path Folder()
{
    return GetConfig().GetInstallFolder() / "MsgRec";
}

// Reverses TIME_FORMAT: "20300315-090507" gives the date 20300315 and the time 90507.
CTime ParseTime(cstr text)
{
    return {ToInt(GetSubstringBefore(text, "-")), ToInt(GetSubstringAfter(text, "-"))};
}

}  // namespace

// Numbers become text, as they are stored. An addresseeKind of 1 gives the idType "1" that
// IsForAll looks for.
MsgRecord::MsgRecord(const SystemMessage& message)
    : title(message.title)
    , content(message.text)
    , link(message.address)
    , source(message.source.empty() ? CString(SYSTEM_SOURCE) : message.source)
    , sequence(std::to_string(message.sequence))
    , time(ParseTime(message.time))
    , idType(std::to_string(message.addresseeKind))
    , id(message.addressee)
    , applicationId(APPID)
{
}

void SaveMsgRecords(const std::vector<MsgRecord>& records)
{
    std::map<Path, CXmlDoc> documents;
    for (const MsgRecord& record : records) {
        // The time chooses the file as well as the stored text, so it must be settled first.
        const CTime time = record.time == CTime() ? CTime::GetCurrentTime() : record.time;
        const Path file = Folder() / ("MSGREC" + time.Format("%Y%m%d") + ".xml").c_str();
        // Each file is loaded once, at its first record; later records of that day go into the
        // same document in memory.
        const auto [place, isFirst] = documents.try_emplace(file);
        CXmlDoc& document = place->second;
        // Starts an empty document if the file is missing, unreadable or has another root.
        if (isFirst && (!document.LoadSettingsFile(file) || document.GetRootNodeName() != ROOT))
            document = CXmlDoc(ROOT);
        // Messages are added without a search for equal ones, so a record that is saved twice
        // appears twice.
        pugi::xml_node message = document.GetRoot().append_child("Msg");
        for (const auto& [name, member] : ATTRIBUTES)
            message.append_attribute(name) = (record.*member).c_str();
        for (const auto& [name, member] : ELEMENTS)
            message.append_child(name).text() = (record.*member).c_str();
        message.append_child("Time").text() = time.Format(TIME_FORMAT).c_str();
    }
    // Written only after all records are placed, so each file is saved once however many messages
    // it gets.
    for (const auto& [file, document] : documents)
        document.SaveSettingsFile(file);
}

std::vector<MsgRecord> LoadMsgRecords()
{
    std::vector<Path> files;
    std::error_code missing;
    // With the error code, a folder that is missing gives an empty range instead of an exception,
    // and the result is empty.
    for (const auto& entry : std::filesystem::directory_iterator(Folder(), missing)) {
        if (const CString name = entry.path().filename().string(); name.starts_with("MSGREC") && name.ends_with(".xml"))
            files.push_back(entry.path());
    }
    // The names differ only in a date of fixed width, so their order is that of the days. Within a
    // file the messages keep the order in which they were saved.
    std::ranges::sort(files);

    std::vector<MsgRecord> records;
    for (const Path& file : files) {
        CXmlDoc document;
        // A file that cannot be used is passed over, and the others still load.
        if (!document.LoadSettingsFile(file) || document.GetRootNodeName() != ROOT)
            continue;
        for (const pugi::xml_node message : document.GetRoot().children("Msg")) {
            MsgRecord& record = records.emplace_back();
            // An attribute or element that is missing gives an empty text, not an error.
            for (const auto& [name, member] : ATTRIBUTES)
                record.*member = message.attribute(name).value();
            for (const auto& [name, member] : ELEMENTS)
                record.*member = message.child(name).text().get();
            record.content = Trimmed(record.content);
            record.time = ParseTime(message.child("Time").text().get());
        }
    }
    return records;
}
