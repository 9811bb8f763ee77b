#include "platform/menus/PopupMenuWnd.h"

#include "platform/drawing/Icon.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int usualRow = 26, usualSeparator = 9, closeSeparator = 7, scrollArrowHeight = 16;
constexpr int iconColumn = 32, arrowColumn = 24, shortcutGap = 24;
// lowest number of a command; items with lower ids are numbered by their menu, and have no icon
constexpr UINT firstCommand = 1000;
constexpr int leastWidth = 120, mostTextWidth = 520;

CString LabelOf(const MenuItem& item)
{
    return item.text.substr(0, item.text.find('\t'));
}

CString ShortcutOf(const MenuItem& item)
{
    const size_t tab = item.text.find('\t');
    return tab == CString::npos ? "" : item.text.substr(tab + 1);
}

}  // namespace

const MessageMap CPopupMenuWnd::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_PAINT, &CPopupMenuWnd::OnPaint},
                                           }};

CPopupMenuWnd::CPopupMenuWnd(const CMenu& menu, int room)
{
    for (const MenuItem& item : menu.Items()) {
        if (item.visible && !(item.separator && (m_items.empty() || m_items.back().separator)))
            m_items.push_back(item);
    }
    if (!m_items.empty() && m_items.back().separator)
        m_items.pop_back();

    PlaceRows(usualRow, usualSeparator);
    if (GetNeededSize().cy > room)
        PlaceRows(Measure::row, closeSeparator);
}

CSize CPopupMenuWnd::GetNeededSize() const
{
    const CFont& font = GetThemeFont();
    int widest = 0;
    for (const MenuItem& item : m_items) {
        const int shortcut = font.GetTextWidth(ShortcutOf(item));
        widest =
            std::max(widest, font.GetTextWidth(StripMnemonics(item.text)) + (shortcut ? shortcutGap + shortcut : 0));
    }
    const int width = iconColumn + std::min(widest, mostTextWidth) + arrowColumn + 2 * edge;
    return {std::max(width, leastWidth), m_tops.back() + 2 * edge};
}

void CPopupMenuWnd::Show(const CRect& screenRect, CWnd* owner)
{
    CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, "PopupMenu", "", WS_POPUP, screenRect, owner);
    ShowWindow(SW_SHOWNA);
}

const MenuItem* CPopupMenuWnd::GetItem(int index) const
{
    return index >= 0 && index < std::ssize(m_items) ? &m_items[index] : nullptr;
}

CRect CPopupMenuWnd::GetItemScreenRect(int index) const
{
    CRect rect = GetItemRect(index);
    ClientToScreen(&rect);
    return rect;
}

int CPopupMenuWnd::HitTest(CPoint point) const
{
    ScreenToClient(&point);
    if (!GetRowsArea().PtInRect(point))
        return none;
    const auto below = std::ranges::upper_bound(m_tops, point.y - GetRowsArea().top + m_scrolled);
    const int index = static_cast<int>(below - m_tops.begin()) - 1;
    return GetItem(index) && !m_items[index].separator ? index : none;
}

int CPopupMenuWnd::ScrollDirectionAt(CPoint point) const
{
    ScreenToClient(&point);
    if (!Scrolls() || !GetClientRect().PtInRect(point))
        return 0;
    return point.y < GetRowsArea().top ? -1 : point.y >= GetRowsArea().bottom ? 1 : 0;
}

int CPopupMenuWnd::NextEnabled(int from, int step) const
{
    const int count = static_cast<int>(m_items.size());
    int index = from == none && step < 0 ? 0 : from;
    for (int tried = 0; tried < count; ++tried) {
        index = (index + step + count) % count;
        if (m_items[index].enabled && !m_items[index].separator)
            return index;
    }
    return none;
}

std::vector<int> CPopupMenuWnd::FindByAccessKey(char key) const
{
    std::vector<int> found;
    for (int index = 0; index < std::ssize(m_items); ++index) {
        if (m_items[index].enabled && AccessKeyOf(m_items[index].text) == key)
            found.push_back(index);
    }
    return found;
}

