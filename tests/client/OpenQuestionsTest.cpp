/*
 * Checks that an open dialog stays tied to what it was opened for, while other events reach the
 * client underneath. Each test registers a callback for the modal dialog, lets things happen
 * inside it, such as links, new orders, a lost line or the end of the session, and then answers
 * the dialog. After that it compares the page, the list or the order with what was there before,
 * and where a wish had to wait, it pumps messages until the wish is carried out. The simulator
 * brings about the events through text commands.
 */
#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "pages/view/VelDoc.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"

using namespace PageCommand;

namespace {

constexpr const char* OTHER_SYMBOL = "2317.TW";
constexpr int IDC_NAME = 1121;

// PageShape: what a question about a page may change: how many tabs and panes there are, and whether all pages follow
// one symbol.
struct PageShape {
    // The panes are those of the first page only, so a change to another page shows only in the
    // number of tabs.
    explicit PageShape(const CMultiPageData& pages)
        : tabs(pages.GetPageCount())
        , panes(pages.GetPage(0)->GetPaneCount())
        , syncs(pages.SyncSymbol)
    {
    }
    // Compares all three members, so an expected shape also fails on a change that the question
    // should not have made.
    bool operator==(const PageShape&) const = default;

    int tabs, panes;
    bool syncs;
};

CvelDoc& DocOf(const CTestClient& client)
{
    return *client.Frame().GetWorkspaces().GetActiveDoc();
}

// Ends the test at once if the simulator does not take the command, as the rest would then prove
// nothing.
void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

// Opens the dialog of a command, calls `happen` while it is open, and closes it and everything that has opened
// meanwhile.
bool OpensDialog(const CTestClient& client, UINT command, const std::function<void()>& happen)
{
    // `happen` pumps messages itself, so the observer is called again while it runs. The middle
    // stage keeps it from starting a second time or closing the dialog too early.
    enum { NotYet, Happening, Closing } stage = NotYet;
    const CMessageObserver user(WM_KICKIDLE, [&](const MSG&) {
        CWnd* const dialog = CWnd::GetInnermostModal();
        if (dialog && stage == NotYet) {
            stage = Happening;
            happen();
            stage = Closing;
        } else if (dialog && stage == Closing) {
            // Both answers are posted because a box with Yes and No may not react to Cancel. As
            // this repeats on each idle message, dialogs that opened meanwhile are closed one by
            // one too.
            dialog->PostMessage(WM_COMMAND, IDCANCEL);
            dialog->PostMessage(WM_COMMAND, IDNO);
        }
    });
    client.Command(command);
    // True only if a dialog did open and `happen` ran to its end; a command that opens nothing
    // returns false.
    return stage == Closing;
}

void LogInAgain()
{
    // Registered first, because LoginOrLogout opens the dialog that it answers.
    WhenModal([](CWnd& login) { login.PostMessage(WM_COMMAND, IDOK); });
    LoginOrLogout();
}

}  // namespace

