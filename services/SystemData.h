// What the client keeps of the quote service's system data, and reading it anew at the user's wish.
#pragma once

#include "platform/core/String.h"

#include <functional>
#include <stop_token>

enum class SystemDataKind { Settings, Symbols, Groups };

struct SystemDataItem {
    CString name;
    std::function<bool()> fetch;  // inside a refresh session of the quote module
    std::function<void()> announce;

    // Main thread. Everybody who keeps a copy drops it and reads it anew. False: the server did not send it.
    bool Refresh() const;
};

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind);

// Every item, at the first login of a run; `begin` is told the next one's name. It waits for the server, so it is for a
// worker. False: some of them did not come.
bool FetchSystemData(const std::stop_token& stop = {}, const std::function<void(cstr name)>& begin = {});
