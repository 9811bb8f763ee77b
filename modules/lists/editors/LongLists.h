#pragma once

#include "modules/lists/SymbolListMgr.h"

class CWnd;

// Warns the user when an edit has made a list so long that it slows down panes. The length is not limited.
void WarnOfLongLists(CWnd* owner, const std::vector<CSymbolList>& before, const std::vector<CSymbolList>& after);
