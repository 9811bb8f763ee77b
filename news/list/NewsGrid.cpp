#include "news/list/NewsGrid.h"

#include "app/MainFrameInterface.h"
#include "news/text/NewsHost.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/grid/Scrolling.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontSize.h"

namespace {

constexpr UINT IDS_LATEST_NEWS = 43690;  // 最新一則新聞
constexpr UINT IDS_NO_NEWS = 24721;      // 尚無新聞
constexpr UINT IDB_BUTTONS = 57;
constexpr int LATEST_IMAGE = 9;
constexpr UINT ID_LATEST = 9073, ID_SCROLL_BAR = 9074;
constexpr int SCROLL_BAR_WIDTH = 16;
constexpr int BARE_MARGIN = 10;
constexpr const char* MARKER = ">>";

enum { MARKER_COLUMN, TIME_COLUMN, TITLE_COLUMN, COLUMN_COUNT };

CString StampOf(const CNewsItem& item)
{
    return item.GetDateText() + " " + item.GetTimeText();
}

}  // namespace

const MessageMap CNewsGrid::s_messages{&CGrid::s_messages,
                                       {
                                           {WM_SIZE, &CNewsGrid::OnSize},
                                           {WM_LBUTTONDOWN, &CNewsGrid::OnLButtonDown},
                                           {WM_LBUTTONDBLCLK, &CNewsGrid::OnLButtonDblClk},
                                           {WM_MOUSEMOVE, &CNewsGrid::OnMouseMove},
                                           {WM_MOUSELEAVE, &CNewsGrid::OnMouseLeave},
                                           {WM_MOUSEWHEEL, &CNewsGrid::OnMouseWheel},
                                           {WM_VSCROLL, &CNewsGrid::OnVScroll},
                                           {Command{ID_LATEST}, &CNewsGrid::OnLatest},
                                       }};

CNewsGrid::CNewsGrid(const CNewsArray& news, Look look)
    : m_news(news)
    , m_look(look)
    , m_font(&CFontSize().GetFont(FontKind::Text))
{
    ShowHeader(FALSE);
    EnableColumnSizing(FALSE);
    SetFixedColumnCount(COLUMN_COUNT);
    m_columns.resize(COLUMN_COUNT);
}

BOOL CNewsGrid::Create(CWnd* parent, UINT id)
{
    if (!CGrid::Create(parent, {}, id) || !m_scrollBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SCROLL_BAR)
        || !m_latestButton.Create("", WS_CHILD, {}, this, ID_LATEST) || !m_tips.Create(this))
        return FALSE;
    m_latestButton.InitBitmap(IDB_BUTTONS, SCROLL_BAR_WIDTH, LATEST_IMAGE);
    m_tips.AddWindowTool(&m_latestButton, LoadString(IDS_LATEST_NEWS));
    m_tips.AddHitTestTool(this);
    return TRUE;
}

void CNewsGrid::SetTextFont(const CFontRef& font)
{
    m_font = &font;
    UpdateLayout();
}

void CNewsGrid::SetFocused(bool isFocused)
{
    m_isFocused = isFocused;
    InvalidateRow(m_selected - m_top);
}

void CNewsGrid::Reset()
{
    m_top = m_selected = 0;
    m_selectedItem = GetSelectedItem();
    UpdateLayout();
}

void CNewsGrid::Resync(bool keepsSelected)
{
    const bool followsNewest = m_top == 0 && m_selected == 0 && !keepsSelected;
    if (m_top > 0)
        m_top = std::max(m_news.FindNews(m_topItem), 0);
    const int found = m_news.FindNews(m_selectedItem);
    m_selected = followsNewest ? 0 : std::max(found, 0);
    m_selectedItem = GetSelectedItem();
    UpdateLayout();
    if (m_selected != found)
        SendNotification(SELECTION_CHANGED);
}

bool CNewsGrid::OnKey(UINT key)
{
    switch (key) {
    case VK_UP: Select(m_selected - 1); break;
    case VK_DOWN: Select(m_selected + 1); break;
    case VK_PRIOR:
    case VK_NEXT: {
        const int target = m_selected + (key == VK_NEXT ? GetPageRows() : -GetPageRows());
        SetTop(target);
        Select(target);
        break;
    }
    case VK_HOME: SetTop(0); break;
    case VK_END: SetTop(m_news.GetCount()); break;
    case VK_RETURN: OpenInNewsBar(*this, GetSelectedItem()); break;
    default: return false;
    }
    return true;
}

int CNewsGrid::GetTextHeight() const
{
    return m_font->GetHeight();
}

INT_PTR CNewsGrid::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int row = RowAtText(point);
    if (row < 0)
        return -1;
    const NewsItemPtr item = m_news.GetItem(m_top + row);
    *info = {m_hWnd, static_cast<UINT_PTR>(m_top + row), GetRowRect(row), StampOf(*item) + " " + item->title};
    return m_top + row;
}

