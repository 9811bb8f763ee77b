#pragma once

#include "news/store/NewsArray.h"
#include "news/ticker/Marquee.h"
#include "news/ticker/Rotation.h"

// The ticker of headlines. A click opens one in the news bar.
class CMarqNews : public CMarquee {
public:
    void AddNews(const CNewsArray& news);      // new rows join the band next; rows that have gone come no more
    void ReplaceNews(const CNewsArray& news);  // begins anew

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    CRotation<NewsItemPtr> m_buffer;
};
