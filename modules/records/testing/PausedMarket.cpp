/*
 * Starts an embedded market, connects this window to it and steers it with text commands. Events
 * arrive as window messages, which WindowProc passes to m_onEvent.
 */
#include "modules/records/testing/PausedMarket.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/testing/Visitor.h"
#include "platform/windows/MessageLoop.h"
#include "simulator/host/EmbeddedServices.h"

CPausedMarket::CPausedMarket(cstr settings)
    : m_services(
        CEmbeddedServices::Start({.settings = fmt::format("Speed = 0\nClock = {}-100000\n{}", TODAY, settings)}))
{
    // The window must exist first, because NyDSInit is given its handle.
    CreateMessageWindow();
    NyDInitData();
    NyDSInit(m_hWnd);
    ConnectAsVisitor(*m_services);
    Do("pause");
}

CPausedMarket::~CPausedMarket()
{
    NyDRTDisconnect();
    NyDSFini();
    NyDFiniData();
}

void CPausedMarket::Do(cstr command)
{
    if (const std::string answer = m_services->Do(command); !answer.starts_with("ok"))
        throw std::runtime_error(command + ": " + answer);
    // Handles the messages that the command has caused, so that m_onEvent has run for them when Do
    // returns.
    PumpMessages();
}

LRESULT CPausedMarket::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != WM_QUOTE_EVENT)
        return CWnd::WindowProc(message, wParam, lParam);
    if (const NyDNotify notice = NyDGetNotify(lParam); notice.event == wParam && m_onEvent)
        m_onEvent(notice);
    return 0;
}
