// The mini trade window and the display modes, in the whole client.
#include "app/commands/ViewModeCommands.h"
#include "app/settings/Config.h"
#include "frame/modes/DisplayModes.h"
#include "frame/modes/MiniWindow.h"
#include "market/StockMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "panekit/framework/SymbolMessages.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/core/ScopeExit.h"
#include "platform/hotkeys/HotKeyHook.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WindowPicture.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/minitrade/MiniTradeDlg.h"
#include "trade/minitrade/MiniTradeMainTab.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "ui/trade/bars/FormControls.h"

namespace {

// Starts a whole client on a fresh data folder for each test and sets it up so that a click on a
// price goes to the mini trade window and orders are sent without a confirmation. Tests that need
// the confirmation must turn it on again themselves.
struct Mini {
    Mini()
    {
        // The members are initialised before this body runs, so the settings changed here are
        // those in use once the client has started.
        DealMgr()->GetTradeSetting()->entrySurface = CTradePriceSetting::MiniWindow;
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    }

    static CMiniTradeDlg& Dialog()
    {
        return dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Find(TradeWindowKind::MiniTrade));
    }
    static COrder Entered() { return Dialog().GetOrderTab().GetEnteredOrder(); }
    static CWnd& Control(int id)
    {
        // The control is looked up in the form that is active now. After a change of tab the same
        // id leads to another form's control, so a reference must not be kept across one.
        return *dynamic_cast<CWnd&>(*Dialog().GetOrderTab().GetActiveTradeDlgInterface()).GetDlgItem(id);
    }

    static void Type(CWnd& field, cstr text)
    {
        field.SetFocus();
        // Ctrl+A selects what the field holds, so that the typed text replaces it instead of being
        // added to it.
        PressKey('A', WithControl);
        TypeText(text);
    }

    static bool ClickQuote(cstr id, int field)
    {
        return GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(id).get(), field, OrderClick::Double);
    }

    static CQuickReportPane* FindReport(CWnd& window)
    {
        // A hidden pane does not count, but its children are still searched. Once a pane is found,
        // the conditional in the loop stops any further descent, so the first match in depth-first
        // order wins.
        auto* pane = window.IsWindowVisible() ? dynamic_cast<CQuickReportPane*>(&window) : nullptr;
        for (const HWND child : window.GetChildren())
            pane = pane ? pane : FindReport(*CWnd::FromHandle(child));
        return pane;
    }

    static CDisplayModes& Modes() { return dynamic_cast<CDisplayModes&>(*GetViewModes()); }
    static void PressHotKey(UINT key)
    {
        // The flag must stay false until the posted message has been handled, which is why the
        // pumping happens inside this scope.
        const ScopedValue byDesktop(s_isSetOffByUser, false);
        Modes().PostMessage(WM_HOT_KEY, key);
        PumpMessages();
    }

    // The folder is declared before the client, so it exists when the client starts and is removed
    // after the client has gone.
    CFreshDataFolder folder;
    // It is optional so that a test can end the client and start another one on the same folder.
    std::optional<CTestClient> client{std::in_place};
};

}  // namespace

TEST_CASE_FIXTURE(Mini, "a click on a price opens the mini trade window at its kind of trade, which sends one order")
{
    // The option's symbol is read from the loaded chain, as the first entry of its first month, so
    // the test does not depend on a fixed contract.
    const CString option = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front().front().id;
    // The field matters as well as the symbol: 2330.TW opens the securities form from its bid, but
    // the odd-lot form from its odd-lot price.
    const struct {
        CString symbol;
        int field, trade;
    } cases[] = {
        {"2330.TW", Field::Bid, TRADE_TYPE::Securities},    {"FITXN*1.TF", Field::Bid, TRADE_TYPE::Futures},
        {option, Field::Reference, TRADE_TYPE::Options},    {"7801.TE", Field::Last, TRADE_TYPE::Emerging},
        {"0005.HK", Field::Last, TRADE_TYPE::SubBrokerage}, {"2330.TW", Field::OddLast, TRADE_TYPE::OddShares},
    };
    // The counter runs on through the cases. The broker must hold one order after the first case
    // and six after the last, so an order that is missing or sent twice fails at the case that
    // caused it.
    for (int sent = 0; const auto& c : cases) {
        INFO(c.symbol, " ", c.trade);
        REQUIRE(ClickQuote(c.symbol, c.field));
        REQUIRE(Dialog().IsWindowVisible());
        REQUIRE(Dialog().GetOrderTab().GetTrade() == c.trade);
        Type(Control(FormControl::Quantity), "1");
        // A button reports its click to its parent by WM_COMMAND, so sending that to the parent
        // chooses the side without the mouse.
        Control(FormControl::Buy).GetParent()->SendMessage(WM_COMMAND, FormControl::Buy);
        // The answer has to be arranged before the click on the send button, because a modal
        // question holds up that click until it is closed.
        if (c.trade == TRADE_TYPE::SubBrokerage)  // Hong Kong opens later
            WhenModal([](CWnd& question) {
                CHECK(ShowsText(question, "預約單"));
                question.PostMessage(WM_COMMAND, IDOK);
            });
        Click(Control(FormControl::Send));
        CHECK(CountOrdersAtBroker() == ++sent);
    }
}

