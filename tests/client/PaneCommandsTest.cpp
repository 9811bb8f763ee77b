// Commands of panes: what they change in the user's data, and which pages they open.
#include "app/commands/PaneCommands.h"
#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/symbols/SymbolText.h"
#include "market/StockMgr.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/lists/SymbolListMgr.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/dialogs/DialogIds.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"
#include "trade/reports/QuickReportModeData.h"

TEST_CASE("panes add to the user's lists and take from them, and the file says so")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const CListID mine(ListType::User, "mine");
    REQUIRE(lists.AddSymbolList(mine.GetID(), "Mine", "2330.TW,2317.TW,2454.TW"));
    lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
    const auto stored = [&] {
        lists.UpdateVELSymbolList();
        return lists.GetSymbolListIDs(mine.GetID());
    };
    const auto confirm = [&](UINT command) {
        WhenModal([](CWnd& dialog) { dialog.SendMessage(WM_COMMAND, dialog.GetDlgItem(IDYES) ? IDYES : IDOK); });
        client.Command(command);
    };

    client.Frame().ShowListInActiveView(mine);
    CQuotePaneWnd& table = *FindShown<CQuotePaneWnd>(client.Frame()).at(0);
    REQUIRE(ClickText(table, "鴻海"));
    confirm(CQuotePaneWnd::ID_DELETE_SYMBOL);
    CHECK(stored() == "2330.TW,2454.TW");

    constexpr std::pair<const char*, SymbolPage> pages[] = {{"2603.TW", SymbolPage::Trend},
                                                            {"2609.TW", SymbolPage::Technical}};
    for (const auto& [symbol, page] : pages) {
        REQUIRE(client.Frame().OpenSymbolPage(fmt::format("{}|{}", symbol, mine.ToString()), page));
        confirm(PaneCommand::AddToListByKey);
    }
    CHECK(stored() == "2330.TW,2454.TW,2603.TW,2609.TW");
}

TEST_CASE("the symbol of a row goes into a list and gets an alert by the row's menu, where rows come by themselves")
{
    constexpr const char *addToList = "加入自選商品組合", *setAlert = "警示設定", *price = "99999";
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    CEmbeddedServices::Shared()->Do("step 300");  // time for some trades, alerts and signals
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const CString list = lists.GetLists().at(lists.GetDefaultListIdx()).id;
    REQUIRE(lists.SetEntries(list, {}));
    auto& page = dynamic_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    for (const int mode : {PaneMode::Monitor, PaneMode::Signal, PaneMode::Sector}) {
        INFO(GetModeName(mode));
        REQUIRE(page.GetActivePaneFrame()->SwitchMode(mode));
        CPaneWnd& pane = *page.GetActivePaneFrame()->GetActivePaneWnd();
        const auto findRow = [&]() -> std::optional<PaintedText> {
            for (const PaintedText& text : GetPaintedTexts(pane)) {
                const CString symbol = ResolveSymbolText(text.text).value_or("");
                if (!std::isdigit(text.text[0]) && !symbol.empty() && !symbol.starts_with("AL"))
                    return text;
            }
            return std::nullopt;
        };
        for (const char* entry : {addToList, setAlert}) {
            REQUIRE(PumpUntil([&] { return findRow().has_value(); }));
            // the symbol whose menu is open; another row may have moved under the pointer before the click
            CString symbol;
            WhenModal([&](CWnd& menu) {
                CHECK(pane.GetSymbol(symbol));
                WhenModal([&](CWnd& dialog) {
                    if (entry == setAlert)
                        TypeText(price);
                    dialog.PostMessage(WM_COMMAND, IDOK);
                });
                const std::vector<PaintedText> entries = GetPaintedTexts(menu);
                const auto found = std::ranges::find_if(
                    entries, [&](const PaintedText& text) { return text.text.starts_with(entry); });
                REQUIRE(found != entries.end());
                Click(menu, found->rect.CenterPoint());
            });
            RightClick(pane, findRow()->rect.CenterPoint());
            PumpMessages();
            lists.UpdateVELSymbolList();
            if (entry == setAlert)
                CHECK(GetAlertMgr()->GetAlertPrices(symbol).size() == 1);
            else
                CHECK(std::ranges::count(lists.FindList(list)->entries, symbol) == 1);
        }
    }
}

TEST_CASE("the buttons for the previous and next share step a quote table's row, as far as it goes")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Frame().ShowListInActiveView({ListType::Symbols, "1504.TW,2317.TW"});
    CQuotePaneWnd& table = *FindShown<CQuotePaneWnd>(client.Frame()).at(0);
    REQUIRE(ClickText(table, "1504"));
    const auto offers = [&](UINT command) { return client.Frame().IsCommandEnabled(command) != FALSE; };
    const auto shown = [&] { return client.Frame().GetWorkspaces().GetCurrentSymbol(); };
    CHECK_FALSE(offers(PaneCommand::PreviousSymbol));
    REQUIRE(offers(PaneCommand::NextSymbol));
    client.Command(PaneCommand::NextSymbol);
    CHECK(shown() == "2317.TW");
    CHECK_FALSE(offers(PaneCommand::NextSymbol));
    client.Command(PaneCommand::PreviousSymbol);
    CHECK(shown() == "1504.TW");
}

