/*
 * Sets out the readings of an indicator's title from left to right and later paints them. Layout
 * measures the texts and keeps their pixel positions, and Draw only reads these, so Layout has to
 * run again whenever a text, a font or the row changes. FontOf picks the font for both measuring
 * and painting, which keeps the two in step.
 */
#include "charts/indicators/TitleBar.h"

#include "charts/indicators/Bars.h"
#include "platform/drawing/Scoped.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/Colors.h"

CRect CTATitleBar::Layout(std::vector<TAReading> readings, const TATitleFonts& fonts, const CRect& row)
{
    // Has to come before the measuring, since FontOf reads m_fonts.
    m_fonts = fonts;
    m_items.clear();
    const int digit = fonts.digits.GetTextWidth("9");
    const auto widthOf = [&](cstr text) { return FontOf(text).GetTextWidth(text); };

    CRect used;
    int x = row.left;
    for (TAReading& reading : readings) {
        // With a digit 8 pixels wide, a label of 30 and a value of 40 from x = 0, the value starts
        // at 38, the arrow at 80 and the unit at 90, or at 80 without a trend.
        const int valueX = x + widthOf(reading.label) + digit;
        const int arrowX = valueX + widthOf(reading.value) + digit / 4;
        const int unitX = arrowX + (reading.trend != TATrend::Unknown ? digit + digit / 4 : 0);
        const CRect rect(x, row.top, unitX + widthOf(reading.unit), row.bottom);
        m_items.push_back({std::move(reading), rect, valueX, arrowX, unitX});
        used |= rect;
        x = rect.right + 2 * digit;
    }
    return used;
}

void CTATitleBar::Draw(CDC& dc, const ITAChart& chart, const CRect& area, bool underline) const
{
    for (const Item& item : m_items) {
        // Later readings lie further right in the same row, so none of them would fit either.
        if (item.rect.right > area.right || item.rect.bottom > area.bottom)
            return;
        if (!dc.RectVisible(item.rect))
            continue;
        DrawItem(dc, chart, item);
        if (underline)
            dc.FillSolidRect(item.rect.left, item.rect.bottom - 1, item.rect.Width(), 1,
                             chart.GetChartColor(Color::Text));
    }
}

const CFont& CTATitleBar::FontOf(cstr text) const
{
    // One byte outside ASCII moves the whole text to the text font; an empty text gets the digit
    // font.
    return std::ranges::all_of(text, [](unsigned char letter) { return letter < 0x80; }) ? m_fonts.digits
                                                                                         : m_fonts.text;
}

void CTATitleBar::DrawItem(CDC& dc, const ITAChart& chart, const Item& item) const
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText color(dc, item.reading.color);
    const auto write = [&](cstr text, int x) {
        const ScopedFont font(dc, FontOf(text));
        dc.DrawText(text, CRect(x, item.rect.top, item.rect.right, item.rect.bottom),
                    DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_NOCLIP);
    };
    CDrawFunc::DrawAdumbrate(dc, item.rect, chart.GetChartColor(Color::ChartBG));
    write(item.reading.label, item.rect.left);
    write(item.reading.value, item.valueX);
    DrawTrend(dc, chart, item);
    write(item.reading.unit, item.unitX);
}

void CTATitleBar::DrawTrend(CDC& dc, const ITAChart& chart, const Item& item) const
{
    // One digit wide, as Layout reserved it; the quarter digit that follows stays free before the
    // unit.
    const CRect place(item.arrowX, item.rect.top, item.arrowX + m_fonts.digits.GetTextWidth("9"), item.rect.bottom);
    switch (item.reading.trend) {
    case TATrend::Up: return CDrawFunc::DrawArrow(dc, ArrowDirection::Up, chart.GetChartColor(Color::PriceUp), place);
    case TATrend::Down:
        return CDrawFunc::DrawArrow(dc, ArrowDirection::Down, chart.GetChartColor(Color::PriceDown), place);
    case TATrend::Even: return CDrawFunc::DrawEven(dc, chart.GetChartColor(Color::Text), place);
    case TATrend::Unknown: return;
    }
}
