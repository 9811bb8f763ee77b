/*
 * Shows a column of row labels with chevron markers at its edges, and reports clicks on them to
 * the parent window. SetContent replaces the whole picture at once. Painting, hover, clicks and
 * tooltips use HitTest and GetSpotRect to go from points to spots and back, so that the area drawn
 * is also the area that reacts. The spot under the mouse is kept in m_hotSpot, and the mouse
 * capture serves as the pressed state from button down to button up.
 */
#include "trade/options/StrikeColumnWnd.h"

#include "app/MainFrameInterface.h"
#include "modules/records/StockAttr.h"
#include "platform/controls/ControlLook.h"
#include "platform/windows/WindowDC.h"
#include "trade/options/OptGrid.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr OptionSide SIDES[] = {OptionSide::Call, OptionSide::Put};
constexpr int CALL_TOOL_BASE = 100, PUT_TOOL_BASE = 200;  // ids of the markers' tooltips: base plus row

}  // namespace

const MessageMap CStrikeColumnWnd::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_CREATE, &CStrikeColumnWnd::OnCreate},
                                                  {WM_PAINT, &CStrikeColumnWnd::OnPaint},
                                                  {WM_MOUSEMOVE, &CStrikeColumnWnd::OnMouseMove},
                                                  {WM_MOUSELEAVE, &CStrikeColumnWnd::OnMouseLeave},
                                                  {WM_LBUTTONDOWN, &CStrikeColumnWnd::OnLButtonDown},
                                                  {WM_LBUTTONUP, &CStrikeColumnWnd::OnLButtonUp},
                                                  {WM_LBUTTONDBLCLK, &CStrikeColumnWnd::OnLButtonDblClk},
                                                  {WM_COLOR_SET_CHANGED, &CStrikeColumnWnd::OnColorSetChanged},
                                              }};

int CStrikeColumnWnd::GetMarkerWidth(const CFontRef& font)
{
    // With CJK characters 12 pixels wide this gives 26. GetSpotRect takes it off both sides of a
    // row, even where a side has no marker, so the labels line up.
    return 2 * font.GetCjkWidth() + 2;
}

void CStrikeColumnWnd::SetContent(Content content)
{
    if (content == m_content)
        return;
    // The content holds a bare pointer to the font, so the font must live as long as this content
    // is shown.
    m_content = std::move(content);
    Invalidate();
}

CStrikeColumnWnd::Spot CStrikeColumnWnd::HitTest(CPoint point) const
{
    // The height is 0 until content is set, and must not be divided by. The client test also
    // rejects points outside the window, which arrive while the mouse is captured. With rows 20
    // high, y = 45 is row 2.
    const int row = m_content.rowHeight > 0 && GetClientRect().PtInRect(point) ? point.y / m_content.rowHeight : -1;
    if (row < 0 || row >= std::ssize(m_content.rows))
        return {};
    for (const OptionSide side : SIDES) {
        // Where a side has no contract, its edge counts as part of the label: the loop finds
        // nothing there, and the row itself is returned.
        if (!GetSymbol(row, side).empty() && GetSpotRect({row, side}).PtInRect(point))
            return {row, side};
    }
    const bool hasContract = !m_content.rows[row].call.empty() || !m_content.rows[row].put.empty();
    return hasContract ? Spot{row} : Spot{};
}

CRect CStrikeColumnWnd::GetSpotRect(const Spot& spot) const
{
    if (spot.row < 0 || !m_content.font)
        return {};
    CRect cell = GetRowRect(spot.row);
    const int marker = GetMarkerWidth(*m_content.font);
    if (!spot.marker)
        return cell.Deflated(marker, 0);
    // DrawRow picks the chevron's direction with the same test, so the two must change together.
    return spot.marker == OptionSide::Call && m_content.areCallsLeft ? TakeLeft(cell, marker) : TakeRight(cell, marker);
}

CRect CStrikeColumnWnd::GetRowRect(int row) const
{
    return {0, row * m_content.rowHeight, GetClientRect().right, (row + 1) * m_content.rowHeight};
}

