/*
 * Draws a strip of slanted tabs and handles the mouse on it. Changes of the tabs, the selection or
 * the window size go through RecalcLayout, which measures the texts, places the buttons, chooses
 * the first visible tab and fills m_tabRects. Painting, hit tests and tool tips then work from
 * these stored rectangles. A click ends in SetCurSel or in Press, and the parent learns of it
 * through a control event.
 */
#include "ui/tabs/DurezuTabCtrl.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

#include <numeric>

namespace {

// The value of a Button is added to this id, so the strings must have the order of that enum.
constexpr UINT IDS_BUTTON_TIP_BASE = 47249;  // 往前, 選單, 往後, 輪播
constexpr UINT IDI_MENU = 6260;
constexpr UINT IDI_ROTATE = 6203;

constexpr int EDGE = 10;  // width of the slanted edge before each tab and behind the last one
// The slanted line leans this far to each side of the middle of the edge, 6 pixels in all.
constexpr int SLANT = 3;
// Thickness of the line under the selected tab.
constexpr int MARK = 2;

const CFont& TabFont()
{
    return GetThemeFont(ThemeFont::PaneTab);
}

}  // namespace

// The second press of a fast pair arrives as WM_LBUTTONDBLCLK. It is handled like the first, or
// quick clicks on an arrow button would lose every other step.
const MessageMap CDurezuTabCtrl::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CDurezuTabCtrl::OnPaint},
                                                {WM_SIZE, &CDurezuTabCtrl::RecalcLayout},
                                                {WM_MOUSEMOVE, &CDurezuTabCtrl::OnMouseMove},
                                                {WM_MOUSELEAVE, &CDurezuTabCtrl::OnMouseLeave},
                                                {WM_LBUTTONDOWN, &CDurezuTabCtrl::OnLButtonDown},
                                                {WM_LBUTTONDBLCLK, &CDurezuTabCtrl::OnLButtonDown},
                                                {WM_COLOR_SET_CHANGED, &CDurezuTabCtrl::OnColorSetChanged},
                                            }};

BOOL CDurezuTabCtrl::Create(DWORD style, const CRect& rect, CWnd* parent, UINT id)
{
    if (!CWnd::Create(nullptr, "", style | WS_CHILD, rect, parent, id) || !m_toolTip.Create(this))
        return FALSE;
    m_toolTip.AddHitTestTool(this);
    RecalcLayout();
    return TRUE;
}

void CDurezuTabCtrl::InsertTab(int index, cstr text)
{
    index = std::clamp(index, 0, GetTabCount());
    m_texts.insert(m_texts.begin() + index, text);
    // Keeps the selection on the same tab: with tab 2 selected, an insertion at 1 makes it 3. If
    // none is selected, -1 is below every index and stays.
    m_selected += m_selected >= index;
    RecalcLayout();
}

void CDurezuTabCtrl::DeleteTab(int index)
{
    if (index < 0 || index >= GetTabCount())
        return;
    m_texts.erase(m_texts.begin() + index);
    // Deleting the selected tab leaves none selected, and no event is sent. With tab 3 selected,
    // deleting tab 1 makes it 2.
    m_selected = m_selected == index ? -1 : m_selected - (m_selected > index);
    RecalcLayout();
}

void CDurezuTabCtrl::RemoveAllTabs()
{
    m_texts.clear();
    m_selected = -1;
    RecalcLayout();
}

void CDurezuTabCtrl::SetCurSel(int index, BOOL notify)
{
    m_selected = index >= 0 && index < GetTabCount() ? index : -1;
    // The layout is renewed before the event, so the parent finds the new state if it asks for it
    // in its handler.
    RecalcLayout();
    if (notify)
        SendControlEvent(SELECTION_CHANGED);
}

void CDurezuTabCtrl::SetShowRotationBtn(BOOL show)
{
    m_showsRotateButton = show;
    RecalcLayout();
}

void CDurezuTabCtrl::SetTabRotate(BOOL rotate)
{
    m_isRotating = rotate;
    Invalidate();
}

