#pragma once

// The constants and records in which the quote module answers: Field, TickSeries, NyDEvent,
// SymbolType, DataType ...; BaseAttr, Quote, Trade, Minute, VELHistData, NyDNotify ...

#include "simulator/feed/Events.h"
#include "simulator/feed/History.h"
#include "simulator/feed/OptionMath.h"
#include "simulator/feed/Quote.h"
