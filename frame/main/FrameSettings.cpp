#include "frame/main/FrameSettings.h"

#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/DeskFile.h"
#include "frame/main/MainFrame.h"
#include "trade/frame/TradeDesk.h"

namespace {

const CString sharedSection = "Setting";

CString SectionOfUser()
{
    const CString& user = GetConfig().GetUserName();
    return user.empty() ? sharedSection : CString(user + '-' + sharedSection);
}

}  // namespace

CFrameSettings::CFrameSettings(CMainFrame& frame, int frameNumber)
    : m_frame(frame)
    , m_reg(GetFrameReg(frameNumber))
    , m_section(sharedSection)
    , m_place(frame, m_reg)
{
}

// Loads the settings of the user who is logged in. If he has settings of his own for the first time, they begin as a
// copy of the shared ones.
void CFrameSettings::Load()
{
    m_section = SectionOfUser();
    BeginDeskSections(m_reg, m_section);
    m_frame.GetBars().LoadState();
    m_frame.GetWorkspaces().ShowsSyncState() = m_reg.Load(m_section, "ShowSync", 0) != 0;
    m_frame.GetNewsBars().LoadState();
    m_frame.GetReports().LoadState();
    if (CTradeDesk* trade = m_frame.GetTradeDesk())
        trade->GetPaneManager().LoadSettings(GetDeskSection(m_section, ""));
    m_frame.GetHelpPane().LoadState(m_reg, m_section);
    m_frame.GetPageCommands().GetRecentPages().Load(m_reg, m_section);
    const std::vector<CMainFrame*> frames = CMainFrame::GetAllFrames();
    m_frame.SetColorStyle(frames.empty() || frames.front() == &m_frame
                              ? m_reg.Load(m_section, "ColorSet", 0)
                              : frames.front()->GetColorSet()->GetSelectedStyle());
}

void CFrameSettings::Save()
{
    m_frame.GetBars().SaveState();
    const DisplayMode mode = m_frame.GetBars().GetDisplayMode();
    if (m_hasRestoredDisplayMode)
        m_reg.Save(m_section, "DispMode", static_cast<int>(mode));
    m_reg.Save(m_section, "ShowSync", m_frame.GetWorkspaces().ShowsSyncState());
    m_frame.GetNewsBars().SaveState();
    m_frame.GetReports().SaveState();
    m_frame.GetHelpPane().SaveState(m_reg, m_section);
    m_frame.GetPageCommands().GetRecentPages().Save(m_reg, m_section);
    m_reg.Save(m_section, "ColorSet", m_frame.GetColorSet()->GetSelectedStyle());
    if (CTradeDesk* trade = m_frame.GetTradeDesk())
        trade->GetPaneManager().SaveSettings();
    if (mode == DisplayMode::Normal)
        m_place.Save();
}

bool CFrameSettings::LeaveFormerUser()
{
    if (SectionOfUser() == m_section)
        return false;
    Save();
    m_hasRestoredDisplayMode = false;
    return true;
}

// Gives a new frame the bars and recent pages of this one. The new frame's page and position are its own.
void CFrameSettings::LendTo(const CRegConfig& another)
{
    if (!another.GetNames(m_section).empty())
        return;
    Save();
    m_reg.CopyTo(another);
    for (cstr section : {sharedSection, m_section}) {
        for (cstr name : another.GetNames(section)) {
            if (StartsWithNoCase(name, "Last") || name == "WindowRect" || name == "Maximized")
                another.DeleteValue(section, name);
        }
    }
}

void CFrameSettings::RestoreDisplayMode()
{
    if (std::exchange(m_hasRestoredDisplayMode, true))
        return;
    if (const int mode = m_reg.Load(m_section, "DispMode", 0); GetSysParam().LastTVMode && mode > 0)
        m_frame.GetBars().SetDisplayMode(mode == 1 ? DisplayMode::FullScreen : DisplayMode::PlainFullScreen);
}

void CFrameSettings::StoreDesk()
{
    Save();
    m_frame.GetWorkspaces().SaveLastPages();
    WriteDeskFile(m_reg, m_section);
}

void CFrameSettings::RestoreDesk()
{
    Save();  // saves the present settings, which stay in use where the file has none
    if (!ReadDeskFile(m_reg, m_section))
        return;
    Load();
    m_frame.GetBookmarkBar().Rebuild();
    m_frame.GetWorkspaces().OpenLastPages();
}
