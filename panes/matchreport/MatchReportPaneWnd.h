/*
 * Joins one feed with two views that are both built on the feed's rows, so table and ticker show
 * the same reports. The stored show type decides which of them is visible. The base class drives
 * the ticker through GetTickerParts, and LayoutChildren places the table.
 */
#pragma once

#include "news/reports/MarqMatchReport.h"
#include "news/reports/MatchReportFeed.h"
#include "news/reports/MatchReportGrid.h"
#include "news/ticker/TickerPaneWnd.h"
#include "panes/matchreport/MatchReportModeData.h"

// The orders and fills of a sales user's accounts, as a table or a ticker.
class CMatchReportPaneWnd : public CTickerPaneWnd {
public:
    CMatchReportPaneWnd();

    void InitialUpdate() override;
    void ApplyModeData(CModeData* edited) override;
    void OnFontChanged() override;

protected:
    TickerParts GetTickerParts() override;
    CString GetHeaderText() const override;
    void LayoutChildren() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnRefresh();
    void OnKeyDown(UINT key);
    void OnSettings();
    void OnShowType(UINT command);
    void OnUpdateShowType(CCmdUI* item);

    CMatchReportModeData& Settings() const { return GetSettings<CMatchReportModeData>(); }

    CMatchReportFeed m_feed;
    // The feed must stay declared above the grid and the ticker, since members are initialised in
    // order and both take its rows.
    CMatchReportGrid m_grid{m_feed.GetRows()};
    CMarqMatchReport m_ticker{m_feed.GetRows()};
};
