/*
 * Tests the pane mostly as a user meets it, through clicks, keys, typed codes, messages and market
 * events, while the region layout and the saved settings are tested without a pane. Simple probe
 * views take the place of the quote, trades and best-price views; they record what reaches them
 * and draw the last price, so that a test can look for the text. The cases with a pane make the
 * test market first, so the pane is destroyed before the market it uses.
 */
#include "panes/tick/TickPaneWnd.h"

#include "app/symbols/SymbolText.h"
#include "market/testing/TestMarket.h"
#include "modules/xml/XmlDoc.h"
#include "panes/tick/TabContainerWnd.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickRegions.h"
#include "panes/tick/testing/TestTickPane.h"
#include "platform/drawing/DC.h"
#include "tests/support/Testing.h"

namespace {

// Shows the last price, and records the events that it gets.
class CProbeView : public CTickChildWnd {
public:
    // Adds a bool, so only events that changed the symbol are counted.
    void OnNyDDataNotify(int, const NyDNotify&, bool changed) override { m_changes += changed; }
    void SyncCursorTick(int trade) override { m_cursor = trade; }
    // Needs a symbol, because the pointer is used without a test. A pane without one must not let
    // its probes draw.
    void Draw(CDC& dc) override { dc.TextOut(0, 0, "probe " + GetStockKey()->GetFieldText(Field::Last)); }

    int m_changes = 0;
    // -1 means that no cursor has arrived yet.
    int m_cursor = -1;
};

const TickView<CProbeView> quoteView{TickKind::Quote};
const TickView<CProbeView> tradesView{TickKind::Trades};
// Refuses indexes, which gives the tests a kind that some symbols lack.
const TickView<CProbeView> bookView{TickKind::BestBidAsk, [](const CStockAttr& symbol) { return !symbol.IsIndex(); }};

// The cast is right only for the three kinds above; the chart has a view of another class.
CProbeView& Probe(const CTickPaneWnd& pane, int kind)
{
    REQUIRE(pane.GetShownView(kind));
    return static_cast<CProbeView&>(*pane.GetShownView(kind));
}

}  // namespace

TEST_CASE("regions share the pane without touching, and the quote panel gets the height it asks for")
{
    const CRect area(0, 30, 1000, 830);
    const auto wish = [](int height) { return [height](CSize) { return height; }; };
    // The area is 1000 wide and 800 high. The quote panel gets its 300 at the bottom, from 530 to
    // 830, and the chart ends at 529, which leaves one pixel for the divider. In the same way the
    // tabbed region starts at 601, next to a left side that ends at 600. The tabs take 18 pixels,
    // from 812 to 830.
    const TickRegions usual = LayOutTickRegions(area, TickLayout::QuoteInLeft, {TabAlign::Bottom, wish(300), {}});
    CHECK(usual.chart == CRect(0, 30, 600, 529));
    CHECK(usual.quote == CRect(0, 530, 600, 830));
    CHECK(usual.tabbed == CRect(601, 30, 1000, 812));
    CHECK(usual.tabs == CRect(601, 812, 1000, 830));

    // A wish is not always granted in full: of 700 the panel gets 464 in this area, and of 120
    // only 90 in a pane that is 240 high.
    CHECK(LayOutTickRegions(area, TickLayout::QuoteInLeft, {{}, wish(700), {}}).quote.Height() == 464);
    CHECK(LayOutTickRegions({0, 0, 400, 240}, TickLayout::QuoteInLeft, {{}, wish(120), {}}).quote.Height() == 90);
    // With a single region there are no dividers, and tabs at the top push the content down from
    // 30 to 48.
    CHECK(LayOutTickRegions(area, TickLayout::Single, {TabAlign::Top, {}, {}}).tabbed == CRect(0, 48, 1000, 830));
}

