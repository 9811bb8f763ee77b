#pragma once

#include "panekit/framework/ModeData.h"

class CMultiChartModeData : public CModeDataOf<CMultiChartModeData, PaneMode::MultiChart, CSymbolModeData> {
public:
    int GetCellCount() const { return m_col * m_row; }

    void Validate() override;
    void SetInitSymbolParam(cstr head) override;  // takes only the list from `head`, not the symbol
    void SetInitModeParam(cstr tail) override;    // `tail`: "MC,columns,rows"
    BOOL AcceptsListType(ListType) const override { return TRUE; }

    int m_col = 3;
    int m_row = 3;
    bool m_mark = false;  // true: each chart also shows the line of the benchmark m_markID
    CString m_markID;
    bool m_volChart = false;
    bool m_cycleMode = false;  // the pane shows its next screen of charts at intervals
    int m_cycleTime = 3;       // with m_cycleMode, the next screen of charts is shown after this many seconds
    int m_screenStart = 0;     // the list position of the first chart
    int m_lineWidth = 2;
    bool m_showSymbolID = false;
    static const SettingsTable<CMultiChartModeData> s_settings;
};
