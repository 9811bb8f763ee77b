#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/windows/Messaging.h"

class CWnd;

// WM_SYMBOL_TO_ALL_PANES carries a SymbolChange. True: the window took it.
bool SendSymbolChange(const CWnd& window, const SymbolChange& change);
SymbolChange ReadSymbolChange(WPARAM symbol, LPARAM by);
