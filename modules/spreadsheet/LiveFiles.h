// The files behind live quotes in a spreadsheet: a table that is written again and again, and a workbook that reads it.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

#include <condition_variable>
#include <thread>

Path LiveFolder();

// Opens the workbook in the user's spreadsheet program. Creates it only if it is missing, so that the user's own
// changes stay.
Result<> OpenLiveWorkbook(cstr file, const TextTable& rows);

// Writes tables to files on its own thread. If several tables for one file are waiting, only the newest is written.
class CLiveWriter {
public:
    CLiveWriter();
    ~CLiveWriter();  // first writes all waiting tables

    void Write(cstr file, TextTable rows);

private:
    void Run(const std::stop_token& stop);

    std::mutex m_mutex;
    std::condition_variable_any m_hasWork;
    std::map<CString, TextTable> m_waiting;
    std::jthread m_thread;
};
