#pragma once

#include "platform/dialogs/Dialog.h"
#include "platform/system/MessageSocket.h"
#include "protocol/companion/CompanionMessage.h"

// CompanionLaunch: what the client hands over when it starts the companion.
struct CompanionLaunch {
    static std::optional<CompanionLaunch> Read(std::string_view json);

    CString user, key, applicationId;
    CString action;  // the command for which the client has started the companion, such as "execk?AAPL.US"
};

// The companion's only window. The program ends with it.
class CCompanionDlg : public CDialog {
public:
    explicit CCompanionDlg(CompanionLaunch launch);

    bool IsFirst() const { return !m_receiver.IsNameTaken(); }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override { DestroyWindow(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_CLIENT_MESSAGE = WM_USER + 1;  // message with a text that the client has sent

    // Handlers of the window's messages
    void OnClientMessage(std::unique_ptr<CString> text);
    void OnTimer();
    void OnOrder(UINT button);
    void OnAskForLists();

    void ShowSymbol(cstr action, cstr symbol);
    void ShowList(const CompanionMessage& list);
    void Send(const char* action, std::map<CString, CString> params);

    const CompanionLaunch m_launch;
    CMessageReceiver m_receiver;
};
