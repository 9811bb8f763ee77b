// The client's copy of the quote service's system data. The user can have them fetched again.
#pragma once

#include "platform/core/String.h"

#include <functional>
#include <stop_token>

enum class SystemDataKind { Settings, Symbols, Groups };

struct SystemDataItem {
    CString name;
    // fetches the data from the server; called inside a refresh session of the quote module
    std::function<bool()> fetch;
    // called on the main thread when the data have arrived, so that all who use them read them again
    std::function<void()> announce;
};

std::vector<SystemDataItem> GetSystemDataItems(SystemDataKind kind);

// Fetches the items. Call this on a worker thread. `fetched` gets the index of each item that has arrived, whose
// `announce` must then be called.
bool FetchSystemData(const std::vector<SystemDataItem>& items, const std::stop_token& stop,
                     const std::function<void(std::size_t place)>& fetched);

// Fetches all items, at the first login of a run. Call this on a worker thread, since it waits for the server. `begin`
// gets the name of each item before it is fetched. False if some items are missing.
bool FetchSystemData(const std::stop_token& stop = {}, const std::function<void(cstr name)>& begin = {});
