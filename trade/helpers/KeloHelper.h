#pragma once

#include "app/PluginQuotes.h"

// What add-ins may ask about prices and symbols. Each operation hands on to the part of the program that knows.
IKeloHelper& GetKeloHelper();
IKeloSymbleHelper& GetKeloSymbleHelper();
IKeloStockPool& GetKeloStockPool();

// Tells whether a trade is recent enough to act on. The note, which may be empty, is for the log.
struct TickAge {
    bool isUsable;
    CString note;
};
TickAge GetTickAge(int tickSecs, int serverHhmmss);  // `tickSecs`: seconds since midnight
