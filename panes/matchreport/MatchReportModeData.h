#pragma once

#include "news/reports/ReportChoice.h"
#include "panekit/framework/ModeData.h"

// The settings of a match-report pane.
class CMatchReportModeData : public CModeDataOf<CMatchReportModeData, PaneMode::MatchReport>, public ReportChoice {
public:
    // Page files store these numbers.
    enum ShowType : int { Table, Ticker };

    void KeepIdentity(CModeData& before) override;
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;

    int m_showType = Table;
    bool m_showTitle = true;
    int m_speed = 2;  // the speed of the ticker, a CMarquee::Speed

    static const SettingsTable<CMatchReportModeData> s_settings;
};
