#pragma once

#include "frame/main/FramePlace.h"
#include "platform/settings/RegConfig.h"

class CMainFrame;

// The settings of a main frame, stored under its number. All parts of the frame load and save them together.
class CFrameSettings {
public:
    CFrameSettings(CMainFrame& frame, int frameNumber);

    const CRegConfig& GetReg() const { return m_reg; }
    // returns the name of the section with this user's settings, or with the shared ones if he has none of his own
    cstr GetSection() const { return m_section; }

    void Load();  // loads the settings of the user who is logged in
    void Save();
    // Saves the former user's settings if the new user has others. Returns whether he has.
    bool LeaveFormerUser();
    // Gives a new frame the bars and recent pages of this one. `another`: the settings of the new frame
    void LendTo(const CRegConfig& another);

    void RestorePlace(const CWnd* opener, int frameNumber) { m_place.Restore(opener, frameNumber); }
    // restores the full screen in which the user has left the program, but only once after his login
    void RestoreDisplayMode();
    void KeepDisplayMode() { m_hasRestoredDisplayMode = true; }

    void StoreDesk();    // saves bars, colours and pages in one of the user's files
    void RestoreDesk();  // reads the saved bars, colours and pages, which may come from another machine

private:
    CMainFrame& m_frame;
    const CRegConfig m_reg;
    CString m_section;
    CFramePlace m_place;
    bool m_hasRestoredDisplayMode = false;
};
