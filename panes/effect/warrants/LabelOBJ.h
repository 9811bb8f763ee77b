// Axis labels beside a chart: what they say, and where each finds room.
#pragma once

#include "charts/indicators/Scale.h"
#include "platform/core/String.h"
#include "platform/drawing/Font.h"

class CDC;

enum class RoundTo { Lower, Upper };

// Rounds to a multiple of a whole step.
double RoundToStep(double value, int step, RoundTo direction);
// Marks from the lowest value to the highest, both rounded outward, with one at 0 when it lies between them.
std::vector<double> AxisTicks(TARange range, int step, int count);
int CalcNumberStep(TARange range);  // the step between the whole numbers along a level axis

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
    int MapValue(double value) const;  // answers a column of the strip

    TARange m_range;
    CRect m_strip;
    std::vector<Label> m_labels;
};

// Values, left of the plot.
class CLeftLBL : public CLabelOBJ {
public:
    static int GetWidth(const CFont& font, TARange range);

    void Calculate(const CFont& font, const CRect& strip, TARange range);

    void Draw(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const override;
};

// Whole numbers, below the plot.
class COneLineLBL : public CLabelOBJ {
public:
    void Calculate(const CFont& font, const CRect& strip, TARange range);

    void Draw(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color, COLORREF ground) const override;

private:
    int m_digitWidth = 0;
};

// Names, each below its bar. When they collide they take two rows, then lose all but two characters, then go.
class CTwoLineLBL : public CLabelOBJ {
public:
    // The strip may grow upward.
    void LayoutTexts(const CFont& font, const CRect& strip, const std::vector<CString>& names);

    void Draw(CDC& dc, COLORREF color) const override;

private:
    bool PlaceLabels(const CFont& font, const std::vector<CString>& names, int rows, size_t mostCharacters);
};
