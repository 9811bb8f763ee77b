#pragma once

#include "protocol/feed/Quote.h"
#include "simulator/market/Random.h"

// The best prices on both sides. At a limit one of them is NO_VALUE.
struct Touch {
    int bid = NO_VALUE;
    int ask = NO_VALUE;
};

// The two prices of the grid that enclose the fair price, inside the limits.
Touch TouchAround(double fairPrice, const Quote& quote, const SpreadRule& rule);

// Lays five levels a side behind the touch; a price that stays in the book keeps its volume.
void MoveBook(Quote& quote, Touch touch, const BaseAttr& attr, Lot lot, CRandom& random);

// Orders come and go at one of the levels.
void StirBook(Quote& quote, CRandom& random);

// A trade uses up volume at the touch; when all is gone, new orders stand there.
void TakeFromBook(Quote& quote, const Trade& trade, CRandom& random);
