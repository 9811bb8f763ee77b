#pragma once

#include "news/filter/NewsFilter.h"
#include "panekit/framework/ModeData.h"

// The settings of a news pane.
class CNewsModeData : public CModeDataOf<CNewsModeData, PaneMode::News>, public NewsFilter {
public:
    // Page files store these numbers.
    enum Type : int { List = 1, ListAndText, Ticker, TextAlone };

    bool ShowsText() const { return m_type == TextAlone || (m_type == ListAndText && m_showDetailWnd); }

    void Validate() override;
    void SetDefault() override;
    void SetInitSymbolParam(cstr head) override;  // `head`: the provider whose news are shown, or "ALL"
    void ResetUnpinned() override;

    BOOL HasListID() const override { return TRUE; }
    CListID* GetListID(BOOL refresh = FALSE) override;
    void SetListID(const CListID& list) override { m_listID = list; }

    int m_type = List;
    int m_speed = 2;    // the speed of the ticker, a CMarquee::Speed
    int m_topSize = 1;  // the heights of the list (m_topSize) and the text (m_downSize), as a ratio
    int m_downSize = 1;
    bool m_filterSymbol = false;
    CListID m_listID;
    bool m_showTitle = true;
    bool m_showDetailWnd = true;

    static const SettingsTable<CNewsModeData> s_settings;
};
