// Fetching over http and https. Any thread.
#pragma once

#include "platform/core/Result.h"

#include <chrono>
#include <stop_token>

struct WebRequest {
    CString url;
    CString headers = {};                      // lines "Name: value"
    std::optional<std::string> postData = {};  // nullopt: GET
    std::chrono::seconds timeLimit{20};        // of each exchange
    bool puts = false;                         // the data take the place of what is there
    bool takesAnyStatus = false;               // a refusal is an answer too

    // A request for another address. The headers stay with their server: same scheme, host and port.
    WebRequest LeadingTo(cstr otherUrl) const;
};

struct WebReply {
    WebRequest request;  // the last one, after redirections
    CString contentType;
    std::string body;
    int status = 200;
    CString eTag;  // the content's version, as the server names it
};

// The texts of the usual reasons why a server's page is not there
enum WebFailure : UINT {
    NotConnected = 46820,    // 無法連線至伺服器。
    ServerNotFound = 46821,  // 找不到這個網址的伺服器。
    ServerSilent = 46822,    // 伺服器沒有回應。
    NotCertified = 46823,    // 無法確認伺服器的憑證。
};

// "scheme://host:port" as a transfer will understand it; empty for what is no web address.
CString OriginOf(cstr url);
bool IsSameServer(cstr url, cstr otherUrl);
bool IsWebUrl(cstr url);
bool IsLoopbackUrl(cstr url);  // a web address on this machine: it is never asked through a proxy

// Waits for the answer, but not long, and not once `stop` is asked for. A status of 400 or more is a failure.
Result<WebReply> FetchFromWeb(WebRequest request, std::size_t maxBytes, std::stop_token stop);

// Set once, before the first request.
struct WebLimits {
    int transfersAtOnce = 0;            // further ones wait; 0: as many as are asked for
    std::chrono::seconds keepAlive{0};  // how long a silent connection is left before it is tested; 0: the system's
};
void SetWebLimits(const WebLimits& limits);

struct WebFileHead {
    bool isRest = false;        // the range that was asked for, not the whole
    std::int64_t length = -1;   // of what follows; -1: not known
    std::int64_t fileTime = 0;  // seconds since 1970; 0: not known
};

// Either ends the transfer by answering false.
struct WebFileSink {
    std::function<bool(const WebFileHead&)> begin;
    std::function<bool(std::string_view)> take;
};

// Fetches piece by piece, for as long as data keep coming.
Result<> StreamFromWeb(WebRequest request, const WebFileSink& sink, std::stop_token stop);
