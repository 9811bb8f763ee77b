#pragma once

#include "protocol/feed/Quote.h"
#include "simulator/market/Random.h"

// Touch: the best bid and ask. When the price is at a limit, one of them is NO_VALUE.
struct Touch {
    int bid = NO_VALUE;
    int ask = NO_VALUE;
};

// The two possible prices around the fair price, inside the price limits.
Touch TouchAround(double fairPrice, const Quote& quote, const SpreadRule& rule);

// Fills the book with five levels on each side, beginning at `touch`. A price that stays in the book keeps its volume.
void MoveBook(Quote& quote, Touch touch, const BaseAttr& attr, Lot lot, CRandom& random);

// Changes the volume of one level, as orders that come and go would.
void StirBook(Quote& quote, CRandom& random);

// Takes a trade's volume from the best level. When nothing is left there, new orders fill it.
void TakeFromBook(Quote& quote, const Trade& trade, CRandom& random);
