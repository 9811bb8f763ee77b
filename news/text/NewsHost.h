#pragma once

#include "news/store/NewsItem.h"
#include "platform/windows/Wnd.h"

// A window that can show the text of a headline. Lists and tickers of headlines look for it among their ancestors.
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
