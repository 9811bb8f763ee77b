// The trade side of the main frame, in the whole client.
#include "trade/frame/TradeDesk.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "news/bar/NewsBarWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/bars/CommandBars.h"
#include "platform/controls/ComboBox.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/views/VeltView.h"
#include "trade/frame/views/ViewPrintout.h"
#include "trade/options/OptionPaneWnd.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"
#include "trade/queries/AccountQueryDlg.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "trade/reports/TradeReportDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/html/Browser.h"
#include "ui/tabs/MultiDocTabCtrl.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/bars/FormControls.h"

namespace {

using Bar = CTradePaneManager::Bar;

constexpr const char* tsmc = "2330.TW";

template <class Pane>
Pane* FindPane(CWnd& window)
{
    auto* pane = dynamic_cast<Pane*>(&window);
    for (const HWND child : window.GetChildren())
        pane = pane ? pane : FindPane<Pane>(*CWnd::FromHandle(child));
    return pane;
}

struct Desk {
    CTradeDesk& Get() const { return *client->Frame().GetTradeDesk(); }
    CTradeBar& OrderBar() const { return *Get().GetPaneManager().GetOrderBar(); }
    COrder Entered() const { return OrderBar().GetActiveTradeDlgInterface()->GetOrder(); }
    CWnd& Control(int id) const
    {
        return *dynamic_cast<CWnd&>(*OrderBar().GetActiveTradeDlgInterface()).GetDlgItem(id);
    }

    static bool ClickQuote(cstr id, int field)
    {
        return GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(id).get(), field, FALSE);
    }

    void TypeQuantity(cstr text) const
    {
        Control(FormControl::Quantity).SetFocus();
        PressKey('A', WithControl);
        TypeText(text);
    }

    void Choose(int listId, int code) const
    {
        auto& list = dynamic_cast<CComboBox&>(Control(listId));
        list.SetCurSel(list.FindItemData(code));
        list.SendControlEvent(CBN_SELCHANGE);
    }

    COptionPaneWnd& OpenOptionTable(int onlyField) const
    {
        REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\台指選擇權報價", 0));
        REQUIRE(PumpUntil([&] { return FindPane<COptionPaneWnd>(client->Frame()) != nullptr; }));
        COptionPaneWnd& pane = *FindPane<COptionPaneWnd>(client->Frame());
        COptionModeData settings = pane.Settings();
        settings.m_titleID = {onlyField};
        pane.ApplyModeData(&settings);
        return pane;
    }

    // An emerging stock, whose list can be set to one account
    void PutOnList(cstr accountId) const
    {
        COrder order{.bs = NyT_BS::Buy, .price = 1, .vol = 1000, .prodId = "7801.TE", .accountId = accountId};
        order.dealType = NyT_DEAL::Emerging;
        order.tradeType = NyT_TT::Emerging;
        REQUIRE(Get().HandOverOrders({&order}));
    }

    CViewTradeM& ListFirstAccount() const
    {
        auto* list = FindPane<CViewTradeM>(*Get().GetTradeWorkView().GetActiveView());
        REQUIRE(list);
        auto& accounts = static_cast<CComboBox&>(*list->GetDlgItem(CViewTradeM::AccountList));
        accounts.SetCurSel(1);
        accounts.SendControlEvent(CBN_SELCHANGE);
        return *list;
    }

    CFreshDataFolder folder;
    std::optional<CTestClient> client{std::in_place};
};

void TabTo(cstr button)
{
    const auto isThere = [&] { return CWnd::GetFocus()->GetWindowText() == button; };
    REQUIRE(PumpUntil([&] { return isThere() || (PressKey(VK_TAB), isThere()); }));  // grey while an answer is awaited
}

}  // namespace

TEST_CASE_FIXTURE(Desk, "a click on a quote fills the order bar as the user has it set")
{
    const auto key = CStockMgr2::GetNewStockKey(tsmc);
    CTPSettingType& market = *DealMgr()->GetTradeSetting()->GetTPSettingType(NyT_DEAL::Securities);
    const struct {
        int field, direction;
        char side;
    } cases[] = {
        {Field::Bid, CTPSettingType::SameSide, NyT_BS::Buy},       {Field::Ask, CTPSettingType::SameSide, NyT_BS::Sell},
        {Field::LimitUp, CTPSettingType::OtherSide, NyT_BS::Sell},  // keeps the side
        {Field::Ask, CTPSettingType::OtherSide, NyT_BS::Buy},      {Field::Bid, CTPSettingType::NoSide, NyT_BS::None},
    };
    for (const auto& c : cases) {
        INFO(c.field, " ", c.direction);
        market.clickDirection = c.direction;
        REQUIRE(ClickQuote(tsmc, c.field));
        CHECK(Entered().bs == c.side);
        CHECK(Entered().price == key->PriceToDouble(key->GetField(c.field)));
    }
    CHECK(!ClickQuote(tsmc, Field::Time));
    CHECK(!ClickQuote("TSE.TW", Field::Last));

    client->Command(TradeCommand::ToggleOrderBar);
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Last));
    CHECK(OrderBar().IsWindowVisible());
    CHECK(Entered().dealType == NyT_DEAL::Futures);
    CHECK(!Entered().prodId.Contains("*"));
    CHECK(CountOrdersAtBroker() == 0);
}

TEST_CASE_FIXTURE(Desk, "a click on a quote brings the order bar out from under the trade book and the order folder")
{
    const std::pair<UINT, TradeWindowKind> windows[] = {{TradeCommand::OpenBook, TradeWindowKind::Book},
                                                        {TradeCommand::OpenOrderFolder, TradeWindowKind::OrderFolder}};
    for (const auto& [command, kind] : windows) {
        client->Command(command);
        CWnd& window = *CTradeWindows::Find(kind)->GetWindow();
        window.MoveWindow(OrderBar().GetWindowRect());
        REQUIRE(ClickQuote(tsmc, Field::Bid));
        CHECK(PumpUntil([&] { return !window.GetWindowRect().Intersects(OrderBar().GetWindowRect()); }));
    }
}

TEST_CASE_FIXTURE(Desk, "two main windows keep their accounts, and what belongs to neither means the one used last")
{
    LogInAs("several");
    client->Command(FrameCommand::NewQuoteFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    const auto reports = [&](int frame) { return FindPane<CTradeReportPaneImpl>(client->Frame(frame)); };
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    const CString accounts[] = {"SIM0-0000003", "SIM0-0000004"};
    for (const int frame : {0, 1})
        REQUIRE(reports(frame)->ShowAccount(accounts[frame]));

    for (const int frame : {0, 1}) {
        client->Frame(frame).SetForegroundWindow();
        REQUIRE(ClickQuote(tsmc, Field::LimitDown));
        const auto& form = *client->Frame(frame).GetTradeDesk()->GetPaneManager().GetOrderBar();
        COrder order = form.GetActiveTradeDlgInterface()->GetOrder();
        CHECK(order.prodId == tsmc);
        order.accountId = accounts[frame];
        order.bs = NyT_BS::Buy;
        order.vol = 1000;
        CMainFrame& window = client->Frame(frame);
        REQUIRE(window.GetTradeDesk()->GetOrderEntry().SendOrders(
                    *COrderGate::Admit(window, {&order}, AUTH_OPTION::New, {}))
                == 1);
        const auto sentAt = std::chrono::steady_clock::now();
        REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() - sentAt > std::chrono::milliseconds(1500); }));
        for (const int shown : {0, 1})
            CHECK(reports(shown)->GetSelectedAccount()->accountId == accounts[shown]);
    }
}

