/*
 * Turns a control's state into theme colours and draws the parts with them. The face functions
 * fill the background first and return the text colour, so the caller draws its text afterwards
 * with that result. Where states overlap, disabled generally outranks pressed, and pressed
 * outranks hot. The Take functions cut strips off a rectangle that the caller passes by reference,
 * so a layout is built by taking one strip after another from what is left.
 */
#include "platform/controls/ControlLook.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

namespace {

constexpr int sortMarkWidth = 12;
constexpr int groupTitleIndent = 10;

COLORREF MarkBorder(ControlState state)
{
    return state.enabled && state.hot ? GetTheme().ink : state.enabled ? GetTheme().faint : GetTheme().line;
}

void DrawDisc(CDC& dc, const CRect& bounds, COLORREF border, COLORREF inside)
{
    const ScopedSmoothing smoothing(dc, true);
    const ScopedPen pen(dc, {PS_SOLID, 1, border});
    const ScopedBrush brush(dc, CBrush(inside));
    dc.Ellipse(bounds);
}

}  // namespace

COLORREF DrawButtonFace(CDC& dc, const CRect& rect, ControlState state, std::optional<ButtonColors> filled)
{
    const Theme& theme = GetTheme();
    // The button's own colours count only while it is enabled; a disabled one falls through to the
    // plain panel face.
    if (filled && state.enabled) {
        const COLORREF ground = filled->ground;
        dc.FillSolidRect(rect, state.pressed ? Darker(ground) : state.hot ? Lighter(ground) : ground);
        if (state.focused)
            dc.FrameSolidRect(rect.Deflated(2, 2), filled->ink);
        return filled->ink;
    }
    dc.FillSolidRect(rect, state.pressed ? theme.select : state.hot && state.enabled ? theme.raised : theme.panel);
    dc.FrameSolidRect(rect, state.pressed && state.enabled ? theme.accent : theme.line);
    if (state.focused)
        DrawFocusFrame(dc, rect.Deflated(1, 1));
    return state.enabled ? theme.ink : theme.faint;
}

COLORREF DrawFlatFace(CDC& dc, const CRect& rect, ControlState state)
{
    const Theme& theme = GetTheme();
    // A disabled flat button gets neither ground nor frame, not even the focus frame.
    if (!state.enabled)
        return theme.faint;
    if (state.pressed || state.hot)
        dc.FillSolidRect(rect, state.pressed ? theme.select : theme.raised);
    if (state.pressed)
        dc.FrameSolidRect(rect, theme.accent);
    if (state.focused)
        DrawFocusFrame(dc, rect);
    return state.pressed ? theme.accent : state.hot ? theme.ink : theme.label;
}

void DrawCheckMark(CDC& dc, const CRect& cell, int check, ControlState state)
{
    const Theme& theme = GetTheme();
    const CRect box = cell.Centered({checkMarkSize, checkMarkSize});
    if (check == BST_UNCHECKED) {
        dc.FillSolidRect(box, !state.enabled ? theme.panel : state.pressed ? theme.select : theme.field);
        dc.FrameSolidRect(box, MarkBorder(state));
        return;
    }
    dc.FillSolidRect(box, !state.enabled ? theme.faint : state.hot ? Lighter(theme.accent) : theme.accent);
    // The third state is the filled box with a bar of 8 by 2 pixels in place of the tick.
    if (check == BST_INDETERMINATE)
        return dc.FillSolidRect(box.Centered({8, 2}), theme.panel);
    // The points are offsets within the 16-pixel box: down from (4, 8.5) to (7, 11.5), then up to
    // (12, 5). They do not scale, so a change of checkMarkSize needs new points.
    const FinePoint tick[] = {
        {box.left + 4.0, box.top + 8.5}, {box.left + 7.0, box.top + 11.5}, {box.left + 12.0, box.top + 5.0}};
    dc.DrawStroke(tick, theme.panel, 2);
}

void DrawRadioMark(CDC& dc, const CRect& cell, bool chosen, ControlState state)
{
    const Theme& theme = GetTheme();
    const CRect ring = cell.Centered({checkMarkSize, checkMarkSize});
    const COLORREF dot = state.enabled ? theme.accent : theme.faint;
    DrawDisc(dc, ring, chosen ? dot : MarkBorder(state),
             !state.enabled  ? theme.panel
             : state.pressed ? theme.select
                             : theme.field);
    // Taking 4 pixels off each side of the 16-pixel ring leaves a dot 8 pixels wide.
    if (chosen)
        DrawDisc(dc, ring.Deflated(4, 4), dot, dot);
}

