#pragma once

#include "protocol/feed/Symbols.h"

// A symbol that the service offers for comparison with another one.
struct BenchmarkInfo : SymbolInfo {
    bool isTicked = false;  // true: charts show it until the user chooses otherwise
};
