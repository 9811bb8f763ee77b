/*
 * Lays out the panes of the status bar and keeps its tabs, lights, clock and banner up to date.
 * m_tabs and the items of m_tabControl run in parallel, so an index found in one is used in the
 * other. The setters for login, quotes and reports turn their states into a Light for SetLight to
 * store, and DrawPaneEntry paints the dot from the stored value. One timer drives the banner,
 * another the pulsing of lights that are still connecting. Create must come first, since it makes
 * the panes and the tab control.
 */
#include "frame/main/VELStatusBar.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "modules/common/Messages.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/TabCtrl.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/menus/Menu.h"
#include "settings/connection/LineState.h"

namespace {

constexpr UINT IDS_LOGIN_LIGHT = 38248;     // 登入:
constexpr UINT IDS_QUOTES_LIGHT = 38249;    // 報價:
constexpr UINT IDS_REPORTS_LIGHT = 38250;   // 回報:
constexpr UINT IDS_PUSHED_REPORTS = 37173;  // 主動回報
constexpr UINT IDS_NOT_CONNECTED = 37377;   // 未連線
constexpr UINT IDS_CONNECTING = 38992;      // 連線中 . . .
constexpr UINT IDS_CONNECTED = 38993;       // 已連線
constexpr UINT IDS_CLOCK_TIP = 43777;       // %04d年%d月%d日 %02d:%02d:%02d
constexpr UINT IDS_LOGGED_IN_TIP = 43781;   // 登入狀態：已登入
constexpr UINT IDS_LOGGED_OUT_TIP = 43782;  // 登入狀態：未登入
constexpr UINT IDS_BANNER = 43784;          // 本系統資訊僅供參考，實際交易以交易所公告為準。
constexpr UINT IDM_CONNECTION = 7015;

enum PaneId : UINT {
    messagePane = 0,
    tabsPane = 5061,
    quotesPane = 5065,
    clockPane = 5066,
    loginPane = 5075,
    reportsPane = 5076
};
enum TimerId : UINT_PTR { bannerTimer = 1, pulseTimer };

// The banner stays for 10 seconds and returns after 5 minutes. If the message pane is in use, the
// next try comes after 1 minute.
constexpr UINT bannerIntervalMs = 300'000, bannerRetryMs = 60'000, bannerStayMs = 10'000;
constexpr UINT pulseMs = 200;
constexpr int pulseSteps = 4;
constexpr int lightWidth = 12;
constexpr int mostTabBytes = 16;

}  // namespace

const MessageMap CVELStatusBar::s_messages{&CXTPStatusBar::s_messages,
                                           {
                                               {WM_TIMER, &CVELStatusBar::OnTimer},
                                               {WM_LBUTTONDOWN, &CVELStatusBar::OnLButtonDown},
                                               {Notification{TCN_SELCHANGE, tabsPane}, &CVELStatusBar::OnTabChosen},
                                           }};

// Makes each tab a tool of its own, with ids from 1 on; -1 means that no tab is hit. The tip shows
// the full title because the caption may be cut.
INT_PTR CVELStatusBar::CPELMFlatTabCtrl::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int index = HitTest(point);
    if (index < 0)
        return -1;
    *info = {m_hWnd, static_cast<UINT_PTR>(index + 1), GetItemRect(index),
             FindAncestor<CVELStatusBar>()->m_tabs[index].title};
    return index + 1;
}

BOOL CVELStatusBar::Create(CWnd& frame)
{
    if (!CXTPStatusBar::Create(&frame) || !m_tabControl.Create(WS_VISIBLE, {}, this, tabsPane))
        return FALSE;
    // The calls below look panes up by id, so the panes must exist first. The pane for reports is
    // left to UpdateReportConnections.
    SetIndicators(std::array<UINT, 5>{tabsPane, messagePane, loginPane, quotesPane, clockPane});
    m_tabControl.SetPosition(xtpTabPositionBottom);
    AddControl(&m_tabControl, tabsPane);
    if (m_tabTips.Create(this))
        m_tabTips.AddHitTestTool(&m_tabControl);

    NameLight(loginPane, IDS_LOGIN_LIGHT);
    NameLight(quotesPane, IDS_QUOTES_LIGHT);
    // Measured in the font that DrawPaneEntry sets for the clock.
    SetPaneWidth(CommandToIndex(clockPane), GetThemeFont(ThemeFont::Figures).GetTextWidth("88:88:88") + 2 * paneMargin);
    SetLoginState(ConnState::Out);
    SetLineState(QuoteLine::NotConnected);
    SetTimer(bannerTimer, bannerIntervalMs);
    return TRUE;
}