// Returns the tab at `point`; -1: none. Two tabs meet at the slanted line in the middle of the edge between them.
int CDurezuTabCtrl::HitTest(CPoint point) const
{
    // At least 1, because the next line divides by it.
    const int height = std::max(GetClientRect().Height(), 1);
    // Moves the point so that the slanted border becomes the upright side of a rectangle. If a tab
    // ends at x = 100 in a strip 30 high, the border is at 108 for y = 0 (108 - 8 = 100) and at
    // 105 for y = 15 (105 - 8 + 3 = 100). Points before the first border would become negative; 0
    // gives them to the first visible tab. DrawTab draws the same line, so change both together.
    const CPoint upright(std::max(point.x - EDGE / 2 - SLANT + 2 * SLANT * point.y / height, 0), point.y);
    // Because of that shift, the first pixels of the first button would otherwise count as part of
    // the last tab.
    const bool isOnButton = !m_buttons.empty() && point.x >= m_buttons.front().rect.left;
    const auto found = std::ranges::find_if(m_tabRects, [&](const CRect& rect) { return rect.PtInRect(upright); });
    return isOnButton || found == m_tabRects.end() ? -1 : static_cast<int>(found - m_tabRects.begin());
}

INT_PTR CDurezuTabCtrl::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    for (const auto& [button, rect] : m_buttons) {
        if (!rect.PtInRect(point))
            continue;
        // The text's id also serves as the tool's id; tabs use their index, which is far lower.
        const UINT textId = IDS_BUTTON_TIP_BASE + static_cast<UINT>(button);
        *info = {m_hWnd, textId, rect, LoadString(textId)};
        return textId;
    }
    const int tab = HitTest(point);
    if (tab < 0 || GetToolTipText(tab).empty())
        return -1;
    *info = {m_hWnd, static_cast<UINT_PTR>(tab), m_tabRects[tab], GetToolTipText(tab)};
    return tab;
}

void CDurezuTabCtrl::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    dc.SetFont(TabFont());
    dc.SetBkMode(TRANSPARENT);
    for (int index = 0; index < GetTabCount(); ++index) {
        // Tabs scrolled out of view have an empty rectangle.
        if (!m_tabRects[index].IsRectEmpty())
            DrawTab(dc, index);
    }
    // Buttons come after the tabs, since their ground must cover the slanted line that a cut-off
    // tab draws beyond its right side.
    for (const PlacedButton& placed : m_buttons)
        DrawButton(dc, placed);
}

void CDurezuTabCtrl::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows sends WM_MOUSELEAVE once for each request, so every move asks again; without it the
    // last tab would stay lit.
    TrackMouseEvent();
    m_pointer = point;
    Invalidate();
}

void CDurezuTabCtrl::OnMouseLeave()
{
    m_pointer.reset();
    Invalidate();
}

void CDurezuTabCtrl::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    for (const PlacedButton& placed : m_buttons) {
        // Press gets a copy, because selecting a tab rebuilds m_buttons, and so can a message that
        // arrives while the menu is open. A reference into the vector would then dangle.
        if (placed.rect.PtInRect(point))
            return Press(PlacedButton(placed));
    }
    if (const int index = HitTest(point); index >= 0)
        SetCurSel(index, TRUE);
}

void CDurezuTabCtrl::RecalcLayout()
{
    std::vector<int> widths;
    for (cstr text : m_texts)
        widths.push_back(EDGE + TabFont().GetTextWidth(text));
    // Buttons are square, as wide as the strip is high.
    const int side = GetClientRect().Height();
    // Each width includes the edge before its tab; the added one is the edge behind the last tab.
    const int total = std::reduce(widths.begin(), widths.end()) + EDGE;
    // Example: widths 100, 90 and 100 give a total of 300. With a rotate button of 24 that is 324,
    // too much for a strip of 310, so the tabs scroll.
    const bool scrolls = !widths.empty() && total + (m_showsRotateButton ? side : 0) > GetClientRect().right;

    std::vector<Button> buttons;
    if (scrolls)
        buttons = {Button::Previous, Button::Menu, Button::Next};
    if (m_showsRotateButton && !widths.empty())
        buttons.push_back(Button::Rotate);
    // In the example four buttons take 96 and leave 214 for tabs. If all tabs fit, the room is
    // just their total, so the rotate button stands directly behind the last one.
    const int room = scrolls ? GetClientRect().right - static_cast<int>(buttons.size()) * side : total;
    m_buttons.clear();
    for (int x = room; const Button button : buttons) {
        m_buttons.push_back({button, {x, 0, x + side, side}});
        x += side;
    }

    // Must precede the rectangles, which start at m_firstVisible. The edge behind the last tab has
    // to fit as well.
    ScrollToSelection(widths, room - EDGE);
    m_tabRects.assign(widths.size(), {});
    // The last tab may be cut off: in the example, with tab 0 first, the third goes from 190 to
    // 214 instead of 290. A tab with room for no more than its edge is left out.
    for (int index = m_firstVisible, x = 0; index < GetTabCount() && x + EDGE < room; x += widths[index++])
        m_tabRects[index] = {x, 0, std::min(x + widths[index], room), side};
    Invalidate();
}

