#pragma once

#include "platform/core/Files.h"
#include "protocol/plugin/TSObj.h"

// Loads the broker's plug-in from the program's folder. The library stays loaded.
Result<Ts::ITSObj*> OpenTradePlugin();

// Also readies it for one server.
// An empty log folder means "Log" in the data folder.
Result<Ts::ITSObj*> LoadTradePlugin(cstr serverUrl, const Path& logFolder = {}, int timeOutSecs = 30);
