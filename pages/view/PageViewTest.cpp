/*
 * Drives the page view and its document the way a user would and checks what comes of it. The
 * fixture opens a main window with one work-space and a new page; the cases then run commands,
 * clicks, keys and symbols against it and compare pane frames, the saved text, the history and the
 * files. A pane type, a module and a content view of the tests' own are registered first, so that
 * pages can be filled without real charts. Questions are answered ahead: AnswerNext or WhenModal
 * must come before the command that opens the box.
 */
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "market/testing/TestMarket.h"
#include "modules/lists/RcFile.h"
#include "pages/view/ChildFrame.h"
#include "pages/view/PageServices.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelDocTemplate.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/PaneServices.h"
#include "platform/controls/Edit.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/Dialog.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

// Data of the tick mode in these tests. The symbol is the one setting in its table, so it is also
// what has to survive saving and loading.
class CTestModeData : public CModeDataOf<CTestModeData, PaneMode::Tick, CSymbolModeData> {
public:
    static const SettingsTable<CTestModeData> s_settings;
};

const SettingsTable<CTestModeData> CTestModeData::s_settings{{"SymbolID", &CTestModeData::m_symbolID}};

// A pane that announces every symbol it gets, as charts do.
class CTestPaneWnd : public CPaneWnd {
    BOOL OnSymbolSync(cstr symbol) override
    {
        // The symbol goes into the mode data before the broadcast, because BroadcastSymbol is
        // called without one and has to find it in the pane.
        GetActiveModeData()->SetSymbol(symbol);
        BroadcastSymbol();
        return TRUE;
    }
};

const WindowType<CTestModeData, CTestPaneWnd> windowType(36005);

// A module whose place is just the text it was last given. A new window starts with an empty
// place, so a place that is found again must have come from the history.
class CTestModuleWnd : public CChildViewWnd {
public:
    CString GetPlace() const override { return m_place; }
    void ReturnToPlace(cstr place) override { m_place = place; }

private:
    CString m_place;
};

// Adds nothing to the page view. Its own type is the point: the history case uses a dynamic_cast
// to see that this view was chosen.
class CTestPageViewWnd : public CPageViewWnd {};

const ModuleView<CTestModuleWnd> moduleView{8, 0, [](const CPageUrl& url, CWnd*) {
                                                return url.GetQuery() == "refused" ? Error{1, {}} : Result<>();
                                            }};
const PageContentView<CTestPageViewWnd> contentView{"TestContent"};

Path PageFile()
{
    return DataFolder() / "mine.velp";
}

// Call this before the command that opens the box: Run does not return until the box is closed.
// The button is captured by value because the callback runs after this function has ended.
void AnswerNext(int button)
{
    WhenModal([button](CWnd& box) { box.SendMessage(WM_COMMAND, button); });
}

// A main window with one work-space and a new page.
class CPageFixture {
public:
    CPageFixture()
    {
        // Gives a fixed path in place of asking for one, so that saving an untitled page needs no
        // file dialog.
        GetPageServices().askPageSavePath = [](CWnd&, cstr) { return std::optional(PageSaveChoice{PageFile()}); };
        m_frame->LoadFrame(0, WS_OVERLAPPEDWINDOW);
        // The size is fixed because the cases click and drag at fixed points, and one of them
        // picks a page form by the window's width.
        m_frame->MoveWindow({0, 0, 900, 600});
        m_frame->ShowWindow(SW_SHOW);
        m_documents.SetMainFrame(m_frame);
        m_documents.ActivateWorkspace(0)->OpenNewPage();
    }
    ~CPageFixture()
    {
        // The documents are closed while their main window still exists. The settings are shared
        // by the whole program, so they are reset for the next case.
        m_documents.CloseAllDocuments();
        m_frame->DestroyWindow();
        GetSysParam().ResetToDefaults();
    }

