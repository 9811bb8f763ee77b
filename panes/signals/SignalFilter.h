#pragma once

#include "panes/signals/SignalItem.h"

#include <set>

class CSignalModeData;

// Whether a pane with these settings shows the signal. If the settings limit the pane to the symbols of its list,
// `symbols` must have these.
bool PassesSignalFilter(const CSignalItem& item, const CSignalModeData& settings,
                        const std::set<CString, LessNoCase>& symbols);