TEST_CASE("a question about a page is answered about that page, whatever wanted another one meanwhile")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    IMainFrame& frame = client.Frame();
    // Each round goes back to this page, so that no round inherits the changes of the one before.
    const CString start = DocOf(client).GetPageUrl().GetUrl();
    // Different ways in which something other than the open question can ask for another page or
    // symbol.
    const std::pair<CString, std::function<void()>> wishes[] = {
        {"a double click on an alert", [&] { frame.OpenSymbolInActiveView(OTHER_SYMBOL, FALSE); }},
        {"a click on a symbol in a text", [&] { frame.OpenSymbolPage(OTHER_SYMBOL, SymbolPage::Trend); }},
        {"a link on a web page", [&] { frame.ExecuteCommandString("page://[PELM.RCFILE]\\多圖比較", 0); }},
        {"an add-in", [&] { frame.ExecuteFunction(51, OTHER_SYMBOL); }},
        {"a link from outside", [&] { CFrameMgr::Get()->OnCommandLine(CString("x,tick,") + OTHER_SYMBOL + ","); }},
    };
    // `change` turns the shape before the question into the one expected after it. Deleting the
    // tab leaves the blank one as first page, hence one pane.
    struct {
        UINT command;
        std::function<void(PageShape&)> change;
    } questions[] = {
        {DeleteTab, [](PageShape& page) { --page.tabs, page.panes = 1; }},
        {RenameTab, [](PageShape&) {}},
        {ReorderTabs, [](PageShape&) {}},
        {SetRotation, [](PageShape&) {}},
        {DeletePane, [](PageShape& page) { --page.panes; }},
        {PasteSpecial, [](PageShape&) {}},
        {SyncPages, [](PageShape& page) { page.syncs = true; }},
    };
    for (const auto& [command, change] : questions) {
        for (const auto& [who, wish] : wishes) {
            CAPTURE(command);
            CAPTURE(who);
            REQUIRE(frame.ExecuteCommandString(start, 0));
            // Works on a copy of the page. Copy gives PasteSpecial something to paste, and the
            // blank tab makes sure that a tab is left after one is deleted.
            client.Command(FrameCommand::CopyToNewPage);
            client.Command(Copy);
            client.Command(InsertBlankTab);
            client.Command(NextPage);
            // Holding the data keeps it alive after the client has moved on to another page, so
            // the answer can still be checked on it.
            const std::shared_ptr<CMultiPageData> asked = DocOf(client).GetMultiPageData();
            PageShape expected(*asked);
            change(expected);
            WhenModal([&](CWnd& question) {
                wish();
                PumpMessages();
                // Compares the objects themselves: the wish must not have put another page under
                // the question, even one that looks alike.
                CHECK(DocOf(client).GetMultiPageData() == asked);
                if (command == RenameTab)
                    question.SetDlgItemText(IDC_NAME, "renamed");
                // Deleting a pane is a question with Yes and No; the other dialogs take OK.
                question.PostMessage(WM_COMMAND, command == DeletePane ? IDYES : IDOK);
            });
            client.Command(command);
            const PageShape answered(*asked);
            CHECK(answered == expected);
            // The wish is put off and not dropped: after the answer either another page is shown
            // or the symbol has changed.
            CHECK(PumpUntil([&] {
                return DocOf(client).GetMultiPageData() != asked
                       || client.Frame().GetWorkspaces().GetCurrentSymbol() == OTHER_SYMBOL;
            }));
        }
    }
}

TEST_CASE("a page that had to wait for the user's drag does not replace one that he has opened since")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    // Holding the mouse capture stands for a drag, during which the page asked for next has to
    // wait.
    frame.SetCapture();
    frame.ExecuteCommandString("page://[PELM.RCFILE]\\多圖比較", 0);
    ReleaseCapture();
    // No messages are pumped between the release and this call, so the first page is still waiting
    // when the user opens the second.
    frame.ExecuteCommandString("page://[PELM.RCFILE]\\即時新聞", 0);
    frame.GetPageGate().TakeTurn([] {});  // makes the gate look at once for what waits
    PumpMessages();
    CHECK(DocOf(client).GetTitle() == "即時新聞");
}

