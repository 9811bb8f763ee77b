#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <map>

// The colour numbers that the code uses by name. resources/colors/trade.txt has all of them.
namespace ColorIndexVelt {
enum : int { Buy = 0, Sell = 1, Ground = 4, NoSide = 5, BuyGround = 39, SellGround = 40 };
}

// The colours of order windows, by number. Main thread only.
class CTradeColor {
public:
    // Reads a "colorset" with "color" elements, each with ID and Value. These colours are used in every style. FALSE
    // when `xml` is no colorset.
    BOOL SetColor(cstr xml);

    // Returns the colour with this number: the one from SetColor, else that of the current style, else that of the
    // active broker, else black.
    COLORREF GetColor(int index) const;

private:
    std::map<int, COLORREF> m_setColors;
};

COLORREF GetColor(int index);  // short for CDealMgr::oColor.GetColor
