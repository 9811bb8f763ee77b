#pragma once

#include "platform/core/String.h"

class CWnd;

// What a frame's report bar shows. Its class is a CObject that is MadeByName "CTradeReportPane"; the bar docks it or
// lets it float. It hears of logins by itself, and hides the bar by sending its owner TradeFrame::HidePane with ID.
class IReportBarContent {
public:
    static constexpr int ID = 6703;

    virtual ~IReportBarContent() = default;

    virtual CWnd* CreateIn(CWnd& parent, UINT controlId) = 0;  // a child window; null when that fails
    virtual void SwitchService(cstr tsid, bool isOn) = 0;      // once it is made, and when another service is chosen
};
