#pragma once

#include "platform/core/String.h"

// Fetches a short answer from a web server. For the main thread.
class CURLRespStrUtil {
public:
    // Returns the text that the server sends for `url`. Waits at most ten seconds. Messages are processed meanwhile, so
    // the caller's window may be destroyed. `error` is empty exactly when it worked. `sessionKey` is sent only to the
    // hosts of SetKeyHosts, over https unless the host is this machine; for any other address the request fails.
    static CString GetRespStr(cstr url, CString& error, cstr sessionKey = "");

    // Sets the hosts that may get the session key, each as "host" or "host:port", as in the addresses.
    static void SetKeyHosts(std::vector<CString> hosts) { s_keyHosts = std::move(hosts); }

private:
    static bool MayGetKey(cstr url);

    static inline std::vector<CString> s_keyHosts;
};