TEST_CASE_FIXTURE(Desk, "the order bar of another user begins with the symbol of the page")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    client->Enter("2317");
    PumpMessages();
    REQUIRE(Entered().prodId == "2317.TW");
    TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), "somebody else");
    Get().FollowAccounts(DealMgr()->GetActServiceTSID(), TradeAccounts::Others);
    CHECK(Entered().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "a click on a quote takes the price that it was aimed at")
{
    const auto bidNow = [] {
        const auto key = CStockMgr2::GetNewStockKey(tsmc);
        return key->PriceToDouble(key->GetField(Field::Bid));
    };
    const double aimedAt = bidNow();
    REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(tsmc).get(), Field::Bid, TRUE));
    const auto pressedAt = std::chrono::steady_clock::now();
    CEmbeddedServices::Shared()->Do(fmt::format("price {} {}", tsmc, aimedAt + 20));
    REQUIRE(PumpUntil([&] { return bidNow() != aimedAt; }));
    for (const int wait : {0, 5000}) {  // for the next picture
        const CSeenPicture seen(pressedAt, pressedAt + std::chrono::milliseconds(wait));
        REQUIRE(ClickQuote(tsmc, Field::Bid));
        CHECK(Entered().price == aimedAt);
    }
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(Entered().price == bidNow());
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
    constexpr WPARAM symbolRotation = 2;
    quotes->SendMessage(WM_TIMER, symbolRotation);
    PumpMessages();
    REQUIRE(quotes->GetStockKey()->GetID() != share);
    CHECK(Entered().prodId == share);

    for (const int flags : {int{CWorkspaces::OPEN_BY_ITSELF}, 0}) {
        GetOrderEntry()->PriceToOrder("1504.TW");
        REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", flags));
        PumpMessages();
        CHECK((Entered().prodId == "1504.TW") == (flags != 0));
    }
}

TEST_CASE_FIXTURE(Desk, "a page that shows a continuous contract leaves what was entered for its month")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    TypeQuantity("3");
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
    for (const bool isShown : {true, false}) {
        if (!isShown)
            client->Command(TradeCommand::ToggleOrderBar);
        REQUIRE(GetOrderEntry()->OpenOrderEntry(OrderCommand::PreparedForBar, &sale));
        document.SetModifiedLevel(Modified::Settings);
        document.SetModifiedLevel(0);
        PumpMessages();
        CHECK(Entered().prodId == "1504.TW");
    }

    Control(FormControl::Symbol).SetFocus();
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
    const auto type = [&](cstr code) {
        client->Frame().SetFocus();
        TypeText(code);
    };
    type("2330");  // and no Enter
    PressKey('S', WithAlt);
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString("2330.TW"), char{NyT_BS::Sell}));
    for (const auto& [code, id] : {std::pair("1504", "1504.TW"), {"MXFD5", "FIMTX04.TF"}, {"2317", "2317.TW"}}) {
        type(code);
        Click(Control(Buy));
        CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString(id), char{NyT_BS::Buy}));
    }
    for (const auto& [code, id, field] :
         {std::tuple("1504", "1504.TW", Price), {"2330", "2330.TW", Quantity}, {"MXFD5", "FIMTX04.TF", Price}}) {
        type(code);
        Click(Control(field));
        CHECK(Entered().prodId == id);
        CHECK(Control(field).HasFocus());
    }
    // What stood there before the press was for another product.
    for (const char* code : {"2317", "1504"}) {
        PressKey('B', WithAlt);
        type(code);
        Click(Control(Send));
        PumpMessages();
        CHECK(CountOrdersAtBroker() == 0);
        CHECK(Entered().prodId == CString(code) + ".TW");
        CHECK(Entered().bs == NyT_BS::None);
    }

    // An order that was typed stays for its side, and says so.
    TypeQuantity("3");
    client->Frame().SetFocus();
    client->Enter("2317");
    PumpMessages();
    CHECK(ShowsText(OrderBar(), "未換為 鴻海"));
    PressKey('B', WithAlt);
    CHECK(std::tuple(Entered().prodId, Entered().vol, Entered().bs) == std::tuple("1504.TW", 3000, NyT_BS::Buy));
}

TEST_CASE_FIXTURE(Desk, "after an order the page that the user opens next brings its share")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Symbol).SetFocus();
    for (const char* entry : {"1504", "b", "53", "1", ""}) {
        TypeText(entry);
        PressKey(VK_RETURN);
    }
    REQUIRE(CountOrdersAtBroker() == 1);
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    PumpMessages();
    Click(Control(FormControl::Buy));
    CHECK(Entered().prodId == client->Frame().GetWorkspaces().GetCurrentSymbol());
    CHECK(Entered().prodId != "1504.TW");
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Desk, "while an order waits for its answer no other main window sends the same")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    client->Command(FrameCommand::NewQuoteFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    std::vector<CTradeBar*> bars;
    for (const int frame : {0, 1}) {
        bars.push_back(client->Frame(frame).GetTradeDesk()->GetPaneManager().GetOrderBar());
        REQUIRE(bars.back()->ShowOrder(Trading::AboveTheAsk()));
    }
    const auto send = [&](int frame) {
        auto& form = dynamic_cast<CWnd&>(*bars[frame]->GetActiveTradeDlgInterface());
        form.SendMessage(WM_COMMAND, FormControl::Send);
    };
    CEmbeddedServices::Shared()->Do("delay order 500");
    PostCall(bars[0]->m_hWnd, [&] { send(0); });
    send(1);  // lies in front: its order needs no question
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(ShowsText(*bars[0], "剛送出相同的委託"));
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
    for (const char* code : {"1504", "2317", "2317"}) {
        client->Frame().SetFocus();
        client->Enter(code);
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
    const struct {
        const char *tab, *code, *otherTab, *onPage, *then;
    } cases[] = {
        {"證券", "2330", "零股", "2317.TW", "2317.TW"},    {"零股", "2317", "證券", "1504.TW", "1504.TW"},
        {"證券", "2330", "期貨", "FITXN*1.TF", "2330.TW"},  // without its terms
        {"證券", "2330", "興櫃", "7801.TE", "2330.TW"},    {"期貨", "MXFD5", "零股", "2317.TW", "FIMTX04.TF"},
    };
    for (const auto& c : cases) {
        for (const bool isSent : {true, false}) {
            INFO(std::string(c.tab), " ", std::string(c.otherTab), " ", isSent);
            REQUIRE(ClickText(OrderBar(), c.tab));
            PressKey(VK_ESCAPE);
            TypeText(c.code);
            PressKey(VK_RETURN);
            PressKey('B', WithAlt);
            TypeQuantity("2");
            const COrder order = Entered();
            const int before = CountOrdersAtBroker();
            if (isSent)
                Click(Control(FormControl::Send));
            CHECK(CountOrdersAtBroker() == before + isSent);
            REQUIRE(ClickText(OrderBar(), c.otherTab));
            GetOrderEntry()->PriceToOrder(c.onPage);
            REQUIRE(ClickText(OrderBar(), c.tab));
            CHECK(Entered().prodId == (isSent ? CString(c.then) : order.prodId));
            CHECK(Entered().bs == (isSent ? NyT_BS::None : NyT_BS::Buy));
            CHECK(ShowsText(OrderBar(), "未換為") != isSent);
        }
    }

    // Not to a page that turns by itself, but to a code that is entered behind another tab.
    REQUIRE(ClickText(OrderBar(), "證券"));
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    Click(Control(FormControl::Send));
    REQUIRE(ClickText(OrderBar(), "零股"));
    GetOrderEntry()->FollowPage(client->Frame(), {"2454.TW", SymbolChange::By::Program});
    REQUIRE(ClickText(OrderBar(), "證券"));
    CHECK(std::pair(Entered().prodId, Entered().bs) == std::pair(CString(tsmc), char{NyT_BS::Buy}));
    GetOrderEntry()->FollowPage(client->Frame(), {"2412.TW", SymbolChange::By::Program});
    CHECK(Entered().prodId == tsmc);
    REQUIRE(ClickText(OrderBar(), "零股"));
    Click(Control(FormControl::Buy));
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
    const auto changeList = [&](cstr first) {
        CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
        REQUIRE(lists.ReplaceSymbolList(lists.GetLists()[lists.GetDefaultListIdx()].id, 0, first));
        lists.SaveSymbolList();
        PumpMessages();
        CString shown;
        REQUIRE((chart.GetSymbol(shown) && shown == first));
    };
    changeList("2603.TW");
    COrder sale = Entered();
    sale.prodId = tsmc;
    sale.bs = NyT_BS::Sell;
    REQUIRE(dynamic_cast<IPageOrderEntry&>(form).TakeOrder(sale));
    changeList("1504.TW");
    CHECK(ShowsText(form, "台積電"));
    CHECK(!ShowsText(form, "東元"));
}

TEST_CASE_FIXTURE(Desk, "the command for shares brings their order form, also from futures on the same page")
{
    constexpr UINT shares = GroupKind::FirstId + GroupKind::Securities;
    client->Command(shares);
    CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    REQUIRE(bar.ChangeTrade(TRADE_TYPE::Futures));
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
    const auto pane = [&]() -> CPaneFrame& {
        const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
        return *dynamic_cast<CPageViewWnd&>(*document.GetRootWindow()).GetPaneFrameAt(0);
    };
    const auto show = [&](cstr symbol) {
        pane().SwitchMode(PaneMode::KChart);
        Click(pane(), {60, 60});
        REQUIRE(workspaces.ShowSymbol(symbol));
        PumpMessages();
    };
    workspaces.NewPage({});
    show(tsmc);
    client->Command(PageCommand::InsertBlankTab);
    show("2317.TW");
    client->Command(PageCommand::NextPage);
    CHECK(Entered().prodId == tsmc);

    REQUIRE(ClickQuote(tsmc, Field::Bid));
    client->Command(TradeCommand::ToggleOrderBar);
    client->Command(PageCommand::NextPage);
    client->Command(TradeCommand::ToggleOrderBar);
    CHECK(Entered().prodId == "2317.TW");
    client->Command(PageCommand::NextPage);

    REQUIRE(pane().InsertTabsAfter(0, {CPageData::MakeEmptyPane()->tabs[0]}));
    show("1504.TW");
    pane().SendMessage(CMultiDocTabCtrl::WM_TAB_CHOSEN, 0);
    PumpMessages();
    CHECK(Entered().prodId == tsmc);

    REQUIRE(ClickQuote(tsmc, Field::Bid));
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
        Click(chart);
        CString shown;
        REQUIRE(chart.GetSymbol(shown));
        CHECK(Entered().prodId == shown);
    }
}

