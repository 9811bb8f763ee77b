#include "platform/bars/CommandBars.h"
#include "platform/bars/ControlComboBox.h"
#include "platform/bars/StatusBar.h"
#include "platform/frames/ControlBar.h"
#include "platform/frames/DocTemplate.h"
#include "platform/frames/DockingPane.h"
#include "platform/frames/MDIFrameWnd.h"
#include "platform/frames/View.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDM_MAIN = 2, IDBAR_GENERAL = 6993, IDBAR_TOOLS = 6994;
constexpr UINT ID_NEW = 6001, ID_OPEN = 6002, ID_SAVE = 6003, ID_PRINT = 6008, ID_BACK = 6201, ID_CODE = 5013,
               ID_PICK = 5003;

std::vector<CString> s_handled;

class CTestDocument : public CDocument {
public:
    BOOL OnOpenDocument(cstr) override { return TRUE; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    void OnSave() { s_handled.push_back("document " + GetTitle()); }
};

const MessageMap CTestDocument::s_messages{&CCmdTarget::s_messages, {{Command{ID_SAVE}, &CTestDocument::OnSave}}};

class CTestView : public CView {
    void OnDraw(CDC*) override {}
};

class CTestFrame : public CMDIFrameWnd {
public:
    CTestFrame()
    {
        s_handled.clear();
        LoadFrame(IDM_MAIN);
        MoveWindow(0, 0, 1100, 600);
        InitCommandBars();
        GetCommandBars()->SetMenu("", IDM_MAIN);
        m_general = AddBar(IDBAR_GENERAL);
        m_tools = AddBar(IDBAR_TOOLS);
        m_status.Create(this);
        m_status.SetIndicators(std::array{0U});
        m_template.SetMainFrame(this);
        ActivateFrame();
        RecalcLayout();
        PumpMessages();
    }
    ~CTestFrame() override { DestroyWindow(); }

    CRect GetMiddle() const { return GetMDIClient()->GetRectInParent(); }
    CDocument* AddDocument(cstr title)
    {
        CDocument* document = m_template.CreateNewDocument();
        document->SetTitle(title);
        m_template.InitialUpdateFrame(m_template.CreateNewFrame(document), document);
        return document;
    }
    void ClickControl(UINT id)
    {
        Click(*m_general, m_general->GetControls()->FindControl(id)->GetRect().CenterPoint());
    }

    CXTPToolBar *m_general, *m_tools;
    CXTPStatusBar m_status;
    CDocTemplate m_template{IDM_MAIN, DocumentClasses::Of<CTestDocument, CMDIChildWnd, CTestView>()};

protected:
    void PostNcDestroy() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    CXTPToolBar* AddBar(UINT id)
    {
        CXTPToolBar* bar = GetCommandBars()->Add(id, "");
        bar->LoadToolBar(id);
        return bar;
    }
    void OnAny(UINT id) { s_handled.push_back(fmt::format("frame {}", id)); }
    void OnUpdatePrint(CCmdUI* state) { state->Enable(FALSE); }
    void OnField(NMXTPCONTROL* notice, LRESULT* result)
    {
        s_handled.push_back(static_cast<CXTPControlEdit*>(notice->pControl)->GetEditText());
        *result = 1;
    }
};

const MessageMap CTestFrame::s_messages{&CMDIFrameWnd::s_messages,
                                        {
                                            {Command{ID_NEW, ID_PRINT}, &CTestFrame::OnAny},
                                            {UpdateCommand{ID_PRINT}, &CTestFrame::OnUpdatePrint},
                                            {Notification{CBN_XTP_EXECUTE, ID_PICK, ID_CODE}, &CTestFrame::OnField},
                                        }};

using Texts = std::vector<CString>;

}  // namespace

TEST_CASE("a command reaches the document of the active child before the frame")
{
    CTestFrame frame;
    CDocument* first = frame.AddDocument("a");
    frame.AddDocument("b");
    frame.SendMessage(WM_COMMAND, ID_SAVE);
    first->GetFirstView()->GetParentFrame()->ActivateFrame();
    frame.SendMessage(WM_COMMAND, ID_SAVE);
    CHECK(first->GetFirstView()->GetClientRect().Size() == frame.GetMiddle().Size());

    frame.MDIGetActive()->SendMessage(WM_CLOSE);
    frame.SendMessage(WM_COMMAND, ID_SAVE);
    CHECK(s_handled == Texts{"document b", "document a", "frame 6003"});
    CHECK(frame.m_template.GetDocuments().size() == 1);
}

