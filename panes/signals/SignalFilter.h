#pragma once

#include "panes/signals/SignalItem.h"

#include <set>

class CSignalModeData;

// PassesSignalFilter returns true if a pane with these settings shows the signal. `symbols` are the symbols of the
// pane's list, and only matter if the settings limit the pane to them.
bool PassesSignalFilter(const CSignalItem& item, const CSignalModeData& settings,
                        const std::set<CString, LessNoCase>& symbols);
