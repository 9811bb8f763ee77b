// The text of a headline as a web page.
#pragma once

#include "news/store/NewsItem.h"
#include "platform/core/Types.h"

struct NewsPageLook {
    COLORREF ground = 0;
    COLORREF text = 0;
    COLORREF link = 0;
    CString face;
    int size = 16;  // size of the letters in pixels

    bool operator==(const NewsPageLook&) const = default;
};

// Makes a web page from a headline and its text. `text` is the provider's HTML, or empty while it is still loading.
// Links to the headline's symbols are put in front of it.
CString MakeNewsPage(const CNewsItem& item, cstr text, const NewsPageLook& look);
CString MakeEmptyNewsPage(const NewsPageLook& look);

// Returns the text without tags, scripts and style sheets, and with one line for each paragraph.
CString PlainTextOf(cstr html);

// Makes a page for other programs, which might run scripts: the page forbids them, and declares its encoding as UTF-8.
CString MakeNewsFile(const CNewsItem& item, cstr text);