TEST_CASE_FIXTURE(Mini,
                  "a click on a price of the same share changes nothing else of an order in the mini trade window")
{
    client->Command(TradeCommand::OpenMiniTrade);
    for (const char* tab : {"證券", "零股"}) {
        REQUIRE(ClickText(Dialog().GetOrderTab(), tab));
        Type(Control(FormControl::Symbol), "2330");
        Type(Control(FormControl::Quantity), "40");
        // The volume is read back rather than compared with the typed 40, since the two tabs count
        // in different units: on the securities tab a typed 4 becomes 4000.
        const int quantity = Entered().vol;
        // Sell is chosen because a click on a price could plausibly reset the side, and the check
        // below would notice that.
        Control(FormControl::Buy).GetParent()->SendMessage(WM_COMMAND, FormControl::Sell);
        REQUIRE(ClickQuote("2330.TW", Field::LimitDown));
        CHECK(Entered().bs == NyT_BS::Sell);
        CHECK(Entered().vol == quantity);
        // The same quote goes in a second time, now straight to the window instead of through the
        // order entry, as both ways must leave the quantity alone.
        REQUIRE(Dialog().TakeQuote(CStockMgr2::GetNewStockKey("2330.TW").get(), Field::LimitDown, OrderClick::Double));
        CHECK(Entered().vol == quantity);
    }
}

TEST_CASE_FIXTURE(Mini, "one click on a price leaves the keys, and an order that was typed in the mini trade window")
{
    const auto clickOnce = [](cstr id) {
        return GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(id).get(), Field::Bid, OrderClick::Single);
    };
    // The focus is put on the main frame so that the test can tell whether the click takes it
    // away.
    client->Frame().SetFocus();
    clickOnce("2330.TW");
    // A single click does not open the window. Once the window is open, the same click fills in
    // the symbol, but the main frame stays active.
    CHECK(!Dialog().IsWindowVisible());
    client->Command(TradeCommand::OpenMiniTrade);
    client->Frame().SetFocus();
    clickOnce("2330.TW");
    CHECK(Entered().prodId == "2330.TW");
    CHECK(CWnd::GetActiveWindow() == &client->Frame());

    // From here on the form holds something typed, so a click on another share must no longer
    // replace its symbol.
    Type(Control(FormControl::Quantity), "4");
    // The test runs once for each of the two subcases, each time from the top with a new client,
    // and both runs end in the checks below.
    SUBCASE("in the main window")
    {
        clickOnce("2317.TW");
    }
    SUBCASE("in its own list")
    {
        Dialog().SendMessage(WM_COMMAND, CMiniTradeDlg::ID_QUOTE_PART);
        REQUIRE(ClickText(Dialog(), "自選股報價"));
        // The bid's text serves to find the cell to click, so it is read from the same quote that
        // the list shows.
        const CString bid = CStockMgr2::GetNewStockKey("2317.TW")->GetFieldText(Field::Bid);
        REQUIRE(ClickText(Dialog().GetQuoteTab(), bid));
    }
    // The typed 4 stands for 4000 shares. Symbol and volume are compared together, as the click
    // must change neither, and the window must say that it did not switch.
    CHECK(std::pair(Entered().prodId, Entered().vol) == std::pair(CString("2330.TW"), 4000));
    CHECK(ShowsText(Dialog(), "未換為 鴻海"));
}

