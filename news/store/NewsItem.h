#pragma once

#include "protocol/feed/Events.h"
#include "protocol/feed/News.h"

#include <memory>

// A headline as it is shown. Its title is a single line, without control characters.
class CNewsItem : public NewsHeadline {
public:
    // Makes the item for a headline. Returns null if it has no valid date or no title.
    static std::shared_ptr<const CNewsItem> Make(NewsHeadline headline);

    bool IsNamedBy(const NewsDetail& notice) const;
    std::vector<CString> GetSymbolIDs() const;
    CString GetDateText() const;  // "12/24"
    CString GetTimeText() const;  // "09:05"
};

using NewsItemPtr = std::shared_ptr<const CNewsItem>;

// Sorts headlines, in the store and in all lists.
struct NewestFirst {
    bool operator()(const NewsItemPtr& a, const NewsItemPtr& b) const
    {
        return std::tie(a->date, a->time, a->provider, a->sequence)
               > std::tie(b->date, b->time, b->provider, b->sequence);
    }
};
