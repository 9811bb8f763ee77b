#pragma once

#include "charts/kline/places/DRMarkerSet.h"
#include "charts/kline/places/KSignalSet.h"
#include "charts/kline/window/AreaChartWnd.h"
#include "news/list/SymbolNewsWnd.h"
#include "platform/notices/BalloonHelp.h"

class CBarTexts;

// The K-line chart: a closing-price line, candles or OHLC bars with their overlays, and sub-charts below. Its slots
// are the model's bars.
class CTAChartWnd : public CAreaChartWnd {
public:
    using CAreaChartWnd::CAreaChartWnd;

    void OnDataNotify(int event, const NyDNotify* notice, bool changed) override;
    bool OnChartKey(UINT key) override;
    TextTable ExportData() const override;

    // For the drawing tools and the inspector: TAChartTools.cpp
    CString GetAreaKey(int area) const override;
    int GetBarCount(int /*area*/) const override { return m_model.GetBarCount(); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    std::optional<int> FindBar(int area, int date, int time) const override;
    bool ShowsClosesOnly() const override;
    int ValueToY(int area, double value) const override;
    double YToValue(int area, int y) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;
    bool CanShowInspector() const override { return !GetHost().GetInspectWnd(); }
    void OnInspectPoint(const std::optional<ChartPlace>& place) override;

protected:
    void PrepareSlots() override;
    ChartRoom GetRoom() const override;
    ChartPlaces Place(const CStockKey& symbol) override;
    void OnPlaced() override;
    void OnBarsReported() override { OnInspectPoint(GetInspectedPlace()); }
    void DrawSeries(CDC& dc, const CChartPainter& painter) override;
    void OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore) override;
    void OnHover(CPoint point) override;

    CDRMarkerSet MatchMarkers(CStockKey* symbol, const CKBarSeries& bars) const;
    virtual const CDRInfo* HitTestMarker(CPoint point) const { return m_markers.HitTest(point); }
    std::vector<CRect> PlaceMarkers();

    CDRMarkerSet m_markers;

private:
    // The rectangle of a mark, and the text of its balloon. When a trade has moved the mark, the balloon is closed.
    struct MarkNote {
        CRect rect;
        CString title, text;
        bool operator==(const MarkNote&) const = default;
    };

    void UpdateInspector(const std::optional<ChartPlace>& inspected);
    void PlaceNews();
    void UpdateNewsDate(const std::optional<ChartPlace>& inspected);
    MarkNote FindMarkNote(CPoint point) const;  // the note has an empty rectangle where there is no mark
    void ShowMarkerTip(CPoint point);
    bool ShowsKSignals() const;
    std::vector<CRect> PlaceKSignals();
    CBarTexts GetTexts() const;  // call it only when there is a symbol
    bool CanDescribe(const ChartPlace& place) const;

    CKSignalSet m_signals;
    CBalloonHelp m_markerTip;
    MarkNote m_shownNote;
    CSymbolNewsWnd m_news;  // has a window from the first time that its area is shown
};
