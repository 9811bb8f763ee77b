/*
 * Chooses round numbers for the axes of a chart and turns numbers or names into placed labels.
 * Calculate and LayoutTexts store the strip, the range and the label rectangles, and the drawing
 * methods just read them. The layout must therefore come before drawing, and again when the font,
 * the strip or the values change. Grid lines start from the labels that were kept, so a label left
 * out also takes its line away.
 */
#include "panes/effect/warrants/LabelOBJ.h"

#include "charts/indicators/ValueTexts.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/DC.h"
#include "ui/marks/DrawFunc.h"

#include <cmath>

namespace {

constexpr int GAP = 4;  // pixels between the labels and the plot
constexpr int VALUE_STEP = 5, VALUE_TICKS = 5;

CString FormatWhole(double value)
{
    return Format("%.0f", value);
}

}  // namespace

double RoundToStep(double value, int step, RoundTo direction)
{
    // A step of 0 means no rounding, and this test also prevents a division by zero.
    if (step == 0)
        return value;
    const double steps = value / std::abs(step);
    // Floor and ceil work towards lower and higher values, not towards zero: with a step of 5, -7
    // becomes -10 for Lower and -5 for Upper. The sign of the step does not matter.
    return (direction == RoundTo::Lower ? std::floor(steps) : std::ceil(steps)) * std::abs(step);
}

std::vector<double> AxisTicks(TARange range, int step, int count)
{
    constexpr double ROOM = 0.05;
    if (range.IsEmpty())
        return {};
    const auto roundDown = [=](double value) { return RoundToStep(value, step, RoundTo::Lower); };
    double low = roundDown(range.min), high = RoundToStep(range.max, step, RoundTo::Upper);
    // Both ends meet when the range is a single multiple of the step. Some room is then made
    // around it: 20 gives the three ticks 19, 20 and 21.
    if (low >= high) {
        low -= std::abs(low) * ROOM;
        high += std::abs(high) * ROOM;
        count = 3;
    }
    const int last = count - 1;
    std::vector<double> ticks{low};
    // Inner ticks are rounded down while the ends stay, so the distances can differ: 0 to 23 with
    // step 5 and five ticks gives 0, 5, 10, 15 and 25.
    for (int tick = 1; tick < last; ++tick)
        ticks.push_back(roundDown(low + tick * (high - low) / last));
    ticks.push_back(high);
    if (low >= 0 || high <= 0)
        return ticks;

    // Finds the inner tick that is to become 0: the first one that is not negative, or the last
    // inner one. The two ends are never moved.
    int zero = 1;
    while (zero < last - 1 && ticks[zero] < 0)
        ++zero;
    // Spreads the ticks anew on both sides of zero. For -7 to 23 the ends are -10 and 25 and the
    // first pass gives -5, 5 and 15; the second inner tick becomes zero, and the result is -10,
    // -5, 0, 10 and 25.
    for (int tick = 1; tick < last; ++tick)
        ticks[tick] = roundDown(tick < zero ? low - tick * low / zero : (tick - zero) * high / (last - zero));
    return ticks;
}

int CalcNumberStep(TARange range)
{
    constexpr struct {
        int span, step;
    } STEPS[] = {{10000, 2000}, {5000, 1000}, {1000, 500}, {500, 100}, {100, 10}, {21, 5}};
    // The rows go from the largest span down, so the first match is the right one. A span of 60
    // gives steps of 5, one of 250 gives 10, and one below 21 gives 1.
    for (const auto& row : STEPS)
        if (std::floor(range.Span()) >= row.span)
            return row.step;
    return 1;
}

int CLabelOBJ::MapValue(double value) const
{
    // Linear, with the fraction cut off: in a range of 0 to 60 over a strip from 50 with a width
    // of 300, the value 15 lies at 125. A range without extent gives 0, which also avoids the
    // division by zero.
    return m_range.max > m_range.min
               ? m_strip.left + static_cast<int>((value - m_range.min) / m_range.Span() * m_strip.Width())
               : 0;
}

// Measures both ends, since the lowest value can have the longer text: "-12" against "8". The gap
// is included because Calculate keeps it free at the right of the labels.
int CLeftLBL::GetWidth(const CFont& font, TARange range)
{
    return GAP
           + (range.IsEmpty()
                  ? font.GetTextWidth(GetNoValueText())
                  : std::max(font.GetTextWidth(FormatWhole(range.min)), font.GetTextWidth(FormatWhole(range.max))));
}

void CLeftLBL::Calculate(const CFont& font, const CRect& strip, TARange range)
{
    m_strip = strip;
    m_range = range;
    m_labels.clear();
    // Without values, one text saying so fills the whole strip.
    if (range.IsEmpty())
        m_labels.push_back({strip, GetNoValueText()});
    if (range.max <= range.min)
        return;

    const TAScale scale{strip, range};
    const std::vector ticks = AxisTicks(range, VALUE_STEP, VALUE_TICKS);
    for (const double tick : ticks) {
        // The label is centered on its value's height. DrawGrid takes the center of the rectangle
        // to find that height again.
        const int top = scale.ValueToY(tick) - font.GetHeight() / 2;
        const Label label{{strip.left, top, strip.right - GAP, top + font.GetHeight()}, FormatWhole(tick)};
        // Ticks rise, so a new label can only touch the last one kept. The count in the inner test
        // protects the lowest label: the highest value does not replace it when it is the only
        // one, but zero does.
        if (!m_labels.empty() && m_labels.back().rect.Intersects(label.rect)) {
            // A label that overlaps the one below is left out. Only zero and the highest value replace that one.
            if (tick != 0 && (tick != ticks.back() || m_labels.size() < 2))
                continue;
            m_labels.pop_back();
        }
        m_labels.push_back(label);
    }
}

