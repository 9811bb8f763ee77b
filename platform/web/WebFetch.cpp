#include "platform/web/WebFetch.h"

#include "platform/core/Loopback.h"
#include "platform/core/Transfer.h"
#include "platform/drawing/internal/QtBridge.h"

namespace {

constexpr long MOST_SILENT_SECONDS = 15;
constexpr int HTTP_FIRST_REDIRECT = 300, HTTP_FIRST_REPEAT_THERE = 307;

Error ErrorOf(CURLcode failure)
{
    static const std::map<CURLcode, UINT> textIds{
        {CURLE_COULDNT_CONNECT, WebFailure::NotConnected},
        {CURLE_COULDNT_RESOLVE_HOST, WebFailure::ServerNotFound},
        {CURLE_OPERATION_TIMEDOUT, WebFailure::ServerSilent},
        {CURLE_GOT_NOTHING, WebFailure::ServerSilent},
        {CURLE_PEER_FAILED_VERIFICATION, WebFailure::NotCertified},
    };
    return {textIds.contains(failure) ? textIds.at(failure) : 0, curl_easy_strerror(failure)};
}

// Sends a request and returns the server's reply.
Result<WebReply> AskOnce(const WebRequest& request, std::size_t maxBytes, const WebFileSink* sink,
                         const std::stop_token& stop)
{
    if (!IsWebUrl(request.url))
        return Error{0, "not a web address"};
    HeaderList headers;
    for (cstr line : Split(request.headers, '\n'))
        headers.reset(curl_slist_append(headers.release(), Trimmed(line).c_str()));
    const Owned<CURL, curl_easy_cleanup> owned(curl_easy_init());
    CURL* const transfer = owned.get();
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer, option, value); };
    // As OriginOf has read it: the library might read another server out of the same letters.
    set(CURLOPT_URL, FromQt(QUrl(ToQt(request.url))).c_str());
    set(CURLOPT_HTTPHEADER, headers.get());
    // Asks for a file as it is, not compressed, since a range counts the bytes of the file itself.
    set(CURLOPT_ACCEPT_ENCODING, sink ? nullptr : "");
    set(sink ? CURLOPT_CONNECTTIMEOUT : CURLOPT_TIMEOUT, static_cast<long>(request.timeLimit.count()));
    set(CURLOPT_LOW_SPEED_LIMIT, sink ? 1L : 0L);
    set(CURLOPT_LOW_SPEED_TIME, MOST_SILENT_SECONDS);
    set(CURLOPT_FILETIME, 1L);
    if (IsLoopbackUrl(request.url))
        set(CURLOPT_NOPROXY, "*");
    if (request.postData) {
        set(CURLOPT_POSTFIELDSIZE, static_cast<long>(request.postData->size()));
        set(CURLOPT_POSTFIELDS, request.postData->data());
        if (request.puts)
            set(CURLOPT_CUSTOMREQUEST, "PUT");
    }

    WebReply reply{request};
    // Takes each piece of the answer, and an empty one at its end. False ends the transfer.
    const std::function<bool(std::string_view)> take = [&](std::string_view piece) {
        curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &reply.status);
        curl_easy_getinfo(transfer, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &reply.length);
        curl_easy_getinfo(transfer, CURLINFO_FILETIME_T, &reply.fileTime);
        if (sink && reply.status < HTTP_FIRST_REDIRECT)
            return (*sink)(reply, piece);
        reply.body += piece;
        return reply.body.size() <= maxBytes;
    };
    const auto pass = +[](const char* bytes, std::size_t, std::size_t count, decltype(&take) taker) {
        return (*taker)({bytes, count}) ? count : CURL_WRITEFUNC_ERROR;
    };
    set(CURLOPT_WRITEFUNCTION, pass);
    set(CURLOPT_WRITEDATA, &take);
    if (const CURLcode failure = PerformTransfer(transfer, stop))
        return reply.body.size() > maxBytes ? Error{0, "too large"} : ErrorOf(failure);
    if (!take({}))  // an empty file has had no piece yet
        return Error{0, "refused"};
    const char *contentType = nullptr, *location = nullptr;
    curl_easy_getinfo(transfer, CURLINFO_CONTENT_TYPE, &contentType);
    curl_easy_getinfo(transfer, CURLINFO_REDIRECT_URL, &location);
    reply.contentType = contentType;
    reply.location = location;
    if (curl_header* eTag = nullptr; curl_easy_header(transfer, "ETag", 0, CURLH_HEADER, -1, &eTag) == CURLHE_OK)
        reply.eTag = eTag->value;
    // A server that compresses its answers weakens the name of the content: W/"1". If-Match accepts no weak name.
    if (reply.eTag.starts_with("W/"))
        reply.eTag.erase(0, 2);
    return std::move(reply);
}

}  // namespace

WebRequest WebRequest::LeadingTo(cstr otherUrl) const
{
    const bool isSameServer = IsSameServer(url, otherUrl);
    return {.url = otherUrl,
            .headers = isSameServer ? headers : CString(),
            .timeLimit = timeLimit,
            .takesAnyStatus = isSameServer && takesAnyStatus};
}

CString OriginOf(cstr url)
{
    QUrl server(ToQt(url));
    const bool isSecure = server.scheme() == "https";
    if (server.host().isEmpty() || (!isSecure && server.scheme() != "http"))
        return {};
    server.setPort(server.port(isSecure ? 443 : 80));
    return FromQt(server.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment));
}

CString HostOf(cstr url)
{
    return FromQt(QUrl(ToQt(OriginOf(url))).host(QUrl::FullyEncoded));
}

bool IsSameServer(cstr url, cstr otherUrl)
{
    return IsWebUrl(url) && OriginOf(url) == OriginOf(otherUrl);
}

bool IsWebUrl(cstr url)
{
    return !OriginOf(url).empty();
}

bool IsLoopbackUrl(cstr url)
{
    return IsLoopbackHost(FromQt(QUrl(ToQt(OriginOf(url))).authority()));
}

// Follows redirections itself, because the library would send our headers to any server.
Result<WebReply> FetchFromWeb(WebRequest request, std::size_t maxBytes, std::stop_token stop, const WebFileSink* sink)
{
    for (int redirects = 0; redirects <= WebRequest::MAX_REDIRECTS; ++redirects) {
        Result<WebReply> reply = AskOnce(request, maxBytes, sink, stop);
        if (!reply || reply->status < HTTP_FIRST_REDIRECT || (request.takesAnyStatus && reply->location.empty()))
            return reply;
        cstr location = reply->location;
        const bool isRepeated = reply->status >= HTTP_FIRST_REPEAT_THERE && IsSameServer(request.url, location);
        // The page to which an upload is redirected says nothing about it.
        if (location.empty() || (request.puts && !isRepeated))
            return Error{0, fmt::format("HTTP status {}", reply->status)};
        if (isRepeated)
            request.url = location;
        else
            request = request.LeadingTo(location);
    }
    return Error{0, "too many redirections"};
}
