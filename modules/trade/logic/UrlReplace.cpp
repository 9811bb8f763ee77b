/*
 * Builds the address of an account's web page: it checks the scheme and host first, then swaps
 * each placeholder for the URL-encoded account value, so a refused address gives an empty text
 * before any value is put in.
 */
#include "modules/trade/logic/UrlReplace.h"

#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Loopback.h"

namespace {

bool IsPrivate(cstr address)
{
    if (StartsWithNoCase(address, "https://"))
        return true;
    const CString rest = GetSubstringAfter(address, "://");
    const CString authority = rest.substr(0, rest.find_first_of("/?#"));
    return StartsWithNoCase(address, "http://") && IsLoopbackHost(authority);
}

}  // namespace

CString CUrlReplace::UrlReplace(const AccInfo& account, CString address, cstr parameter)
{
    if (!IsPrivate(address))
        return {};
    const std::pair<const char*, CString> values[] = {
        {"[UID]", account.uid},
        {"[ACCOUNT]", account.accountId},
        {"[BRANCH]", GetSubstringBefore(account.accountId, "-")},
        {"[NUMBER]", GetSubstringAfter(account.accountId, "-")},
        {"[KIND]", std::to_string(account.kind)},
        {"[PARAM]", parameter},
    };
    for (const auto& [placeholder, value] : values)
        address.Replace(placeholder, UrlEncode(value));
    return address;
}
