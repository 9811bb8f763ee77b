/*
 * Sends one request with libcurl and collects the answer. Post splits off a socket file, checks
 * the address, sets the options and runs the transfer, during which the callbacks of Transfer fill
 * one HttpOutcome through the pointer given to them. A failure before the transfer returns an
 * outcome whose mayHaveLeft is still false, so a caller can tell a request that was not sent from
 * one whose fate is open.
 */
#include "tsplugin/core/HttpReq.h"

#include "platform/core/Loopback.h"
#include "platform/core/Transfer.h"

namespace Ts {
namespace {

// Limit for all header lines of an answer together. OnHeader ends the transfer beyond it.
constexpr std::size_t mostHeaderBytes = 256 << 10;
// Stands in for a time-out of zero or less, since libcurl takes 0 as no limit.
constexpr int longestTimeOutSecs = 600;

using OwnedUrl = Owned<CURLU, curl_url_cleanup>;

CString PartOf(CURLU* url, CURLUPart part)
{
    char* text = nullptr;
    curl_url_get(url, part, &text, 0);
    // libcurl allocates the text, so it must be released with curl_free.
    return Owned<char, curl_free>(text).get();
}

bool IsLoopback(CURLU* url)
{
    return IsLoopbackHost(PartOf(url, CURLUPART_HOST));
}

// Splits the address of a server that listens at a socket file of this machine: "http://unix:FILE:/PAGE".
std::pair<CString, CString> SplitSocketFile(cstr url)
{
    constexpr std::string_view start = "http://unix:";
    const std::size_t end = url.rfind(":/");
    if (!url.starts_with(start) || end <= start.size())
        return {{}, url};
    return {url.substr(start.size(), end - start.size()), "http://localhost" + url.substr(end + 1)};
}

// Parses the address `text`. Null if secrets must not be sent there.
OwnedUrl SafeUrl(cstr text)
{
    OwnedUrl url(curl_url());
    // The flag makes libcurl refuse an address that contains a user name.
    if (!url || curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_DISALLOW_USER) != CURLUE_OK)
        return nullptr;
    if (PartOf(url.get(), CURLUPART_SCHEME) == "http" && PartOf(url.get(), CURLUPART_PORT) == "443")
        curl_url_set(url.get(), CURLUPART_SCHEME, "https", 0);
    const CString scheme = PartOf(url.get(), CURLUPART_SCHEME);
    return scheme == "https" || (scheme == "http" && IsLoopback(url.get())) ? std::move(url) : nullptr;
}

HeaderList HeaderLines(const Envelope& request)
{
    // Sends no header "Expect": a server could use it to make the library send the request again.
    HeaderList lines(curl_slist_append(nullptr, "Expect:"));
    // curl_slist_append copies the line, so the temporary string may go.
    for (const auto& [name, value] : request.headers)
        curl_slist_append(lines.get(), (name + ": " + value).c_str());
    return lines;
}

// The state of one transfer. libcurl gets its address as the user pointer of the callbacks, so the
// object must stay in place until the transfer has ended.
struct Transfer {
    HttpOutcome outcome;
    std::size_t headerBytes = 0;

    static int OnConnected(Transfer* transfer, char*, char*, int, int)
    {
        // Called before each transfer. A second one is stopped, since the broker may already have got the order.
        return std::exchange(transfer->outcome.mayHaveLeft, true) ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
    }

    static std::size_t OnHeader(char* bytes, std::size_t, std::size_t count, Transfer* transfer) noexcept
    {
        const std::string_view line(bytes, count);
        // Lines without a colon, such as the status line, are skipped. Of several headers with the
        // same name the first is kept.
        if (const std::size_t colon = line.find(':'); colon != line.npos)
            transfer->outcome.answer.headers.try_emplace(line.substr(0, colon), Trimmed(line.substr(colon + 1)));
        // Any result other than `count` makes libcurl end the transfer with an error.
        return (transfer->headerBytes += count) <= mostHeaderBytes ? count : 0;
    }

