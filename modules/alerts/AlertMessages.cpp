/*
 * Turns JSON records, history lines and pushed XML into alerts, and alerts into history lines.
 * ReadFields does the common part: it asks a function for the text of each named field, and its
 * callers let that function look in a JSON object or in XML, so all forms share the field names.
 * ReadAlertRecord and ReadAlertLine then add what is special to their form: the sensor's ID from
 * the head of the record, or the user's mark and name. CreatePushMsgData first decides from class,
 * root name and type what a message is.
 */
#include "modules/alerts/AlertMessages.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

#include <json/json.h>

#include <cstring>

namespace {

using Alert = KeloSymbolAlertCenterDataItem;
using TextOfField = std::function<CString(const char* name)>;

constexpr std::string_view SIGNAL_RECORD = "02";
constexpr std::size_t SENSOR_ID_LENGTH = 36;
constexpr int TRIGGERED = 1, STORE_CHANGED = 3;  // "Type" of an alert message: alert triggered; stored alerts changed
constexpr int REFRESH = 1;                       // attribute "Type" of a market message: show the day's alerts anew
// Marks an alert as the user's own. Read from local files only, so that a server cannot send alerts in the user's name.
constexpr const char* USERS_OWN = "General";
constexpr const char* USER = "User";

// Serves ReadFields and WriteAlertLine alike, so a number added here is both read from every form
// and kept in the history.
constexpr std::pair<const char*, double Alert::*> numbers[] = {
    {"Price", &Alert::price},
    {"TotalVol", &Alert::totalVolume},
    {"Vol", &Alert::volume},
    {"Ratio", &Alert::change},
    {"RatioChange", &Alert::changeFraction},
    {"PreClose", &Alert::reference},
    {"Bid", &Alert::bid},
    {"Ask", &Alert::ask},
    {"CurrentK_Volume", &Alert::barVolume},
    {"Uplimit", &Alert::limitUp},
    {"Downlimit", &Alert::limitDown},
};

// Splits "yyyymmdd-hhmmss" into date and time.
std::pair<int, int> DateAndTimeOf(cstr text)
{
    // For example, "20250303-091005" gives 20250303 and 91005.
    return {ToInt(GetSubstringBefore(text, "-")), ToInt(GetSubstringAfter(text, "-"))};
}

std::optional<Alert> ReadFields(const TextOfField& textOf)
{
    // The source is never General here, whatever the text says; ReadAlertLine alone sets that
    // afterwards.
    Alert alert{.symbol = textOf("Symbol"),
                .sensorId = textOf("SensorID"),
                .sensorName = textOf("SensorName"),
                .message = textOf("Msg"),
                .source = ToInt(textOf("WS")) == 0 ? AlertSource::StrategyCenter : AlertSource::WarrantStrategy,
                .groupIndex = ToInt(textOf("GIndex"))};
    if (alert.symbol.empty())
        return std::nullopt;
    for (const auto& [name, member] : numbers)
        alert.*member = ParseNumber<double>(textOf(name)).value_or(NO_DOUBLE);
    // A side other than 1 or 2 leaves the direction at Any, so that no value outside the
    // enumeration gets into the alert.
    if (const auto side = static_cast<AlertDirection>(ToInt(textOf("BSType")));
        side == AlertDirection::Long || side == AlertDirection::Short)
        alert.direction = side;

    std::tie(alert.timeDate, alert.timeClock) = DateAndTimeOf(textOf("Time"));
    // The time with milliseconds goes first if both are there. "20250303-091005250" gives the
    // clock 91005250, which still fits an int, and the division leaves 91005.
    const CString withMs = textOf("TriggerTime_ms");
    std::tie(alert.triggerDate, alert.triggerClock) = DateAndTimeOf(withMs.empty() ? textOf("TriggerTime") : withMs);
    if (!withMs.empty())
        alert.triggerClock /= 1000;
    return alert;
}

// Leaves the parsed object in `signal`, so that ReadAlertLine can take further fields from it.
std::optional<Alert> ParseSignalJson(std::string_view text, Json::Value& signal)
{
    try {
        // Uses one JSON reader for all alerts, because a day can have thousands of them.
        thread_local const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        if (!reader->parse(text.data(), text.data() + text.size(), &signal, nullptr) || !signal.isObject())
            return std::nullopt;
        // A missing name yields a JSON null, whose text is empty. A list or an object has no text
        // and throws, which ends as nullopt below.
        return ReadFields([&](const char* name) { return CString(signal[name].asString()); });
    } catch (const Json::Exception&) {  // nested too deeply, or a list in place of a value
        return std::nullopt;
    }
}

// The XML part of a pushed message. Empty when there is none.
CXmlDoc XmlOfPushed(std::string_view message)
{
    constexpr std::size_t CLASS_DIGITS = 3;
    std::uint32_t headerLength = 0;
    CXmlDoc document;
    if (message.size() < CLASS_DIGITS + sizeof headerLength)
        return document;
    // The length begins at the fourth byte and so may be unaligned; hence it is copied, not read
    // through a pointer. It is taken in the byte order of the machine.
    std::memcpy(&headerLength, message.data() + CLASS_DIGITS, sizeof headerLength);
    message.remove_prefix(CLASS_DIGITS + sizeof headerLength);
    // remove_prefix must not go past the end. A length such as 0xFFFFFFFF therefore removes the
    // whole rest and leaves no XML.
    message.remove_prefix(std::min<std::size_t>(headerLength, message.size()));
    // The XML ends at the first zero byte, or with the message if there is none.
    const Result<> loaded = document.LoadStringA(message.substr(0, message.find('\0')));
    // After a failed load a fresh document is returned, so that no partly read root, as from
    // "<UserMsg", can pass for a message.
    return loaded ? std::move(document) : CXmlDoc();
}

}  // namespace