TEST_CASE_FIXTURE(Desk, "the order bar's prices take the colours that the user has for a rise and a fall")
{
    const ScopedValue scheme(GetSysParam().UpDownColors, SysParamValues::UpDownScheme::GreenUp);
    OrderBar().SendMessageToDescendants(WM_COLOR_SET_CHANGED);
    const auto limit = FindPaintedText(OrderBar(), CStockMgr2::GetNewStockKey(tsmc)->GetFieldText(Field::LimitUp));
    REQUIRE(limit);
    CHECK(limit->color == GetTheme().down);
}

TEST_CASE_FIXTURE(Desk, "the order bar follows to another list, and to another tab of the page")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\自選股報價", 0));
    PumpMessages();
    client->Frame().ShowListInActiveView({ListType::Symbols, "1504.TW,2317.TW"});
    CHECK(Entered().prodId == "1504.TW");

    client->Command(PageCommand::InsertBlankTab);
    PumpMessages();
    REQUIRE(ClickQuote("2317.TW", Field::Last));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    document.GetRootWindow()->SendMessage(CMultiDocTabCtrl::WM_TAB_CHOSEN, 0);
    CHECK(Entered().prodId == "1504.TW");
}

TEST_CASE_FIXTURE(Desk, "beside a list that names no symbol, the order bar takes that of the chart")
{
    DealMgr()->GetTradeSetting()->priceToOrder = true;
    REQUIRE(ClickQuote("1504.TW", Field::Last));
    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\即時選股", 0));
    CHECK(PumpUntil([&] { return Entered().prodId == tsmc; }));
}

TEST_CASE_FIXTURE(Desk, "a click on an odd-share price in the quote table makes no order for whole lots")
{
    REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(tsmc).get(), Field::OddLast, FALSE,
                                              IOrderEntry::bySettings, IOrderEntry::asOddSurfaceIsSet));
    CHECK(Entered().IsOddLot());
}

TEST_CASE_FIXTURE(Desk, "a theoretical price in the option table comes to the bar as shown, but on the grid")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::TheoreticalPrice);
    auto& calls = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_CALL_GRID));
    const auto shown = [&] {
        return pane.GetTable().GetComputedValue(pane.GetTopRow(), OptionSide::Call, Field::TheoreticalPrice);
    };
    REQUIRE(PumpUntil([&] { return shown().has_value(); }));

    const CStockKey& call = *pane.GetTable().GetRecord(pane.GetTopRow(), OptionSide::Call);
    CEmbeddedServices::Shared()->Do(fmt::format("price {} 5", call.GetID()));
    REQUIRE(PumpUntil([&] { return call.PriceToDouble(call.GetField(Field::Last)) == 5; }));
    Click(calls, calls.GetCellRect(0, 0).CenterPoint());
    const int price = call.PriceFromDouble(Entered().price);
    CHECK(std::abs(Entered().price - *shown()) <= call.PriceToDouble(call.FindSpread(price)) / 2);
    CHECK(call.CheckUpperPrice(price) == price);

    const auto pressedAt = std::chrono::steady_clock::now();
    CEmbeddedServices::Shared()->Do(fmt::format("price {} 9000", pane.GetTable().GetSpot()->GetID()));
    REQUIRE(PumpUntil([&] { return shown() && std::abs(*shown() - Entered().price) > 100; }));
    const CSeenPicture seen(pressedAt, pressedAt);
    GridNotify again{.row = 0, .column = 0};
    calls.SendNotification(CGrid::ROW_DBLCLK, &again.hdr);
    CHECK(call.PriceFromDouble(Entered().price) == price);  // what he aimed at
}

TEST_CASE_FIXTURE(Desk, "one click on a price in the option table fills the order bar, and the table keeps the keys")
{
    COptionPaneWnd& pane = OpenOptionTable(Field::Ask);
    auto& calls = dynamic_cast<COptGrid&>(*pane.GetDlgItem(COptionPaneWnd::ID_CALL_GRID));
    const CStockKey& call = *pane.GetTable().GetRecord(pane.GetTopRow(), OptionSide::Call);
    REQUIRE(PumpUntil([&] { return call.GetField(Field::Ask) > 0; }));
    Click(calls, calls.GetCellRect(0, 0).CenterPoint());
    CHECK(std::pair(Entered().prodId, Entered().price)
          == std::pair(call.GetID(), call.PriceToDouble(call.GetField(Field::Ask))));
    CHECK(Entered().bs != NyT_BS::None);
    CHECK(pane.HasFocus());
}

TEST_CASE_FIXTURE(Desk, "the title tells whether reports are pushed")
{
    const auto shows = [&](cstr state) {
        return PumpUntil([&] { return client->Frame().GetWindowText().Contains("[主動回報 : " + state); });
    };
    CHECK(shows("已連線"));
    CEmbeddedServices::Shared()->Do("line off");
    CHECK(shows("連線中"));
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(shows("已連線"));
}

