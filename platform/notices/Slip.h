#pragma once

#include "platform/core/String.h"

class CWnd;

// Tells why a press or key in that window did nothing, where it was made. The next one takes the slip away and does its
// work.
void ShowSlip(CWnd& window, cstr text);
