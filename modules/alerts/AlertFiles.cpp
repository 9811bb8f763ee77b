/*
 * Keeps the alerts that a user has set as XML elements in one list, and the triggered ones as
 * lines of JSON in a file per day. The list is written as a whole each time, through WriteAlert,
 * and read back through ReadAlert, so the two must agree on names and values. The history is only
 * appended to, and a line that cannot be read costs no more than itself. HistoryFile forms the
 * names of the daily files for writing, reading and listing alike.
 */
#include "modules/alerts/AlertFiles.h"

#include "modules/alerts/AlertConditions.h"
#include "modules/alerts/AlertMessages.h"
#include "modules/log/Log.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Calendar.h"
#include "platform/settings/FileProblems.h"

#include <fstream>
#include <sstream>

namespace {

constexpr const char* LIST_FILE = "AlertList.xml";
constexpr const char* LIST_ROOT = "AlertList";
constexpr std::string_view HISTORY_PREFIX = "AlertHist";
constexpr std::uintmax_t MOST_HISTORY_BYTES = 16 << 20;  // a login reads a whole day before the window answers
constexpr std::array<std::string_view, 3> repeatNames{"once", "day", "always"};  // indexed by AlertRepeat

// Returns nullopt for an alert without a symbol, with an unknown kind or repetition, or without a
// finite value where its kind needs one. Missing attributes count as repeat "once", enabled and
// popping up.
std::optional<AlertDefinition> ReadAlert(pugi::xml_node node)
{
    const auto textOf = [&](const char* name) { return CString(node.attribute(name).value()); };
    // Neither attribute is enough to tell the kind: Field 48 goes with Op "ge" as well as with
    // "le", which are different tests.
    const auto kind = std::ranges::find_if(GetAlertKinds(), [&](const AlertKind& each) {
        return each.field == ToInt(textOf("Field")) && each.comparison == textOf("Op");
    });
    const auto repeat = std::ranges::find(repeatNames, node.attribute("Repeat").as_string("once"));
    const auto value = ParseNumber<double>(node.attribute("Value").as_string());
    // The check for an unknown kind must stay ahead of kind->HasValue(), which would otherwise
    // dereference the end iterator.
    if (textOf("Symbol").empty() || kind == GetAlertKinds().end() || repeat == repeatNames.end()
        || (kind->HasValue() && !(value && std::isfinite(*value))))
        return std::nullopt;
    // A sound that is no plain file name, such as "../x.wav", becomes empty, so the alert stays
    // but plays the built-in chime instead of a file outside the sound folder.
    return AlertDefinition{.id = textOf("ID"),
                           .name = textOf("Name"),
                           .symbol = textOf("Symbol"),
                           .isEnabled = node.attribute("Enabled").as_bool(true),
                           .test = kind->test,
                           .value = kind->HasValue() ? *value : 0,
                           .repeat = static_cast<AlertRepeat>(repeat - repeatNames.begin()),
                           .sound = IsPlainFileName(textOf("Sound")) ? textOf("Sound") : CString(),
                           .popsUp = node.attribute("Popup").as_bool(true),
                           .triggerDate = ToInt(textOf("Triggered")),
                           .user = textOf("User")};
}

void WriteAlert(pugi::xml_node node, const AlertDefinition& alert)
{
    const auto write = [&](const char* name, const auto& value) {
        node.append_attribute(name) = fmt::format("{}", value).c_str();
    };
    write("ID", alert.id);
    write("Name", alert.name);
    write("Symbol", alert.symbol);
    write("Enabled", int{alert.isEnabled});
    write("Field", KindOf(alert.test).field);
    write("Op", KindOf(alert.test).comparison);
    // The default format of a double is the shortest text that reads back as the same number, so a
    // value such as 950.5 survives saving and loading unchanged.
    write("Value", alert.value);
    write("Repeat", repeatNames[static_cast<int>(alert.repeat)]);
    write("Sound", alert.sound);
    write("Popup", int{alert.popsUp});
    write("Triggered", alert.triggerDate);
    write("User", alert.user);
}

Path HistoryFile(const Path& folder, int day)
{
    return folder / fmt::format("{}{}.jsonl", HISTORY_PREFIX, day);
}

// True when a crash or a full disk has cut off the last alert in the file. The next alert must then start on a new
// line.
bool EndsInsideLine(const Path& file)
{
    std::ifstream stream(file, std::ios::binary);
    // Seeking to one byte before the end fails in an empty or missing file, which thus counts as
    // not ending inside a line.
    return stream.seekg(-1, std::ios::end) && stream.get() != '\n';
}

}  // namespace

