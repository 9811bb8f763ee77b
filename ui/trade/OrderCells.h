// Cells that show and change the terms of an order. They start with the order's value, but only the view writes a
// change into the order.
#pragma once

#include "ui/report/EntryCells.h"

struct COrder;

COLORREF GetSideColor(char side);
COLORREF GetTrendColor(double change);  // the user's colour for a rise or a fall

// True: the user has stopped typing in a cell by clicking somewhere else, possibly on the button that sends. The typed
// value must then not change other terms, so that the order is sent as the row has shown it.
bool IsEntryEndedByPress();

// Buy or sell. Values: NyT_BS.
struct CVeltRecItemRadioBS : CVeltRecItemRadio {
    explicit CVeltRecItemRadioBS(char side);

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
};

// The kind of trade, for shares only. Values: NyT_TT.
struct CVeltRecItemComboTT : CVeltRecItemCombo {
    explicit CVeltRecItemComboTT(int tradeType);
};

// Cash, margin and so on. Values: NyT_OT.
struct CVeltRecItemComboOT : CVeltRecItemCombo {
    explicit CVeltRecItemComboOT(int orderType);
};

// How long the order is valid. Values: NyT_COND.
struct CVeltRecItemComboCond : CVeltRecItemCombo {
    explicit CVeltRecItemComboCond(char condition);
};

// Opens or closes a position. Values: NyT_OFFSET.
struct CVeltRecItemComboOffset : CVeltRecItemCombo {
    explicit CVeltRecItemComboOffset(int offset);
};

// The quantity in lots, shares or contracts, as it is usual for the product.
struct CVeltRecItemVolume : CVeltRecItemComboSpin {
    explicit CVeltRecItemVolume(const COrder& order);
};

// CVeltRecItemPrice: the price of an order. GetKind returns its price type, NyT_PT.
struct CVeltRecItemPrice : CVeltRecItemComboSpin {
    explicit CVeltRecItemPrice(const COrder& order);
};

// the name says "button", but this cell offers the price types in its drop-down list
using CVeltRecItemComboSpinButton2 = CVeltRecItemPrice;
using CVeltRecItemComboBroke = CVeltRecItemCombo;  // the list of market makers, which the view fills in
