#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Types.h"

#include <stop_token>

// Fetches the history of a whole kind of symbols ahead of need, so that their charts open at once.

struct BackHistTask {
    int exchange = 0;
    int symbolType = 0;
    int dataType = 0;  // 0: the bars
    int frequency = 0;
    CString subTypes;  // joined with ","; empty: all
};

// BackHistObj: a download of history. Needs no release.
struct BackHistObj {
    int dataType = 0;
    BarLength length;
    std::vector<SymbolHandle> items;  // the symbols that lack their history; none: nothing to do
    std::stop_source stop;            // ends the call that runs; later ones fail
};

BackHistObj NyDNewBackHistObj(const BackHistTask& task);
BOOL NyDBackHistExec(const BackHistObj& download, int item);  // waits for the server; TRUE: the item is at hand