void CVELStatusBar::AddTab(int workspace, cstr caption)
{
    // One place serves both lists: with tabs 1 and 3, work-space 2 goes to index 1 in m_tabs and
    // in the control.
    const auto place =
        m_tabs.insert(std::ranges::upper_bound(m_tabs, workspace, {}, &Tab::workspace), {workspace, caption});
    m_tabControl.InsertItem(static_cast<int>(place - m_tabs.begin()), caption);
    FitTabs();
}

void CVELStatusBar::RemoveTab(int workspace)
{
    // The index must be looked up while m_tabs still has the entry.
    m_tabControl.DeleteItem(IndexOfWorkspace(workspace));
    std::erase_if(m_tabs, [&](const Tab& tab) { return tab.workspace == workspace; });
    FitTabs();
}

void CVELStatusBar::SelectTabOfWorkspace(int workspace)
{
    m_tabControl.SetCurSel(IndexOfWorkspace(workspace));
}

void CVELStatusBar::SetTabText(int workspace, cstr text, bool isModified)
{
    const int index = IndexOfWorkspace(workspace);
    if (index < 0)
        return;
    m_tabs[index].title = text;
    // The star is added after the shortening, so that it isn't cut off with a long title.
    m_tabControl.SetItemCaption(index, GetShortText(text, mostTabBytes) + (isModified ? "*" : ""));
    FitTabs();
}

// A state other than In and Out leaves the light as it was.
void CVELStatusBar::SetLoginState(int state)
{
    if (state == ConnState::In)
        SetLight(loginPane, m_login, Light::On, LoadString(IDS_LOGGED_IN_TIP));
    else if (state == ConnState::Out)
        SetLight(loginPane, m_login, Light::Off, LoadString(IDS_LOGGED_OUT_TIP));
}

void CVELStatusBar::SetLineState(QuoteLine line)
{
    const Light light = line == QuoteLine::DataFlowing      ? Light::On
                        : line == QuoteLine::WaitingForData ? Light::Connecting
                                                            : Light::Off;
    SetLight(quotesPane, m_quotes, light, TextOf(line));
}

void CVELStatusBar::UpdateReportConnections(const std::map<CString, bool>& channels)
{
    // A negative index means that the pane isn't there yet. It is inserted at the index of the
    // clock pane.
    if (CommandToIndex(reportsPane) < 0) {
        AddIndicator(reportsPane, CommandToIndex(clockPane));
        NameLight(reportsPane, IDS_REPORTS_LIGHT);
    }
    CString tip = LoadString(IDS_PUSHED_REPORTS) + ":" + (channels.empty() ? " " + LoadString(IDS_NOT_CONNECTED) : "");
    for (const auto& [name, isConnected] : channels)
        tip += fmt::format(" {}-{}", name, LoadString(isConnected ? IDS_CONNECTED : IDS_CONNECTING));
    const auto connected = std::ranges::count(channels | std::views::values, true);
    // Zero is tested first, as an empty map would otherwise count as fully connected, 0 of 0. With
    // 1 of 2 channels the light is Connecting, with 2 of 2 it is On.
    const Light light = connected == 0 ? Light::Off : connected == std::ssize(channels) ? Light::On : Light::Connecting;
    SetLight(reportsPane, m_reports, light, tip);
}

void CVELStatusBar::SetClock(CTime now)
{
    const int date = now.GetDate(), time = now.GetHhmmss();
    SetPaneText(CommandToIndex(clockPane), now.Format("%H:%M:%S"));
    // The time is one number: 93005 splits into 9, 30 and 5.
    SetPaneTooltip(CommandToIndex(clockPane), Format(LoadString(IDS_CLOCK_TIP), YearOf(date), MonthOf(date),
                                                     DayOf(date), time / 10000, time / 100 % 100, time % 100));
}

