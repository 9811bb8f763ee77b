#include "platform/web/WebFetch.h"

#include "platform/core/Loopback.h"
#include "platform/core/Transfer.h"
#include "platform/drawing/internal/QtBridge.h"

namespace {

constexpr long MOST_SILENT_SECONDS = 15;
constexpr long HTTP_PARTIAL = 206, HTTP_FIRST_REDIRECT = 300, HTTP_FIRST_REPEAT_THERE = 307;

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

HeaderList ListHeaders(CString lines)
{
    std::ranges::replace(lines, '\r', '\n');
    curl_slist* list = nullptr;
    for (cstr line : Split(lines, '\n'))
        list = curl_slist_append(list, line.c_str());
    return HeaderList(list);
}

struct Answer {
    std::size_t maxBytes;
    const WebFileSink* sink;  // gets the data of a successful answer, in place of the reply's body
    CURL* transfer;
    WebReply reply;
};

// What the library knows of a transfer: a number or a text.
template <class T>
T Info(CURL* transfer, CURLINFO which)
{
    T value{};
    curl_easy_getinfo(transfer, which, &value);
    return value;
}

// Takes each piece of an answer, and an empty one at its end.
std::size_t TakePiece(const char* bytes, std::size_t, std::size_t count, Answer* answer)
{
    WebReply& reply = answer->reply;
    reply.status = Info<long>(answer->transfer, CURLINFO_RESPONSE_CODE);
    if (answer->sink && reply.status < HTTP_FIRST_REDIRECT) {
        const WebFileHead head{reply.status == HTTP_PARTIAL,
                               Info<curl_off_t>(answer->transfer, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T),
                               Info<curl_off_t>(answer->transfer, CURLINFO_FILETIME_T)};
        return (*answer->sink)(head, {bytes, count}) ? count : CURL_WRITEFUNC_ERROR;
    }
    reply.body.append(bytes, count);
    return reply.body.size() <= answer->maxBytes ? count : CURL_WRITEFUNC_ERROR;
}

// Sends a request and returns the server's reply. `location` gets the address to which the server redirects it, if any.
Result<WebReply> AskOnce(const WebRequest& request, std::size_t maxBytes, const WebFileSink* sink,
                         const std::stop_token& stop, CString& location)
{
    if (!IsWebUrl(request.url))
        return Error{0, "not a web address"};
    const HeaderList headers = ListHeaders(request.headers);
    const Owned<CURL, curl_easy_cleanup> owned(curl_easy_init());
    CURL* const transfer = owned.get();
    Answer answer{maxBytes, sink, transfer, {request}};
    WebReply& reply = answer.reply;
    // As OriginOf has read it: the library might read another server out of the same letters.
    curl_easy_setopt(transfer, CURLOPT_URL, FromQt(QUrl(ToQt(request.url))).c_str());
    curl_easy_setopt(transfer, CURLOPT_HTTPHEADER, headers.get());
    // Asks for a file as it is, not compressed, since a range counts the bytes of the file itself.
    curl_easy_setopt(transfer, CURLOPT_ACCEPT_ENCODING, sink ? nullptr : "");
    curl_easy_setopt(transfer, sink ? CURLOPT_CONNECTTIMEOUT : CURLOPT_TIMEOUT,
                     static_cast<long>(request.timeLimit.count()));
    curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_LIMIT, sink ? 1L : 0L);
    curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_TIME, MOST_SILENT_SECONDS);
    curl_easy_setopt(transfer, CURLOPT_FILETIME, 1L);
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);  // don't wait for a slow name look-up
    curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, TakePiece);
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &answer);
    if (IsLoopbackUrl(request.url))
        curl_easy_setopt(transfer, CURLOPT_NOPROXY, "*");
    if (request.postData) {
        curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE, static_cast<long>(request.postData->size()));
        curl_easy_setopt(transfer, CURLOPT_POSTFIELDS, request.postData->data());
        if (request.puts)
            curl_easy_setopt(transfer, CURLOPT_CUSTOMREQUEST, "PUT");
    }
    if (const CURLcode failure = PerformTransfer(transfer, stop))
        return reply.body.size() > maxBytes ? Error{0, "too large"} : ErrorOf(failure);

    if (TakePiece("", 1, 0, &answer) == CURL_WRITEFUNC_ERROR)  // an empty file has had no piece yet
        return Error{0, "refused"};
    reply.contentType = Info<const char*>(transfer, CURLINFO_CONTENT_TYPE);
    location = Info<const char*>(transfer, CURLINFO_REDIRECT_URL);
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
        CString location;
        Result<WebReply> reply = AskOnce(request, maxBytes, sink, stop, location);
        if (!reply || reply->status < HTTP_FIRST_REDIRECT || (request.takesAnyStatus && location.empty()))
            return reply;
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
