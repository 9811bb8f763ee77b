/*
 * Runs the alert manager, its files and the alert store together on a paused market, which the
 * tests move by text commands. A Session stands for a client that has logged in: it passes the
 * market's events to the manager, whose triggered alerts are then looked up in the store's
 * history, while sounds and popups are noted in `prompts`. A second Session on the same market
 * finds the files of the first, which is how a restart is played. The tests of damaged files call
 * the file functions directly, and the last one talks to the store through a Sink.
 */
#include "modules/alerts/AlertData.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/alerts/VelAlertMgr.h"
#include "modules/records/testing/PausedMarket.h"
#include "platform/settings/FileProblems.h"
#include "platform/windows/MessageLoop.h"
#include "tests/support/Testing.h"

namespace {

// The alert modules of a client that has logged in.
struct Session : CVelAlertMgr, IAlertPrompt {
    explicit Session(CPausedMarket& market)
        : market(market)
    {
        // Init comes before the store is created, because the store learns the folder of its files
        // from the manager.
        Init(market.GetFolder(), "sounds");
        InitKeloSymbolAlertData(*this);
        Store().SetLogin([](cstr symbol) { return symbol != "FORBIDDEN"; });
        Store().NewDay(CPausedMarket::TODAY);
        Store().SetOnline(true);
        AddAlertHistDlg(*this);
        GetNewStockKey();
        // The events are connected last, when manager and store are ready to take them.
        market.m_onEvent = [this](const NyDNotify& notice) { OnNyDSDataNotify(notice.event, &notice); };
    }
    ~Session() override
    {
        // The handler holds a pointer to this session, while the market lives on and may get
        // another session; so it is replaced first. The store then ends before the base class,
        // because the manager has to outlive it.
        market.m_onEvent = [](const NyDNotify&) {};
        FinitKeloSymbolAlertData();
    }

    // Each sound is noted in brackets and each popup as "^", so "[]^" means the built-in chime,
    // whose path is empty, followed by a popup.
    void PlayAlertSound(const Path& file) override { prompts += "[" + file.string() + "]"; }
    void PopUpHistory() override { prompts += "^"; }

    static IKeloSymbolAlertData& Store() { return *GetIKeloSymbolAlertData(); }

    // Each text is a price, optionally followed by the volume of the trade.
    void Trade(std::initializer_list<const char*> trades)
    {
        for (const char* priceAndVolume : trades)
            market.Do(fmt::format("price 2330.TW {}", priceAndVolume));
    }

    // Returns the prices of the day's alerts, the oldest first, each with a blank after it.
    static CString TriggerPrices()
    {
        CString prices;
        for (const SharedAlert& alert : Store().GetHistory())
            prices += fmt::format("{} ", alert->price);
        return prices;
    }

    CPausedMarket& market;
    CString prompts;
};

struct Sink : IKeloSymbolAlertDataEvent {
    void OnAlert(const SharedAlert& alert) override
    {
        heard += fmt::format("{}:{}:{} ", alert->sequence, alert->symbol, alert->triggerCount);
    }
    void OnNotify(int kind) override { heard += fmt::format("notice{} ", kind); }
    void OnReset() override { heard += "reset "; }
    void OnHistory(int, const std::vector<SharedAlert>& all) override { heard += fmt::format("all{} ", all.size()); }

    // The store calls its sinks from the message loop, so the messages must be pumped before
    // `heard` is complete. Taking the text also empties it, and the next check sees only what is
    // new.
    std::string Take()
    {
        PumpMessages();
        return std::exchange(heard, {});
    }
    std::string heard;
};

}  // namespace

