/*
 * Declares the pane that owns a market's rows and the split in which they are shown. The pane is
 * the hub: chart and table get settings, rows, market key and names from its public methods.
 * Overrides of the base class create, subscribe and lay out, and the message handlers change the
 * settings.
 */
#pragma once

#include "panes/breadth/MarketPaneWnd.h"
#include "panes/breadth/bidask/BidAskModeData.h"
#include "panes/breadth/bidask/BidAskRows.h"
#include "panes/breadth/bidask/BidAskSplitWnd.h"

// Bid/ask analysis: what a whole market has ordered and traded through the day, as a chart and a table.
class CBidAskPaneWnd : public CMarketPaneWnd {
public:
    // These have to stay consecutive and in this order, since the handlers subtract the first id
    // to index the list of frequencies.
    static constexpr UINT ID_ONE_MINUTE = 8512, ID_FIVE_MINUTES = 8513, ID_EVERY_RECORD = 8514;
    // One id for each chart type from 1 to CHART_COUNT.
    static constexpr UINT ID_FIRST_CHART = 8515, ID_LAST_CHART = 8524;

    CBidAskPaneWnd();

    // Called by the chart and the table
    CBidAskModeData& Settings() const { return GetSettings<CBidAskModeData>(); }
    const CBidAskRows& GetRows() const { return m_rows; }
    // Can return null, which Subscribe and the table's GetCellText test for.
    const CStockKey* GetStockKey() const { return m_pool.GetPoolStockKey(Settings().m_id); }
    CString GetStatisticName(int type) const;
    void ShowChart(int type);

    // Overrides of CPaneWnd
    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    BOOL RunKeyText(CString& code) override;
    std::unique_ptr<PrintedTable> PreparePrint() override;
    CToolPaneBase* GetToolChild() const override;
    BOOL WantsToolKeys(MSG* message) override;
    void AdjustContextMenu(CMenu* menu) override;

protected:
    void CreateChildren() override;
    void Subscribe() override;
    void OnMarketEvent(int event, const NyDNotify& notice, bool isMine) override;
    void LayOut() override;
    void PaintContent(CDC* dc) override;
    BOOL OnSymbolSync(cstr symbol) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    void OnFrequency(UINT command);
    void OnUpdateFrequency(CCmdUI* item);
    void OnChart(UINT command);
    void OnUpdateChart(CCmdUI* item);

    void Step(int step);
    CString GetTitle() const;

    // Declared before the split, so that the rows outlive the views that read them: members are
    // destroyed in reverse order.
    CBidAskRows m_rows;
    CBidAskSplitWnd m_split{*this};
};
