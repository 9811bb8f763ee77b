// The line of quotes in words and numbers.
#pragma once

#include "platform/core/Calendar.h"
#include "services/SessionHost.h"

struct LineRecord {
    QuoteLine line = QuoteLine::NotConnected;
    int status = 0;     // the last LineStatus; 0: none yet
    CTime connectedAt;  // when the line was last connected
};

// "[group] 連線狀態：已連線" and its kin
CString TextOf(QuoteLine line);

// Words for the last status; empty when it says nothing of the line.
CString ChannelTextOf(const LineRecord& record);

bool IsNetworkDown(const LineRecord& record);
