/*
 * Builds the proofs by which web pages and services learn which user asks. Both ways look up the
 * service by its id, take its active user, and make a digest or a signature from that user's
 * authKey and the server's time. Without a service or an active user there is no key, so the login
 * fails and the ticket stays unsigned.
 */
#include "trade/web/TradeWebLogin.h"

#include "app/FrameMgrInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/NetUtil.h"
#include "protocol/envelope/Envelope.h"
#include "protocol/envelope/PageTicket.h"
#include "services/VelcMgr.h"
#include "services/accounts/TradeSvcAccount.h"

bool IsPrivateAddress(cstr url)
{
    return OriginOf(url).starts_with("https://") || IsLoopbackUrl(url);
}

std::optional<std::string> MakeTradeWebLogin(cstr tsid, CString& headers, cstr message, cstr actingUid)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(tsid);
    const CUserAcc* user = service ? service->FindUserAcc(service->GetActiveUID()) : nullptr;
    if (!user)
        return std::nullopt;
    // One reading of the clock serves the form, the digest and the encryption, so that they agree
    // on the time.
    const CTime now = GetFrameMgr()->GetServerTime();
    const CString time = now.Format("%Y%m%d%H%M%S");
    Ts::Envelope form{fmt::format("time={}&pwd={}", time, EncryptMD5(user->authKey + time + message + actingUid))};
    Ts::Encipher(form, now);
    headers = service->GetHttpHeaders({}, actingUid);
    for (const auto& [name, value] : form.headers)
        headers += fmt::format("{}: {}\r\n", name, value);
    return form.bytes;
}

std::optional<std::string> MakeTradeWebLoginToken(CString& headers, cstr activeUid)
{
    return MakeTradeWebLogin(DealMgr()->GetActServiceTSID(), headers, GetVelcMgr().session.GetSnapshot().user,
                             activeUid);
}

CString AddWebTicket(cstr address, cstr tsid, int item)
{
    const CTradeSvcAccount* service = CTradeSvcAccountVector::FindService(tsid);
    const CUserAcc* user = service ? service->FindUserAcc(service->GetActiveUID()) : nullptr;
    // A ticket for the login item names no user, but it is still signed if there is an active user
    // and the address is private.
    const bool isNamed = user && item != Ts::PageTicket::loginItem;
    Ts::PageTicket ticket{.user = isNamed ? user->uid : CString(), .item = std::to_string(item)};
    CString signature;
    if (user && IsPrivateAddress(address)) {
        ticket.mainUser = isNamed ? service->GetMainUID() : CString();
        ticket.service = tsid;
        ticket.time = std::to_string(GetFrameMgr()->GetServerTime().GetTime());
        signature = ticket.Sign(user->authKey);
    }
    // The address must not have a query of its own yet, since "?" is put behind it in every case.
    return fmt::format("{}?a={}&b={}&c={}&d={}&e={}&item={}", address, UrlEncode(ticket.user),
                       UrlEncode(ticket.mainUser), UrlEncode(ticket.service), ticket.time, signature, ticket.item);
}
