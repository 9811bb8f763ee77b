#include "modules/common/URLRespStrUtil.h"

#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/web/WebFetch.h"
#include "platform/windows/MessageLoop.h"

#include <thread>

namespace {

constexpr std::chrono::seconds TIME_LIMIT{10};
constexpr std::size_t MAX_REPLY_BYTES = 16 << 20;

Result<CString> Fetch(cstr url, cstr sessionKey, const std::stop_token& stop)
{
    const CString headers = sessionKey.empty() ? CString() : CString("NyD-COOKIE: " + sessionKey);
    const auto reply = FetchFromWeb({.url = url, .headers = headers, .timeLimit = TIME_LIMIT}, MAX_REPLY_BYTES, stop);
    if (!reply)
        return reply.error();
    return CString(reply->body);
}

Result<CString> FetchOnWorker(cstr url, cstr sessionKey)
{
    // PostCall stores the answer on the main thread, which also reads it. So `answer` needs no lock.
    const auto answer = std::make_shared<std::optional<Result<CString>>>();
    const std::jthread worker(
        [=](std::stop_token stop) { PostCall([answer, reply = Fetch(url, sessionKey, stop)] { *answer = reply; }); });
    RunLoopUntil([&] { return answer->has_value(); });
    return answer->value_or(Error{0, "the program is ending"});
}

}  // namespace

CString CURLRespStrUtil::GetRespStr(cstr url, CString& error, cstr sessionKey)
{
    Result<CString> reply = CString();
    if (!IsValidUrl(url))
        reply = Error{0, "not a web address"};
    else if (!sessionKey.empty() && (!MayGetKey(url) || sessionKey.FindOneOf("\r\n") >= 0))
        reply = Error{0, "the session key is not sent there"};
    else
        reply = FetchOnWorker(url, sessionKey);
    error = reply ? CString() : reply.error().detail;
    return reply.value_or({});
}

// True when the session key may be sent to `url`. Compares with a "/" after the host, so that "host.elsewhere" and
// "host@elsewhere" get no key.
bool CURLRespStrUtil::MayGetKey(cstr url)
{
    // Sends the key over plain http only to a server on this machine: elsewhere others could read it on its way.
    const CString scheme = IsLoopbackUrl(url) ? "http://" : "https://";
    return std::ranges::any_of(s_keyHosts, [&](cstr host) {
        return !host.empty() && StartsWithNoCase(GetSubstringBefore(url, "?") + '/', scheme + host + '/');
    });
}