TEST_CASE("the tabs offer what the symbol has and the layout does not show anyway")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW");
    // Chart and Quote have fixed regions in this layout, so they are missing from the tabs.
    CHECK(pane.GetOfferedKinds() == std::vector<int>{TickKind::Trades, TickKind::BestBidAsk});
    REQUIRE(ClickText(pane, "最佳買賣"));
    CHECK(pane.GetShownKind() == TickKind::BestBidAsk);
    CHECK_FALSE(pane.GetShownView(TickKind::Trades));

    SUBCASE("the chosen tab comes back after a symbol that lacks it")
    {
        // The change of symbol leaves m_subchart alone. The index has no best prices, so Trades is
        // shown for now, and the next stock brings the chosen tab back.
        SendSymbol(pane, "TSE.TW");
        CHECK(pane.GetShownKind() == TickKind::Trades);
        SendSymbol(pane, "2317.TW");
        CHECK(pane.GetShownKind() == TickKind::BestBidAsk);
    }
    SUBCASE("a kind of the user's own list stays and says that it has nothing")
    {
        // The user's own list is not filtered by symbol, so BestBidAsk keeps its tab for the index
        // and has to explain itself.
        pane.Change([](CTickModeData& settings) { settings.m_rotatePaneID = {TickKind::BestBidAsk, TickKind::News}; });
        SendSymbol(pane, "TSE.TW");
        CHECK(pane.GetOfferedKinds() == std::vector<int>{TickKind::BestBidAsk});
        CHECK(ShowsText(pane, "本商品不支援最佳買賣頁面"));
    }
    SUBCASE("Ctrl+Up gives the whole pane to the tabs, and takes it back")
    {
        PressKey(VK_UP, WithControl);
        // Chart and Quote lose their fixed regions and join Trades and BestBidAsk as tabs, which
        // makes four.
        CHECK(pane.GetOfferedKinds().size() == 4);
        CHECK(Probe(pane, TickKind::BestBidAsk).GetClientRect().Width() == pane.GetClientRect().Width());
        PressKey(VK_UP, WithControl);
        CHECK(pane.GetShownView(TickKind::Chart));
    }
    SUBCASE("End goes on to the view of a symbol that has no trial matches")
    {
        BOOL passOn = TRUE;
        // RunKeyCode leaves passOn alone and hands the key to the base class, because TrialMatches
        // is not offered.
        CHECK_FALSE(pane.RunKeyCode(VK_END, passOn));
        CHECK(passOn);
    }
    SUBCASE("keys and typed codes turn the tabs")
    {
        // BestBidAsk is the last of the two tabs, so a step forward wraps round to Trades.
        PressKey(VK_MULTIPLY);
        CHECK(pane.GetShownKind() == TickKind::Trades);
        CString code = "/70";
        CHECK(pane.RunKeyText(code));
        CHECK(pane.GetShownKind() == TickKind::BestBidAsk);
        for (CString noCode : {"/77", "/78", "*70", "/070", "/", ""})
            CHECK_FALSE(pane.RunKeyText(noCode));
    }
}

TEST_CASE("the pane follows symbols and its list, unless it is locked")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW");
    CHECK(ShowsText(pane, "台積電(2330)"));
    CHECK(SendSymbol(pane, "2317.TW|5,2317.TW,2412.TW"));
    CHECK(ShowsText(pane, "鴻海(2317)"));

    // The list holds 2317 and 2412 and the pane is at the first, so going back wraps round to the
    // last, and going forward returns to 2317.
    pane.SendMessage(WM_COMMAND, PaneCommand::PreviousSymbol);
    CHECK(pane.GetStockKey()->GetID() == "2412.TW");
    pane.SendMessage(WM_COMMAND, PaneCommand::NextSymbol);
    CHECK(pane.GetStockKey()->GetID() == "2317.TW");

    pane.Change([](CTickModeData& settings) { settings.m_lockSymbol = true; });
    CHECK_FALSE(SendSymbol(pane, "2330.TW"));
    // A forced symbol gets past the lock that has just refused an ordinary one. "Blank" leaves the
    // pane without a symbol, and then no probe may draw.
    CHECK(SendSymbol(pane, "Blank", WM_FORCE_SYMBOL));
    CHECK_FALSE(pane.GetStockKey());
    CHECK_FALSE(ShowsText(pane, "probe"));
}

TEST_CASE("a day that the user may not follow is shown to him after its close")
{
    CTestMarket market;
    const CTestTickPane pane("AAPL.US");
    CHECK(ShowsText(Probe(pane, TickKind::Trades), "probe"));
}

TEST_CASE("a refresh fetches the symbol's past again")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW");
    const auto hasPast = [&] { return !pane.GetStockKey()->GetHistData(FREQ_DAY).empty(); };
    // The delay lets the last check find the history empty, before the newly fetched data can
    // arrive.
    market.Do("delay data 20");
    REQUIRE(PumpUntil(hasPast));
    pane.SendMessage(WM_REFRESH_PANE);
    CHECK_FALSE(hasPast());
}

TEST_CASE("tabs and symbols rotate by themselves")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW");
    SendSymbol(pane, "2317.TW|5,2317.TW,2412.TW");
    pane.Change([](CTickModeData& settings) {
        // Both rotations run with a period of one second, the tabs on the pane's own timer and the
        // symbols on that of the list.
        settings.m_rotate = settings.m_symbolRotate = true;
        settings.m_cycleTime = settings.m_symbolCycleTime = 1;
    });
    CHECK(PumpUntil([&] { return pane.GetShownKind() == TickKind::BestBidAsk; }));
    CHECK(PumpUntil([&] { return pane.GetStockKey()->GetID() == "2412.TW"; }));

    using Clock = std::chrono::steady_clock;
    const auto turned = Clock::now();
    // Lets 600 of the 1000 milliseconds pass. Without a restart the next symbol would come about
    // 400 milliseconds after the choice, so a wait of more than 900 proves that the time began
    // anew.
    REQUIRE(PumpUntil([&] { return Clock::now() - turned > std::chrono::milliseconds(600); }));
    const auto chosen = Clock::now();
    // Choosing a symbol restarts the time until the next, even if it is shown already.
    REQUIRE(SendSymbol(pane, "2412.TW"));
    CHECK(PumpUntil([&] { return pane.GetStockKey()->GetID() == "2317.TW"; }));
    CHECK(Clock::now() - chosen > std::chrono::milliseconds(900));
}

