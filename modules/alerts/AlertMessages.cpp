#include "modules/alerts/AlertMessages.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

#include <json/json.h>

#include <cstring>

namespace {

using Alert = KeloSymbolAlertCenterDataItem;
using TextOfField = std::function<CString(const char* name)>;

constexpr std::string_view SIGNAL_RECORD = "02", SENSOR_MESSAGE = "002", MARKET_MESSAGE = "003";
constexpr std::size_t SENSOR_ID_LENGTH = 36;
constexpr int TRIGGERED = 1;                  // among the types of sensor messages
constexpr int REFRESH = 1;                    // among those of market messages
constexpr const char* USERS_OWN = "General";  // only in our files: a server cannot pass its alert off as the user's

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

// "yyyymmdd-hhmmss"
std::pair<int, int> DateAndTimeOf(cstr text)
{
    return {ToInt(GetSubstringBefore(text, "-")), ToInt(GetSubstringAfter(text, "-"))};
}

std::optional<Alert> ReadFields(const TextOfField& textOf)
{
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
    if (const auto side = static_cast<AlertDirection>(ToInt(textOf("BSType")));
        side == AlertDirection::Long || side == AlertDirection::Short)
        alert.direction = side;

    std::tie(alert.timeDate, alert.timeClock) = DateAndTimeOf(textOf("Time"));
    const CString withMs = textOf("TriggerTime_ms");
    std::tie(alert.triggerDate, alert.triggerClock) = DateAndTimeOf(withMs.empty() ? textOf("TriggerTime") : withMs);
    if (!withMs.empty())
        alert.triggerClock /= 1000;
    return alert;
}

std::optional<Alert> ParseSignalJson(std::string_view text, Json::Value& signal)
{
    try {
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        if (!reader->parse(text.data(), text.data() + text.size(), &signal, nullptr) || !signal.isObject())
            return std::nullopt;
        return ReadFields([&](const char* name) { return CString(signal[name].asString()); });
    } catch (const Json::Exception&) {  // nested too deeply, or a list in place of a value
        return std::nullopt;
    }
}

// Null unless the message is of that class, and its root of that name and type.
std::unique_ptr<CXmlDoc> PushedXml(std::string_view message, std::string_view messageClass, cstr root, int type)
{
    std::uint32_t headerLength = 0;
    if (!message.starts_with(messageClass) || message.size() < messageClass.size() + sizeof headerLength)
        return nullptr;
    std::memcpy(&headerLength, message.data() + messageClass.size(), sizeof headerLength);
    message.remove_prefix(messageClass.size() + sizeof headerLength);
    message.remove_prefix(std::min<std::size_t>(headerLength, message.size()));

    auto document = std::make_unique<CXmlDoc>();
    const bool fits = document->LoadStringA(message.substr(0, message.find('\0')))
                      && document->GetRootNodeName() == root && document->GetRoot().attribute("Type").as_int() == type;
    return fits ? std::move(document) : nullptr;
}

}  // namespace

std::optional<Alert> ReadAlertRecord(std::string_view message)
{
    if (!message.starts_with(SIGNAL_RECORD) || message.size() <= SIGNAL_RECORD.size() + SENSOR_ID_LENGTH)
        return std::nullopt;
    message.remove_prefix(SIGNAL_RECORD.size());
    Json::Value signal;
    std::optional<Alert> alert = ParseSignalJson(message.substr(SENSOR_ID_LENGTH), signal);
    if (alert)
        alert->sensorId = std::string(message.substr(0, SENSOR_ID_LENGTH));
    return alert;
}

std::optional<Alert> ReadPushedAlert(std::string_view message)
{
    const auto document = PushedXml(message, SENSOR_MESSAGE, "XSMsg", TRIGGERED);
    if (!document)
        return std::nullopt;
    return ReadFields(
        [&](const char* name) { return CString(document->GetRoot().child(name).attribute("val").value()); });
}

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
    for (const auto& [name, member] : numbers) {
        if (alert.*member != NO_DOUBLE)
            signal[name] = alert.*member;
    }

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
    return alert;
}

bool IsMarketRefreshNotice(std::string_view message)
{
    return PushedXml(message, MARKET_MESSAGE, "XSMarketMsg", REFRESH) != nullptr;
}
