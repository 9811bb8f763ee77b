// Turns the orders of add-ins into those of the program, and back.
#pragma once

#include "app/PluginTrade.h"
#include "modules/trade/logic/Order.h"

COrder OrderOf(const KeloOrderParam& given);
KeloOrderParam ParamOf(const COrder& order);
