#pragma once

#include "news/store/NewsArray.h"
#include "news/ticker/Marquee.h"
#include "news/ticker/Rotation.h"

// The ticker of headlines. A click opens one in the news bar.
class CMarqNews : public CMarquee {
public:
    void AddNews(const CNewsArray& news);      // shows new headlines next, and removed ones no more
    void ReplaceNews(const CNewsArray& news);  // starts again with these headlines

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    CRotation<NewsItemPtr> m_buffer;
};