TEST_CASE("an alert triggers when its condition turns true")
{
    using enum AlertTest;
    using enum AlertRepeat;
    // With "always", the rise to 950 triggers at 950, not at 960 where it still holds, and again
    // at 1030 after 930 has ended it. A volume is judged for each trade by itself, so the trades
    // of 400 and 500 both trigger although they follow each other. Measured from 940, the price
    // 960 is a change of 2.1277 percent, which reaches 2.13 only when rounded to two decimals.
    const struct {
        AlertTest test;
        double value;
        AlertRepeat repeat;
        const char* prices;
    } cases[] = {
        {PriceRises, 950, Always, "950 1030 "},   {PriceRises, 950, Once, "950 "},
        {PriceRises, 950, OnceADay, "950 "},      {PriceFalls, 930, Always, "930 846 "},
        {ChangeAbove, 2.13, Always, "960 1030 "}, {ChangeBelow, -5, Always, "846 "},
        {VolumeAbove, 400, Always, "930 1030 "},  {LimitUp, 0, Always, "1030 "},
        {LimitDown, 0, Always, "846 "},
    };
    for (const auto& c : cases) {
        INFO(static_cast<int>(c.test), " ", static_cast<int>(c.repeat));
        CPausedMarket market;
        Session session(market);
        session.Trade({"940 1"});
        session.SetAlerts({{.symbol = "2330.TW", .test = c.test, .value = c.value, .repeat = c.repeat}});
        session.Trade({"949 1", "950 1", "960 1", "930 400", "1030 500", "846 1"});
        CHECK(session.TriggerPrices() == c.prices);
        // An alert that is to trigger once is disabled by doing so; the other two kinds stay
        // enabled.
        CHECK(session.GetAlerts()[0].isEnabled == (c.repeat != Once));
    }
}

TEST_CASE("the volume of an index counts as it is shown")
{
    CPausedMarket market;
    Session session(market);
    CStockKey index;
    REQUIRE(index.Setup("TSE.TW"));
    index.UpdateQuote();
    // The quote's total divided by 1e4 is in the unit of the alert's value. The value lies 20
    // above the present total, which 5 steps do not reach but 1200 more do.
    const double hundredMillions = index.GetQuote().totalVolume / 1e4;
    session.SetAlerts({{.symbol = "TSE.TW", .test = AlertTest::TotalVolumeAbove, .value = hundredMillions + 20}});
    market.Do("step 5");
    CHECK(session.Store().GetHistory().empty());
    market.Do("step 1200");
    CHECK(session.Store().GetHistory().size() == 1);
}

TEST_CASE("the volume of a Hong Kong stock counts in shares, as it is shown")
{
    CPausedMarket market;
    Session session(market);
    session.SetAlerts({{.symbol = "0005.HK", .test = AlertTest::VolumeAbove, .value = 4000}});
    market.Do("price 0005.HK 71 9");  // trades 9 lots of 400 shares at 71 dollars: too few for the alert at 4000 shares
    CHECK(session.Store().GetHistory().empty());
    // 10 lots of 400 are 4000 shares: reaching the value exactly is enough.
    market.Do("price 0005.HK 71 10");
    CHECK(session.Store().GetHistory().size() == 1);
}

TEST_CASE("a price that is only touched between two events triggers")
{
    CPausedMarket market;
    Session session(market);
    session.Trade({"940"});
    session.SetAlerts({{.symbol = "2330.TW", .value = 950}});
    // While the handler does nothing, the trade at 955 happens without the manager being told. It
    // hears of the market again only at 941, yet must trigger, and with the price 955.
    const auto deliver = std::exchange(market.m_onEvent, [](const NyDNotify&) {});
    session.Trade({"955"});
    market.m_onEvent = deliver;
    session.Trade({"941"});
    CHECK(session.TriggerPrices() == "955 ");
}