std::optional<Alert> ReadAlertRecord(std::string_view message)
{
    // More than 2 + 36 = 38 bytes are needed, which ensures a complete ID and at least one byte of
    // JSON for the steps below.
    if (!message.starts_with(SIGNAL_RECORD) || message.size() <= SIGNAL_RECORD.size() + SENSOR_ID_LENGTH)
        return std::nullopt;
    message.remove_prefix(SIGNAL_RECORD.size());
    Json::Value signal;
    std::optional<Alert> alert = ParseSignalJson(message.substr(SENSOR_ID_LENGTH), signal);
    // The ID in the head of the record overrides a "SensorID" in the JSON.
    if (alert)
        alert->sensorId = std::string(message.substr(0, SENSOR_ID_LENGTH));
    return alert;
}

// Leaves out the sequence and the trigger count, which are therefore 0 in an alert that
// ReadAlertLine returns.
std::string WriteAlertLine(const Alert& alert)
{
    Json::Value signal;
    signal["Symbol"] = alert.symbol;
    signal["SensorID"] = alert.sensorId;
    signal["SensorName"] = alert.sensorName;
    signal["Msg"] = alert.message;
    signal["Time"] = fmt::format("{:08}-{:06}", alert.timeDate, alert.timeClock);
    signal["TriggerTime"] = fmt::format("{:08}-{:06}", alert.triggerDate, alert.triggerClock);
    signal["BSType"] = static_cast<int>(alert.direction);
    signal["WS"] = alert.source == AlertSource::WarrantStrategy ? 1 : 0;
    signal["GIndex"] = alert.groupIndex;
    signal[USERS_OWN] = alert.source == AlertSource::General;
    if (!alert.user.empty())
        signal[USER] = alert.user;
    for (const auto& [name, member] : numbers) {
        // An unknown number is left out, and ReadFields makes NO_DOUBLE of the gap again.
        if (alert.*member != NO_DOUBLE)
            signal[name] = alert.*member;
    }

    // Without indentation the writer puts no line breaks between the fields, and JSON escapes
    // those within texts. LoadAlertHistory relies on this, as it reads one alert per line. Fifteen
    // digits keep 0.1 from being written as 0.10000000000000001.
    Json::StreamWriterBuilder oneLine;
    oneLine["indentation"] = "";
    oneLine["emitUTF8"] = true;
    oneLine["precision"] = std::numeric_limits<double>::digits10;
    return Json::writeString(oneLine, signal);
}

std::optional<Alert> ReadAlertLine(std::string_view line)
{
    Json::Value signal;
    std::optional<Alert> alert = ParseSignalJson(line, signal);
    if (alert && signal[USERS_OWN] == true)
        alert->source = AlertSource::General;
    if (alert && signal[USER].isString())
        alert->user = signal[USER].asString();
    return alert;
}

PushMsgData CreatePushMsgData(std::string_view message)
{
    const CXmlDoc document = XmlOfPushed(message);
    const pugi::xml_node root = document.GetRoot();
    // Class and root name are compared as one text, so a known root under another class matches
    // nothing, as "003UserMsg" shows.
    const CString form = CString(message.substr(0, 3)) + document.GetRootNodeName();
    const int type = root.attribute("Type").as_int();
    const auto textOf = [&](const char* name) { return CString(root.child(name).attribute("val").value()); };
    if (form == "001UserMsg")
        return CloudUserData{textOf("AppID"), textOf("UserID"), textOf("FileType"), textOf("LastUpdate")};
    if ((form == "002XSMsg" && type == STORE_CHANGED) || (form == "003XSMarketMsg" && type == REFRESH))
        return AlertsRefresh();
    if (form == "002XSMsg" && type == TRIGGERED) {
        // An alert without a symbol falls through to the end and is returned as monostate.
        if (std::optional<Alert> alert = ReadFields(textOf))
            return *std::move(alert);
    }
    return {};
}