TEST_CASE_FIXTURE(Desk, "a new price keeps the other terms, and a double click on the button sends once")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("3");
    Choose(FormControl::Credit, NyT_OT::Margin);
    ClickQuote(tsmc, Field::LimitDown);
    CHECK(Entered().vol == 3000);
    CHECK(Entered().orderType == NyT_OT::Margin);
    DoubleClick(Control(FormControl::Send), {5, 5});
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() > 0; }));
    PumpMessages();
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Desk, "what was chosen before the side stays when a price of the same share is clicked on")
{
    GetOrderEntry()->PriceToOrder(tsmc);
    Choose(FormControl::Credit, NyT_OT::Short);
    Choose(FormControl::Condition, NyT_COND::ImmediateOrCancel);
    TypeQuantity("3");
    for (int press = 0; press < 2; ++press) {
        ClickQuote(tsmc, Field::Ask);
        CHECK(Entered().bs == NyT_BS::Sell);
        CHECK(Entered().orderType == NyT_OT::Short);
        CHECK(Entered().cond == NyT_COND::ImmediateOrCancel);
        CHECK(Entered().vol == 3000);
    }
    ClickQuote(tsmc, Field::Bid);  // another order
    CHECK(Entered().orderType == NyT_OT::Cash);
    CHECK(Entered().vol == 1000);

    Choose(FormControl::TradeType, NyT_TT::FixedPrice);
    ClickQuote(tsmc, Field::LimitDown);
    CHECK(Entered().price > 0);  // which he wants now

    for (const char* product : {"FITXN*1.TF", "7801.TE", "AAPL.US", "0005.HK"}) {
        INFO(product);
        GetOrderEntry()->PriceToOrder(product);
        if (Control(FormControl::Quantity).GetParent()->GetDlgItem(FormControl::Offset))
            Choose(FormControl::Offset, NyT_OFFSET::Close);
        TypeQuantity("3");
        const COrder before = Entered();
        for (int press = 0; press < 2; ++press)
            ClickQuote(product, Field::Bid);
        CHECK(Entered().bs == NyT_BS::Buy);
        CHECK(Entered().offset == before.offset);
        CHECK(Entered().vol == 3 * Entered().GetVolUnit());
    }
}

TEST_CASE_FIXTURE(Desk, "an order that was begun stays behind its tab, too, when the page goes on to another share")
{
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("3");
    REQUIRE(ClickText(OrderBar(), "期貨"));
    GetOrderEntry()->PriceToOrder("2317.TW");
    CHECK(Entered().prodId == tsmc);
    CHECK(Entered().vol == 3000);
    CHECK(ShowsText(OrderBar(), "未換為 鴻海"));
    REQUIRE(ClickText(OrderBar(), "期貨"));
    ClickQuote(tsmc, Field::LimitDown);
    CHECK(Entered().vol == 3000);
    REQUIRE(ClickText(OrderBar(), "零股"));
    TypeText("2330");
    TypeQuantity("40");
    REQUIRE(ClickText(OrderBar(), "期貨"));
    ClickQuote(tsmc, Field::Bid);
    CHECK(Entered().vol == 40);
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
        for (const char* next : {"2317.TW", "FITXN*1.TF", "2412.TW"})
            GetOrderEntry()->PriceToOrder(next);
        CHECK(Entered().prodId == "2412.TW");
        CHECK(Entered().tradeType == type);
        ClickQuote("2412.TW", Field::OddLast);
        CHECK(Entered().tradeType == NyT_TT::OddAfterHours);
    }
}

TEST_CASE_FIXTURE(Desk, "an order that was begun in odd shares gets its price from a click, and never becomes lots")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    REQUIRE(ClickText(OrderBar(), "零股"));
    GetOrderEntry()->PriceToOrder(tsmc);
    SUBCASE("with its side")
    {
        OrderBar().FocusSymbol();
        TypeText("2330");
        PressKey(VK_RETURN);
        PressKey('B', WithAlt);
    }
    SUBCASE("without one") {}
    TypeQuantity("40");
    for (const int surface : {CTradePriceSetting::ByQuote, CTradePriceSetting::AlwaysSecurities}) {
        DealMgr()->GetTradeSetting()->oddSurface = surface;
        for (const int field : {Field::Bid, Field::LimitDown}) {
            const auto key = CStockMgr2::GetNewStockKey(tsmc);
            REQUIRE(GetOrderEntry()->PassQuoteToOrder(key.get(), field, FALSE, IOrderEntry::bySettings,
                                                      IOrderEntry::asOddSurfaceIsSet));
            CHECK(Entered().price == key->PriceToDouble(key->GetField(field)));
            CHECK(Entered().IsOddLot());
            CHECK(Entered().vol == 40);
        }
    }
    Click(Control(FormControl::Send));
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() == 1; }));
    ClickQuote(tsmc, Field::Bid);
    CHECK(Entered().vol == 40);
    for (const char* next : {tsmc, "2317.TW"}) {
        ClickQuote(next, Field::Ask);
        CHECK(Entered().IsOddLot());
    }

    CMenu menu;
    Get().GetOrderEntry().AppendOrderItems(menu, *CStockMgr2::GetNewStockKey(tsmc));
    GetOrderEntry()->OpenOrderEntry(OrderCommand::SellLots, nullptr);
    CHECK(!Entered().IsOddLot());  // he has said so
}

TEST_CASE_FIXTURE(Desk, "a session that the server begins anew takes no digit from an order that is being typed")
{
    const auto typeMeanwhile = [](CTradeBar& bar) {
        CWnd& quantity = *dynamic_cast<CWnd&>(*bar.GetActiveTradeDlgInterface()).GetDlgItem(FormControl::Quantity);
        quantity.SetFocus();
        PressKey('A', WithControl);
        TypeText("1");
        DoRelogin();
        REQUIRE(PumpUntil(IsSessionLive));
        TypeText("5");
        CHECK(quantity.GetWindowText() == "15");
    };
    typeMeanwhile(OrderBar());
    REQUIRE(Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query));
    typeMeanwhile(*Get().GetTradeWorkView().GetTradeBar());

    REQUIRE(client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔下單", 0));
    const CvelDoc& document = *dynamic_cast<CvelView&>(*client->Frame().GetActiveWorkView()).GetDocument();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    typeMeanwhile(*FindPane<CTradeBar>(*FindQuickReportPane(page, false)));
}

TEST_CASE_FIXTURE(Desk, "the bar hears of an order that got no answer also when the server begins a session anew")
{
    using namespace std::chrono_literals;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
    REQUIRE(ClickQuote(tsmc, Field::LimitDown));
    Click(Control(FormControl::Buy));
    CEmbeddedServices::Shared()->Do("order drop");
    Click(Control(FormControl::Send));
    CEmbeddedServices::Shared()->Do("delay login 1000");
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(PumpUntil([&] { return ShowsText(OrderBar(), "委託成功"); }));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Desk, "who is choosing an account gets the one that he has marked, also when the session begins anew")
{
    LogInAs("several");
    auto& accounts = dynamic_cast<CComboBox&>(Control(FormControl::Account));
    accounts.SetFocus();
    accounts.ShowDropDown();
    PressKey(VK_END);
    const int marked = accounts.GetCurSel();
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    PumpMessages();
    CHECK(accounts.GetCurSel() == marked);
    PressKey(VK_RETURN);
    CHECK(Entered().accountId == "SIM0-0000004");
}