    CvelDoc& Doc() const { return *m_documents.FindDocument(0); }
    // The cast holds only while a page is shown. Cases that open a module ask for GetRootWindow
    // instead.
    CPageViewWnd& View() const { return static_cast<CPageViewWnd&>(*Doc().GetRootWindow()); }
    CPaneFrame& Frame(int index) const { return *View().GetPaneFrameAt(index); }
    // The page set as text, without touching a file. Two equal results mean that nothing the
    // format stores has changed.
    CString Saved() const { return *FormatPageFile(*Doc().GetMultiPageData(), PageForm::Plain); }
    // Sends rather than posts, so the command and the boxes it opens are finished when this
    // returns.
    void Run(UINT command) const { m_frame->SendMessage(WM_COMMAND, command); }

    bool IsEnabled(UINT command) const
    {
        CCmdUI state(command);
        state.DoUpdate(m_frame, TRUE);
        return state.IsEnabled();
    }

    CString SymbolOf(int frame) const
    {
        CString id;
        Frame(frame).GetActivePaneWnd()->GetSymbol(id);
        return id;
    }

    // Makes a pane for each group, side by side. All show 2330.
    void MakePanes(std::initializer_list<int> groups) const
    {
        // Makes two or three panes, so the list needs two or three groups; a shorter one would
        // leave a pane unprepared.
        Run(groups.size() == 3 ? PageCommand::SplitThreeColumns : PageCommand::SplitTwoColumns);
        for (int index = 0; const int group : groups) {
            CPaneFrame& frame = Frame(index++);
            // The mode comes first, since the symbol below is stored in that mode's data.
            frame.SwitchMode(PaneMode::Tick);
            frame.GetActiveTabData()->SetSyncID(group);
            frame.GetActiveTabData()->GetActiveModeData()->SetSymbol("2330.TW");
        }
        // Makes the first pane the active one, on which the commands of the cases then act.
        Click(Frame(0));
    }

    // Members are destroyed in reverse order, so the market outlives the documents that use it.
    CTestMarket m_market;
    CMDIFrameWnd* m_frame = new CMDIFrameWnd;
    CvelDocTemplate m_documents;
};

}  // namespace

TEST_CASE_FIXTURE(CPageFixture, "a page that was made, changed and left comes back exactly so")
{
    MakePanes({0, 0});
    // Splits pane 0. The new pane is added behind the two others, at index 2, and becomes the
    // active one.
    Run(PageCommand::SplitTwoRows);
    CHECK(View().GetActivePaneFrame() == &Frame(2));
    const int bar = Frame(0).GetRectInParent().right;
    Drag(*View().GetActivePageSplit(), {bar, 100}, {bar + 120, 100});
    const CRect dragged = Frame(0).GetRectInParent();
    CHECK(dragged.right == bar + 120);
    CHECK(m_documents.FindWorkspaceFrame(0)->GetWindowText().ends_with("**"));
    Run(PageCommand::Save);
    CHECK(m_documents.FindWorkspaceFrame(0)->GetWindowText() == "mine");
    CHECK(Doc().GetActivePageData()->Name == "mine");

    Click(Frame(1));
    SendSymbol(View(), "2317.TW");
    Run(PaneCommand::Zoom);
    // Taken after the symbol and the zoom, and no Save follows. The comparison below thus holds
    // only if leaving the page stored both.
    const CString left = Saved();
    Doc().OpenNewPage();
    REQUIRE(Doc().Open("page://" + PageFile().string()));
    CHECK(Saved() == left);
    CHECK(View().IsPaneZoomed());
    CHECK(Doc().GetModifiedLevel() == 0);
    Run(PaneCommand::Zoom);
    CHECK(Frame(0).GetRectInParent() == dragged);
    CHECK(SymbolOf(0) == "2317.TW");

    GetPageServices().askPageSavePath = [](CWnd&, cstr) {
        return std::optional(PageSaveChoice{PageFile().replace_filename("copy.velp")});
    };
    Run(PageCommand::SaveAs);
    CHECK(Doc().GetActivePageData()->Name == "copy");
}

