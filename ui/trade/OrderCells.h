// Entry cells that start from an order's value. They do not write it back: their view does, when it is told.
#pragma once

#include "ui/report/EntryCells.h"

struct COrder;

COLORREF GetSideColor(char side);
COLORREF GetTrendColor(double change);  // the user's colour for prices that rise or fall

// True: a press beside the entry has ended it. The press may be on the button that sends, and what goes out is what the
// row said: no other term may follow from the entry then.
bool IsEntryEndedByPress();

// Values are NyT_BS.
struct CVeltRecItemRadioBS : CVeltRecItemRadio {
    explicit CVeltRecItemRadioBS(char side);

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
};

// Values are NyT_TT, of shares.
struct CVeltRecItemComboTT : CVeltRecItemCombo {
    explicit CVeltRecItemComboTT(int tradeType);
};

// Values are NyT_OT.
struct CVeltRecItemComboOT : CVeltRecItemCombo {
    explicit CVeltRecItemComboOT(int orderType);
};

// Values are NyT_COND.
struct CVeltRecItemComboCond : CVeltRecItemCombo {
    explicit CVeltRecItemComboCond(char condition);
};

// Values are NyT_OFFSET.
struct CVeltRecItemComboOffset : CVeltRecItemCombo {
    explicit CVeltRecItemComboOffset(int offset);
};

// A volume in lots, shares or contracts, as the screen counts them.
struct CVeltRecItemVolume : CVeltRecItemComboSpin {
    explicit CVeltRecItemVolume(const COrder& order);
};

// CVeltRecItemPrice: its kind is the order's NyT_PT.
struct CVeltRecItemPrice : CVeltRecItemComboSpin {
    explicit CVeltRecItemPrice(const COrder& order);
};

using CVeltRecItemComboSpinButton2 = CVeltRecItemPrice;  // the kinds of price are in its list, not on a button
using CVeltRecItemComboBroke = CVeltRecItemCombo;        // the view gives the market makers as choices
