/*
 * Drives the quote module through its public functions against simulated servers in the same
 * process. CClient starts these servers with a stopped clock, gives the module a window and
 * connects. A test then changes the market or the line with Do, and compares the events that Hear
 * takes from the message queue, or what the read functions return. Because the clock stands still,
 * market time moves just when a command moves it, and the expected counts are exact.
 */
#include "modules/quotes/Quotes.h"

#include "modules/quotes/BackHistory.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "modules/quotes/Monitors.h"
#include "modules/quotes/News.h"
#include "modules/quotes/Refresh.h"
#include "modules/quotes/testing/Visitor.h"
#include "modules/utility/Frequency.h"
#include "platform/testing/WindowTesting.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "tests/support/Testing.h"

#include <future>

namespace {

using Events = std::vector<int>;

// A client of the module on a paused market, connected.
class CClient : public CWnd {
public:
    // The settings of a test are appended as further lines. Speed 0 stops the clock at 09:05:10, a
    // time that several tests below rely on.
    explicit CClient(const std::string& settings = "")
        : m_services(CEmbeddedServices::Start({.settings = "Speed = 0\nClock = 20250303-090510\n" + settings}))
    {
        // The order matters: NyDSInit needs the handle of the window, and the connection comes
        // last, when its events already have a window to go to.
        REQUIRE((CreateMessageWindow() && NyDInitData() && NyDSInit(GetSafeHwnd()) && ConnectAsVisitor(*m_services)));
        // Takes the Connected event out of the queue, so that the first Hear of a test returns
        // nothing but what the test has caused.
        REQUIRE(Hear().at(0).As<StatusDetail>().status == LineStatus::Connected);
    }

    // The module is shut down here, while the servers still run: members are destroyed after this
    // body.
    ~CClient() override
    {
        NyDSFini();
        NyDFiniData();
    }

    // A command that the simulator refuses ends the test at once. Otherwise a misspelt command
    // could pass as "no event came".
    void Do(const std::string& command) { REQUIRE_MESSAGE(m_services->Do(command).starts_with("ok"), command); }

    bool Connect() { return ConnectAsVisitor(*m_services); }
    // Unlike the session of ConnectAsVisitor, this one is left open, so its key can still be used
    // for a refresh.
    CString OpenSession()
    {
        return m_services->Login().Service().OpenSession("guest", [](SessionEnd, cstr) {});
    }

    // Events are window messages and reach m_heard when the queue is pumped. The list is emptied
    // with each call, so two calls do not return the same event twice.
    std::vector<NyDNotify> Hear()
    {
        PumpMessages();
        return std::exchange(m_heard, {});
    }

    // Goes through Hear, so events of other symbols and of the line are taken out as well and
    // cannot be checked afterwards.
    Events HearAbout(cstr symbol)
    {
        Events events;
        for (const NyDNotify& notice : Hear()) {
            if (notice.symbol == symbol)
                events.push_back(notice.event);
        }
        return events;
    }

    // Public, so that a condition for PumpUntil can look for an event without taking it out.
    std::vector<NyDNotify> m_heard;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != WM_QUOTE_EVENT)
            return CWnd::WindowProc(message, wParam, lParam);
        // The message carries the event number in wParam and the notice behind lParam. A notice
        // whose number differs is left out, and the test then misses its event.
        if (const NyDNotify notice = NyDGetNotify(lParam); notice.event == wParam)
            m_heard.push_back(notice);
        return 0;
    }

private:
    // Declared before m_services, so it is made before the servers start and removed after they
    // are gone.
    CFreshDataFolder m_folder;
    std::shared_ptr<CEmbeddedServices> m_services;
};

}  // namespace

