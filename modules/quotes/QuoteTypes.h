#pragma once

// Includes the constants and structures in the results of the quote module: Field, TickSeries, NyDEvent, SymbolType,
// DataType ...; BaseAttr, Quote, Trade, Minute, VELHistData, NyDNotify ...

#include "protocol/feed/Events.h"
#include "protocol/feed/History.h"
#include "protocol/feed/OptionMath.h"
#include "protocol/feed/Quote.h"
