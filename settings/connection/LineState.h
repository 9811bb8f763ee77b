// The state of the connection for quotes, and texts about it.
#pragma once

#include "platform/core/Calendar.h"
#include "services/SessionHost.h"

struct LineRecord {
    QuoteLine line = QuoteLine::NotConnected;
    int status = 0;     // the last LineStatus that arrived; 0: none yet
    CTime connectedAt;  // the last time at which the connection was made
};

// Returns a text such as "[group] 連線狀態：已連線".
CString TextOf(QuoteLine line);

// Returns how the quotes arrive, or why they do not. Empty if the last status says nothing about this.
CString ChannelTextOf(const LineRecord& record);

bool IsNetworkDown(const LineRecord& record);
