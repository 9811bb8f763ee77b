#pragma once

#include "frame/main/FramePlace.h"
#include "platform/settings/RegConfig.h"

class CMainFrame;

// What a main frame keeps from one start to the next, under its number. All parts of the frame load and save together.
class CFrameSettings {
public:
    CFrameSettings(CMainFrame& frame, int frameNumber);

    const CRegConfig& GetReg() const { return m_reg; }
    cstr GetSection() const { return m_section; }  // the user's own, where settings are kept by user

    void Load();  // of the user who is logged in
    void Save();
    bool LeaveFormerUser();                  // true: another one keeps his settings apart, and they are to be loaded
    void LendTo(const CRegConfig& another);  // of a frame that opens for the first time

    void RestorePlace(const CWnd* opener, int frameNumber) { m_place.Restore(opener, frameNumber); }
    void RestoreDisplayMode();  // once for each user, after his login
    void KeepDisplayMode() { m_hasRestoredDisplayMode = true; }

    void StoreDesk();    // among the user's files
    void RestoreDesk();  // from the stored desk, which may come from another machine

private:
    CMainFrame& m_frame;
    const CRegConfig m_reg;
    CString m_section;
    CFramePlace m_place;
    bool m_hasRestoredDisplayMode = false;
};