TEST_CASE("a symbol has one event however many hold it, and none once the last has let go")
{
    CClient client;
    // The unknown NONE.TW does not make the subscription fail. The second one, in small letters,
    // holds the same symbol.
    const Subscription first = NyDAddQuote("2330.TW, NONE.TW");
    const Subscription second = NyDAddQuote("2330.tw");
    client.Do("price 2330.TW 950");
    const std::vector<NyDNotify> heard = client.Hear();
    REQUIRE(heard.size() == 1);
    CHECK(heard[0].event == NyDEvent::SymbolTick);
    CHECK(heard[0].As<SeriesDetail>().Touches(TickSeries::Minutes));
    // Prices are integers without their decimal point: 950 with two decimals is 95000.
    CHECK(NyDGetQuote(heard[0].handle).quote.last == 95000);

    CHECK(NyDRemoveQuote(first));
    // A subscription can be removed once; its number is invalid from then on. The second
    // subscription still holds the symbol, so the next price brings one event.
    CHECK_FALSE(NyDRemoveQuote(first));
    client.Do("price 2330.TW 951");
    CHECK(client.HearAbout("2330.TW").size() == 1);
    // The new list replaces the old one. With that, the last hold on 2330.TW is gone, and its next
    // price is silent.
    CHECK(NyDUpdateQuote(second, "2317.TW"));
    client.Do("price 2330.TW 952");
    CHECK(client.Hear().empty());
}

TEST_CASE("changes join the event that is still waiting")
{
    CClient client;
    NyDAddQuote("2330.TW");
    // Nothing is pumped between the commands, so the first event is still waiting when the others
    // arrive. The one event must name both series: if a later change replaced the waiting detail
    // instead of joining it, one of them would be missing.
    for (const char* command : {"price 2330.TW 950", "price 2330.TW 951", "event 5 2330.TW 58"})
        client.Do(command);
    const std::vector<NyDNotify> heard = client.Hear();
    REQUIRE(heard.size() == 1);
    CHECK(heard[0].As<SeriesDetail>().series[TickSeries::Trades]);
    CHECK(heard[0].As<SeriesDetail>().series[TickSeries::OddTrades]);
}

TEST_CASE("a new day is announced before any of its data")
{
    CClient client;
    NyDAddQuote("2330.TW");
    client.Do("price 2330.TW 950");
    client.Do("time 20250304-090100");
    const Events events = client.HearAbout("2330.TW");
    REQUIRE(events.size() >= 3);
    // The order is the point: a window that reads again on a later event must already know that
    // the day has changed.
    CHECK(Events(events.begin(), events.begin() + 3)
          == Events{NyDEvent::HistDataChange, NyDEvent::DBDataChange, NyDEvent::Sunrise});
    CHECK(std::ranges::count(events, NyDEvent::SymbolTickListChange) == 1);
    // The history now reaches to 3 March, the day that has just ended.
    CHECK(NyDGetHistAckDate(NyDGetSymbol("2330.TW")) == 20250303);
}

TEST_CASE("a cut line is silent, and what was missed is announced when it is back")
{
    CClient client;
    NyDAddQuote("2330.TW");
    const SymbolHandle symbol = NyDGetSymbol("2330.TW");
    client.Do("delay data 60000");
    // The bars are requested here and are still on their way when the line is cut. Their answer
    // must not turn up as an event while the line is off.
    CHECK(NyDGetHistData(symbol, FREQ_DAY).empty());
    client.Do("line off");
    client.Do("delay data 0");
    client.Do("step 5");
    const std::vector<NyDNotify> heard = client.Hear();
    REQUIRE(heard.size() == 1);
    CHECK(heard[0].As<StatusDetail>().status == LineStatus::Lost);

    // What a window has to read again after a gap, in this order. Both ways back, a restored line
    // and a new connection, must give the same list.
    const Events all{NyDEvent::DBDataChange, NyDEvent::HistDataChange, NyDEvent::SymbolTickListChange,
                     NyDEvent::SymbolChange};
    client.Do("line on");
    CHECK(client.HearAbout("2330.TW") == all);

    // Disconnecting twice is allowed. Unlike a cut line, it sends no Lost event, as the check
    // after the step shows.
    NyDRTDisconnect();
    NyDRTDisconnect();
    client.Do("step 60");
    CHECK(client.Hear().empty());
    REQUIRE(client.Connect());
    client.Do("pause");
    CHECK(client.HearAbout("2330.TW") == all);
}

