#include "platform/frames/FrameWnd.h"

#include "platform/bars/CommandBars.h"
#include "platform/bars/StatusBar.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/Theme.h"
#include "platform/frames/Document.h"
#include "platform/frames/View.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/WindowDC.h"

namespace {

CString FirstLineOf(cstr text)
{
    return text.substr(0, text.find('\n'));
}

CRect DefaultFrameRect()
{
    const CRect workArea = GetMonitors().front().workArea;
    return workArea.Deflated(workArea.Width() / 8, workArea.Height() / 8);
}

}  // namespace

const MessageMap CFrameWnd::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_CREATE, &CFrameWnd::OnCreate},
                                           {WM_CLOSE, &CFrameWnd::OnClose},
                                           {WM_DESTROY, &CFrameWnd::OnDestroy},
                                           {WM_SIZE, &CFrameWnd::OnSize},
                                           {WM_SHOWWINDOW, &CFrameWnd::OnShowWindow},
                                           {WM_SETFOCUS, &CFrameWnd::OnSetFocus},
                                           {WM_PAINT, &CFrameWnd::OnPaint},
                                           {WM_RECALCPARENT, &CFrameWnd::OnRecalcParent},
                                           {WM_SETMESSAGESTRING, &CFrameWnd::OnSetMessageString},
                                       }};

CFrameWnd::CFrameWnd() = default;
CFrameWnd::~CFrameWnd() = default;

BOOL CFrameWnd::LoadFrame(UINT resourceId, DWORD style, CWnd* parent, CCreateContext* context)
{
    m_title = FirstLineOf(LoadString(resourceId));
    const bool isChild = style & WS_CHILD;
    if (!isChild)
        LoadAccelTable(resourceId);
    if (!CreateEx(0, "Frame", m_title, style, isChild ? parent->GetClientRect() : DefaultFrameRect(), parent, 0,
                  context))
        return FALSE;
    RecalcLayout();
    return TRUE;
}

void CFrameWnd::ActivateFrame(int showCommand)
{
    ShowWindow(showCommand != -1 ? showCommand : IsIconic() ? SW_RESTORE : SW_SHOW);
    SetForegroundWindow();
}

void CFrameWnd::InitialUpdateFrame(CDocument*, BOOL makeVisible)
{
    if (!GetActiveView())
        SetActiveView(dynamic_cast<CView*>(GetDescendantWindow(AFX_IDW_PANE_FIRST)), FALSE);
    if (makeVisible) {
        SendMessageToDescendants(WM_INITIALUPDATE);
        ActivateFrame();
        if (CView* view = GetActiveView())
            view->OnActivateView(TRUE, view, view);
    }
    OnUpdateFrameTitle(TRUE);
}

void CFrameWnd::RecalcLayout(BOOL)
{
    if (m_inLayout || IsIconic())
        return;
    const ScopedValue busy(m_inLayout, true);
    FrameLayout layout{{}, GetClientRect()};
    for (const FrameLayer layer :
         {FrameLayer::StatusBar, FrameLayer::CommandBars, FrameLayer::ControlBars, FrameLayer::DockingPanes}) {
        layout.layer = layer;
        SendMessageToDescendants(WM_SIZEPARENT, 0, ToParam(&layout), FALSE);
    }
    if (CWnd* main = GetDlgItem(AFX_IDW_PANE_FIRST))
        main->MoveWindow(layout.free);
}

CView* CFrameWnd::GetActiveView() const
{
    return FromHandleAs<CView>(m_activeView);
}

void CFrameWnd::SetActiveView(CView* view, BOOL notify)
{
    CView* old = GetActiveView();
    if (view == old)
        return;
    m_activeView = HandleOf(view);
    if (old)
        old->OnActivateView(FALSE, view, old);
    if (view && notify)
        view->OnActivateView(TRUE, view, old);
}

CDocument* CFrameWnd::GetActiveDocument()
{
    const CView* view = GetActiveView();
    return view ? view->GetDocument() : nullptr;
}

