#include "services/MgrAlert.h"

#include "app/UserValues.h"
#include "modules/alerts/AlertData.h"
#include "modules/alerts/AlertMessages.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"

const MessageMap CMgrAlert::s_messages{&CWnd::s_messages, {{WM_ALERT, &CMgrAlert::OnAlert}}};

void CMgrAlert::TermPre()
{
    FinitKeloSymbolAlertData();
}

void CMgrAlert::OnLoggedIn(cstr user)
{
    InitKeloSymbolAlertData();
    if (std::exchange(m_user, user) != user)
        LogoutKeloSymbolAlertData();
}

void CMgrAlert::OnServerDate(int date)
{
    if (const int before = std::exchange(m_date, date); before != 0 && before != date && GetIKeloSymbolAlertData())
        GetIKeloSymbolAlertData()->NewDay();
}

void CMgrAlert::OnServerMessage(MessageKind kind, cstr data)
{
    if (auto alert = kind == MessageKind::AlertRecord ? ReadAlertRecord(data) : ReadPushedAlert(data))
        PostOwned(m_hWnd, WM_ALERT, *std::move(alert));
}

void CMgrAlert::OnAlert(std::unique_ptr<KeloSymbolAlertCenterDataItem> alert)
{
    const SharedAttr symbol = NyDGetBaseAttr(alert->symbol);
    if (!symbol || !IsExchAuthorized(symbol->exchange) || !GetIKeloSymbolAlertData())
        return;
    OnServerDate(NyDGetServerDate());
    GetIKeloSymbolAlertData()->AddRecord(std::move(*alert));
}