    static std::size_t OnBody(char* bytes, std::size_t, std::size_t count, Transfer* transfer) noexcept
    try {
        return transfer->outcome.answer.bytes.append(bytes, count).size() <= mostAnswerBytes ? count : 0;
    } catch (const std::bad_alloc&) {
        // An exception must not pass through the C code of libcurl, so lack of memory ends the
        // transfer like an answer that is too long.
        return 0;
    }
};

void SetProxy(CURL* curl, const Proxy& proxy)
{
    // libcurl then keeps its default, which takes a proxy from the environment variables.
    if (proxy.server.empty())
        return;
    CString bypass = proxy.bypass;
    // The settings separate hosts by semicolons, but CURLOPT_NOPROXY expects commas.
    bypass.Replace(';', ',');
    curl_easy_setopt(curl, CURLOPT_PROXY, proxy.server.c_str());
    curl_easy_setopt(curl, CURLOPT_NOPROXY, bypass.c_str());
    if (!proxy.user.empty()) {
        curl_easy_setopt(curl, CURLOPT_PROXYUSERNAME, proxy.user.c_str());
        curl_easy_setopt(curl, CURLOPT_PROXYPASSWORD, proxy.password.c_str());
    }
}

}  // namespace

HttpOutcome CHttpReq::Post(cstr url, const Envelope& request, const Proxy& proxy, int timeOutSecs, std::stop_token stop)
{
    // Runs once, at the first call, even if several threads arrive together. Later calls see the
    // same result.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    const auto [socketFile, plainUrl] = SplitSocketFile(url);
    const OwnedUrl address = SafeUrl(plainUrl);
    const HeaderList headers = HeaderLines(request);
    if (!address)
        return {.isAddressRefused = true, .networkError = CURLE_UNSUPPORTED_PROTOCOL};
    const Owned<CURL, curl_easy_cleanup> owned(started == CURLE_OK && headers ? curl_easy_init() : nullptr);
    CURL* const curl = owned.get();
    if (!curl)
        return {.networkError = CURLE_FAILED_INIT};

    Transfer transfer;
    const auto set = [&](CURLoption option, auto value) { return curl_easy_setopt(curl, option, value) == CURLE_OK; };
    // Without this callback nothing would stop a second sending or set mayHaveLeft, so a libcurl
    // that rejects the option must not send at all.
    if (!set(CURLOPT_PREREQFUNCTION, Transfer::OnConnected))
        return {.networkError = CURLE_FAILED_INIT};
    set(CURLOPT_PREREQDATA, &transfer);
    set(CURLOPT_HEADERFUNCTION, Transfer::OnHeader);
    set(CURLOPT_HEADERDATA, &transfer);
    set(CURLOPT_WRITEFUNCTION, Transfer::OnBody);
    set(CURLOPT_WRITEDATA, &transfer);
    set(CURLOPT_CURLU, address.get());
    // Going on after a failure would send the request to localhost over TCP instead of the socket
    // file.
    if (!socketFile.empty() && !set(CURLOPT_UNIX_SOCKET_PATH, socketFile.c_str()))
        return {.networkError = CURLE_FAILED_INIT};
    set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
    set(CURLOPT_HTTPHEADER, headers.get());
    set(CURLOPT_POSTFIELDSIZE, static_cast<long>(request.bytes.size()));
    set(CURLOPT_POSTFIELDS, request.bytes.data());
    set(CURLOPT_FRESH_CONNECT, 1L);
    set(CURLOPT_FORBID_REUSE, 1L);
    set(CURLOPT_FOLLOWLOCATION, 0L);
    set(CURLOPT_TIMEOUT, long{timeOutSecs > 0 ? timeOutSecs : longestTimeOutSecs});
    if (const char* authorities = std::getenv("SSL_CERT_FILE"))
        set(CURLOPT_CAINFO, authorities);
    // The empty text switches off a proxy from the environment, too, so that requests to this
    // machine don't leave it.
    if (IsLoopback(address.get()))
        set(CURLOPT_PROXY, "");
    else
        SetProxy(curl, proxy);

    transfer.outcome.networkError = PerformTransfer(curl, stop);
    // Stays 0 if no status line came. CURLINFO_RESPONSE_CODE needs a long, hence the conversion
    // afterwards.
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    transfer.outcome.status = static_cast<int>(status);
    return std::move(transfer.outcome);
}

}  // namespace Ts
