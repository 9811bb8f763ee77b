#pragma once

#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

#include <vector>

class CDC;
class ITAChart;

// A value compared with that of the bar before.
enum class TATrend { Unknown, Up, Down, Even };

// The texts of one series for one bar.
struct TAReading {
    CString label;
    CString value;
    CString unit;
    COLORREF color = 0;
    TATrend trend = TATrend::Unknown;
};

struct TATitleFonts {
    CFont text;
    CFont digits;  // for Latin letters and digits
};

// The row of readings at the top of an indicator's area: label, value, arrow and unit, each in its series' colour.
class CTATitleBar {
public:
    // Places the readings from the left end of `row` on, and returns the rectangle around them.
    CRect Layout(std::vector<TAReading> readings, const TATitleFonts& fonts, const CRect& row);

    // Leaves out the readings that reach past the right or bottom edge of `area`.
    void Draw(CDC& dc, const ITAChart& chart, const CRect& area, bool underline) const;

private:
    struct Item {
        TAReading reading;
        CRect rect;
        int valueX, arrowX, unitX;
    };

    const CFont& FontOf(cstr text) const;
    void DrawItem(CDC& dc, const ITAChart& chart, const Item& item) const;
    void DrawTrend(CDC& dc, const ITAChart& chart, const Item& item) const;

    std::vector<Item> m_items;
    TATitleFonts m_fonts;
};
