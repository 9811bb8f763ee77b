#pragma once

#include "platform/windows/Wnd.h"
#include "trade/accounts/CertificateChecks.h"

class CMenu;

// CTradeSessionUI: the user interface of a trade session, except its login dialog: the steps after a login, and the
// commands for IDs and accounts. Owned by the application manager, which passes it these commands.
class CTradeSessionUI : public CWnd {
public:
    explicit CTradeSessionUI(std::function<CWnd*()> dialogOwner);

    // Adjusts a menu that is about to open. The sub-menu for the ID set-up lists the IDs of the active service, to
    // choose the active one; it is hidden unless the broker allows several.
    static void AdjustMenu(CMenu& menu);

    // Starts the steps after a login. They begin when the running message handler has returned and the login dialog is
    // closed.
    void OnSessionStarted(int service, bool isRelogin);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnIdSetup();
    void OnMultiAccount();
    void OnOtherAccount(UINT command);
    void OnFuturesPasswordPage();
    void OnLoginId(UINT command);
    void OnUpdateLoginId(CCmdUI* item);
    void OnUpdateNeedsLogin(CCmdUI* item);
    void OnUpdateIdSetup(CCmdUI* item);
    void OnUpdateFuturesPasswordPage(CCmdUI* item);

    void SwitchActiveUID(cstr tsid, CString uid);  // asks for the password first if the ID is logged out
    void RunStepsAfterLogin(int service, bool isRelogin, bool hasNews);
    void FetchTradeData(bool isUnseen);
    void CheckFirstLoginAccounts(int service);
    bool DropFurtherIdsAtFirstLogin(int service);
    CWnd* Owner() const;

    const std::function<CWnd*()> m_dialogOwner;
    CCertificateChecks m_certificates;
    bool m_isAskingAfterLogin = false;
};
