/*
 * Finds an arrangement and a font size with which the parts of the quote panel fit an area, and
 * calculates where they lie. CalcPanelGeometry tries the arrangements in order of preference. For
 * each one, CPanelFitter::Fit shrinks the font until height and width suffice, and Place then
 * calculates the rows. The font size is state that Fit leaves behind and Place reads, so Place has
 * to follow the Fit whose result it uses.
 */
#include "panes/tick/quote/PanelGeometry.h"

namespace {

constexpr int SMALLEST_EASY_SIZE = 14;
constexpr int SMALLEST_READABLE_SIZE = 12;

// The usual widths of texts, in digits. If the present texts were measured instead, a trade could change the font.
constexpr int VALUE_DIGITS = 8;
constexpr int LOWER_VALUE_DIGITS = 7;
constexpr int BOOK_DIGITS = 27;
constexpr int BOOK_BARS_DIGITS = 10;
constexpr int PARTS_GAP_DIGITS = 2;

// CutToLower: side by side, with the upper part cut to the height of the lower.
enum class Parts { Stacked, SideBySide, CutToLower };

// Keeps a reference to the layout, which must outlive the fitter, but has a font size of its own
// to change.
class CPanelFitter {
public:
    CPanelFitter(const PanelLayout& layout, int symbolType, const CFontSize& font, const CRect& area)
        : m_layout(layout)
        , m_symbolType(symbolType)
        , m_font(font)
        , m_area(area)
    {
    }

    // Makes the font smaller until the parts fit. False: they don't even fit at `smallestSize`.
    bool Fit(Parts parts, int largestSize, int smallestSize)
    {
        // Starts again from the largest size, because a failed attempt with another arrangement
        // leaves a small font behind. If both limits are equal, just that one size is tried.
        m_font.SetSize(largestSize);
        while (!Fits(parts)) {
            if (m_font.GetSize() <= smallestSize || !m_font.Shrink())
                return false;
        }
        return true;
    }

    bool FitsAcross(Parts parts) const
    {
        // Stacked parts share the same width, so the wider one decides. Parts side by side need
        // the sum and the gap.
        const int width =
            parts == Parts::Stacked ? std::max(UpperWidth(), LowerWidth()) : UpperWidth() + PartsGap() + LowerWidth();
        return width <= m_area.Width();
    }

    PanelGeometry Place(Parts parts) const
    {
        const int lineHeight = std::max(TextFont().GetHeight(), DigitFont().GetHeight()) + 1;
        // With a line height of 19 and a tightest pitch of 15, room for 30 gives 19, room for 17
        // gives 17, and room for 12 gives 15. In the last case the rows run past the area.
        const int pitch = std::max(std::min(RoomForRow(parts), lineHeight), TightestPitch());
        if (m_layout.isSpread)
            return Spread(lineHeight);
        const CRect row(m_area.left, m_area.top, m_area.right, m_area.top + pitch);
        const auto bottomWith = [&](int rowHeight) {
            // The row of buttons is counted as an ordinary row, so only what it lacks is added: 2
            // pixels for rows of 14, nothing for rows of 16 or more.
            const int forButtons = m_layout.hasMarketButtons ? std::max(MARKET_BUTTON_HEIGHT - rowHeight, 0) : 0;
            return m_area.top + CountRows(parts) * rowHeight + forButtons;
        };
        if (parts == Parts::Stacked)
            return {&TextFont(),
                    &DigitFont(),
                    row,
                    row + CSize(0, m_layout.CountUpperRows() * pitch),
                    bottomWith(pitch),
                    bottomWith(TightestPitch())};

        // Spare width goes to the bars of the bids and asks first.
        const int bars = m_layout.bookLevels > 0 ? BOOK_BARS_DIGITS * DigitFont().GetDigitWidth() : 0;
        // Half of the spare width goes to the upper part, and the lower part gets the rest. With
        // digits 10 wide, an area of 600, an upper part of 200 and a book of 270, the gap takes 20
        // and the bars 100. That leaves 10, so the upper part becomes 205 wide, the lower one
        // starts at 225, and the divider is at 215.
        const int spare = std::max(m_area.Width() - UpperWidth() - PartsGap() - LowerWidth() - bars, 0);
        const int upperRight = row.left + UpperWidth() + spare / 2;
        const int middle = upperRight + PartsGap() / 2;
        return {&TextFont(),
                &DigitFont(),
                {row.left, row.top, upperRight, row.bottom},
                {upperRight + PartsGap(), row.top, row.right, row.bottom},
                bottomWith(pitch),
                bottomWith(TightestPitch()),
                {middle, m_area.top, middle + 1, m_area.bottom}};
    }

private:
    // Spreads the rows over the height, with at most one line of space between them.
    PanelGeometry Spread(int lineHeight) const
    {
        const int rows = m_layout.CountUpperRows();
        // A height of 300 with 10 rows gives a pitch of 30. With 5 rows and a line height of 19,
        // the share of 60 is limited to 38, and the 110 pixels left over are halved to centre the
        // rows, 55 from the top.
        const int pitch = std::clamp(m_area.Height() / rows, std::min(lineHeight, TightestPitch()), 2 * lineHeight);
        const int top = m_area.top + std::max(0, m_area.Height() - rows * pitch) / 2;
        const CRect row(m_area.left, top, m_area.right, top + pitch);
        const int bottom = top + rows * pitch;
        return {&TextFont(), &DigitFont(), row, row + CSize(0, rows * pitch), bottom, bottom};
    }

