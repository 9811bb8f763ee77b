#include "modules/common/URLRespStrUtil.h"

#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Result.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/MessageLoop.h"

#include <curl/curl.h>
#include <thread>

namespace {

constexpr long TIME_LIMIT_SECS = 10;
constexpr long MAX_REDIRECTS = 5;
constexpr long HTTP_FIRST_REDIRECT = 300;
constexpr std::size_t MAX_REPLY_BYTES = 16 << 20;

std::size_t AppendToReply(const char* bytes, std::size_t, std::size_t count, CString* reply)
{
    reply->append(bytes, count);
    return reply->size() <= MAX_REPLY_BYTES ? count : 0;
}

int IsAbandoned(const std::stop_token* stop, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    return stop->stop_requested();
}

Result<CString> Fetch(cstr url, cstr sessionKey, const std::stop_token& stop)
{
    CURL* const request = curl_easy_init();
    curl_slist* const headers =
        sessionKey.empty() ? nullptr : curl_slist_append(nullptr, ("NyD-COOKIE: " + sessionKey).c_str());
    const ScopeExit release([&] {
        curl_easy_cleanup(request);
        curl_slist_free_all(headers);
    });

    CString reply;
    curl_easy_setopt(request, CURLOPT_URL, url.c_str());
    curl_easy_setopt(request, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(request, CURLOPT_FOLLOWLOCATION, long{sessionKey.empty()});  // the key would be taken along
    curl_easy_setopt(request, CURLOPT_MAXREDIRS, MAX_REDIRECTS);
    curl_easy_setopt(request, CURLOPT_TIMEOUT, TIME_LIMIT_SECS);
    curl_easy_setopt(request, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, AppendToReply);
    curl_easy_setopt(request, CURLOPT_WRITEDATA, &reply);
    curl_easy_setopt(request, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(request, CURLOPT_XFERINFOFUNCTION, IsAbandoned);
    curl_easy_setopt(request, CURLOPT_XFERINFODATA, &stop);
    if (const CURLcode failure = curl_easy_perform(request))
        return Error{0, curl_easy_strerror(failure)};

    long status = 0;
    curl_easy_getinfo(request, CURLINFO_RESPONSE_CODE, &status);
    if (status >= HTTP_FIRST_REDIRECT)
        return Error{0, fmt::format("HTTP status {}", status)};
    return reply;
}

Result<CString> FetchOnWorker(cstr url, cstr sessionKey)
{
    const auto answer = std::make_shared<std::optional<Result<CString>>>();  // the main thread's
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

// The "/" keeps out "host.elsewhere" and "host@elsewhere".
bool CURLRespStrUtil::MayGetKey(cstr url)
{
    return std::ranges::any_of(s_keyHosts, [&](cstr host) {
        return !host.empty() && StartsWithNoCase(GetSubstringBefore(url, "?") + '/', "https://" + host + '/');
    });
}
