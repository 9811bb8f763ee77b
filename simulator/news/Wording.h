// How the embedded news put a symbol's day into words.
#pragma once

#include "protocol/feed/Symbols.h"

// A symbol's day so far, or a whole one. Prices are scaled.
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
    CString text;  // HTML
};

// `desk` stands before the title: "台股開盤".
Article IndexArticle(cstr desk, const BaseAttr& index, const ReportedDay& day);
Article FuturesArticle(const BaseAttr& futures, const ReportedDay& day);
Article StockArticle(cstr desk, const BaseAttr& stock, const ReportedDay& day);
Article FlashArticle(cstr plainText);
