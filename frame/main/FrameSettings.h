#pragma once

#include "frame/main/FramePlace.h"
#include "platform/settings/RegConfig.h"

class CMainFrame;

// What a main frame keeps from one start to the next, under its number. All parts of the frame load and save together.
class CFrameSettings {
public:
    CFrameSettings(CMainFrame& frame, int frameNumber);

    const CRegConfig& GetReg() const { return m_reg; }
    cstr GetSection() const { return m_section; }  // the user's own section, where settings are kept by user

    void Load();  // loads the settings of the user who is logged in
    void Save();
    bool LeaveFormerUser();                  // true: the new user keeps his settings apart, and they are to be loaded
    void LendTo(const CRegConfig& another);  // `another`: the settings of a frame that opens for the first time

    void RestorePlace(const CWnd* opener, int frameNumber) { m_place.Restore(opener, frameNumber); }
    void RestoreDisplayMode();  // once for each user, after his login
    void KeepDisplayMode() { m_hasRestoredDisplayMode = true; }

    void StoreDesk();    // writes the desk among the user's files
    void RestoreDesk();  // reads the stored desk, which may come from another machine

private:
    CMainFrame& m_frame;
    const CRegConfig m_reg;
    CString m_section;
    CFramePlace m_place;
    bool m_hasRestoredDisplayMode = false;
};
