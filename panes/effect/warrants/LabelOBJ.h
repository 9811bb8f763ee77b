// Axis labels beside a chart: their texts and places.
#pragma once

#include "charts/indicators/Scale.h"
#include "platform/core/String.h"
#include "platform/drawing/Font.h"

class CDC;

enum class RoundTo { Lower, Upper };

// Rounds to a multiple of a whole step.
double RoundToStep(double value, int step, RoundTo direction);
// The values at which an axis has ticks: from the lowest to the highest, both rounded outward, and 0 when it lies
// between.
std::vector<double> AxisTicks(TARange range, int step, int count);
int CalcNumberStep(TARange range);  // the distance between the whole numbers that label a horizontal axis

// The strip of labels at one side of a plot, and the grid lines that start at them.
class CLabelOBJ {
public:
    struct Label {
        CRect rect;
        CString text;
    };

    virtual ~CLabelOBJ() = default;

    virtual void Draw(CDC& dc, COLORREF color) const = 0;
    // Dotted lines through the plot
    virtual void DrawGrid(CDC& /*dc*/, const CRect& /*plot*/, COLORREF /*color*/, COLORREF /*ground*/) const {}

    const CRect& GetStrip() const { return m_strip; }
    const std::vector<Label>& GetLabels() const { return m_labels; }

protected:
    int MapValue(double value) const;  // the pixel column of m_strip at which `value` lies

    TARange m_range;
    CRect m_strip;
    std::vector<Label> m_labels;
};

// The labels of the value axis, left of the plot.
class CLeftLBL : public CLabelOBJ {
public:
    static int GetWidth(const CFont& font, TARange range);

    void Calculate(const CFont& font, const CRect& strip, TARange range);

    void Draw(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const override;
};

// Labels with whole numbers, below the plot.
class COneLineLBL : public CLabelOBJ {
public:
    void Calculate(const CFont& font, const CRect& strip, TARange range);

    void Draw(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const override;

private:
    int m_digitWidth = 0;
};

// The names of the bars, below the plot. Names that overlap are spread over two rows, then cut to two characters, then
// left out.
class CTwoLineLBL : public CLabelOBJ {
public:
    // LayoutTexts places the names in one row, or in two if they would overlap. Two rows may need more height than
    // `strip` has: GetStrip() then begins higher.
    void LayoutTexts(const CFont& font, const CRect& strip, const std::vector<CString>& names);

    void Draw(CDC& dc, COLORREF color) const override;

private:
    bool PlaceLabels(const CFont& font, const std::vector<CString>& names, int rows, size_t mostCharacters);
};
