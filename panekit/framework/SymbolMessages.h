#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/windows/Messaging.h"

class CWnd;

// Offers the symbol in `change` to `window`, a page or a pane, by WM_SYMBOL_TO_ALL_PANES. True: the window has accepted
// it.
bool SendSymbolChange(const CWnd& window, const SymbolChange& change);
SymbolChange ReadSymbolChange(WPARAM symbol, LPARAM by);
