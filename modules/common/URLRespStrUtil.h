#pragma once

#include "platform/core/String.h"

// Fetches a short answer from a web server. For the main thread.
class CURLRespStrUtil {
public:
    // Waits at most ten seconds. Windows, timers and input are served meanwhile, so the caller's window may be gone
    // afterwards. `error` is empty exactly when it worked.
    // A session key is sent only to one of the key hosts, and over https unless that is this machine; for any other
    // address nothing is asked.
    static CString GetRespStr(cstr url, CString& error, cstr sessionKey = "");

    // "host" or "host:port", as addresses write them.
    static void SetKeyHosts(std::vector<CString> hosts) { s_keyHosts = std::move(hosts); }

private:
    static bool MayGetKey(cstr url);

    static inline std::vector<CString> s_keyHosts;
};
