#pragma once

#include "protocol/feed/Kinds.h"

// Bill: the fields of a bill trade beside its rate and amount. They follow from its number in the day.
struct Bill {
    // serial number of the trade; a correction or cancellation repeats it; the trade's index is one less
    int serial = 0;
    int category = 0;
    int tradeKind = 0;
    int bucket = 0;  // index of the tenor in BILL_RATE_MONTHS
    int tenorDays = 0;
    int remark = BillRemarkKind::Ordinary;
    // True when the trade counts towards the rates: it is no cancellation, and no later record amends it.
    bool isFinal = true;
};

Bill BillAt(int date, int index);
