#pragma once

#include "platform/core/Files.h"
#include "tsplugin/TSObj.h"

// Loads the broker's plug-in from the program's folder and readies it for one server. The library stays loaded.
// An empty log folder means "Log" in the data folder.
Result<Ts::ITSObj*> LoadTradePlugin(cstr serverUrl, const Path& logFolder = {}, int timeOutSecs = 30);