TEST_CASE_FIXTURE(Mini, "a press that raises the mini trade window does its work")
{
    REQUIRE(ClickQuote("2330.TW", Field::Bid));
    // Above the places where the tests before have had questions: for two seconds a press there would be asked about.
    const CRect place(CPoint(480, 0), Dialog().GetWindowRect().Size());
    Dialog().MoveWindow(place);
    CTestWindow other;
    other.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    const auto press = [&](CWnd& control) {
        // The other window is moved left by the width less 50, so it covers just the leftmost 50
        // pixels of the place. With a width of 400 it would reach from 130 to 530, while the trade
        // window begins at 480.
        other.MoveWindow(place - CSize(place.Width() - 50, 0));
        // The other window comes to the front before each press, so that the press has to raise
        // the trade window and still reach the button.
        other.SetForegroundWindow();
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        Click(control);
    };
    press(Control(FormControl::Sell));
    CHECK(Entered().bs == NyT_BS::Sell);
    press(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Mini, "an order whose quantity lies under a pinned window is asked about first")
{
    REQUIRE(ClickQuote("2330.TW", Field::Bid));
    Control(FormControl::Buy).GetParent()->SendMessage(WM_COMMAND, FormControl::Buy);
    // The trade window gives up its own topmost state, or it could stay above the window that is
    // meant to cover its quantity.
    Dialog().ApplyTopMost(false);
    CTestWindow pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    pinned.MoveWindow(Control(FormControl::Quantity).GetWindowRect());
    // Declining comes first and must leave the broker without an order. The form has to survive
    // that, because the second round sends the same order and expects exactly one.
    for (const auto& [answer, sent] : {std::pair{IDNO, 0}, {IDYES, 1}}) {
        WhenModal([&](CWnd& question) {
            CHECK(ShowsText(question, "台積電"));
            answer == IDYES ? PressKey('Y', WithAlt) : PressKey(VK_ESCAPE);
        });
        Click(Control(FormControl::Send));
        CHECK(CountOrdersAtBroker() == sent);
    }
}

TEST_CASE_FIXTURE(Mini, "the form and the page of one symbol follow each other while they are linked")
{
    client->Command(TradeCommand::OpenMiniTrade);
    Click(Control(FormControl::ToggleSideBar));
    CMiniTradeQuoteWnd& page = Dialog().GetQuoteTab().GetSymbolPage();
    Type(Control(FormControl::Symbol), "2330");
    // The typed symbol is confirmed with the return key, after which the page must show it with
    // its market suffix.
    PressKey(VK_RETURN);
    CHECK(page.GetSymbol() == "2330.TW");

    Control(FormControl::Buy).GetParent()->SendMessage(WM_COMMAND, FormControl::Buy);
    Type(Control(FormControl::Quantity), "4");
    // This moves the page alone. The switch button then offers the page's symbol to the form,
    // which refuses it because a quantity has been typed.
    page.ShowSymbol("2317.TW");
    Click(*page.GetDlgItem(CMiniTradeQuoteWnd::ID_SWITCH));
    CHECK(ShowsText(Dialog(), "未換為 鴻海"));
    CHECK(Entered().vol == 4000);
    // Once the form is cleared, the same button succeeds. It brings symbol and price but leaves
    // the side open, so that nobody buys or sells by a mere change of symbol.
    Click(Control(FormControl::ClearAll));
    Click(*page.GetDlgItem(CMiniTradeQuoteWnd::ID_SWITCH));
    CHECK(Entered().prodId == "2317.TW");
    CHECK(Entered().price > 0);
    CHECK(Entered().bs == NyT_BS::None);

    // This click undoes the link, so the symbol typed next must leave the page at 2317.TW.
    Click(*page.GetDlgItem(CMiniTradeQuoteWnd::ID_LINK));
    Type(Control(FormControl::Symbol), "2330");
    CHECK(page.GetSymbol() == "2317.TW");
    CMiniTradeSettings saved;
    // The settings are loaded anew from the data folder, which shows that the change has been
    // written and not just kept in memory.
    saved.Load(GetConfig().GetUserDataFolder());
    CHECK(!saved.IsLinked());

    // Escape both hides the window and empties the form, so the next opening does not start with
    // an old order.
    PressKey(VK_ESCAPE);
    CHECK(!Dialog().IsWindowVisible());
    CHECK(Entered().prodId.empty());
}

TEST_CASE_FIXTURE(Mini, "a click on a quote of the mini trade window takes the price that it was aimed at")
{
    client->Command(TradeCommand::OpenMiniTrade);
    const auto quoteNow = [] { return CStockMgr2::GetNewStockKey("2330.TW"); };
    const auto bidNow = [&] { return quoteNow()->PriceToDouble(quoteNow()->GetField(Field::Bid)); };
    const double aimedAt = bidNow();
    // The hover tells the window which price the pointer rests on before the market moves.
    REQUIRE(Dialog().TakeQuote(quoteNow().get(), Field::Bid, OrderClick::Hover));
    // The time is taken before the price changes, so that the later click can be treated as made
    // on the earlier picture.
    const auto pressedAt = std::chrono::steady_clock::now();
    CEmbeddedServices::Shared()->Do(fmt::format("price 2330.TW {}", aimedAt + 20));
    // Without this wait the click could come before the new price, and the last check would pass
    // without proving anything.
    REQUIRE(PumpUntil([&] { return bidNow() != aimedAt; }));
    // While this object lives, the screen counts as seen at the earlier time. The click must
    // therefore take the old bid, although the quote already stands at another one.
    const CSeenPicture seen(pressedAt, pressedAt);
    REQUIRE(Dialog().TakeQuote(quoteNow().get(), Field::Bid, OrderClick::Double));
    CHECK(Entered().price == aimedAt);
}

TEST_CASE_FIXTURE(Mini, "a double click on a row of the mini trade window's list shows that share alone")
{
    client->Command(TradeCommand::OpenMiniTrade);
    Dialog().SendMessage(WM_COMMAND, CMiniTradeDlg::ID_QUOTE_PART);
    REQUIRE(ClickText(Dialog(), "自選股報價"));
    // The row is found by its painted name, and the double click goes to the middle of that text.
    const std::optional<PaintedText> name = FindPaintedText(Dialog(), "鴻海");
    REQUIRE(name);
    DoubleClick(Dialog(), name->rect.CenterPoint());
    CHECK(ShowsText(Dialog(), "鴻海(2317)"));
    // The other share was a row of the list, so its absence shows that the page replaced the list
    // instead of being added to it.
    CHECK_FALSE(ShowsText(Dialog(), "聯發科"));
}

TEST_CASE_FIXTURE(Mini, "the orders in the mini trade window are those of the account that its form orders for")
{
    LogInAs("several");
    client->Command(TradeCommand::OpenMiniTrade);
    Click(Control(FormControl::ToggleSideBar));
    // Two accounts are tried in turn, so a report that merely shows a default account would fail
    // in at least one round.
    for (const char* account : {"SIM0-0000004", "SIM0-0000003"}) {
        Dialog().GetOrderTab().GetActiveTradeDlgDealHelper()->ChooseAccount(account);
        REQUIRE(ClickText(Dialog(), "委託"));
        CHECK(FindReport(Dialog().GetQuoteTab())->GetSelectedAccount()->accountId == account);
        // Going back to the symbol's page makes the next round open the orders again, now for the
        // other account.
        REQUIRE(ClickText(Dialog(), "個股"));
    }
}

TEST_CASE_FIXTURE(Mini, "the chart of the mini trade window changes with the symbol")
{
    client->Command(TradeCommand::OpenMiniTrade);
    Click(Control(FormControl::ToggleSideBar));
    CMiniTradeQuoteWnd& page = Dialog().GetQuoteTab().GetSymbolPage();
    page.ShowSymbol("2330.TW");
    // The chart is opened while the first symbol is shown, so that the change of symbol happens
    // with the chart already in place.
    REQUIRE(ClickText(page, "走勢圖"));
    page.ShowSymbol("2317.TW");
    CEmbeddedServices::Shared()->Do("step 5");
    // The limit-up price of the second share is the sign to look for, since the chart must paint
    // the new symbol's range.
    const CString limitUp = CStockMgr2::GetNewStockKey("2317.TW")->GetFieldText(Field::LimitUp);
    CHECK(PumpUntil([&] { return ShowsText(page, limitUp); }));
}

TEST_CASE_FIXTURE(Mini, "the mini trade window opens beside a pinned one")
{
    CTestWindow ladder;
    const CRect frame = client->Frame().GetWindowRect();
    // The other window takes the left half of the main frame. While it is not pinned the trade
    // window may open over it, and once it is pinned the trade window must keep clear of it.
    ladder.MoveWindow({frame.left, frame.top, frame.CenterPoint().x, frame.bottom});
    client->Command(TradeCommand::OpenMiniTrade);
    CHECK(Dialog().GetWindowRect().Intersects(ladder.GetWindowRect()));
    // The command also closes the window when it is in front, so this call puts it away and the
    // one after the pinning opens it at a new place.
    client->Command(TradeCommand::OpenMiniTrade);
    ladder.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    client->Command(TradeCommand::OpenMiniTrade);
    CHECK_FALSE(Dialog().GetWindowRect().Intersects(ladder.GetWindowRect()));

    // The ladder now covers the whole frame and has the foreground. The next command must
    // therefore raise the trade window instead of closing it, and the one after that closes it.
    ladder.MoveWindow(frame);
    ladder.SetForegroundWindow();
    client->Command(TradeCommand::OpenMiniTrade);  // brings the mini trade window to the front, which the ladder covers
    CHECK(Dialog().IsWindowVisible());
    client->Command(TradeCommand::OpenMiniTrade);
    CHECK_FALSE(Dialog().IsWindowVisible());
}

TEST_CASE_FIXTURE(Mini, "one part of the mini trade window always stays")
{
    client->Command(TradeCommand::OpenMiniTrade);
    // The only part shown cannot be switched off. The program says so in a modal box, whose answer
    // must be ready before the command is sent.
    WhenModal([](CWnd& box) { box.SendMessage(WM_COMMAND, IDOK); });
    Dialog().SendMessage(WM_COMMAND, CMiniTradeDlg::ID_ORDER_PART);
    CHECK(Dialog().GetOrderTab().IsWindowVisible());

    // With the quote part switched on as well, the order part may go, and the quote part then
    // fills the whole client area.
    Dialog().SendMessage(WM_COMMAND, CMiniTradeDlg::ID_QUOTE_PART);
    Dialog().SendMessage(WM_COMMAND, CMiniTradeDlg::ID_ORDER_PART);
    CHECK(!Dialog().GetOrderTab().IsWindowVisible());
    CHECK(Dialog().GetQuoteTab().GetRectInParent() == Dialog().GetClientRect());
    // An order needs its form, so the click on a price brings the hidden order part back.
    ClickQuote("2330.TW", Field::Bid);
    CHECK(Dialog().GetOrderTab().IsWindowVisible());
}

TEST_CASE_FIXTURE(Mini, "the hot keys switch the display mode, and what was hidden comes back")
{
    using enum ViewMode;
    client->Command(TradeCommand::OpenMiniTrade);
    client->Frame().SetForegroundWindow();
    // F2 hides the program and later restores the mode it left: from Mini it goes to Hidden and
    // back to Mini, from Normal to Hidden and back to Normal. F1 changes between Normal and Mini
    // but does nothing while hidden, and F3 does nothing in Mini.
    const std::pair<UINT, ViewMode> steps[] = {{VK_F1, Mini}, {VK_F2, Hidden}, {VK_F1, Hidden}, {VK_F2, Mini},
                                               {VK_F3, Mini}, {VK_F1, Normal}, {VK_F2, Hidden}, {VK_F2, Normal}};
    for (const auto& [key, mode] : steps) {
        PressHotKey(key);
        REQUIRE(Modes().GetViewMode() == mode);
        CHECK(client->Frame().IsWindowVisible() == (mode == Normal));
        // The trade window was open at the start, so it must vanish with the main frame and return
        // with it, without a new command.
        CHECK(Dialog().IsWindowVisible() == (mode == Normal));
        CHECK((dynamic_cast<CMiniWindow*>(TopmostShownWindow()) != nullptr) == (mode == Mini));
    }
    // the main window is active, although the trade window stays above it
    CHECK(CWnd::GetActiveWindow() == &client->Frame());

    PressHotKey(VK_F1);
    const CRect place(30, 40, 530, 340);
    TopmostShownWindow()->MoveWindow(place);
    // The new place is written some time after the move, so the test pumps messages until the
    // stored settings show it.
    CHECK(PumpUntil([&] { return MiniModeSettings::Load(GetConfig().GetUserDataFolder()).place == place; }));
    PressHotKey(VK_F1);

    client->Command(ViewModeCommand::Hidden);
    CEmbeddedServices::Shared()->Do("line off");
    // The wait makes sure that the quotes have really stopped before the key is pressed, as the
    // frame must come back even without a line.
    REQUIRE(PumpUntil([] { return !IsQuoteDataFlowing(); }));
    PressHotKey(VK_F2);
    CHECK(client->Frame().IsWindowVisible());
}

TEST_CASE_FIXTURE(Mini, "the mini mode, which hides the main frames, says itself that a line is lost")
{
    PressHotKey(VK_F1);
    // The text is looked for in a picture of the topmost window, which in this mode is the mini
    // window, so a sign on the hidden frames would not count.
    const auto says = [](const char* sign) {
        return std::ranges::any_of(GetPaintedTexts(TakeWindowPicture(*TopmostShownWindow())),
                                   [&](const PaintedText& text) { return text.text == sign; });
    };
    CHECK(!says("斷線"));
    CEmbeddedServices::Shared()->Do("line off");
    CHECK(PumpUntil([&] { return says("斷線"); }));
    CEmbeddedServices::Shared()->Do("line on");
    // Both signs must be gone before the broker's line is cut, or the last check could find one
    // left over from the first loss.
    CHECK(PumpUntil([&] { return !says("斷線") && !says("主動回報斷線"); }));

    CutBrokerLine();
    CHECK(PumpUntil([&] { return says("主動回報斷線"); }));
}

TEST_CASE_FIXTURE(Mini, "an open confirmation comes back above the pinned window that asked")
{
    // The fixture turned the confirmation off, and without it no modal window would open here.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(false);
    ClickQuote("2330.TW", Field::Bid);
    // It starts as false, so the test also fails if the confirmation never appears.
    bool isOnTop = false;
    WhenModal([&](CWnd&) {
        Modes().SwitchDisplayMode(ViewMode::Hidden);
        Modes().SwitchDisplayMode(ViewMode::Normal);
        isOnTop = TopmostShownWindow() == CWnd::GetInnermostModal();
        // Cancelling ends the modal window, and only then does the click on the send button
        // return.
        CWnd::GetInnermostModal()->SendMessage(WM_COMMAND, IDCANCEL);
    });
    Click(Control(FormControl::Send));
    CHECK(isOnTop);
}

TEST_CASE_FIXTURE(Mini, "while the program is put away only a failed order is told")
{
    const auto countNotices = [] { return CActReportWnd::Get()->GetPopups().GetShown().size(); };
    PressHotKey(VK_F1);
    ClickQuote("2330.TW", Field::LimitDown);
    Control(FormControl::Buy).GetParent()->SendMessage(WM_COMMAND, FormControl::Buy);
    Click(Control(FormControl::Send));
    REQUIRE(CountOrdersAtBroker() == 1);
    // Messages are pumped first, so that a notice that was still on its way would be counted.
    PumpMessages();
    CHECK(countNotices() == 0);
    CHECK(!client->Frame().IsWindowVisible());

    // The failure is reported directly, with the order in the form, as the order sent above was
    // accepted.
    CActReportWnd::Get()->ShowTradeFailWarning(Entered(), true);
    PumpMessages();
    REQUIRE(countNotices() == 1);
    // The first press hides the program and the second brings the mini mode back. The notice of
    // the failure must still be visible after both.
    PressHotKey(VK_F2);
    PressHotKey(VK_F2);
    CHECK(CActReportWnd::Get()->GetPopups().GetShown().front()->IsWindowVisible());
}

TEST_CASE_FIXTURE(Mini, "the order tabs in a page follow its symbol, keep their tab and send")
{
    auto settings = std::make_unique<CQuickReportModeData>();
    settings->SetLayout(QuickLayout::OrderEntry);
    settings->SetMiniSyncType(MiniSync::TradeOnly);
    const auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::QuickReport);
    tab->AddModeData(std::move(settings));
    CTestWindow host;
    CQuickReportPaneWnd pane;
    // The pane is created, shown and updated in this order before its view is asked for.
    pane.Create(&host, host.GetClientRect(), tab);
    pane.ShowWindow(SW_SHOW);
    pane.InitialUpdate();
    REQUIRE(pane.GetView());

    // A futures symbol turns the form to its futures tab. Typing a price there then starts an
    // order, which the next change of symbol must not disturb.
    SendSymbolChange(pane, {"FITXN*1.TF"});
    CHECK(pane.GetSettings<CQuickReportModeData>().GetMiniTradeDealType() == TRADE_TYPE::Futures);
    REQUIRE(ClickText(pane, "買進(B)"));
    TypeText("22000");
    SendSymbolChange(pane, {"2317.TW"});  // the page changes its symbol, but the order that is being entered stays
    CHECK(pane.GetSettings<CQuickReportModeData>().GetMiniTradeDealType() == TRADE_TYPE::Futures);
    // The form kept its tab, but it takes over the page's symbol as soon as the user turns to the
    // securities tab.
    REQUIRE(ClickText(pane, "證券"));
    CHECK(ShowsText(pane, "鴻海"));

    // a page that changes its symbol by itself does not change the form while the cursor is in it
    SendSymbolChange(pane, {"1504.TW", SymbolChange::By::Program});
    CHECK(ShowsText(pane, "鴻海"));
    SendSymbolChange(pane, {"1504.TW"});
    CHECK(ShowsText(pane, "東元"));

    const auto key = CStockMgr2::GetNewStockKey("2330.TW");
    const COrder order = BuildOrder(DealMgr()->GetActServiceTSID(), {"2330.TW", {}, NyT_DEAL::Securities},
                                    OrderCommand::Buy, NyT_BS::Buy, GetFieldPrice(*key, Field::LimitDown));
    // The pane is too low for the whole form. Typing the quantity must bring the send button into view.
    host.MoveWindow({0, 0, 460, 220});
    pane.MoveWindow(host.GetClientRect());
    pane.GetView()->UpdateWindow();
    // The button's text must be out of view at first, or its appearance later would not show that
    // the form had scrolled.
    CHECK(!ShowsText(pane, "買進 1 張"));
    REQUIRE(dynamic_cast<IPageOrderEntry&>(*pane.GetView()).TakeOrder(order));
    REQUIRE(PumpUntil([&] { return ShowsText(pane, "買進 1 張"); }));
    REQUIRE(ClickText(pane, "買進 1 張"));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Mini, "in a narrow pane the terms and the price of an order can be read")
{
    CTestWindow host;
    CMiniTradeMainTab tabs;
    REQUIRE(tabs.CreateIn(host, CMiniTradeMainTab::Place::Page));
    tabs.MoveWindow({0, 0, 337, 370});
    for (const char* tab : {"證券", "期貨", "期複", "選擇權", "選複"}) {
        REQUIRE(ClickText(tabs, tab));
        KeepPicture(tabs, CString("narrow-pane-") + std::to_string(tabs.GetTrade()));
        const CWnd& form = dynamic_cast<CWnd&>(*tabs.GetActiveTradeDlgInterface());
        // Each control needs its least width and must end within the form's right edge, since one
        // that is wide enough could still be cut off.
        for (const auto& [id, leastWidth] :
             {std::pair(FormControl::Search, 20), {FormControl::Condition, 60}, {FormControl::Price, 60}}) {
            const CRect place = form.GetDlgItem(id)->GetRectInParent();
            CHECK_MESSAGE((place.Width() >= leastWidth && place.right <= form.GetClientRect().right), tab, " ", id);
        }
    }
}

