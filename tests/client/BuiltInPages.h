#pragma once

#include "platform/core/String.h"

#include <set>

// The addresses of all pages and page views that the client brings: those of menus, maps and symbols, and those that
// none of them names. One that wants a symbol has it.
std::set<CString> ListBuiltInPages();
