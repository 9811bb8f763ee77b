#pragma once

#include "panes/breadth/Plot.h"
#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/power/OrderRows.h"

// The base of the charts of buying and selling: two lines, and the gap between them as bars below. The drawing tools
// take each row as a bar. For an index the user chooses whether warrants are counted.
class CTickPlotWnd : public CTickChildWnd {
public:
    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { LayOut(); }

    // Overrides of CToolPaneBase
    PaneKind GetPaneKind() const override { return PaneKind::Ticks; }
    int GetAreaCount() const override { return 2; }
    CRect GetAreaRect(int area) const override;
    CRect GetValueAxisRect(int area) const override;
    CRect GetTimeAxisRect() const override;
    int GetBarCount(int /*area*/) const override { return static_cast<int>(GetRows().size()); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    int BarToX(int /*area*/, int bar) const override { return HasRow(bar) ? RowToX(bar) : 0; }
    int XToBar(int area, int x) const override;
    bool ShowsClosesOnly() const override { return true; }
    int ValueToY(int area, double value) const override { return GetScale(area).ToY(value); }
    double YToValue(int area, int y) const override { return GetScale(area).ToValue(y); }
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    const CFontRef& GetCrossHairFont() const override { return GetModeData().GetSmallerFont(FontKind::BoldDigits); }
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    struct Look {
        std::vector<UINT> lineNames;  // names of the lines: buying, selling and, for a market, trading
        int barWidth;
        int gainColor, lossColor;  // colours of the bars when buying (gainColor) or selling is ahead
        bool hasGapLabels;
        bool hasLabelsAtRight;
    };

    // Derived charts define the following.
    virtual const OrderRows& GetRows() const = 0;
    virtual void ReadRows(CStockKey& symbol) = 0;
    virtual void UpdateRows(CStockKey& symbol) = 0;
    virtual int& GetMarketSetting() const = 0;
    virtual Look GetLook() const = 0;
    virtual void PlaceScales(const CRect& plot, PlotScale& lines, PlotScale& gaps) const = 0;
    virtual int RowToX(int row) const = 0;  // the pixel column in the middle of the row's bar
    virtual std::vector<CPlotPainter::Column> GetColumns() const = 0;
    virtual CString FormatKey(int key) const = 0;
    virtual int GetFirstRow() const { return 0; }  // the first row in view

    MarketPart GetMarketPart() const;
    const CRect& GetPlot() const { return m_plot; }

    void Draw(CDC& dc) override;
    CString GetUnsupportedNotice() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum Area { Lines, Gaps };

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMarketButton(UINT id);
    void LayOut();

    const PlotScale& GetScale(int area) const { return area == Lines ? m_lines : m_gaps; }
    bool HasRow(int row) const { return row >= 0 && row < GetBarCount(Lines); }
    UINT GetUnitId() const;
    CString FormatAmount(double value) const;
    CString FormatGap(const OrderRow& row) const;
    CString FormatLabel(double value) const;

    // The steps of drawing, in their order
    void DrawLegend(const CPlotPainter& painter) const;
    void DrawGrid(const CPlotPainter& painter) const;
    void DrawLabel(const CPlotPainter& painter, double value, int y) const;
    void DrawGaps(const CPlotPainter& painter) const;
    void DrawLines(const CPlotPainter& painter) const;

    CModeButtons m_marketButtons;
    CRect m_legend;  // where the names of the lines stand; empty: the window is too low for them
    CRect m_plot;    // empty: the window is too small
    bool m_hasLabels = true;
    PlotScale m_lines;
    PlotScale m_gaps;
};
