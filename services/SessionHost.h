#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

struct SystemMessage;
struct WarningDetail;

// QuoteLine: the state of the connection for quotes. The numbers go on after those of ConnState, since
// VelsCall::ConnectionState reports both.
enum class QuoteLine { DataFlowing = 3, WaitingForData, NotConnected };

// ISessionHost: the functions of the program's windows that the service managers call, such as opening the login
// dialog.
class ISessionHost {
public:
    virtual void OnConnStateChanged(int state) = 0;  // Called when the user logs in or out. `state` is a ConnState
    virtual void OnLineStateChanged(QuoteLine line) = 0;

    // Opens the login dialog. False if the user closes it without a login, or if it cannot open now.
    virtual bool RunLoginDialog() = 0;
    virtual bool IsLoginDialogShown() const = 0;
    virtual bool AskToLogOut() = 0;
    // Called before the user logs out himself, but not when a server ends his session.
    virtual void OnUserLeaves() {}
    // Fetches the system data at the first login, and shows the progress. False if some of them are missing.
    virtual bool RunFirstRefresh() { return false; }

    // ShowLoginPrompt tells the user why he is logged out, with a link that opens the login dialog. Neither this nor
    // the next four wait for him.
    virtual void ShowLoginPrompt(cstr reason) = 0;
    virtual void ShowNotice(cstr title, cstr text) = 0;  // shows nothing if the user has switched notices off
    virtual void ShowLineNotice(cstr text) = 0;          // as ShowNotice, but only until quotes come again
    virtual void ShowWarning(cstr text) = 0;             // adds the text to a notice that stays until he closes it
    // Shows what has stopped until a call with an empty text says that it goes on, or the user closes the notice.
    virtual void ShowPause(cstr /*text*/) {}
    // puts the announcements on the message board, and shows them unless the user has switched this off
    virtual void TakeAnnouncements(const std::vector<SystemMessage>& announcements) = 0;
    // Shows the warning, or removes it when the delay has ended.
    virtual void ShowDelayWarning(const WarningDetail& warning) = 0;
    // Shows a message box as soon as the running message handler has returned.
    virtual void TellUser(cstr text) = 0;

    // Called when the trade login is complete. With `isRelogin` the user is in the middle of his work, and no window
    // may disturb him.
    virtual void OnTradeSessionStarted(int service, bool isRelogin) = 0;

    // Called when the login module has new data. `type` is VelsNotify::Version, Configuration or SystemMessages.
    virtual void OnLoginNews(int /*type*/) {}

    // Called on any thread when another client of the user has changed one of his lists in the cloud.
    virtual void OnCloudListChanged(cstr /*fileType*/) {}

    virtual void PostCommand(UINT id) = 0;

protected:
    ~ISessionHost() = default;
};
