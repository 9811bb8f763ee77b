// Exchanges a list with the cloud, on a worker thread.
#pragma once

#include "platform/core/String.h"

#include <optional>
#include <stop_token>

enum class CloudFile { WatchLists = 1, Alerts = 4 };

// CloudBase: the last version of a list that was the same on this machine and in the cloud.
struct CloudBase {
    CString tag;  // the cloud's name for this version; empty: there has been none
    CString digest;
    // Digests of newer versions that were uploaded, but whose arrival the cloud has not confirmed.
    std::vector<CString> sent = {};
};

struct CloudJob {
    enum class Kind { Sync, Upload, Download };

    CloudFile file;
    Kind kind;
    CString address, headers;
    CloudBase base;
    std::optional<std::string> local;  // the list on this machine; nothing if it does not exist or is damaged
};

struct CloudOutcome {
    // Kind: how the exchange has ended. Merged: both lists had changed, and `cloud` has the changes of both; NoneThere:
    // there was no list to transfer.
    enum class Kind { Same, Uploaded, TakeCloud, Merged, Conflict, NoneThere, Failed };

    Kind kind = Kind::Failed;
    CString tag = {};
    // The list from the cloud or, with Merged, the merged one; only set for TakeCloud, Merged and Conflict.
    std::string cloud = {};
    std::optional<std::string> common = {};  // only set for Conflict: the last version that both had, if it is known
};

CString DigestOf(std::string_view content);
CloudOutcome ExchangeWithCloud(const CloudJob& job, const std::stop_token& stop);
