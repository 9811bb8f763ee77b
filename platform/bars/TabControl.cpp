/*
 * Lays out and draws a strip of tabs and shows the page window of the chosen one. Reposition is
 * the centre: resizing and changes to the tabs end in it, and it computes the rectangles that
 * HitTest and DrawTab read later, places the chosen page and hides the others. A click goes
 * through HitTest to SetCurSel and then to the parent as TCN_SELCHANGE, while SetCurSel called
 * from code tells the parent nothing.
 */
#include "platform/bars/TabControl.h"

#include "platform/bars/FrameLayout.h"
#include "platform/controls/TabCtrl.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int captionMargin = 12;
// DrawTab keeps only this much clear on each side, so a narrowed tab gives up the rest of its
// captionMargin before its caption is cut.
constexpr int leastCaptionMargin = 4;
constexpr int dividerHeight = 12;

Side SideOf(XTPTabPosition position)
{
    return position == xtpTabPositionTop ? Side::Top : Side::Bottom;
}

}  // namespace

const MessageMap CXTPTabControl::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CXTPTabControl::OnPaint},
                                                {WM_SIZE, &CXTPTabControl::Reposition},
                                                {WM_LBUTTONDOWN, &CXTPTabControl::OnLButtonDown},
                                                {WM_MOUSEMOVE, &CXTPTabControl::OnMouseMove},
                                                {WM_MOUSELEAVE, &CXTPTabControl::OnMouseLeave},
                                            }};

BOOL CXTPTabControl::Create(DWORD style, const CRect& rect, CWnd* parent, UINT id)
{
    return CWnd::Create("TabControl", "", style | WS_CHILD, rect, parent, id);
}

void CXTPTabControl::SetPosition(XTPTabPosition position)
{
    m_position = position;
    Reposition();
}

void CXTPTabControl::SetTabHeight(int height)
{
    m_tabHeight = height;
    Reposition();
}

int CXTPTabControl::InsertItem(int index, cstr caption, HWND page, LPARAM data)
{
    index = Has(index) ? index : GetItemCount();
    m_items.insert(m_items.begin() + index, {caption, page, data, {}});
    // The first tab becomes the chosen one. Later the index follows the chosen tab: with 2 chosen,
    // an insertion at 1 makes it 3, and one at 3 leaves it at 2.
    m_current = m_current < 0 ? 0 : m_current + (index <= m_current);
    Reposition();
    return index;
}

BOOL CXTPTabControl::DeleteItem(int index)
{
    if (!Has(index))
        return FALSE;
    // Once the item is erased, Reposition no longer reaches its page, so the page has to be hidden
    // here.
    if (CWnd* page = FromHandle(m_items[index].page))
        page->ShowWindow(SW_HIDE);
    m_items.erase(m_items.begin() + index);
    // Deleting the chosen tab chooses the one that moves into its place, or the new last one. Of
    // three tabs with 2 chosen, deleting 2 gives min(2, 1) = 1; deleting the only tab gives -1.
    m_current = std::min(m_current - (index < m_current), GetItemCount() - 1);
    Reposition();
    return TRUE;
}

void CXTPTabControl::DeleteAllItems()
{
    // On an empty strip the index is -1, which DeleteItem refuses, and that ends the loop.
    while (DeleteItem(GetItemCount() - 1)) {
    }
}

CString CXTPTabControl::GetItemCaption(int index) const
{
    return Has(index) ? m_items[index].caption : CString();
}

void CXTPTabControl::SetItemCaption(int index, cstr caption)
{
    if (Has(index))
        m_items[index].caption = caption;
    Reposition();
}

LPARAM CXTPTabControl::GetItemData(int index) const
{
    return Has(index) ? m_items[index].data : 0;
}

void CXTPTabControl::AddItemNews(int index, int count)
{
    if (!Has(index) || index == m_current)
        return;
    m_items[index].news += count;
    Reposition();
}

int CXTPTabControl::GetItemNews(int index) const
{
    return Has(index) ? m_items[index].news : 0;
}

void CXTPTabControl::SetItemPage(int index, HWND page)
{
    if (!Has(index))
        return;
    if (CWnd* former = FromHandle(std::exchange(m_items[index].page, page)))
        former->ShowWindow(SW_HIDE);
    Reposition();
}

CRect CXTPTabControl::GetItemRect(int index) const
{
    return Has(index) ? m_items[index].rect : CRect();
}

int CXTPTabControl::GetTabsWidth() const
{
    int width = 0;
    for (const Item& item : m_items)
        width += WidthOf(item);
    return width;
}

