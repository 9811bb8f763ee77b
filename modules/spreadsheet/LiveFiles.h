// The files of a live link: a table that is replaced again and again, and the workbook that reads it.
#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

#include <condition_variable>
#include <thread>

Path LiveFolder();

// Makes the workbook only once, so that the user's own changes to it stay. Opens it with the desktop's spreadsheet.
Result<> OpenLiveWorkbook(cstr file, const TextTable& rows);

// Writes tables on a thread of its own; of several for one file only the newest.
class CLiveWriter {
public:
    CLiveWriter();
    ~CLiveWriter();  // writes what waits

    void Write(cstr file, TextTable rows);

private:
    void Run(const std::stop_token& stop);

    std::mutex m_mutex;
    std::condition_variable_any m_hasWork;
    std::map<CString, TextTable> m_waiting;
    std::jthread m_thread;
};
