// What the client keeps of the quote service's system data, and reading it anew at the user's wish.
#pragma once

#include "platform/core/String.h"

#include <functional>

enum class SystemDataKind { Settings, Symbols, Groups };

struct SystemDataItem {
    CString name;
    // Main thread. Everybody who keeps a copy drops it and reads it anew.
    std::function<void()> refresh;
};

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind);