TEST_CASE("a running market reaches the window and the timer by itself, also over a slow line")
{
    CClient client;
    // Atomic, so that the timer callback may write it from another thread while the condition of
    // PumpUntil reads it.
    std::atomic<int> time = 0;
    NyDAddTimerEvent([&](int, int now) {
        time = now;
        PostCall([] {});
    });
    NyDAddQuote("FITXN*1.TF");
    client.Do("delay data 100");
    client.Do("speed 20");
    // The clock is read as HHMMSS, so 90510 is the starting time and a larger number proves that
    // the timer has run.
    CHECK(PumpUntil([&] { return !client.m_heard.empty() && time > 90510; }));
    // The callback refers to `time`, which is destroyed before `client`, so it must be removed
    // before the test ends.
    NyDRemoveTimerEvent();
}

TEST_CASE("over a slow line bars, data series and tables come late, each with its event")
{
    CClient client;
    NyDAddQuote("2330.TW");
    const SymbolHandle symbol = NyDGetSymbol("2330.TW");
    // Adds up three truth values, so 3 means that tables, bars and data series are all there.
    // Asking also starts the request for what is missing, which is why the events follow later.
    const auto countAtHand = [&] {
        return !NyDGetDBData(symbol, DBBlock::ExRights).empty() + !NyDGetHistData(symbol, FREQ_DAY).empty()
               + !NyDGetTAData(symbol, DataType::Margin, FREQ_DAY, "").empty();
    };
    client.Do("delay data 60000");
    CHECK(countAtHand() == 0);
    client.Do("delay data 0");
    CHECK(client.HearAbout("2330.TW")
          == Events{NyDEvent::DBDataChange, NyDEvent::TADataChange, NyDEvent::HistDataChange});

    client.Do("delay data 20");
    // The data have arrived before, so the new delay does not matter: they are read from the
    // buffer. Once NyDClearBuffer has emptied it, the bars must be fetched again.
    CHECK(countAtHand() == 3);
    NyDClearBuffer(symbol);
    CHECK(NyDGetHistData(symbol, FREQ_DAY).empty());
    CHECK(PumpUntil([&] { return !client.m_heard.empty(); }));
    CHECK_FALSE(NyDGetHistData(symbol, FREQ_DAY).empty());
}

TEST_CASE("the key of a session that has ended opens nothing")
{
    CClient client;
    NyDAddQuote("2330.TW");
    // ConnectAsVisitor has already closed the session, and the open connection outlived it. After
    // the disconnect, the module still has the key, but the servers no longer accept it.
    NyDRTDisconnect();
    CHECK_FALSE(NyDDBConnect({}));
    CHECK_FALSE(NyDRTConnect({}));
    CHECK_FALSE(NyDAddExchange(Exchange::Taiwan));
    client.Do("price 2330.TW 950");
    CHECK(client.Hear().empty());

    // Opening a refresh just stores the key, so this succeeds. The key is put to the test with the
    // first fetch.
    REQUIRE(NyDRefreshBegin({}, "guessed"));
    CHECK(NyDRefreshSymbol({Exchange::Taiwan}).empty());
    NyDRefreshEnd();
}

TEST_CASE("monitors see every trade once, and the window none of them")
{
    CClient client;
    const SymbolHandle symbol = NyDGetSymbol("FITXN03.TF");
    std::vector<Trade> matches, ticks;
    NyDAddAlertTSEvent([&](const MatchRecord& record) { matches.push_back(record.trade); });
    NyDAddAlertEvent([&](const MatchRecord& record) { ticks.push_back(record.trade); });
    const int before = NyDGetQuote(symbol).trades.size();
    // The symbol is added twice and removed once, so one hold is left and its trades must still be
    // reported.
    NyDAddAlertTS("FITXN03.TF,FITXN03.TF");
    NyDRemoveAlertTS("FITXN03.TF");
    REQUIRE(NyDSymbolAddTick(symbol));
    client.Do("step 10");
    client.Do("step 10");
    const SharedSeries<Trade> trades = NyDGetQuote(symbol).trades;
    client.Do("time 20250303-091000");  // jumps to 9:10; trades until then are too old for touch orders
    NyDRemoveAlertTSEvent();
    NyDRemoveAlertEvent();

    CHECK(matches.size() > 10);
    // Trades from before the monitors were added are skipped: with 40 trades in `before`, the
    // comparison starts at index 40.
    CHECK(std::ranges::equal(matches, std::span(trades).subspan(before)));
    CHECK(ticks == matches);
    // Monitors do not subscribe the window, and no NyDAddQuote was called.
    CHECK(client.HearAbout("FITXN03.TF").empty());
}

