#pragma once

#include "charts/kline/places/HostedLine.h"
#include "charts/kline/window/TAChartWnd.h"
#include "platform/drawing/ImageList.h"

// The dual-axis chart: the closes of the pane's symbol on the right axis, and those of a compared symbol on the left
// one. Both axes span about the same ratio, so that equal moves in percent are equally high.
class CDuelChartWnd : public CTAChartWnd {
public:
    using CTAChartWnd::CTAChartWnd;

    void OnDataNotify(int event, const NyDNotify* notice, bool changed) override;
    CRect GetSecondTitleRect() const override { return m_comparedTitle.GetNameRect(); }
    CStockKey* GetSecondStockKey() const override { return m_compared.get(); }
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

    CString GetAreaKey(int /*area*/) const override { return "4"; }
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    void PrepareSlots() override;
    ChartFrame::Measures GetMeasures() const override;
    ChartPlaces Place(const CStockKey& symbol) override;
    CQuoteTitle::Style GetTitleStyle() const override { return {Color::KChartLine2}; }
    void OnPlaced() override;
    bool IsWaiting() const override { return CTAChartWnd::IsWaiting() || m_comparedModel.IsWaiting(); }
    void DrawTitle(CDC& dc) override;
    void DrawSeries(CDC& dc, const CChartPainter& painter) override;
    void OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore) override;
    void OnHover(CPoint point) override;
    const CDRInfo* HitTestMarker(CPoint point) const override;

    bool KeepsMouseAt(CPoint point) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    void OpenCompareSymbol();
    void PlaceNewestBars(bool haveMoved);
    void PlaceComparedTitle();
    void PlaceNotes(ChartPlaces& places, const CStockKey& symbol) const;
    void DrawLeftAxis(CDC& dc) const;

    // the record of the compared symbol; null: there is none, or the tab is hidden
    std::unique_ptr<CStockKey> m_compared;
    CTAObj m_comparedModel;
    CQuoteTitle m_comparedTitle;
    CDRMarkerSet m_comparedMarkers;
    ChartPlaces m_comparedPlaces;  // the price scale of the compared symbol
    std::optional<CHostedLine> m_line, m_comparedLine;
    CImageList m_buttonImages;
    bool m_isComparedHovered = false;
};