void DrawChevron(CDC& dc, const CRect& cell, Direction direction, COLORREF color)
{
    const bool upright = direction == Direction::Up || direction == Direction::Down;
    // The sign tells which way the point looks along the main axis. Down gives 2, hence the points
    // (x-4, y-2), (x, y+2), (x+4, y-2); Left gives -2, hence (x+2, y-4), (x-2, y), (x+2, y+4).
    const double tip = direction == Direction::Down || direction == Direction::Right ? 2 : -2;
    const double x = cell.CenterPoint().x + 0.5;
    const double y = cell.CenterPoint().y + 0.5;
    const auto at = [&](double along, double across) {
        return upright ? FinePoint{x + across, y + along} : FinePoint{x + along, y + across};
    };
    const FinePoint points[] = {at(-tip, -4), at(tip, 0), at(-tip, 4)};
    dc.DrawStroke(points, color, 1.3);
}

void DrawFocusFrame(CDC& dc, const CRect& insideBorder)
{
    dc.FrameSolidRect(insideBorder, GetTheme().accent, Measure::focusLine);
}

void DrawGroupBox(CDC& dc, const CRect& rect, cstr title, COLORREF titleColor)
{
    // Measured without the mnemonic marks, which DrawText does not show; otherwise the gap in the
    // frame would be too wide.
    const CSize titleSize = dc.GetFont().GetTextExtent(StripMnemonics(title));
    const CRect titleRect(CPoint(rect.left + groupTitleIndent, rect.top), titleSize);
    const ScopedState state(dc);
    dc.SetTextColor(titleColor);
    dc.DrawText(title, titleRect, DT_SINGLELINE | DT_NOCLIP);
    // The frame is drawn after the title, and the excluded area keeps its line from running
    // through the text. An empty title must skip this, since the padding alone would leave a gap
    // in the line.
    if (!title.IsEmpty())
        dc.ExcludeClipRect(titleRect.Inflated(Measure::cellPadding, 0));
    // The top line runs through the middle of the title: with a title 16 pixels high at top 0 it
    // lies at 8.
    dc.FrameSolidRect({rect.left, titleRect.CenterPoint().y, rect.right, rect.bottom}, GetTheme().line);
}

void DrawChosenRow(CDC& dc, const CRect& row)
{
    dc.FillSolidRect(row, GetTheme().select);
    dc.FillSolidRect(row.left, row.top, Measure::chosenRowMark, row.Height(), GetTheme().accent);
}

void DrawColumnHead(CDC& dc, const CRect& cell, cstr title, UINT alignment, SortMark mark, bool hot)
{
    const Theme& theme = GetTheme();
    dc.FillSolidRect(cell, hot ? theme.raised : theme.panel);
    CRect text = cell.Deflated(Measure::cellPadding, 0);
    if (mark != SortMark::None) {
        // The sort mark stands right of the title, but left of it in a right-aligned column, so that the title still
        // lines up with the column's cells.
        const int taken = std::min(dc.GetTextExtent(title).cx + sortMarkWidth + 2, text.Width());
        // Title and mark are first cut out as one block, then the mark is cut from that block. In
        // a right-aligned column with text from 0 to 100 and a title 40 wide, the block is 54 wide
        // and spans 46 to 100; the mark takes 46 to 58 and the title keeps 58 to 100.
        if (alignment & DT_CENTER)
            text = text.Centered({taken, text.Height()});
        else
            text = alignment & DT_RIGHT ? TakeRight(text, taken) : TakeLeft(text, taken);
        const CRect markCell = alignment & DT_RIGHT ? TakeLeft(text, sortMarkWidth) : TakeRight(text, sortMarkWidth);
        DrawChevron(dc, markCell, mark == SortMark::Ascending ? Direction::Up : Direction::Down, theme.accent);
    }
    const CColorText color(dc, mark == SortMark::None ? theme.label : theme.ink);
    dc.DrawText(title, text, DT_CELL | (alignment & (DT_CENTER | DT_RIGHT)));
}

// The width is not limited here: taking 30 from a rectangle 20 wide leaves its left side beyond
// its right.
CRect TakeLeft(CRect& rect, int width)
{
    rect.left += width;
    return {rect.left - width, rect.top, rect.left, rect.bottom};
}

CRect TakeRight(CRect& rect, int width)
{
    rect.right -= width;
    return {rect.right, rect.top, rect.right + width, rect.bottom};
}

CRect TakeTop(CRect& rect, int height)
{
    const int top = rect.top;
    // The inner max keeps the upper bound of std::clamp from falling below the lower one when
    // `rect` is upside down. Taking 30 from a rectangle that spans 0 to 20 returns all of it and
    // leaves it empty; a negative height takes nothing.
    rect.top = std::clamp(top + height, top, std::max<int>(rect.bottom, top));
    return {rect.left, top, rect.right, rect.top};
}