TEST_CASE_FIXTURE(CPageFixture,
                  "a page full of panes opens with the first ones and the active one, and fills up by itself")
{
    MakePanes({0, 0, 0});
    // Three columns become 3 + 3 * 2 = 9 panes when each is split into three rows, and splitting
    // pane 8 in two makes 10.
    for (const int index : {0, 1, 2, 8}) {
        Click(Frame(index));
        Run(index < 8 ? PageCommand::SplitThreeRows : PageCommand::SplitTwoRows);
    }
    // The last split made the new pane active, so pane 8 has to be clicked again before the page
    // is saved.
    Click(Frame(8));
    Run(PageCommand::Save);
    Doc().OpenNewPage();
    REQUIRE(Doc().Open("page://" + PageFile().string()));
    REQUIRE(View().GetPaneFrameCount() == 10);
    const auto isReady = [&](int index) { return Frame(index).GetActivePaneWnd()->IsReady(); };
    // Panes 7 and 8 are ready at once, the latter because it is active. Pane 9 has to wait until
    // messages are handled.
    CHECK(isReady(7));
    CHECK(isReady(8));
    CHECK_FALSE(isReady(9));
    PumpMessages();
    CHECK(isReady(9));
}

TEST_CASE_FIXTURE(CPageFixture, "a deleted pane leaves its place and the focus to its neighbour, and a lone group ends")
{
    MakePanes({3, 3});
    // The first answer is no, so both panes must still be there; only the second round deletes
    // one.
    AnswerNext(IDNO);
    Run(PageCommand::DeletePane);
    REQUIRE(View().GetPaneFrameCount() == 2);
    AnswerNext(IDYES);
    Run(PageCommand::DeletePane);
    REQUIRE(Doc().GetActivePageData()->GetPaneCount() == 1);
    // The remaining pane fills the page except for a border of one pixel on each side.
    CHECK(Frame(0).GetRectInParent() == View().GetClientRect().Deflated(1, 1));
    CHECK(Frame(0).IsChild(CWnd::GetFocus()));
    CHECK(Frame(0).GetActiveTabData()->GetSyncID() == CPaneData::NO_SYNC);
    CHECK_FALSE(IsEnabled(PageCommand::DeletePane));
}

TEST_CASE_FIXTURE(CPageFixture, "an empty pane opens the wizard once it is the active one")
{
    static int openings = 0;
    // Returns no data, like a wizard that was left without a choice, so the pane stays empty and
    // can ask again. The counter is static so that the lambda needs no capture.
    const ScopedValue<PaneWizard> wizard(GetPaneServices().wizard, [](CPaneWnd&, int, bool) {
        ++openings;
        return std::unique_ptr<CModeData>();
    });
    Run(PageCommand::SplitTwoRows);
    // The split made the other pane active. This click therefore only activates pane 0, and the
    // next one opens the wizard.
    Click(Frame(0));
    CHECK(openings == 0);
    Click(Frame(0), {50, 50});
    CHECK(openings == 1);
    PressKey(VK_RETURN);
    CHECK(openings == 2);
}

TEST_CASE_FIXTURE(CPageFixture, "a locked page and a system page keep their panes")
{
    MakePanes({0, 0});
    // Copies a pane before locking, so that Paste is disabled because of the lock and not for want
    // of something to paste.
    Run(PageCommand::Copy);
    Run(PageCommand::Lock);
    const CRect before = Frame(0).GetRectInParent();
    Drag(*View().GetActivePageSplit(), {before.right, 100}, {before.right + 50, 100});
    CHECK(Frame(0).GetRectInParent() == before);
    // The first round checks the locked page and then opens a system page, which the second round
    // checks.
    for (int round = 0; round < 2; ++round) {
        for (const UINT command :
             {PageCommand::SplitTwoRows, PageCommand::DeletePane, PageCommand::Paste, PageCommand::InsertBlankTab})
            CHECK_FALSE(IsEnabled(command));
        REQUIRE(Doc().Open("page://[PELM.RCFILE]\\自選股報價"));
    }
    // Opens the same pages as a set of the user's own, whose panes can be deleted again.
    Doc().OpenFromPageSet(*Doc().GetMultiPageData());
    CHECK(IsEnabled(PageCommand::DeletePane));
}

