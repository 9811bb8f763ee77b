/*
 * Builds document, frame and view from three factories and keeps the documents. CreateNewDocument
 * comes first, since the frame is loaded with a context that names the document;
 * InitialUpdateFrame follows once the frame exists. Documents live in m_documents until
 * RemoveDocument erases them.
 */
#include "platform/frames/DocTemplate.h"

#include "platform/core/ScopeExit.h"
#include "platform/frames/View.h"

CDocTemplate::CDocTemplate(UINT resourceId, DocumentClasses classes)
    : m_resourceId(resourceId)
    , m_classes(std::move(classes))
{
}

CDocTemplate::~CDocTemplate() = default;

void CDocTemplate::SetMainFrame(CWnd* frame)
{
    // Keeps the handle, not the object, so GetMainFrame looks the window up anew at each call.
    // Null clears it.
    m_mainFrame = frame ? frame->GetSafeHwnd() : HWND{};
}

CWnd* CDocTemplate::GetMainFrame() const
{
    return CWnd::FromHandle(m_mainFrame);
}

CDocument* CDocTemplate::CreateNewDocument()
{
    CDocument* document = m_documents.emplace_back(m_classes.makeDocument()).get();
    document->m_template = this;
    return document;
}

CFrameWnd* CDocTemplate::CreateNewFrame(CDocument* document, CFrameWnd*)
{
    // Keeps the document alive if its frame cannot be made: the view is then destroyed, and a document would be deleted
    // with its last view.
    const ScopedValue keepDocument(document->m_bAutoDelete, FALSE);
    // The view is not made here: LoadFrame gets its factory together with the document.
    CCreateContext context{m_classes.makeView, document};
    CFrameWnd* frame = m_classes.makeFrame().release();
    return frame->LoadFrame(m_resourceId, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, GetMainFrame(), &context) ? frame
                                                                                                          : nullptr;
}

void CDocTemplate::InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible)
{
    if (frame)
        frame->InitialUpdateFrame(document, makeVisible);
}

void CDocTemplate::RemoveDocument(CDocument* document)
{
    // Erasing the unique_ptr deletes the document, so the caller's pointer dangles afterwards. A
    // document that is not in the list changes nothing.
    std::erase_if(m_documents, [&](const auto& owned) { return owned.get() == document; });
}

std::vector<CDocument*> CDocTemplate::GetDocuments() const
{
    std::vector<CDocument*> documents;
    for (const auto& document : m_documents)
        documents.push_back(document.get());
    return documents;
}

void CDocTemplate::CloseAllDocuments()
{
    // Walks a copy of the list, because a document that closes may be removed from m_documents
    // during the loop.
    for (CDocument* document : GetDocuments())
        document->OnCloseDocument();
}
