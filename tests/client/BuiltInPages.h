#pragma once

#include "platform/core/String.h"

#include <set>

// Returns the addresses of all pages and page views that the client brings, even those that no menu leads to. If a page
// needs a symbol, its address contains one.
std::set<CString> ListBuiltInPages();
