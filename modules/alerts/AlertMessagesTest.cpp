/*
 * Feeds handmade records and pushed messages to the readers of alerts. Both forms must give the
 * same alert, broken input must give none, and a pushed message must be recognized by its class,
 * root and type together. The texts contain zero bytes, so they are built with the suffix `s`,
 * which keeps what follows a zero.
 */
#include "modules/alerts/AlertMessages.h"

#include "tests/support/Testing.h"

using namespace std::string_literals;

namespace {
// The kind "02" and a sensor ID of 36 letters; substr(2) gives the ID alone.
const std::string recordHead = "02" + std::string(36, 'a');

std::optional<KeloSymbolAlertCenterDataItem> ReadPushedAlert(std::string_view message)
{
    const PushMsgData data = CreatePushMsgData(message);
    const auto* alert = std::get_if<KeloSymbolAlertCenterDataItem>(&data);
    return alert ? std::optional(*alert) : std::nullopt;
}
}  // namespace

TEST_CASE("an alert reads the same from a record and from a push message")
{
    // The ID "other" in the JSON must yield to the one in the head. The pushed message has a
    // header of 2 bytes, "xy", and a zero byte after its XML. One time has milliseconds and the
    // other has none, yet both must give 91005.
    const auto alerts = {
        ReadAlertRecord(recordHead + R"({"Symbol":"2330.TW","SensorID":"other","Price":940.5,"BSType":2,
                                         "TriggerTime_ms":"20250303-091005250"})"),
        ReadPushedAlert("002\2\0\0\0xy<XSMsg Type='1'><Symbol val='2330.TW'/><Price val='940.5'/><BSType val='2'/>"s
                        + "<TriggerTime val='20250303-091005'/><SensorID val='" + recordHead.substr(2)
                        + "'/></XSMsg>\0"s),
    };
    for (const auto& alert : alerts) {
        REQUIRE(alert);
        CHECK(alert->sensorId == recordHead.substr(2));
        CHECK(alert->price == 940.5);
        CHECK(alert->bid == NO_DOUBLE);
        CHECK(alert->direction == AlertDirection::Short);
        CHECK(std::pair(alert->triggerDate, alert->triggerClock) == std::pair(20250303, 91005));
    }
}

TEST_CASE("a broken message is no alert")
{
    // Among these are a head without JSON, an object without a symbol, a list in place of the
    // symbol, nesting 5000 deep, and a good alert under the kind "01".
    for (const std::string& record :
         {"02"s, recordHead + "{", recordHead + "[]", recordHead + "{}", recordHead + R"({"Symbol":[]})",
          recordHead + std::string(5000, '['), "01" + recordHead.substr(2) + R"({"Symbol":"2330.TW"})"})
        CHECK(!ReadAlertRecord(record));
    // The second message claims a header longer than itself, which swallows the XML; the third is
    // well formed, but asks for a refresh.
    for (const std::string& message : {"002\0"s, "002\xFF\xFF\xFF\xFF<XSMsg Type='1'><Symbol val='A'/></XSMsg>"s,
                                       "002\0\0\0\0<XSMsg Type='3'><Symbol val='A'/></XSMsg>"s})
        CHECK(!ReadPushedAlert(message));
}

TEST_CASE("a push message is taken for what its class and root say together")
{
    const std::string head = "\0\0\0\0"s;
    // The number is the index in PushMsgData: 0 for monostate, 2 for AlertsRefresh, 3 for
    // CloudUserData.
    const std::tuple<const char*, std::string, std::size_t> cases[] = {
        {"cloud", "001" + head + "<UserMsg><FileType val='1'/></UserMsg>", 3},
        {"refresh", "003" + head + "<XSMarketMsg Type='1'/>", 2},
        {"store", "002" + head + "<XSMsg Type='3'/>", 2},
        {"another market message", "003" + head + "<XSMarketMsg Type='2'/>", 0},
        {"another class", "003" + head + "<UserMsg/>", 0},
        {"no XML", "001" + head + "<UserMsg", 0},
        {"cut off", "001", 0},
    };
    for (const auto& [name, message, kind] : cases) {
        INFO(name);
        CHECK(CreatePushMsgData(message).index() == kind);
    }
}
