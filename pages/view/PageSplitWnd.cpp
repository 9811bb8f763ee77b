/*
 * Shows the panes of one page as frames and keeps the page's data in step with them. Create makes
 * a frame for each pane, and InitialUpdate must follow to fill them, partly through posted calls.
 * OnPanesChanged writes the arrangement back, so that a frame's index is also its place in `panes`
 * and the value that Active uses. Splitting and deleting activate the next pane through the view,
 * and then refresh all frames.
 */
#include "pages/view/PageSplitWnd.h"

#include "app/MainFrameInterface.h"
#include "pages/view/PageViewWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int smallestPane = 24;  // pixels; still large enough to be clicked
constexpr int panesAtOnce = 8;

}  // namespace

const MessageMap CPageSplitWnd::s_messages{&CVELSplitWnd::s_messages,
                                           {
                                               {WM_PAINT, &CPageSplitWnd::OnPaint},
                                               {WM_COLOR_SET_CHANGED, &CPageSplitWnd::OnColorSetChanged},
                                           }};

CPageSplitWnd::CPageSplitWnd(CPageViewWnd& view, std::shared_ptr<CPageData> page)
    : m_view(view)
    , m_page(std::move(page))
{
}

BOOL CPageSplitWnd::Create(const CRect& rect)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD, rect, &m_view, 1))
        return FALSE;
    Panes frames;
    for (const auto& pane : m_page->panes)
        frames.push_back(CreateFrame(pane));
    CLayout layout = m_page->GetLayout();
    layout.SetMinSize(smallestPane);
    SetPanes(layout, std::move(frames));
    // This comes after SetPanes, because GetFrame looks among the panes that the base class holds.
    m_active = GetFrame(m_page->Active);
    return TRUE;
}

// Fills the first panes at once, and the others one after another: 32 charts would block the program for too long.
void CPageSplitWnd::InitialUpdate()
{
    // This needs m_active from Create. It also clears a stored Zoom that CanZoom does not allow,
    // such as on a page with one pane.
    SetZoom(m_page->Zoom);
    const std::vector<CPaneFrame*> frames = GetFrames();
    std::ranges::for_each(frames | std::views::take(panesAtOnce), &CPaneFrame::InitialUpdate);
    // With 12 panes and pane 10 active, panes 0 to 7 and pane 10 are filled here, so that the user
    // need not wait for the pane he works in.
    if (m_page->Active >= panesAtOnce)
        m_active->InitialUpdate();
    for (CPaneFrame* frame : frames | std::views::drop(panesAtOnce))
        PostCall(frame->m_hWnd, [frame] { frame->InitialUpdate(); });
}

CPaneFrame* CPageSplitWnd::GetFrame(int index) const
{
    // The cast holds because the panes handed to the base class come from CreateFrame.
    return static_cast<CPaneFrame*>(GetPane(index));
}

std::vector<CPaneFrame*> CPageSplitWnd::GetFrames() const
{
    std::vector<CPaneFrame*> frames;
    for (int index = 0; index < GetPaneCount(); ++index)
        frames.push_back(GetFrame(index));
    return frames;
}

void CPageSplitWnd::SetActiveFrame(CPaneFrame* frame)
{
    // m_active changes before the frames are told, so that code which they call finds the new one.
    // `frame` may be null, as in DeleteActivePane.
    CPaneFrame* old = std::exchange(m_active, frame);
    m_page->Active = std::max(0, GetPaneIndex(frame));
    if (old)
        old->SetActive(FALSE);
    if (frame)
        frame->SetActive(TRUE);
}

void CPageSplitWnd::SplitActivePane(SplitKind kind)
{
    if (!CanSplit(m_active, kind))
        return;
    Panes added;
    std::vector<CPaneFrame*> frames;
    // Counts from 1 because the active pane remains as one of the parts: a split into four makes
    // three new frames.
    for (int part = 1; part < CArea::GetPartCount(kind); ++part) {
        auto frame = CreateFrame(CPageData::MakeEmptyPane());
        frames.push_back(frame.get());
        added.push_back(std::move(frame));
    }
    Split(m_active, kind, std::move(added));
    std::ranges::for_each(frames, &CPaneFrame::InitialUpdate);
    m_view.ActivateWindowFrame(frames.front());
    UpdateFrames();
}

