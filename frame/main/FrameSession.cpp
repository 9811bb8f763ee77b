#include "frame/main/FrameSession.h"

#include "app/FrameMgrInterface.h"
#include "app/settings/SysParam.h"
#include "frame/main/MainFrame.h"
#include "frame/main/PictureDlg.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "trade/frame/TradeDesk.h"
#include "ui/grid/FieldColors.h"
#include "ui/widgets/TopMostDlg.h"

namespace {

constexpr UINT IDS_LOGGED_IN = 37376;      // 已登入
constexpr UINT IDS_NOT_LOGGED_IN = 60110;  // 未登入
constexpr UINT IDS_QUOTE_LINE = 47393;     // 報價
constexpr UINT IDS_REPORTS = 37173;        // 主動回報
constexpr UINT IDS_NOT_CONNECTED = 38991;  // 未連線
constexpr UINT IDS_CONNECTING = 38992;     // 連線中 . . .
constexpr UINT IDS_CONNECTED = 38993;      // 已連線

constexpr int maskedLetters = 5;

UINT LineTextId(QuoteLine line)
{
    return line == QuoteLine::DataFlowing      ? IDS_CONNECTED
           : line == QuoteLine::WaitingForData ? IDS_CONNECTING
                                               : IDS_NOT_CONNECTED;
}

// True if the program can get reports about orders, from a broker or from the order router.
bool HasReportChannels()
{
    return IsTradeLoginEdition() || !GetMgrMsg().GetChannelStates().empty();
}

CString ReportLineText()
{
    const std::map<CString, bool> channels = GetMgrMsg().GetChannelStates();
    const UINT state = channels.empty()                                                      ? IDS_NOT_CONNECTED
                       : std::ranges::all_of(channels | std::views::values, std::identity()) ? IDS_CONNECTED
                                                                                             : IDS_CONNECTING;
    return HasReportChannels() ? fmt::format(" [{} : {}]", LoadString(IDS_REPORTS), LoadString(state)) : "";
}

}  // namespace

bool CFrameSession::CreateBars()
{
    return m_quoteLossBand.Create(m_frame) && m_noticeBar.Create(&m_frame);
}

void CFrameSession::ShowReportChannels()
{
    if (HasReportChannels())
        m_frame.GetBars().GetStatusBar().UpdateReportConnections(GetMgrMsg().GetChannelStates());
}

void CFrameSession::Join()
{
    if (GetLoginState() != ConnState::In)
        return;
    m_isLoggedIn = true;
    m_frame.GetSettings().KeepDisplayMode();
    m_frame.GetBookmarkBar().Rebuild();
    m_frame.GetWorkspaces().OnLoggedIn();
}

void CFrameSession::OnLoginState(int state)
{
    CWorkspaces& workspaces = m_frame.GetWorkspaces();
    m_frame.GetBars().GetStatusBar().SetLoginState(state);
    if (state == ConnState::Out && std::exchange(m_isLoggedIn, false)) {
        m_frame.SaveSettings();
        workspaces.SaveSilently();
        workspaces.SaveLastPages();
    }
    if (state == ConnState::Out) {
        m_frame.GetAlertInspector().Show(false);
        m_frame.GetPageGate().TakeTurn([this] {
            if (IsLoggedIn())  // the user has logged in again before this function was called
                return;
            m_noticeBar.ShowWindow(SW_HIDE);  // hides the broker's notice, which was for the user who has logged out
            m_frame.GetWorkspaces().OnLoggedOut();
        });
    }
    if (CTradeDesk* trade = m_frame.GetTradeDesk())
        trade->UpdateButtons();
    workspaces.ShowLoginState();
    m_frame.OnUpdateFrameTitle(TRUE);
}

