#include "platform/frames/DocTemplate.h"

#include "platform/core/ScopeExit.h"
#include "platform/frames/View.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_UNTITLED = 61443;  // 未命名%d

}  // namespace

CDocTemplate::CDocTemplate(UINT resourceId, DocumentClasses classes)
    : m_resourceId(resourceId)
    , m_classes(std::move(classes))
{
}

CDocTemplate::~CDocTemplate() = default;

void CDocTemplate::SetMainFrame(CWnd* frame)
{
    m_mainFrame = frame ? frame->GetSafeHwnd() : HWND{};
}

CWnd* CDocTemplate::GetMainFrame() const
{
    return CWnd::FromHandle(m_mainFrame);
}

CDocument* CDocTemplate::OpenDocumentFile(cstr path, BOOL makeVisible)
{
    CDocument* document = CreateNewDocument();
    CFrameWnd* frame = CreateNewFrame(document);
    if (frame && path.empty())
        SetDefaultTitle(document);
    if (!frame || !(path.empty() ? document->OnNewDocument() : document->OnOpenDocument(path))) {
        document->OnCloseDocument();
        return nullptr;
    }
    if (path.empty())
        ++m_nUntitledCount;
    else
        document->SetPathName(path);
    InitialUpdateFrame(frame, document, makeVisible);
    return document;
}

CDocument* CDocTemplate::CreateNewDocument()
{
    CDocument* document = m_documents.emplace_back(m_classes.makeDocument()).get();
    document->m_template = this;
    return document;
}

CFrameWnd* CDocTemplate::CreateNewFrame(CDocument* document, CFrameWnd*)
{
    // A frame that fails half-way takes its view with it; the document stays the caller's to close.
    const ScopedValue keepDocument(document->m_bAutoDelete, FALSE);
    CCreateContext context{m_classes.makeView, document, this};
    CFrameWnd* frame = m_classes.makeFrame().release();
    return frame->LoadFrame(m_resourceId, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, GetMainFrame(), &context) ? frame
                                                                                                          : nullptr;
}

void CDocTemplate::InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible)
{
    if (frame)
        frame->InitialUpdateFrame(document, makeVisible);
}

void CDocTemplate::SetDefaultTitle(CDocument* document)
{
    document->SetTitle(Format(LoadString(IDS_UNTITLED), m_nUntitledCount + 1));
}

void CDocTemplate::RemoveDocument(CDocument* document)
{
    std::erase_if(m_documents, [&](const auto& owned) { return owned.get() == document; });
}

std::vector<CDocument*> CDocTemplate::GetDocuments() const
{
    std::vector<CDocument*> documents;
    for (const auto& document : m_documents)
        documents.push_back(document.get());
    return documents;
}

BOOL CDocTemplate::SaveAllModified()
{
    return std::ranges::all_of(GetDocuments(), &CDocument::SaveModified);
}

void CDocTemplate::CloseAllDocuments()
{
    for (CDocument* document : GetDocuments())
        document->OnCloseDocument();
}

BOOL CDocManager::SaveAllModified()
{
    return std::ranges::all_of(m_templates, &CDocTemplate::SaveAllModified);
}

void CDocManager::CloseAllDocuments()
{
    for (const auto& docTemplate : m_templates)
        docTemplate->CloseAllDocuments();
}
