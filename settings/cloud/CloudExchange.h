// Exchanges a file with the cloud, on a worker.
#pragma once

#include "platform/core/String.h"

#include <optional>
#include <stop_token>

enum class CloudFile { WatchLists = 1, Alerts = 4 };

// How things stood when both sides were last the same.
struct CloudBase {
    CString tag;  // the cloud's name for that content; empty: never yet
    CString digest;
    // digests of what may have been uploaded since: the answer can be lost, or the program may end
    std::vector<CString> sent = {};
};

struct CloudJob {
    enum class Kind { Sync, Upload, Download };

    CloudFile file;
    Kind kind;
    CString address, headers;
    CloudBase base;
    std::optional<std::string> local;  // empty: not written yet, or damaged
};

struct CloudOutcome {
    // Merged: both have changed, and `cloud` holds the changes of both. NoneThere: a transfer has nothing to take.
    enum class Kind { Same, Uploaded, TakeCloud, Merged, Conflict, NoneThere, Failed };

    Kind kind = Kind::Failed;
    CString tag = {};
    std::string cloud = {};                  // with TakeCloud, Merged and Conflict
    std::optional<std::string> common = {};  // with Conflict: what both once had, where that is known
};

CString DigestOf(std::string_view content);
CloudOutcome ExchangeWithCloud(const CloudJob& job, const std::stop_token& stop);
