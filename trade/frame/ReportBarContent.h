#pragma once

#include "platform/core/String.h"

class CRegConfig;
class CWnd;

// IReportBarContent is the content of a main frame's report bar. CTradePaneManager makes it with
// CreateObject("CTradeReportPane"), so the class that implements it must be a CObject, registered under that name by
// MadeByName. It listens for logins itself. To hide the bar, it sends WM_TRADE_FRAME to the frame, with
// TradeFrame::HidePane and IReportBarContent::ID.
class IReportBarContent {
public:
    static constexpr int ID = 6703;

    virtual ~IReportBarContent() = default;

    virtual void Install(CWnd& frame, const CRegConfig& settings, UINT placesMenuId) = 0;
    // Loads the report layout that the user has chosen.
    virtual void LoadStyle(const CRegConfig& settings, cstr section) = 0;
    virtual void SaveSettings(const CRegConfig& settings) = 0;
    virtual void SwitchService(cstr tsid, bool isOn) = 0;  // called when the user switches to another trade service

    virtual void ShowAccount(cstr accountId) = 0;

    // Creates the content of the docked bar as a child of `parent`. The floating bar is a window of its own, which
    // ShowFloating opens.
    virtual CWnd* CreateIn(CWnd& parent, UINT controlId) = 0;  // null when the window can't be made
    // chooses the layout for a bar at the left or right, or for one at the top or bottom; call it after CreateIn
    virtual void AdjustLayoutToDock(bool isUpright) = 0;
    virtual void ShowFloating(bool isShown) = 0;
};
