#pragma once

#include "charts/kline/model/TAObj.h"
#include "charts/kline/places/ChartPlaces.h"
#include "charts/kline/places/DRMarkerSet.h"
#include "charts/kline/places/QuoteTitle.h"
#include "charts/kline/window/FrequencyStrip.h"
#include "charts/kline/window/TABaseWnd.h"
#include "platform/notices/BalloonHelp.h"

class CBarTexts;
struct KChartLayout;

// The K-line chart: a closing-price line, candles or OHLC bars with their overlays, and sub-charts below.
class CTAChartWnd : public CTABaseWnd {
public:
    using CTABaseWnd::CTABaseWnd;

    const CTAObj& GetModel() const { return m_model; }

    // TAChartWnd.cpp: loading, live data and painting
    void Initialize() override { OnSymbolChanged(); }
    void OnSymbolChanged() override;
    void ReloadSymbol() override;
    void RefreshData() override;
    void OnFrequencyChanged() override;
    void OnSettingsChanged() override;
    void OnDataNotify(int event, const NyDNotify* notice, bool changed) override;
    TextTable ExportData() const override;

    // TAChartInput.cpp
    void OnScroll(UINT code, int trackPosition) override;
    void ScrollBars(int count) override;
    bool OnChartKey(UINT key) override;
    void OnPaneCommand(UINT command) override;
    void OnSubChartsChanged() override;
    void MoveFocusArea(bool forward) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

    // TAChartTools.cpp. The tools' bars are the model's slots.
    int GetAreaCount() const override { return static_cast<int>(m_places.areas.size()); }
    CRect GetAreaRect(int area) const override;
    CString GetAreaKey(int area) const override;
    CRect GetValueAxisRect(int area) const override;
    CRect GetTimeAxisRect() const override { return m_frame.timeAxis; }
    int GetBarCount(int /*area*/) const override { return m_model.GetBarCount(); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    std::optional<int> FindBar(int area, int date, int time) const override;
    int BarToX(int area, int bar) const override;
    int XToBar(int area, int x) const override;
    void ScrollToBar(int area, int bar) override;
    int GetBarPixelWidth() const override { return m_places.placeWidth; }
    bool ShowsClosesOnly() const override;
    int ValueToY(int area, double value) const override;
    double YToValue(int area, int y) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    const CFontRef& GetToolFont() const override;
    const CFontRef& GetCrossHairFont() const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;
    bool CanShowInspector() const override { return !GetHost().GetInspectWnd(); }
    bool HasInfoBar() const override { return true; }
    void OnInspectPoint(const std::optional<ChartPlace>& place) override;

protected:
    bool KeepsMouseAt(CPoint point) const override;
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT type, int cx, int cy);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnCaptureChanged(CWnd* next);

    // From the record to the picture. Each step runs those after it.
    void LoadChart();
    void ReloadChart();
    void ApplyChartSettings();
    void RecalcLayout();
    void CalcCurrentTA();
    void CalcKChartInfo();

    void DoUpdateTick();
    void PlaceTitle();
    std::vector<CRect> PlaceMarkers();
    void ReportBars();
    void UpdateInspector(const std::optional<ChartPlace>& inspected);
    void DrawAll(CDC& dc);

    bool HoldsWantedBars() const;  // those of the symbol and frequency that are set now
    KChartLayout& GetLayout() const;
    int GetFocusArea() const;
    void SetFocusArea(int area);
    int HitTestTitle(CPoint point) const;
    void OnHover(CPoint point);
    void ShowMarkerTip(CPoint point);
    CBarTexts GetTexts() const;  // needs a symbol
    bool CanDescribe(const ChartPlace& place) const;

    CTAObj m_model;
    ChartLook m_look;
    ChartFrame m_frame;
    ChartPlaces m_places;
    CQuoteTitle m_title;
    CDRMarkerSet m_markers;
    CString m_symbolID;  // of the loaded bars

    CFrequencyStrip m_frequencies;
    CToolTipCtrl m_tips;
    CBalloonHelp m_markerTip;
    int m_tippedSlot = -1;
    int m_hoveredTitle = NO_AREA;
    int m_draggedDivider = NO_AREA;  // the area above it
    int m_wheelRest = 0;
};