TEST_CASE("an order that an alert proposes reaches the form after the open question")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    const auto isFilled = [&] { return bar.GetActiveTradeDlgInterface()->GetOrder().bs == NyT_BS::Sell; };
    WhenModal([&](CWnd& question) {
        // The order is taken on at once, but the form must stay as it is until the question has
        // closed.
        CHECK(GetOrderEntry()->PlaceSideOrder(OTHER_SYMBOL, NyT_BS::Sell, 0));
        PumpMessages();
        CHECK_FALSE(isFilled());
        question.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(FrameCommand::EditFavorites);
    CHECK(PumpUntil(isFilled));
}

TEST_CASE("a confirmed order leaves at once, also while another waits for the broker's answer")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    // Fills the form only to get a valid order, which `send` then uses as a pattern.
    REQUIRE(GetOrderEntry()->PlaceSideOrder(OTHER_SYMBOL, NyT_BS::Sell, 200));
    PumpMessages();
    const COrder order = bar.GetActiveTradeDlgInterface()->GetOrder();
    REQUIRE(order.IsValid(AUTH_OPTION::New) == ORDER_VALID);
    const auto send = [&](int lots, COrderGate::Asks asks) {
        COrder copy = order;
        copy.vol = lots * copy.GetVolUnit();
        // The two orders get different volumes and prices, so that the second is not held to be a
        // repeat of the first.
        copy.price += lots;
        auto ticket = COrderGate::Admit(client.Frame(), {&copy}, AUTH_OPTION::New, {}, asks, COrderGate::Same::Price);
        return SendTradeOrders(std::move(*ticket), nullptr).accepted;
    };
    const auto countSent = [] {
        int count = 0;
        const CString orders = CEmbeddedServices::Shared()->Do("orders");
        // Counts the orders by a key in the simulator's listing. Moving on by one after each hit
        // keeps the search from finding the same place again.
        for (std::size_t at = 0; (at = orders.find("\"cid\"", at)) != CString::npos; ++at)
            ++count;
        return count;
    };
    Force("delay order 300");
    WhenModal([&](CWnd& question) {
        // OK is only posted here and is handled while the inner order waits 300 ms for its answer.
        // The outer order thus leaves during that wait, and the broker has two when the inner call
        // returns.
        question.PostMessage(WM_COMMAND, IDOK);
        CHECK(send(1, COrderGate::Asks::InDoubt) == 1);
        CHECK(countSent() == 2);
    });
    // This order asks first and so opens the question above, in which the order of one lot is
    // sent.
    CHECK(send(2, COrderGate::Asks::Always) == 1);
    CHECK(countSent() == 2);
}

TEST_CASE("who logs in next does not find the dialog of the user before him")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    WhenModal([&](CWnd& dialog) {
        Force("duplicate");
        CHECK(PumpUntil([] { return !IsLoggedIn(); }));
        CHECK(client.Frame().IsCommandEnabled(ManagerCommand::LogIn));  // the next user can ask for the login dialog
        // The login is asked for while the old dialog is still open. It must not be stacked on
        // top, so the innermost dialog remains the old one.
        CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
        CHECK(CWnd::GetInnermostModal() == &dialog);
        dialog.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(ManagerCommand::ChangePassword);
}

TEST_CASE("whatever happens below a dialog that is then given up, the page is the one that was left")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    client.Command(Copy);
    client.Command(InsertBlankTab);
    client.Command(NextPage);
    // The same object has to be shown after each round; the shape is kept as well, because the
    // object could have been changed in place.
    const std::shared_ptr<CMultiPageData> own = DocOf(client).GetMultiPageData();
    const PageShape shape(*own);
    const UINT commands[] = {
        SaveAs,
        SaveLayout,
        PrintToPicture,
        InsertPageTab,
        ReorderTabs,
        DeleteTab,
        RenameTab,
        SetRotation,
        DeletePane,
        PasteSpecial,
        SyncPages,
        PaneCommand::Wizard,
        PaneCommand::Settings,
        PaneCommand::AddToList,
        PaneCommand::RenameTab,
        PaneCommand::SetAlert,
        FrameCommand::NewPage,
        FrameCommand::OpenPage,
        FrameCommand::EditFavorites,
        FrameCommand::EditCommonPages,
        FrameCommand::PageNumbers,
        FrameCommand::AutoPlay,
        FrameCommand::ExportPages,
        FrameCommand::ExportLists,
        FrameCommand::ImportLists,
        ManagerCommand::EditSymbolLists,
        ManagerCommand::EditColumnSets,
        ManagerCommand::ChangePassword,
    };
    // Lives outside the callback, so that each command gets a later trading day than the one
    // before and the clock never goes back.
    int date = 20250303;
    const auto happen = [&] {
        date = NextTradingDay(date);
        Force(fmt::format("time {}-100000", date));
        Force(CString("alert ") + OTHER_SYMBOL);
        Force("line off");
        PumpMessages();
        Force("line on");
        DoRelogin();
        // Waits until quotes flow again, so that the new session is complete before it is ended by
        // a login elsewhere.
        CHECK(PumpUntil(IsQuoteDataFlowing));
        Force("duplicate");
        CHECK(PumpUntil([] { return !IsLoggedIn(); }));
    };
    for (const UINT command : commands) {
        CAPTURE(command);
        CHECK(OpensDialog(client, command, happen));
        // Each round ends logged out, and the next command needs a session.
        LogInAgain();
        REQUIRE(PumpUntil(IsSessionLive));
        REQUIRE(DocOf(client).GetMultiPageData() == own);
        CHECK(PageShape(*own) == shape);
    }
}

