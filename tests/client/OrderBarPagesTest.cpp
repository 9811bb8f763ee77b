/*
 * Runs a whole client through the Desk fixture and checks which order its order bar holds once a
 * page, tab, list, typed code or quote click has brought another symbol. A symbol arrives either
 * directly, through GetOrderEntry(), or from the frame, through its commands, typed keys and
 * clicks; Entered() then reads the order back. Work that is posted rather than done at once needs
 * PumpMessages or PumpUntil before the check. Many tests first turn on priceToOrder, and those
 * that send orders skip the confirmation, both in the setting that DealMgr() hands out. REQUIRE
 * mostly guards the starting state, so that a CHECK after it cannot pass or fail for another
 * reason.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panes/tick/TickPaneWnd.h"
#include "panes/tick/board/TickBoardWnd.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/TradeDeskTesting.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/TradeWindows.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "ui/tabs/MultiDocTabCtrl.h"
#include "ui/trade/bars/FormControls.h"
#include "web/HtmlViewWnd.h"
#include "web/WebAccess.h"

TEST_CASE_FIXTURE(Desk, "the order bar of another user begins with the symbol of the page")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    client->Enter("2317");
    PumpMessages();
    // The bar must hold the share before the user changes. Otherwise a failure below could not be
    // told from a bar that had not followed the page in the first place.
    REQUIRE(Entered().prodId == "2317.TW");
    TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), "somebody else");
    Get().FollowAccounts(DealMgr()->GetActServiceTSID(), TradeAccounts::Others);
    CHECK(Entered().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "the order bar follows a page that the user has opened, though his login came between")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    GetOrderEntry()->PriceToOrder(tsmc);
    // The same symbol is reported twice, first by the program and then by the user. If the bar
    // ignored the first report but remembered its symbol, it would take the second for no change
    // and stay at 2330.TW.
    for (const auto by : {SymbolChange::By::Program, SymbolChange::By::User})
        GetOrderEntry()->FollowPage(client->Frame(), {"2454.TW", by});
    CHECK(Entered().prodId == "2454.TW");
}

TEST_CASE_FIXTURE(Desk, "on its last day a future is ordered until its close")
{
    REQUIRE(ClickQuote("FITXN03.TF", Field::Last));
    for (const char* time : {"20250318-235500", "20250319-070000", "20250319-132800"}) {
        CEmbeddedServices::Shared()->Do(fmt::format("time {}", time));
        // The strings are compared character by character, so the time must be padded to six
        // digits. At seven o'clock an unpadded 70000 would already count as later than 132800,
        // because 7 sorts after 1, and the wait would end hours too soon.
        REQUIRE(PumpUntil([&] { return fmt::format("{}-{:06}", NyDGetServerDate(), NyDGetServerTime()) >= time; }));
        CHECK(ClickQuote("FITXN03.TF", Field::Reference));
        CHECK(Entered().prodId == "FITXN03.TF");
    }
    CEmbeddedServices::Shared()->Do("time 20250319-133200");
    // The end of the contract alone does not empty the form or show the notice. Both stay as they
    // are until the user clicks a price of the ended contract.
    REQUIRE(PumpUntil([&] { return COrderUtil::HasEnded("FITXN03.TF"); }));
    CHECK(Entered().prodId == "FITXN03.TF");
    CHECK(!ShowsText(client->Frame(), "此商品已到期"));
    ClickQuote("FITXN03.TF", Field::Last);
    CHECK(ShowsText(client->Frame(), "此商品已到期"));
    // The continuous contract resolves to the month that is now the nearest: with FITXN03.TF
    // ended, a click on it orders FITXN04.TF.
    ClickQuote("FITXN*1.TF", Field::Last);
    CHECK(Entered().prodId == "FITXN04.TF");
}

TEST_CASE_FIXTURE(Desk, "the order bar never follows a page that turns by itself")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    auto* quotes = FindPane<CTickPaneWnd>(client->Frame());
    REQUIRE(quotes);
    Click(*quotes->GetShownView(TickKind::Chart));
    PumpMessages();
    const CString share = Entered().prodId;
    REQUIRE(share == quotes->GetStockKey()->GetID());
    // The test sends the pane its own rotation timer, so it need not wait for the clock. The
    // number must agree with the timer that the pane uses for this.
    constexpr WPARAM symbolRotation = 2;
    quotes->SendMessage(WM_TIMER, symbolRotation);
    PumpMessages();
    // Had the pane not turned to another symbol, the check that the bar kept its share would prove
    // nothing.
    REQUIRE(quotes->GetStockKey()->GetID() != share);
    CHECK(Entered().prodId == share);

    // The same page is opened twice and differs only in the flag. Opened by itself it must leave
    // 1504.TW in the bar; opened with 0, as by the user, it must replace it. PriceToOrder restores
    // 1504.TW at the start of both rounds.
    for (const int flags : {int{CWorkspaces::OPEN_BY_ITSELF}, 0}) {
        GetOrderEntry()->PriceToOrder("1504.TW");
        REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", flags));
        PumpMessages();
        CHECK((Entered().prodId == "1504.TW") == (flags != 0));
    }

    const CString address = GetContentServerUrl() + "/pelmweb/velv3.aspx?b=";
    REQUIRE(client->Frame().ExecuteCommandString(address + "2330.TW", 0));
    PumpMessages();
    CHECK(Entered().prodId == "2330.TW");
    const auto& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    // This changes the address inside the window that is already open, as a web page does that
    // moves on by itself. The document must report the new address while the bar stays with
    // 2330.TW.
    dynamic_cast<CHtmlViewWnd&>(*document.GetRootWindow()).SetPageUrl(address + "2454.TW", "");
    PumpMessages();
    CHECK(document.GetPageUrl().GetUrl().Contains("2454.TW"));
    CHECK(Entered().prodId == "2330.TW");
    // The document already stands at this address, yet now it is the user who opens it. The bar
    // must therefore compare with its own symbol, not with that of the document.
    REQUIRE(client->Frame().ExecuteCommandString(address + "2454.TW", 0));
    PumpMessages();
    CHECK(Entered().prodId == "2454.TW");
    GetOrderEntry()->PriceToOrder("1504.TW");
    REQUIRE(client->Frame().ExecuteCommandString(address + "2317.TW", IMainFrame::OPEN_BY_ITSELF));
    PumpMessages();
    CHECK(Entered().prodId == "1504.TW");
}

TEST_CASE_FIXTURE(Desk, "a page that shows a continuous contract leaves what was entered for its month")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    TypeQuantity("3");
    // The form holds the month behind the continuous contract, not the code FITXN*1.TF itself.
    // Comparing the two as plain text would make them look like different products and would drop
    // the quantity and the side.
    GetOrderEntry()->PriceToOrder("FITXN*1.TF");
    CHECK(Entered().vol == 3);
    CHECK(Entered().bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(Desk, "what the order bar was given stays when its page is saved, or a code is half typed")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    PumpMessages();
    CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    COrder sale = Entered();
    sale.prodId = "1504.TW";
    sale.bs = NyT_BS::Sell;
    // The second round hides the bar first, so that the order has to survive in a bar which
    // OpenOrderEntry brings up again. The command is a toggle and must run just once.
    for (const bool isShown : {true, false}) {
        if (!isShown)
            client->Command(TradeCommand::ToggleOrderBar);
        REQUIRE(GetOrderEntry()->OpenOrderEntry(OrderCommand::PreparedForBar, &sale));
        // Raising the level and setting it back to 0 has the effect of a change that is then
        // saved. The page is still the same, so this must not count as a new symbol.
        document.SetModifiedLevel(Modified::Settings);
        document.SetModifiedLevel(0);
        PumpMessages();
        CHECK(Entered().prodId == "1504.TW");
    }

    Control(FormControl::Symbol).SetFocus();
    // Selecting the whole field makes the typed 23 replace the code in it instead of being added
    // to it.
    PressKey('A', WithControl);
    TypeText("23");
    GetOrderEntry()->PriceToOrder("2317.TW");
    CHECK(Control(FormControl::Symbol).GetWindowText() == "23");
}

TEST_CASE_FIXTURE(Desk, "a code that is typed on the page is entered before a key or press goes to the order bar")
{
    using namespace FormControl;
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // The focus goes to the frame first. Otherwise the keys would land in the order bar, where the
    // step before has left the focus.
    const auto type = [&](cstr code) {
        client->Frame().SetFocus();
        TypeText(code);
    };
    type("2330");  // types a code on the page, but does not press Enter
    PressKey('S', WithAlt);
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString("2330.TW"), char{NyT_BS::Sell}));
    // The code is completed on the way into the form: a share gets its suffix, and MXFD5 becomes
    // FIMTX04.TF, D being the fourth letter and April the fourth month.
    for (const auto& [code, id] : {std::pair("1504", "1504.TW"), {"MXFD5", "FIMTX04.TF"}, {"2317", "2317.TW"}}) {
        type(code);
        Click(Control(Buy));
        CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString(id), char{NyT_BS::Buy}));
    }
    // Entering the pending code refills the form, which could move the focus. The click must still
    // end in the field that was pressed.
    for (const auto& [code, id, field] :
         {std::tuple("1504", "1504.TW", Price), {"2330", "2330.TW", Quantity}, {"MXFD5", "FIMTX04.TF", Price}}) {
        type(code);
        Click(Control(field));
        CHECK(Entered().prodId == id);
        CHECK(Control(field).HasFocus());
    }
    // The user types another code and presses Send. The order that was in the form must not be sent.
    for (const char* code : {"2317", "1504"}) {
        PressKey('B', WithAlt);
        type(code);
        Click(Control(Send));
        PumpMessages();
        // Confirmation is skipped, so an order that slipped through would reach the broker at once
        // and be counted here.
        CHECK(CountOrdersAtBroker() == 0);
        CHECK(Entered().prodId == CString(code) + ".TW");
        CHECK(Entered().bs == NyT_BS::None);
    }

    // An order whose quantity was typed stays in the form when the page shows another share, and the form says so.
    TypeQuantity("3");
    client->Frame().SetFocus();
    client->Enter("2317");
    PumpMessages();
    CHECK(ShowsText(OrderBar(), "未換為 鴻海"));
    PressKey('B', WithAlt);
    // A share order counts in shares: 3 lots of 1000 give 3000. For a future the same field holds
    // the number of contracts.
    CHECK(std::tuple(Entered().prodId, Entered().vol, Entered().bs) == std::tuple("1504.TW", 3000, NyT_BS::Buy));
}

TEST_CASE_FIXTURE(Desk, "after an order the page that the user opens next brings its share")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Symbol).SetFocus();
    // Enter takes the keys from field to field: symbol, side, price, quantity. The empty entry
    // types nothing, and its Enter sends the order.
    for (const char* entry : {"1504", "b", "53", "1", ""}) {
        TypeText(entry);
        PressKey(VK_RETURN);
    }
    REQUIRE(CountOrdersAtBroker() == 1);
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    PumpMessages();
    // Just the side is chosen for the second order. That Send succeeds afterwards shows that the
    // form already has a price and a quantity for the new share.
    Click(Control(FormControl::Buy));
    CHECK(Entered().prodId == client->Frame().GetWorkspaces().GetCurrentSymbol());
    // Guards the check above: if the page happened to show 1504.TW, a form that had kept the old
    // order would pass as well.
    CHECK(Entered().prodId != "1504.TW");
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Desk, "in full screen a code that is typed on the page goes into the order bar without Enter, too")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    client->Command(FrameCommand::PlainFullScreen);
    TypeText("1504");
    Click(Control(FormControl::Quantity));
    CHECK(Entered().prodId == "1504.TW");
    CHECK(Control(FormControl::Quantity).HasFocus());

    client->Frame().SetFocus();
    TypeText("2317");
    PressKey('S', WithAlt);
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString("2317.TW"), char{NyT_BS::Sell}));
    // Both codes reached the bar although full screen has no symbol box to type them into.
    CHECK(!client->Frame().GetBars().GetSymbolBox(false));
}

TEST_CASE_FIXTURE(Desk, "a code that is typed on the page is entered before a press on one of its panes")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    PumpMessages();
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    TypeText("1504");
    // This form lies in a pane of the page and is not the order bar. The press must first enter
    // 1504 for the page, which fills this form too, and then still put the focus into its
    // quantity.
    CWnd& quantity = *FindQuickReportPane(page, false)->GetDescendantWindow(FormControl::Quantity);
    Click(quantity);
    CHECK(quantity.HasFocus());
    CHECK(quantity.GetParent()->GetDlgItem(FormControl::Symbol)->GetWindowText() == "1504");

    client->Frame().SetFocus();
    TypeText("2317");
    Click(*FindPane<CTickPaneWnd>(client->Frame())->GetShownView(TickKind::Chart));
    CHECK(Entered().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk,
                  "after an order at the market a code that is typed on the page begins the next, also the same one")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // 2317 comes twice in a row on purpose. The page's symbol does not change the second time, so
    // the new order must begin because a code was entered, not because the symbol differs.
    for (const char* code : {"1504", "2317", "2317"}) {
        client->Frame().SetFocus();
        client->Enter(code);
        // Alt+B also leaves the focus in the price, so the 55 typed next is a price. It can be
        // read back as 55 in the later rounds just if the market type of the order before has been
        // given up.
        PressKey('B', WithAlt);
        TypeText("55");
        CHECK(std::tuple(Entered().prodId, Entered().price, Entered().vol)
              == std::tuple(CString(code) + ".TW", 55, 1000));
        Choose(FormControl::PriceType, NyT_PT::Market);
        Click(Control(FormControl::Send));
        PumpMessages();
    }
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Desk,
                  "behind its tab an order that was sent gives way to the page's share, and one that was begun says so")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // Each row fills an order in tab, switches to otherTab, lets the page report onPage and
    // returns to tab. The last member is the symbol expected there if the order was sent. In the
    // first row a sent 2330 gives way to 2317.TW; in the last the futures form cannot take a share
    // and keeps FIMTX04.TF.
    const struct {
        const char *tab, *code, *otherTab, *onPage, *then;
    } cases[] = {
        {"證券", "2330", "零股", "2317.TW", "2317.TW"},
        {"零股", "2317", "證券", "1504.TW", "1504.TW"},
        // back among the shares, the form shows 2330 again, but not what was entered for the order
        {"證券", "2330", "期貨", "FITXN*1.TF", "2330.TW"},
        {"證券", "2330", "興櫃", "7801.TE", "2330.TW"},
        {"期貨", "MXFD5", "零股", "2317.TW", "FIMTX04.TF"},
    };
    for (const auto& c : cases) {
        for (const bool isSent : {true, false}) {
            INFO(std::string(c.tab), " ", std::string(c.otherTab), " ", isSent);
            REQUIRE(ClickText(OrderBar(), c.tab));
            // Esc clears what the previous round left in this tab, above all an order that was
            // begun but not sent and would resist the next code.
            PressKey(VK_ESCAPE);
            TypeText(c.code);
            PressKey(VK_RETURN);
            PressKey('B', WithAlt);
            TypeQuantity("2");
            const COrder order = Entered();
            const int before = CountOrdersAtBroker();
            if (isSent)
                Click(Control(FormControl::Send));
            // The bool adds 1 when the order was sent and 0 when it was not.
            CHECK(CountOrdersAtBroker() == before + isSent);
            REQUIRE(ClickText(OrderBar(), c.otherTab));
            GetOrderEntry()->PriceToOrder(c.onPage);
            REQUIRE(ClickText(OrderBar(), c.tab));
            // An order that was not sent keeps its symbol and its side, and the form says which
            // share it did not change to. A sent one loses its side in all rows, even where its
            // symbol stays the same.
            CHECK(Entered().prodId == (isSent ? CString(c.then) : order.prodId));
            CHECK(Entered().bs == (isSent ? NyT_BS::None : NyT_BS::Buy));
            CHECK(ShowsText(OrderBar(), "未換為") != isSent);
        }
    }

    // Once its order was sent, the form ignores a page that changes its symbol by itself. It follows a code that the
    // user enters while another tab is open.
    REQUIRE(ClickText(OrderBar(), "證券"));
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    Click(Control(FormControl::Send));
    REQUIRE(ClickText(OrderBar(), "零股"));
    // The change is reported while the odd-share tab is in front, so the form of the other tab has
    // to decide on it when it comes back. Below, the same is tried with that form in front.
    GetOrderEntry()->FollowPage(client->Frame(), {"2454.TW", SymbolChange::By::Program});
    REQUIRE(ClickText(OrderBar(), "證券"));
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString(tsmc), char{NyT_BS::Buy}));
    GetOrderEntry()->FollowPage(client->Frame(), {"2412.TW", SymbolChange::By::Program});
    CHECK(Entered().prodId == tsmc);
    REQUIRE(ClickText(OrderBar(), "零股"));
    Click(Control(FormControl::Buy));
    // This code comes from the user, though typed in another tab. It therefore reaches the form
    // behind as well, whose side is cleared for a new order.
    Click(Control(FormControl::Symbol));
    TypeText("1504");
    PressKey(VK_RETURN);
    REQUIRE(ClickText(OrderBar(), "證券"));
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString("1504.TW"), char{NyT_BS::None}));
    GetOrderEntry()->FollowPage(client->Frame(), {"2454.TW", SymbolChange::By::Program});
    CHECK(Entered().prodId == "1504.TW");
}

TEST_CASE_FIXTURE(Desk, "an order that is ready in a page's own form stays when the page's list changes")
{
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    CWnd& form = *FindQuickReportPane(page, false)->GetView();
    const CPaneWnd& chart = *page.GetPaneFrameAt(0)->GetActivePaneWnd();
    // Puts a symbol at the head of the default list and saves the list, which makes the page show
    // it. The chart is then asked for its symbol, so that a change that did not reach the page
    // cannot pass as a form that held on to its order.
    const auto changeList = [&](cstr first) {
        CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
        REQUIRE(lists.ReplaceSymbolList(lists.GetLists()[lists.GetDefaultListIdx()].id, 0, first));
        lists.SaveSymbolList();
        PumpMessages();
        CString shown;
        // The extra parentheses are needed because doctest cannot take apart an expression that
        // contains &&.
        REQUIRE((chart.GetSymbol(shown) && shown == first));
    };
    changeList("2603.TW");
    COrder sale = Entered();
    sale.prodId = tsmc;
    sale.bs = NyT_BS::Sell;
    // The order goes straight into the page's form, not into the order bar. The cast throws if the
    // view of this pane is not an order form.
    REQUIRE(dynamic_cast<IPageOrderEntry&>(form).TakeOrder(sale));
    changeList("1504.TW");
    CHECK(ShowsText(form, "台積電"));
    CHECK(!ShowsText(form, "東元"));
}

TEST_CASE_FIXTURE(Desk, "a price on a page with a form of its own goes into that form")
{
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    PumpMessages();
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    CTradeBar& form = dynamic_cast<IPageOrderEntry&>(*FindQuickReportPane(page, false)->GetView()).GetBar();
    auto& book = *FindPane<CTickBoardWnd>(page);
    // The price is looked up as painted text, because the click needs its place on the screen. A
    // click on the ask fills a sale.
    const auto price = FindPaintedText(book, CStockMgr2::GetNewStockKey(tsmc)->GetFieldText(Field::Ask));
    REQUIRE(price);
    const auto isFilled = [](CTradeBar& bar) { return bar.GetActiveTradeDlgInterface()->GetBS() == NyT_BS::Sell; };
    Click(book, price->rect.CenterPoint());
    CHECK(isFilled(form));
    // One click fills the form but leaves the focus outside it; the double click below moves it
    // into the quantity.
    CHECK(!form.IsChild(CWnd::GetFocus()));
    CHECK(!isFilled(OrderBar()));
    DoubleClick(book, price->rect.CenterPoint());
    CHECK(CWnd::GetFocus()->GetDlgCtrlID() == FormControl::Quantity);
    // The order bar has a quantity field with the same control id, so the id alone would not show
    // which form has the focus.
    CHECK(form.IsChild(CWnd::GetFocus()));
}

TEST_CASE_FIXTURE(Desk, "Esc empties the form that was clicked, also beside its fields, and leaves the page")
{
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    CTradeBar& form = *FindPane<CTradeBar>(*client->Frame().GetActiveWorkView());
    // The handle is kept because Esc might leave the page and destroy the form. IsWindow can still
    // be asked then, whereas the reference would point to a deleted object.
    const HWND formWindow = form.m_hWnd;
    const auto symbolIn = [](const CTradeBar& bar) { return bar.GetActiveTradeDlgInterface()->GetOrder().prodId; };
    COrder order = Entered();
    order.prodId = tsmc;
    REQUIRE(form.ShowOrder(order));
    REQUIRE(OrderBar().ShowOrder(order));
    // The page's form must come first. After its round the order bar still has to hold its order;
    // once the bar itself has been emptied, that could no longer be checked.
    for (CTradeBar* clicked : {&form, &OrderBar()}) {
        client->Frame().SetFocus();
        // This text is a label, so the press lands in the form but not on one of its input fields.
        REQUIRE(ClickText(*clicked, "預估金額"));
        PressKey(VK_ESCAPE);
        PumpMessages();
        REQUIRE(IsWindow(formWindow));
        CHECK(symbolIn(*clicked).empty());
        CHECK((symbolIn(OrderBar()) == tsmc) == (clicked == &form));
    }
}

TEST_CASE_FIXTURE(Desk, "a page that was left with the keys in its form comes back with its share there")
{
    // The form is looked up anew at each use, since opening another page and going back may put
    // other windows in its place.
    const auto form = [&]() -> CTradeBar& { return *FindPane<CTradeBar>(*client->Frame().GetActiveWorkView()); };
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    REQUIRE(ClickText(form(), "預估金額"));
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\自選股報價", 0));
    client->Command(PageCommand::Back);
    CHECK(form().GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);
}

TEST_CASE_FIXTURE(Desk, "the command for shares brings their order form, also from futures on the same page")
{
    constexpr UINT shares = GroupKind::FirstId + GroupKind::Securities;
    client->Command(shares);
    CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    REQUIRE(bar.ChangeTrade(TRADE_TYPE::Futures));
    // The window is already open and now shows futures, so the command must change the form inside
    // it and not merely bring the window to the front.
    client->Command(shares);
    CHECK(bar.GetTrade() == TRADE_TYPE::Securities);
}

TEST_CASE_FIXTURE(Desk, "the order bar follows from company to company in one window")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    for (const char* code : {"2330", "2317"}) {
        client->Frame().RunLinkCommand(CString("x,baseinfo,") + code);
        CHECK(PumpUntil([&] { return Entered().prodId == CString(code) + ".TW"; }));
    }
    client->Command(PageCommand::Back);
    CHECK(PumpUntil([&] { return Entered().prodId == tsmc; }));
}

TEST_CASE_FIXTURE(Desk, "the order bar follows from tab to tab, of the page and of a pane")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    CWorkspaces& workspaces = client->Frame().GetWorkspaces();
    // The active view changes with the tabs of the page, so the pane is fetched again at each call
    // and not kept.
    const auto pane = [&]() -> CPaneFrame& {
        const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
        return *dynamic_cast<CPageViewWnd&>(*document.GetRootWindow()).GetPaneFrameAt(0);
    };
    const auto show = [&](cstr symbol) {
        pane().SwitchMode(PaneMode::KChart);
        // The click makes this pane the active one before ShowSymbol runs, so that the symbol goes
        // to it.
        Click(pane(), {60, 60});
        REQUIRE(workspaces.ShowSymbol(symbol));
        PumpMessages();
    };
    workspaces.NewPage({});
    show(tsmc);
    client->Command(PageCommand::InsertBlankTab);
    show("2317.TW");
    // The page has two tabs and the second is in front, so the next one is the first again, with
    // 2330.TW.
    client->Command(PageCommand::NextPage);
    CHECK(Entered().prodId == tsmc);

    REQUIRE(ClickQuote(tsmc, Field::Bid));
    // The tab is changed while the bar is hidden. When the bar comes back it must catch up with
    // the page and show 2317.TW instead of the order it had before.
    client->Command(TradeCommand::ToggleOrderBar);
    client->Command(PageCommand::NextPage);
    client->Command(TradeCommand::ToggleOrderBar);
    CHECK(Entered().prodId == "2317.TW");
    client->Command(PageCommand::NextPage);

    // From here on the tabs are those of a single pane. The new one shows 1504.TW, and choosing
    // tab 0 must bring back 2330.TW.
    REQUIRE(pane().InsertTabsAfter(0, {CPageData::MakeEmptyPane()->tabs[0]}));
    show("1504.TW");
    pane().SendMessage(CMultiDocTabCtrl::WM_TAB_CHOSEN, 0);
    PumpMessages();
    CHECK(Entered().prodId == tsmc);

    REQUIRE(ClickQuote(tsmc, Field::Bid));
    // The timer turns the page to its other tab without the user. The symbol of the page is then
    // 2317.TW, and the bar must stay with the order that was clicked.
    workspaces.GetActiveDoc()->GetRootWindow()->SendMessage(WM_TIMER);
    PumpMessages();
    REQUIRE(workspaces.GetCurrentSymbol() == "2317.TW");
    CHECK(Entered().prodId == tsmc);
}

TEST_CASE_FIXTURE(Desk, "the order bar follows from chart to chart, however quickly")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    const auto& view = dynamic_cast<const CPageViewWnd&>(*document.GetRootWindow());
    for (const int pane : {1, 2, 3}) {
        CPaneWnd& chart = *view.GetPaneFrameAt(pane)->GetActivePaneWnd();
        // Nothing is pumped between this click and the check, so the bar has to be up to date as
        // soon as Click returns.
        Click(chart);
        CString shown;
        REQUIRE(chart.GetSymbol(shown));
        CHECK(Entered().prodId == shown);
    }
}

TEST_CASE_FIXTURE(Desk, "the order bar follows to another list, and to another tab of the page")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\自選股報價", 0));
    PumpMessages();
    // The list has two symbols, and the bar takes the first.
    client->Frame().ShowListInActiveView({ListType::Symbols, "1504.TW,2317.TW"});
    CHECK(Entered().prodId == "1504.TW");

    client->Command(PageCommand::InsertBlankTab);
    PumpMessages();
    // Moves the bar to 2317.TW first. Otherwise it would still hold 1504.TW, and the return to the
    // first tab would prove nothing.
    REQUIRE(ClickQuote("2317.TW", Field::Last));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    document.GetRootWindow()->SendMessage(CMultiDocTabCtrl::WM_TAB_CHOSEN, 0);
    CHECK(Entered().prodId == "1504.TW");
}

TEST_CASE_FIXTURE(Desk, "beside a list that names no symbol, the order bar takes that of the chart")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    // The bar starts from another share, so that 2330.TW can come just from the page opened next.
    REQUIRE(ClickQuote("1504.TW", Field::Last));
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\即時選股", 0));
    CHECK(PumpUntil([&] { return Entered().prodId == tsmc; }));
}

TEST_CASE_FIXTURE(Desk, "an order that was begun stays behind its tab, too, when another share is chosen on the page")
{
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("3");
    REQUIRE(ClickText(OrderBar(), "期貨"));
    const auto other = CStockMgr2::GetNewStockKey("2317.TW");
    // doctest runs the test case from its beginning for each subcase, so both start with a fresh
    // order for 3 lots behind the futures tab.
    SUBCASE("by its name")
    {
        GetOrderEntry()->PriceToOrder(other->GetID());
    }
    SUBCASE("by one click on its price")
    {
        GetOrderEntry()->PassQuoteToOrder(other.get(), Field::Bid, OrderClick::Single);
    }
    // The other share neither opens the tab of the begun order nor enters the futures form. The
    // notice appears in the tab that is in front.
    CHECK(OrderBar().GetTrade() == TRADE_TYPE::Futures);
    CHECK(Entered().prodId.empty());
    CHECK(ShowsText(OrderBar(), "未換為 鴻海"));
    REQUIRE(ClickText(OrderBar(), "證券"));
    CHECK(std::pair(Entered().prodId, Entered().vol) == std::pair(CString(tsmc), 3000));
    REQUIRE(ClickText(OrderBar(), "期貨"));
    // This is the share of the order that was begun, so the click returns to it and keeps its 3
    // lots.
    ClickQuote(tsmc, Field::LimitDown);
    CHECK(Entered().vol == 3000);
    REQUIRE(ClickText(OrderBar(), "零股"));
    TypeText("2330");
    TypeQuantity("40");
    REQUIRE(ClickText(OrderBar(), "期貨"));
    // The click goes back to the share form used last: now the one for odd shares with its 40,
    // where before it was the one for lots with 3000.
    ClickQuote(tsmc, Field::Bid);
    CHECK(Entered().vol == 40);
}

TEST_CASE_FIXTURE(Desk, "an order that a halt has kept back stays when another share is chosen on the page")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("3");
    CEmbeddedServices::Shared()->Do("halt 2330.TW 1");
    const auto key = CStockMgr2::GetNewStockKey(tsmc);
    // The halt reaches the client with the quotes. Sending before it has arrived would let the
    // order through.
    REQUIRE(PumpUntil([&] { return key->GetQuote().state == TradingState::Halted; }));
    // The handler must be set before Send is clicked, because the click does not return while the
    // box is open. It posts IDOK, so the box closes after the checks in it are done.
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "暫停交易"));
        box.PostMessage(WM_COMMAND, IDOK);
    });
    Click(Control(FormControl::Send));
    CHECK(ShowsText(OrderBar(), "未送出"));
    GetOrderEntry()->PriceToOrder("2317.TW");
    CHECK(std::pair(Entered().prodId, Entered().vol) == std::pair(CString(tsmc), 3000));
}

TEST_CASE_FIXTURE(Desk, "who trades after the session goes on with it in the next share of the page")
{
    for (const auto& [tab, type] : {std::pair("零股", NyT_TT::OddAfterHours), {"證券", NyT_TT::FixedPrice}}) {
        REQUIRE(ClickText(OrderBar(), tab));
        GetOrderEntry()->PriceToOrder(tsmc);
        Choose(FormControl::TradeType, type);
        OrderBar().FocusSymbol();
        TypeText("2330");
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        PressKey('B', WithAlt);
        Click(Control(FormControl::Send));
        PumpMessages();
        // The future in the middle has no trading after the session of this kind. The form must
        // remember the trade type across it and give it to 2412.TW.
        for (const char* next : {"2317.TW", "FITXN*1.TF", "2412.TW"})
            GetOrderEntry()->PriceToOrder(next);
        CHECK(Entered().prodId == "2412.TW");
        CHECK(Entered().tradeType == type);
        // A price for odd shares sets its own trade type. In the second round this replaces the
        // fixed price that was carried along until here.
        ClickQuote("2412.TW", Field::OddLast);
        CHECK(Entered().tradeType == NyT_TT::OddAfterHours);
    }
}

TEST_CASE_FIXTURE(
    Desk, "a page leaves the form at odd shares, an ordinary price brings lots, and their quantity is typed anew")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    // Whatever the page shows in between, an emerging share, a warrant or a future, the next
    // ordinary share must find the form at odd shares again.
    for (const char* between : {"2330.TW", "FITXN*1.TF", "7801.TE", "030001.TW"}) {
        REQUIRE(ClickText(OrderBar(), "零股"));
        GetOrderEntry()->PriceToOrder(between);
        GetOrderEntry()->PriceToOrder("2317.TW");
        CHECK(Entered().IsOddLot());
    }
    PressKey('B', WithAlt);
    Click(Control(FormControl::Send));
    REQUIRE(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
    // Coming from futures, the share opens with whole lots, although the last order was for odd
    // shares.
    REQUIRE(ClickText(OrderBar(), "期貨"));
    GetOrderEntry()->PriceToOrder(tsmc);
    CHECK(Entered().tradeType == NyT_TT::WholeLots);

    for (const char* lots : {"1504.TW", "7801.TE", "030001.TW"}) {
        REQUIRE(ClickText(OrderBar(), "零股"));
        // The first press changes from odd shares to lots, and the second finds the form there
        // already. Neither may fill in a quantity: a number meant as shares would buy a thousand
        // times as much when read as lots.
        for (int press = 0; press < 2; ++press)
            REQUIRE(ClickQuote(lots, Field::Bid));
        CHECK(Entered().vol == 0);
        CHECK(Control(FormControl::Quantity).HasFocus());
        TypeText("30");
        CHECK(ShowsText(OrderBar(), "買進 30 張"));
        // Confirmation is switched off above, yet the first quantity after the change to lots must
        // be asked about. Esc declines, so the broker's count stays at 1.
        bool isAsked = false;
        WhenModal([&](CWnd& question) {
            isAsked = ShowsText(question, "30 張");
            PressKey(VK_ESCAPE);
        });
        PressKey(VK_RETURN);
        PressKey(VK_RETURN);
        CHECK(isAsked);
        CHECK(CountOrdersAtBroker() == 1);
    }

    // Abroad some shares are traded in lots: 0005.HK does not take over the quantity of AAPL.US.
    REQUIRE(ClickText(OrderBar(), "複委託"));
    REQUIRE(ClickQuote("AAPL.US", Field::Bid));
    REQUIRE(ClickQuote("0005.HK", Field::Bid));
    CHECK(Entered().vol == 0);
}

TEST_CASE_FIXTURE(Desk, "a page with an order bar of its own takes the orders while it is in front")
{
    CTradePaneManager& panes = Get().GetPaneManager();
    REQUIRE(client->Frame().ExecuteCommandString("module://23?1", 0));
    REQUIRE(PumpUntil([&] { return panes.GetPageBar() != nullptr; }));
    // The page brings its own bar, so the usual one is hidden. Clicked prices and typed codes must
    // go to the bar of the page.
    CHECK(!panes.IsShown(Bar::Order));
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(panes.GetPageBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);
    client->Frame().SetFocus();
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(panes.GetPageBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");
    // Another page without such a bar comes to the front, and the usual order bar has to appear
    // again.
    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(PumpUntil([&] { return panes.IsShown(Bar::Order); }));
}
