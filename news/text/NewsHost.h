#pragma once

#include "news/store/NewsItem.h"
#include "platform/windows/Wnd.h"

// A window, among the ancestors of lists and tickers, that has a place for reading.
class INewsHost {
public:
    virtual void ShowNewsItem(NewsItemPtr item) = 0;

protected:
    ~INewsHost() = default;
};

inline void OpenInNewsBar(const CWnd& source, NewsItemPtr item)
{
    if (auto* host = source.FindAncestor<INewsHost>(); host && item)
        host->ShowNewsItem(std::move(item));
}
