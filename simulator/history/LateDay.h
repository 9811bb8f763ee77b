// The quotes of a symbol for users without a right to live data.
#pragma once

#include "protocol/feed/Quote.h"

constexpr int LATE_MINUTES = 15;

// DayUntil returns the quote and trades of `day` as they stood at `seconds`, a second of the day. The order book is
// made up around the last trade until then.
QuoteSnapshot DayUntil(const QuoteSnapshot& day, int seconds);

SharedAttr MarkedLate(const SharedAttr& attr);