TEST_CASE("what is announced or sent again reaches the monitors once, and what was there before them never")
{
    // Each row mixes steps of the market with something that makes trades arrive again or late:
    // repeated announcements, a cut line, or a stretch without trades. The first command runs
    // before the monitor is added.
    for (const std::vector<const char*>& commands :
         {std::vector{"step 10", "event 6 FITXN03.TF 1 1 2", "event 6 FITXN03.TF 50 1 0", "step 10"},
          {"delay data 60000", "step 10", "line off", "line on", "step 10", "delay data 0"},
          {"step 10", "step 10", "habit no-trades", "step 10", "habit no-trades off", "step 10"},
          {"habit no-trades", "step 10", "habit no-trades off", "step 10"}}) {
        INFO(Join({commands.begin(), commands.end()}, "; "));
        CClient client;
        std::vector<int> totals;
        NyDAddAlertEvent([&](const MatchRecord& record) { totals.push_back(record.trade.totalVolume); });
        const SymbolHandle symbol = NyDGetSymbol("FITXN03.TF");
        client.Do(commands[0]);
        // Marks the volume at the moment the monitor starts. A trade that was there before would
        // report a total no larger than this and break the rising order.
        totals.push_back(NyDGetQuote(symbol).quote.totalVolume);
        REQUIRE(NyDSymbolAddTick(symbol));
        for (const char* command : commands | std::views::drop(1))
            client.Do(command);
        NyDFini();
        CHECK(totals.size() > 10);
        // The total volume grows with each trade, so a total that does not exceed the one before
        // it shows a trade that was repeated or out of order: 10, 12, 12 is found at the second
        // 12.
        CHECK(std::ranges::adjacent_find(totals, std::greater_equal()) == totals.end());
    }
}

TEST_CASE("a trade without a price leaves the last price as it was")
{
    CClient client;
    const SymbolHandle symbol = NyDGetSymbol("2330.TW");
    const SharedSeries<Trade> trades = NyDGetQuote(symbol).trades;
    REQUIRE(trades.size() > 1);
    // With the count of trades as its number, the command takes the price from the last one, as
    // the next check confirms. Of five trades, index 4 is then 0, and the last price must come
    // from index 3.
    client.Do(fmt::format("habit zero-prices {}", trades.size()));
    REQUIRE(NyDGetQuote(symbol).trades.back().price == 0);
    CHECK(NyDGetQuote(symbol).quote.last == trades[trades.size() - 2].price);
}

TEST_CASE("what the old line has said does not end the new one's session")
{
    // Without a delay the events of the old line have come in and wait in the queue; with the long
    // one they are still under way. Neither may reach the window after the new connection.
    for (const char* delay : {"delay data 0", "delay data 60000"}) {
        INFO(std::string(delay));
        CClient client;
        for (const char* command : {delay, "event 40", "event 0 104", "event 30 20250303 100000"})
            client.Do(command);
        NyDRTDisconnect();
        REQUIRE(client.Connect());
        client.Do("delay data 0");
        const std::vector<NyDNotify> heard = client.Hear();
        REQUIRE(heard.size() == 1);
        CHECK(heard[0].As<StatusDetail>().status == LineStatus::Connected);
    }
}