TEST_CASE("buttons, menus and keys run only commands that are enabled")
{
    CTestFrame frame;
    frame.LoadAccelTable(15);
    frame.m_general->OnUpdateCmdUI();
    for (const UINT id : {ID_NEW, ID_PRINT, ID_BACK})
        frame.ClickControl(id);
    PressKey('P', WithControl);
    PressKey('S', WithControl);
    WhenModal([&](CWnd&) {
        PressKey(VK_DOWN);
        KeepPicture(frame, "frame-menu");
        PressKey(VK_RETURN);
    });
    PressKey('F', WithAlt);
    CHECK(s_handled == Texts{"frame 6001", "frame 6003", "frame 6002"});
}

TEST_CASE("the keypad's 0 runs no command from a field, though NumLock is off")
{
    CTestWindow host;
    CEdit field;
    field.Create(WS_VISIBLE, {10, 10, 110, 40}, &host, 1);
    CAcceleratorTable keys;
    REQUIRE(keys.Load(15));
    const CMessageHook accelerators([&](MSG& message) { return keys.Translate(host, message) != FALSE; });
    field.SetFocus();
    host.m_commands.clear();
    PressKeypadArrow(VK_INSERT, VK_NUMPAD0);
    CHECK(host.m_commands.empty());
    PressKey(VK_INSERT);
    CHECK(host.m_commands.size() == 1);
}

TEST_CASE("a field executes by Enter or by a row of its list, and Escape takes the typing back")
{
    CTestFrame frame;
    frame.m_general->GetControls()->RemoveAll();
    auto* pick = frame.m_general->GetControls()->Add(std::make_unique<CXTPControlComboBox>(), ID_PICK);
    auto* code = frame.m_general->GetControls()->Add(
        std::make_unique<CXTPControlComboBox>(CXTPControlComboBox::Kind::Editable), ID_CODE);
    for (const char* row : {"1101", "2330"}) {
        pick->AddString(row);
        code->AddString(row);
    }
    PumpMessages();

    code->FocusAndSelectAll();
    TypeText("2317");
    PressKey(VK_RETURN);
    TypeText("99");
    PressKey(VK_ESCAPE);
    CHECK(code->GetEditText() == "2317");

    code->FocusAndSelectAll();
    code->SetEnabled(FALSE);
    CHECK(frame.HasFocus());  // the focus goes to the frame, not to the tool bar, which has no use for keys
    code->SetEnabled(TRUE);

    code->FocusAndSelectAll();
    for (const UINT key : {VK_DOWN, VK_DOWN, VK_DOWN, VK_RETURN})
        PressKey(key);
    frame.ClickControl(ID_PICK);
    KeepPicture(frame, "frame-list");
    ClickText(*pick->GetListBoxCtrl(), "1101");
    CHECK(s_handled == Texts{"2317", "2330", "1101"});
    CHECK_FALSE(pick->GetDroppedState());

    frame.ClickControl(ID_PICK);
    ClickText(*pick->GetListBoxCtrl(), "1101");
    CHECK(s_handled.size() == 3);
    frame.ClickControl(ID_PICK);
    for (const UINT key : {VK_HOME, VK_END, VK_RETURN})
        PressKey(key);
    CHECK(s_handled == Texts{"2317", "2330", "1101", "2330"});

    frame.ClickControl(ID_PICK);
    CWnd dialog;
    dialog.CreateEx(0, nullptr, "", WS_POPUP | WS_CAPTION, {300, 100, 400, 200}, &frame);
    WhenModal([&](CWnd&) {
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);  // a dialog is open, so the tool bar must not act on this key
        dialog.EndModalLoop(1);
    });
    dialog.RunModalLoop();
    CHECK(s_handled.size() == 4);
}

