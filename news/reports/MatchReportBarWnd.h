#pragma once

#include "news/bar/GridBar.h"
#include "news/reports/MatchReportBarData.h"
#include "news/reports/MatchReportFeed.h"
#include "news/reports/MatchReportGrid.h"

// The bar with match reports at the foot of a main frame.
class CMatchReportBarWnd : public CGridBar {
public:
    BOOL Create(CWnd& frame);

    const CMatchReportBarData& GetSettings() const { return m_settings; }
    void ApplySettings(const CMatchReportBarData& settings);

protected:
    CGrid& GetGrid() override { return m_grid; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnKeyDown(UINT key) { m_grid.OnKey(key); }
    void ApplyLook();

    CMatchReportBarData m_settings;
    CMatchReportFeed m_feed;
    CMatchReportGrid m_grid{m_feed.GetRows()};
};
