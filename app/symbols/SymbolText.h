// A symbol as the user reads and types it. Without a stock manager no symbol is known.
#pragma once

#include "platform/core/String.h"

bool SymbolExists(cstr id);

enum class ShownId { No, Yes };

// Returns "台積電" or, with ShownId::Yes, "台積電(2330)". For an unknown symbol returns the ID itself.
CString GetSymbolDisplayText(cstr id, ShownId shown = ShownId::No);

// Returns "2330 台積電", with the exchange's suffix if the code alone would not find the symbol. Nothing for an unknown
// symbol.
std::optional<CString> GetSymbolInfoText(cstr id);

// Finds the one symbol that a text can mean. The text may be an ID, a code, a code for orders, a name, or a text made
// by GetSymbolDisplayText or GetSymbolInfoText.
std::optional<CString> ResolveSymbolText(cstr typed);
