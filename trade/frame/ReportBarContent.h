#pragma once

#include "platform/core/String.h"

class CRegConfig;
class CWnd;

// IReportBarContent: the content of a main frame's report bar. The class that implements it is a CObject, MadeByName as
// "CTradeReportPane". It listens for logins itself. To hide the bar it sends the frame TradeFrame::HidePane with ID.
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

    // Docked it is a child of the bar; floating it is a window of its own.
    virtual CWnd* CreateIn(CWnd& parent, UINT controlId) = 0;  // null when the window can't be made
    virtual void AdjustLayoutToDock(bool isUpright) = 0;       // call after CreateIn
    virtual void ShowFloating(bool isShown) = 0;
};