int CXTPTabControl::HitTest(CPoint point) const
{
    const auto found = std::ranges::find_if(m_items, [&](const Item& item) { return item.rect.PtInRect(point); });
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

void CXTPTabControl::SetCurSel(int index)
{
    // An index out of range leaves m_current untouched, because the exchange is then not reached.
    if (!Has(index) || std::exchange(m_current, index) == index)
        return;
    m_items[index].news = 0;
    Reposition();
}

void CXTPTabControl::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetTheme().panel);
    dc.SetBkMode(TRANSPARENT);
    for (int index = 0; index < GetItemCount(); ++index)
        DrawTab(dc, index);
}

void CXTPTabControl::OnLButtonDown(UINT, CPoint point)
{
    const int index = HitTest(point);
    if (index < 0 || index == m_current)
        return;
    // The choice is made before the parent is told, so GetCurSel already gives the new tab in its
    // handler.
    SetCurSel(index);
    SendNotification(TCN_SELCHANGE);
}

void CXTPTabControl::OnMouseMove(UINT, CPoint point)
{
    if (const int hot = HitTest(point); std::exchange(m_hot, hot) != hot)
        Invalidate(FALSE);
    // Windows ends the tracking when it sends WM_MOUSELEAVE, so it is requested again with each
    // move.
    TrackMouseEvent();
}

void CXTPTabControl::OnMouseLeave()
{
    m_hot = -1;
    Invalidate(FALSE);
}

int CXTPTabControl::WidthOf(const Item& item) const
{
    return GetFont()->GetTextWidth(Trimmed(item.caption) + NewsOf(item)) + 2 * captionMargin;
}

CString CXTPTabControl::NewsOf(const Item& item)
{
    return item.news > 0 ? CString(fmt::format(" ●{}", item.news)) : CString();
}

// Places the tabs and the chosen page. If there is no room for all tabs, each is made narrower by the same share.
void CXTPTabControl::Reposition()
{
    CRect pageRect = GetClientRect();
    CRect strip = TakeStrip(pageRect, SideOf(m_position), m_tabHeight);
    const int needed = std::max(GetTabsWidth(), 1), room = std::min(strip.Width(), needed);
    for (int index = 0; index < GetItemCount(); ++index) {
        // With 300 pixels for tabs that need 400, a tab of 120 gets 120 * 300 / 400 = 90. The
        // division rounds down, so the tabs together never exceed the room.
        m_items[index].rect = TakeStrip(strip, Side::Left, WidthOf(m_items[index]) * room / needed);
        if (CWnd* page = FromHandle(m_items[index].page)) {
            // Only the chosen page is moved, and before it is shown. The others catch up with the
            // size when they are chosen, since SetCurSel comes through here too.
            if (index == m_current)
                page->MoveWindow(pageRect);
            page->ShowWindow(index == m_current ? SW_SHOWNA : SW_HIDE);
        }
    }
    Invalidate(FALSE);
}

void CXTPTabControl::DrawTab(CDC& dc, int index) const
{
    const Theme& theme = GetTheme();
    const Item& item = m_items[index];
    CRect edge = item.rect;
    if (index == m_current) {
        dc.FillSolidRect(TakeStrip(edge, SideOf(m_position), Measure::focusLine), theme.accent);
    } else {
        dc.FillSolidRect(item.rect, theme.ground);
        // No divider stands before the first tab or directly after the chosen one.
        if (index > 0 && index - 1 != m_current)
            dc.FillSolidRect(TakeStrip(edge, Side::Left, 1).Centered({1, dividerHeight}), theme.line);
    }
    dc.SetTextColor(!IsWindowEnabled() ? theme.faint : index == m_current || index == m_hot ? theme.ink : theme.label);
    CRect room = item.rect.Deflated(leastCaptionMargin, 0);
    const CString news = NewsOf(item);
    // Caption and news are centred as one group. With a room of 100, a caption of 50 and news of
    // 20, spare is 30: the mark takes 20 + 15 on the right, and the caption ends where the mark
    // begins, with 15 free before it. If spare is negative the news keeps its width and the
    // caption is shortened.
    const int spare = room.Width() - GetFont()->GetTextWidth(Trimmed(item.caption) + news);
    CRect mark =
        TakeStrip(room, Side::Right, news.empty() ? 0 : GetFont()->GetTextWidth(news) + std::max(spare, 0) / 2);
    dc.DrawText(Trimmed(item.caption), room,
                DT_SINGLELINE | (news.empty() ? DT_CENTER : DT_RIGHT) | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    dc.SetTextColor(theme.accent);
    dc.DrawText(news, mark, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}
