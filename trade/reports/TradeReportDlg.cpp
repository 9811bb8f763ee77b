/*
 * Hosts the report pane in a window of its own and keeps one size for the vertical layout and one
 * for the others. Showing places the window by the present layout and its size, and then has the
 * pane lay itself out; hiding and saving first take over the present size. The window must be
 * created before it is shown, and m_onClose must be set before the user can close it, because it
 * is called without a check.
 */
#include "trade/reports/TradeReportDlg.h"

#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr UINT IDD_FLOATING_REPORT_BAR = 350;
constexpr UINT IDS_PIN = 62721;            // 設置最上層
constexpr UINT IDS_UNPIN = 62722;          // 取消最上層
constexpr UINT IDS_ALWAYS_ON_TOP = 63515;  // 最上層顯示

constexpr const char* section = "ReportDlgProp";
constexpr int usualDepth = 240, usualLengthPercent = 80, desktopMargin = 50;

// Needs at least one monitor in the list, because front() of an empty container is undefined.
CRect GetDesktop()
{
    return GetMonitors().front().bounds;
}

}  // namespace

const MessageMap CTradeReportDlg::s_messages{&COwnerDrawCaptionDlg::s_messages,
                                             {
                                                 {WM_SIZE, &CTradeReportDlg::OnSize},
                                                 {WM_SYSCOMMAND, &CTradeReportDlg::OnSysCommand},
                                                 {WM_NCMOUSEMOVE, &CTradeReportDlg::OnNcMouseMove},
                                                 {WM_NCRBUTTONUP, &CTradeReportDlg::OnNcRButtonUp},
                                             }};

// The first sizes follow the desktop: 1920 by 1080 pixels give a wide size of 1536 by 240 and a
// tall one of 240 by 864.
CTradeReportDlg::CTradeReportDlg(CTradeReportModeData& settings)
    : m_settings(settings)
    , m_pane(settings)
    , m_wideSize(GetDesktop().Width() * usualLengthPercent / 100, usualDepth)
    , m_tallSize(usualDepth, GetDesktop().Height() * usualLengthPercent / 100)
{
}

BOOL CTradeReportDlg::Create(CWnd* owner)
{
    return CDialog::Create(IDD_FLOATING_REPORT_BAR, owner);
}

void CTradeReportDlg::LoadSize(const CRegConfig& config)
{
    m_wideSize = {config.Load(section, "Width", m_wideSize.cx), config.Load(section, "Height", m_wideSize.cy)};
    m_tallSize = {config.Load(section, "VWidth", m_tallSize.cx), config.Load(section, "VHeight", m_tallSize.cy)};
}

void CTradeReportDlg::SaveSize(const CRegConfig& config)
{
    // The user may have resized the window since it was last hidden.
    RememberSize();
    config.Save(section, "Width", m_wideSize.cx);
    config.Save(section, "Height", m_wideSize.cy);
    config.Save(section, "VWidth", m_tallSize.cx);
    config.Save(section, "VHeight", m_tallSize.cy);
}

void CTradeReportDlg::Show()
{
    // A window that is already visible stays where the user has put it.
    if (IsWindowVisible())
        return;
    // Placing and activating come before showing, so the window appears in its final place with
    // its controls arranged. SW_SHOWNA then leaves the focus where it was.
    PlaceOnDesktop();
    m_pane.SendMessage(WM_COMMAND, ID_ACTIVATE_TRADE_VIEW);
    ShowWindow(SW_SHOWNA);
}

void CTradeReportDlg::Hide()
{
    // Must come before hiding, because a hidden window's size is not taken over.
    RememberSize();
    ShowWindow(SW_HIDE);
}

BOOL CTradeReportDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    m_pinTip.Create(this);
    m_pane.Create(this);
    m_pane.MoveWindow(GetClientRect());
    m_pane.ShowWindow(SW_SHOWNA);
    SetTopmost(true);
    return TRUE;
}

void CTradeReportDlg::OnPinClicked()
{
    // The tip names the action of the former state, so it goes before the state changes.
    m_pinTip.Pop();
    SetTopmost(!IsPinned());
}

void CTradeReportDlg::OnSize(UINT type, int cx, int cy)
{
    COwnerDrawCaptionDlg::OnSize(type, cx, cy);
    m_pane.MoveWindow(GetClientRect());
}

void CTradeReportDlg::OnSysCommand(UINT id, LPARAM)
{
    if (id == SC_MINIMIZE)
        m_onClose();
    else
        Default();
}

void CTradeReportDlg::OnNcMouseMove(UINT, CPoint screen)
{
    Default();
    // The pin's rectangle counts from the window's corner, but the message gives screen
    // coordinates.
    const CRect pin = GetPinRect() + GetWindowRect().TopLeft();
    if (pin.PtInRect(screen))
        m_pinTip.ShowTip(LoadString(IsPinned() ? IDS_UNPIN : IDS_PIN), pin.CenterPoint());
    else
        m_pinTip.Pop();
}

void CTradeReportDlg::OnNcRButtonUp(UINT, CPoint screen)
{
    CMenu menu = m_captionMenu;
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(IsPinned() ? MF_CHECKED : MF_UNCHECKED, IDS_ALWAYS_ON_TOP, LoadString(IDS_ALWAYS_ON_TOP));
    // The menu runs its own message loop, in which this window may be destroyed. The local handle
    // allows a test for that before any member is used.
    const HWND self = m_hWnd;
    // The frame owns the menu, because it puts a tick at the place where the report bar is now.
    CWnd* frame = GetParent();
    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD, screen.x, screen.y, frame ? frame : this);
    if (chosen == 0 || !IsWindow(self))
        return;
    // The text's id doubles as the command, so the owner's items must not use it. Their commands
    // are posted, so this handler is finished before the owner acts on them.
    if (chosen == IDS_ALWAYS_ON_TOP)
        OnPinClicked();
    else if (CWnd* owner = GetParent())
        owner->PostMessage(WM_COMMAND, chosen);
}

void CTradeReportDlg::SetTopmost(bool isTopmost)
{
    SetPinned(isTopmost);
    SetWindowPos(isTopmost ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, SWP_NOACTIVATE | SWP_NOMOVE | SWP_NOSIZE);
}

void CTradeReportDlg::RememberSize()
{
    // A minimised window doesn't have the size that the user gave it. The size goes to the layout
    // in force now, so hide the window before changing between tall and wide.
    if (IsWindowVisible() && !IsIconic())
        GetSizeOfLayout() = GetWindowRect().Size();
}

void CTradeReportDlg::PlaceOnDesktop()
{
    const CRect desktop = GetDesktop();
    const CSize size = GetSizeOfLayout();
    CRect place = desktop.Centered(size);
    // On a desktop 1920 pixels wide, a window of 240 is centred at 840 to 1080 and then moved by
    // 1920 - 50 - 1080 = 790, to end 50 pixels from the right edge.
    if (m_settings.layout == ReportLayout::Vertical)
        place.OffsetRect(desktop.right - desktopMargin - place.right, 0);
    else
        place.OffsetRect(0, desktop.bottom - desktopMargin - place.bottom);
    MoveWindow(MovedIntoWorkArea(place));
}

CSize& CTradeReportDlg::GetSizeOfLayout()
{
    return m_settings.layout == ReportLayout::Vertical ? m_tallSize : m_wideSize;
}