void CDurezuTabCtrl::ScrollToSelection(const std::vector<int>& widths, int room)
{
    const auto fit = [&](int first, int end) {
        return std::reduce(widths.begin() + first, widths.begin() + end) <= room;
    };
    // Scrolls back if the selected tab is before the view. This also keeps the index valid after
    // tabs are deleted; without a selection the strip starts at tab 0.
    m_firstVisible = std::min(m_firstVisible, std::max(m_selected, 0));
    // Scrolls on until the selected tab fits completely, or is itself the first if it is wider
    // than the room.
    while (m_firstVisible < m_selected && !fit(m_firstVisible, m_selected + 1))
        ++m_firstVisible;
    // Scrolls back while all tabs up to the last still fit, so no gap stays at the end after a
    // deletion or when the window grows. The selected tab remains in view, as everything behind
    // the new first tab fits.
    while (m_firstVisible > 0 && fit(m_firstVisible - 1, GetTabCount()))
        --m_firstVisible;
}

void CDurezuTabCtrl::Press(const PlacedButton& pressed)
{
    if (pressed.button == Button::Rotate) {
        SetTabRotate(!m_isRotating);
        SendControlEvent(ROTATION_TOGGLED);
        return;
    }
    // At either end this leaves the valid range, and the check at the end ignores the press.
    int index = m_selected + (pressed.button == Button::Previous ? -1 : 1);
    if (pressed.button == Button::Menu) {
        CMenu menu;
        // Menu ids start at 1, because TrackPopupMenu returns 0 if the user closes the menu
        // without a choice. That becomes -1 below and changes nothing.
        for (int tab = 0; tab < GetTabCount(); ++tab)
            menu.AppendMenu(tab == m_selected ? MF_CHECKED : MF_STRING, tab + 1, EscapeMnemonics(GetMenuText(tab)));
        CPoint corner(pressed.rect.left, pressed.rect.bottom);
        ClientToScreen(&corner);
        index = static_cast<int>(menu.TrackPopupMenu(TPM_NONOTIFY | TPM_RETURNCMD, corner.x, corner.y, this)) - 1;
    }
    if (index >= 0 && index < GetTabCount())
        SetCurSel(index, TRUE);
}

void CDurezuTabCtrl::DrawTab(CDC& dc, int index)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const CRect& rect = m_tabRects[index];
    // The rectangle begins with the edge, so the text starts behind it. The lowest rows stay free
    // for the line of the selected tab.
    const CRect body(rect.left + EDGE, rect.top, rect.right, rect.bottom - MARK);
    if (index == m_selected)
        dc.FillSolidRect(body.left - MARK, body.bottom, body.Width() + MARK, MARK,
                         colors.GetColor(Color::ActiveBorder));

    // The middle of the edge behind this tab: each tab draws the border to its successor.
    const double edge = rect.right + EDGE / 2.0;
    const FinePoint slant[] = {{edge + SLANT, 2.0}, {edge - SLANT, rect.bottom - 2.0}};
    dc.DrawStroke(slant, colors.GetColor(Color::TabBorder), 1);

    // In a disabled window even the selected tab has the dim text colour.
    const bool isLit = IsWindowEnabled() && (index == m_selected || (m_pointer && HitTest(*m_pointer) == index));
    dc.SetTextColor(colors.GetColor(isLit ? Color::ActiveTabText : Color::NotActiveTabText));
    dc.DrawText(m_texts[index], body, DT_CELL);
}

void CDurezuTabCtrl::DrawButton(CDC& dc, const PlacedButton& placed)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const bool isOn = placed.button == Button::Rotate && m_isRotating;
    const bool isHot = m_pointer && placed.rect.PtInRect(*m_pointer);
    // A running rotation takes precedence over the pointer, so the button shows its state even
    // while the mouse is on it.
    const COLORREF color =
        colors.GetColor(isOn ? Color::ActiveBorder : (isHot ? Color::ActiveTabText : Color::NotActiveTabText));
    dc.FillSolidRect(placed.rect, colors.GetColor(isOn || isHot ? Color::HeadingBG : Color::BG));
    switch (placed.button) {
    case Button::Previous: return DrawChevron(dc, placed.rect, Direction::Left, color);
    case Button::Next: return DrawChevron(dc, placed.rect, Direction::Right, color);
    case Button::Menu: DrawIconPicture(dc, IDI_MENU, placed.rect, Measure::smallIcon, color); return;
    case Button::Rotate: DrawIconPicture(dc, IDI_ROTATE, placed.rect, Measure::smallIcon, color); return;
    }
}