void CNewsGrid::CalcColumnRects()
{
    const CRect client = GetClientRect();
    const bool scrolls = m_news.GetCount() > GetVisibleRowCount() && GetVisibleRowCount() > 0 && !IsBare();
    const int right = client.right - (scrolls ? SCROLL_BAR_WIDTH : 0);
    const int buttonBottom = m_look.hasLatestButton ? SCROLL_BAR_WIDTH : 0;
    m_latestButton.MoveWindow({right, 0, client.right, buttonBottom});
    m_latestButton.ShowWindow(scrolls && m_look.hasLatestButton ? SW_SHOWNA : SW_HIDE);
    m_scrollBar.MoveWindow({right, buttonBottom, client.right, client.bottom});
    m_scrollBar.ShowWindow(scrolls ? SW_SHOWNA : SW_HIDE);

    const int marker = m_look.hasMarker && !IsBare() ? m_font->CalcTextSize(">> ").cx : BARE_MARGIN;
    const int time = m_font->CalcTextSize("00/00 00:000").cx;
    m_columns[MARKER_COLUMN].width = marker;
    m_columns[TIME_COLUMN].width = time;
    m_columns[TITLE_COLUMN].width = std::max(right - marker - time, 0);
    CGrid::CalcColumnRects();
    SetTop(m_top);
}

// Draws a headline. The two background colours alternate from the oldest headline on, so that no row changes its colour
// when newer headlines come.
void CNewsGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    const int index = m_top + row;
    if (index >= m_news.GetCount())
        return;
    const bool isLit = index == m_selected && m_isFocused && m_look.selectionColor != 0;
    const int stripe = (m_news.GetCount() - index) % 2 ? Color::GridBG1 : Color::GridBG2;
    dc->FillSolidRect(rowRect, GetColorSet().GetColor(isLit ? m_look.selectionColor : stripe));
    dc->SetFont(m_font->GetFont());
    CGrid::DrawRow(row, rowRect, dc);
}

void CNewsGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    constexpr UINT format = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
    if (column == MARKER_COLUMN) {
        dc->SetTextColor(GetColorSet().GetColor(Color::Cursor));
        if (m_top + row == m_selected && m_look.hasMarker && !IsBare())
            dc->DrawText(MARKER, cell, format | DT_CENTER);
        return;
    }
    const NewsItemPtr item = m_news.GetItem(m_top + row);
    const CString text = column == TIME_COLUMN ? StampOf(*item) : item->title;
    const COLORREF color = GetColorSet().GetColor(row == m_hoverRow ? Color::NewsMouseOver : Color::Text);
    dc->SetTextColor(color);
    dc->DrawText(text, cell, format);
    if (row == m_hoverRow)
        dc->FillSolidRect(cell.left, cell.bottom - 1, std::min(m_font->CalcTextSize(text).cx, cell.Width()), 1, color);
}

CString CNewsGrid::GetNotice() const
{
    return m_news.GetCount() > 0 ? CString() : LoadString(IDS_NO_NEWS);
}

void CNewsGrid::OnSize()
{
    if (GetVisibleRowCount() > 0)
        m_top = std::max(m_top, m_selected - GetVisibleRowCount() + 1);
    UpdateLayout();
}

void CNewsGrid::OnLButtonDown(UINT, CPoint point)
{
    const int row = HitTestRow(point);
    if (row < 0 || m_top + row >= m_news.GetCount())
        return;
    m_selected = m_top + row;
    m_selectedItem = GetSelectedItem();
    Invalidate();
    if (!SendNotification(HEADLINE_OPENED))
        OpenInNewsBar(*this, m_selectedItem);
}

void CNewsGrid::OnLButtonDblClk(UINT, CPoint point)
{
    if (const int row = HitTestRow(point); row >= 0 && m_top + row == m_selected)
        SendNotification(ROW_DBLCLK);
}

void CNewsGrid::OnMouseMove(UINT, CPoint point)
{
    TrackMouseEvent();
    SetHoverRow(RowAtText(point));
}

BOOL CNewsGrid::OnMouseWheel(UINT, short delta)
{
    SetTop(m_top - delta / WHEEL_DELTA);
    return TRUE;
}

void CNewsGrid::OnVScroll(UINT code, UINT position)
{
    SetTop(GetScrolledRow(code, static_cast<int>(position), m_top, GetPageRows()));
}

void CNewsGrid::SetTop(int index)
{
    m_top = std::clamp(index, 0, std::max(m_news.GetCount() - GetPageRows(), 0));
    m_topItem = m_news.GetItem(m_top);
    const SCROLLINFO info{.fMask = SIF_ALL, .nMax = m_news.GetCount() - 1, .nPage = GetPageRows(), .nPos = m_top};
    m_scrollBar.SetScrollInfo(&info);
    Invalidate();
}

void CNewsGrid::Select(int index)
{
    const int before = std::exchange(m_selected, std::clamp(index, 0, std::max(m_news.GetCount() - 1, 0)));
    m_selectedItem = GetSelectedItem();
    SetTop(std::clamp(m_top, m_selected - GetPageRows() + 1, m_selected));
    if (m_selected != before)
        SendNotification(SELECTION_CHANGED);
}

void CNewsGrid::SetHoverRow(int row)
{
    if (row == m_hoverRow)
        return;
    InvalidateRow(std::exchange(m_hoverRow, row));
    InvalidateRow(row);
}

int CNewsGrid::RowAtText(CPoint point) const
{
    const int row = HitTestRow(point);
    const NewsItemPtr item = row < 0 ? nullptr : m_news.GetItem(m_top + row);
    const bool isOnText = item && point.x >= m_columns[TIME_COLUMN].rect.left
                          && point.x < m_columns[TITLE_COLUMN].rect.left + m_font->CalcTextSize(item->title).cx;
    return isOnText ? row : -1;
}

bool CNewsGrid::IsBare() const
{
    const IMainFrame* frame = FindAncestor<IMainFrame>();
    return frame && frame->IsPlainFullScreen();
}
