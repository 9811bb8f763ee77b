#pragma once

// The constants and records in which the quote module answers: Field, TickSeries, NyDEvent,
// SymbolType, DataType ...; BaseAttr, Quote, Trade, Minute, VELHistData, NyDNotify ...

#include "protocol/feed/Events.h"
#include "protocol/feed/History.h"
#include "protocol/feed/OptionMath.h"
#include "protocol/feed/Quote.h"
