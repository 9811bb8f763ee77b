#pragma once

#include "news/store/NewsArray.h"
#include "news/ticker/Marquee.h"
#include "news/ticker/Rotation.h"

// The ticker of headlines. A click opens one in the news bar.
class CMarqNews : public CMarquee {
public:
    // shows the new headlines of `news` next, and drops those that are no longer in it
    void AddNews(const CNewsArray& news);
    void ReplaceNews(const CNewsArray& news);  // drops all headlines, and starts again with those of `news`

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    CRotation<NewsItemPtr> m_buffer;
};
