#include "modules/alerts/AlertMessages.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

#include <json/json.h>

#include <cstring>

namespace {

using Alert = KeloSymbolAlertCenterDataItem;
using TextOfField = std::function<CString(const char* name)>;

constexpr UINT IDS_WARRANT_STRATEGY = 63007;  // 權證策略
constexpr UINT IDS_STRATEGY_CENTER = 64119;   // 遠帆訊號台

constexpr std::string_view SIGNAL_RECORD = "02", SENSOR_MESSAGE = "002";
constexpr std::size_t SENSOR_ID_LENGTH = 36;
constexpr int TRIGGERED = 1;  // among the types of sensor messages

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
                .source = LoadString(ToInt(textOf("WS")) == 0 ? IDS_STRATEGY_CENTER : IDS_WARRANT_STRATEGY)};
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

std::optional<Alert> ParseSignalJson(std::string_view text)
{
    Json::Value signal;
    try {
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        if (!reader->parse(text.data(), text.data() + text.size(), &signal, nullptr) || !signal.isObject())
            return std::nullopt;
        return ReadFields([&](const char* name) { return CString(signal[name].asString()); });
    } catch (const Json::Exception&) {  // nested too deeply, or a list in place of a value
        return std::nullopt;
    }
}

}  // namespace

std::optional<Alert> ReadAlertRecord(std::string_view message)
{
    if (!message.starts_with(SIGNAL_RECORD) || message.size() <= SIGNAL_RECORD.size() + SENSOR_ID_LENGTH)
        return std::nullopt;
    message.remove_prefix(SIGNAL_RECORD.size());
    std::optional<Alert> alert = ParseSignalJson(message.substr(SENSOR_ID_LENGTH));
    if (alert)
        alert->sensorId = std::string(message.substr(0, SENSOR_ID_LENGTH));
    return alert;
}

std::optional<Alert> ReadPushedAlert(std::string_view message)
{
    std::uint32_t headerLength = 0;
    if (!message.starts_with(SENSOR_MESSAGE) || message.size() < SENSOR_MESSAGE.size() + sizeof headerLength)
        return std::nullopt;
    std::memcpy(&headerLength, message.data() + SENSOR_MESSAGE.size(), sizeof headerLength);
    message.remove_prefix(SENSOR_MESSAGE.size() + sizeof headerLength);
    message.remove_prefix(std::min<std::size_t>(headerLength, message.size()));

    CXmlDoc document;
    if (!document.LoadBytes(message.substr(0, message.find('\0'))) || document.GetRootNodeName() != "XSMsg"
        || document.GetRoot().attribute("Type").as_int() != TRIGGERED)
        return std::nullopt;
    return ReadFields(
        [&](const char* name) { return CString(document.GetRoot().child(name).attribute("val").value()); });
}
