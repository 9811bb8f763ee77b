/*
 * Drives the running client the way a user does, by keys, clicks, menu entries and links, and
 * compares what the page title, the page address, the symbol box and the order bar say afterwards.
 * The cases share a fixture that starts a client on a fresh data folder and gives short ways to
 * open pages and to read those places. A case acts, lets the message queue run, and then reads;
 * where a result may come later, it polls with PumpUntil. Handlers for menus and dialogs are
 * registered before the action that opens them, because a modal loop holds up the caller until it
 * ends.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/trade/logic/StockMgr2.h"
#include "pages/config/Bookmarks.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/bars/CommandBars.h"
#include "platform/bars/ControlComboBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/core/Files.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/report/ReportControl.h"
#include "platform/windows/WindowPicture.h"
#include "services/Session.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"

using namespace FrameCommand;

namespace {

// Fixture of the cases below. doctest builds a new one for each run of a case, and also for each
// pass through a case with subcases, so pages, favourites and toggled bars do not leak from one
// run into the next.
struct Client {
    CString Title() { return frame.GetWorkspaces().GetActiveDoc()->GetTitle(); }
    CString Address() { return frame.GetWorkspaces().GetActiveDoc()->GetUrlToComeBack(); }

    // Opens a menu of the menu bar, and clicks through the entries in `path`.
    void Choose(std::vector<CString> path)
    {
        // The handler must be in place before the click on the menu bar, since the open menu runs
        // its own loop inside that click. It skips the first entry, which the click itself takes:
        // for {"綜合", "系統設定", "通訊狀態"} the bar gets "綜合" and the handler clicks the other two.
        WhenModal([path](CWnd&) {
            for (cstr entry : path | std::views::drop(1)) {
                // The topmost window is looked up anew for each entry, because a click can open a
                // submenu above the menu before it.
                if (!ClickText(*TopmostShownWindow(), entry)) {
                    // FAIL_CHECK records the failure without throwing, so that the Alt key below
                    // can still end the menu. An exception would leave from inside the menu's
                    // loop.
                    FAIL_CHECK("no entry ", entry);
                    return PressKey(VK_MENU);
                }
            }
        });
        REQUIRE(ClickText(*frame.GetCommandBars()->GetMenuBar(), path.front()));
        PumpMessages();
    }

    // Opens a page with panes of these window types side by side. The first pane is the active one.
    std::vector<CPaneFrame*> OpenOwnPage(const std::vector<int>& modes)
    {
        // Two modes give two columns, and another number gives three, so callers pass two or three
        // modes. The frames belong to the page; the returned pointers are good as long as it keeps
        // them.
        frame.GetWorkspaces().NewPage({});
        client.Command(modes.size() == 2 ? PageCommand::SplitTwoColumns : PageCommand::SplitThreeColumns);
        auto& page = dynamic_cast<CPageViewWnd&>(*frame.GetWorkspaces().GetActiveDoc()->GetRootWindow());
        std::vector<CPaneFrame*> panes;
        // The argument is evaluated before the element is added, so the size of the vector is the
        // index of the next pane: 0, then 1, then 2.
        for (const int mode : modes)
            panes.emplace_back(page.GetPaneFrameAt(static_cast<int>(panes.size())))->SwitchMode(mode);
        page.ActivateWindowFrame(panes[0]);
        PumpMessages();
        return panes;
    }

    // GetSymbolBox(false) gives null where no box is in sight, so this is for cases that have left
    // one open.
    CString InBox() const { return frame.GetBars().GetSymbolBox(false)->GetEditText(); }
    CString InOrderBar() const
    {
        // The order carries the code with its market, as "2330.TW", while the box shows the bare
        // "2330". Comparisons between the two have to add the suffix.
        const CTradeBar& bar = *frame.GetTradeDesk()->GetPaneManager().GetOrderBar();
        return bar.GetActiveTradeDlgInterface()->GetOrder().prodId;
    }

    // The order of these members matters: the folder is there before the client starts and goes
    // after it has ended, and the frame is taken from the finished client.
    CFreshDataFolder folder;
    CTestClient client;
    CMainFrame& frame = client.Frame();
};

}  // namespace

TEST_CASE_FIXTURE(Client, "codes, names and page numbers are typed anywhere, with or without a box in sight")
{
    // The UINT casts give the braced list one element type, without which the loop over it would
    // not compile.
    for (const UINT change : {UINT{PageCommand::Refresh}, UINT{ToggleGeneralBar}, UINT{PlainFullScreen}}) {
        CAPTURE(change);
        // Nothing is undone between the rounds, so the changes add up: the last round types with
        // the effects of all three commands in force.
        client.Command(change);
        client.Enter("2");
        CHECK(Title() == "自選報價");
        client.Enter("2330");
        CHECK(Title() == "個股分析");
        CHECK(Address().Contains("2330.TW"));
        client.Enter("鴻海");
        CHECK(Address().Contains("2317.TW"));
    }
}

TEST_CASE_FIXTURE(Client, "a code that was only typed gives way to the page's as soon as the user is back there")
{
    client.Enter("2330");
    // The window that has the focus after the code was entered is the page to which the user
    // returns below.
    CWnd* const page = CWnd::GetFocus();
    const CVELSymbolEditComboBox& box = *frame.GetBars().GetSymbolBox(false);
    for (const char* typed : {"2317", "2308"}) {
        TypeText(typed);
        // This proves that the typed code has reached the box. Without it the wait below could
        // succeed at once, on a box that had shown "2330" all along.
        REQUIRE(box.GetEditText() == typed);
        page->SetFocus();
        CHECK(PumpUntil([&] { return box.GetEditText() == "2330"; }));
    }
}

TEST_CASE_FIXTURE(Client, "the box names the share on which the page stands, also while the page is not saved")
{
    client.Enter("2");
    client.Command(CopyToNewPage);
    CWnd& page = *frame.GetWorkspaces().GetActiveDoc()->GetRootWindow();
    for (const bool isFollowed : {true, false}) {
        for (CPaneFrame* pane : FindShown<CPaneFrame>(page)) {
            // In the second round the shown panes are taken out of their sync group, so the box
            // has to learn of the click without the help of a group that passes the symbol on.
            if (!isFollowed)
                pane->GetActiveTabData()->SetSyncID(CPaneData::NO_SYNC);
        }
        // Neighbouring codes differ, also from the last of one round to the first of the next
        // (2382, then 2317), so a box that stands still fails.
        for (const auto& [name, code] : {std::pair("鴻海", "2317"), {"聯發科", "2454"}, {"廣達", "2382"}}) {
            REQUIRE(ClickText(page, name));
            PumpMessages();
            CHECK(frame.GetBars().GetSymbolBox(false)->GetEditText() == code);
        }
    }
}

TEST_CASE_FIXTURE(Client, "box and order form take the share that is chosen beside a chart that keeps another")
{
    const auto panes = OpenOwnPage({PaneMode::KChart, PaneMode::MultiChart, PaneMode::Tick});
    Click(*panes[0]);
    client.Enter("2330");
    // The lock is set after the chart has taken 2330. The panes are put into one group afterwards,
    // so the lock alone keeps the chart from following the list.
    dynamic_cast<CSymbolModeData&>(*panes[0]->GetActiveTabData()->GetActiveModeData()).m_lockSymbol = true;
    for (const CPaneFrame* pane : panes)
        pane->GetActiveTabData()->SetSyncID(0);

    for (const auto& [name, code] : {std::pair("鴻海", "2317"), {"聯發科", "2454"}}) {
        REQUIRE(ClickText(*panes[1], name));
        PumpMessages();
        CHECK(InBox() == code);
        CHECK(InOrderBar() == CString(code) + ".TW");
    }
    // Leaving the page and coming back makes the order bar read the page's share again. It has to
    // find the last choice, 2454, and not the 2330 of the locked chart in the first pane.
    client.Command(PageCommand::Home);
    client.Command(PageCommand::Back);
    CHECK(PumpUntil([&] { return InOrderBar() == "2454.TW"; }));
}

TEST_CASE_FIXTURE(Client, "a share chosen in a list does not come back with a press beside its rows")
{
    const auto panes = OpenOwnPage({PaneMode::MultiChart, PaneMode::KChart});
    CPaneFrame& list = *panes[0];
    CPaneFrame& chart = *panes[1];
    // A typed code goes to the active pane, so the chart is clicked before 2330 is entered.
    Click(chart);
    client.Enter("2330");
    REQUIRE(ClickText(list, "鴻海"));
    PumpMessages();
    CHECK(InOrderBar() == "2317.TW");
    Click(chart);
    PumpMessages();
    CHECK(InOrderBar() == "2330.TW");

    // Two pixels below the upper edge and halfway across, the press meets the frame but no row.
    // The check that the list is active afterwards shows that the press has arrived; otherwise the
    // unchanged 2330 would prove nothing.
    Click(list, {list.GetClientRect().Width() / 2, 2});
    PumpMessages();
    CHECK(list.IsActiveFrame());
    CHECK(InOrderBar() == "2330.TW");
    CHECK(InBox() == "2330");
}

TEST_CASE_FIXTURE(Client, "the order form keeps a clicked price while its page is changed, but follows to another page")
{
    OpenOwnPage({PaneMode::Signal, PaneMode::Quote});
    client.Command(FirstWorkspace + 1);
    for (const char* chosen : {"", "中鋼(2002)"}) {  // "": the user chooses nothing, and the page shows no share yet
        INFO(std::string(chosen));
        client.Command(FirstWorkspace);
        // The empty string ends the condition before ClickText is called. The extra parentheses
        // are needed because doctest can't take an expression with || apart.
        REQUIRE((!*chosen || ClickText(frame, chosen)));
        PumpMessages();
        // 1504 is neither the share that is clicked on this page nor the 2330 of the other one, so
        // the order bar tells which source it has followed last.
        const auto clicked = CStockMgr2::GetNewStockKey("1504.TW");
        REQUIRE(GetOrderEntry()->PassPriceToOrder(clicked.get(), 50, OrderCommand::KeepSide, OrderClick::Double));
        client.Command(PageCommand::CrossLine);
        CHECK(InOrderBar() == "1504.TW");
        client.Command(FirstWorkspace + 1);
        CHECK(InOrderBar() == "2330.TW");
    }
}

TEST_CASE_FIXTURE(Client, "the symbol box follows tabs that take turns, and the order form those that the user turns")
{
    // The vector is a temporary, but the frame that its first element points to belongs to the
    // page and outlives it.
    CPaneFrame& pane = *OpenOwnPage({PaneMode::Tick, PaneMode::KChart})[0];
    CvelDoc& document = *frame.GetWorkspaces().GetActiveDoc();
    auto& page = dynamic_cast<CPageViewWnd&>(*document.GetRootWindow());
    client.Enter("2317");
    bool isByItself = false;
    std::function<void()> turn;
    SUBCASE("of a page")
    {
        client.Command(PageCommand::InsertBlankTab);
        page.GetPaneFrameAt(0)->SwitchMode(PaneMode::Tick);
        // The timer message is sent by hand, so a turn comes at once and without waiting for the
        // clock.
        turn = [&] { page.SendMessage(WM_TIMER); };
        isByItself = true;
    }
    SUBCASE("of a pane")
    {
        REQUIRE(pane.InsertTabsAfter(0, {std::make_shared<CPaneData>()}));
        pane.SwitchMode(PaneMode::Tick);
        turn = [&] { client.Command(PaneCommand::RotateNext); };
    }
    // The second share goes into the tab just added, so one tab holds 2317 and the other 2454. The
    // first turn therefore leads back to 2317 and the second to 2454.
    client.Enter("2454");
    // The level is reset after the tabs have been built, so that the check at the end sees just
    // what the turns themselves have done.
    document.SetModifiedLevel(0);
    page.GetPages().Rotate = pane.GetPane()->Rotate = true;
    for (const CString code : {"2317", "2454"}) {
        turn();
        PumpMessages();
        CHECK(InBox() == code);
        // Worked for the first turn, to 2317: if the page turned by itself, the order form stays
        // at 2454.TW, so that an order does not change under the user's hands. If the user turned
        // the pane, the form goes along to 2317.TW.
        CHECK(InOrderBar() == (isByItself ? CString("2454.TW") : code + ".TW"));
    }
    CHECK(document.GetModifiedLevel() == 0);
}

TEST_CASE_FIXTURE(Client, "the buttons beside each box open the page's share, also where a box has no room")
{
    client.Command(SimpleMenu);
    for (const int width : {1600, 700}) {
        frame.SetWindowPos(nullptr, 0, 0, width, 800, SWP_NOMOVE);
        for (const auto& [barId, name, code] : {std::tuple(7010, "鴻海", "2317"), {6993, "聯發科", "2454"}}) {
            CAPTURE(width);
            CAPTURE(barId);
            // The button at the end of a round leads away from the list, so each round first
            // returns to it by its page number.
            client.Enter("2");
            REQUIRE(ClickText(*frame.GetWorkspaces().GetActiveDoc()->GetRootWindow(), name));
            PumpMessages();
            CXTPControls& controls = *frame.GetCommandBars()->GetToolBar(barId)->GetControls();
            CHECK(controls.Find<CXTPControlComboBox>(SymbolBox)->GetEditText() == code);
            // The control is run directly, as at a width of 700 it may have no place on the bar
            // where it could be clicked.
            controls.FindControl(ShowSymbolTechnical)->OnExecute();
            CHECK(Address().Contains(code));
        }
    }
}

TEST_CASE_FIXTURE(Client, "without a menu bar, the function bar or the bookmark bar stays")
{
    const CXTPToolBar& functions = *frame.GetCommandBars()->GetToolBar(7010);
    const CXTPToolBar& bookmarks = *frame.GetCommandBars()->GetToolBar(CBookmarkBar::BAR_ID);
    client.Command(SimpleMenu);
    client.Command(ToggleBookmarkBar);
    // The bookmark bar is switched on before the function bar is switched off, since one of the
    // two has to stay in this menu style.
    client.Command(ToggleFunctionBar);
    REQUIRE((bookmarks.IsVisible() && !functions.IsVisible()));

    // The flag is read after the command, so the case also fails when no box comes up at all.
    bool isRefused = false;
    WhenModal([&](CWnd& box) {
        isRefused = ShowsText(box, "至少要開啟書籤列或功能列其中之一!!");
        PressKey(VK_RETURN);
    });
    client.Command(ToggleBookmarkBar);
    CHECK(isRefused);
    CHECK(bookmarks.IsVisible());

    // The counterpart: with the standard menu the same command is carried out, as the menu bar is
    // there to lead back.
    client.Command(StandardMenu);
    client.Command(ToggleBookmarkBar);
    CHECK_FALSE(bookmarks.IsVisible());
}

TEST_CASE_FIXTURE(Client,
                  "who has subscribed to products has the menu 綜合, with the links of its map and of another one")
{
    LogInAgain({LoginAs("notices"), {"投資人依延遲報價進行委託者"}});
    REQUIRE(PumpUntil(IsSessionLive));
    Choose({"綜合", "系統設定", "通訊狀態"});
    // The title alone is not enough: top-level windows that are hidden are listed too, so
    // visibility is checked with it.
    CHECK(std::ranges::any_of(CWnd::GetTopLevelWindows(), [](HWND window) {
        return CWnd::FromHandle(window)->IsWindowVisible() && CWnd::FromHandle(window)->GetWindowText() == "通訊狀態";
    }));
}

TEST_CASE_FIXTURE(Client, "the keys of the menus open them where only their icon is in sight")
{
    client.Command(SimpleMenu);
    bool isOpen = false;
    WhenModal([&](CWnd&) {
        isOpen = ShowsText(*TopmostShownWindow(), "登出");
        // Escape ends the menu's loop, so that the PressKey that opened it can return.
        PressKey(VK_ESCAPE);
    });
    PressKey('F', WithAlt);
    CHECK(isOpen);
}

TEST_CASE_FIXTURE(Client, "F9 opens an empty box where none is in sight, whatever was typed there before")
{
    client.Command(ToggleGeneralBar);
    const CString start = Title();
    client.Enter("2330");
    // Escape undoes the page that 2330 had opened. The old code has thus been typed and used, and
    // F9 must still give an empty box.
    PressKey(VK_ESCAPE);
    REQUIRE(Title() == start);
    PressKey(VK_F9);
    REQUIRE(frame.GetBars().GetSymbolBox(false));
    CHECK(frame.GetBars().GetSymbolBox(false)->GetEditText() == "");
    CHECK(Title() == start);
    TypeText("2308\n");
    CHECK(Address().Contains("2308.TW"));

    client.Command(FullScreen);
    // The box is fetched anew at each poll, because the change to full screen may put another box
    // in its place.
    CHECK(PumpUntil([&] { return frame.GetBars().GetSymbolBox(false)->GetEditText() == "2308"; }));
}

TEST_CASE_FIXTURE(Client, "what is typed without a login does not wait in a box for the next one")
{
    client.Command(ToggleGeneralBar);
    Logout();
    client.Enter("2330");
    // No box in sight means a null pointer here: the code typed after the logout has not opened
    // one that would keep it.
    CHECK(!frame.GetBars().GetSymbolBox(false));
}

TEST_CASE_FIXTURE(Client, "a link opens the page of a known symbol, and of nothing else")
{
    const CString start = Title();
    // The third field is "2330;PaneTab", which as a whole is no symbol, so the page must stay.
    frame.RunLinkCommand("x,tick,2330;PaneTab");
    CHECK(Title() == start);
    frame.RunLinkCommand("x,k,2330");
    CHECK(PumpUntil([&] { return Title() != start && Address().Contains("2330.TW"); }));
    PressKey(VK_ESCAPE);
    CHECK(Title() == start);
    frame.RunLinkCommand("x,baseinfo,2330");
    CHECK(PumpUntil([&] { return Title().Contains("基本資料"); }));
}

TEST_CASE_FIXTURE(Client, "menus open configured pages, groups, favourites and recent pages")
{
    Choose({"大盤", "國際指數 [08]"});
    const CString world = Title();
    CHECK(world == "國際指數");
    WhenModal([](CWnd& dialog) { Click(*dialog.GetDlgItem(IDOK)); });
    client.Command(AddFavorite);

    Choose({"報價", "各類股報價", "半導體"});
    CHECK(ShowsText(frame, "台積電"));
    const CString group = Title();
    Choose({"我的最愛(A)", world});
    CHECK(Title() == world);
    // The recent pages are numbered from the latest. The page `world` was opened after the group,
    // so it is number 1 and the group number 2.
    Choose({"檔案(F)", "最近開啟檔案", "2 " + group});
    CHECK(Title() == group);
}

TEST_CASE_FIXTURE(Client, "favourites and bookmarks of a share's page open with the share that was in sight")
{
    client.Command(ToggleBookmarkBar);
    frame.RunLinkCommand("x,k,2317");
    REQUIRE(PumpUntil([&] { return frame.GetWorkspaces().GetShownSymbol() == "2317.TW"; }));
    // The link brought 2317, and the typed code then changes the share on the same page. What is
    // saved has to be 2454, the one in sight, and not the one in the link.
    client.Enter("2454");
    const CString title = Title();
    for (const UINT command : {AddFavorite, AddPageToBookmarks}) {
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        client.Command(command);
    }
    // A bookmark just added is the last child of the first folder.
    const CString bookmark = LoadBookmarkModel().front().children.back().url;
    for (const bool isFavorite : {true, false}) {
        // Before each opening, the share goes back to 2317 and another page comes in front, so
        // neither title nor share can be left over from the step before.
        client.Enter("2317");
        Choose({"大盤", "國際指數 [08]"});
        isFavorite ? Choose({"我的最愛(A)", title}) : frame.GetCommandStrings().ExecuteFromMenu(bookmark);
        CHECK(Title() == title);
        CHECK(frame.GetWorkspaces().GetShownSymbol() == "2454.TW");
    }
}

TEST_CASE_FIXTURE(Client, "the orders on a page take the arrows, and leave it typed codes and Tab")
{
    Choose({"看盤", "委託成交回報"});
    const auto* orders = dynamic_cast<CXTPReportControl*>(CWnd::GetFocus());
    REQUIRE(orders);
    // Tab has to move on to another list on the page; the two checks together say that the focus
    // has left the first one and has landed in a second of the same kind.
    PressKey(VK_TAB);
    CHECK(CWnd::GetFocus() != orders);
    CHECK(dynamic_cast<CXTPReportControl*>(CWnd::GetFocus()));
    client.Enter("2330");
    CHECK(Address().Contains("2330.TW"));
}

TEST_CASE_FIXTURE(Client, "a chart takes over the symbol of the page before, but not the carrier of the block tables")
{
    client.Enter("2317");
    Choose({"技術分析", "技術分析 [05]"});
    CHECK(ShowsText(frame, "鴻海(2317)"));
    Choose({"報價", "鉅額交易報價"});
    Choose({"技術分析", "技術分析 [05]"});
    CHECK(!ShowsText(frame, "鉅額交易(BLOCK)"));
}

TEST_CASE_FIXTURE(Client, "the page, or its active pane, goes into a picture file and on paper")
{
    const auto& page = static_cast<CPageViewWnd&>(*frame.GetWorkspaces().GetActiveDoc()->GetRootWindow());
    // The position in this array is also the entry chosen in the dialog's box and the name of the
    // file: 0 for the whole page, 1 for the active pane.
    const CWnd* const ranges[] = {&page, page.GetActivePaneWnd()};
    for (int range = 0; range < std::ssize(ranges); ++range) {
        const Path file = folder.GetPath() / fmt::format("{}.bmp", range);
        WhenModal([&](CWnd& dialog) {
            TypeText(file.string());
            static_cast<CComboBox*>(dialog.GetDlgItem(26139))->SetCurSel(range);
            KeepPicture(dialog, "picture-file");
            PressKey(VK_RETURN);
        });
        client.Command(PageCommand::PrintToPicture);
        CBitmap saved;
        REQUIRE(saved.LoadFromMemory(*ReadFile(file)));
        CHECK(saved.GetSize() == ranges[range]->GetClientRect().Size());
    }
    WhenModal([](CWnd& preview) {
        KeepPicture(preview, "page-preview");
        PressKey(VK_ESCAPE);
    });
    client.Command(PageCommand::PrintPreview);
}

TEST_CASE_FIXTURE(Client, "a black page is printed on white, and the screen and the page stay as they were")
{
    CvelDoc& document = *frame.GetWorkspaces().GetActiveDoc();
    CvelView& view = *document.GetRootWindow()->FindAncestor<CvelView>();
    // Looks at 100 points, the centres of a grid of ten by ten, so the count is a percentage.
    // Point 37 lies in column 7 and row 3, at 15/20 of the width and 7/20 of the height.
    const auto percentOf = [](const CBitmap& picture, COLORREF color) {
        int count = 0;
        for (int i = 0; i < 100; ++i)
            count += picture.GetPixel(
                         {picture.GetSize().cx * (i % 10 * 2 + 1) / 20, picture.GetSize().cy * (i / 10 * 2 + 1) / 20})
                     == color;
        return count;
    };
    const int blackOnScreen = percentOf(TakeClientPicture(view), RGB(0, 0, 0));
    const int modifiedLevel = document.GetModifiedLevel();
    // The case means something just when the screen is mostly black to begin with.
    REQUIRE(blackOnScreen > 50);

    CBitmapDC paper(view.GetClientRect().Size());
    // The paper has to be white before printing, as a new bitmap is not. It has the size of the
    // view, so the sampled points match those on the screen.
    paper.FillSolidRect(view.GetClientRect(), RGB(255, 255, 255));
    CPrintInfo info;
    info.m_rectDraw = view.GetClientRect();
    static_cast<IPrintable&>(view).OnBeginPrinting(&paper, &info);
    static_cast<IPrintable&>(view).OnPrint(&paper, &info);

    CHECK(percentOf(paper.GetBitmap(), RGB(255, 255, 255)) > 50);
    CHECK(percentOf(paper.GetBitmap(), RGB(0, 0, 0)) < 5);
    CHECK(percentOf(TakeClientPicture(view), RGB(0, 0, 0)) == blackOnScreen);
    CHECK(document.GetModifiedLevel() == modifiedLevel);
}

TEST_CASE_FIXTURE(Client, "a play list is made from menu pages, saved, and played round until Escape")
{
    constexpr int addButton = 1101, moveUpButton = 1103, nameField = 1122, sourceBox = 26139;
    // The handlers are nested like the dialogs: the inner one waits for the sheet that the click
    // on the add button opens. The same button id serves in both, for a new list outside and for a
    // new page inside.
    WhenModal([](CWnd& lists) {
        WhenModal([](CWnd& sheet) {
            sheet.GetDescendantWindow(sourceBox)->SetFocus();
            PressKey(VK_DOWN);
            PressKey(VK_DOWN);
            for (const char* page : {"類股報價", "國際指數"}) {
                ClickText(sheet, page);
                Click(*sheet.GetDescendantWindow(addButton));
            }
            // The pages were added as 類股報價, 國際指數, and the last one is moved up, so 國際指數 plays
            // first. The checks on the title and on items.at(1) rest on this order.
            Click(*sheet.GetDescendantWindow(moveUpButton));
            // An ampersand and an apostrophe have a special meaning in XML, and the first also in
            // window texts, so the name shows whether both survive being saved and painted.
            sheet.GetDescendantWindow(nameField)->SetWindowText("A&B's");
            KeepPicture(sheet, "play-list");
            Click(*sheet.GetDlgItem(IDOK));
        });
        Click(*lists.GetDlgItem(addButton));
        KeepPicture(lists, "play-lists");
        DoubleClick(lists, FindPaintedText(lists, "A&B's").value().rect.CenterPoint());
    });
    client.Command(AutoPlay);
    CHECK(Title() == "國際指數");
    CPlayList list = LoadPlayLists().at(0);
    CHECK(list.name == "A&B's");
    CHECK(list.items.at(1).seconds == 5);

    // The added entry points to a page file that does not exist, and the player has to pass over
    // it.
    list.items.insert(list.items.begin(), {"deleted", "[PELM.INSTALLFOLDER]/[PELM.USER]/Page/deleted.velp"});
    for (CPlayItem& item : list.items)
        item.seconds = 0;
    frame.GetAutoPlayer().Start(list);
    // The list now runs deleted, 國際指數, 類股報價. To see 類股報價 and after it 國際指數, the play must have
    // reached the end, begun again and skipped the deleted page a second time.
    for (const char* title : {"類股報價", "國際指數"})
        REQUIRE(PumpUntil([&] { return Title() == title; }));
    PressKey(VK_ESCAPE);
    CHECK_FALSE(frame.GetAutoPlayer().IsPlaying());
    const CString shownAtEnd = Title();
    PumpMessages();
    CHECK(Title() == shownAtEnd);

    frame.GetAutoPlayer().Start(list);
    REQUIRE(frame.GetAutoPlayer().IsPlaying());
    // Opening a page by another way ends the play too, just as Escape does.
    frame.ExecuteCommandString(BLANK_PAGE_URL, 0);
    CHECK_FALSE(frame.GetAutoPlayer().IsPlaying());
}

TEST_CASE_FIXTURE(Client, "a play waits for an open list, and leaves the keyboard where the user is typing")
{
    constexpr UINT generalBar = 6993;
    CPlayList list;
    for (const char* page : {"2", "3"}) {
        client.Enter(page);
        list.items.push_back({Title(), Address(), 0});
    }
    CAutoPlayer& player = frame.GetAutoPlayer();
    player.Start(list);
    CComboBox box;
    box.Create(WS_CHILD | WS_VISIBLE | CBS_DROPDOWNLIST, {0, 0, 80, 20}, &frame, 1);
    box.AddString("ROD");
    box.SetFocus();
    auto& groups =
        *frame.GetCommandBars()->GetToolBar(generalBar)->GetControls()->Find<CXTPControlComboBox>(CategoryBox);
    for (const bool isOpen : {true, false}) {
        const CString before = Title();
        box.ShowDropDown(isOpen);
        // One message sent by hand is one turn, so the title can be compared directly, without a
        // race against the real timer.
        player.SendMessage(WM_TIMER);
        // With the list open the title has to stay, with the list closed it has to change; both
        // are one comparison with isOpen.
        CHECK((Title() == before) == isOpen);
        CHECK(box.HasFocus());
    }
    const CString before = Title();
    // The same rule holds for a box on a toolbar, which is another class of control than the plain
    // box above.
    groups.ShowDropDown();
    player.SendMessage(WM_TIMER);
    CHECK(Title() == before);
}