TEST_CASE_FIXTURE(CPageFixture, "a pasted pane joins the group of its new place")
{
    MakePanes({0, 0, -1});
    Click(Frame(2));
    // Only the third pane, which is in no group, takes 2412.TW. The symbol thus shows later which
    // pane was pasted.
    SendSymbol(View(), "2412.TW");
    Run(PageCommand::Copy);
    Click(Frame(0));
    Run(PageCommand::Paste);
    CHECK(Frame(0).GetTabCount() == 2);
    CHECK(SymbolOf(0) == "2412.TW");
    CHECK(Frame(0).GetActiveTabData()->GetSyncID() == 0);

    // Chooses to overwrite everything, so the two tabs of the pane give way to the single pasted
    // one.
    WhenModal([](CWnd& dialog) {
        ClickText(dialog, "全部覆蓋");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    Run(PageCommand::PasteSpecial);
    CHECK(Frame(0).GetTabCount() == 1);
    CHECK(ParsePageFile(Saved()));
}

TEST_CASE_FIXTURE(CPageFixture, "a symbol reaches the panes of its group, which the user picks by clicking")
{
    MakePanes({0, 0, -1});
    SendSymbol(View(), "2317.TW");
    CHECK(std::vector{SymbolOf(0), SymbolOf(1), SymbolOf(2)} == std::vector<CString>{"2317.TW", "2317.TW", "2330.TW"});

    Run(PageCommand::SetSync);
    // While panes are being picked, a click adds the pane to the group instead of activating it.
    // That is why pane 0 is still active afterwards.
    Click(Frame(2), {40, 40});
    PressKey(VK_RETURN);
    CHECK(View().GetSyncPickCursor() == 0);
    CHECK(SymbolOf(2) == "2317.TW");
    CHECK(View().GetActivePaneFrame() == &Frame(0));

    // Pane 0 leaves the group, so the next symbol goes from pane 2 to pane 1 and pane 0 keeps
    // 2317.TW.
    Run(PageCommand::LeaveSync);
    SendSymbol(*Frame(2).GetActivePaneWnd(), "2412.TW");
    CHECK(std::vector{SymbolOf(0), SymbolOf(1)} == std::vector<CString>{"2317.TW", "2412.TW"});
}

TEST_CASE_FIXTURE(CPageFixture, "all pages of a set follow one symbol, shown before or not")
{
    MakePanes({0, 0});
    CMultiPageData& pages = View().GetPages();
    // Makes three pages of one. NextPage then shows page 1, so when the symbol is sent page 0 has
    // windows and page 2 has none yet.
    pages.pages = {pages.pages[0], pages.pages[0]->Clone(), pages.pages[0]->Clone()};
    Run(PageCommand::NextPage);
    AnswerNext(IDOK);
    Run(PageCommand::SyncPages);
    SendSymbol(View(), "2317.TW");
    // From page 1 the next is page 2, and after the last one the order starts again at page 0.
    for (const int page : {2, 0}) {
        Run(PageCommand::NextPage);
        CHECK(pages.Active == page);
        CHECK(SymbolOf(1) == "2317.TW");
    }
}

TEST_CASE_FIXTURE(CPageFixture, "on a warrant page the picked warrant and its stock go to their own panes")
{
    REQUIRE(Doc().Open("page://[PELM.RCFILE]\\權證報價"));
    // Gives the stock's pane another symbol first. The 2330.TW found there below can then only
    // come from the warrant that pane 0 picks.
    SendSymbol(*Frame(2).GetActivePaneWnd(), "2317.TW");
    Frame(0).GetActivePaneWnd()->BroadcastSymbol("030002.TW");
    CHECK(std::vector{SymbolOf(1), SymbolOf(2)} == std::vector<CString>{"030002.TW", "2330.TW"});
}

TEST_CASE_FIXTURE(CPageFixture, "tabs of pages come with the second page and go with it")
{
    MakePanes({0, 0});
    Run(PageCommand::InsertBlankTab);
    CHECK(View().GetPaneFrameCount() == 1);
    CHECK(View().GetActivePageSplit()->GetRectInParent().left > 0);
    // Hits the tab of the first page, which lies in the strip left of the panes.
    Click(View(), {10, 20});
    CHECK(View().GetPaneFrameCount() == 2);
    // Steps backwards from pane 0, which wraps round to the last pane.
    PressKey(VK_TAB, WithShift);
    CHECK(View().GetActivePaneFrame() == &Frame(1));

    AnswerNext(IDOK);
    Run(PageCommand::DeleteTab);
    CHECK(View().GetPages().IsEmpty());
    CHECK(View().GetActivePageSplit()->GetRectInParent() == View().GetClientRect());
}

TEST_CASE_FIXTURE(CPageFixture, "pages that take turns are not changed by it")
{
    MakePanes({0, 0});
    Run(PageCommand::InsertBlankTab);
    View().GetPages().Rotate = true;
    Run(PageCommand::Save);
    // Sends the timer message directly instead of waiting for it. The inserted page 1 is active,
    // so the turn wraps round to page 0.
    View().SendMessage(WM_TIMER);
    CHECK(View().GetPages().Active == 0);
    CHECK(Doc().GetModifiedLevel() == 0);

    // After the user has picked a symbol, the page must not turn for a whole interval.
    using Clock = std::chrono::steady_clock;
    View().GetPages().RotateTimer = 1;
    Clock::time_point picked;
    // Picks twice, 600 ms apart, with an interval of one second. Had the second pick not restarted
    // the interval, the page would turn about 400 ms after it, and the check for 900 ms would
    // fail.
    for (const int wait : {600, 0}) {
        picked = Clock::now();
        const CSeenPicture picture(picked, picked);
        static_cast<IPageView&>(View()).SetSymbolFromPane("2412.TW", Frame(0).GetActivePaneWnd(), FALSE, TRUE, "", 0);
        CHECK(PumpUntil([&] { return Clock::now() - picked > std::chrono::milliseconds(wait); }));
    }
    CHECK(PumpUntil([&] { return View().GetPages().Active == 1; }));
    CHECK(Clock::now() - picked > std::chrono::milliseconds(900));
}

TEST_CASE_FIXTURE(CPageFixture, "a page whose turn comes leaves the keyboard where the user is typing")
{
    MakePanes({0, 0});
    Run(PageCommand::InsertBlankTab);
    View().GetPages().Rotate = true;
    Run(PageCommand::Save);
    // Opens the set anew, so that its second page has no windows yet.
    REQUIRE(Doc().Open(ComposePageUrl(UrlKind::Page, PageFile().string())));
    CEdit field;
    field.Create(WS_CHILD | WS_VISIBLE, {0, 0, 50, 20}, m_frame, 1);
    field.SetFocus();
    const int before = View().GetPages().Active;
    // The page that comes up has to create its panes now, and this must not draw the focus away
    // from the field.
    View().SendMessage(WM_TIMER);
    CHECK(View().GetPages().Active != before);
    CHECK(field.HasFocus());
}

TEST_CASE_FIXTURE(CPageFixture, "a page outside the data folder is shown, but saved as one of the user's")
{
    MakePanes({0, 0});
    const Path folder = *MakeTemporaryFolder(), file = folder / "foreign.velp";
    // Removes the folder even if a REQUIRE ends the case early.
    const ScopeExit cleanUp([&] { std::filesystem::remove_all(folder); });
    REQUIRE(SavePageFile(file, *Doc().GetMultiPageData(), PageForm::Plain));
    const std::string before = *ReadFile(file);
    REQUIRE(Doc().Open(ComposePageUrl(UrlKind::Page, file.string())));
    // Changes the foreign page and then leaves it for another, so that both leaving and the later
    // Save could write to its file. Neither may.
    SendSymbol(View(), "1504.TW");
    REQUIRE(Doc().Open("page://[PELM.RCFILE]\\個股分析"));
    REQUIRE(Doc().Open(ComposePageUrl(UrlKind::Page, file.string())));
    Run(PageCommand::Save);
    CHECK(*ReadFile(file) == before);
    CHECK(Doc().GetPageUrl().GetPath() == PageFile().string());
}

TEST_CASE_FIXTURE(CPageFixture, "a changed system page is saved without being left")
{
    REQUIRE(Doc().Open("page://[PELM.RCFILE]\\個股分析"));
    Doc().SetModifiedLevel(Modified::Settings);
    // Runs no command and opens nothing: the document has to save the change by itself while
    // messages are handled.
    CHECK(PumpUntil([&] { return Doc().GetModifiedLevel() == 0; }));
}

TEST_CASE("a visit keeps its page when the store of temporary files cannot")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(data / "file", ""));
    // Makes a plain file the data folder, so that no file can be created below it and the visit
    // has to keep the text itself.
    SetDataFolder(data / "file");
    CNavRecord visit;
    visit.KeepCopy("unsaved work");
    CHECK(visit.LoadCopy() == "unsaved work");
}

