// From what the user has typed to a symbol ID. Nothing: the user gave up.
#pragma once

#include "platform/core/String.h"

class CEdit;
class CWnd;

// Opens the search dialog unless the text names one symbol beyond doubt.
std::optional<CString> SearchSymbol(CWnd* owner, cstr typed);
// Opens the search dialog in any case.
std::optional<CString> AskForSymbol(CWnd* owner, cstr typed);

// Searches for the text of a field, which then shows the symbol's code and name, selected: the next code replaces them.
std::optional<CString> ResolveSymbolInEdit(CEdit& edit, CWnd* owner);
