#pragma once

#include "modules/records/StockKey.h"
#include "panes/tick/chart/TimeAxis.h"
#include "ui/grid/QuoteCell.h"

class CMultiChartModeData;

// How the title shows price, change and change in percent: all beside the name, the last two below it, or all below it.
enum class TitleLayout { OneLine, ChangeBelow, AllBelow };

// MChartLook: what the charts of a pane have in common.
struct MChartLook {
    const CMultiChartModeData& settings;
    const CColorSet& colors;
    // The largest change for which the scale has room, upwards and downwards, in hundredths of a percent; 0: no scale.
    int scaleTop = 0;
    TitleLayout titleLayout = TitleLayout::OneLine;
};

struct CMChartRectData {
    CRect cell;
    CRect statusIcon;
    CRect titleLine;
    CRect secondLine;
    CRect priceArea;  // where the lines are drawn; empty: the cell has no room for them
    CRect timeStrip;
};

// CMChartData: one small chart, which shows a symbol's minutes as changes from its reference price. Ratios are in
// hundredths of a percent.
class CMChartData {
public:
    // isCompared: true if the line of a benchmark is drawn into the chart. The time axis then has room for the late
    // values of an index.
    CMChartData(cstr id, bool isCompared);

    cstr GetSymbolID() const { return m_id; }
    CStockKey* GetStockKey() const { return m_symbol.get(); }  // null: the symbol is unknown
    bool IsEndOfDayOnly() const;
    bool TradesWith(const CMChartData& other) const;  // true: both trade on the same date, and for some time together

    // Update reads the symbol's record again, and returns the rectangles to repaint. If the scale has changed, the
    // owner must repaint everything.
    std::vector<CRect> Update(const MChartLook& look);
    // the largest change of the day, upwards or downwards; 0: no trade
    int GetWidestRatio() const { return m_widestRatio; }

    void Layout(CRect cell, const MChartLook& look);
    TitleLayout MeasureTitle(const MChartLook& look) const;
    const CMChartRectData& GetRects() const { return m_rects; }
    CRect GetNameRect(const MChartLook& look) const;
    // where the alert mark behind the name is drawn; empty: there is no room
    CRect GetAlertMarkRect(const MChartLook& look) const;
    CRect GetLastEntryRect(const CMChartData& series) const;
    int TimeToX(int time) const;
    int RatioToY(double ratio, int scaleTop) const;
    double ValueAtY(int y, int scaleTop) const;
    double GetRatio(int price) const;
    int FindEntryAtX(int x) const;  // the index of the minute nearest to `x`
    // True if `point` is on the line of `series`, which is this chart or the benchmark.
    bool HitTestLine(const CMChartData& series, CPoint point, int scaleTop) const;

    // Drawing: MChartDrawing.cpp
    void Draw(CDC& dc, const MChartLook& look, const CMChartData* benchmark) const;
    void DrawTitle(CDC& dc, const MChartLook& look, bool isHovered) const;

private:
    void ScanMinutes();
    CString GetName(const MChartLook& look) const;
    std::vector<CPoint> GetLine(const CMChartData& series, int scaleTop) const;

    void DrawTimeGrid(CDC& dc, const MChartLook& look) const;
    void DrawVolumeBars(CDC& dc, COLORREF color) const;
    void DrawLine(CDC& dc, const CMChartData& series, int scaleTop, int width, COLORREF color) const;
    void DrawStatusIcon(CDC& dc, const MChartLook& look) const;

    CString m_id;
    std::unique_ptr<CStockKey> m_symbol;
    CTimeAxis m_axis;
    int m_reference = NO_VALUE;
    int m_widestRatio = 0;
    int m_volumeScale = 0;
    int m_minuteCount = 0;
    std::array<QuoteCell, 3> m_figures;  // the title's cells: price, change, change in percent
    CMChartRectData m_rects;
};
