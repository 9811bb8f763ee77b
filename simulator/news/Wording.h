// How the embedded news put a symbol's day into words.
#pragma once

#include "protocol/feed/Symbols.h"

// ReportedDay: the figures of a symbol's day, finished or not. Prices are scaled.
struct ReportedDay {
    int reference = 0;
    int open = 0;
    int high = 0;
    int low = 0;
    int last = 0;
    double volume = 0;
    double previousVolume = 0;
    bool isAtLimit = false;
    bool isOver = false;

    double ChangePercent() const { return 100.0 * (last - reference) / reference; }
};

struct Article {
    CString title;
    CString text;  // the text as HTML
};

// Writes the article about an index's day. `desk` is the beginning of the title, such as "台股開盤".
Article IndexArticle(cstr desk, const BaseAttr& index, const ReportedDay& day);
Article FuturesArticle(const BaseAttr& futures, const ReportedDay& day);
Article StockArticle(cstr desk, const BaseAttr& stock, const ReportedDay& day);
Article FlashArticle(cstr plainText);
