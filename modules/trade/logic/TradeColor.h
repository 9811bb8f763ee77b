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

    // The colour from SetColor, or else from the current style, or else from the active broker, or else black. The
    // style comes before the broker, whose light backgrounds would make the white texts of a dark style unreadable.
    COLORREF GetColor(int index) const;

private:
    std::map<int, COLORREF> m_setColors;
};

COLORREF GetColor(int index);  // a colour of CDealMgr::oColor