TEST_CASE("crossing a list marks nothing; a click beside it does its work only if the list came with the typing")
{
    CTestFrame frame;
    frame.LoadAccelTable(15);
    auto* code = frame.m_general->GetControls()->Add(
        std::make_unique<CXTPControlComboBox>(CXTPControlComboBox::Kind::Editable), ID_CODE);
    for (const char* row : {"1101", "2330"})
        code->AddString(row);
    PumpMessages();

    const auto openByTyping = [&] {
        code->FocusAndSelectAll();
        TypeText("2317");
        code->ShowDropDown(TRUE, CXTPControlComboBox::OpenedBy::Typing);
    };
    openByTyping();
    MoveMouse(*code->GetListBoxCtrl(), {10, 10});
    MoveMouse(*code->GetListBoxCtrl(), {10, 30});
    PressKey(VK_RETURN);
    CHECK(s_handled == Texts{"2317"});

    openByTyping();
    frame.ClickControl(ID_NEW);
    CHECK_FALSE(code->GetDroppedState());
    CHECK(s_handled == Texts{"2317", "frame 6001"});

    frame.ClickControl(ID_CODE);
    PressKey(VK_DOWN);
    frame.ClickControl(ID_NEW);
    CHECK_FALSE(code->GetDroppedState());
    CHECK(code->GetEditText() == "2317");
    CHECK(s_handled.size() == 2);
    frame.ClickControl(ID_NEW);
    CHECK(s_handled.size() == 3);
}

TEST_CASE("buttons that do not fit are offered in the overflow menu")
{
    CTestFrame frame;
    frame.MoveWindow(0, 0, 150, 400);
    CXTPControl* open = frame.m_general->GetControls()->FindControl(ID_OPEN);
    REQUIRE_FALSE(open->IsVisible());
    WhenModal([&](CWnd& menu) {
        if (!ClickText(menu, StripMnemonics(open->GetCaption())))
            PressKey(VK_ESCAPE);
    });
    Click(*frame.m_general, {frame.m_general->GetClientRect().right - 10, 20});
    CHECK(s_handled == Texts{"frame 6002"});
}

TEST_CASE("keys reach a menu that does not fit on the menu bar")
{
    CTestFrame frame;
    CXTPMenuBar& bar = *frame.GetCommandBars()->GetMenuBar();
    CMenu menus;
    menus.AppendPopup("&File").AppendMenu(MF_STRING, ID_OPEN, "Open");
    menus.AppendPopup(CString(300, 'x')).AppendMenu(MF_STRING, ID_NEW, "New");
    bar.SetMenu(menus);
    PumpMessages();
    REQUIRE_FALSE(bar.GetControls()->GetAt(1)->IsVisible());
    WhenModal([](CWnd&) {
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        PressKey(VK_RIGHT);
    });
    PressKey('F', WithAlt);
    CHECK(s_handled == Texts{fmt::format("frame {}", ID_NEW)});
}

TEST_CASE("bars are dragged to other places, and come back there from their saved state")
{
    CString state;
    CRect middle;
    {
        CTestFrame frame;
        const CRect before = frame.GetMiddle();
        Drag(*frame.m_tools, {2, 20}, {400, 250});
        CHECK(frame.m_tools->GetPosition() == xtpBarFloating);
        CHECK(frame.GetMiddle().top < before.top);
        Drag(*frame.m_general, {2, 20}, {2, 300});
        CHECK(frame.m_general->GetPosition() == xtpBarLeft);
        CWnd& floating = *frame.m_tools->GetParent();
        const CPoint leftEdge = frame.GetWindowRect().TopLeft() + CSize(2, 300);
        Drag(floating, {30, -10}, leftEdge + -floating.GetWindowRect().TopLeft());
        CHECK(frame.m_tools->GetPosition() == xtpBarLeft);
        frame.GetCommandBars()->FloatToolBar(frame.m_tools, {400, 250});
        frame.m_tools->SetVisible(FALSE);
        state = frame.GetCommandBars()->SaveBarState();
        middle = frame.GetMiddle();
    }
    CTestFrame frame;
    const CRect untouched = frame.GetMiddle();
    CHECK_FALSE(frame.GetCommandBars()->LoadBarState(state + "6993,1,9,0,0,0;"));
    CHECK(frame.GetMiddle() == untouched);
    CHECK(frame.GetCommandBars()->LoadBarState(state));
    CHECK(frame.GetMiddle() == middle);
    CHECK_FALSE(frame.m_tools->IsWindowVisible());
}

