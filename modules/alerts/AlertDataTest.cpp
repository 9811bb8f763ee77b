/*
 * Checks that alerts are numbered, counted per symbol without regard to case, and that a repeated
 * InitKeloSymbolAlertData and a logout leave the sinks registered.
 */
#include "modules/alerts/AlertData.h"

#include "tests/support/Testing.h"

namespace {

struct Sink : IKeloSymbolAlertDataEvent {
    void OnAlert(const SharedAlert& alert) override
    {
        heard += fmt::format("{}:{}:{} ", alert->sequence, alert->symbol, alert->triggerCount);
        if (evicts)
            GetIKeloSymbolAlertData()->UnregisterSink(*evicts);
    }
    void OnReset() override { heard += "reset "; }

    std::string heard;
    Sink* evicts = nullptr;
};

}  // namespace

TEST_CASE("alerts are numbered and counted, survive a repeated login and go at the logout")
{
    InitKeloSymbolAlertData();
    IKeloSymbolAlertData& data = *GetIKeloSymbolAlertData();
    Sink sink, evicted;
    sink.evicts = &evicted;
    // `sink` registers twice yet hears each alert once. It unregisters `evicted` during its first
    // OnAlert, so `evicted` hears nothing at all.
    for (Sink* each : {&sink, &sink, &evicted})
        data.RegisterSink(*each);

    data.AddRecord({.symbol = "A", .direction = AlertDirection::Long});
    data.AddRecord({.symbol = "B"});
    InitKeloSymbolAlertData();
    data.AddRecord({.symbol = "A", .direction = AlertDirection::Short});
    CHECK(data.GetTriggerCount("a", AlertDirection::Any) == 2);
    CHECK(data.GetTriggerCount("A", AlertDirection::Long) == 1);

    LogoutKeloSymbolAlertData();
    data.AddRecord({.symbol = "A"});
    data.Reload();
    // The logout gives the first reset and lets numbers and counts begin at 1 again; Reload gives
    // the second and repeats the alert under the same number.
    CHECK(sink.heard == "1:A:1 2:B:1 3:A:2 reset 1:A:1 reset 1:A:1 ");
    CHECK(evicted.heard.empty());

    FinitKeloSymbolAlertData();
    CHECK(GetIKeloSymbolAlertData() == nullptr);
}
