/*
 * Connects a work-space's frame with the view inside it: finds view and document through the child
 * window, shows the document's title, and passes activation on to the view.
 */
#include "pages/view/ChildFrame.h"

#include "pages/view/VelDoc.h"
#include "pages/view/VelDocTemplate.h"
#include "pages/view/VelView.h"

CvelView* CChildFrame::GetView() const
{
    // Null while there is no such child, or when it is of another class; callers have to check.
    return dynamic_cast<CvelView*>(GetDlgItem(AFX_IDW_PANE_FIRST));
}

CvelDoc* CChildFrame::GetDocument() const
{
    return GetView() ? GetView()->GetDocument() : nullptr;
}

void CChildFrame::OnUpdateFrameTitle(BOOL)
{
    const CvelDoc* document = GetDocument();
    if (!document)
        return;
    SetWindowText(document->GetMarkedTitle());
    static_cast<CvelDocTemplate*>(document->GetDocTemplate())->AnnounceTitle(*document);
}

void CChildFrame::OnMDIActivate(BOOL activate, CWnd* activated, CWnd* deactivated)
{
    if (CvelView* view = GetView())
        view->ActivateRootWindow(activate);
    CMDIChildWnd::OnMDIActivate(activate, activated, deactivated);
}