TEST_CASE("a floating bar goes with its frame, and comes back with it")
{
    CTestFrame frame;
    frame.GetCommandBars()->FloatToolBar(frame.m_tools, {400, 250});
    for (const int command : {SW_HIDE, SW_SHOW}) {
        frame.ShowWindow(command);
        frame.m_tools->DelayLayout();
        PumpMessages();
        CHECK(frame.m_tools->IsWindowVisible() == frame.IsWindowVisible());
    }
}

TEST_CASE("control bars and docking panes take room while docked, and give it back")
{
    CTestFrame frame;
    const CRect whole = frame.GetMiddle();

    CControlBar bar;
    bar.Create(frame, 1);
    bar.SetHeight(60);
    bar.SetVisible(TRUE);
    CHECK(frame.GetMiddle().bottom == whole.bottom - 60);
    bar.SetVisible(FALSE);
    CHECK(frame.GetMiddle() == whole);

    CXTPDockingPaneManager panes;
    panes.InstallDockingPanes(&frame);
    CXTPDockingPane* help = panes.CreatePane(1, {0, 0, 200, 200}, xtpPaneDockRight);
    CWnd content;
    content.Create(nullptr, "", WS_CHILD, {}, &frame, 9);
    help->SetTitle("help");
    help->Attach(&content);
    CHECK(content.GetClientRect().Width() == 200);
    Drag(*content.GetParent(), {2, 100}, {-48, 100});
    CHECK(content.GetClientRect().Width() == 250);
    KeepPicture(frame, "frame-docking");

    panes.FloatPane(help, {300, 300, 500, 450});
    CHECK(content.GetClientRect().Size() == CSize(200, 150));
    CHECK(frame.GetMiddle() == whole);
    panes.DockPane(help, xtpPaneDockRight);
    CHECK(frame.GetMiddle() != whole);
    panes.HidePane(help);
    CHECK_FALSE(content.IsWindowVisible());
    CHECK(frame.GetMiddle() == whole);
}

TEST_CASE("in a narrow frame the status bar's buttons yield to its lights, and a message never covers them")
{
    CTestFrame frame;
    CXTPStatusBar& bar = frame.m_status;
    CButton buttons[3];
    for (int i = 0; i < 3; ++i) {
        const UINT id = ID_NEW + i;
        buttons[i].Create("", WS_CHILD | WS_VISIBLE, {}, &bar, id);
        bar.AddIndicator(id, i + 1);
        bar.SetPaneStyle(i + 1, SBPS_YIELDS);
        bar.SetPaneWidth(i + 1, 100);
        bar.AddControl(&buttons[i], id);
    }
    bar.AddIndicator(9, 4);
    const int width = bar.GetClientRect().Width();
    const auto inSight = [&] { return std::ranges::count_if(buttons, &CWnd::IsWindowVisible); };

    bar.SetPaneText(0, "a message that needs far more room than is left for it beside the buttons");
    for (const auto& [lights, seen] : {std::pair(width - 350, 3), {width - 250, 2}, {width - 350, 3}}) {
        bar.SetPaneWidth(4, lights);
        CHECK(inSight() == seen);
        CHECK(bar.GetPane(4)->rect.Width() == lights);
        CHECK(bar.GetPane(0)->rect.right <= bar.GetPane(1)->rect.left);
    }

    bar.SetPaneWidth(4, width - 250);
    buttons[2].SetWindowText("orders");
    WhenModal([](CWnd& menu) { REQUIRE(ClickText(menu, "orders")); });
    REQUIRE(ClickText(bar, "»"));
    CHECK(s_handled == Texts{"frame 6003"});
    bar.SetPaneWidth(4, width - 350);

    CButton tabs;
    tabs.Create("", WS_CHILD | WS_VISIBLE, {}, &bar, 8);
    bar.AddIndicator(8, 1);
    bar.SetPaneWidth(1, 200);
    bar.AddControl(&tabs, 8);
    bar.SetPaneWidth(5, width - 150);
    CHECK(bar.GetPane(5)->rect.Width() == width - 150);
}
