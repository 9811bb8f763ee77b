#include "tests/client/TestClient.h"

#include "app/UserValues.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Seen.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"

bool ShowsNotice(cstr words)
{
    return std::ranges::any_of(CWnd::GetTopLevelWindows(), [&](HWND window) {
        auto* notice = CWnd::FromHandleAs<CXTPPopupControl>(window);
        return notice && ShowsText(*notice, words);
    });
}

int CountOrdersAtBroker()
{
    const std::string books = CEmbeddedServices::Shared()->Do("orders");
    int count = 0;
    for (auto at = books.find("\"cid\""); at != std::string::npos; at = books.find("\"cid\"", at + 1))
        ++count;
    return count;
}

void CutBrokerLine()
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    // The services' own commands take this lock first, then the line's.
    const std::scoped_lock lock(services.Context().mutex);
    services.Login().Line().SetState(CLine::State::Off);
}

bool IsSessionLive()
{
    return IsQuoteDataFlowing() && GetAppInitFlag() && !CDealMgr::bDelayQuery && !CWnd::GetInnermostModal()
           && std::ranges::none_of(CMainFrame::GetAllFrames(),
                                   [](CMainFrame* frame) { return frame->GetPageGate().HasStepsToTake(); });
}

void LogInAs(cstr user)
{
    constexpr int IDC_LOGIN_ID = 1124;
    Logout();
    WhenModal([user = CString(user)](CWnd& login) {
        login.SetDlgItemText(IDC_LOGIN_ID, user);
        login.PostMessage(WM_COMMAND, IDOK);
    });
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
    if (!PumpUntil(IsSessionLive))
        throw std::runtime_error("the login did not end");
}

CTestClient::CTestClient(cstr edition)
    : m_services(CEmbeddedServices::Start({DataFolder() / "embedded", "Seed = 1\nSpeed = 0\nClock = 20250303-091000"}))
{
    // An earlier test may have left s_isSetOffByUser false, by sending orders without a click. The windows of the new
    // client would then get no keys.
    s_isSetOffByUser = true;
    if (edition != AppIni().edition && !WriteFileAtomically(GetConfig().GetIniFile(), "[App]\nEdition = " + edition))
        throw std::runtime_error("the edition was not set");
    WhenModal([](CWnd& login) { login.PostMessage(WM_COMMAND, IDOK); });
    if (!m_app.InitInstance() || !PumpUntil(IsSessionLive))
        throw std::runtime_error("the client did not start");
    Frame().ShowWindow(SW_RESTORE);
    // makes the frame higher, so that a page has as much room as without the trade bars
    constexpr int tradeBarsHeight = 280;
    Frame().MoveWindow(0, 0, 1600, 900 + (IsTradeLoginEdition() ? tradeBarsHeight : 0));
    Frame().SetForegroundWindow();
    PumpMessages();
}

CTestClient::~CTestClient()
{
    m_app.ExitInstance();
}

CMainFrame& CTestClient::Frame(int index) const
{
    return static_cast<CMainFrame&>(*CFrameMgr::Get()->GetFrameAt(index));
}

void CTestClient::Command(UINT id, int frame) const
{
    Frame(frame).SendMessage(WM_COMMAND, id);
    PumpMessages();
}

void CTestClient::Enter(cstr text) const
{
    Frame().SetFocus();
    // The "/" of a code comes from the keypad: the one beside the letters opens the menu of the page's active pane.
    const bool isSlashCode = text.starts_with('/');
    if (isSlashCode)
        PressKey(VK_DIVIDE);
    TypeText(text.Mid(isSlashCode));
    PressKey(VK_RETURN);
}

void CTestClient::SavePageAs(cstr name) const
{
    WhenModal([name = CString(name)](CWnd&) {
        TypeText(name);
        PressKey(VK_RETURN);
    });
    Command(PageCommand::SaveAs);
}
