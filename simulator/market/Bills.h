#pragma once

#include "protocol/feed/Kinds.h"

// Bill: the fields of a bill trade beside rate and amount. They follow from the record's place in the day.
struct Bill {
    int serial = 0;  // serial number; a correction or cancellation has that of its trade, whose index is one less
    int category = 0;
    int tradeKind = 0;
    int bucket = 0;  // index into BILL_RATE_MONTHS
    int tenorDays = 0;
    int remark = BillRemarkKind::Ordinary;
    bool isFinal = true;  // counts towards the rates: neither a cancellation nor overtaken later
};

Bill BillAt(int date, int index);
