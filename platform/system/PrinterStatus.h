#pragma once

#include "platform/core/String.h"

// PrinterStatus: what the print system tells about a printer.
struct PrinterStatus {
    enum class State { Ready, Printing, Stopped };

    State state = State::Stopped;
    CString model, location, description;
};

// Returns the state of a printer. An unknown printer counts as stopped.
PrinterStatus GetPrinterStatus(cstr name);