TEST_CASE("alerts and history outlast a restart, which triggers nothing again; the next day does")
{
    CPausedMarket market;
    std::vector<AlertDefinition> saved;
    {
        Session session(market);
        session.Trade({"940"});
        // The alert at 500 is already fulfilled when it is set, and goes off at the next trade,
        // 940. The angle brackets in the name check that special characters survive the files.
        session.SetAlerts(
            {{.name = "<突破>", .symbol = "2330.TW", .value = 950.5, .repeat = AlertRepeat::Always},
             {.symbol = "2330.TW", .value = 500, .repeat = AlertRepeat::OnceADay, .sound = "a.wav", .popsUp = false},
             {.symbol = "GONE.TW", .value = 1}});
        CHECK(session.GetAlertPrices("2330.tw") == std::vector{500, 950.5});
        session.Trade({"940", "960"});
        // The alert at 500 has a sound of its own and no popup; the one at 950.5 has the chime and
        // a popup.
        CHECK(session.prompts == "[sounds/a.wav][]^");
        saved = session.GetAlerts();
    }
    Session session(market);
    CHECK(session.GetAlerts() == saved);
    session.SetAlertHistSys(true);
    // 961 triggers nothing, as the condition held before the restart. 940 ends it, so 970 triggers
    // again, while the alert at 500 has had its turn for the day. The first two prices in the
    // history come from the file.
    session.Trade({"961", "940", "970"});
    CHECK(session.TriggerPrices() == "940 960 970 ");
    // Only the alert at 970 prompts, not those restored from the file; after SetAlertHistSys(true)
    // it sounds but does not pop up.
    CHECK(session.prompts == "[]");
    const SharedAlert restored = session.Store().GetHistory()[1];
    CHECK(restored->source == AlertSource::General);
    CHECK(restored->sensorName == "<突破>");
    CHECK(restored->direction == AlertDirection::Long);
    CHECK(restored->timeClock / 100 == 1000);

    // On the next day the alert at 500 may go off once more, and takes over the new date.
    market.Do("time 20240613-090500");
    CHECK(session.GetAlerts()[1].triggerDate == 20240613);
}

TEST_CASE("each user has his own alerts")
{
    CPausedMarket market;
    Session session(market);
    session.Trade({"940"});
    session.SetUser("first", market.GetFolder() / "first", "sounds");
    session.SetAlerts({{.symbol = "2330.TW", .value = 950}});
    session.SetUser("second", market.GetFolder() / "second", "sounds");
    CHECK(session.GetAlerts().empty());
    session.SetAlerts({{.symbol = "2330.TW", .value = 960}});
    // 955 and 965 would both fulfil the first user's alert at 950, which must not be tested while
    // the second is logged in. The final 940 lets the price rise through 950 again later.
    session.Trade({"955", "965", "940"});
    CHECK(session.TriggerPrices() == "965 ");
    session.SetUser("first", market.GetFolder() / "first", "sounds");
    REQUIRE(session.GetAlerts().size() == 1);
    CHECK(session.GetAlerts()[0].isEnabled);
    session.Trade({"951"});
    // Changing the user does not empty the store, so the second user's alert is still there until
    // the store reads the day's file again.
    CHECK(session.TriggerPrices() == "965 951 ");
    session.Store().SetOnline(true);  // reads the day's alerts of this user from his file, as a login does
    CHECK(session.TriggerPrices() == "951 ");
}

TEST_CASE("tests that were held miss no trade, and leave out what has gone off elsewhere meanwhile")
{
    CPausedMarket market;
    Session session(market);
    session.Trade({"940"});
    session.SetAlerts({{.symbol = "2330.TW", .value = 950}, {.symbol = "2330.TW", .value = 960}});
    session.HoldTests(true);
    // The price is back at 940 when the tests resume, so the alert at 960 can go off only if the
    // trade at 965 was remembered.
    session.Trade({"955", "965", "940"});
    CHECK(session.TriggerPrices().empty());
    std::vector<AlertDefinition> newer = session.GetAlerts();
    // Disabling the alert at 950 stands for its having gone off elsewhere; the held trade at 955
    // must then no longer trigger it.
    newer[0].isEnabled = false;
    session.SetAlerts(newer);
    session.HoldTests(false);
    CHECK(session.TriggerPrices() == "965 ");
}

