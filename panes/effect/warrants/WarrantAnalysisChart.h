#pragma once

#include "panes/effect/warrants/LabelOBJ.h"
#include "panes/effect/warrants/WarrantChart.h"

// CWarrantAnalysisChart draws a chart of returns with its axes. GetBarRects and GetNames then return where the bars and
// their names are.
class CWarrantAnalysisChart {
public:
    enum class Mode { Lines, Bars };

    struct Look {
        COLORREF text = 0;
        COLORREF ground = 0;
        COLORREF grid = 0;
        COLORREF border = 0;
    };

    void SetMode(Mode mode) { m_mode = mode; }
    Mode GetMode() const { return m_mode; }
    void SetTitles(cstr valueAxis, cstr timeAxis);

    void Draw(CDC& dc, const CRect& rect, const std::vector<WarrantDataItem>& items, const Look& look);

    // The bar and the name of each item, as last drawn. Empty in Mode::Lines.
    std::vector<CRect> GetBarRects() const;
    const std::vector<CLabelOBJ::Label>& GetNames() const { return m_names.GetLabels(); }

private:
    CWarrantChart& GetPlot();
    void CalcLayout(const CFont& font, const CRect& rect, const std::vector<WarrantDataItem>& items);
    void DrawValueTitle(CDC& dc) const;

    Mode m_mode = Mode::Lines;
    CString m_valueTitle;  // title of the value axis, written downwards
    CString m_timeTitle;   // title of the time axis, at its right end

    CWarrantLine m_lines;
    CWarrantBar m_bars;
    CLeftLBL m_values;
    COneLineLBL m_days;
    CTwoLineLBL m_names;
    CRect m_titleColumn;
    CRect m_plot;
};
