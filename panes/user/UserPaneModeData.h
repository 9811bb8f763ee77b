#pragma once

#include "panekit/framework/ModeData.h"

class CUserPaneModeData : public CModeDataOf<CUserPaneModeData, PaneMode::User> {
public:
    void Validate() override;

    // Returns the filter for a web page of the warrant search. Each page has its own, which is found by the query in
    // `address`. SetFilterOf ignores an empty filter.
    CString GetFilterOf(cstr address) const;
    void SetFilterOf(cstr address, cstr filter);

    CString m_linkAddr = "about:blank";
    bool m_showScroll = true;
    CString m_filterParam;  // "query?filter;query?filter" for the warrant search, else a single filter
    int m_activeItem = 25220;
    bool m_collapse = false;
    CRect m_preClient{0, 0, 0, 0};  // the pane's rectangle before it was made narrow

    static const SettingsTable<CUserPaneModeData> s_settings;
};
