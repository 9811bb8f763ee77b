#pragma once

#include "panes/signals/SignalItem.h"

#include <set>

class CSignalModeData;

// Whether a pane with these settings shows the signal. `symbols` are those of the pane's list, for a pane that shows
// no others.
bool PassesSignalFilter(const CSignalItem& item, const CSignalModeData& settings,
                        const std::set<CString, LessNoCase>& symbols);
