#pragma once

#include "protocol/feed/Kinds.h"

// Bill: the fields of a bill trade beside its rate and amount. They follow from its number in the day.
struct Bill {
    // number of the trade in the day, from 1; a correction or cancellation has that of the trade which it amends
    int serial = 0;
    int category = 0;
    int tradeKind = 0;
    int bucket = 0;  // index of the tenor in BILL_RATE_MONTHS
    int tenorDays = 0;
    int remark = BillRemarkKind::Ordinary;
    // True if the trade counts for the day's rates. Cancellations don't, nor do trades that are amended later.
    bool isFinal = true;
};

Bill BillAt(int date, int index);
