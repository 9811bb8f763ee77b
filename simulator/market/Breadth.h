#pragma once

#include "simulator/market/Instrument.h"

// Statistics of an index: sums over its members. Amounts of money are in units of 10,000 dollars.

// Activity: what has been traded today.
struct Activity {
    double volume = 0;
    double trades = 0;
    double turnover = 0;

    void Add(const Quote& quote);
};

// WaitingOrders: the orders that wait in the order books of an index's members, added up.
struct WaitingOrders {
    double bidVolume = 0;
    double bidAmount = 0;
    double askVolume = 0;
    double askAmount = 0;

    void Add(const CInstrument& instrument, int levels = std::tuple_size_v<BookSide>);
};

struct MarketBreadth {
    struct Group {
        int count = 0;
        double turnover = 0;
    };

    Activity activity;
    Group advancing, declining, unchanged, atLimitUp, atLimitDown, atBid, atAsk, atHigh, atLow;
    double innerTurnover = 0;
    double outerTurnover = 0;

    void Add(const Quote& quote);
};

struct MemberBooks {
    WaitingOrders all;
    WaitingOrders effective;  // orders at the price levels next to the last price
    WaitingOrders weighted;   // only the orders for members that weigh more than the average one
};

MarketBreadth BreadthOfMembers(const CInstrument& index);
MemberBooks BooksOfMembers(const CInstrument& index);

// Makes up figures for an index whose members are not listed here. They fit its own move and turnover.
MarketBreadth ImagineBreadth(const CInstrument& index, int seconds);
Activity ImagineActivity(const CInstrument& index);
MemberBooks ImagineBooks(const CInstrument& index, int seconds);
