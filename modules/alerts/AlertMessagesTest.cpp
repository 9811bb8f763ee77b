#include "modules/alerts/AlertMessages.h"

#include "tests/support/Testing.h"

using namespace std::string_literals;

namespace {
const std::string recordHead = "02" + std::string(36, 'a');
}

TEST_CASE("an alert reads the same from a record and from a push message")
{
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
    for (const std::string& record :
         {"02"s, recordHead + "{", recordHead + "[]", recordHead + "{}", recordHead + R"({"Symbol":[]})",
          recordHead + std::string(5000, '['), "01" + recordHead.substr(2) + R"({"Symbol":"2330.TW"})"})
        CHECK(!ReadAlertRecord(record));
    for (const std::string& message : {"002\0"s, "002\xFF\xFF\xFF\xFF<XSMsg Type='1'><Symbol val='A'/></XSMsg>"s,
                                       "002\0\0\0\0<XSMsg Type='3'><Symbol val='A'/></XSMsg>"s})
        CHECK(!ReadPushedAlert(message));
}
