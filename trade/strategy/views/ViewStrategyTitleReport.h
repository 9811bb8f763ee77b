#pragma once

#include "trade/strategy/analysis/StrategyAnalysis.h"
#include "trade/strategy/views/ViewStrategyTitleBase.h"

class CStrategyKChart;

// Base of the views with a table of legs or strategies. Below it are the summary, the chart of the index and the
// analysis of the ticked rows. The user can drag the gaps between these parts.
class CViewStrategyTitleReport : public CViewStrategyTitleBase {
public:
    static constexpr UINT ID_REPORT = 6947;
    static constexpr int TICK_COLUMN = 0;

    ~CViewStrategyTitleReport() override;

    CVeltReportCtrl& GetReport() { return m_report; }
    const CAnaList& GetAnalysed() const { return m_analysis.GetModel(); }

    template <class Row>
    static std::vector<Row*> RowsOf(CVeltReportCtrl& report, bool onlyTicked = false)
    {
        std::vector<Row*> rows;
        for (const auto& record : *report.GetRecords()) {
            if (!onlyTicked || record->GetItem(TICK_COLUMN)->IsChecked())
                rows.push_back(static_cast<Row*>(record.get()));
        }
        return rows;
    }

protected:
    CViewStrategyTitleReport(UINT templateId, UINT queryButtonId);

    virtual std::vector<COrder> GetTickedLegs() = 0;
    virtual void OnQuote(cstr symbol) = 0;
    virtual void LayOutRows(CRect room) = 0;

    template <class Row>
    std::vector<Row*> GetRows(bool onlyTicked = false)
    {
        return RowsOf<Row>(m_report, onlyTicked);
    }

    // Arranges controls in one or more lines at the top of `room`, and removes these lines from `room`.
    void PlaceBand(CRect& room, const std::vector<UINT>& controls);

    virtual void OnLegsChanged();  // called after a change of rows, ticks or terms
    void OnPricesChanged(bool recalculates);
    void OnTickAll();
    bool RequireTicks();  // false: no leg is ticked, and the user has been told

    BOOL OnInitDialog() override;
    void OnDestroy();
    void LayOutAboveFooter(CRect room) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class Gap { None, BelowRows, BesideAnalysis };

    // Messages
    LRESULT OnQuoteEvent(WPARAM event, LPARAM notice);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp() { ReleaseCapture(); }

    Gap GapAt(CPoint point) const;

    CVeltReportCtrl m_report;
    CStrategySummary m_summary;
    CStrategyAnalysis m_analysis{m_summary};
    std::unique_ptr<CStrategyKChart> m_chart;

    double m_rowsShare = 0.4;     // height of the table, as a fraction of the view's height
    double m_summaryShare = 0.4;  // width of the summary, as a fraction of the view's width
    Gap m_dragged = Gap::None;    // the gap that the user is dragging
};
