/*
 * Runs a palette from opening to its answer. Open stores the offer and the callback and places the
 * window; mouse moves and arrow keys then change m_highlighted, and a click, Return or Space
 * chooses an item. Keys arrive through a message hook, since the focus stays elsewhere. Choosing
 * and cancelling both go through Hide, which hands over the callback, so one opening gives at most
 * one answer.
 */
#include "ui/colors/ColorPopup.h"

#include "platform/dialogs/ColorDialog.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_DEFAULT_COLOR = 21800;  // 預設顏色
constexpr UINT IDS_MORE_COLORS = 21801;    // 其他顏色...

constexpr int COLUMNS = 8;
constexpr int CELL = 24, CELL_INSET = 3, MARGIN = 4;

}  // namespace

const MessageMap CMyXTColorPopup::s_messages{&CControl::s_messages,
                                             {
                                                 {WM_MOUSEMOVE, &CMyXTColorPopup::OnMouseMove},
                                                 {WM_LBUTTONUP, &CMyXTColorPopup::OnLButtonUp},
                                             }};

void DrawSwatch(CDC& dc, const CRect& rect, COLORREF color)
{
    dc.FillSolidRect(rect, color);
    dc.FrameSolidRect(rect, GetTheme().line);
}

void CMyXTColorPopup::Open(CWnd& owner, const CRect& place, Offer offer, Answer answer)
{
    // A palette that is still open must answer its old caller before the offer and the callback
    // are replaced.
    Cancel();
    m_offer = std::move(offer);
    m_answer = std::move(answer);
    if (m_offer.palette.empty())
        m_offer.palette = CColorSet::GetPalette(0);
    // Needs the final palette. If the current colour isn't in it, find returns the end, which is
    // the number of "more colours": with 16 colours, item 16.
    m_highlighted =
        m_offer.current == CLR_DEFAULT
            ? GetFirstItem()
            : static_cast<int>(std::ranges::find(m_offer.palette, m_offer.current) - m_offer.palette.begin());

    if (!m_hWnd)
        CDropDown::CreatePopup(*this, owner);
    // The last item fixes the size of the client area: its width is 4 + 8 * 24 + 4 = 200.
    // CalcWindowRect then adds the border.
    CRect outer(CPoint(), GetItemRect(GetMoreItem()).BottomRight() + CSize(MARGIN, MARGIN));
    CalcWindowRect(&outer);
    m_dropDown.Open(*this, outer.Size(), owner, [this] { Cancel(); });

    CPoint corner(place.left, place.bottom);
    owner.ClientToScreen(&corner);
    // Keeps the right edge within the owner's top-level window, before the whole palette is moved
    // into the work area.
    corner.x = std::min(corner.x, owner.GetTopLevelWindow()->GetWindowRect().right - outer.Width());
    MoveWindow(MovedIntoWorkArea({corner, outer.Size()}));
    m_keys = std::make_unique<CMessageHook>([this](MSG& message) { return TakeKey(message); });
}

void CMyXTColorPopup::Paint(CDC& dc)
{
    const Theme& theme = GetTheme();
    dc.FillSolidRect(GetClientRect(), theme.panel);
    dc.SetBkMode(TRANSPARENT);
    for (int item = GetFirstItem(); item <= GetMoreItem(); ++item) {
        CRect rect = GetItemRect(item);
        DrawFlatFace(dc, rect, {.pressed = item == m_highlighted});
        dc.SetTextColor(theme.ink);
        if (item == DEFAULT_ITEM) {
            DrawSwatch(dc, TakeLeft(rect, CELL).Centered({CELL, CELL}).Deflated(CELL_INSET, CELL_INSET),
                       *m_offer.defaultColor);
            // Takes as much from the right as the swatch took from the left, so the text is
            // centred in the whole bar.
            rect.right -= CELL;
            dc.DrawText(LoadString(IDS_DEFAULT_COLOR), rect, DT_CELL | DT_CENTER);
        } else if (item == GetMoreItem())
            dc.DrawText(LoadString(IDS_MORE_COLORS), rect, DT_CELL | DT_CENTER);
        else
            DrawSwatch(dc, rect.Deflated(CELL_INSET, CELL_INSET), m_offer.palette[item]);
    }
}

