#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/windows/Messaging.h"

class CWnd;

// Sends WM_SYMBOL_TO_ALL_PANES. True: the window has accepted the symbol.
bool SendSymbolChange(const CWnd& window, const SymbolChange& change);
SymbolChange ReadSymbolChange(WPARAM symbol, LPARAM by);
