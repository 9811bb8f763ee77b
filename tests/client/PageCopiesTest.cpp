/*
 * Opens one page in two frames of the same client and checks that what either frame does to lines,
 * settings, symbols, panes and tabs reaches the page's file, without one save undoing the other.
 * Helpers take frame 0 by default; frame 1 comes from NewQuoteFrame. Tests change a page by
 * commands and clicks, or write into its data directly, then read the file back through Stored or
 * LoadPage. A dialog is answered by a handler that is given to WhenModal before the step that
 * opens it. With AutoSavePage off, the tests look at what stays unsaved and when the user is
 * asked.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "frame/manager/FrameMgr.h"
#include "modules/common/Messages.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/DrawingStore.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickKinds.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/PageSteps.h"
#include "tests/support/Testing.h"

#include <random>

namespace {

// Returns a reference into the page's live data, so a test changes the page by writing through it.
// The cast to a reference throws std::bad_cast if the pane is not in a mode with this kind of
// data, which ends the test instead of handing on a null pointer.
CKChartModeData& SettingsOf(const CvelDoc& page, int pane)
{
    return dynamic_cast<CKChartModeData&>(*page.GetActivePageData()->GetActivePaneData(pane)->GetActiveModeData());
}

// Moves the first of two entries to the end, in the dialog that sorts them
void PutFirstLast(CWnd& dialog)
{
    constexpr UINT down = 1102;
    // The move is sent, so it is done before OK is queued. OK is posted, so the dialog handles it
    // only after this handler has returned.
    dialog.SendMessage(WM_COMMAND, down);
    dialog.PostMessage(WM_COMMAND, IDOK);
}

}  // namespace

TEST_CASE("a page that is open twice shows the lines of both at once, and keeps the settings of both")
{
    const CFreshDataFolder folder;
    CString url;
    {
        // This client ends with the block, so the checks below read the file only after it has
        // shut down, and the second client has to load everything from disk.
        Client client(std::in_place);
        MakePage(client);
        url = DocOf(client).GetPageUrl().GetUrl();
        client->Command(FrameCommand::NewQuoteFrame);
        client->Frame(1).ExecuteCommandString(url, 0);
        // MakePage leaves one line on each of the first two panes and none on the last two. One
        // line from frame 1 and one from frame 0 bring all four to 1, and both frames must show
        // that before anything is saved.
        DrawLine(Chart(client, 2, 1), 1200);
        DrawLine(Chart(client, 3, 0), 120);
        for (const int frame : {0, 1})
            CHECK(Shown(client, frame) == "2330.TW 1, 2317.TW 1, 2454.TW 1, 2412.TW 1");
        Click(Chart(client, 0, 0), {60, 60});
        REQUIRE(client->Frame(0).GetWorkspaces().ShowSymbol("2603.TW"));
        Click(Chart(client, 1, 1), {60, 60});
        REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
        // Both frames change the same pane here, but different settings of it. Taking the whole
        // pane from the frame that saves last would lose the sub-chart of frame 0.
        SettingsOf(DocOf(client, 0), 2).GetSubSetting(FREQ_DAY, 4).SubChart = true;
        SettingsOf(DocOf(client, 1), 2).GetMainSetting(FREQ_DAY).bBBand = true;
        for (const int frame : {0, 1})
            DocOf(client, frame).SetModifiedLevel(Modified::Settings);
        for (const int frame : {0, 1})
            client->Command(PageCommand::Save, frame);
    }
    // Frame 0 changed the first symbol and frame 1 the second, and frame 1 saved last. Its save
    // must not bring back the 2330.TW that it still had in the first pane.
    CHECK(Stored(url) == "2603.TW 2609.TW 2454.TW 2412.TW");
    const CTestClient client;
    REQUIRE(client.Frame().ExecuteCommandString(url, 0));
    CKChartModeData& both = SettingsOf(*client.Frame().GetWorkspaces().GetActiveDoc(), 2);
    CHECK(both.GetSubSetting(FREQ_DAY, 4).SubChart);
    CHECK(both.GetMainSetting(FREQ_DAY).bBBand);
}

TEST_CASE("lines that are drawn or deleted in one window stay so when another one saves its new panes")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    GetSysParam().AutoSavePage = false;
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    // Frame 1 has a new layout to save, while frame 0 adds a line on the third pane and removes
    // the one on the second. Frame 0 saves first, so frame 1 then writes its panes over a file
    // whose lines are newer than the layout it started from.
    client->Command(PageCommand::SplitTwoRows, 1);
    DrawLine(Chart(client, 2), 1200);
    Chart(client, 1).GetChartWnd().GetDrawings().RemoveAll();
    Chart(client, 1).GetChartWnd().SaveDrawings();
    client->Command(PageCommand::Save);
    client->Command(PageCommand::Save, 1);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    // The counts start as 1, 1, 0, 0. The removed line makes the second 0 and the drawn one makes
    // the third 1; a save of old lines by frame 1 would show up in either place.
    CHECK(Shown(client) == "2330.TW 1, 2317.TW 0, 2454.TW 1, 2412.TW 0");
}

// Takes 300 random steps in one or two frames and keeps a model beside them: seen holds the lines
// that each frame with the page must show, saved those that the file must hold. Both are compared
// with the client after each step, so a failure appears at the step that causes it.
TEST_CASE(
    "lines on a page in several windows go only when the user deletes or refuses them, saved ones only with a save")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client), path = DocOf(client).GetPageUrl().GetPath();
    GetSysParam().AutoSavePage = false;
    // Reduces each drawing to the value of its first point. Lines drawn or moved below get 1000 +
    // step, which differs from step to step, so the value is enough to tell them apart.
    const auto linesIn = [](const std::vector<ToolData>& drawings) {
        std::vector<double> lines;
        std::ranges::transform(drawings, std::back_inserter(lines), [](auto& line) { return line.Points[0].Value; });
        return lines;
    };
    // Reads the file anew at each call, and only the lines of 2330.TW in the first pane, which is
    // the pane that the steps draw on.
    const auto stored = [&](cstr file) {
        const CString drawings = LoadPage(file)->pages->GetActivePage()->GetTabs()[0]->GetToolDataCommand();
        return linesIn(CDrawingStore::ParseDrawingSection("2330.TW", drawings));
    };
    const auto shows = [&](int frame) { return DocOf(client, frame).GetPageUrl().GetPath() == path; };

    // The fixed seed gives the same steps in each run, so a failure can be repeated. Adding,
    // removing or reordering a call of pick changes all the steps after it.
    std::minstd_rand random(1);
    const auto pick = [&](int count) { return static_cast<int>(random() % count); };
    int answer = 0, questions = 0;
    // Registers itself again after each answer, so that later questions are answered and counted
    // too. It reads answer when the question comes, so an action must set answer before the call
    // that may ask.
    const std::function<void(CWnd&)> reply = [&](CWnd& question) {
        ++questions;
        question.SendMessage(WM_COMMAND, answer);
        WhenModal(reply);
    };
    WhenModal(reply);
    std::vector<double> seen = stored(path), saved = seen;
    CString steps;
    for (int step = 0; step < 300; ++step) {
        const int frames = GetFrameMgr()->GetFrameCount(), frame = pick(frames), action = pick(10);
        // Leaves a readable trail for a failure: a letter for the action and the number of the
        // frame. " d0 s1" means that a line was drawn in frame 0 and the page then saved in frame
        // 1.
        steps += fmt::format(" {}{}", "dmcswobynx"[action], frame);
        INFO(steps);
        // Null while the frame shows some other page. The actions that need the chart then do
        // nothing, but the step still counts and the checks below still run.
        CToolPaneBase* const chart = shows(frame) ? &Chart(client, 0, frame).GetChartWnd() : nullptr;
        const int before = questions;
        if (action == 0 && chart) {
            DrawLine(Chart(client, 0, frame), 1000 + step);
            seen.push_back(1000 + step);
        } else if (action == 1 && chart && !seen.empty()) {
            ToolData line = chart->GetDrawings().GetAll().front();
            // The moved line keeps its place at the front of the model as well as in the chart.
            // The lists are compared element by element, so the same values in another order would
            // fail.
            line.Points[0].Value = seen.front() = 1000 + step;
            chart->GetDrawings().SetPreview(0, line);
            chart->GetDrawings().KeepPreview();
            chart->SaveDrawings();
        } else if (action == 2 && chart && pick(2) == 0) {
            chart->GetDrawings().RemoveAll();
            chart->SaveDrawings();
            seen.clear();
        } else if (action == 3 && chart) {
            client->Command(PageCommand::Save, frame);
            // A save in either frame must write the lines that were drawn in the other one too, so
            // the model copies all of seen.
            saved = seen;
        } else if (action == 4 && chart) {  // shows another symbol, which is saved without a question
            // Uses the fourth pane, so the first one goes on showing 2330.TW, whose lines are the
            // ones compared.
            Click(Chart(client, 3, frame), {60, 60});
            REQUIRE(client->Frame(frame).GetWorkspaces().ShowSymbol(pick(2) ? "2603.TW" : "2609.TW"));
        } else if (action == 5) {
            // The model is left alone here and when going back: leaving the page with unsaved
            // lines neither saves nor drops them, and they must be there when a frame shows the
            // page again.
            client->Frame(frame).ExecuteCommandString(pick(2) ? url : CString("page://[PELM.RCFILE]\\多檔分割"), 0);
        } else if (action == 6) {
            client->Command(PageCommand::Back, frame);
        } else if (action == 7 && frames == 1) {
            client->Command(FrameCommand::NewQuoteFrame);
            client->Frame(1).ExecuteCommandString(url, 0);
        } else if (action == 7) {
            client->Frame(frame).GetWorkspaces().Switch(pick(2));
        } else if (action == 8 && frame > 0) {
            answer = std::array{IDYES, IDNO, IDCANCEL}[pick(3)];
            const bool mayClose = client->Frame(frame).SaveModified();
            // A frame may close if nothing was asked or the answer was not Cancel. Whether a
            // question comes is left open here; only its effect is checked.
            CHECK(mayClose == (questions == before || answer != IDCANCEL));
            if (mayClose)
                client->Frame(frame).DestroyWindow();
            // Yes makes the file catch up with the screen, No takes the unsaved lines away. With
            // seen {900, 1007} and saved {900}, Yes sets saved to {900, 1007} and No sets seen to
            // {900}. Cancel, or no question, changes neither.
            if (questions > before && answer != IDCANCEL)
                (answer == IDYES ? saved : seen) = answer == IDYES ? seen : saved;
        } else if (action == 9) {
            answer = pick(2) ? IDCANCEL : IDNO;
            // Must succeed if nothing is unsaved or the answer is No. Unlike closing a frame, this
            // No leaves seen as it is: the lines stay on the screen, still unsaved.
            CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages() == (seen == saved || answer == IDNO));
        }
        // Two frames with the same unsaved page must not lead to two questions in one step.
        REQUIRE(questions - before <= 1);
        REQUIRE(stored(path) == saved);
        for (int index = 0; index < GetFrameMgr()->GetFrameCount(); ++index) {
            if (!shows(index))
                continue;
            REQUIRE(linesIn(Chart(client, 0, index).GetChartWnd().GetDrawings().GetAll()) == seen);
            // Unsaved lines must be marked in the title of each frame that shows the page. The
            // reverse is not asked for, as the mark may stand for another change.
            REQUIRE((seen == saved || DocOf(client, index).GetMarkedTitle().Contains("**")));
        }
    }
}

TEST_CASE("who refuses lines on a page that two windows have left and come back to is asked once")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0, 1), 910);
    client->Enter("01");
    for (const int frame : {1, 0})
        client->Command(PageCommand::Back, frame);
    int questions = 0;
    const std::function<void(CWnd&)> refuse = [&](CWnd& question) {
        ++questions;
        question.SendMessage(WM_COMMAND, IDNO);
        WhenModal(refuse);
    };
    WhenModal(refuse);
    // Both frames show the page with the same unsaved line, yet each attempt may add just one
    // question: the count goes to 1 and 2, not to 2 and 4.
    for (const int expected : {1, 2}) {  // the user answers No, and is asked again at the next attempt
        CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
        CHECK(questions == expected);
    }
}

TEST_CASE("what is changed in one window while another one asks is asked about, too")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    // Empty on purpose: here frame 0 stays on the shared page, so the handler below draws a line.
    // The other subcase moves frame 0 to a built-in page, and the handler changes a setting there.
    SUBCASE("a line") {}
    SUBCASE("a setting")
    {
        client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    }
    WhenModal([&](CWnd& question) {
        if (DocOf(client).IsSystemPage())
            DocOf(client).SetModifiedLevel(Modified::Settings);
        else
            DrawLine(Chart(client, 0), 910);
        // The first question is answered No, which alone would let SaveModifiedPages succeed. Only
        // this Cancel can make it fail, so the failure expected below proves that a second
        // question came for the change made meanwhile.
        WhenModal([](CWnd& later) { later.PostMessage(WM_COMMAND, IDCANCEL); });
        question.PostMessage(WM_COMMAND, IDNO);
    });
    CHECK_FALSE(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
}

TEST_CASE("who has refused to save a page is not asked again because it shows another symbol meanwhile")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    for (const int frame : {0, 1})
        DocOf(client, frame).SetModifiedLevel(Modified::Settings);
    // The two frames show different changed pages, so two questions are due. The change to frame 0
    // is made while the second is open, when its page has already had its answer.
    WhenModal([&](CWnd& first) {
        WhenModal([&](CWnd& second) {
            DocOf(client).SetModifiedLevel(Modified::View);
            // A trap that should not be reached: a third question would be cancelled, and
            // SaveModifiedPages would then return false.
            WhenModal([](CWnd& again) { again.PostMessage(WM_COMMAND, IDCANCEL); });
            second.PostMessage(WM_COMMAND, IDNO);
        });
        first.PostMessage(WM_COMMAND, IDNO);
    });
    CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
}

TEST_CASE("a page of several symbols keeps what two windows set on it")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = "page://[PELM.RCFILE]\\多檔分割";
    client->Command(FrameCommand::NewQuoteFrame);
    for (const int frame : {0, 1})
        REQUIRE(client->Frame(frame).ExecuteCommandString(url, 0));
    client->Command(PaneCommand::NextSymbol);
    DocOf(client).AutoSave();
    client->Command(TickCommand::KindBase + int{TickKind::Quote}, 1);
    DocOf(client, 1).AutoSave();
    const CString stored = LoadPage(DocOf(client).GetPageUrl().GetPath())->pages->GetActivePage()->SplitData;
    // Both values lie in the one SplitData string. Frame 1 saves last and must put in its own
    // sub-chart without writing back the base symbol that it had before frame 0 moved on.
    CHECK(stored.Contains("BaseSymbolIndex=\"3\""));
    CHECK(stored.Contains(fmt::format("SubChart1=\"{}\"", int{TickKind::Quote})));
}

TEST_CASE("no pane fills the page because another one did so in the other window")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    Click(Chart(client, 1), {60, 60});
    client->Command(PaneCommand::Zoom);
    client->Command(PageCommand::Save);
    Click(Chart(client, 2, 1), {60, 60});
    client->Command(PageCommand::Save, 1);
    const auto stored = LoadPage(DocOf(client).GetPageUrl().GetPath());
    // Frame 0 saved pane 1 as filling the page, then frame 1 saved pane 2 as the active one. Zoom
    // belongs to the active pane, so taking Active from one frame and Zoom from the other would
    // blow up a pane that nobody zoomed.
    CHECK(stored->pages->GetActivePage()->Active == 2);
    CHECK_FALSE(stored->pages->GetActivePage()->Zoom);
}

TEST_CASE("lines that one window saves under another name stay unsaved in the other window")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client), saved = Shown(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2), 1200);
    const CString drawn = Shown(client);
    // From here on the frames show different pages: frame 0 has the new name, while frame 1 keeps
    // the old one with a line that its file lacks.
    client->SavePageAs("other");
    CHECK(Shown(client, 1) == drawn);
    CHECK(DocOf(client, 1).NeedsSaveQuestion());
    // DestroyWindow is called without SaveModified, so no one is asked and the line goes with the
    // last frame that showed the old page. The address must then bring the old state, while the
    // page saved as other keeps the line.
    client->Frame(1).DestroyWindow();
    CHECK(Shown(client) == drawn);
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client) == saved);
}

TEST_CASE("an unsaved line stays, to be asked about, when another page is saved under the name of its page")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2, 1), 1200);
    const CString drawn = Shown(client, 1);
    // The subcase matters at two places further down, so it only sets a flag: frame 1 leaves the
    // page before the file is replaced and goes back to it afterwards.
    bool isLeft = false;
    SUBCASE("shown") {}
    SUBCASE("left")
    {
        isLeft = true;
    }
    client->Frame().GetWorkspaces().NewPage({});
    FillPane(client, 0, "2330.TW");
    if (isLeft)
        client->Frame(1).ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    WhenModal([](CWnd&) {
        TypeText("four");
        // Must be registered before Enter is pressed, because Enter is what leads to the question
        // about replacing the file.
        WhenModal([](CWnd& replace) { replace.PostMessage(WM_COMMAND, IDYES); });
        PressKey(VK_RETURN);
    });
    client->Command(PageCommand::SaveAs);
    REQUIRE(Stored(url) == "2330.TW");

    // The file now holds a page of one symbol, so the line and the panes around it exist only in
    // frame 1. They must not be taken for saved, nor be replaced by what is in the file.
    REQUIRE(DocOf(client, 1).NeedsSaveQuestion());
    if (isLeft)
        client->Command(PageCommand::Back, 1);
    CHECK(Shown(client, 1) == drawn);
    // A plain Save has to ask for a name here. Writing to the old one would destroy the page that
    // frame 0 has just put there, which the check of Stored(url) below rules out.
    WhenModal([](CWnd&) {
        TypeText("beside");
        PressKey(VK_RETURN);
    });
    client->Command(PageCommand::Save, 1);
    CHECK_FALSE(DocOf(client, 1).NeedsSaveQuestion());
    CHECK(Stored(url) == "2330.TW");
    client->Frame().ExecuteCommandString(DocOf(client, 1).GetPageUrl().GetUrl(), 0);
    CHECK(Shown(client) == drawn);
}

TEST_CASE("a line that is moved in another window before it is saved is saved where it lies now")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    // Changes a copy of the first line, shows it as a preview at index 0 and keeps it, so the line
    // is replaced and not doubled. SaveDrawings then passes the change on to the page.
    const auto move = [&](int frame, double value) {
        CToolPaneBase& chart = Chart(client, 0, frame).GetChartWnd();
        ToolData line = chart.GetDrawings().GetAll().front();
        line.Points[0].Value = value;
        chart.GetDrawings().SetPreview(0, line);
        chart.GetDrawings().KeepPreview();
        chart.SaveDrawings();
    };
    move(0, 910);
    // Frame 1 moves the line after frame 0 did and is gone before the save. Frame 0 must therefore
    // write 920, not the 910 of its own earlier move.
    move(1, 920);
    client->Frame(1).DestroyWindow();
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    REQUIRE(Shown(client).Contains("2330.TW 1"));
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetAll().front().Points[0].Value == 920);
}

TEST_CASE("a built-in page that is open twice keeps or loses its lines as the user says when it is set back")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    client->Enter("05");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0), 900);
    client->Command(PageCommand::Save);
    DrawLine(Chart(client, 0, 1), 910);  // draws a line that is not saved yet
    // Sets the page back, saying Yes to the first question and giving answer to the second, about
    // the lines. It then counts in the file, not on the screen, the tabs that still have the line
    // at 900.
    const auto countAfter = [&](int answer) {
        WhenModal([answer](CWnd& question) {
            WhenModal([answer](CWnd& onLines) { onLines.PostMessage(WM_COMMAND, answer); });
            question.PostMessage(WM_COMMAND, IDYES);
        });
        client->Command(PageCommand::ResetSystemPage);
        const Result<LoadedPage> page = LoadPage(DocOf(client).GetPageUrl().GetPath());
        const auto tabs = page->pages->GetActivePage()->GetTabs();
        return std::ranges::count_if(tabs, [](auto* tab) { return tab->GetToolDataCommand().Contains("900"); });
    };
    CHECK(countAfter(IDNO) == 1);
    // Both lines stay after No: the saved one at 900 and the unsaved one at 910 that was drawn in
    // the other frame.
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetCount() == 2);
    // While frame 1 still shows the page, frame 0 could be closed without losing the line at 910.
    // Once frame 1 is gone, frame 0 is the last to hold it and has to ask.
    CHECK_FALSE(DocOf(client).NeedsSaveQuestion());
    client->Frame(1).DestroyWindow();
    CHECK(DocOf(client).NeedsSaveQuestion());
    CHECK(countAfter(IDYES) == 0);
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetCount() == 0);
}

TEST_CASE("what is changed in one window finds its page when another one has put them in a new order")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    GetSysParam().AutoSavePage = false;
    client->Frame().GetWorkspaces().NewPage({});
    FillPane(client, 0, "2330.TW");
    client->Command(PageCommand::InsertBlankTab);
    FillPane(client, 0, "2317.TW");
    client->SavePageAs("two");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);

    WhenModal(PutFirstLast);
    client->Command(PageCommand::ReorderTabs);
    // Frame 1 draws on the page of 2317.TW, which is its second tab but the first one in the order
    // that frame 0 saves next.
    DrawLine(Chart(client, 0, 1), 180);
    client->Command(PageCommand::Save);
    Click(Chart(client, 0, 1), {60, 60});
    REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
    DrawLine(Chart(client, 0, 1), 60);
    client->Command(PageCommand::Save, 1);

    const Result<LoadedPage> saved = LoadPage(DocOf(client).GetPageUrl().GetPath());
    REQUIRE(saved);
    // These references point into the loaded pages, so saved has to outlive them.
    const CPaneData &first = *saved->pages->GetPage(0)->GetTabs()[0], &second = *saved->pages->GetPage(1)->GetTabs()[0];
    // Changes of frame 1 must follow their tab to its new place. Matched by position, 2609.TW and
    // the lines would land on the page of 2330.TW, which must stay without drawings.
    CHECK(SymbolOf(first) == "2609.TW");
    CHECK(first.GetToolDataCommand().Contains("[2317.TW]"));
    CHECK(first.GetToolDataCommand().Contains("[2609.TW]"));
    CHECK(SymbolOf(second) == "2330.TW");
    CHECK(second.GetToolDataCommand().empty());
}

TEST_CASE("tabs of a pane that were put in a new order are so in the other window too, with their own symbols")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    CPaneFrame& frame = PaneFrame(client, 0);
    // Cancelling the wizard still leaves the new tab, which the lines below turn into a chart of
    // 2609.TW. The pane then holds 2330.TW and 2609.TW, in this order.
    WhenModal([](CWnd& wizard) { wizard.PostMessage(WM_COMMAND, IDCANCEL); });
    frame.SendMessage(WM_COMMAND, PaneCommand::AddTab);
    frame.SwitchMode(PaneMode::KChart);
    frame.GetActiveTabData()->GetActiveModeData()->SetSymbol("2609.TW");
    client->Command(PageCommand::Save);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);

    WhenModal(PutFirstLast);
    frame.SendMessage(WM_COMMAND, PaneCommand::ReorderTabs);
    client->Command(PageCommand::Save);
    const auto shown = [&] {
        const auto& tabs = DocOf(client, 1).GetActivePageData()->GetPane(0)->tabs;
        return SymbolOf(*tabs[0]) + ' ' + SymbolOf(*tabs[1]);
    };
    CHECK(shown() == "2609.TW 2330.TW");

    GetSysParam().AutoSavePage = false;
    DocOf(client, 1).GetActivePageData()->GetPane(0)->GetTab(0)->GetActiveModeData()->SetSymbol("2603.TW");
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    WhenModal(PutFirstLast);
    frame.SendMessage(WM_COMMAND, PaneCommand::ReorderTabs);
    client->Command(PageCommand::Save);
    // Frame 1 has an unsaved symbol, so it keeps its order when frame 0 saves another one. Its own
    // save then takes over that order, and 2603.TW moves to the end along with its tab.
    CHECK(shown() == "2603.TW 2330.TW");
    client->Command(PageCommand::Save, 1);
    CHECK(shown() == "2330.TW 2603.TW");
    CHECK(Stored(url).starts_with("2330.TW 2603.TW"));
}

TEST_CASE("new panes appear wherever the page is open; of two layouts made at a time both stay")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    const auto countPanes = [&](int frame) { return DocOf(client, frame).GetActivePageData()->GetPaneCount(); };
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
    CHECK(countPanes(1) == 3);

    // Both layouts start from three panes: frame 1 splits to four, while frame 0 deletes down to
    // two and saves. They cannot be merged, so frame 1 must keep its four.
    client->Command(PageCommand::SplitTwoRows, 1);
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    REQUIRE(countPanes(1) == 4);
    // An automatic save must not decide between the layouts: the file stays as frame 0 wrote it,
    // and frame 1 still has something to ask about.
    DocOf(client, 1).AutoSave();
    CHECK(Stored(url) == "2454.TW 2412.TW");
    CHECK(DocOf(client, 1).NeedsSaveQuestion());
    // Saving by hand first brings a note and then the dialog for a name, so the layout of frame 1
    // gets a file of its own and the shared page keeps two panes.
    WhenModal([](CWnd& note) {
        WhenModal([](CWnd&) {
            TypeText("beside");
            PressKey(VK_RETURN);
        });
        note.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(PageCommand::Save, 1);
    CHECK(DocOf(client, 1).GetTitle() == "beside");
    CHECK(LoadPage(DocOf(client, 1).GetPageUrl().GetPath())->pages->GetTabCount() == 4);
    CHECK(Stored(url) == "2454.TW 2412.TW");
}

TEST_CASE("what was just changed in one window is saved, and shown with the new panes that come from another one")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    client->Command(PageCommand::SplitTwoRows);
    SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = true;
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSaveSilently();
    // The new panes reach frame 1 only while messages are handled, so the test pumps until the
    // count goes from 4 to 5.
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 5; }));
    CHECK(SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand);

    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = false;
    // Deletes the very pane that frame 1 has just changed. The pending change has nowhere to go,
    // and must not keep frame 1 from taking over the four panes.
    DeletePane(client, 1);
    DocOf(client).AutoSaveSilently();
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 4; }));
}

TEST_CASE("new panes that come from another window leave each chart the share that it shows")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    Click(Chart(client, 0), {60, 60});
    REQUIRE(client->Frame().GetWorkspaces().ShowSymbol("2603.TW"));
    client->Command(PageCommand::SplitTwoRows);
    DocOf(client).AutoSaveSilently();
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 5; }));
    // Only the layout crosses over. Frame 0 shows 2603.TW in its first pane, and frame 1 must not
    // be switched to it along with the fifth pane.
    CHECK(Shown(client, 1).starts_with("2330.TW"));
    CHECK(Shown(client).starts_with("2603.TW"));
}

TEST_CASE("new panes that come from another window leave the keyboard where the user is typing")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    client->Command(PageCommand::SplitTwoRows);
    client->Frame(1).SetForegroundWindow();
    // A plain field in frame 1 that has the focus. Rebuilding the panes around it must not move
    // the focus to one of them.
    CEdit field;
    field.Create(WS_CHILD | WS_VISIBLE, {0, 0, 50, 20}, &client->Frame(1), 1);
    field.SetFocus();
    DocOf(client).AutoSaveSilently();
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 5; }));
    CHECK(field.HasFocus());
}

TEST_CASE("a window goes on showing its own symbols when another one deletes a pane, also with pages saved by hand")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    Click(Chart(client, 1, 1), {60, 60});
    REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 3; }));
    // With the first pane deleted, the pane on which frame 1 shows 2609.TW moves from index 1 to
    // 0. The file has 2317.TW there, which must not replace it.
    CHECK(SymbolOf(*DocOf(client, 1).GetActivePageData()->GetActivePaneData(0)) == "2609.TW");
}

TEST_CASE("a window goes on showing its own tabs when another one inserts some")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    Click(Chart(client, 1, 1), {60, 60});
    Click(Chart(client, 2), {60, 60});
    WhenModal([](CWnd& wizard) { wizard.PostMessage(WM_COMMAND, IDCANCEL); });
    PaneFrame(client, 2).SendMessage(WM_COMMAND, PaneCommand::AddTab);
    client->Command(PageCommand::InsertBlankTab);
    client->Command(PageCommand::Save);
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetMultiPageData()->GetPageCount() == 2; }));
    const CMultiPageData& shown = *DocOf(client, 1).GetMultiPageData();
    // The three levels are the page, the pane on it and the tab in the pane. Frame 0 has moved on
    // to its new page, pane 2 and a second tab; frame 1 must stay on page 0, pane 1 and the first
    // tab.
    CHECK(shown.Active == 0);
    CHECK(shown.GetPage(0)->Active == 1);
    CHECK(shown.GetPage(0)->GetPane(2)->Active == 0);
}

TEST_CASE("what is set in a dialog while another window deletes a pane is saved all the same")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    // Runs while the message box of frame 1 is open. The setting goes to pane 1 of the four that
    // frame 1 still has; once the box is closed and the deletion has arrived, the same pane is
    // found at index 0.
    WhenModal([&](CWnd& dialog) {
        DeletePane(client, 0);
        client->Command(PageCommand::Save);
        SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = true;
        DocOf(client, 1).SetModifiedLevel(Modified::Settings);
        dialog.PostMessage(WM_COMMAND, IDOK);
    });
    ShowMessageBox(&client->Frame(1), "-");
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 3; }));
    CHECK(SettingsOf(DocOf(client, 1), 0).GetMainSetting(FREQ_DAY).bBBand);
}