void CPopupMenuWnd::Select(int index)
{
    for (const int changed : {std::exchange(m_selected, index), index}) {
        if (GetItem(changed))
            InvalidateRect(GetItemRect(changed), FALSE);
    }
}

void CPopupMenuWnd::Reveal(int index)
{
    if (GetItem(index))
        ScrollTo(std::min(std::max(m_scrolled, m_tops[index + 1] - GetRowsArea().Height()), m_tops[index]));
}

void CPopupMenuWnd::ScrollByRows(int rows)
{
    ScrollTo(m_scrolled + rows * usualRow);
}

void CPopupMenuWnd::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    const CRect client = GetClientRect(), rows = GetRowsArea();
    dc.FillSolidRect(client, theme.panel);
    dc.FrameSolidRect(client, theme.line);
    if (Scrolls()) {
        const bool moreBelow = m_scrolled < m_tops.back() - rows.Height();
        DrawMark(dc, Mark::ArrowUp, {rows.left, client.top, rows.right, rows.top},
                 m_scrolled > 0 ? theme.ink : theme.faint);
        DrawMark(dc, Mark::ArrowDown, {rows.left, rows.bottom, rows.right, client.bottom},
                 moreBelow ? theme.ink : theme.faint);
    }

    const ScopedClip clip(dc, rows);
    dc.SetBkMode(TRANSPARENT);
    for (int index = 0; index < std::ssize(m_items); ++index) {
        if (dc.RectVisible(GetItemRect(index)))
            DrawItem(dc, index);
    }
}

void CPopupMenuWnd::PlaceRows(int rowHeight, int separatorHeight)
{
    m_tops = {0};
    for (const MenuItem& item : m_items)
        m_tops.push_back(m_tops.back() + (item.separator ? separatorHeight : rowHeight));
}

bool CPopupMenuWnd::Scrolls() const
{
    return m_tops.back() + 2 * edge > GetClientRect().Height();
}

CRect CPopupMenuWnd::GetRowsArea() const
{
    return GetClientRect().Deflated(edge, Scrolls() ? scrollArrowHeight : edge);
}

CRect CPopupMenuWnd::GetItemRect(int index) const
{
    const CRect rows = GetRowsArea();
    return CRect(rows.left, m_tops[index], rows.right, m_tops[index + 1]) + CSize(0, rows.top - m_scrolled);
}

void CPopupMenuWnd::ScrollTo(int offset)
{
    offset = std::clamp(offset, 0, std::max(m_tops.back() - GetRowsArea().Height(), 0));
    if (std::exchange(m_scrolled, offset) != offset)
        Invalidate(FALSE);
}

void CPopupMenuWnd::DrawItem(CDC& dc, int index) const
{
    const Theme& theme = GetTheme();
    const MenuItem& item = m_items[index];
    const CRect row = GetItemRect(index);
    if (item.separator)
        return dc.FillSolidRect(row.left + edge, row.CenterPoint().y, row.Width() - 2 * edge, 1, theme.line);

    if (index == m_selected && item.enabled)
        dc.FillSolidRect(row, theme.raised);
    const COLORREF quiet = item.enabled ? theme.label : theme.faint;
    const CRect iconCell(row.left, row.top, row.left + iconColumn - edge, row.bottom);
    if (item.checked)
        DrawMark(dc, item.radio ? Mark::Dot : Mark::Check, iconCell, item.enabled ? theme.accent : theme.faint);
    else if (item.iconId || (item.id >= firstCommand && !item.subMenu))
        DrawIconPicture(dc, item.iconId ? item.iconId : item.id, iconCell, Measure::smallIcon, quiet);
    if (item.subMenu)
        DrawMark(dc, Mark::ArrowRight, {row.right - arrowColumn, row.top, row.right, row.bottom}, quiet);

    const CRect text(row.left + iconColumn, row.top, row.right - arrowColumn, row.bottom);
    dc.SetTextColor(item.enabled ? theme.ink : theme.faint);
    dc.DrawText(LabelOf(item), text, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_HIDEPREFIX);
    dc.SetTextColor(quiet);
    dc.DrawText(ShortcutOf(item), text, DT_SINGLELINE | DT_VCENTER | DT_RIGHT | DT_NOPREFIX);
}
