// Keys and typed codes that a page handles for its panes. The functions return true when they have used the input.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CPageViewWnd;

bool RunPageKey(CPageViewWnd& view, UINT key);
bool RunPageCode(CPageViewWnd& view, CString& code);