INT_PTR CStrikeColumnWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const Spot spot = HitTest(point);
    if (!spot.marker)
        return -1;
    cstr symbol = GetSymbol(spot.row, *spot.marker);
    const CString name = CStaticKey(symbol).GetName();
    // Each marker needs an id of its own, so that the tooltip control sees a new tool when the
    // mouse goes from one to the next. A put in row 3 gets 203; rows 0 to 99 keep the two ranges
    // apart.
    const UINT_PTR id = (spot.marker == OptionSide::Call ? CALL_TOOL_BASE : PUT_TOOL_BASE) + spot.row;
    *info = {m_hWnd, id, GetSpotRect(spot), name.empty() ? symbol : CString(symbol + ", " + name)};
    return static_cast<INT_PTR>(id);
}

int CStrikeColumnWnd::OnCreate(CREATESTRUCT* cs)
{
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    return CWnd::OnCreate(cs);
}

void CStrikeColumnWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    for (int row = 0; row < std::ssize(m_content.rows); ++row) {
        DrawRow(dc, row);
        // Drawn after the row, whose background would cover it. The number is relative to the row:
        // with moneyLine 4, row 3 gets 1, row 4 gets 0 and row 5 gets -1.
        DrawMoneyLine(dc, GetRowRect(row), m_content.moneyLine - row, *GetFrameColorSet(this));
    }
}

void CStrikeColumnWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows reports only once per request that the mouse has left, so each move asks again.
    TrackMouseEvent();
    SetHotSpot(HitTest(point));
}

void CStrikeColumnWnd::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    GetParent()->SetFocus();
    SetHotSpot(HitTest(point));
    if (m_hotSpot.row >= 0)
        SetCapture([this] { InvalidateRect(GetSpotRect(m_hotSpot)); });
    InvalidateRect(GetSpotRect(m_hotSpot));
}

void CStrikeColumnWnd::OnLButtonUp(UINT /*flags*/, CPoint point)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    InvalidateRect(GetSpotRect(m_hotSpot));
    if (const Spot spot = HitTest(point); spot.row >= 0)
        Notify(CLICKED, spot);
}

void CStrikeColumnWnd::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    // The first press of a double-click has already sent CLICKED. The second release finds no
    // capture and sends nothing more.
    if (const Spot spot = HitTest(point); spot.marker)
        Notify(MARKER_DBLCLK, spot);
}

cstr CStrikeColumnWnd::GetSymbol(int row, OptionSide side) const
{
    return side == OptionSide::Call ? m_content.rows[row].call : m_content.rows[row].put;
}

void CStrikeColumnWnd::DrawRow(CDC& dc, int row)
{
    const Row& content = m_content.rows[row];
    if (content.label.empty())
        return;
    const CColorSet& colors = *GetFrameColorSet(this);
    const CRect label = GetSpotRect({row});
    dc.FillSolidRect(0, label.top, GetClientRect().right, label.Height(),
                     colors.GetColor(row % 2 ? Color::OptionCenterTitleBK2 : Color::OptionCenterTitleBK1));
    if (m_hotSpot.row == row) {
        if (HasCapture())
            dc.FillSolidRect(GetSpotRect(m_hotSpot), colors.GetColor(Color::NewsFocus));
        dc.FrameSolidRect(GetSpotRect(m_hotSpot), colors.GetColor(Color::Cursor));
    }
    dc.SetFont(m_content.font->GetFont());
    dc.SetTextColor(colors.GetColor(content.isAtTheMoney ? Color::SpreadQuoteLabel : Color::Text));
    dc.DrawText(content.label, label, DT_CELL | DT_CENTER);
    for (const OptionSide side : SIDES) {
        const bool pointsLeft = side == OptionSide::Call && m_content.areCallsLeft;
        if (!GetSymbol(row, side).empty())
            DrawChevron(dc, GetSpotRect({row, side}), pointsLeft ? Direction::Left : Direction::Right,
                        colors.GetColor(Color::HeadingText));
    }
}

void CStrikeColumnWnd::SetHotSpot(const Spot& spot)
{
    if (spot == m_hotSpot)
        return;
    InvalidateRect(GetSpotRect(std::exchange(m_hotSpot, spot)));
    InvalidateRect(GetSpotRect(spot));
}

void CStrikeColumnWnd::Notify(int code, const Spot& spot)
{
    Notice notice{{}, spot};
    SendNotification(code, &notice.hdr);
}
