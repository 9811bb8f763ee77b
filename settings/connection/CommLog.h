// Logs of the connections for quotes and for order reports. Each has a file for every day. Old files are deleted when
// the program starts.
#pragma once

#include "platform/core/Calendar.h"

enum class CommLogType { Quotes = 0, Reports = 1 };

CString NameOf(CommLogType type);  // 即時報價, 主動回報

struct CommLogEntry {
    CommLogType type = CommLogType::Quotes;
    CTime time;
    CString text;
};

void SaveCommLogEntry(const CommLogEntry& entry);
std::vector<CommLogEntry> LoadCommLog(CommLogType type, CTime day);