TEST_CASE("the keys for trend and technical page open those of the symbol, from each kind of page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto url = [&] { return client.Frame().GetWorkspaces().GetActiveDoc()->GetPageUrl().GetUrl(); };
    for (const char* page : {"page://[PELM.RCFILE]\\個股分析?2603.TW;PaneTab,0", "module://7?2603.TW"}) {
        INFO(CString(page));
        for (const auto& [key, tab] : {std::pair(VK_F7, "PaneTab,0"), std::pair(VK_F8, "PaneTab,1")}) {
            REQUIRE(client.Frame().ExecuteCommandString(page, 0));
            client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow()->SetFocus();
            PressKey(key);
            CHECK(url().ends_with(tab));
        }
    }
}

TEST_CASE("a dragged border goes back with Ctrl+Z, and a changed built-in page with the button of its panes")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto page = [&]() -> CPageViewWnd& {
        return dynamic_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    };
    const auto fontSize = [&] { return page().GetActivePaneWnd()->GetActiveModeData()->m_font.GetSize(); };
    const int factorySize = fontSize();
    client.Command(CFontSize::ID_FONT_LARGER);
    REQUIRE(fontSize() > factorySize);
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDYES); });
    client.Command(PaneCommand::RestoreSystemPageFromBar);
    CHECK(fontSize() == factorySize);

    client.Command(FrameCommand::CopyToNewPage);
    const auto firstPane = [&] { return page().GetPaneFrameAt(0)->GetRectInParent(); };
    const CRect before = firstPane();
    const CPoint border(before.right + 1, before.CenterPoint().y);
    Drag(page(), border, border - CSize(90, 0));
    CHECK(firstPane().right < before.right);
    page().SetFocus();
    PressKey('Z', WithControl);
    CHECK(firstPane() == before);
}

TEST_CASE("the menu of an order form in a page sets whom it follows, and opens its safety settings")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    auto& page = dynamic_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    REQUIRE(page.GetActivePaneFrame()->SwitchMode(PaneMode::QuickReport));
    CPaneWnd& pane = *page.GetActivePaneWnd();
    CQuickReportModeData settings;
    settings.SetLayout(QuickLayout::OrderEntry);
    pane.ApplyModeData(&settings);
    PumpMessages();

    const CPoint besideFields = pane.GetClientRect().BottomRight() - CSize(4, 4);
    WhenModal([](CWnd& menu) {
        REQUIRE(ClickText(menu, "同步商品"));
        REQUIRE(ClickText(*TopmostShownWindow(), "只同步交易"));
    });
    RightClick(pane, besideFields);
    CHECK(pane.GetSettings<CQuickReportModeData>().GetMiniSyncType() == MiniSync::TradeOnly);

    bool showsSafety = false;
    WhenModal([&](CWnd& menu) {
        WhenModal([&](CWnd& dialog) {
            showsSafety = dialog.GetWindowText().Contains("保險");
            dialog.PostMessage(WM_COMMAND, IDCANCEL);
        });
        REQUIRE(ClickText(menu, "保險設定..."));
    });
    RightClick(pane, besideFields);
    PumpMessages();
    CHECK(showsSafety);
}

TEST_CASE("the company's page goes on to the next share of the list that it came from")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const CListID mine(ListType::User, "mine");
    REQUIRE(lists.AddSymbolList(mine.GetID(), "Mine", "2330.TW,2317.TW,2454.TW"));
    const CString table = "page://[PELM.RCFILE]\\自選股報價?2330.TW|" + mine.ToString();
    const auto shown = [&] { return client.Frame().GetWorkspaces().GetCurrentSymbol(); };
    for (const char* entry :
         {"module://7?;PG,[PELM.MENUSYMBOL]", "http-F10://[PELM.HTMLSERVER]/a?@symbolid=[PELM.MENUSYMBOL]"}) {
        CAPTURE(entry);
        REQUIRE(client.Frame().ExecuteCommandString(table, 0));
        PumpMessages();
        client.Frame().GetCommandStrings().ExecuteFromMenu(entry);
        for (const auto& [command, symbol] :
             {std::pair(PaneCommand::NextSymbol, "2317.TW"), std::pair(PaneCommand::NextSymbol, "2454.TW"),
              std::pair(PaneCommand::PreviousSymbol, "2317.TW")}) {
            client.Command(command);
            CHECK(shown() == symbol);
        }
    }
}
