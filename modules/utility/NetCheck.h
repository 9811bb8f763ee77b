// Checks with the system's tools whether a server can be reached. This takes many seconds: call the functions on a
// worker thread.
#pragma once

#include "platform/core/Result.h"

#include <stop_token>

inline namespace CVelcUtil {

// Returns the tool's output, even if the target did not answer. Fails for an invalid target, when the tool is not
// installed, and when `stop` is requested.
Result<CString> GetSysPingResult(cstr target, std::stop_token stop = {});
Result<CString> GetSysTracertResult(cstr target, std::stop_token stop = {});

}  // namespace CVelcUtil
