#include "platform/frames/MDIFrameWnd.h"

#include "platform/drawing/Theme.h"
#include "platform/frames/Document.h"
#include "platform/frames/View.h"
#include "platform/windows/WindowDC.h"

// The parent of the child frames. Hidden child frames keep their size until they are shown again.
class CMDIFrameWnd::CClient : public CWnd {
protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint()
    {
        CPaintDC dc(this);
        dc.FillSolidRect(dc.m_ps.rcPaint, GetTheme().page);
    }
    void OnSize()
    {
        if (CWnd* active = static_cast<CMDIFrameWnd*>(GetParent())->MDIGetActive())
            active->MoveWindow(GetClientRect());
    }
};

const MessageMap CMDIFrameWnd::CClient::s_messages{&CWnd::s_messages,
                                                   {
                                                       {WM_PAINT, &CClient::OnPaint},
                                                       {WM_SIZE, &CClient::OnSize},
                                                   }};

const MessageMap CMDIFrameWnd::s_messages{&CFrameWnd::s_messages,
                                          {
                                              {WM_SETFOCUS, &CMDIFrameWnd::OnSetFocus},
                                          }};

CMDIFrameWnd::CMDIFrameWnd()
    : m_client(std::make_unique<CClient>())
{
}

CMDIFrameWnd::~CMDIFrameWnd() = default;

CMDIChildWnd* CMDIFrameWnd::MDIGetActive() const
{
    return FromHandleAs<CMDIChildWnd>(m_activeChild);
}

void CMDIFrameWnd::MDIActivate(CMDIChildWnd* child)
{
    CMDIChildWnd* old = MDIGetActive();
    if (child == old)
        return;
    m_activeChild = HandleOf(child);
    if (old) {
        old->OnMDIActivate(FALSE, child, old);
        old->ShowWindow(SW_HIDE);
    }
    if (child) {
        child->MoveWindow(m_client->GetClientRect());
        child->ShowWindow(SW_SHOWNA);
        child->OnMDIActivate(TRUE, child, old);
    }
    OnUpdateFrameTitle(TRUE);
}

CWnd* CMDIFrameWnd::GetMDIClient() const
{
    return m_client.get();
}

CFrameWnd* CMDIFrameWnd::GetActiveFrame()
{
    CFrameWnd* child = MDIGetActive();
    return child ? child : this;
}

CDocument* CMDIFrameWnd::GetActiveDocument()
{
    CFrameWnd* child = MDIGetActive();
    return child ? child->GetActiveDocument() : nullptr;
}

BOOL CMDIFrameWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if (CFrameWnd* child = MDIGetActive(); child && child->OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    return CFrameWnd::OnCmdMsg(id, code, extra, handlerInfo);
}

BOOL CMDIFrameWnd::OnCreateClient(CREATESTRUCT*, CCreateContext*)
{
    return m_client->Create("MDIClient", "", WS_CHILD | WS_VISIBLE, GetClientRect(), this, AFX_IDW_PANE_FIRST);
}

void CMDIFrameWnd::OnSetFocus(CWnd*)
{
    if (CWnd* child = MDIGetActive())
        child->SetFocus();
}

const MessageMap CMDIChildWnd::s_messages{&CFrameWnd::s_messages,
                                          {
                                              {WM_DESTROY, &CMDIChildWnd::OnDestroy},
                                          }};

BOOL CMDIChildWnd::LoadFrame(UINT resourceId, DWORD style, CWnd* mdiFrame, CCreateContext* context)
{
    const auto* frame = dynamic_cast<CMDIFrameWnd*>(mdiFrame);
    if (!frame) {
        PostNcDestroy();
        return FALSE;
    }
    if (!CFrameWnd::LoadFrame(resourceId, WS_CHILD | (style & FWS_ADDTOTITLE), frame->GetMDIClient(), context))
        return FALSE;
    ShowWindow(SW_HIDE);  // hides the new frame until it is activated, even if PreCreateWindow has made it visible
    return TRUE;
}

void CMDIChildWnd::ActivateFrame(int)
{
    GetMDIFrame()->MDIActivate(this);
}

void CMDIChildWnd::OnUpdateFrameTitle(BOOL addToTitle)
{
    if (const CDocument* document = GetActiveDocument())
        SetWindowText(document->GetTitle());
    GetMDIFrame()->OnUpdateFrameTitle(addToTitle);
}

CMDIFrameWnd* CMDIChildWnd::GetMDIFrame() const
{
    return FindAncestor<CMDIFrameWnd>();
}

void CMDIChildWnd::OnMDIActivate(BOOL activate, CWnd*, CWnd*)
{
    if (CView* view = GetActiveView())
        view->OnActivateView(activate, view, view);
    if (activate)
        OnUpdateFrameTitle(TRUE);
}

void CMDIChildWnd::OnDestroy()
{
    if (CMDIFrameWnd* frame = GetMDIFrame(); frame && frame->MDIGetActive() == this)
        frame->MDIActivate(nullptr);
    CFrameWnd::OnDestroy();
}
