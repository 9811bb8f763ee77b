// Addresses of pages and commands contain macros such as "[PELM.SYMBOL]", whose values depend on the user and the
// machine.
#pragma once

#include "platform/core/String.h"

// Expands all macros in one pass, so that macros in the inserted values are not expanded. Macros for the symbol stay
// when `symbol` is empty. The user's name and keys are inserted only into addresses on the content server.
CString ExpandUrlMacros(cstr text, cstr symbol = {});

// Replaces servers and folders by macros, before an address is stored.
CString MacroizeUrl(CString url);

// Returns the name of a built-in file from its path "[PELM.RCFILE]\name". Empty for any other path.
CString GetRcFileName(cstr path);
