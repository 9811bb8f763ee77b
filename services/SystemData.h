// The client's copy of the quote service's system data, and reading it anew at the user's wish.
#pragma once

#include "platform/core/String.h"

#include <functional>
#include <stop_token>

enum class SystemDataKind { Settings, Symbols, Groups };

struct SystemDataItem {
    CString name;
    std::function<bool()> fetch;     // runs inside a refresh session of the quote module
    std::function<void()> announce;  // runs on the main thread: everybody who keeps a copy drops it and reads it anew
};

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind);

// Runs on a worker. `fetched` is told the place of each item that has come, which is then to be announced.
bool FetchSystemData(const std::vector<SystemDataItem>& items, const std::stop_token& stop,
                     const std::function<void(std::size_t place)>& fetched);

// Fetches every item, at the first login of a run; `begin` is told the next one's name. Runs on a worker, since it
// waits for the server. False: some items did not come.
bool FetchSystemData(const std::stop_token& stop = {}, const std::function<void(cstr name)>& begin = {});