TEST_CASE("only shown views hear of the market, and a tab that comes back is up to date")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW");
    // The reference stays valid while the view is hidden, because the pane keeps its views.
    CProbeView& trades = Probe(pane, TickKind::Trades);
    market.Do("price 2330.TW 950");
    CHECK(trades.m_changes > 0);

    pane.BroadcastCursorTick(7, Probe(pane, TickKind::Quote));
    CHECK(trades.m_cursor == 7);
    // The sender does not get its own cursor back.
    CHECK(Probe(pane, TickKind::Quote).m_cursor == -1);

    trades.m_changes = 0;
    // Hides the views, so market events no longer reach them.
    pane.SetTabActive(FALSE);
    market.Do("price 2330.TW 955");
    CHECK(trades.m_changes == 0);
    pane.SetTabActive(TRUE);
    // The view missed the event but draws from the symbol, so it shows the new price once it is
    // back.
    CHECK(ShowsText(trades, "probe 955"));
}

TEST_CASE("settings come back from a page, and old or unsound ones are mended")
{
    CTestMarket market;
    CTickModeData saved;
    saved.m_symbolID = "2317.TW";
    saved.m_chart = TickChartStyle::Microscope;
    saved.m_showMaxMinPrice = false;
    saved.m_showInd = true;
    saved.m_selectRotatePaneID = {30, 3};
    CXmlDoc document("Mode");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    saved.Save(*set, PAGE_VERSION);

    CTickModeData loaded;
    loaded.Load(*set, PAGE_VERSION);
    CHECK(loaded.HasSameSettings(saved));

    // Layout 9 is not a known one and an empty ID names no symbol; both have to be replaced by
    // usable values.
    set->SetText("Layout", "9");
    set->SetText("SymbolID", "");
    // With the older page version the two flags come out opposite to what was saved, so Load must
    // set them itself instead of reading them or leaving them as they were.
    loaded.Load(*set, 109);
    CHECK(loaded.m_layout == TickLayout::QuoteInLeft);
    CHECK(loaded.m_showMaxMinPrice);
    CHECK_FALSE(loaded.m_showInd);
    CHECK(SymbolExists(loaded.m_symbolID));
}

TEST_CASE("a tab container shows one of its views, made when first chosen, and passes changes to that one only")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Trades));
    std::vector<CProbeView*> probes;
    // The container owns the probes; the test keeps plain pointers to count and inspect them.
    const auto makeProbe = [&] {
        auto probe = std::make_unique<CProbeView>();
        probes.push_back(probe.get());
        return probe;
    };
    CTabContainerWnd container;
    container.SetSlots({{TickKind::Chart, "line", [] { return MakeTickView(TickKind::Chart); }},
                        {TickKind::Quote, "second", makeProbe},
                        {TickKind::Trades, "third", makeProbe},
                        {TickKind::News, "broken", [] { return nullptr; }}});
    REQUIRE(container.CreateChild(&pane, TickKind::Quote));
    container.OnShowContent(true);
    container.MoveWindow({0, 0, 500, 300});
    container.ShowWindow(SW_SHOWNA);
    container.BringWindowToTop();
    // Tabs count from 0, so the kind Quote given to CreateChild selects the second slot. Only its
    // probe has been made so far.
    CHECK(container.GetCurrentTab() == 1);
    CHECK(probes.size() == 1);
    CHECK_FALSE(container.GetToolView());

    REQUIRE(ClickText(container, "third"));
    REQUIRE(probes.size() == 2);
    container.SyncCursorTick(7);
    // The first probe still exists but is hidden, and the cursor went past it.
    CHECK((!probes[0]->IsWindowVisible() && probes[0]->m_cursor == -1));
    CHECK((probes[1]->IsWindowVisible() && probes[1]->m_cursor == 7));

    REQUIRE(ClickText(container, "broken"));
    CHECK_FALSE(ShowsText(container, "probe"));
    REQUIRE(ClickText(container, "line"));
    CHECK(container.GetToolView());

    // At a height of 10 there is no room for the chart, and the container stops offering it as a
    // tool view until it grows again.
    container.MoveWindow({0, 0, 500, 10});
    CHECK_FALSE(container.GetToolView());
    container.MoveWindow({0, 0, 500, 300});
    REQUIRE(container.GetToolView());
    CHECK(container.GetToolView()->GetClientRect().Width() == 500);
}
