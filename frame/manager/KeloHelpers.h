#pragma once

#include "app/PluginInterface.h"

// What plug-ins ask of the program, as it answers from trade/helpers.
IKeloHelper& GetKeloHelper();
IKeloTradeHelper& GetKeloTradeHelper();
