#pragma once

#include "platform/core/Files.h"

#include <atomic>

class CClock;
struct ServiceContext;

// The lists that users keep in the cloud. Each write makes a dated copy, and the last ten of each list stay.
// Any thread may call.
class CCloudShelf {
public:
    struct Copy {
        CString tag;  // names the copy and its file, such as "20250303-090010-0001"
        std::string content;
    };

    enum class Outcome { Stored, Changed, Failed };

    // Also adds the command "cloud fail", by which a tester makes requests to the cloud fail.
    explicit CCloudShelf(ServiceContext& context);

    bool TakeFault() { return m_faults > 0 && m_faults-- > 0; }

    // Returns the copy with this tag; for an empty tag the newest one.
    std::optional<Copy> Get(cstr user, int fileType, cstr tag = {}) const;
    std::vector<CString> History(cstr user, int fileType) const;  // tags of the copies, newest first
    // Stores the content only if `knownTag` is still the newest copy. An empty tag: there was none yet.
    Outcome Put(cstr user, int fileType, cstr knownTag, std::string_view content, CString& newTag);

private:
    Path FolderOf(cstr user, int fileType) const;

    const Path m_folder;
    const CClock& m_clock;
    std::mutex m_writing;
    std::atomic<int> m_faults = 0;
};
