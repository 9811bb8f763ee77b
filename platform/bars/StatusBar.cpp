#include "platform/bars/StatusBar.h"

#include "platform/bars/FrameLayout.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int dividerHeight = 16;
constexpr int moreWidth = 24;
constexpr UINT moreButton = 5099;

}  // namespace

const MessageMap CXTPStatusBar::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_SIZE, &CXTPStatusBar::OnSize},
                                               {WM_SETTEXT, &CXTPStatusBar::OnSetText},
                                               {WM_PAINT, &CXTPStatusBar::OnPaint},
                                               {WM_SIZEPARENT, &CXTPStatusBar::OnSizeParent},
                                               {Command{moreButton}, &CXTPStatusBar::OnMore},
                                           }};

CXTPStatusBar::CXTPStatusBar()
    : m_tips(std::make_unique<CToolTipCtrl>())
{
}

CXTPStatusBar::~CXTPStatusBar() = default;

BOOL CXTPStatusBar::Create(CWnd* frame, DWORD style, UINT id)
{
    if (!CWnd::Create("StatusBar", "", style | WS_CHILD, {}, frame, id) || !m_tips->Create(this)
        || !m_more.Create("»", WS_CHILD | BS_FLAT, {}, this, moreButton))
        return FALSE;
    m_more.SetNoFocus();
    m_more.SetFont(&GetThemeFont(ThemeFont::PaneTitle));
    m_tips->AddHitTestTool(this);
    return TRUE;
}

BOOL CXTPStatusBar::SetIndicators(std::span<const UINT> ids)
{
    m_panes.clear();
    for (const UINT id : ids)
        AddIndicator(id, GetPaneCount());
    return TRUE;
}

void CXTPStatusBar::AddIndicator(UINT id, int index)
{
    Pane& pane = *m_panes.emplace(m_panes.begin() + std::clamp(index, 0, GetPaneCount()));
    pane.id = id;
    pane.style = id == 0 ? SBPS_STRETCH | SBPS_NOBORDERS : SBPS_NORMAL;
    PositionPanes();
}

BOOL CXTPStatusBar::AddControl(CWnd* child, UINT paneId)
{
    Pane* pane = At(CommandToIndex(paneId));
    if (!pane)
        return FALSE;
    pane->control = HandleOf(child);
    PositionPanes();
    return TRUE;
}

int CXTPStatusBar::CommandToIndex(UINT id) const
{
    const auto found = std::ranges::find(m_panes, id, &Pane::id);
    return found == m_panes.end() ? -1 : static_cast<int>(found - m_panes.begin());
}

const CXTPStatusBar::Pane* CXTPStatusBar::GetPane(int index) const
{
    return index >= 0 && index < GetPaneCount() ? &m_panes[index] : nullptr;
}

const CXTPStatusBar::Pane* CXTPStatusBar::HitTest(CPoint point) const
{
    const auto found = std::ranges::find_if(m_panes, [&](const Pane& pane) { return pane.rect.PtInRect(point); });
    return found == m_panes.end() ? nullptr : &*found;
}

CString CXTPStatusBar::GetPaneText(int index) const
{
    return GetPane(index) ? m_panes[index].text : CString();
}

void CXTPStatusBar::SetPaneText(int index, cstr text)
{
    Pane* pane = At(index);
    if (!pane || std::exchange(pane->text, text) == text)
        return;
    if (pane->width == 0 && !(pane->style & SBPS_STRETCH))
        PositionPanes();
    InvalidatePane(index);
}

void CXTPStatusBar::SetPaneStyle(int index, UINT style)
{
    if (Pane* pane = At(index); pane && std::exchange(pane->style, style) != style)
        PositionPanes();
}

void CXTPStatusBar::EnablePane(int index, BOOL enable)
{
    if (const Pane* pane = At(index))
        SetPaneStyle(index, enable ? pane->style & ~SBPS_DISABLED : pane->style | SBPS_DISABLED);
}

void CXTPStatusBar::SetPaneWidth(int index, int width)
{
    if (Pane* pane = At(index); pane && std::exchange(pane->width, width) != width)
        PositionPanes();
}

void CXTPStatusBar::SetPaneTooltip(int index, cstr tooltip)
{
    Pane* pane = At(index);
    const CString before = pane ? std::exchange(pane->tooltip, tooltip) : tooltip;
    if (before != tooltip && m_tips->IsWindowVisible() && m_tips->GetWindowText() == before)
        m_tips->ShowTip(tooltip, {GetCursorPos().x, GetWindowRect().top});
}

