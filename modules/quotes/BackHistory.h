#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"

#include <stop_token>

// Loads the history of many symbols in advance, so that their charts open at once.

struct BackHistTask {
    int exchange = 0;
    int symbolType = 0;
    int dataType = 0;  // the kind of data to load: a DataType, or 0 for price bars
    int frequency = 0;
    CString subTypes;  // loads only symbols of these sub-types, joined with ","; empty: all
};

// A download of history for several symbols.
struct BackHistObj {
    int dataType = 0;
    BarLength length;
    std::vector<SymbolHandle> items;  // the symbols whose history must still be loaded
    std::stop_source stop;            // stops the running NyDBackHistExec and makes later calls fail
};

BackHistObj NyDNewBackHistObj(const BackHistTask& task);
// Waits for the server; TRUE: the item's history is loaded
BOOL NyDBackHistExec(const BackHistObj& download, int item);
