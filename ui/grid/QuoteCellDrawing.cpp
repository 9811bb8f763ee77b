/*
 * Draws and measures finished quote cells, choosing between text, trend marks, bars and figures by
 * the kind of field. A cell is painted in layers: the flash, then any limit background, then marks
 * and text, so changing the order would hide something. Measuring uses the same fonts and mark
 * widths as drawing; if one changes, the other must follow, or columns sized to their contents
 * would cut off text.
 */
#include "ui/grid/QuoteCell.h"

#include "app/settings/SysParam.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

using Mark = QuoteCell::Mark;

constexpr int PADDING = Measure::cellPadding;
// Serves both as the overhang of the coloured box around a number and as the gap before the state
// mark, so the box ends exactly where the mark begins.
constexpr int LIMIT_BOX_MARGIN = 2;
constexpr int TREND_MARKS = 12;
constexpr int BAR_DIGITS = 8;            // width of a bar in a cell, counted in digits of the font
constexpr int WHOLE_SHARE = 100 * 1000;  // Field::InnerShare counts thousandths of a percent

bool IsTrendField(int field)
{
    return field == Field::Trend || field == Field::SecondTrend;
}

int MarkWidth(const QuoteCell& cell, const QuoteCellStyle& style)
{
    const int digit = style.digitFont.GetDigitWidth();
    // With digits 8 pixels wide, a triangle takes 12 and a state mark 10, of which 2 are the gap.
    return !cell.hasMarkPlace ? 0 : (IsChangeField(cell.field) ? digit * 3 / 2 : digit + LIMIT_BOX_MARGIN);
}

ArrowDirection DirectionOf(Mark mark)
{
    // Everything except Up becomes Down, so callers must deal with None, Even and Letter first.
    return mark == Mark::Up ? ArrowDirection::Up : ArrowDirection::Down;
}

void DrawFlash(CDC& dc, const CRect& rect, const CColorSet& colors)
{
    // Frame and underline stay one pixel inside the cell, while Ground fills all of it.
    const CRect inside = rect.Deflated(1, 1);
    const COLORREF line = colors.GetColor(Color::GridTextRefreshBorder);
    switch (GetSysParam().ShowDataUpdateBkClr) {
    case SysParamValues::ChangeHint::Frame: return dc.FrameSolidRect(inside, line);
    case SysParamValues::ChangeHint::Ground: return dc.FillSolidRect(rect, colors.GetColor(Color::RefreshBG));
    case SysParamValues::ChangeHint::Underline:
        return dc.FillSolidRect(inside.left, inside.bottom - 1, inside.Width(), 1, line);
    case SysParamValues::ChangeHint::None: return;
    }
}

void DrawStateMark(CDC& dc, const CRect& place, const QuoteCell& cell)
{
    if (cell.mark == Mark::Letter) {
        dc.SetTextColor(cell.markColor);
        // The letter is a single char without a terminating zero, so its length must be passed.
        dc.DrawText({&cell.markLetter, 1}, place, DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_NOPREFIX);
    } else if (cell.mark == Mark::Even) {
        CDrawFunc::DrawEven(dc, cell.markColor, place);
    } else if (cell.mark != Mark::None) {
        CDrawFunc::DrawArrow(dc, DirectionOf(cell.mark), cell.markColor, place);
    }
}

// Works from the right edge inwards: the state mark takes its part of the area first, and the
// number is right-aligned in what is left.
void DrawFigure(CDC& dc, CRect area, const QuoteCell& cell, const QuoteCellStyle& style)
{
    dc.SetFont(style.digitFont.GetFont());
    const int markWidth = MarkWidth(cell, style);
    const bool isChange = IsChangeField(cell.field);
    // A mark 10 pixels wide is drawn only in an area of more than 20; in a narrower one the number
    // gets all the room.
    if (markWidth > 0 && !isChange && area.Width() > 2 * markWidth) {
        DrawStateMark(dc, TakeRight(area, markWidth - LIMIT_BOX_MARGIN), cell);
        area.right -= LIMIT_BOX_MARGIN;
    }
    if (cell.ground || (isChange && cell.mark != Mark::None)) {
        // A text wider than the area would start left of it, so the start is limited to keep the
        // box inside the cell.
        const int textLeft = std::max(area.right - style.digitFont.CalcTextSize(cell.text).cx, area.left);
        if (cell.ground) {
            const CRect text(textLeft, area.top + 2, area.right, area.bottom - 2);
            // The negative value widens the box by the margin on both sides.
            dc.FillSolidRect(text.Deflated(-LIMIT_BOX_MARGIN, 0), *cell.ground);
        } else if (textLeft - markWidth >= area.left - PADDING) {
            // The triangle may reach into the left padding, but no further; if the number leaves
            // too little room, it is omitted. One pixel stays free before the text.
            const CRect place(textLeft - markWidth, area.top, textLeft - 1, area.bottom);
            CDrawFunc::DrawTriangle(dc, DirectionOf(cell.mark), cell.markColor, place);
        }
    }
    dc.SetTextColor(cell.color);
    dc.DrawText(cell.text, area, DT_CELL | DT_RIGHT);
}