TEST_CASE_FIXTURE(Desk, "the trade views stay as they are when their user's session begins anew, and go with him")
{
    LogInAs("several");
    const char* second = "SIM0-0000004";
    OrderArray orders;
    std::vector<COrder> sent(60, {.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = second});
    for (COrder& order : sent) {
        order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
        orders.push_back(&order);
    }
    DealMgr()->SendOrder(orders, AUTH_OPTION::New, nullptr, nullptr, nullptr, TRUE);

    constexpr int holdingsTab = 1, ordersTab = 2, fillsTab = 3;
    const auto view = [&](int tab) {
        return FindPane<CAccountViewDlg>(*Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, tab}));
    };
    const auto accounts = [&] {
        CString ids;
        for (const int tab : {holdingsTab, fillsTab, ordersTab})
            ids += view(tab)->GetSelectedAccount()->accountId.Right(1);
        return ids;
    };
    for (const int tab : {holdingsTab, fillsTab, ordersTab})
        REQUIRE(view(tab)->ShowAccount(second));
    client->Command(TradeCommand::OpenBook);
    const CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();

    const auto report = [&]() -> CAuthMatchReportCtrl& {
        return dynamic_cast<CTradeReportPaneImpl&>(*view(ordersTab)).GetReport(ReportSide::Orders);
    };
    REQUIRE(PumpUntil([&] { return report().GetRowCount() == 60; }));
    report().SetFocusedRow(report().GetRow(55));
    const int top = report().GetTopIndex();
    REQUIRE(top > 0);
    const CString chosen = report().GetOrder(report().GetFocusedRow())->orderKey;
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    PumpMessages();
    CHECK(accounts() == "444");
    REQUIRE(report().GetFocusedRow());
    CHECK(report().GetOrder(report().GetFocusedRow())->orderKey == chosen);
    CHECK(report().GetTopIndex() == top);
    CHECK(book.IsWindowVisible());

    CEmbeddedServices::Shared()->Do("login 3 1");
    DoRelogin();
    CHECK(PumpUntil([&] { return !book.IsWindowVisible(); }));
    CHECK(!view(ordersTab)->GetSelectedAccount());
    LogInAs("several");
    CHECK(accounts() == "444");
    LogInAs("demo");
    CHECK(accounts() == "111");
    LogInAs("several");
    CHECK(accounts() == "333");
}

TEST_CASE_FIXTURE(Desk, "a trade view that is made anew shows the account that its user chose there, else his default")
{
    TradeViewLocation location;
    int accountList = 0;
    SUBCASE("holdings")
    {
        location = {GroupKind::FirstId + GroupKind::SecuritiesAccounts, 0};
        accountList = CAccountQueryDlg::IDC_ACCOUNT;
    }
    SUBCASE("orders")
    {
        location = {GroupKind::FirstId + GroupKind::Securities, 2};
        accountList = CTradeReportPaneImpl::IDC_ACCOUNT;
    }
    const auto open = [&]() -> CAccountViewDlg& { return *FindPane<CAccountViewDlg>(*Get().OpenTradeView(location)); };
    const auto shownAfterOthers = [&] {
        Get().OpenTradeView(GroupKind::Derivatives, TradeViewKind::Query);
        return open().GetSelectedAccount()->accountId;
    };
    const CString first = "SIM0-0000003", second = "SIM0-0000004";
    LogInAs("several");
    CHECK(shownAfterOthers() == first);
    auto& accounts = *open().GetDlgItemAs<CComboBox>(accountList);
    accounts.SetCurSel(1);
    accounts.SendControlEvent(CBN_SELCHANGE);
    CHECK(shownAfterOthers() == second);
    CHECK(DealMgr()->GetLastAccount(AccountKind::Securities).empty());  // that of the order forms

    LogInAs("demo");
    LogInAs("several");
    CHECK(shownAfterOthers() == first);
    GetAccountMgr().SetDefAccount("S", second);
    CHECK(shownAfterOthers() == second);
}

TEST_CASE_FIXTURE(Desk, "an order's history tells of a fill while it is open")
{
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = "SIM0-0000001"};
    order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
    DealMgr()->SendOrder({&order}, AUTH_OPTION::New, nullptr, nullptr, nullptr, TRUE);
    std::optional<NyTP_QUERYORDER_RECORD> record;
    REQUIRE(PumpUntil([&] { return (record = COrderUtil::FindRecord(order)).has_value(); }));
    WhenModal([&](CWnd& dialog) {
        CHECK(!ShowsText(dialog, "成交"));
        CEmbeddedServices::Shared()->Do(fmt::format("price {} {}", tsmc, order.price));
        CHECK(PumpUntil([&] { return ShowsText(dialog, "成交"); }));
        PressKey(VK_ESCAPE);
    });
    velTradeViewOpenDetail(&client->Frame(), *record);
}

TEST_CASE_FIXTURE(Desk,
                  "who trades odd shares goes on with them; where lots come in their place he types the quantity anew")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    for (const char* between : {"2330.TW", "FITXN*1.TF", "7801.TE", "030001.TW"}) {
        REQUIRE(ClickText(OrderBar(), "零股"));
        GetOrderEntry()->PriceToOrder(between);
        GetOrderEntry()->PriceToOrder("2317.TW");
        CHECK(Entered().IsOddLot());
    }

    REQUIRE(ClickText(OrderBar(), "零股"));
    REQUIRE(ClickQuote("1504.TW", Field::Bid));
    CHECK(Entered().IsOddLot());
    for (const char* lots : {"7801.TE", "030001.TW"}) {
        REQUIRE(ClickText(OrderBar(), "零股"));
        for (int press = 0; press < 2; ++press)
            REQUIRE(ClickQuote(lots, Field::Bid));
        CHECK(Entered().vol == 0);
        CHECK(Control(FormControl::Quantity).HasFocus());
        TypeText("30");
        CHECK(ShowsText(OrderBar(), "買進 30 張"));
        bool isAsked = false;
        WhenModal([&](CWnd& question) {
            isAsked = ShowsText(question, "30 張");
            PressKey(VK_ESCAPE);
        });
        PressKey(VK_RETURN);
        PressKey(VK_RETURN);
        CHECK(isAsked);
        CHECK(CountOrdersAtBroker() == 0);
    }

    // Abroad some shares come in lots.
    REQUIRE(ClickText(OrderBar(), "複委託"));
    REQUIRE(ClickQuote("AAPL.US", Field::Bid));
    REQUIRE(ClickQuote("0005.HK", Field::Bid));
    CHECK(Entered().vol == 0);
}

TEST_CASE_FIXTURE(Desk,
                  "an order brings up the report bar, not under the pointer, and leaves the page that it came from")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    if (Get().GetPaneManager().IsShown(Bar::Report))
        client->Command(TradeCommand::ToggleReportBar);
    const CView* page = client->Frame().GetActiveWorkView();
    ClickQuote(tsmc, Field::Bid);
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(false);
    SetCursorPos(0, 0);
    WhenModal([](CWnd&) { PressKey(VK_ESCAPE); });
    Control(FormControl::Send).SetFocus();
    PressKey(VK_SPACE);
    PumpMessages();
    CHECK(!Get().GetPaneManager().IsShown(Bar::Report));

    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Send).SetFocus();
    PressKey(VK_SPACE);
    CHECK(PumpUntil([&] { return Get().GetPaneManager().IsShown(Bar::Report); }));
    client->Command(TradeCommand::ToggleReportBar);
    ClickQuote("2317.TW", Field::Bid);
    const CRect place = Control(FormControl::Send).GetWindowRect();
    Click(Control(FormControl::Send));
    REQUIRE(PumpUntil([&] { return CountOrdersAtBroker() == 2; }));
    PumpMessages();
    CHECK(Control(FormControl::Send).GetWindowRect() == place);
    CHECK(Get().GetPaneManager().GetUnseenReports() == 1);
    client->Command(TradeCommand::ToggleReportBar);
    CHECK(Get().GetPaneManager().GetUnseenReports() == 0);
    CHECK(!Get().IsInTradeWorkspace());
    CHECK(client->Frame().GetActiveWorkView() == page);
}