TEST_CASE("while the line is down, what was last received stays")
{
    CClient client;
    const SymbolHandle index = NyDGetSymbol("TSE.TW");
    const auto received = [&] {
        return std::tuple(NyDGetQuote(index).quote.time, NyDGetMinutes(index).size(),
                          NyDGetFieldSeries(index, TickSeries::Orders).size());
    };
    const auto before = received();
    CHECK(NyDDescribeLoss().empty());
    client.Do("line off");
    client.Do("step 70");
    CHECK(received() == before);
    // The loss is described by the time at which the line was cut, here the starting time of the
    // clock.
    CHECK(NyDDescribeLoss().Contains("09:05:10"));
    client.Do("line on");
    CHECK(NyDDescribeLoss().empty());
    // Quote times are in seconds. The 70 seconds that passed without a line are made up as soon as
    // it is back.
    CHECK(std::get<0>(received()) == std::get<0>(before) + 70);
}

TEST_CASE("history that is fetched ahead is at hand, and the fetching can be stopped")
{
    CClient client;
    const BackHistTask funds{Exchange::Taiwan, SymbolType::Stock, 0, FREQ_DAY, std::to_string(SubType::Fund)};
    // Without a delay there is nothing to fetch ahead, so the list is empty. With the delay of 1
    // the same task lists three symbols.
    CHECK(NyDNewBackHistObj(funds).items.empty());

    client.Do("delay data 1");
    BackHistObj download = NyDNewBackHistObj(funds);
    REQUIRE(download.items.size() == 3);
    CHECK(NyDBackHistExec(download, 0));
    // The items have the indexes 0 to 2, so 3 is refused.
    CHECK_FALSE(NyDBackHistExec(download, 3));

    client.Do("delay data 60000");
    CHECK_FALSE(NyDGetHistData(download.items[0], FREQ_DAY).empty());
    // The fetch waits for its answer in another thread. Whether the stop comes before or during
    // the wait, the result is false, and get() makes sure that `download` is no longer in use.
    auto fetched = std::async(std::launch::async, [&] { return NyDBackHistExec(download, 1); });
    download.stop.request_stop();
    CHECK_FALSE(fetched.get());
    CHECK(NyDNewBackHistObj(funds).items == std::vector{download.items[1], download.items[2]});
}

TEST_CASE("a refresh that is aborted fetches no more; the next one does")
{
    CClient client;
    const CString key = client.OpenSession();
    // The second round shows that an abort ends with its refresh: NyDRefreshBegin starts with a
    // new stop source.
    for (int round = 0; round < 2; ++round) {
        REQUIRE(NyDRefreshBegin({}, key));
        CHECK(NyDRefreshGroup());
        NyDRefreshAbort();
        CHECK(NyDRefreshSetting(RefreshItem::Configuration) == 0);
        NyDRefreshEnd();
    }
}

TEST_CASE("signals continue the block that came with the list")
{
    // This signal is given at the start, before the list is added, so it must come in the first
    // block.
    CClient client("Do = signal 2317.TW");
    std::vector<SignalBlock> blocks;
    NyDAddCallBackDataEvent([&](const SignalBlock& block) { blocks.push_back(block); });
    NyDAddCallBackData("AL000001.TW");
    client.Do("signal 2330.TW");
    NyDRemoveCallBackData("AL000001.TW");
    client.Do("signal 2330.TW");
    NyDRemoveCallBackDataEvent();

    REQUIRE(blocks.size() == 2);
    CHECK(blocks[0].entries.back().symbol == "2317.TW");
    // Serials run on without a gap: a first block of 3 entries that starts at 7 is followed by one
    // that starts at 10.
    CHECK(blocks[1].firstSerial == blocks[0].firstSerial + std::ssize(blocks[0].entries));
}

