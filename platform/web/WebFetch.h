// Fetching over http and https. Any thread.
#pragma once

#include "platform/core/Result.h"

#include <chrono>
#include <stop_token>

struct WebRequest {
    CString url;
    CString headers = {};                      // lines "Name: value"
    std::optional<std::string> postData = {};  // none: GET
    std::chrono::seconds timeLimit{20};        // of each exchange

    // A request for another address. The headers stay with their server: same scheme, host and port.
    WebRequest LeadingTo(cstr otherUrl) const;
};

struct WebReply {
    WebRequest request;  // the last one, after redirections
    CString contentType;
    std::string body;
};

bool IsWebUrl(cstr url);
bool IsLoopbackUrl(cstr url);  // a web address on this machine: it is never asked through a proxy

// Waits for the answer, but not long, and not once `stop` is asked for. A status of 400 or more is a failure.
Result<WebReply> FetchFromWeb(WebRequest request, std::size_t maxBytes, std::stop_token stop);
