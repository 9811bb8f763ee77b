/*
 * Reads and changes the trade services in the shared login state, where each service holds a list
 * of accounts. Calls that name a service go through one helper that looks it up and works on it
 * under the lock, so VELSAddTS must have registered the service first. Changes of status and
 * holdings are also posted as notices from inside that same locked step.
 */
#include "modules/login/TradeBoard.h"

#include "modules/login/LoginState.h"

namespace {

using TradeService = LoginState::TradeService;

// Calls `use` with the trade service, under the lock. An unknown service gives an empty result.
template <class Use>
auto WithService(cstr tsid, Use use)
{
    return TheLoginState().With([&](LoginState& state) {
        const auto found = state.tradeServices.find(tsid);
        using Answer = decltype(use(state, found->second));
        // Answer() is FALSE for the BOOL functions and an empty list for VELSGetTSAccounts.
        return found != state.tradeServices.end() ? use(state, found->second) : Answer();
    });
}

auto FindAccount(TradeService& service, cstr accountId, int kind)
{
    return std::ranges::find_if(service.accounts, [&](const VELS_ACCOUNTINFO& account) {
        return account.kind == kind && EqualsNoCase(account.accountId, accountId);
    });
}

}  // namespace

BOOL VELSAddTS(const VELS_TSINFO& service)
{
    if (service.tsid.empty())
        return FALSE;
    // try_emplace leaves a known service as it is, so adding it again keeps its accounts.
    TheLoginState().With([&](LoginState& state) { state.tradeServices.try_emplace(service.tsid); });
    return TRUE;
}

BOOL VELSAddTSAccount(cstr tsid, const VELS_ACCOUNTINFO& account)
{
    return WithService(tsid, [&](LoginState&, TradeService& service) {
        // Kind and ID together identify an account. A known one is replaced as a whole, holdings
        // included.
        if (const auto known = FindAccount(service, account.accountId, account.kind); known != service.accounts.end())
            *known = account;
        else
            service.accounts.push_back(account);
        return TRUE;
    });
}

BOOL VELSClearTSAccount(cstr tsid)
{
    return WithService(tsid, [](LoginState&, TradeService& service) {
        service.accounts.clear();
        return TRUE;
    });
}

std::vector<VELS_ACCOUNTINFO> VELSGetTSAccounts(cstr tsid)
{
    return WithService(tsid, [](LoginState&, const TradeService& service) { return service.accounts; });
}

BOOL VELSSetTSStatus(cstr tsid, BOOL isLoggedIn)
{
    return WithService(tsid, [&](LoginState& state, TradeService&) {
        state.Post({.kind = VelsNotify::TradeStatus, .tsid = tsid, .isLoggedIn = isLoggedIn != FALSE});
        return TRUE;
    });
}

BOOL VELSSetAccountHolding(cstr tsid, cstr accountId, int accountKind, cstr symbols)
{
    return WithService(tsid, [&](LoginState& state, TradeService& service) {
        const auto account = FindAccount(service, accountId, accountKind);
        if (account == service.accounts.end())
            return FALSE;
        // Stores the new text and compares the old one with it. The order counts: "A,B" after
        // "B,A" is a change.
        if (std::exchange(account->holdings, symbols) != symbols)
            state.Post(
                {.kind = VelsNotify::Holdings, .tsid = tsid, .accountId = accountId, .accountKind = accountKind});
        return TRUE;
    });
}