void CPageSplitWnd::DeleteActivePane()
{
    const std::optional<MergeSide> side = FindMergeSide();
    if (!side)
        return;
    CPaneFrame* gone = m_active;
    // The place is noted before the merge, to find the heir afterwards. With panes at 0 to 50 and
    // 50 to 100, deleting the right one lets the left one grow to 100; it then covers the old
    // place and becomes active.
    const CRect place = GetArea().GetPaneRect(GetPaneIndex(gone));
    // Cleared while the frame still exists, so that m_active is not left pointing to a removed
    // frame.
    SetActiveFrame(nullptr);
    gone->PrepareClose();
    MergedBy(gone, *side);

    const std::vector<CRect>& rects = GetArea().GetPaneRects();
    const auto heir = std::ranges::find_if(rects, [&](const CRect& rect) { return rect.Intersects(place); });
    m_view.ActivateWindowFrame(GetFrame(static_cast<int>(heir - rects.begin())));
    m_page->ClearLoneSyncIDs();
    UpdateFrames();
    if (GetPaneCount() == 1)
        m_active->GetActivePaneWnd()->SendMessage(WM_LAY_OUT_PANE);
}

void CPageSplitWnd::SetPanesShown(bool shown)
{
    for (int index = 0; index < GetPaneCount(); ++index) {
        CPaneFrame& frame = *GetFrame(index);
        frame.StartRotation(shown && frame.IsRotating());
        if (CPaneWnd* pane = frame.GetActivePaneWnd(); pane->IsReady()) {
            pane->SetTabActive(shown);
            pane->OnViewVisible(shown);
        }
        if (shown)
            frame.NotifyActiveList();
    }
}

bool CPageSplitWnd::CanZoom() const
{
    return GetPaneCount() > 1 && !m_page->IsWarrantPage();
}

void CPageSplitWnd::SetZoom(bool zoomed)
{
    m_page->Zoom = zoomed && CanZoom();
    ZoomPane(m_page->Zoom ? m_active : nullptr);
    UpdateFrames();
}

void CPageSplitWnd::UpdateFrames()
{
    for (CPaneFrame* frame : GetFrames()) {
        frame->UpdateLayout();
        frame->UpdateCaption();
        frame->Invalidate();
    }
}

bool CPageSplitWnd::CanDrag() const
{
    return !m_view.GetPages().Lock;
}

void CPageSplitWnd::OnPanesChanged()
{
    // The list is rebuilt from the frames rather than patched, since a split, a merge or a drag
    // can change the order. Active is worked out again for the same reason.
    m_page->panes.clear();
    for (const CPaneFrame* frame : GetFrames())
        m_page->panes.push_back(frame->GetPane());
    m_page->SetLayout(GetArea());
    m_page->Active = std::max(0, GetPaneIndex(m_active));
    m_view.SetPageModified(Modified::Settings);
}

void CPageSplitWnd::OnPaint()
{
    const int ground = m_view.IsPlainFullScreen() ? Color::InactiveBorder : Color::Background;
    // CPaintDC also marks the window as painted; without it, Windows would keep sending WM_PAINT.
    CPaintDC(this).FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(ground));
}

std::unique_ptr<CPaneFrame> CPageSplitWnd::CreateFrame(std::shared_ptr<CMultiPaneDataSet> pane)
{
    auto frame = std::make_unique<CPaneFrame>();
    // The number only counts up and is not taken back when a pane is deleted, so a new frame does
    // not get the ID of an older one.
    frame->Create(this, {}, ++m_lastFrameId, std::move(pane));
    return frame;
}

std::optional<MergeSide> CPageSplitWnd::FindMergeSide() const
{
    // The first side that fits wins, in this order. CanDeleteActivePane uses the same search, so
    // it agrees with what DeleteActivePane can do.
    for (const MergeSide side : {MergeSide::Left, MergeSide::Right, MergeSide::Below, MergeSide::Above}) {
        if (CanMergedBy(m_active, side))
            return side;
    }
    return std::nullopt;
}
