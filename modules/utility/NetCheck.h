// Can a server be reached? The system's own tools say. They take many seconds: call these on a worker.
#pragma once

#include "platform/core/Result.h"

#include <stop_token>

inline namespace CVelcUtil {

// The output of the tool, also when the target did not answer. Errors: a target that is no host name or address, a tool
// that is not installed, and soon after `stop` was requested.
Result<CString> GetSysPingResult(cstr target, std::stop_token stop = {});
Result<CString> GetSysTracertResult(cstr target, std::stop_token stop = {});

}  // namespace CVelcUtil
