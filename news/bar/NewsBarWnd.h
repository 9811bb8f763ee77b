#pragma once

#include "news/bar/GridBar.h"
#include "news/bar/NewsBarModeData.h"
#include "news/list/NewsGrid.h"

// The news bar: the ten newest headlines that pass its filter.
class CNewsBarWnd : public CGridBar {
public:
    static constexpr UINT ID = 59431;

    BOOL Create(CWnd& frame);

    const CNewsBarModeData& GetModeData() const { return m_settings; }
    void SetModeData(const CNewsBarModeData& settings);

    // True when the user has switched the bar on. It is still hidden while the trade work-space is shown.
    bool IsWanted() const { return m_isWanted; }
    void SetWanted(bool isWanted);
    void SetTradeMode(bool isOn);

protected:
    CGrid& GetGrid() override { return m_grid; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnRefresh();
    void OnKeyDown(UINT key) { m_grid.OnKey(key); }
    void OnHeadlineClicked() { SetFocus(); }
    void ApplyLook();

    bool QueryNews();

    CNewsBarModeData m_settings;
    CNewsArray m_news;
    CNewsGrid m_grid{m_news, {.hasMarker = false}};
    bool m_isWanted = false;
    bool m_isInTradeMode = false;
};
