/*
 * Keeps one child frame per work-space number and finds the document, frame or work-space from one
 * another. m_frames stores window handles, and lookups in both directions go through
 * FindWorkspaceFrame, which returns null for a number without an entry. ActivateWorkspace fills
 * the map when a work-space is first shown. Announcements are passed on only for documents found
 * through that map.
 */
#include "pages/view/VelDocTemplate.h"

#include "pages/view/ChildFrame.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"

CvelDocTemplate::CvelDocTemplate()
    : CMultiDocTemplate(0, DocumentClasses::Of<CvelDoc, CChildFrame, CvelView>())
{
}

CChildFrame* CvelDocTemplate::FindWorkspaceFrame(int workspace) const
{
    return m_frames.contains(workspace) ? CWnd::FromHandleAs<CChildFrame>(m_frames.at(workspace)) : nullptr;
}

CvelDoc* CvelDocTemplate::FindDocument(int workspace) const
{
    const CChildFrame* frame = FindWorkspaceFrame(workspace);
    return frame ? frame->GetDocument() : nullptr;
}

CvelDoc* CvelDocTemplate::ActivateWorkspace(int workspace)
{
    if (CChildFrame* frame = FindWorkspaceFrame(workspace)) {
        frame->ActivateFrame();
        return frame->GetDocument();
    }
    CDocument* document = CreateNewDocument();
    CFrameWnd* frame = CreateNewFrame(document);
    // On failure the new document is closed and m_frames gets no new entry, so the next call tries
    // again.
    if (!frame || !document->OnOpenDocument(START_PAGE_URL)) {
        document->OnCloseDocument();
        return nullptr;
    }
    // Entered before InitialUpdateFrame, so that announcements made during it find the work-space.
    m_frames[workspace] = frame->GetSafeHwnd();
    InitialUpdateFrame(frame, document);
    return FindDocument(workspace);
}

void CvelDocTemplate::AnnouncePage(const CvelDoc& document) const
{
    if (m_onPageShown && FindWorkspace(document))
        m_onPageShown();
}

void CvelDocTemplate::AnnounceTitle(const CvelDoc& document) const
{
    if (const std::optional<int> workspace = FindWorkspace(document); workspace && m_onTitleChanged)
        m_onTitleChanged(*workspace, document);
}

// Empty without a work-space or a callback; KeepForNextStart then keeps no copy of the page.
CString CvelDocTemplate::NameInNotes(const CvelDoc& document) const
{
    const std::optional<int> workspace = FindWorkspace(document);
    return workspace && m_nameInNotes ? m_nameInNotes(*workspace) : CString();
}

std::optional<int> CvelDocTemplate::FindWorkspace(const CvelDoc& document) const
{
    const auto found =
        std::ranges::find_if(m_frames, [&](const auto& entry) { return FindDocument(entry.first) == &document; });
    return found == m_frames.end() ? std::nullopt : std::optional(found->first);
}
