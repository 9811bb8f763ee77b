#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <map>

// Numbers that are used by name; all of them are in resources/colors/trade.txt.
namespace ColorIndexVelt {
enum : int { Buy = 0, Sell = 1, Ground = 4, NoSide = 5, BuyGround = 39, SellGround = 40 };
}

// The colours of order windows, by number. Main thread only.
class CTradeColor {
public:
    // A "colorset" of "color" elements with ID and Value, which then holds in every style. FALSE: it is none.
    BOOL SetColor(cstr xml);

    // The colour that was set, else that of the current style, else the active broker's, else black. A broker knows
    // nothing of styles: his light grounds would lie under the white texts of a dark one.
    COLORREF GetColor(int index) const;

private:
    std::map<int, COLORREF> m_setColors;
};

COLORREF GetColor(int index);  // a colour of CDealMgr::oColor