TEST_CASE("a question about ticked orders is about those, whatever comes into the list meanwhile")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CTradeDesk& desk = *client.Frame().GetTradeDesk();
    const auto handOver = [&](cstr id) {
        COrder order{.dealType = COrderUtil::Convert(NyT_TT::WholeLots),
                     .tradeType = NyT_TT::WholeLots,
                     .bs = NyT_BS::Buy,
                     .prodId = id};
        order.orderType = COrderUtil::GetTradeSetOT(order.dealType);
        order.price = OrderEdits::GetFitPrice(order);
        order.vol = order.GetVolUnit();
        std::vector<COrder> orders{order};
        REQUIRE(desk.HandOverOrders(CTradeUtility::ArrayOf(orders)));
        PumpMessages();
    };
    handOver("2330.TW");
    // looks for the list of orders each time, because a new session makes a new one
    const auto getView = [&]() -> CViewTradeM& {
        return dynamic_cast<CViewTradeM&>(*desk.OpenTradeView(GroupKind::Securities, TradeViewKind::OrderBucket));
    };
    REQUIRE(getView().GetRows().size() == 1);
    WhenModal([&](CWnd& question) {
        // The second order enters the list while the question about the first is open, and must
        // survive the Yes.
        handOver(OTHER_SYMBOL);
        // Logging out is turned down as long as the question is open, which the next line checks.
        CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogOut);
        CHECK(IsLoggedIn());
        // A new session makes a new list, so the answer has to find its order again there and not
        // in the old view.
        DoRelogin();
        PumpMessages();
        CHECK(PumpUntil(IsQuoteDataFlowing));
        question.PostMessage(WM_COMMAND, IDYES);
    });
    // SendMessage returns only after the question has been answered, so the rows can be read right
    // after it.
    getView().SendMessage(WM_COMMAND, CViewTradeM::DeleteTicked);
    PumpMessages();
    const auto rows = getView().GetRows();
    REQUIRE(rows.size() == 1);
    CHECK(rows[0]->GetOrder().prodId == OTHER_SYMBOL);
}

TEST_CASE("when the session ends below the question which pages to open, the next one opens them")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // Frame 1 is the second quote frame. It is closed and opened again below, so it is looked up
    // at each call.
    const auto getTitle = [&] { return client.Frame(1).GetWorkspaces().GetActiveDoc()->GetTitle(); };
    GetSysParam().UseLastPage = GetSysParam().LastPage = true;
    client.Command(FrameCommand::NewQuoteFrame);
    REQUIRE(client.Frame(1).ExecuteCommandString("page://[PELM.RCFILE]\\多圖比較", 0));
    const CString last = getTitle();
    // The page shown at this moment is the one to be restored, so its title was taken before.
    client.Frame(1).CloseForGood();

    WhenModal([](CWnd& question) {
        // The session ends before OK is pressed, so the answer arrives when there is nobody logged
        // in to open pages for.
        Force("duplicate");
        CHECK(PumpUntil([] { return !IsLoggedIn(); }));
        question.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(FrameCommand::NewQuoteFrame);
    // The frame exists but stays empty, until the next login opens the pages that were chosen.
    CHECK_FALSE(client.Frame(1).ShowsPage());
    LogInAgain();
    REQUIRE(PumpUntil([&] { return IsSessionLive() && client.Frame(1).ShowsPage(); }));
    CHECK(getTitle() == last);
}
