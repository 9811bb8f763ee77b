#pragma once

#include "platform/core/String.h"

class CWnd;

// Shows a short text at the pointer that says why a press or key in `window` did nothing. The next press or key closes
// it, and works as usual.
void ShowSlip(CWnd& window, cstr text);
