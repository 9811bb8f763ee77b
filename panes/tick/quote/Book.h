// The best bids and asks as CBookLayout takes them.
#pragma once

#include "panes/tick/board/Board.h"

constexpr int BOOK_LEVELS = 5;

// Where a record holds one side of a book. Of prices and volumes, the field of the best level.
struct BookSideFields {
    int price = 0;
    int volume = 0;
    int total = 0;  // 0: the sum of the levels
};

struct Book {
    enum Side { Bids, Asks };

    struct Levels {
        BookSide levels;
        // only emerging stocks have these: what waits beside the whole units
        std::array<double, BOOK_LEVELS> oddParts{};
        double total = NO_DOUBLE;
        std::vector<int> orderCounts{};  // the orders of each level; empty: not shown
        BookSideFields fields{};         // what a double click hands to the order entry; 0: nothing
    };

    std::array<Levels, 2> sides;
    PriceBounds bounds;
    int deferredMatch = 0;        // a value of Field::DeferredMatch, shown by arrows beside the heads
    bool withholdsDepth = false;  // only the best prices are shown
};

Book ReadBook(const CStockKey& symbol, Lot lot = Lot::Board);
Book ReadBook(const CStockKey& symbol, BookSideFields bids, BookSideFields asks, int levels = BOOK_LEVELS);