TEST_CASE_FIXTURE(CPageFixture, "back and forward bring pages as they were left, unsaved ones too")
{
    MakePanes({0, 0});
    const CString unsaved = Saved(), title = Doc().GetTitle();
    for (int click = 0; click < 2; ++click)  // the second one opens what is shown, and adds no step
        REQUIRE(Doc().Open("page://[PELM.RCFILE]\\個股分析?2412.TW"));
    SendSymbol(View(), "1504.TW");
    Run(PageCommand::Back);
    CHECK(Saved() == unsaved);
    CHECK(Doc().GetTitle() == title);
    CHECK(Doc().GetModifiedLevel() == Modified::Settings);
    // Also shows that the second Open added no step, since one step back has reached the first
    // visit.
    CHECK_FALSE(IsEnabled(PageCommand::Back));
    Run(PageCommand::Forward);
    CHECK(SymbolOf(0) == "1504.TW");

    Run(PageCommand::Back);
    // Opening a page after going back drops the visits that lay ahead.
    Doc().OpenNewPage();
    CHECK_FALSE(IsEnabled(PageCommand::Forward));
    for (int visit = 0; visit < CNavMgr::CAPACITY; ++visit)
        Doc().OpenNewPage();
    // The current visit is at offset 0 and earlier ones are negative, so with CAPACITY records the
    // oldest is at 1 - CAPACITY.
    CHECK(Doc().GetHistory().GetRecord(1 - CNavMgr::CAPACITY));
    CHECK_FALSE(Doc().GetHistory().GetRecord(-CNavMgr::CAPACITY));
}

