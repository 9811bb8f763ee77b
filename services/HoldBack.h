#pragma once

#include "platform/core/String.h"

#include <set>

struct NyDNotify;

// While it is on, the updates of Hong Kong's symbols are kept from the windows. They are asked for again, all in one
// call, when the line next reports that it is well.
class CHoldBack {
public:
    void SetOn(bool isOn) { m_isOn = isOn; }
    bool Passes(const NyDNotify& notice);

private:
    void FlushPendingUpdates();

    bool m_isOn = false;
    std::set<CString> m_pending;
};