TEST_CASE_FIXTURE(Desk, "who ends the program while an order waits for its answer still gets it")
{
    CEmbeddedServices::Shared()->Do("delay order 1000");
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = tsmc, .accountId = "SIM0-0000001"};
    order.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = tsmc});
    PostCall([] { CFrameMgr::Get()->CloseAllFrames(); });
    SendTradeOrders(*COrderGate::Admit(client->Frame(), {&order}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt),
                    nullptr);
    CHECK(order.sendState == SendState::Accepted);
    CHECK(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
}

TEST_CASE_FIXTURE(Desk, "too many odd shares go as several orders only when the user has it so")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::OddLast);
    TypeQuantity("2100");
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 0);
    DealMgr()->GetTradeSetting()->splitsOddLots = true;
    CTradeSafeSetting& safety = DealMgr()->GetTradeSetting()->safety;
    safety.stockMask = CTradeSafeSetting::MaxAmount;
    safety.maxAmount = 110;  // 萬元: enough for each of them alone
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 0);
    CHECK(ShowsText(OrderBar(), "每筆委託股票金額不大於 110 萬元"));
    safety.stockMask = 0;
    Click(Control(FormControl::Send));
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Desk, "a look at another trade view doesn't turn odd shares into lots")
{
    const auto open = [this](int group) { client->Command(GroupKind::FirstId + group); };
    GetOrderEntry()->OpenTradeViewBySpec("F::2:6");
    open(GroupKind::Securities);
    CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    REQUIRE(bar.ChangeTrade(TRADE_TYPE::OddShares));
    for (const int group : {GroupKind::Derivatives, GroupKind::SecuritiesAccounts, GroupKind::Securities})
        open(group);
    CHECK(bar.GetTrade() == TRADE_TYPE::OddShares);
}

TEST_CASE_FIXTURE(Desk, "the trade work-space puts the bars aside, and a page brings them back")
{
    const CString bars = client->Frame().GetCommandBars()->SaveBarState();
    GetOrderEntry()->OpenTradeViewBySpec("F::2:6");
    CVeltView& view = Get().GetTradeWorkView();
    CHECK(view.IsWindowVisible());
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Options);
    CHECK(!Get().GetPaneManager().IsShown(Bar::Order));

    client->Command(GroupKind::FirstId + GroupKind::Securities);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Securities);
    client->Command(GroupKind::FirstId + GroupKind::DerivativesAccounts);
    CHECK(view.GetTradeBar()->GetTrade() == TRADE_TYPE::Options);

    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(client->Frame().GetCurWorkspace() == 0);
    CHECK(!view.IsWindowVisible());
    CHECK(Get().GetPaneManager().IsShown(Bar::Order));
    CHECK(client->Frame().GetCommandBars()->SaveBarState() == bars);
}

TEST_CASE_FIXTURE(Desk, "the floating report bar keeps a tall and a wide size")
{
    const auto shape = [&](UINT edge) {
        client->Command(edge);
        client->Command(TradeCommand::ReportBarFloats);
        for (const HWND handle : CWnd::GetTopLevelWindows()) {
            if (const auto* bar = dynamic_cast<CTradeReportDlg*>(CWnd::FromHandle(handle));
                bar && bar->IsWindowVisible())
                return bar->GetWindowRect().Size();
        }
        return CSize();
    };
    Get().GetPaneManager().ShowBar(Bar::Report, true);
    const CSize tall = shape(TradeCommand::ReportBarLeft), wide = shape(TradeCommand::ReportBarLeft + 3);
    CHECK(tall.cx < tall.cy);
    CHECK(wide.cx > wide.cy);
    CHECK(shape(TradeCommand::ReportBarLeft) == tall);
}

TEST_CASE_FIXTURE(Desk, "a code that is typed in the trade work-space goes into its order bar, also from a report")
{
    client->Command(TradeCommand::ShowTradeWorkspace);
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    const CTradeBar& bar = *Get().GetTradeWorkView().GetTradeBar();
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");

    CViewBase* view = Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query);
    REQUIRE(view);
    REQUIRE(view->TakeKeys());
    TypeText("2330");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);

    view->GetDescendantWindow(CTradeReportPane::IDC_ACCOUNT)->SetFocus();
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "an order is put on the list of several, and sent from there, by keys alone")
{
    const auto press = [](cstr button) {
        TabTo(button);
        PressKey(VK_RETURN);
    };
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Control(FormControl::Symbol).SetFocus();
    PressKey('4', WithAlt);
    REQUIRE(Get().IsInTradeWorkspace());
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    TypeText("2317");
    PressKey(VK_RETURN);
    PressKey('B', WithAlt);
    press("加入多筆");
    const CTradeViewHost& views = Get().GetTradeWorkView();
    const int list = views.GetChosenTab();
    PressKey(VK_NEXT, WithControl);
    for (int turns = 0; views.GetChosenTab() != list && turns < 20; ++turns)  // also past the folder's own tabs
        PressKey(VK_NEXT, WithControl);
    press("確認送出 (1)");
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
}

TEST_CASE_FIXTURE(Desk, "an order sent from the list of several is then shown among those of its account")
{
    LogInAs("several");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    COrder order = Trading::AboveTheAsk();
    order.accountId = "SIM0-0000004";
    REQUIRE(Get().HandOverOrders({&order}));
    CVeltView& view = Get().GetTradeWorkView();
    Click(*view.GetDescendantWindow(CViewTradeM::SendTicked));
    const auto findReport = [&] { return FindPane<CTradeReportPaneImpl>(*view.GetActiveView()); };
    REQUIRE(PumpUntil(findReport));
    CHECK(findReport()->GetSelectedAccount()->accountId == order.accountId);
}

TEST_CASE_FIXTURE(Desk, "orders of another account that come back into the list just before a press aren't sent by it")
{
    LogInAs("several");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    PutOnList("SIM0-0000004");
    CViewTradeM& list = ListFirstAccount();
    std::this_thread::sleep_for(CSeenPicture::timeToAim);

    const auto press = [this](CSeenPicture::Time seen, int wait) {
        const CSeenPicture picture(seen, seen + std::chrono::milliseconds(wait));
        Click(*Get().GetTradeWorkView().GetDescendantWindow(CViewTradeM::SendTicked));
    };
    const auto before = std::chrono::steady_clock::now();
    PutOnList("SIM0-0000003");
    const auto added = std::chrono::steady_clock::now();
    press(before, 200);
    REQUIRE(list.GetRows().size() == 2);
    CHECK(std::ranges::none_of(list.GetRows(), &COrderRow::IsLocked));
    WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
    press(added, 800);
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 2; }));
}

TEST_CASE_FIXTURE(Desk, "an order file takes the place of the orders that are listed, and of no other account's")
{
    LogInAs("several");
    PutOnList("SIM0-0000003");
    PutOnList("SIM0-0000004");
    CViewTradeM& list = ListFirstAccount();
    const Path file = folder.GetPath() / "orders.xml";
    REQUIRE(list.ExportOrders(file));
    REQUIRE(list.ImportOrders(file));
    std::vector<CString> accounts;
    for (const COrderRow* row : list.GetRows())
        accounts.push_back(row->GetOrder().accountId);
    CHECK(accounts == std::vector<CString>{"SIM0-0000004", "SIM0-0000003"});

    REQUIRE(list.ExportOrders(file));  // with those of both
    ListFirstAccount();
    REQUIRE(list.ImportOrders(file));
    CHECK(list.GetRows().size() == 2);

    std::string text = *ReadFile(file);
    text.replace(text.find("7801.TE"), 7, "9999.TE");
    REQUIRE(WriteFileAtomically(file, text));
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "無法交易"));
        PressKey(VK_ESCAPE);
    });
    REQUIRE(list.ImportOrders(file));
    CHECK(list.GetRows().size() == 1);
}

