/*
 * Logs the demo user in for the length of a test and passes events on to m_stocks: quote events
 * through m_onEvent, login events through WindowProc.
 */
#include "market/testing/TestMarket.h"

#include "modules/login/Login.h"
#include "platform/testing/WindowTesting.h"

CTestMarket::CTestMarket(cstr settings)
    : CPausedMarket(settings)
{
    VELSInitData2();
    VELSPInit(m_hWnd);
    m_stocks.Init(nullptr);
    m_onEvent = [this](const NyDNotify& notice) {
        m_stocks.SendMessage(WM_QUOTE_EVENT, notice.event, ToParam(&notice));
    };
    m_onEvent({.event = NyDEvent::SystemStatus, .detail = StatusDetail{LineStatus::Connected}});

    const DemoLogin demo = VELSGetDemoLogin().value();
    if (!VELSLogin(m_hWnd, demo.user, demo.password) || !PumpUntil([this] { return m_isLoggedIn; }))
        throw std::runtime_error("the demo user could not log in");
    VELSCall("", -1, VelsCall::ConnectionState, std::to_string(ConnState::In));
    PumpMessages();
}

CTestMarket::~CTestMarket()
{
    // Cleared first, so that no quote event is passed to m_stocks during the shutdown.
    m_onEvent = nullptr;
    VELSLogout(HWND());
    VELSPFini();
    VELSFiniData();
}

LRESULT CTestMarket::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != WM_LOGIN_EVENT)
        return CPausedMarket::WindowProc(message, wParam, lParam);
    const bool isResult = wParam == VelsNotify::Connection;
    // For a connection event lParam is the result code itself; for the others VELSGetNotify turns
    // it into the notice.
    const VELS_NOTIFY notice =
        isResult ? VELS_NOTIFY{VelsNotify::Connection, static_cast<int>(lParam)} : VELSGetNotify(lParam);
    // The constructor pumps messages until this flag is set, and throws if that does not happen.
    if (isResult)
        m_isLoggedIn = notice.code == VelsResult::Accepted;
    return m_stocks.SendMessage(WM_LOGIN_EVENT, wParam, ToParam(&notice));
}
