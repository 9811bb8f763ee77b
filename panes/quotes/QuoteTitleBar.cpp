/*
 * Draws a one-line bar and turns clicks on its parts into control events. No layout is stored:
 * GetSpotRect works it out from m_content and the client area on each call, and painting, hit
 * testing and tooltips all ask it, so what is drawn and what can be clicked agree. Mouse moves set
 * m_hotSpot, which OnPaint shows in another colour. SetContent also creates the tooltips, so the
 * window must exist by then.
 */
#include "panes/quotes/QuoteTitleBar.h"

#include "app/MainFrameInterface.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_LIST = 5001;          // 商品組合
constexpr UINT IDS_SHIFT_LEFT = 43405;   // 向左一欄
constexpr UINT IDS_SHIFT_RIGHT = 43406;  // 向右一欄

constexpr int TEXT_MARGIN = 3;  // above and below the text
constexpr int BUTTON_SIZE = 20;

// Height, layout and painting all take the title font from here; with different fonts the name
// would not fit its rectangle.
const CFontRef& TitleFont(const CFontSize& font)
{
    return font.GetLargerFont(FontKind::BoldDigits);
}

}  // namespace

// Windows sends a double-click message in place of the second press, so it has the same handler;
// otherwise quick clicks on an arrow would be lost.
const MessageMap CQuoteTitleBar::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CQuoteTitleBar::OnPaint},
                                                {WM_MOUSEMOVE, &CQuoteTitleBar::OnMouseMove},
                                                {WM_MOUSELEAVE, &CQuoteTitleBar::OnMouseLeave},
                                                {WM_LBUTTONDOWN, &CQuoteTitleBar::OnLButtonDown},
                                                {WM_LBUTTONDBLCLK, &CQuoteTitleBar::OnLButtonDown},
                                                {WM_COLOR_SET_CHANGED, &CQuoteTitleBar::OnColorSetChanged},
                                            }};

// A font 16 high gives 20 + 6 = 26, since the buttons need the room; one 24 high gives 30.
int CQuoteTitleBar::GetHeight(const CFontSize& font)
{
    return std::max(TitleFont(font).GetHeight(), BUTTON_SIZE) + 2 * TEXT_MARGIN;
}

// Creates the tooltips once; if that fails, the next call tries again. Equal content causes no
// repaint.
void CQuoteTitleBar::SetContent(Content content)
{
    if (!m_tips.GetSafeHwnd() && m_tips.Create(this))
        m_tips.AddHitTestTool(this);
    if (std::exchange(m_content, content) != content)
        Invalidate();
}

// Returns -1 where there is no tip, as over the two names. The string ID also serves as the tool's
// ID, so each button counts as a tool of its own.
INT_PTR CQuoteTitleBar::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    constexpr std::pair<Spot, UINT> tips[] = {
        {ListChoice, IDS_LIST}, {ScrollLeft, IDS_SHIFT_LEFT}, {ScrollRight, IDS_SHIFT_RIGHT}};
    const auto* const tip = std::ranges::find(tips, HitTest(point), &std::pair<Spot, UINT>::first);
    if (tip == std::end(tips))
        return -1;
    *info = {m_hWnd, tip->second, GetSpotRect(tip->first), LoadString(tip->second)};
    return tip->second;
}