void CMyXTColorPopup::OnMouseMove(UINT, CPoint point)
{
    if (const auto item = HitTest(point))
        Highlight(*item);
}

void CMyXTColorPopup::OnLButtonUp(UINT, CPoint point)
{
    if (const auto item = HitTest(point))
        Choose(*item);
}

bool CMyXTColorPopup::TakeKey(const MSG& message)
{
    if (message.message != WM_KEYDOWN || !m_hWnd)
        return false;
    // The default and "more colours" fill a whole row, so one step leaves them: Down from -1 goes
    // to 0. Within the colours a step is a row, 3 to 11. Highlight limits the result, so with 16
    // colours Down from 11 gives 16, not 19.
    const int rowStep = m_highlighted == DEFAULT_ITEM || m_highlighted == GetMoreItem() ? 1 : COLUMNS;
    switch (message.wParam) {
    case VK_LEFT: Highlight(m_highlighted - 1); break;
    case VK_RIGHT: Highlight(m_highlighted + 1); break;
    case VK_UP: Highlight(m_highlighted - rowStep); break;
    case VK_DOWN: Highlight(m_highlighted + rowStep); break;
    case VK_RETURN:
    case VK_SPACE: Choose(m_highlighted); break;
    case VK_TAB:
    case VK_ESCAPE: Cancel(); break;
    }
    // Keys without a case count as taken too, as long as the palette has its window.
    return true;
}

CRect CMyXTColorPopup::GetItemRect(int item) const
{
    constexpr CSize bar(COLUMNS * CELL, Measure::control);
    const int paletteTop = MARGIN + (m_offer.defaultColor ? bar.cy : 0);
    if (item == DEFAULT_ITEM)
        return {CPoint(MARGIN, MARGIN), bar};
    // Rounds up to full rows: 16 colours put this bar below 2 rows, 17 colours below 3.
    if (item == GetMoreItem())
        return {CPoint(MARGIN, paletteTop + (item + COLUMNS - 1) / COLUMNS * CELL), bar};
    // Item 10 is in column 2 of row 1, so its left edge is at 4 + 2 * 24 = 52.
    return {CPoint(MARGIN + item % COLUMNS * CELL, paletteTop + item / COLUMNS * CELL), CSize(CELL, CELL)};
}

std::optional<int> CMyXTColorPopup::HitTest(CPoint point) const
{
    for (int item = GetFirstItem(); item <= GetMoreItem(); ++item)
        if (GetItemRect(item).PtInRect(point))
            return item;
    return std::nullopt;
}

void CMyXTColorPopup::Highlight(int item)
{
    m_highlighted = std::clamp(item, GetFirstItem(), GetMoreItem());
    Invalidate();
}

void CMyXTColorPopup::Choose(int item)
{
    if (item != GetMoreItem())
        return Close(item == DEFAULT_ITEM ? CLR_DEFAULT : m_offer.palette[item]);

    // Hidden before the dialog opens, because the hook would otherwise take the dialog's keys. The
    // callback is now a local variable, and a Cancel during the dialog finds the palette closed
    // and gives no answer.
    const Answer answer = Hide();
    // DoModal handles messages, and the palette's window can be destroyed meanwhile. After it,
    // only local variables are used, and the answer is given only if the handle still has its
    // window.
    const HWND self = m_hWnd;
    // CLR_NONE, CLR_DEFAULT and the values for two colours are all above 0xFFFFFF. For these the
    // dialog starts with the default, or with black.
    const bool isPlain = m_offer.current <= RGB(255, 255, 255);
    CColorDialog dialog(isPlain ? m_offer.current : m_offer.defaultColor.value_or(0), GetParent()->GetTopLevelWindow());
    const bool isChosen = dialog.DoModal() == IDOK;
    if (FromHandle(self))
        answer(isChosen ? std::optional(dialog.GetColor()) : std::nullopt);
}

void CMyXTColorPopup::Close(std::optional<COLORREF> choice)
{
    // Cancel also comes from lost focus and from the drop-down, often with nothing open; then
    // there is no callback to call.
    if (IsOpen())
        Hide()(choice);
}

CMyXTColorPopup::Answer CMyXTColorPopup::Hide()
{
    m_keys.reset();
    m_dropDown.Close();
    // Moved out before it is called, so the callback can open the palette again and store a new
    // one.
    return std::move(m_answer);
}
