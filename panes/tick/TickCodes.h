// The codes that the user types for a tick pane: "/79", or "*79" with the other keyboard type.
#pragma once

#include "platform/core/String.h"

namespace TickCode {
enum : int { Pointer = 71, RelatedFutures = 78, Inspector = 79, TrialMatches = 98, Analysis = 99, VendorModule = 999 };
}

bool HasPadKeys();                // true: the user has chosen the keyboard type for the number pad alone
int NumberOfTickCode(cstr text);  // the number in a typed code such as "/79"; 0: the text is no code
