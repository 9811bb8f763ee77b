#pragma once

#include "modules/lists/SymbolListMgr.h"

class CWnd;

// Lists have no limit, but the user is told once when an edit has made one so long that it slows its panes.
void WarnOfLongLists(CWnd* owner, const std::vector<CSymbolList>& before, const std::vector<CSymbolList>& after);
