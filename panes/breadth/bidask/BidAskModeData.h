#pragma once

#include "panes/breadth/MarketModeData.h"

namespace BidAskFreq {
enum : int { OneMinute = 101, FiveMinutes = 105, EveryRecord = 115 };
}

class CBidAskModeData : public CModeDataOf<CBidAskModeData, PaneMode::BidAsk, CMarketModeData> {
public:
    static constexpr int CHART_COUNT = 10;
    static constexpr int COLUMN_COUNT = 13;  // the columns that can be hidden: all but the first, the time

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;

    std::vector<int> GetChartList() const;  // ids of the charts that tabs and keys step through
    bool IsCategoryDataWithoutStocks() const { return m_dataType > 0 && m_dataType < 1000; }
    static bool IsExchangeSymbol(cstr id);

    CString m_id = "TSE.TW";
    int m_freq = BidAskFreq::FiveMinutes;
    // 0: the whole market. Else a digit each for stocks, call warrants, put warrants and funds: 1 if they are counted.
    // 1001 counts stocks and funds.
    int m_dataType = 0;
    std::vector<int> m_bidAskSet{0, 0, 0, 0};  // 1 if counted: stocks, call warrants, put warrants, funds
    bool m_upDownLimit = true;                 // true: includes orders at the limit prices

    bool m_showChart = true;
    bool m_showTab = true;
    int m_type = 5;  // the kind of chart that is shown: 1 to CHART_COUNT
    std::vector<int> m_chartIDs;
    std::vector<int> m_selectChartIDs;
    bool m_rotate = false;
    int m_cycleSecs = 5;
    int m_lineWidth = 2;

    bool m_showTable = true;
    // true: the table shows each period by itself; false: totals since the open
    bool m_perPeriod = true;
    // for each column from the second on: 1 if it is shown, else 0
    std::vector<int> m_showCol = std::vector(COLUMN_COUNT, 1);

    int m_topSize = 1;  // the heights of the chart (m_topSize) and the table (m_downSize), as a ratio
    int m_downSize = 1;

    static const SettingsTable<CBidAskModeData> s_settings;
};

UINT GetBidAskColumnTitleID(int column);
UINT GetBidAskChartTitleID(int type);
