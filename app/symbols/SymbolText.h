// A symbol as the user reads and types it. Without a stock manager no symbol is known.
#pragma once

#include "platform/core/String.h"

bool SymbolExists(cstr id);

enum class ShownId { No, Yes };

// "台積電", or "台積電(2330)"; the ID itself when it is unknown.
CString GetSymbolDisplayText(cstr id, ShownId shown = ShownId::No);

// "2330 台積電"; the suffix stays where the code alone would not find the symbol. Nothing when it is unknown.
std::optional<CString> GetSymbolInfoText(cstr id);

// The ID that a text names beyond doubt: an ID, a code, also that of orders, a name, or what the two functions above
// wrote.
std::optional<CString> ResolveSymbolText(cstr typed);