void CLeftLBL::Draw(CDC& dc, COLORREF color) const
{
    dc.SetTextColor(color);
    for (const Label& label : m_labels)
        dc.DrawText(label.text, label.rect, DT_RIGHT | DT_VCENTER | DT_SINGLELINE);
}

void CLeftLBL::DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const
{
    for (const Label& label : m_labels) {
        const int y = label.rect.CenterPoint().y;
        CDrawFunc::DrawArtLine(dc, {plot.left, y}, {plot.right, y}, CDrawFunc::DOTTED, color, ground);
    }
}

void COneLineLBL::Calculate(const CFont& font, const CRect& strip, TARange range)
{
    m_strip = strip;
    m_range = range;
    m_digitWidth = font.GetTextWidth("9");
    m_labels.clear();
    if (range.max <= range.min)
        return;
    const int step = CalcNumberStep(range);
    // Rounding up makes the first label a multiple of the step inside the range: from 3 with a
    // step of 5, the labels begin at 5.
    for (double value = RoundToStep(range.min, step, RoundTo::Upper); value <= range.max; value += step) {
        const CString text = FormatWhole(value);
        // The middle of the first digit stands at the value, not the middle of the text. Draw and
        // DrawGrid add the same half digit to get back to that column.
        const int left = MapValue(value) - m_digitWidth / 2, width = font.GetTextWidth(text);
        if (left + width > strip.right)
            continue;
        // A value equal to the range's end may replace the label before it, unless that is the
        // only one. Others that come too close are left out.
        if (!m_labels.empty() && left < m_labels.back().rect.right) {
            if (value < range.max || m_labels.size() < 2)
                continue;
            m_labels.pop_back();
        }
        // The rectangle is two digits wider than its text, which keeps that much space before the
        // next label.
        m_labels.push_back({{left, strip.top, left + width + 2 * m_digitWidth, strip.bottom}, text});
    }
}

void COneLineLBL::Draw(CDC& dc, COLORREF color) const
{
    dc.SetTextColor(color);
    for (const Label& label : m_labels) {
        dc.FillSolidRect(label.rect.left + m_digitWidth / 2, m_strip.top, 1, GAP, color);
        dc.DrawText(label.text, label.rect, DT_VCENTER | DT_SINGLELINE);
    }
}

void COneLineLBL::DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const
{
    for (const Label& label : m_labels) {
        const int x = label.rect.left + m_digitWidth / 2;
        CDrawFunc::DrawArtLine(dc, {x, plot.top}, {x, plot.bottom}, CDrawFunc::DOTTED, color, ground);
    }
}

void CTwoLineLBL::LayoutTexts(const CFont& font, const CRect& strip, const std::vector<CString>& names)
{
    constexpr int CUT_CHARACTERS = 2;
    m_strip = strip;
    // Name number i, from 0, belongs between 2i + 1 and 2i + 2, with a free unit around each:
    // three names share a range of 7 and lie at 1 to 2, 3 to 4 and 5 to 6.
    m_range = {2.0 * names.size() + 1, 0};
    if (PlaceLabels(font, names, 1, CString::npos))
        return;
    // Two rows with their spaces need two and a half text heights, and three are taken. The top
    // must be set before the next attempt, because PlaceLabels counts from it.
    m_strip.top = strip.bottom - 3 * font.GetHeight();
    // Full names are tried before cut ones. A failed attempt leaves the names placed so far, so
    // they are cleared.
    if (!PlaceLabels(font, names, 2, CString::npos) && !PlaceLabels(font, names, 2, CUT_CHARACTERS))
        m_labels.clear();
}

void CTwoLineLBL::Draw(CDC& dc, COLORREF color) const
{
    dc.SetTextColor(color);
    for (const Label& label : m_labels)
        dc.DrawText(label.text, label.rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

// Places the names in `rows` rows. False: some of them overlap.
bool CTwoLineLBL::PlaceLabels(const CFont& font, const std::vector<CString>& names, int rows, size_t mostCharacters)
{
    const int margin = font.GetTextWidth("國") / 2, height = font.GetHeight();
    m_labels.clear();
    for (int index = 0; cstr name : names) {
        // The name is cut in UTF-32, where one unit is one code point. A cut in UTF-8 could end
        // inside a character. With npos the name stays whole.
        const CString text = ToUtf8(ToUtf32(name).substr(0, mostCharacters));
        const int width = font.GetTextWidth(text) + margin;
        const int left = (MapValue(2 * index + 1) + MapValue(2 * index + 2) - width) / 2;
        // In two rows, neighbors alternate between them: for a text height of 16 the rows start 4
        // and 24 pixels below the strip's top.
        const int top = m_strip.top + (rows == 1 ? height / 2 : height / 4 + index % rows * (height + height / 4));
        const Label label{{left, top, left + width, top + height}, text};
        const bool collides =
            std::ranges::any_of(m_labels, [&](const Label& earlier) { return earlier.rect.Intersects(label.rect); });
        // A name that sticks out at the left counts as a failure too, although it overlaps no
        // other.
        if (collides || left < m_strip.left)
            return false;
        m_labels.push_back(label);
        ++index;
    }
    return true;
}
