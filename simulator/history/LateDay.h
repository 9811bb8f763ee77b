// What those see of a symbol who have no right to its live data.
#pragma once

#include "protocol/feed/Quote.h"

constexpr int LATE_MINUTES = 15;

// The day as it stood at that second, with a book around the last trade of then.
QuoteSnapshot DayUntil(const QuoteSnapshot& day, int seconds);

SharedAttr MarkedLate(const SharedAttr& attr);
