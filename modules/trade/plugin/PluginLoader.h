#pragma once

#include "platform/core/Files.h"
#include "protocol/plugin/TSObj.h"

// Loads the broker's plug-in from the program's folder. The library stays loaded.
Result<Ts::ITSObj*> OpenTradePlugin();

// Loads the plug-in and readies it for a server. An empty log folder means "Log" in the data folder.
Result<Ts::ITSObj*> LoadTradePlugin(cstr serverUrl, const Path& logFolder = {}, int timeOutSecs = 30);
