// Fetches pages and files over http and https. Any thread.
#pragma once

#include "platform/core/Result.h"

#include <chrono>
#include <stop_token>

struct WebRequest {
    static constexpr int MAX_REDIRECTS = 5;

    CString url;
    CString headers = {};                      // lines "Name: value"
    std::optional<std::string> postData = {};  // data to send to the server; nullopt: none, the request is a GET
    std::chrono::seconds timeLimit{20};        // longest time for the answer, counted anew after each redirection
    // true: PUT instead of POST, so the data replace what the server has. A redirect to a page is then a failure.
    bool puts = false;
    bool takesAnyStatus = false;  // true: a refusal by the server is an answer, not a failure

    // Returns a copy of this request for another address, without posted data. Only the same server gets the headers.
    WebRequest LeadingTo(cstr otherUrl) const;
};

struct WebReply {
    WebRequest request;  // the request that brought the answer; after a redirection not the original one
    CString contentType;
    std::string body;
    long status = 200;
    CString eTag;      // the server's name for this version of the content, by which a changed one is recognised
    CString location;  // the address to which the server redirects the request; empty: it doesn't
    std::int64_t length = -1;    // bytes of the content that follow; -1: not known
    std::int64_t fileTime = -1;  // seconds since 1970; -1: not known

    bool IsRest() const { return status == 206; }  // true: only the requested range of a file, not all of it
};

// Text ids for the usual reasons why a server's page could not be fetched.
enum WebFailure : UINT {
    NotConnected = 46820,    // 無法連線至伺服器。
    ServerNotFound = 46821,  // 找不到這個網址的伺服器。
    ServerSilent = 46822,    // 伺服器沒有回應。
    NotCertified = 46823,    // 無法確認伺服器的憑證。
};

// The "scheme://host:port" to which a transfer of `url` would go; empty when that is no web address.
CString OriginOf(cstr url);
CString HostOf(cstr url);  // "xn--pple-43d.com", never the letters that look like another site's
bool IsSameServer(cstr url, cstr otherUrl);
bool IsWebUrl(cstr url);
bool IsLoopbackUrl(cstr url);  // true for a web address on this machine, which is never asked through a proxy

// WebFileSink: gets each piece of a file as it comes, at last an empty one. It ends the transfer by returning false.
using WebFileSink = std::function<bool(const WebReply& head, std::string_view piece)>;

// Fetches a page, and waits until the request's time limit or until `stop` is requested. A status of 400 or more is a
// failure, and so is a body of more than `maxBytes`. A `sink` gets the content in pieces, without these limits.
Result<WebReply> FetchFromWeb(WebRequest request, std::size_t maxBytes, std::stop_token stop,
                              const WebFileSink* sink = nullptr);
