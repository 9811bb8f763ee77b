/*
 * Keeps colours as the text of list cells and lets the user change them with a palette.
 * ColorToText and TextToColor convert between the two, and derived classes can override them. A
 * click or Space leads to ShowColorPopup; when the palette closes, OnPopupClosed writes the choice
 * into the cell and then tells the parent. m_editedCell holds the cell in the meantime, so the
 * parent can ask for it while it is being told.
 */
#include "ui/colors/ColorListCtrl.h"

#include "platform/drawing/Theme.h"

namespace {

// An ordinary colour fills both halves, so DrawCell needs no separate case. The special values
// have bits above the three colour bytes and can't equal an RGB colour.
std::pair<COLORREF, COLORREF> HalvesOf(COLORREF value)
{
    constexpr COLORREF red = RGB(255, 0, 0), green = RGB(0, 255, 0);
    switch (value) {
    case CColorListCtrl::WHITE_OR_BLACK: return {RGB(255, 255, 255), RGB(0, 0, 0)};
    case CColorListCtrl::RED_OR_GREEN: return {red, green};
    case CColorListCtrl::GREEN_OR_RED: return {green, red};
    default: return {value, value};
    }
}

}  // namespace

const MessageMap CColorListCtrl::s_messages{&CListCtrl::s_messages,
                                            {
                                                {WM_LBUTTONDOWN, &CColorListCtrl::OnLButtonDown},
                                                {WM_KEYDOWN, &CColorListCtrl::OnKeyDown},
                                                {WM_KILLFOCUS, &CColorListCtrl::OnKillFocus},
                                            }};

bool CColorListCtrl::SetColorColumn(int column)
{
    // Checks against the present header, so the columns must be inserted before this call.
    if (column < 0 || column >= GetHeaderCtrl()->GetItemCount())
        return false;
    m_colorColumns.insert(column);
    return true;
}

bool CColorListCtrl::SetCellColor(int row, int column, COLORREF color)
{
    if (!m_colorColumns.contains(column))
        return false;
    SetItemText(row, column, ColorToText(color));
    return true;
}

std::optional<COLORREF> CColorListCtrl::GetCellColor(int row, int column) const
{
    const COLORREF color = TextToColor(GetItemText(row, column));
    // WHITE_OR_BLACK is also what TextToColor returns for unreadable text, so it counts as no
    // colour.
    return m_colorColumns.contains(column) && color != WHITE_OR_BLACK ? std::optional(color) : std::nullopt;
}

void CColorListCtrl::ShowColorPopup(int row, int column)
{
    const auto palette = GetPalette(row, column);
    if (!m_colorColumns.contains(column) || !palette)
        return;
    m_popup.Open(*this, GetSubItemRect(row, column),
                 {*palette, GetCellColor(row, column).value_or(CLR_NONE), GetDefaultColor(row, column)},
                 [this](std::optional<COLORREF> choice) { OnPopupClosed(choice); });
    // Set only after Open. Open first cancels a palette that is still open, and that runs
    // OnPopupClosed, which needs the old cell and may then clear it.
    m_editedCell = Cell{row, column};
}

std::optional<std::vector<COLORREF>> CColorListCtrl::GetPalette(int, int) const
{
    // Until SetPalette gets at least one colour, ShowColorPopup opens nothing.
    return m_palette.empty() ? std::nullopt : std::optional(m_palette);
}

CString CColorListCtrl::ColorToText(COLORREF color) const
{
    return fmt::format("{:02X}{:02X}{:02X}", GetRValue(color), GetGValue(color), GetBValue(color));
}

COLORREF CColorListCtrl::TextToColor(cstr text) const
{
    constexpr int digits = 6, hexadecimal = 16;
    UINT value = 0;
    // The first six characters must all be hexadecimal digits; whatever follows is ignored.
    if (text.GetLength() < digits
        || std::from_chars(text.data(), text.data() + digits, value, hexadecimal).ptr != text.data() + digits)
        return WHITE_OR_BLACK;
    // "FF8000" is read as 0xFF8000 and gives RGB(255, 128, 0). The bytes are taken apart because a
    // COLORREF has red in its lowest byte.
    return RGB(value >> 16 & 0xFF, value >> 8 & 0xFF, value & 0xFF);
}

void CColorListCtrl::DrawCell(CDC& dc, int index, int column, const CRect& cell)
{
    constexpr int arrowWidth = 18;
    if (!m_colorColumns.contains(column))
        return CListCtrl::DrawCell(dc, index, column, cell);

    CRect swatch = cell.Deflated(Measure::cellPadding, Measure::cellPadding);
    DrawChevron(dc, TakeRight(swatch, arrowWidth), Direction::Down,
                IsWindowEnabled() ? GetTheme().label : GetTheme().faint);
    const auto [left, right] = HalvesOf(TextToColor(GetItemText(index, column)));
    DrawSwatch(dc, swatch, left);
    // Leaves the frame and the left colour in place and paints the right half over them. A swatch
    // 40 wide has 38 inside the frame, of which the right 19 are filled.
    swatch.DeflateRect(1, 1);
    dc.FillSolidRect(TakeRight(swatch, swatch.Width() / 2), right);
}

void CColorListCtrl::PreSubclassWindow()
{
    ModifyStyle(LVS_TYPEMASK, LVS_REPORT | LVS_SINGLESEL);
    CListCtrl::PreSubclassWindow();
}

void CColorListCtrl::OnLButtonDown(UINT flags, CPoint point)
{
    CListCtrl::OnLButtonDown(flags, point);
    const int row = HitTest(point);
    for (const int column : m_colorColumns) {
        if (row >= 0 && GetSubItemRect(row, column).PtInRect(point)) {
            // While another window has the capture, the palette would get no mouse messages.
            ReleaseCapture();
            return ShowColorPopup(row, column);
        }
    }
}

void CColorListCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const int row = GetNextItem(-1, LVNI_SELECTED);
    // The set is sorted, so Space opens the leftmost colour column by index.
    if (key == VK_SPACE && row >= 0 && !m_colorColumns.empty())
        ShowColorPopup(row, *m_colorColumns.begin());
    else
        CListCtrl::OnKeyDown(key, repeat, flags);
}

void CColorListCtrl::OnPopupClosed(std::optional<COLORREF> choice)
{
    // The cell is written first, so that the parent reads the new colour when it is told.
    if (choice)
        SetCellColor(m_editedCell->row, m_editedCell->column, *choice);
    if (Tell(choice ? CPN_XT_SELENDOK : CPN_XT_SELENDCANCEL))
        m_editedCell.reset();
}
