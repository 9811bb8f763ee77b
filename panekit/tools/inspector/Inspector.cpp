/*
 * Shows the rows of a bar in a floating window that keeps out of the way of the cross-hair.
 * ShowValues drives it all: it stores the rows, measures them, builds the possible layouts if the
 * widths require it, and then moves and shows the window. m_layouts and m_layout always belong to
 * the rows measured last, and painting and resizing rely on that. Hide forgets the chart and the
 * rows but keeps the chosen layout index for the next time.
 */
#include "panekit/tools/inspector/Inspector.h"

#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/inspector/RowPainting.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_INSPECTOR = 44300;  // 查價
constexpr int ROW_GAP = 2, CLEARANCE = 8, LEAST_WIDTH = 80;
// Layout sizes exclude caption and borders, so some height is kept back for them.
constexpr CSize TITLE_RESERVE(0, 50);

// All rectangles are in screen coordinates, while `crossHairX` counts from the left edge of the
// chart. Without a pane or page, the chart's own rectangle takes their place.
InspectorSurroundings SurroundingsOf(const CToolPaneBase& chart, int crossHairX)
{
    const CRect rect = chart.GetWindowRect(), window = chart.GetTopLevelWindow()->GetWindowRect();
    const CPaneWnd* pane = chart.GetHostPane();
    IPageView* view = pane ? pane->GetPageViewWnd() : nullptr;
    return {.chart = rect,
            .pane = pane ? pane->GetWindowRect() : rect,
            .page = view ? view->GetViewWindow().GetWindowRect() : rect,
            .window = window,
            .workArea = MonitorFromRect(window).workArea,
            .x = rect.left + crossHairX};
}

}  // namespace

const MessageMap CInspector::s_messages{&CWnd::s_messages,
                                        {
                                            {WM_PAINT, &CInspector::OnPaint},
                                            {WM_CLOSE, &CInspector::OnClose},
                                            {WM_MOUSEACTIVATE, &CInspector::OnMouseActivate},
                                            {WM_NCHITTEST, &CInspector::OnNcHitTest},
                                            {WM_KEYDOWN, &CInspector::OnKeyDown},
                                            {WM_SIZING, &CInspector::OnSizing},
                                        }};

CInspector::CInspector(std::function<void()> onClose)
    : m_onClose(std::move(onClose))
{
}

BOOL CInspector::Create(CWnd* frame)
{
    return CreateEx(WS_EX_TOOLWINDOW | WS_EX_OWNCAPTION, nullptr, LoadString(IDS_INSPECTOR),
                    WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME, {}, frame);
}

void CInspector::ShowValues(const CToolPaneBase& chart, int crossHairX, std::vector<InspectorRow> rows)
{
    // Having no rows hides the window, so the code below can count on at least one layout.
    if (rows.empty())
        return Hide();
    // Hide sets the handle to null, so the first call after it counts as a new chart and the
    // window is placed afresh.
    const bool isNewChart = std::exchange(m_hwndChart, chart.m_hWnd) != chart.m_hWnd;
    if (rows != m_rows)
        Invalidate();
    // MeasureRows reads m_rows, so the rows must be stored first, but only after the comparison
    // above.
    m_rows = std::move(rows);

    const InspectorSurroundings around = SurroundingsOf(chart, crossHairX);
    CRect rect = GetWindowRect();
    if (MeasureRows()) {
        m_layouts = BuildInspectorLayouts(m_rowWidths, GetInspectorFont().GetHeight() + ROW_GAP,
                                          (around.page & around.workArea).Size() - TITLE_RESERVE);
        // The new list can be shorter than the old one. With index 3 and only two layouts left,
        // index 1 is used.
        m_layout = std::min(m_layout, m_layouts.size() - 1);
        rect = MovedIntoWorkArea({rect.TopLeft(), GetOuterSize(m_layouts[m_layout])});
    }

    // A strip of 8 pixels on both sides of the cross-hair, as high as the chart. While the window
    // stays clear of it, the window remains where the user left it.
    const CRect crossHair(around.x - CLEARANCE, around.chart.top, around.x + CLEARANCE, around.chart.bottom);
    if (isNewChart || rect.Intersects(crossHair))
        rect = {PlaceInspector(rect.Size(), around), rect.Size()};
    if (rect != GetWindowRect())
        MoveWindow(rect);
    // The window is shown after the move, so it does not flash up at its old place, and without
    // activation, so the chart keeps the keyboard.
    if (!IsWindowVisible())
        ShowWindow(SW_SHOWNA);
}

