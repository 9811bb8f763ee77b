// Addresses of pages and commands carry macros such as "[PELM.SYMBOL]" for what differs by user and machine.
#pragma once

#include "platform/core/String.h"

// Expands all macros in one pass: what a macro is replaced by is never read as a macro. Those of the symbol stay when
// there is none. The user's name and keys are filled in only in an address of the content server.
CString ExpandUrlMacros(cstr text, cstr symbol = {});

// The reverse for servers and folders, before an address is stored.
CString MacroizeUrl(CString url);

// The name behind "[PELM.RCFILE]\"; empty for any other path.
CString GetRcFileName(cstr path);