// Draws an arrow or a dash for each letter: "U" up, "D" down, "E" unchanged. The last letters are at the right; the
// first are left out if there is no room.
void DrawTrendMarks(CDC& dc, CRect area, cstr letters, const QuoteCellStyle& style)
{
    const int width = style.digitFont.GetDigitWidth();
    // TakeRight cuts each place off the area, which ends the loop: 50 pixels with digits of 8 show
    // the last six letters. An unknown letter leaves a gap.
    for (auto letter = letters.rbegin(); letter != letters.rend() && area.Width() >= width; ++letter) {
        const CRect place = TakeRight(area, width);
        if (*letter == 'U')
            CDrawFunc::DrawArrow(dc, ArrowDirection::Up, style.colors.GetColor(Color::PriceUp), place);
        else if (*letter == 'D')
            CDrawFunc::DrawArrow(dc, ArrowDirection::Down, style.colors.GetColor(Color::PriceDown), place);
        else if (*letter == 'E')
            CDrawFunc::DrawEven(dc, style.colors.GetColor(Color::Text), place);
    }
}

CRect LeftPart(CRect bar, double share)
{
    // Clamping keeps the part inside the bar: a share of 1.5 fills it, and a negative one gives an
    // empty rectangle.
    return TakeLeft(bar, static_cast<int>(bar.Width() * std::clamp(share, 0.0, 1.0)));
}

void DrawRatioBar(CDC& dc, const CRect& bar, int innerShare, const CColorSet& colors)
{
    // The whole bar is painted first and the inner share over its left part: 40000 covers 40
    // percent. A negative share means no data, so only the empty bar remains.
    dc.FillSolidRect(bar, colors.GetColor(innerShare < 0 ? Color::BarBG : Color::ChartPriceUp));
    dc.FillSolidRect(LeftPart(bar, 1.0 * innerShare / WHOLE_SHARE), colors.GetColor(Color::ChartPriceDown));
}

void DrawScaledBar(CDC& dc, const CRect& bar, const QuoteCell& cell, int scale, const CColorSet& colors)
{
    if (cell.field == CHANGE_BAR_FIELD)
        dc.FillSolidRect(bar, colors.GetColor(Color::BarBG));
    // A value of -300 with a scale of 600 fills the left half in the colour for falling prices.
    // The minimum of 1 avoids dividing by the default scale of 0.
    dc.FillSolidRect(LeftPart(bar, std::abs(1.0 * cell.value) / std::max(scale, 1)),
                     colors.GetColor(cell.value > 0 ? Color::ChartPriceUp : Color::ChartPriceDown));
}

}  // namespace

void DrawQuoteCell(CDC& dc, const CRect& rect, const QuoteCell& cell, const QuoteCellStyle& style, QuoteCellState state)
{
    // Comes before the width check, so even a cell too narrow for a digit still flashes.
    if (state.isFlashing && cell.value != MARKET_PRICE)
        DrawFlash(dc, rect, style.colors);
    const CRect area = rect.Deflated(PADDING, 0);
    if (area.Width() < style.digitFont.GetDigitWidth())
        return;

    dc.SetBkMode(TRANSPARENT);
    // Bars and trends without a value fall through to DrawFigure, which shows their "--". Text
    // fields are tested first because names have no value.
    const bool hasValue = cell.value != NO_VALUE;
    if (IsTextField(cell.field)) {
        // Fills the whole cell, padding included, unlike the box that DrawFigure puts around a
        // number.
        if (cell.ground)
            dc.FillSolidRect(rect, *cell.ground);
        dc.SetFont(style.textFont.GetFont());
        dc.SetTextColor(cell.color);
        dc.DrawText(cell.text, area, DT_CELL);
    } else if (hasValue && IsTrendField(cell.field)) {
        DrawTrendMarks(dc, area, cell.text, style);
    } else if (hasValue && cell.field == Field::InnerShare) {
        DrawRatioBar(dc, area.Deflated(0, PADDING + 1), cell.value, style.colors);
    } else if (hasValue && IsScaledBarField(cell.field)) {
        DrawScaledBar(dc, area.Deflated(0, PADDING + 1), cell, state.barScale, style.colors);
    } else {
        DrawFigure(dc, area, cell, style);
    }
}

int MeasureQuoteCell(const QuoteCell& cell, const QuoteCellStyle& style)
{
    const int digit = style.digitFont.GetDigitWidth();
    // Trends and bars get a fixed width whatever the cell holds, so these columns do not depend on
    // the current data.
    if (IsTrendField(cell.field))
        return TREND_MARKS * digit + 2 * PADDING;
    if (cell.field == Field::InnerShare || IsScaledBarField(cell.field))
        return BAR_DIGITS * digit + 2 * PADDING;
    const CFontRef& font = IsTextField(cell.field) ? style.textFont : style.digitFont;
    return font.CalcTextSize(cell.text).cx + MarkWidth(cell, style) + 2 * PADDING;
}