void CFrameSession::OnQuoteLine(QuoteLine line)
{
    m_quoteLine = line;
    m_frame.GetBars().GetStatusBar().SetLineState(line);
    m_quoteLossBand.ShowText(line == QuoteLine::WaitingForData ? NyDDescribeLoss() : CString());
    ShowLostLines();
    // makes the menus and lists again, as the server's symbol groups and news providers are known now
    if (line == QuoteLine::DataFlowing) {
        m_frame.GetMenus().Rebuild();
        m_frame.GetBars().ReloadLists();
    }
    m_frame.OnUpdateFrameTitle(TRUE);
}

void CFrameSession::OnReportLines()
{
    m_frame.GetBars().GetStatusBar().UpdateReportConnections(GetMgrMsg().GetChannelStates());
    ShowLostLines();
    m_frame.OnUpdateFrameTitle(TRUE);
}

// Shows lost connections in the status bar, and in the windows that stay on top of others: the main frames may be
// hidden.
void CFrameSession::ShowLostLines()
{
    m_frame.GetBars().PlaceStatusBar();
    CTopMostDlg::ShowLostLines(!IsQuoteDataFlowing(), GetMgrMsg().HasLostChannel());
}

void CFrameSession::OnConnected()
{
    m_frame.GetPageGate().TakeTurn([this] { OnLoggedIn(); });
}

// Prepares the frame for the user who has logged in. Questions may stay open until the session has ended, so the login
// state is checked after each of them.
void CFrameSession::OnLoggedIn()
{
    if (GetLoginState() != ConnState::In)
        return;
    m_isLoggedIn = true;
    if (m_frame.GetSettings().LeaveFormerUser()) {
        m_frame.GetWorkspaces().GiveUpPages();
        m_frame.GetSymbolEntry().SetText("", false, false);
        m_frame.GetSettings().Load();
    }
    m_frame.GetMenus().Rebuild();
    m_frame.GetBookmarkBar().Rebuild();
    m_frame.GetBars().ReloadLists();
    m_frame.LoadKeys();
    m_frame.GetWorkspaces().OnLoggedIn();
    if (GetLoginState() != ConnState::In)
        return;
    m_frame.GetNewsBars().LoadReportBar();
    if (GetFrameMgr()->GetFrameAt(0) == &m_frame && HasLoginNews()) {
        if (!m_noticeBar.ShowNotice({VELSGetUserExtraValue("Notice"), VELSGetUserExtraValue("NoticeCookie")}))
            m_noticeBar.ShowWindow(SW_HIDE);  // hides a notice that was for the user before
        if (VELSGetUserExtraValue("Birthday") == "Y")
            ShowBirthdayGreeting(&m_frame, VELSGetUserInfo(LoginItem::UserName));
    }
    m_frame.GetSettings().RestoreDisplayMode();
}

// Old quotes are shown in other colours. When they become old, or current again, all windows get WM_COLOR_SET_CHANGED
// and choose their colours anew.
void CFrameSession::ShowAgeOfQuotes()
{
    const bool areOld = AreQuotesOld();
    if (std::exchange(m_showsOldQuotes, areOld) != areOld)
        m_frame.SendMessageToDescendants(WM_COLOR_SET_CHANGED);
}

bool CFrameSession::IsChanging() const
{
    const int state = GetLoginState();
    return state == ConnState::UnderWay
           || (m_frame.IsWindowEnabled()
               && (m_frame.GetPageGate().HasStepsToTake() || m_isLoggedIn != (state == ConnState::In)));
}

CString CFrameSession::GetLoginText()
{
    if (GetLoginState() != ConnState::In)
        return LoadString(IDS_NOT_LOGGED_IN);
    const CString& user = GetLoginUser();
    return user.Left(user.GetLength() - maskedLetters) + CString(maskedLetters, '*') + ":" + LoadString(IDS_LOGGED_IN);
}

CString CFrameSession::GetLinesText() const
{
    return fmt::format("[{} : {}]{}", LoadString(IDS_QUOTE_LINE), LoadString(LineTextId(m_quoteLine)),
                       ReportLineText());
}
