// What a page does with keys and codes that are meant for its panes. True: taken.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CPageViewWnd;

bool RunPageKey(CPageViewWnd& view, UINT key);
bool RunPageCode(CPageViewWnd& view, CString& code);