void CXTPStatusBar::ShowPane(int index, BOOL show)
{
    if (Pane* pane = At(index); pane && std::exchange(pane->visible, show != 0) != (show != 0))
        PositionPanes();
}

void CXTPStatusBar::InvalidatePane(int index)
{
    if (const Pane* pane = At(index))
        InvalidateRect(pane->rect, FALSE);
}

void CXTPStatusBar::DrawPaneEntry(CDC* dc, const Pane& pane)
{
    const Theme& theme = GetTheme();
    dc->SetTextColor(pane.style & SBPS_DISABLED ? theme.faint : pane.id == 0 ? theme.label : theme.ink);
    dc->DrawText(pane.text, pane.rect.Deflated(paneMargin, 0),
                 DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

INT_PTR CXTPStatusBar::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const Pane* pane = HitTest(point);
    if (!pane || pane->id == 0)
        return -1;
    *info = {HandleOf(GetParent()), pane->id, pane->rect, pane->tooltip};
    return pane->id;
}

void CXTPStatusBar::OnSize(UINT, int, int)
{
    PositionPanes();
}

LRESULT CXTPStatusBar::OnSetText(WPARAM, LPARAM text)
{
    SetPaneText(CommandToIndex(0), FromParam<const char>(text));
    return Default();
}

void CXTPStatusBar::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    dc.FillSolidRect(GetClientRect(), theme.panel);
    dc.FillSolidRect(0, 0, GetClientRect().Width(), 1, theme.line);
    dc.SetBkMode(TRANSPARENT);
    for (const Pane& pane : m_panes) {
        if (pane.control || !dc.RectVisible(pane.rect))
            continue;
        if (!(pane.style & SBPS_NOBORDERS))
            dc.FillSolidRect(pane.rect.left, pane.rect.Centered({1, dividerHeight}).top, 1, dividerHeight, theme.line);
        const ScopedClip clip(dc, pane.rect);
        DrawPaneEntry(&dc, pane);
    }
}

void CXTPStatusBar::OnSizeParent(FrameLayout* layout)
{
    if (layout->layer == FrameLayer::StatusBar && (GetStyle() & WS_VISIBLE))
        MoveWindow(TakeStrip(layout->free, Side::Bottom, Measure::statusBar));
}

void CXTPStatusBar::OnMore()
{
    CMenu menu;
    for (const Pane& pane : m_panes) {
        if (pane.isInMenu)
            menu.AppendMenu(MF_STRING, pane.id, FromHandle(pane.control)->GetWindowText());
    }
    const CRect button = m_more.GetWindowRect();
    menu.TrackPopupMenu(TPM_BOTTOMALIGN, button.left, button.top, GetParent());
}

CXTPStatusBar::Pane* CXTPStatusBar::At(int index)
{
    return const_cast<Pane*>(GetPane(index));
}

void CXTPStatusBar::PositionPanes()
{
    const auto widthOf = [this](const Pane& pane) {
        if (!pane.visible || (pane.style & SBPS_STRETCH))
            return 0;
        return pane.width > 0 ? pane.width : GetFont()->GetTextWidth(pane.text) + 2 * paneMargin;
    };
    CRect free = GetClientRect();
    TakeStrip(free, Side::Top, 1);
    int spare = free.Width();
    for (const Pane& pane : m_panes)
        spare -= widthOf(pane);
    if (spare < 0)
        spare -= moreWidth;
    for (Pane& pane : m_panes | std::views::reverse) {
        pane.isInMenu = spare < 0 && pane.visible && (pane.style & SBPS_YIELDS);
        if (pane.isInMenu)
            spare += widthOf(pane);
    }

    CRect more;
    for (Pane& pane : m_panes) {
        if (pane.isInMenu && more.IsRectEmpty())
            more = TakeStrip(free, Side::Left, moreWidth);
        const bool stretches = pane.visible && (pane.style & SBPS_STRETCH);
        int width = pane.isInMenu ? 0 : widthOf(pane);
        // Room that is left goes to the pane that stretches. If there is too little, a pane with a control gives way,
        // such as page tabs, but never a text.
        if (stretches ? spare > 0 : spare < 0 && pane.control && !pane.isInMenu)
            width = std::max(width + std::exchange(spare, 0), 0);
        pane.rect = TakeStrip(free, Side::Left, width);
        if (CWnd* control = FromHandle(pane.control)) {
            control->MoveWindow(pane.rect);
            control->ShowWindow(pane.visible && !pane.isInMenu ? SW_SHOWNA : SW_HIDE);
        }
    }
    m_more.MoveWindow(more);
    m_more.ShowWindow(more.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
    Invalidate(FALSE);
}
