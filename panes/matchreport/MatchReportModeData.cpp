/*
 * Loads and saves the settings of a match-report pane. The table covers the plain members, while
 * LoadAttr and SaveAttr add the accounts, which pass through the stored form that ReportChoice
 * gives them.
 */
#include "panes/matchreport/MatchReportModeData.h"

const SettingsTable<CMatchReportModeData> CMatchReportModeData::s_settings{
    {"ShowType", &CMatchReportModeData::m_showType, Optional, Range{Table, Ticker}},
    {"ShowTitle", &CMatchReportModeData::m_showTitle},
    {"BID", &CMatchReportModeData::m_brokerId},
    {"Speed", &CMatchReportModeData::m_speed, Optional, Range{1, 3}},
    {"DisType", &CMatchReportModeData::m_disTypes},
};

void CMatchReportModeData::KeepIdentity(CModeData& before)
{
    CModeData::KeepIdentity(before);
    const ReportChoice& choice = static_cast<CMatchReportModeData&>(before);
    // Only the broker and the accounts are carried over here; the chosen m_disTypes are not.
    m_brokerId = choice.m_brokerId;
    m_accounts = choice.m_accounts;
}

BOOL CMatchReportModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isLoaded = CModeData::LoadAttr(set, version);
    // Missing accounts become an empty list and do not affect the returned result.
    SetStoredAccounts(set->Get<std::vector<CString>>("Accounts").value_or(std::vector<CString>()));
    return isLoaded;
}

BOOL CMatchReportModeData::SaveAttr(IAttrSet* set, int version) const
{
    const BOOL isSaved = CModeData::SaveAttr(set, version);
    set->Set("Accounts", GetStoredAccounts());
    return isSaved;
}
