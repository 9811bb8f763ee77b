/*
 * Shows page titles as tabs, in a row or, if upright, in a column with the characters one below
 * the other. No rectangles are stored: LayOutTabs computes them from the titles, the selection and
 * the window size whenever painting, a hit test or a tool tip needs them, so a change of state
 * only has to repaint. A click does not select a tab here; it is reported to the owner, and the
 * selection changes when SetTabs or SetCurSel is called.
 */
#include "ui/tabs/MultiDocTabCtrl.h"

#include "app/MainFrameInterface.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int PADDING = 12;  // space before and behind a title
constexpr int MARK = 2;      // thickness of the line on the selected tab
// Space left free at both ends of the line between two upright tabs.
constexpr int DIVIDER_INSET = 5;

std::vector<CString> CharactersOf(cstr text)
{
    std::vector<CString> characters;
    for (const char byte : text) {
        // In UTF-8 the bytes after the first of a character have the form 10xxxxxx and are joined
        // to it: the three bytes of 國 become one entry. The test for an empty list keeps back()
        // valid if a text starts with such a byte.
        const bool continues = (byte & 0xC0) == 0x80 && !characters.empty();
        if (!continues)
            characters.emplace_back();
        characters.back() += byte;
    }
    return characters;
}

// Shortens the longest lengths until all fit into `room`.
void Squeeze(std::vector<int>& lengths, int room)
{
    // Goes from the shortest to the longest and offers each an equal share of what is left.
    // Lengths 50, 200 and 120 in a room of 300: 50 is within 300 / 3 = 100, 120 is within 250 / 2
    // = 125, but 200 exceeds the remaining 130. So the limit is 130 and the result 50, 130, 120.
    // If all fit, the last limit is no less than the longest length and nothing is cut.
    std::vector<int> sorted = lengths;
    std::ranges::sort(sorted);
    int limit = 0;
    for (int left = static_cast<int>(sorted.size()); const int length : sorted) {
        limit = std::max(room, 0) / left--;
        if (length > limit)
            break;
        room -= length;
    }
    for (int& length : lengths)
        length = std::min(length, limit);
}

// Draws the characters one below the other, as many as fit.
void DrawUprightText(CDC& dc, cstr text, const CRect& rect)
{
    const std::vector<CString> characters = CharactersOf(text);
    const int height = dc.GetFont().GetHeight();
    // At least one character is drawn, even if the tab is lower than a line.
    const int count = std::min(static_cast<int>(characters.size()), std::max(rect.Height() / height, 1));
    // Centres the block: four lines of 16 in a height of 70 start 3 pixels below the top.
    int y = rect.top + (rect.Height() - count * height) / 2;
    for (int index = 0; index < count; ++index, y += height)
        dc.DrawText(characters[index], CRect(rect.left, y, rect.right, y + height), DT_CELL | DT_CENTER);
}

}  // namespace

const MessageMap CMultiDocTabCtrl::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_PAINT, &CMultiDocTabCtrl::OnPaint},
                                                  {WM_MOUSEMOVE, &CMultiDocTabCtrl::OnMouseMove},
                                                  {WM_MOUSELEAVE, &CMultiDocTabCtrl::OnMouseLeave},
                                                  {WM_LBUTTONDOWN, &CMultiDocTabCtrl::OnLButtonDown},
                                                  {WM_LBUTTONDBLCLK, &CMultiDocTabCtrl::OnLButtonDown},
                                                  {WM_CONTEXTMENU, &CMultiDocTabCtrl::OnContextMenu},
                                                  {WM_COLOR_SET_CHANGED, &CMultiDocTabCtrl::OnColorSetChanged},
                                              }};

BOOL CMultiDocTabCtrl::Create(Orientation orientation, const CRect& rect, CWnd* parent, UINT id)
{
    // Set before the window exists, because messages that arrive from then on need it for the
    // layout.
    m_orientation = orientation;
    if (!CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE, rect, parent, id) || !m_tips.Create(this))
        return FALSE;
    m_tips.AddHitTestTool(this);
    return TRUE;
}

void CMultiDocTabCtrl::SetTabs(std::vector<CString> titles, int selected)
{
    // Compared before the move, which empties the parameter.
    if (titles != m_titles)
        Invalidate();
    m_titles = std::move(titles);
    SetCurSel(selected);
}

void CMultiDocTabCtrl::SetCurSel(int index)
{
    // Setting the same index again causes no repaint. The index is not checked: one outside the
    // range, such as -1, means that no tab is selected.
    if (std::exchange(m_selected, index) != index)
        Invalidate();
}

void CMultiDocTabCtrl::SetCaption(cstr caption)
{
    if (std::exchange(m_caption, caption) != caption)
        Invalidate();
}

CRect CMultiDocTabCtrl::GetTabRect(int index) const
{
    return index >= 0 && index < GetTabItemCount() ? LayOutTabs()[index] : CRect();
}

int CMultiDocTabCtrl::HitTest(CPoint point) const
{
    const std::vector<CRect> rects = LayOutTabs();
    const auto found = std::ranges::find_if(rects, [&](const CRect& rect) { return rect.PtInRect(point); });
    return found == rects.end() ? -1 : static_cast<int>(found - rects.begin());
}