void CInspector::Hide()
{
    if (!std::exchange(m_hwndChart, HWND()))
        return;
    ShowWindow(SW_HIDE);
    m_rows.clear();
    // Without widths, the next MeasureRows reports a change, and the layouts are built again.
    m_rowWidths.clear();
}

void CInspector::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetFont(GetInspectorFont());
    dc.SetBkMode(TRANSPARENT);

    // If any row has a mark, the others leave room for one, so that all values are aligned.
    const bool hasMarks = std::ranges::any_of(m_rows, [](const InspectorRow& row) { return !row.mark.IsEmpty(); });
    for (int i = 0; const InspectorRow& row : m_rows) {
        CRect rect = m_layouts[m_layout].GetRowRect(i++);
        rect.right -= hasMarks && row.mark.IsEmpty() ? GetMarkWidth() : 0;
        DrawInspectorRow(dc, rect, row, colors);
    }
}

// Dragging a side moves the inspector. Only its corners resize it.
LRESULT CInspector::OnNcHitTest(CPoint screenPoint)
{
    const LRESULT part = CWnd::OnNcHitTest(screenPoint);
    return part == HTLEFT || part == HTRIGHT || part == HTTOP || part == HTBOTTOM ? HTCAPTION : part;
}

// Passes keys on to the chart. Some desktops give the inspector the focus when the user drags it.
void CInspector::OnKeyDown(UINT key)
{
    if (key == VK_ESCAPE)
        OnClose();
    else
        ::SendMessage(m_hwndChart, WM_KEYDOWN, key);
}

void CInspector::OnSizing(UINT side, CRect* rect)
{
    const auto distance = [&](const InspectorLayout& layout) {
        const CSize difference = GetOuterSize(layout) - rect->Size();
        return std::hypot(difference.cx, difference.cy);
    };
    // The window snaps to the layout whose outer size is nearest to the dragged rectangle, so it
    // has no sizes in between.
    m_layout = std::ranges::min_element(m_layouts, {}, distance) - m_layouts.begin();

    const CSize size = GetOuterSize(m_layouts[m_layout]);
    // The corner opposite the dragged one stays fixed. If the top left corner is dragged, right
    // and bottom are kept and the left and top edges are computed from the size.
    const bool dragsLeft = side == WMSZ_TOPLEFT || side == WMSZ_BOTTOMLEFT;
    const bool dragsTop = side == WMSZ_TOPLEFT || side == WMSZ_TOPRIGHT;
    *rect = {CPoint(dragsLeft ? rect->right - size.cx : rect->left, dragsTop ? rect->bottom - size.cy : rect->top),
             size};
}

bool CInspector::MeasureRows()
{
    const CFont& font = GetInspectorFont();
    bool hasChanged = m_rowWidths.size() != m_rows.size();
    // Another number of rows discards the old widths, so this is where they can shrink.
    if (hasChanged)
        m_rowWidths.assign(m_rows.size(), LEAST_WIDTH);
    for (int i = 0; const InspectorRow& row : m_rows) {
        const int width = font.GetTextWidth(row.label + row.value) + font.GetHeight() + GetMarkWidth();
        // A row that needs 110 after one of 120 keeps 120 and reports no change; one of 130 raises
        // the width and asks for new layouts.
        hasChanged |= width > m_rowWidths[i];
        m_rowWidths[i] = std::max(m_rowWidths[i], width);
        ++i;
    }
    return hasChanged;
}

CSize CInspector::GetOuterSize(const InspectorLayout& layout) const
{
    CRect rect(CPoint(), layout.GetSize());
    CalcWindowRect(&rect);
    return rect.Size();
}