TEST_CASE("a headline can be read when it is announced, for providers that are switched on")
{
    CClient client;
    client.Do("news 沒人聽");
    CHECK(client.Hear().empty());
    for (const NewsProviderInfo& provider : NyDGetNewsProviderInfos())
        REQUIRE(NyDAddNews(provider.id));
    client.Do("news 測試 快訊");
    const NewsDetail news = client.Hear().at(0).As<NewsDetail>();
    // Asks for up to five headlines from this number on and gets one, as no later news exists.
    const std::vector<NewsHeadline> headlines = NyDGetNewsHeadline(news.provider, news.date, news.firstSequence, 5);
    REQUIRE(headlines.size() == 1);
    CHECK(headlines[0].title == "測試 快訊");
    CHECK(NyDGetNewsDetail(news.provider, news.date, news.firstSequence).starts_with("測試 快訊"));
    CHECK(NyDGetNewsDetail(news.provider, news.date, news.firstSequence + 1).empty());
    CHECK(NyDGetStockNewsHeadline("tse.tw", news.date, 1).at(0).time == 90000);
}

TEST_CASE("forced events and messages arrive as the servers would send them")
{
    CClient client;
    std::vector<std::pair<MessageKind, CString>> messages;
    NyDAddMsgEvent([&](MessageKind kind, cstr data) { messages.emplace_back(kind, data); });
    for (const char* command :
         {"event 47 2 350 1", "message <RTMsg2 Type=\"3\"/>", "message <XSMarketMsg/>", "alert 2330.TW"})
        client.Do(command);
    NyDRemoveMsgEvent();

    const WarningDetail warning = client.Hear().at(0).As<WarningDetail>();
    CHECK(std::tuple(warning.type, warning.parameter, warning.isOn)
          == std::tuple(WarningDetail::NetworkDelay, 350, true));
    REQUIRE(messages.size() == 3);
    CHECK(messages[0].first == MessageKind::System);
    // The length is given because the text contains zero bytes, at which a plain literal would
    // end: 3 digits, 4 zero bytes and 14 characters make 21.
    CHECK(messages[1].second == CString(std::string("003\0\0\0\0<XSMarketMsg/>", 21)));
    CHECK(messages[2].first == MessageKind::AlertRecord);
    CHECK(messages[2].second.Mid(2 + 36).starts_with('{'));
}

TEST_CASE("the directory answers by ID, code and name, and nothing after the end")
{
    {
        CClient client;
        CHECK(NyDGetTradeID("FITXN*1.TF") == "TXFC5");
        CHECK(NyDGetKeloID(Exchange::TaiwanFutures, "TXFC5") == "FITXN03.TF");
        CHECK(NyDGetKeloID(Exchange::Taiwan, "TXFC5").empty());
        CHECK(NyDGetTradeSymbolInfo2("TSE.TW") == nullptr);
        CHECK(NyDFindSymbol("南亞").at(0).id == "1303.TW");
        CHECK(NyDGetSymbolRelationID(NyDGetSymbol("TXO.TF"), Relation::Contracts).size() == 3 * 41 * 2);
        // An unknown ID keeps its place in the result as an empty entry, so index 1 is still the
        // second ID.
        CHECK(NyDGetBaseAttrs("NONE.TW,2330.TW").at(1)->name == "台積電");

        const SymbolGroup category = NyDGetGroups(GroupClass::Sectors).at(0);
        const SymbolGroup& group = category.groups.at(0);
        CHECK(NyDGetGroupSymbol(GroupClass::Sectors, group.id).at(0).id == group.symbols.at(0));
        CHECK(NyDGetGroupSymbol(GroupClass::Sectors, "none").empty());

        const SymbolHandle symbol = NyDGetSymbol("2330.TW");
        CHECK(NyDGetHistData(symbol, FREQ_ADJUSTED_WEEK).front().close
              < NyDGetHistData(symbol, FREQ_WEEK).front().close);
        CHECK(NyDGetHistData(symbol, FREQ_NONE).empty());
        CHECK(NyDGetQuote(-1).attr == nullptr);
    }
    // The client is gone with its scope. Calls after the shutdown must still return, with the
    // values that mean "nothing".
    CHECK(NyDGetSymbol("2330.TW") == 0);
    CHECK(NyDAddQuote("2330.TW") == 0);
    CHECK(NyDGetServerTime() == -1);
}