void CFrameWnd::OnUpdateFrameTitle(BOOL addToTitle)
{
    if (!(GetStyle() & FWS_ADDTOTITLE))
        return;
    const CDocument* document = addToTitle ? GetActiveDocument() : nullptr;
    SetWindowText(document ? m_title + " - " + document->GetTitle() : m_title);
}

void CFrameWnd::GetMessageString(UINT id, CString& message) const
{
    message = FirstLineOf(LoadString(id));
}

void CFrameWnd::SetMessageText(cstr text)
{
    if (CWnd* bar = GetMessageBar())
        bar->SetWindowText(text);
}

CWnd* CFrameWnd::GetMessageBar()
{
    return GetDlgItem(AFX_IDW_STATUS_BAR);
}

void CFrameWnd::ShowControlBar(CWnd* bar, BOOL show)
{
    bar->ShowWindow(show ? SW_SHOWNA : SW_HIDE);
    RecalcLayout();
}

BOOL CFrameWnd::InitCommandBars()
{
    return InitCommandBars(std::make_unique<CXTPCommandBars>());
}

BOOL CFrameWnd::InitCommandBars(std::unique_ptr<CXTPCommandBars> commandBars)
{
    m_commandBars = std::move(commandBars);
    return m_commandBars->SetSite(this);
}

BOOL CFrameWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if (CView* view = GetActiveView(); view && view->OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    if (CWnd::OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    return !(GetStyle() & WS_CHILD) && AfxGetApp() && AfxGetApp()->OnCmdMsg(id, code, extra, handlerInfo);
}

BOOL CFrameWnd::PreTranslateMessage(MSG* message)
{
    // When this frame is the main window, the messages of all other windows pass through here, too.
    const CWnd* target = FromHandle(message->hwnd);
    const bool isOurs = target && target->GetTopLevelWindow() == GetTopLevelWindow();
    if (isOurs
        && ((m_commandBars && m_commandBars->PreTranslateFrameMessage(*message))
            || m_accelerators.Translate(*this, *message)))
        return TRUE;
    return CWnd::PreTranslateMessage(message);
}

BOOL CFrameWnd::OnCreateClient(CREATESTRUCT*, CCreateContext* context)
{
    if (!context || !context->makeView)
        return TRUE;
    return context->makeView().release()->Create("View", "", WS_CHILD | WS_VISIBLE, GetClientRect(), this,
                                                 AFX_IDW_PANE_FIRST, context);
}

void CFrameWnd::PostNcDestroy()
{
    delete this;
}

int CFrameWnd::OnCreate(CREATESTRUCT* create)
{
    return OnCreateClient(create, static_cast<CCreateContext*>(create->lpCreateParams)) ? 0 : -1;
}

void CFrameWnd::OnClose()
{
    CDocument* document = CFrameWnd::GetActiveDocument();
    if (!document || document->SaveModified())
        DestroyWindow();
}

void CFrameWnd::OnDestroy()
{
    m_inLayout = true;  // stays true from now on, so that no layout starts while the bars are destroyed
    CWnd::OnDestroy();
}

void CFrameWnd::OnSize(UINT type, int, int)
{
    if (type != SIZE_MINIMIZED)
        RecalcLayout();
}

// OnShowWindow posts a new layout, because floating bars can be placed only once the frame is visible, and this message
// comes before that.
void CFrameWnd::OnShowWindow(BOOL shown)
{
    if (shown && m_commandBars)
        PostMessage(WM_RECALCPARENT);
}

void CFrameWnd::OnSetFocus(CWnd*)
{
    if (CView* view = GetActiveView())
        view->SetFocus();
}

void CFrameWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(dc.m_ps.rcPaint, GetTheme().page);
}

void CFrameWnd::OnRecalcParent()
{
    RecalcLayout();
}

void CFrameWnd::OnSetMessageString(UINT id)
{
    CString message;
    GetMessageString(id != 0 ? id : AFX_IDS_IDLEMESSAGE, message);
    SetMessageText(message);
}