TEST_CASE_FIXTURE(Mini, "a changed hot key outlasts a restart")
{
    // The refused call must also leave F7 unused, because the next call has to be able to take it.
    CHECK(!Modes().ChangeHotkey(2, VK_F7));
    CHECK(Modes().ChangeHotkey(CHotkeySetting::MiniKey, VK_F7));
    // The old client ends completely before a new one starts on the same folder, so the key can
    // only come from what was stored.
    client.reset();
    client.emplace();
    // The former key must have lost its effect, which the unchanged Normal mode shows.
    PressHotKey(VK_F1);
    CHECK(Modes().GetViewMode() == ViewMode::Normal);
    PressHotKey(VK_F7);
    CHECK(Modes().GetViewMode() == ViewMode::Mini);
}

TEST_CASE_FIXTURE(Mini, "mini quotes and the broker's pages outlast a session that begins anew, no other end of it")
{
    constexpr int brokersPages = 4;
    REQUIRE(client->Frame().GetWorkspaces().Switch(brokersPages));
    PressHotKey(VK_F1);
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    PumpMessages();
    // After a plain new login the mini mode and the workspace are both kept.
    CHECK(Modes().GetViewMode() == ViewMode::Mini);
    CHECK(client->Frame().GetCurWorkspace() == brokersPages);
    // The simulator now answers the login differently, so the session ends in another way. The
    // client must then fall back to the normal mode and its first workspace.
    CEmbeddedServices::Shared()->Do("login 3 1");
    DoRelogin();
    CHECK(PumpUntil([] { return Modes().GetViewMode() == ViewMode::Normal; }));
    CHECK(PumpUntil([&] { return client->Frame().GetCurWorkspace() == 0; }));
}

