#pragma once

#include "modules/records/StockKey.h"
#include "panes/tick/chart/TimeAxis.h"
#include "ui/grid/QuoteCell.h"

class CMultiChartModeData;

// How many of the title's three figures go down into a second line, over the chart.
enum class TitleLayout { OneLine, ChangeBelow, AllBelow };

// What all charts of a screen are drawn with.
struct MChartLook {
    const CMultiChartModeData& settings;
    const CColorSet& colors;
    int scaleTop = 0;  // hundredths of a percent; the scale goes as far below nought. 0: there is none
    TitleLayout titleLayout = TitleLayout::OneLine;
};

struct CMChartRectData {
    CRect cell;
    CRect statusIcon;
    CRect titleLine;
    CRect secondLine;
    CRect priceArea;  // empty: the cell has room for its title only, or for nothing
    CRect timeStrip;
};

// One small chart: a symbol's minutes as change against its reference price. Ratios count hundredths of a percent.
class CMChartData {
public:
    // isCompared: the chart is drawn with a benchmark; the axes of all charts then end alike
    CMChartData(cstr id, bool isCompared);

    cstr GetSymbolID() const { return m_id; }
    CStockKey* GetStockKey() const { return m_symbol.get(); }  // null: the market does not know it
    bool IsEndOfDayOnly() const;
    bool TradesWith(const CMChartData& other) const;  // true: both trade on the same date, and for some time together

    // Reads the record anew. Answers what has to be painted while the scale stays.
    std::vector<CRect> Update(const MChartLook& look);
    int GetWidestRatio() const { return m_widestRatio; }  // 0: no trade

    // Places
    void Layout(CRect cell, const MChartLook& look);
    TitleLayout MeasureTitle(const MChartLook& look) const;
    const CMChartRectData& GetRects() const { return m_rects; }
    CRect GetNameRect(const MChartLook& look) const;
    CRect GetAlertMarkRect(const MChartLook& look) const;  // empty: no room
    CRect GetLastEntryRect(const CMChartData& series) const;
    int TimeToX(int time) const;
    int RatioToY(double ratio, int scaleTop) const;
    double ValueAtY(int y, int scaleTop) const;
    double GetRatio(int price) const;
    int FindEntryAtX(int x) const;  // the nearest minute
    // `series` is this chart or the benchmark.
    bool HitTestLine(const CMChartData& series, CPoint point, int scaleTop) const;

    // MChartDrawing.cpp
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
    std::array<QuoteCell, 3> m_figures;  // price, change, percent
    CMChartRectData m_rects;
};
