#pragma once

#include "protocol/feed/Events.h"
#include "protocol/feed/News.h"

#include <memory>

// A headline that is fit to be shown. Its title is one line of plain text, whatever it holds.
class CNewsItem : public NewsHeadline {
public:
    // Null without a valid date or a title.
    static std::shared_ptr<const CNewsItem> Make(NewsHeadline headline);

    bool IsNamedBy(const NewsDetail& notice) const;
    std::vector<CString> GetSymbolIDs() const;
    CString GetDateText() const;  // "12/24"
    CString GetTimeText() const;  // "09:05"
};

using NewsItemPtr = std::shared_ptr<const CNewsItem>;

// The order of the store and of all lists.
struct NewestFirst {
    bool operator()(const NewsItemPtr& a, const NewsItemPtr& b) const
    {
        return std::tie(a->date, a->time, a->provider, a->sequence)
               > std::tie(b->date, b->time, b->provider, b->sequence);
    }
};
