#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

struct SystemMessage;
struct WarningDetail;

// QuoteLine goes on from the numbers of ConnState, since VelsCall::ConnectionState tells of both.
enum class QuoteLine { DataFlowing = 3, WaitingForData, NotConnected };

// ISessionHost: what the service managers need from the windows above them.
class ISessionHost {
public:
    virtual void OnConnStateChanged(int state) = 0;  // state of the login: a ConnState
    virtual void OnLineStateChanged(QuoteLine line) = 0;

    // Opens the login dialog. False when the user left it without logging in, and when it cannot open now.
    virtual bool RunLoginDialog() = 0;
    virtual bool IsLoginDialogShown() const = 0;
    virtual bool AskToLogOut() = 0;
    // Fetches the system data of a first login, and shows how far it has come. False: not all of them came.
    virtual bool RunFirstRefresh() { return false; }

    // These notices wait for no answer. A click on the first opens the login.
    virtual void ShowLoginPrompt(cstr reason) = 0;
    virtual void ShowNotice(cstr title, cstr text) = 0;
    // shows the announcement and keeps it for later
    virtual void TakeAnnouncement(const SystemMessage& announcement) = 0;
    virtual void ShowDelayWarning(const WarningDetail& warning) = 0;  // shows the warning, or takes it away
    // Shows a message box, once the running handler has returned.
    virtual void TellUser(cstr text) = 0;

    // The trade login is complete: what the user must see or answer now may open. After a relogin he is in the middle
    // of his work.
    virtual void OnTradeSessionStarted(int service, bool isRelogin) = 0;

    // The login module has a new list: VelsNotify::Version, Configuration or SystemMessages.
    virtual void OnLoginNews(int /*type*/) {}

    // Another client of the user has changed one of his lists in the cloud. Comes on any thread.
    virtual void OnCloudListChanged(cstr /*fileType*/) {}

    virtual void PostCommand(UINT id) = 0;

protected:
    ~ISessionHost() = default;
};
