#pragma once

#include "platform/core/Geometry.h"

#include <array>

// Where the ten views of the Hong Kong page lie, in this order: quote list, the stock's texts, trades, inner and outer
// volume, bids and asks, tabs of prices, ratings, broker queue, tabs of charts, news. Those without room are empty.
std::array<CRect, 10> LayOutHKPage(CSize room, int rowHeight);
