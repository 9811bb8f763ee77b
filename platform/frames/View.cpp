/*
 * Ties a window to a document: creation registers the view with the document named in the create
 * parameters, and the destructor takes it out again. Painting and printing both end in the derived
 * class's OnDraw. Commands that the window leaves unhandled go on to the document.
 */
#include "platform/frames/View.h"

#include "platform/frames/Document.h"
#include "platform/frames/FrameWnd.h"
#include "platform/windows/WindowDC.h"

const MessageMap CView::s_messages{&CWnd::s_messages,
                                   {
                                       {WM_CREATE, &CView::OnCreate},
                                       {WM_PAINT, &CView::OnPaint},
                                       {WM_INITIALUPDATE, &CView::OnInitialUpdate},
                                   }};

CView::~CView()
{
    if (m_pDocument)
        m_pDocument->RemoveView(this);
}

CFrameWnd* CView::GetParentFrame() const
{
    return FindAncestor<CFrameWnd>();
}

void CView::OnInitialUpdate()
{
    Invalidate();
}

void CView::OnActivateView(BOOL activate, CView*, CView*)
{
    // In a window that is not the active one, the focus stays where it is.
    if (activate && GetTopLevelWindow() == GetActiveWindow())
        SetFocus();
}

BOOL CView::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    return CWnd::OnCmdMsg(id, code, extra, handlerInfo)
           || (m_pDocument && m_pDocument->OnCmdMsg(id, code, extra, handlerInfo));
}

BOOL CView::OnPreparePrinting(CPrintInfo* info)
{
    if (m_pDocument)
        info->title = m_pDocument->GetTitle();
    return TRUE;
}

void CView::OnPrint(CDC* dc, CPrintInfo*)
{
    OnDraw(dc);
}

void CView::PostNcDestroy()
{
    // Nothing may use the view after this, and it must come from new.
    delete this;
}

int CView::OnCreate(CREATESTRUCT* create)
{
    // Without a context or document, creation still succeeds.
    if (const auto* context = static_cast<CCreateContext*>(create->lpCreateParams); context && context->m_pCurrentDoc)
        context->m_pCurrentDoc->AddView(this);
    return 0;
}

void CView::OnPaint()
{
    CPaintDC dc(this);
    OnDraw(&dc);
}
