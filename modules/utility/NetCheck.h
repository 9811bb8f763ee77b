// Can a server be reached? The system's own tools say. They take many seconds: call these on a worker.
#pragma once

#include "platform/core/Result.h"

#include <stop_token>

inline namespace CVelcUtil {

// What the tool printed, also when the target did not answer. They fail for a target that is no host name or address,
// when the tool is not installed, and soon after `stop` is requested.
Result<CString> GetSysPingResult(cstr target, std::stop_token stop = {});
Result<CString> GetSysTracertResult(cstr target, std::stop_token stop = {});

}  // namespace CVelcUtil
