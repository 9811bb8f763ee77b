#pragma once

#include "platform/core/String.h"

#include <set>

struct NyDNotify;

// CHoldBack keeps the updates of Hong Kong's symbols from the windows, if vel.ini says so. When the connection is made
// or resumed, or the user wants it, it asks for all of them in one call.
class CHoldBack {
public:
    bool Passes(const NyDNotify& notice);  // false: the windows must not get this notice now
    void FlushPendingUpdates();

private:
    std::set<CString> m_pending;  // the symbols whose updates wait
};