    bool Fits(Parts parts) const
    {
        return RoomForRow(parts) >= TightestPitch()  // checks the height first: that needs no font
               && FitsAcross(parts);
    }

    int CountRows(Parts parts) const
    {
        // CutToLower leaves out the count of the upper rows, so the height may suffice although
        // some of them find no room.
        return parts == Parts::Stacked      ? m_layout.CountRows()
               : parts == Parts::SideBySide ? std::max(m_layout.CountUpperRows(), m_layout.CountLowerRows())
                                            : m_layout.CountLowerRows();
    }

    // The height that is left for each row. The market buttons keep their own height.
    int RoomForRow(Parts parts) const
    {
        // Taking the smaller share covers both cases. With 10 rows in a height of 300, rows of 30
        // are higher than the buttons, and the even share holds. In a height of 100, the buttons
        // take 16 and the other 9 rows get 9 each instead of 10.
        const int rows = CountRows(parts);
        const int evenShare = m_area.Height() / rows;
        return m_layout.hasMarketButtons ? std::min(evenShare, (m_area.Height() - MARKET_BUTTON_HEIGHT) / (rows - 1))
                                         : evenShare;
    }

    int WidthOf(const std::vector<int>& fields, int valueDigits) const
    {
        // All columns are equally wide, so the longest label of the whole list sets the width of
        // each.
        int label = 0;
        for (const int field : fields)
            label = std::max(label, TextFont().CalcTextSize(m_layout.GetLabel(field, m_symbolType)).cx);
        return fields.empty()
                   ? 0
                   : m_layout.columns * (label + valueDigits * DigitFont().GetDigitWidth() + TextFont().GetCjkWidth());
    }

    int UpperWidth() const { return WidthOf(m_layout.upper, VALUE_DIGITS); }
    int LowerWidth() const
    {
        return m_layout.bookLevels > 0 ? BOOK_DIGITS * DigitFont().GetDigitWidth()
                                       : WidthOf(m_layout.lower, LOWER_VALUE_DIGITS);
    }
    int PartsGap() const { return PARTS_GAP_DIGITS * DigitFont().GetDigitWidth(); }
    int TightestPitch() const { return m_font.GetSize() + 1; }
    const CFontRef& TextFont() const { return m_font.GetFont(FontKind::Text); }
    const CFontRef& DigitFont() const { return m_font.GetFont(FontKind::BoldDigits); }

    const PanelLayout& m_layout;
    int m_symbolType;
    CFontSize m_font;
    CRect m_area;
};

}  // namespace

PanelGeometry CalcPanelGeometry(const PanelLayout& layout, int symbolType, const CFontSize& font, const CRect& area,
                                PanelAim aim)
{
    CPanelFitter fitter(layout, symbolType, font, area);
    // A table of brokers or an in-out bar alone doesn't count as a second part, so such layouts
    // are only ever stacked.
    const bool hasTwoParts = !layout.upper.empty() && (layout.bookLevels > 0 || !layout.lower.empty());
    if (aim == PanelAim::Fill && fitter.Fit(Parts::Stacked, font.GetSize(), font.GetSize()))
        return fitter.Place(Parts::Stacked);
    // Reached with Fill only if stacking needs a smaller font. With SpareHeight it is the first
    // choice, since it takes less height.
    if (hasTwoParts && fitter.Fit(Parts::SideBySide, font.GetSize(), font.GetSize()))
        return fitter.Place(Parts::SideBySide);
    if (fitter.Fit(Parts::Stacked, font.GetSize(), SMALLEST_EASY_SIZE))
        return fitter.Place(Parts::Stacked);
    if (hasTwoParts) {
        // Tries all three arrangements down to the readable size before any of them may go below
        // it. Leaving out upper rows is thus preferred to a font smaller than that.
        for (const int smallest : {SMALLEST_READABLE_SIZE, 0}) {
            for (const Parts parts : {Parts::SideBySide, Parts::CutToLower, Parts::Stacked}) {
                if (fitter.Fit(parts, font.GetSize(), smallest))
                    return fitter.Place(parts);
            }
        }
    }
    // If nothing fits, the failed Fit has left the font at its smallest, and FitsAcross measures
    // with that font. The upper part is cut only if both parts at least fit in width; otherwise
    // they are stacked and run over the area.
    if (fitter.Fit(Parts::Stacked, font.GetSize(), 0) || !hasTwoParts || !fitter.FitsAcross(Parts::CutToLower))
        return fitter.Place(Parts::Stacked);
    return fitter.Place(Parts::CutToLower);
}