INT_PTR CMultiDocTabCtrl::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int index = HitTest(point);
    const CRect rect = GetTabRect(index);
    // A tip with the full title appears only where the layout has shortened the tab. The test for
    // -1 must come first, as it guards the access by index.
    if (index < 0 || (IsUpright() ? rect.Height() : rect.Width()) >= MeasureTabs()[index])
        return -1;
    *info = {m_hWnd, static_cast<UINT_PTR>(index + 1), rect, m_titles[index]};
    return index + 1;
}

void CMultiDocTabCtrl::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    CRect client = GetClientRect();
    dc.FillSolidRect(client, colors.GetColor(Color::BG));
    dc.SetFont(GetTabFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::SymbolIDName));
    // LayOutTabs starts the tabs at this same width, so the caption and the first tab do not
    // overlap.
    dc.DrawText(m_caption, TakeLeft(client, GetCaptionWidth()), DT_CELL | DT_CENTER);
    for (int index = 0; const CRect& rect : LayOutTabs())
        DrawTab(dc, index++, rect);
}

void CMultiDocTabCtrl::OnMouseMove(UINT /*flags*/, CPoint point)
{
    TrackMouseEvent();
    SetHot(HitTest(point));
}

void CMultiDocTabCtrl::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    if (const int index = HitTest(point); index >= 0)
        GetOwner()->SendMessage(WM_TAB_CHOSEN, index);
}

void CMultiDocTabCtrl::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    // The owner gets the address of a local variable. That works because SendMessage returns only
    // after the message is handled; the owner must not keep the pointer.
    GetOwner()->SendMessage(WM_TAB_MENU, ToParam(&screenPoint));
}

const CFont& CMultiDocTabCtrl::GetTabFont() const
{
    return GetThemeFont(IsUpright() ? ThemeFont::PageTab : ThemeFont::PaneTab);
}

int CMultiDocTabCtrl::GetCaptionWidth() const
{
    // An upright strip has no room for a caption, so its tabs start at 0.
    return m_caption.empty() || IsUpright() ? 0 : GetTabFont().GetTextWidth(m_caption) + PADDING;
}

std::vector<int> CMultiDocTabCtrl::MeasureTabs() const
{
    const CFont& font = GetTabFont();
    std::vector<int> lengths;
    for (cstr title : m_titles) {
        const int characters = static_cast<int>(CharactersOf(title).size());
        // An upright title needs one line for each character: three characters at a font height of
        // 16 take 48 + 24 = 72 pixels.
        lengths.push_back((IsUpright() ? characters * font.GetHeight() : font.GetTextWidth(title)) + 2 * PADDING);
    }
    return lengths;
}

std::vector<CRect> CMultiDocTabCtrl::LayOutTabs() const
{
    std::vector<int> lengths = MeasureTabs();
    const CRect client = GetClientRect();
    int start = GetCaptionWidth();
    const int room = (IsUpright() ? client.bottom : client.right) - start;
    if (m_selected >= 0 && m_selected < GetTabItemCount()) {
        // The selected tab is served first, with up to half the room, and counts as 0 while the
        // others share the rest. In a room of 300 a selected tab of 200 gets 150, and two others
        // of 100 and 120 get 75 each.
        const int chosen = std::min(std::exchange(lengths[m_selected], 0), room / 2);
        Squeeze(lengths, room - chosen);
        lengths[m_selected] = chosen;
    } else {
        Squeeze(lengths, room);
    }

    std::vector<CRect> rects;
    for (const int length : lengths) {
        rects.push_back(IsUpright() ? CRect(0, start, client.right, start + length)
                                    : CRect(start, 0, start + length, client.bottom));
        start += length;
    }
    return rects;
}

void CMultiDocTabCtrl::SetHot(int index)
{
    if (std::exchange(m_hot, index) != index)
        Invalidate();
}

void CMultiDocTabCtrl::DrawTab(CDC& dc, int index, const CRect& rect)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    if (index == m_selected) {
        dc.FillSolidRect(rect, colors.GetColor(Color::HeadingBG));
        // The line is on the left side of an upright tab and on the top of one in a row.
        dc.FillSolidRect(rect.left, rect.top, IsUpright() ? MARK : rect.Width(), IsUpright() ? rect.Height() : MARK,
                         colors.GetColor(Color::ActiveBorder));
    } else if (IsUpright() && index + 1 != m_selected) {
        // The tab directly above the selected one gets no divider, since the ground of the
        // selected tab already marks that border.
        dc.FillSolidRect(rect.left + DIVIDER_INSET, rect.bottom - 1, rect.Width() - 2 * DIVIDER_INSET, 1,
                         colors.GetColor(Color::PageTabBorder));
    }

    const bool isLit = index == m_selected || index == m_hot;
    if (IsUpright()) {
        dc.SetTextColor(colors.GetColor(isLit ? Color::PageActiveTabText : Color::PageNotActiveTabText));
        DrawUprightText(dc, m_titles[index], CRect(rect.left + MARK, rect.top + MARK, rect.right, rect.bottom - MARK));
    } else {
        dc.SetTextColor(colors.GetColor(isLit ? Color::ActiveTabText : Color::NotActiveTabText));
        dc.DrawText(m_titles[index], CRect(rect.left + MARK, rect.top + MARK, rect.right - MARK, rect.bottom),
                    DT_CELL | DT_CENTER);
    }
}
