// The client's copy of the quote service's system data, and reading it anew at the user's wish.
#pragma once

#include "platform/core/String.h"

#include <functional>
#include <stop_token>

enum class SystemDataKind { Settings, Symbols, Groups };

struct SystemDataItem {
    CString name;
    std::function<bool()> fetch;     // inside a refresh session of the quote module
    std::function<void()> announce;  // main thread: everybody who keeps a copy drops it and reads it anew
};

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind);

// For a worker. `fetched` is told the place of each item that has come; it is then to be announced.
bool FetchSystemData(const std::vector<SystemDataItem>& items, const std::stop_token& stop,
                     const std::function<void(std::size_t place)>& fetched);

// Every item, at the first login of a run; `begin` is told the next one's name. It waits for the server, so it is for a
// worker. False: some of them did not come.
bool FetchSystemData(const std::stop_token& stop = {}, const std::function<void(cstr name)>& begin = {});
