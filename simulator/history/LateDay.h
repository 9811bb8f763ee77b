// The quotes of a symbol for users without a right to live data.
#pragma once

#include "protocol/feed/Quote.h"

constexpr int LATE_MINUTES = 15;

// The day as it stood at that second, with an order book made up around the last trade until then.
QuoteSnapshot DayUntil(const QuoteSnapshot& day, int seconds);

SharedAttr MarkedLate(const SharedAttr& attr);
