// Keys and codes that a page takes for its panes. True: taken.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CPageViewWnd;

bool RunPageKey(CPageViewWnd& view, UINT key);
bool RunPageCode(CPageViewWnd& view, CString& code);