TEST_CASE_FIXTURE(CPageFixture, "going back to an earlier visit does not undo what was saved since")
{
    Run(PageCommand::Save);
    REQUIRE(Doc().Open("page://[PELM.RCFILE]\\個股分析"));
    REQUIRE(Doc().Open("page://" + PageFile().string()));
    Run(PageCommand::SplitTwoRows);
    // Goes two visits back, to the page as it was before the split. It must come with two panes,
    // because the file has since been changed by the later visit.
    Run(PageCommand::BackBase + 2);
    CHECK(View().GetPaneFrameCount() == 2);
}

TEST_CASE_FIXTURE(CPageFixture, "a built-in page comes in its form for the window's width, if there is one")
{
    const CString page = "page://[PELM.RCFILE]\\個股分析";
    // There is no form for this width yet, so the plain page opens and the query is dropped from
    // its address.
    REQUIRE(Doc().Open(page + "?FitMonitor"));
    CHECK(Doc().GetPageUrl().GetUrl() == page);
    // Stores a form of the page for the width; the content is borrowed from another built-in page.
    // The title must not show the suffix.
    REQUIRE(velRcSaveSysFile("個股分析_1024", *velRcLoadSysFile("即時監控")));
    REQUIRE(Doc().Open(page + "?FitMonitor"));
    CHECK(Doc().GetPageUrl().GetUrl() == page + "_1024");
    CHECK(Doc().GetTitle() == "個股分析");
}

TEST_CASE_FIXTURE(CPageFixture, "a system page keeps the user's changes until it is reset")
{
    const CString url = "page://[PELM.RCFILE]\\個股分析";
    REQUIRE(Doc().Open(url));
    SendSymbol(View(), "1504.TW");
    REQUIRE(Doc().Open(url));
    CHECK(SymbolOf(0) == "1504.TW");
    Frame(0).GetActiveTabData()->SetToolDataCommand("[2330.TW]line");
    Doc().SetModifiedLevel(Modified::Settings);
    // The round that keeps the drawings comes first, since the second needs them to be there to
    // delete. As long as they are kept, a changed copy of a system file remains.
    for (const auto& [answer, drawings] : {std::pair{IDNO, "[2330.TW]line"}, std::pair{IDYES, ""}}) {
        WhenModal([answer](CWnd& box) {
            AnswerNext(answer);  // the next question is whether to delete the drawings as well
            box.SendMessage(WM_COMMAND, IDYES);
        });
        Run(PageCommand::ResetSystemPage);
        CHECK(SymbolOf(0) == "2330.TW");
        CHECK(Frame(0).GetActiveTabData()->GetToolDataCommand() == drawings);
        CHECK(velRcGetRWFileArr().empty() == (answer == IDYES));
    }
}

