#pragma once

#include "platform/core/String.h"

#include <set>

// The addresses of all pages and page views that the client brings: those in menus, maps and symbols, and those that
// none of them names. An address that needs a symbol has one.
std::set<CString> ListBuiltInPages();