TEST_CASE("the mini chart stays on its monitor and off the mini window")
{
    const CRect monitor(0, 0, 1000, 800);
    const CSize size(300, 200);
    // The chart opens at the anchor if it fits. From (900, 700) it would leave the monitor, so it
    // goes to the other side with a gap of 16: 900 - 300 - 16 = 584 and 700 - 200 - 16 = 484. When
    // it would cover the mini window it moves beside it: to the right at 400 if there is room,
    // otherwise to the left, at 600 - 300 = 300.
    const struct {
        CPoint anchor;
        CRect miniWindow;
        CPoint corner;
    } cases[] = {
        {{100, 100}, {}, {100, 100}},
        {{900, 700}, {}, {584, 484}},
        {{600, 100}, {600, 100, 900, 300}, {300, 100}},
        {{100, 100}, {100, 100, 400, 300}, {400, 100}},
    };
    for (const auto& c : cases)
        CHECK(PlaceMiniChart(size, c.anchor, monitor, c.miniWindow) == CRect(c.corner, size));
}

TEST_CASE_FIXTURE(Mini, "the mini mode keeps its watch list while that is missing among another user's")
{
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const auto storedList = [] { return MiniModeSettings::Load(GetConfig().GetUserDataFolder()).list.GetID(); };
    REQUIRE(lists.AddSymbolList("mine", "mine", "2603.TW"));
    lists.SaveSymbolList();
    PressHotKey(VK_F1);
    const auto& window = dynamic_cast<CMiniWindow&>(*TopmostShownWindow());
    // The reference is used again after the mini mode was left and entered, so the test relies on
    // the window being kept in between.
    auto& box = *dynamic_cast<CComboBox*>(window.GetDescendantWindow(CMiniTradeUDQuoteWnd::ID_LISTS));
    box.SetCurSel(box.GetCount() - 1);
    // Setting the selection from code sends no notification, so the one that a user's choice would
    // cause is sent by hand.
    box.SendControlEvent(CBN_SELCHANGE);
    REQUIRE(PumpUntil([&] { return storedList() == "mine"; }));
    PressHotKey(VK_F1);

    // Only the first list is left, as if another user's lists had been loaded, and the stored
    // choice no longer exists among them.
    lists.SetLists({lists.GetLists().front()}, "");
    PressHotKey(VK_F1);
    // The box falls back to the first list, but this must not be saved as a choice: the stored id
    // remains "mine" after the mode is left.
    CHECK(box.GetCurSel() == 0);
    PressHotKey(VK_F1);
    CHECK(storedList() == "mine");
}