TEST_CASE("a damaged list is kept aside, and its sound alerts stay")
{
    const CFreshDataFolder data;
    // A readable alert with an unusable sound: it counts as sound itself, but must come back with
    // the sound emptied.
    const std::string sound = "<Alert Symbol='A' Field='48' Op='le' Value='5' Sound='../x.wav'/>";
    const std::pair<std::string, std::size_t> cases[] = {
        {"<AlertList><Alert", 0},
        {"<Other/>", 0},
        {"<AlertList>" + sound + "<Alert Symbol='A' Field='48' Op='ge' Value='nan'/></AlertList>", 1},
        {"<AlertList><Alert Symbol='A' Field='7' Op='ge' Value='1'/>" + sound + "</AlertList>", 1},
    };
    for (const auto& [text, soundCount] : cases) {
        INFO(text);
        REQUIRE(WriteFileAtomically(DataFolder() / "AlertList.xml", text));
        const auto alerts = LoadAlertList(DataFolder());
        CHECK(alerts.size() == soundCount);
        CHECK(std::ranges::all_of(alerts, &CString::empty, &AlertDefinition::sound));
        // The first load has saved what was readable, so the second returns the same and adds no
        // further problem to the one counted below.
        CHECK(LoadAlertList(DataFolder()) == alerts);
        const auto problems = TakeFileProblems();
        REQUIRE(problems.size() == 1);
        // The file that is kept aside has to hold the damaged text unchanged.
        CHECK(*ReadFile(problems[0].file) == text);
    }
}

TEST_CASE("a line of the history that was cut off costs no other, and no day fills the disk")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(DataFolder() / "AlertHist20240611.jsonl", "{\"Symbol\":\"A\"}\n{\"Sym"));
    // "B" must begin a new line after the cut-off `{"Sym`, or it would be lost with it. "A" and
    // "B" then make two alerts.
    AppendToAlertHistory(DataFolder(), 20240611, {.symbol = "B"});
    AppendToAlertHistory(DataFolder(), 20240612, {.symbol = "C"});
    CHECK(LoadAlertHistory(DataFolder(), 20240611, {}).size() == 2);
    CHECK(ListAlertHistoryDays(DataFolder()) == std::vector{20240612, 20240611});

    // 20,000,000 bytes are more than the limit of 16 << 20 = 16,777,216, so "D" is not added, and
    // "E" lies beyond the part that is read.
    const std::string endless(20'000'000, ' ');
    REQUIRE(WriteFileAtomically(DataFolder() / "AlertHist20240613.jsonl", endless));
    AppendToAlertHistory(DataFolder(), 20240613, {.symbol = "D"});
    CHECK(*ReadFile(DataFolder() / "AlertHist20240613.jsonl") == endless);
    REQUIRE(WriteFileAtomically(DataFolder() / "AlertHist20240613.jsonl", endless + "\n{\"Symbol\":\"E\"}\n"));
    CHECK(LoadAlertHistory(DataFolder(), 20240613, {}).empty());
}

TEST_CASE("the store numbers alerts and tells its sinks, through logout, login and a new day")
{
    CPausedMarket market;
    const Session session(market);
    IKeloSymbolAlertData& store = session.Store();
    Sink sink, leaver;
    for (Sink* each : {&sink, &sink, &leaver})
        store.RegisterSink(*each);

    store.AddRecord({.symbol = "A", .direction = AlertDirection::Long});
    // The cancelled request must bring no call. The next one is answered with the single alert
    // there is so far, although "B" follows before the messages are pumped.
    store.CancelHistory(store.RequestHistory(sink));
    store.RequestHistory(sink);
    // A refused alert uses up no number, so "B" becomes the second.
    store.AddRecord({.symbol = "FORBIDDEN"});
    store.AddRecord({.symbol = "B"});
    store.AddRecord({.symbol = "A", .direction = AlertDirection::Short});
    store.PostNotify(sink, 2);
    store.PostNotify(sink, 2);
    // Leaving before the messages are pumped also drops the calls that were already due.
    store.UnregisterSink(leaver);
    CHECK(sink.Take() == "1:A:1 all1 2:B:1 3:A:2 notice2 ");
    CHECK(leaver.Take().empty());
    CHECK(store.GetTriggerCount("a", AlertDirection::Any) == 2);
    CHECK(store.GetTriggerCount("A", AlertDirection::Long) == 1);

    LogoutKeloSymbolAlertData();
    // After the logout the store is offline and refuses this alert, so the sink hears of the reset
    // alone.
    store.AddRecord({.symbol = "A"});
    CHECK(sink.Take() == "reset ");
    // Going online reads the day's file again, and the alerts come back with the same numbers and
    // counts as before.
    store.SetOnline(true);
    CHECK(sink.Take() == "reset 1:A:1 2:B:1 3:A:2 ");
    store.NewDay(20240613);
    CHECK(sink.Take() == "reset ");
}