TEST_CASE_FIXTURE(Desk, "the trade book and the order folder open with the keys where the user goes on")
{
    client->Command(TradeCommand::OpenBook);
    CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
    CHECK(book.IsChild(CWnd::GetFocus()));
    TabTo("查詢");

    DealMgr()->GetTradeSetting()->priceToOrder = true;
    const CString below = Entered().prodId;
    client->Command(TradeCommand::OpenOrderFolder);
    TypeText("2317");
    PressKey(VK_RETURN);
    CWnd& folder = *CTradeWindows::Find(TradeWindowKind::OrderFolder)->GetWindow();
    CHECK(ShowsText(folder, "鴻海"));
    REQUIRE(FindPane<CXTPReportControl>(folder));
    FindPane<CXTPReportControl>(folder)->SetFocus();
    TypeText("1504");
    PressKey(VK_RETURN);
    CHECK(ShowsText(folder, "東元"));
    PumpMessages();
    CHECK(Entered().prodId == below);
}

TEST_CASE_FIXTURE(Desk, "a code that is typed after a press on a button of the report bar goes to the page")
{
    CTradeReportPane* reports = FindPane<CTradeReportPane>(client->Frame());
    REQUIRE(reports);
    Click(*reports->GetDlgItem(CTradeReportPane::IDC_QUERY));
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(Entered().prodId == "2317.TW");
}

TEST_CASE_FIXTURE(Desk, "the headlines make way for the trade work-space, and are not forgotten there")
{
    constexpr UINT toggleNewsBar = 6253;
    const auto isShown = [&] { return client->Frame().GetDlgItem(CNewsBarWnd::ID)->IsWindowVisible(); };
    client->Command(toggleNewsBar);
    client->Command(TradeCommand::ShowTradeWorkspace);
    CHECK(!isShown());
    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(isShown());
    client->Command(TradeCommand::ShowTradeWorkspace);
    client.emplace();
    CHECK(isShown());
}

TEST_CASE_FIXTURE(Desk, "an order of another market brings that market's views under the bar")
{
    client->Command(GroupKind::FirstId + GroupKind::Securities);
    CVeltView& view = Get().GetTradeWorkView();
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(view.GetGroupKind() == GroupKind::Securities);
    CHECK(view.GetTradeBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);
}

TEST_CASE_FIXTURE(
    Desk, "the trade work-space turns to its orders with the answer, or tells of it where the hand has moved on")
{
    constexpr int holdings = 1;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    const CViewBase* list = Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, holdings});
    REQUIRE(list);
    CVeltView& view = Get().GetTradeWorkView();
    const int orders = view.GetViewLocation(TradeViewKind::Query)->viewIndex;
    CWnd& form = dynamic_cast<CWnd&>(*view.GetTradeBar()->GetActiveTradeDlgInterface());
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    SUBCASE("")
    {
        Click(*form.GetDlgItem(FormControl::Send));
        CHECK(PumpUntil([&] { return view.GetChosenTab() == orders; }));
        CHECK(view.GetMainTab()->GetItemNews(orders) == 0);
    }
    SUBCASE("")
    {
        CEmbeddedServices::Shared()->Do("delay order 200");
        const std::function<void()> meanwhile = [&] {
            OrdersUnderWay().IsAnyUnderWay() ? MoveMouse(*list, {20, 90}) : PostCall(meanwhile);
        };
        PostCall(meanwhile);
        Click(*form.GetDlgItem(FormControl::Send));
        REQUIRE(PumpUntil([&] { return view.GetMainTab()->GetItemNews(orders) == 1; }));
        PumpMessages();
        CHECK(view.GetChosenTab() == holdings);
        Click(*view.GetMainTab(), view.GetMainTab()->GetItemRect(orders).CenterPoint());
        CHECK(view.GetMainTab()->GetItemNews(orders) == 0);
    }
}

TEST_CASE_FIXTURE(Desk, "who has sent one order of several keeps the buttons for the others under the pointer")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    COrder first = Trading::AboveTheAsk(), second = first;
    REQUIRE(Get().HandOverOrders({&first, &second}));
    CVeltView& view = Get().GetTradeWorkView();
    REQUIRE(ClickText(view, "送出"));
    REQUIRE(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
    REQUIRE(ClickText(view, "全部市價"));
    const auto pressed = std::chrono::steady_clock::now();
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() - pressed > std::chrono::milliseconds(1500); }));
    Click(*view.GetDescendantWindow(CViewTradeM::SendTicked));
    CHECK(PumpUntil([] { return CountOrdersAtBroker() == 2; }));
}

TEST_CASE_FIXTURE(Desk, "an order from another window leaves what is being entered in the trade work-space")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    client->Command(GroupKind::FirstId + GroupKind::Derivatives);
    const CVeltView& view = Get().GetTradeWorkView();
    REQUIRE(ClickQuote("FITXN*1.TF", Field::Bid));
    const CTradeBar& bar = *view.GetTradeBar();
    const COrder entered = bar.GetActiveTradeDlgInterface()->GetOrder();

    COrder share = Trading::AboveTheAsk();
    REQUIRE(Get().GetOrderEntry().SendOrders(*COrderGate::Admit(client->Frame(), {&share}, AUTH_OPTION::New, {})) == 1);
    CHECK(PumpUntil([&] { return view.GetGroupKind() == GroupKind::Securities; }));
    CHECK(bar.GetTrade() == TRADE_TYPE::Futures);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == entered.prodId);
}

TEST_CASE_FIXTURE(Desk, "an order of another market is told of on that market's button, where the hand has moved on")
{
    const CViewBase* list = Get().OpenTradeView(GroupKind::Derivatives, TradeViewKind::Query);
    REQUIRE(list);
    CVeltView& view = Get().GetTradeWorkView();
    MoveMouse(*list, {20, 90});
    Get().ShowOrdersAfter({Trading::AboveTheAsk(), Trading::AboveTheAsk()});
    PumpMessages();
    CHECK(view.GetGroupKind() == GroupKind::Derivatives);
    CHECK(ShowsText(view, "●2"));
    REQUIRE(view.SwitchGroup(GroupKind::Securities, 1));
    CHECK(view.GetMainTab()->GetItemNews(view.GetViewLocation(TradeViewKind::Query)->viewIndex) == 2);
}

TEST_CASE_FIXTURE(Desk, "the trade work-space prints the day's orders as text, without ticks and buttons")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    ClickQuote(tsmc, Field::Bid);
    TypeQuantity("7");
    Click(Control(FormControl::Send));
    CViewBase* view = Get().OpenTradeView(GroupKind::Securities, TradeViewKind::Query);
    REQUIRE(view);
    REQUIRE(PumpUntil([&] { return CViewPrintout::HasRows(*view); }));
    const PrintedTable table = CViewPrintout(*view, "委託回報").GetTables().at(0);
    REQUIRE(table.rows.size() == 1);
    CHECK(table.title.starts_with("委託回報"));
    CHECK(table.title.Contains("SIM0-0000001"));
    CHECK(std::ranges::any_of(table.rows[0], [](const auto& cell) { return cell.text.Contains("台積電"); }));
    CHECK(std::ranges::none_of(table.columns, [](const auto& column) { return column.head.empty(); }));

    bool wasPreviewed = false;
    WhenModal([&](CWnd& preview) {
        KeepPicture(preview, "orders-preview");
        wasPreviewed = true;
        PressKey(VK_ESCAPE);
    });
    client->Command(PageCommand::PrintPreview);
    CHECK(wasPreviewed);

    view = Get().OpenTradeView({GroupKind::FirstId + GroupKind::Securities, 1});
    REQUIRE(PumpUntil([&] { return CViewPrintout::HasRows(*view); }));
    const PrintedTable holdings = CViewPrintout(*view, "").GetTables().at(0);
    CHECK(std::ranges::count(holdings.columns, CString("融資今餘"), &PrintedTable::Column::head) == 1);
}

