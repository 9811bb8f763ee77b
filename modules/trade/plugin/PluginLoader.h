#pragma once

#include "platform/core/Files.h"
#include "protocol/plugin/TSObj.h"

// Loads the broker's plug-in from the program's folder. The library is never unloaded.
Result<Ts::ITSObj*> OpenTradePlugin();

// Loads the plug-in and prepares it for this server. Without `logFolder` it logs to "Log" in the data folder.
Result<Ts::ITSObj*> LoadTradePlugin(cstr serverUrl, const Path& logFolder = {}, int timeOutSecs = 30);
