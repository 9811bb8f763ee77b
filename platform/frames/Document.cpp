#include "platform/frames/Document.h"

#include "platform/frames/DocTemplate.h"
#include "platform/frames/View.h"

CDocument::~CDocument()
{
    for (CView* view : m_views)
        view->m_pDocument = nullptr;
}

void CDocument::SetTitle(cstr title)
{
    m_title = title;
    UpdateFrameTitles();
}

void CDocument::AddView(CView* view)
{
    m_views.push_back(view);
    view->m_pDocument = this;
}

void CDocument::RemoveView(CView* view)
{
    std::erase(m_views, view);
    view->m_pDocument = nullptr;
    if (m_views.empty() && m_bAutoDelete)
        OnCloseDocument();
}

void CDocument::UpdateFrameTitles()
{
    for (CView* view : m_views) {
        if (CFrameWnd* frame = view->GetParentFrame())
            frame->OnUpdateFrameTitle(TRUE);
    }
}

void CDocument::OnCloseDocument()
{
    // keeps the last view from closing the document a second time
    const BOOL autoDelete = std::exchange(m_bAutoDelete, FALSE);
    while (CView* view = GetFirstView()) {
        CFrameWnd* frame = view->GetParentFrame();
        (frame ? static_cast<CWnd*>(frame) : view)->DestroyWindow();
        std::erase(m_views, view);
    }
    m_bAutoDelete = autoDelete;
    if (m_bAutoDelete && m_template)
        m_template->RemoveDocument(this);
}