void CVELStatusBar::DrawPaneEntry(CDC* dc, const Pane& pane)
{
    if (pane.id == clockPane)
        dc->SetFont(GetThemeFont(ThemeFont::Figures));
    CXTPStatusBar::DrawPaneEntry(dc, pane);
    if (pane.id != loginPane && pane.id != quotesPane && pane.id != reportsPane)
        return;
    const Theme& theme = GetTheme();
    const Light light = pane.id == loginPane ? m_login : pane.id == quotesPane ? m_quotes : m_reports;
    // While connecting, the share given to MixColors goes through 25, 50, 75 and 100 as m_pulse
    // runs from 0 to 3.
    const COLORREF color = light == Light::On ? theme.accent
                           : light == Light::Off
                               ? theme.stale
                               : MixColors(theme.panel, theme.stale, 100 * (m_pulse + 1) / pulseSteps);
    const int right = pane.rect.right - paneMargin;
    DrawMark(*dc, Mark::Dot, {right - lightWidth, pane.rect.top, right, pane.rect.bottom}, color);
}

void CVELStatusBar::OnTimer(UINT_PTR id)
{
    if (id == bannerTimer)
        return StepBanner();
    // Any other id is the pulse timer. A reports light that is connecting also implies that its
    // pane has been added.
    m_pulse = (m_pulse + 1) % pulseSteps;
    InvalidatePane(CommandToIndex(quotesPane));
    if (m_reports == Light::Connecting)
        InvalidatePane(CommandToIndex(reportsPane));
}

void CVELStatusBar::OnLButtonDown(UINT, CPoint point)
{
    if (const Pane* pane = HitTest(point); pane && pane->id == loginPane && m_login == Light::Off)
        GetParent()->PostMessage(WM_COMMAND, ManagerCommand::LogIn);
    if (const Pane* pane = HitTest(point); pane && (pane->id == quotesPane || pane->id == reportsPane)) {
        point.y = 0;  // the menu opens above the status bar
        ClientToScreen(&point);
        CMenu::LoadPopup(IDM_CONNECTION).TrackPopupMenu(TPM_BOTTOMALIGN, point.x, point.y, GetParent());
    }
}

void CVELStatusBar::OnTabChosen()
{
    // The number comes from m_tabs, since it differs from the tab's index when work-space numbers
    // have gaps.
    GetParent()->SendMessage(WM_COMMAND, FrameCommand::FirstWorkspace + m_tabs[m_tabControl.GetCurSel()].workspace);
}

int CVELStatusBar::IndexOfWorkspace(int workspace) const
{
    const auto found = std::ranges::find(m_tabs, workspace, &Tab::workspace);
    return found == m_tabs.end() ? -1 : static_cast<int>(found - m_tabs.begin());
}

void CVELStatusBar::FitTabs()
{
    SetPaneWidth(CommandToIndex(tabsPane), m_tabControl.GetTabsWidth());
}

void CVELStatusBar::NameLight(UINT paneId, UINT textId)
{
    SetPaneText(CommandToIndex(paneId), LoadString(textId));
    // Leaves room for the dot that DrawPaneEntry paints at the right of the text.
    SetPaneWidth(CommandToIndex(paneId), GetFont()->GetTextWidth(LoadString(textId)) + lightWidth + 2 * paneMargin);
}

void CVELStatusBar::SetLight(UINT paneId, Light& light, Light state, cstr tooltip)
{
    // `light` refers to one of the members, so it must be stored before the test below reads
    // m_quotes and m_reports.
    light = state;
    const int index = CommandToIndex(paneId);
    EnablePane(index, state == Light::On);
    SetPaneTooltip(index, tooltip);
    InvalidatePane(index);
    // Both lights share this timer, so it stops only when neither is connecting.
    if (m_quotes == Light::Connecting || m_reports == Light::Connecting)
        SetTimer(pulseTimer, pulseMs);
    else
        KillTimer(pulseTimer);
}

// Shows the banner if the status bar has no other text. The next call removes it again.
void CVELStatusBar::StepBanner()
{
    const int pane = CommandToIndex(messagePane);
    const CString banner = LoadString(IDS_BANNER);
    if (GetPaneText(pane) == banner) {
        SetPaneText(pane, "");
        SetTimer(bannerTimer, bannerIntervalMs);
    } else if (std::exchange(m_bannerShown, false) || !GetPaneText(pane).empty()) {
        // Either the pane has another text, or one has replaced the banner since the last call,
        // even if the pane is empty again by now. The exchange has cleared the flag, so the next
        // call may show the banner if the pane is empty.
        SetTimer(bannerTimer, bannerRetryMs);
        return;
    } else {
        SetPaneText(pane, banner);
        SetTimer(bannerTimer, bannerStayMs);
    }
    m_bannerShown = GetPaneText(pane) == banner;
}
