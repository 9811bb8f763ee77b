// Turns what the user has typed into a symbol ID; nullopt when the user cancels the search.
#pragma once

#include "platform/core/String.h"

class CEdit;
class CWnd;

// Returns the symbol that `typed` names. If it may mean several symbols or none, the user chooses one in the search
// dialog.
std::optional<CString> SearchSymbol(CWnd* owner, cstr typed);
// Lets the user choose a symbol in the search dialog, which starts with the results for `typed`.
std::optional<CString> AskForSymbol(CWnd* owner, cstr typed);

// Searches for the text in `edit`, then shows the symbol's code and name there, selected, so that the next typed code
// replaces them.
std::optional<CString> ResolveSymbolInEdit(CEdit& edit, CWnd* owner);
