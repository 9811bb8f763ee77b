// The text of a headline as a web page.
#pragma once

#include "news/store/NewsItem.h"
#include "platform/core/Types.h"

struct NewsPageLook {
    COLORREF ground = 0;
    COLORREF text = 0;
    COLORREF link = 0;
    CString face;
    int size = 16;  // pixels

    bool operator==(const NewsPageLook&) const = default;
};

// `text` is HTML as the provider wrote it, and empty while it has not come. Links to the symbols stand before it.
CString MakeNewsPage(const CNewsItem& item, cstr text, const NewsPageLook& look);
CString MakeEmptyNewsPage(const NewsPageLook& look);

// The text without tags, scripts and style sheets; one line for each paragraph.
CString PlainTextOf(cstr html);

// A page for programs that would run scripts: it forbids them, and says that it is UTF-8.
CString MakeNewsFile(const CNewsItem& item, cstr text);
