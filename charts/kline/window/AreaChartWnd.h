#pragma once

#include "charts/kline/model/TAObj.h"
#include "charts/kline/places/ChartPlaces.h"
#include "charts/kline/places/QuoteTitle.h"
#include "charts/kline/window/FrequencyStrip.h"
#include "charts/kline/window/TABaseWnd.h"

class CChartPainter;
struct KChartLayout;

// What all chart types in a K-line pane have in common: the symbol's bars, title and frequency buttons, areas with
// dividers and focus, axes, and a view that scrolls over slots. A derived class decides what fills the slots, places it
// and draws it.
class CAreaChartWnd : public CTABaseWnd {
public:
    using CTABaseWnd::CTABaseWnd;

    const CTAObj& GetModel() const { return m_model; }
    const CChartView& GetView() const { return const_cast<CAreaChartWnd&>(*this).GetOwnView(); }

    // AreaChartWnd.cpp: loading and live data
    void Initialize() override { OnSymbolChanged(); }
    void OnSymbolChanged() override;
    void ReloadSymbol() override;
    void RefreshData() override;
    void OnFrequencyChanged() override;
    void OnSettingsChanged() override;
    void OnDataNotify(int event, const NyDNotify* notice, bool changed) override;

    // For the drawing tools, a bar is a slot of this chart.
    int GetAreaCount() const override { return static_cast<int>(m_places.areas.size()); }
    CRect GetAreaRect(int area) const override;
    CRect GetValueAxisRect(int area) const override;
    std::vector<CRect> GetValueLabelRects(int area) const override;
    int GetTopBelowTitle(int area) const override;
    CRect GetTimeAxisRect() const override { return m_frame.timeAxis; }
    int BarToX(int area, int bar) const override;
    int XToBar(int area, int x) const override;
    void ScrollToBar(int area, int bar) override;
    int GetBarPixelWidth() const override { return m_places.placeWidth; }
    int ValueToY(int /*area*/, double value) const override { return m_places.prices.ValueToY(value); }
    double YToValue(int /*area*/, int y) const override { return m_places.prices.YToValue(y); }
    const CFontRef& GetToolFont() const override;
    const CFontRef& GetCrossHairFont() const override;
    bool HasInfoBar() const override { return true; }

    // Mouse, keys and commands: AreaChartInput.cpp
    void OnScroll(UINT code, int trackPosition) override;
    void ScrollBars(int count) override;
    bool OnChartKey(UINT key) override;
    void OnPaneCommand(UINT command) override;
    void OnSubChartsChanged() override;
    void MoveFocusArea(bool forward) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    // What a derived class provides, in the order in which the chart asks for it.
    virtual CChartView& GetOwnView() { return m_model.GetView(); }
    // prepares the slots and the marks on them; called when the bars or the settings have changed
    virtual void PrepareSlots() = 0;
    virtual ChartFrame::Measures GetMeasures() const;
    virtual ChartRoom GetRoom() const = 0;
    virtual ChartPlaces Place(const CStockKey& symbol) = 0;
    virtual CQuoteTitle::Style GetTitleStyle() const { return {}; }
    virtual void OnPlaced() {}
    virtual void OnBarsReported() {}
    virtual bool IsWaiting() const { return m_model.IsWaiting(); }  // true: the history of a line is still on its way
    CString GetNotice() const override;
    virtual void DrawTitle(CDC& dc);
    virtual void DrawSeries(CDC& dc, const CChartPainter& painter) = 0;
    // Called after the model has read new trades. `countBefore` is the number of bars that it had before.
    virtual void OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore) = 0;

    virtual int GetPageSlots() const;
    virtual void OnHover(CPoint point);

    // The steps from the symbol's record to the picture, from ApplyChartSettings to CalcKChartInfo. Each of them also
    // runs the later ones.
    void ApplyChartSettings();
    void RecalcLayout();
    void CalcCurrentTA();
    void CalcKChartInfo();
    void ReportBars();  // updates the scroll bar and the drawing tools

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    bool KeepsMouseAt(CPoint point) const override;
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CTAObj m_model;
    ChartLook m_look;
    ChartFrame m_frame;
    ChartPlaces m_places;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT type, int cx, int cy);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnCaptureChanged(CWnd* next);

    void LoadChart();
    void ReloadChart();
    void DoUpdateTick();
    void PlaceTitle();
    void DrawAll(CDC& dc);

    bool HoldsWantedBars() const;  // true: the bars are those of the present symbol and frequency
    KChartLayout GetLayout() const;
    int GetFocusArea() const;
    void SetFocusArea(int area);
    int HitTestTitle(CPoint point) const;

    CQuoteTitle m_title;
    CString m_symbolID;  // the symbol of the loaded bars
    CFrequencyStrip m_frequencies;
    CToolTipCtrl m_tips;
    int m_hoveredTitle = NO_AREA;
    int m_draggedDivider = NO_AREA;  // the area above the divider that is being dragged
};
