/*
 * Paints a row from right to left: the mark takes its strip first, the value comes next, and the
 * label gets the width that remains. The font and the mark's strip derive from the same font size,
 * so GetMarkWidth agrees with what DrawInspectorRow reserves.
 */
#include "panekit/tools/inspector/RowPainting.h"

#include "platform/controls/ControlLook.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr int MARK_GAP = 3;

// Returns the font size of the rows, which grows with the user's default font size.
int GetFontSize()
{
    constexpr int SMALLEST = 15;
    return std::max(CFontMgr2::GetDefaultFontSize() - 1, SMALLEST);
}

void DrawMark(CDC& dc, const CRect& place, cstr mark, const CColorSet& colors)
{
    // A mark other than U, D or N draws nothing, but its strip stays reserved.
    if (EqualsNoCase(mark, "U"))
        CDrawFunc::DrawArrow(dc, ArrowDirection::Up, colors.GetColor(Color::PriceUp), place);
    else if (EqualsNoCase(mark, "D"))
        CDrawFunc::DrawArrow(dc, ArrowDirection::Down, colors.GetColor(Color::PriceDown), place);
    else if (EqualsNoCase(mark, "N"))
        CDrawFunc::DrawEven(dc, colors.GetColor(Color::Text), place);
}

// Shortens a label in its middle, because the end distinguishes it from its neighbours: "先行時間(2)52" -> "先行(2)52".
CString FitLabel(const CDC& dc, CString label, int width)
{
    const std::size_t bracket = label.find('(');
    // Without a bracket, or if the part from the bracket on is too wide by itself, end becomes 0
    // and the label stays whole.
    const bool canFit = bracket != CString::npos && dc.GetTextExtent(label.substr(bracket)).cx < width;
    std::size_t end = canFit ? bracket : 0;
    while (end > 0 && dc.GetTextExtent(label).cx > width) {
        std::size_t start = end - 1;
        // Bytes of the form 10xxxxxx continue a UTF-8 character. Stepping back over them removes
        // whole characters, such as the three bytes of 間.
        while (start > 0 && (label[start] & 0xC0) == 0x80)
            --start;
        label.erase(start, end - start);
        end = start;
    }
    return label;
}

}  // namespace

const CFont& GetInspectorFont()
{
    return GetFontMgr().GetFontBySize(GetFontSize()).GetFont();
}

int GetMarkWidth()
{
    return GetFontMgr().GetFontBySize(GetFontSize()).GetDigitWidth() + MARK_GAP;
}

void DrawInspectorRow(CDC& dc, CRect rect, const InspectorRow& row, const CColorSet& colors)
{
    if (!row.mark.IsEmpty()) {
        CRect place = TakeRight(rect, GetMarkWidth());
        place.left += MARK_GAP;
        DrawMark(dc, place, row.mark, colors);
    }
    dc.SetTextColor(row.color);
    dc.DrawText(row.value, rect, DT_CELL | DT_RIGHT);
    // An empty value takes no gap either, so the label may use the full width.
    rect.right -= row.value.IsEmpty() ? 0 : dc.GetTextExtent(row.value).cx + MARK_GAP;
    dc.DrawText(FitLabel(dc, row.label, rect.Width()), rect, DT_CELL);
}