TEST_CASE_FIXTURE(CPageFixture, "what cannot be opened leaves the running page, and a half-read file is never written")
{
    MakePanes({0, 0});
    const CChildViewWnd* running = Doc().GetRootWindow();
    // A missing file, an unknown module, a module that refuses, an unknown scheme and a bad name.
    // Each has to fail before the running page is given up or a step is added to the history.
    for (const char* url :
         {"page:///no/such.velp", "module://17", "module://8?refused", "ftp://x", "page://[PELM.RCFILE]\\.."})
        CHECK_FALSE(Doc().Open(url));
    CHECK(Doc().GetRootWindow() == running);
    CHECK_FALSE(IsEnabled(PageCommand::Back));

    const Path damaged = DataFolder() / "damaged.velp";
    CString bytes = Saved();
    // Changes the page number so that the file can be read only in part. It still opens, with a
    // notice for the user.
    bytes.Replace("PageNo=\"1\"", "PageNo=\"2\"");
    REQUIRE(WriteFileAtomically(damaged, bytes));
    REQUIRE(Doc().Open("page://" + damaged.string()));
    CHECK(Doc().TakeNotice());
    Run(PageCommand::SplitTwoRows);
    Run(PageCommand::Back);
    Run(PageCommand::Forward);
    // Agrees to save the damaged page, which has to go to mine.velp. The second question is
    // prepared inside, because it comes up only after the first box.
    WhenModal([](CWnd& box) {
        box.SendMessage(WM_COMMAND, IDYES);
        AnswerNext(IDNO);  // answers the question about the untitled page in the history
    });
    CHECK(Doc().SaveModified());
    CHECK(*ReadFile(damaged) == bytes);
    // Two panes and the one from the split: the change was saved, but to the new file.
    CHECK(LoadPage(PageFile().string())->pages->GetActivePage()->GetPaneCount() == 3);
}

TEST_CASE_FIXTURE(CPageFixture, "closing asks only about what would be lost")
{
    // A new page that was not touched closes without a question, so no answer is prepared.
    CHECK(Doc().SaveModified());
    MakePanes({0, 0});
    AnswerNext(IDCANCEL);
    CHECK_FALSE(Doc().SaveModified());

    Run(PageCommand::Save);
    GetSysParam().AutoSavePage = false;
    // With automatic saving off, a changed symbol alone still brings up no question, while the
    // split below does.
    SendSymbol(View(), "2317.TW");
    CHECK(Doc().SaveModified());
    Run(PageCommand::SplitTwoRows);
    AnswerNext(IDNO);
    CHECK(Doc().SaveModified());
    REQUIRE(Doc().Open("page://" + PageFile().string()));
    // Answering no dropped the split, yet the symbol picked before it was kept.
    CHECK(View().GetPaneFrameCount() == 2);
    CHECK(SymbolOf(1) == "2317.TW");
}

TEST_CASE_FIXTURE(CPageFixture,
                  "the history returns to a module's place, and to the view that a page's content asks for")
{
    // The content name has to lead back to the view registered for it when the history builds the
    // page again.
    Doc().GetActivePageData()->Content = "TestContent";
    REQUIRE(Doc().Open("module://8;KeloHELP"));
    Doc().GetRootWindow()->ReturnToPlace("third row");

    Run(PageCommand::Back);
    CHECK(dynamic_cast<CTestPageViewWnd*>(Doc().GetRootWindow()));
    CHECK_FALSE(Doc().GetHelpFlag());
    Run(PageCommand::Forward);
    CHECK(Doc().GetRootWindow()->GetPlace() == "third row");
    CHECK(Doc().GetHelpFlag());

    // Opening the module anew is a new visit, so it starts without the place kept for the earlier
    // one.
    REQUIRE(Doc().Open("module://8"));
    CHECK(Doc().GetRootWindow()->GetPlace() == "");
}