// Returns the rectangle of a spot. When the bar is too narrow, the name of the column set is left out first.
CRect CQuoteTitleBar::GetSpotRect(Spot spot) const
{
    // The space still free. Each part is cut off it in turn, so the order of the steps decides who
    // gets room first, and no two rectangles overlap.
    CRect room = GetClientRect().Deflated(Measure::cellPadding, 0);
    // Centres a button in the height of the bar: a strip 26 high loses 3 above and below.
    const auto asButton = [](const CRect& strip) { return strip.Deflated(0, (strip.Height() - BUTTON_SIZE) / 2); };
    std::array<CRect, SpotCount> rects{};
    // Both arrows take their place as soon as one is usable, so nothing shifts when the columns
    // reach an end.
    if (m_content.canScrollLeft || m_content.canScrollRight) {
        rects[ScrollRight] = asButton(TakeRight(room, BUTTON_SIZE));
        rects[ScrollLeft] = asButton(TakeRight(room, BUTTON_SIZE));
    }
    const int nameWidth = TitleFont(m_content.font).CalcTextSize(m_content.listName).cx + 2 * Measure::cellPadding;
    // Leaves room for the list button: if 100 is free and the name needs 130, it gets 80. The
    // outer max avoids a negative width in a very narrow bar.
    rects[ListName] = TakeLeft(room, std::max(std::min(nameWidth, room.Width() - BUTTON_SIZE), 0));
    if (m_content.canChooseList)
        rects[ListChoice] = asButton(TakeLeft(room, BUTTON_SIZE));
    const int setWidth = m_content.font.GetFont(FontKind::Text).CalcTextSize(m_content.columnSetName).cx;
    // The column set's name is shown whole or not at all; without room its rectangle stays empty,
    // which hides it from painting and hit testing.
    if (setWidth + Measure::groupGap <= room.Width())
        rects[ColumnSet] = TakeRight(room, setWidth);
    return rects.at(spot);
}

void CQuoteTitleBar::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const auto inkOf = [&](Spot spot, int atRest) {
        return colors.GetColor(spot == m_hotSpot ? Color::NewsMouseOver : atRest);
    };
    const auto drawName = [&](Spot spot, cstr name, const CFontRef& font, int color) {
        dc.SetFont(font.GetFont());
        dc.SetTextColor(inkOf(spot, color));
        if (const CRect rect = GetSpotRect(spot); !rect.IsRectEmpty())
            dc.DrawText(name, rect, DT_CELL);
    };
    // A disabled arrow is drawn in the inactive colour and does not light up under the mouse.
    const auto drawArrow = [&](Spot spot, Direction direction, bool isEnabled) {
        const COLORREF color = isEnabled ? inkOf(spot, Color::HeadingText) : colors.GetColor(Color::InactiveBorder);
        if (const CRect rect = GetSpotRect(spot); !rect.IsRectEmpty())
            DrawChevron(dc, rect, direction, color);
    };

    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    drawName(ListName, m_content.listName, TitleFont(m_content.font), Color::Text);
    drawName(ColumnSet, m_content.columnSetName, m_content.font.GetFont(FontKind::Text), Color::HeadingText);
    if (m_content.canChooseList)
        dc.FrameSolidRect(GetSpotRect(ListChoice), inkOf(ListChoice, Color::ComboBorder));
    // Needs no check of canChooseList, as the rectangle is empty without it and drawArrow then
    // draws nothing.
    drawArrow(ListChoice, Direction::Down, true);
    drawArrow(ScrollLeft, Direction::Left, m_content.canScrollLeft);
    drawArrow(ScrollRight, Direction::Right, m_content.canScrollRight);
}

void CQuoteTitleBar::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows reports the mouse leaving only once per request, so it is asked for again with each
    // move; otherwise a spot could stay lit.
    TrackMouseEvent();
    SetHotSpot(HitTest(point));
}

void CQuoteTitleBar::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    // The focus goes to the parent before it receives the event.
    GetParent()->SetFocus();
    if (const Spot spot = HitTest(point); spot != None)
        SendControlEvent(spot);
}

CQuoteTitleBar::Spot CQuoteTitleBar::HitTest(CPoint point) const
{
    for (const Spot spot : {ListName, ListChoice, ColumnSet, ScrollLeft, ScrollRight}) {
        if (GetSpotRect(spot).PtInRect(point))
            return spot;
    }
    return None;
}

void CQuoteTitleBar::SetHotSpot(Spot spot)
{
    if (std::exchange(m_hotSpot, spot) != spot)
        Invalidate();
}
