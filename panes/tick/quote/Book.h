// The best bids and asks, as CBookLayout shows them.
#pragma once

#include "panes/tick/board/Board.h"

constexpr int BOOK_LEVELS = 5;

// The fields of a record that have the bids or the asks. `price` and `volume` are those of the best level; the fields
// of the next levels have the following numbers.
struct BookSideFields {
    int price = 0;
    int volume = 0;
    int total = 0;  // the field with the total of all levels; 0: there is none, so the levels are added up
};

struct Book {
    enum Side { Bids, Asks };

    struct Levels {
        BookSide levels;
        // the shares of each level that make no whole lot; only emerging stocks have them
        std::array<double, BOOK_LEVELS> oddParts{};
        double total = NO_DOUBLE;
        std::vector<int> orderCounts{};  // the number of orders at each level; empty: not shown
        BookSideFields fields{};         // the fields that a double click passes to the order form; 0: nothing
    };

    std::array<Levels, 2> sides;
    PriceBounds bounds;
    int deferredMatch = 0;        // a value of Field::DeferredMatch, shown as arrows beside the column heads
    bool withholdsDepth = false;  // true: only the best prices are shown
};

Book ReadBook(const CStockKey& symbol, Lot lot = Lot::Board);
Book ReadBook(const CStockKey& symbol, BookSideFields bids, BookSideFields asks, int levels = BOOK_LEVELS);