std::vector<AlertDefinition> LoadAlertList(const Path& folder)
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(folder / LIST_FILE))
        return {};
    std::vector<AlertDefinition> alerts;
    // A wrong root name marks the file as damaged even if all alerts in it can be read.
    bool isSound = document.GetRootNodeName() == LIST_ROOT;
    for (const pugi::xml_node node : document.GetRoot().children("Alert")) {
        if (auto alert = ReadAlert(node))
            alerts.push_back(*std::move(alert));
        else
            isSound = false;
    }
    if (!isSound) {
        // The damaged file must be set aside before saving, which writes to the same name. Saving
        // at once means that the next load finds a sound list and reports nothing again.
        ReportDamagedFile(folder / LIST_FILE, "it holds what is no alert");
        SaveAlertList(folder, alerts);
    }
    return alerts;
}

void SaveAlertList(const Path& folder, const std::vector<AlertDefinition>& alerts)
{
    const CXmlDoc document(LIST_ROOT);
    document.GetRoot().append_attribute("Version") = 1;
    for (const AlertDefinition& alert : alerts)
        WriteAlert(document.GetRoot().append_child("Alert"), alert);
    document.SaveSettingsFile(folder / LIST_FILE);
}

void AppendToAlertHistory(const Path& folder, int day, const KeloSymbolAlertCenterDataItem& alert)
{
    const Path file = HistoryFile(folder, day);
    // The size is checked before writing, so the last line may still pass the limit. If file_size
    // fails, it returns the largest number there is, and the alert is not added either.
    if (std::error_code none; FileExists(file) && std::filesystem::file_size(file, none) >= MOST_HISTORY_BYTES)
        return;
    const std::string line = (EndsInsideLine(file) ? "\n" : "") + WriteAlertLine(alert) + "\n";
    // The flush makes a full disk show in the state of the stream here; without it the text could
    // still sit in the buffer when the state is tested.
    if (!FileExists(file))
        WriteFileOrReport(file, line);
    else if (!(std::ofstream(file, std::ios::app | std::ios::binary) << line << std::flush))
        MainLog().Error("An alert could not be added to {}", file.string());
}

std::vector<KeloSymbolAlertCenterDataItem> LoadAlertHistory(const Path& folder, int day, cstr user)
{
    std::vector<KeloSymbolAlertCenterDataItem> alerts;
    std::string text(MOST_HISTORY_BYTES, '\0');
    // Reads at most the limit, then shrinks the text to what came, which is nothing if the file is
    // missing. A line cut in two by the limit is left out as unreadable.
    text.resize(std::ifstream(HistoryFile(folder, day), std::ios::binary).read(text.data(), std::ssize(text)).gcount());
    std::istringstream lines(std::move(text));
    for (std::string line; std::getline(lines, line);) {
        if (auto alert = ReadAlertLine(line); alert && (alert->user.empty() || EqualsNoCase(alert->user, user)))
            alerts.push_back(*std::move(alert));
    }
    return alerts;
}

std::vector<int> ListAlertHistoryDays(const Path& folder)
{
    std::vector<int> days;
    std::error_code noFolder;
    // With an error code, a folder that cannot be opened gives an empty range instead of an
    // exception, and so an empty list.
    for (const Path& file : std::filesystem::directory_iterator(folder, noFolder)) {
        const int day = ToInt(CString(file.filename().string()).Mid(HISTORY_PREFIX.size()));
        // Forming the name again from the day rejects files that merely resemble a history, such
        // as "AlertHist20240611.jsonl.bak".
        if (IsValidDate(day) && file == HistoryFile(folder, day))
            days.push_back(day);
    }
    std::ranges::sort(days, std::greater());
    return days;
}
