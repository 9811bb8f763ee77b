/*
 * Holds the one state of the module behind a lock, hands notices to the window and replaces the
 * grant after a login.
 */
#include "modules/login/LoginState.h"

BOOL LoginState::Post(VELS_NOTIFY notice)
{
    // Read before the notice is moved away in the next statement.
    const int kind = notice.kind;
    return window && PostMessage(window, WM_LOGIN_EVENT, kind, notices.Add(std::move(notice)));
}

void LoginState::TakeOver(LoginGrant next)
{
    using namespace LoginItem;
    // Moves the entries over without copying. An item that was not set gives an empty node, which
    // insert ignores; a value already in `next` wins.
    for (const int item : {AutoTrade, ReportFlags, ReportKinds, ReportLight, ReportSound, SelfClosingPopups})
        next.items.insert(grant.items.extract({item, ""}));
    grant = std::move(next);
}

Guarded<LoginState>& TheLoginState()
{
    static Guarded<LoginState> state;
    return state;
}

std::shared_ptr<ILoginServer> TheLoginServer()
{
    return TheLoginState().With([](const LoginState& state) { return state.server; });
}
