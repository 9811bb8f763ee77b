/*
 * Owns one object for each tool id and lets the current one work in a single chart. When the tool
 * or the chart changes, DeactivatePane first cancels tracking, then has the tool clear its
 * display, and at last ForgetPane cuts the link. That link is a pair of pointers, m_activePane
 * here and m_activeIn in the chart, which are set and cleared together.
 */
#include "panekit/tools/ToolMgr.h"

#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/editing/CommentTool.h"
#include "panekit/tools/editing/EraserTool.h"
#include "panekit/tools/editing/ModifyTool.h"
#include "panekit/tools/editing/TimeSectionTool.h"
#include "panekit/tools/inspector/Inspector.h"
#include "panekit/tools/inspector/InspectorTool.h"
#include "platform/frames/FrameWnd.h"

namespace {

std::unique_ptr<CTool> MakeTool(CToolMgr& manager, int id)
{
    switch (id) {
    case Tool::Pointer: return std::make_unique<CModifyTool>(manager);
    case Tool::Inspector: return std::make_unique<CInspectorTool>(manager);
    case Tool::Eraser: return std::make_unique<CEraserTool>(manager);
    case Tool::Note: return std::make_unique<CCommentTool>(manager);
    case Tool::TimeSection: return std::make_unique<CTimeSectionTool>(manager);
    default: return std::make_unique<CPlacingTool>(manager, id);
    }
}

// Returns the group of the tool bar to which a tool belongs. 0: lines, 1: trend analysis, 2: arrows, shapes and notes.
std::optional<int> GroupOf(int tool)
{
    if ((tool >= Tool::Trend && tool <= Tool::Parallels) || tool == Tool::Segment)
        return 0;
    if (tool >= Tool::Retracement && tool <= Tool::RateBlock)
        return 1;
    if (tool >= Tool::ArrowUp && tool <= Tool::Note)
        return 2;
    // Tools without a group leave the remembered tools of the group buttons unchanged.
    return std::nullopt;
}

}  // namespace

CToolMgr::CToolMgr()
    : m_inspector(std::make_unique<CInspector>([this] { SetCurrentTool(Tool::Pointer); }))
{
    // The index in m_tools must be the tool's id, as GetCurrentTool relies on it.
    for (int id = 0; id < Tool::Count; ++id)
        m_tools[id] = MakeTool(*this, id);
}

CToolMgr::~CToolMgr()
{
    // Clears m_activeIn in the chart, which would otherwise point to a deleted manager.
    ForgetPane();
}

BOOL CToolMgr::Create(CWnd* frame)
{
    m_hwndFrame = HandleOf(frame);
    return m_inspector->Create(frame);
}

BOOL CToolMgr::SetCurrentTool(int id)
{
    if (id < 0 || id >= Tool::Count)
        return FALSE;
    if (id == m_current)
        return TRUE;
    // Has to come before m_current changes: DeactivatePane calls the current tool, and this must
    // still be the old one.
    DeactivatePane(m_activePane);
    m_current = id;
    if (const auto group = GroupOf(id))
        m_lastOfGroup[*group] = id;
    return TRUE;
}

void CToolMgr::ChooseTool(int id, CToolPaneBase& chart)
{
    if (id == m_current)
        id = Tool::Pointer;
    if (id != Tool::Pointer && !chart.IsToolAllowed(id))
        return;
    SetCurrentTool(id);
    ActivatePane(chart);
    chart.InspectLastBar();
    // The mouse may rest on the chart, and without a move the old cursor would stay. So it is set
    // at once.
    if (CWnd::WindowFromPoint(GetCursorPos()) == &chart && !chart.RouteCursor())
        SetCursor(LoadCursor(IDC_ARROW));
}

void CToolMgr::ActivatePane(CToolPaneBase& chart)
{
    // Charts call this for each click and key. Without this return, every one of them would reset
    // the tool and lose an unfinished drawing.
    if (&chart == m_activePane)
        return;
    DeactivatePane(m_activePane);
    m_activePane = &chart;
    chart.m_activeIn = this;
}

void CToolMgr::DeactivatePane(CWnd* chart)
{
    if (!chart || chart != m_activePane)
        return;
    // CancelTracking and OnLeave both need the link between chart and manager, so ForgetPane comes
    // last.
    m_activePane->CancelTracking();
    GetCurrentTool().OnLeave(*m_activePane);
    ForgetPane();
}

void CToolMgr::ForgetPane()
{
    // OnLeave is not called here, since the chart may be in the middle of its destruction.
    if (m_activePane)
        std::exchange(m_activePane, nullptr)->m_activeIn = nullptr;
    GetCurrentTool().Reset();
}

CInspectorTool& CToolMgr::GetInspectorTool() const
{
    return static_cast<CInspectorTool&>(*m_tools[Tool::Inspector]);
}

CString CToolMgr::GetStatus() const
{
    auto* frame = CWnd::FromHandleAs<CFrameWnd>(m_hwndFrame);
    const CWnd* bar = frame ? frame->GetMessageBar() : nullptr;
    return bar ? bar->GetWindowText() : CString();
}

void CToolMgr::ShowStatus(cstr text) const
{
    auto* frame = CWnd::FromHandleAs<CFrameWnd>(m_hwndFrame);
    if (frame && text.IsEmpty())
        frame->SendMessage(WM_SETMESSAGESTRING, AFX_IDS_IDLEMESSAGE);
    else if (frame)
        frame->SetMessageText(text);
}
