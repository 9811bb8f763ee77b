/*
 * Presents the price as lines instead of bars, with one slot for each line. The base class has the
 * lines made through BuildSlots and UpdateSlots and reads their number from GetBarCount. Place and
 * DrawSeries then work on the slots in view.
 */
#pragma once

#include "charts/kline/kinds/PatternChartWnd.h"
#include "charts/kline/model/TATLBObj.h"

// The line-break chart: a box for each line.
class CTLBChartWnd : public CPatternChartWnd {
public:
    using CPatternChartWnd::CPatternChartWnd;

    const CTATLBObj& GetLines() const { return m_lines; }

    CString GetAreaKey(int /*area*/) const override { return "5"; }
    int GetBarCount(int /*area*/) const override { return m_lines.GetLineCount(); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    std::optional<int> FindBar(int area, int date, int time) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    void BuildSlots(const CStockKey* symbol) override;
    std::optional<int> UpdateSlots(int firstChangedBar) override;
    ChartRoom GetRoom() const override;
    ChartPlaces Place(const CStockKey& symbol) override;
    void DrawSeries(CDC& dc, const CChartPainter& painter) override;

private:
    void DrawLine(CDC& dc, int slot) const;
    void DrawTLBTitle(CDC& dc) const;

    // Doesn't check `slot`, which must be from 0 to GetBarCount - 1; the text methods ask
    // CanDescribe first.
    const TLBLine& GetLine(int slot) const { return m_lines.GetLines()[slot]; }
    int GetBreakCount() const;
    InspectorRow GetLineState(int slot) const;  // label and text, such as "新價線3" and "翻紅", in the line's colour

    // The source of all slots. Indexes into it may point to other lines after BuildSlots or
    // UpdateSlots.
    CTATLBObj m_lines;
};