TEST_CASE_FIXTURE(Desk, "a logout closes the browser windows with the user's own pages, and no others")
{
    constexpr UINT brokersStartPage = 6499;
    REQUIRE(IEBrowser("http://127.0.0.1:1/"));
    const HWND general = HandleOf(TopmostShownWindow());
    client->Command(brokersStartPage);
    const HWND personal = HandleOf(TopmostShownWindow());
    REQUIRE(personal != general);
    Logout();
    CHECK(PumpUntil([&] { return !IsWindow(personal); }));
    CHECK(IsWindow(general));
}

TEST_CASE_FIXTURE(Desk, "a page with an order bar of its own takes the orders while it is in front")
{
    CTradePaneManager& panes = Get().GetPaneManager();
    REQUIRE(client->Frame().ExecuteCommandString("module://23?1", 0));
    REQUIRE(PumpUntil([&] { return panes.GetPageBar() != nullptr; }));
    CHECK(!panes.IsShown(Bar::Order));
    REQUIRE(ClickQuote(tsmc, Field::Bid));
    CHECK(panes.GetPageBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == tsmc);
    client->Frame().SetFocus();
    TypeText("2317");
    PressKey(VK_RETURN);
    CHECK(panes.GetPageBar()->GetActiveTradeDlgInterface()->GetOrder().prodId == "2317.TW");
    client->Frame().OpenSymbolPage(tsmc, SymbolPage::Trend);
    CHECK(PumpUntil([&] { return panes.IsShown(Bar::Order); }));
}

TEST_CASE_FIXTURE(Desk, "places of the bars and the last group survive a restart from the trade work-space")
{
    client->Command(TradeCommand::OrderBarTop);
    client->Command(TradeCommand::ToggleReportBar);
    client->Command(GroupKind::FirstId + GroupKind::Derivatives);
    client.emplace();
    CHECK(OrderBar().IsWindowVisible());
    CHECK(OrderBar().GetWindowRect().bottom <= client->Frame().GetMDIClient()->GetWindowRect().top);
    CHECK(!Get().GetPaneManager().IsShown(Bar::Report));
    client->Command(TradeCommand::ShowTradeWorkspace);
    CHECK(Get().GetTradeWorkView().GetGroupKind() == GroupKind::Derivatives);
}

TEST_CASE_FIXTURE(
    Desk, "with settings by account each user has his own places of the bars, and style and columns of the reports")
{
    const auto report = [&](ReportSide side) -> CAuthMatchReportCtrl& {
        return FindPane<CTradeReportPane>(client->Frame())->GetReport(side);
    };
    const auto showsFills = [&] { return report(ReportSide::Fills).IsWindowVisible(); };
    const auto secondColumn = [&] { return report(ReportSide::Orders).GetColumnSpans()[1].column->GetItemIndex(); };
    const auto hasOrdersOnTop = [&] {
        return OrderBar().GetWindowRect().bottom <= client->Frame().GetMDIClient()->GetWindowRect().top;
    };
    for (cstr user : {"demo", "demo2"})
        KeepSettingsByAccount(true, user);
    Get().GetPaneManager().ShowBar(Bar::Report, true);
    LogInAs("demo");
    client->Command(TradeCommand::OrderBarTop);
    REQUIRE_FALSE(showsFills());
    FindPane<CTradeReportPane>(client->Frame())->SendMessage(WM_COMMAND, CTradeReportPane::IDC_STYLE);
    REQUIRE(showsFills());
    const int usual = secondColumn();
    const std::vector<ColumnSpan> spans = report(ReportSide::Orders).GetColumnSpans();
    const int moved = spans[3].column->GetItemIndex();
    Drag(report(ReportSide::Orders), {spans[3].left + 20, 10}, {spans[1].left + 10, 10});
    REQUIRE(secondColumn() == moved);
    LogInAs("demo2");
    CHECK(PumpUntil([&] { return !showsFills(); }));
    CHECK(secondColumn() == usual);
    CHECK_FALSE(hasOrdersOnTop());
    LogInAs("demo");
    CHECK(PumpUntil(showsFills));
    CHECK(hasOrdersOnTop());
    CHECK(secondColumn() == moved);
}

TEST_CASE_FIXTURE(Desk, "a limit on the amount is checked when it is set, and counts a market order at the day's limit")
{
    constexpr int amountRule = 1217, amountField = 1122;
    const double limitUp = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitUp, .prodId = tsmc});
    const int justBelow = static_cast<int>(limitUp * 1000 - 1) / CTradeSafeSetting::amountUnit;
    WhenModal([&](CWnd& sheet) {
        CWnd& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        Click(*page.GetDlgItem(amountRule));
        WhenModal([](CWnd& box) {
            CHECK(ShowsText(box, "股票金額不得為0"));
            box.PostMessage(WM_COMMAND, IDOK);
        });
        sheet.SendMessage(WM_COMMAND, IDOK);
        page.SetDlgItemText(amountField, std::to_string(justBelow));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(TradeCommand::SafetySettings);

    const CTradeSafeSetting safety = CTradePriceSetting::Load(DealMgr()->GetTradeSettingFile()).safety;
    COrder order{.bs = NyT_BS::Buy, .price = COrderUtil::GetFitPrice(tsmc, NyT_BS::Buy), .vol = 1000, .prodId = tsmc};
    CHECK(safety.Allows(order));
    order.priceType = NyT_PT::Market;
    CHECK(!safety.Allows(order));
}

TEST_CASE_FIXTURE(Desk,
                  "a stock that is typed as never ordered is not ordered, also when it was not added by the button")
{
    constexpr int excludedRule = 1220, editExcluded = 1101, excludedField = 1121;
    WhenModal([&](CWnd& sheet) {
        CWnd& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        Click(*page.GetDlgItem(excludedRule));
        WhenModal([&](CWnd& dialog) {
            dialog.SetDlgItemText(excludedField, "2330");
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
        Click(*page.GetDlgItem(editExcluded));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(TradeCommand::SafetySettings);
    CHECK(DealMgr()->GetTradeSetting()->safety.excludedProducts == std::vector<CString>{tsmc});
}

TEST_CASE_FIXTURE(Desk, "what the trade settings sheet changes counts only after OK")
{
    constexpr int personalPage = 2, clearAll = 1216;
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    for (const auto& [button, word] : {std::pair(IDCANCEL, 0x0400), {IDOK, 0x1702}}) {
        WhenModal([&, button = button](CWnd& window) {
            auto& sheet = dynamic_cast<CPropertySheet&>(window);
            sheet.SetActivePage(personalPage);
            Click(*sheet.GetActivePage()->GetDlgItem(clearAll));
            sheet.PostMessage(WM_COMMAND, button);
        });
        client->Command(TradeCommand::TradeSettings);
        CHECK(DealMgr()->GetTradeSetting()->afterSecurities == word);
    }
}

TEST_CASE_FIXTURE(Desk, "trade settings that cannot be saved say so")
{
    const Path file = DealMgr()->GetTradeSettingFile();
    std::filesystem::remove(file);
    std::filesystem::create_directories(file / "in the way");
    bool wasTold = false;
    WhenModal([&](CWnd& sheet) {
        sheet.PostMessage(WM_COMMAND, IDOK);
        WhenModal([&](CWnd& box) {
            wasTold = ShowsText(box, "無法儲存設定");
            box.PostMessage(WM_COMMAND, IDOK);
        });
    });
    client->Command(TradeCommand::TradeSettings);
    CHECK(wasTold);
}
