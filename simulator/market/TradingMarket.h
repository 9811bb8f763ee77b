#pragma once

#include "protocol/feed/Quote.h"

// IMarketListener is told when the market moves. Its functions are called with the services' lock held, and the new
// data can be read.
class IMarketListener {
public:
    virtual ~IMarketListener() = default;

    // Called for a trade, or a change of book or state. This happens for every symbol, so return quickly for those that
    // do not matter.
    virtual void OnQuoteChanged(SymbolHandle symbol, Lot lot) = 0;

    // Called when the clock shows a new second. A jump passes over seconds.
    virtual void OnSecond() = 0;

    // Called when every symbol is closed, with its final prices, also for a day that a jump leaves.
    virtual void OnDayClosed(int date) = 0;
    virtual void OnDayOpened(int date) = 0;
};

// The market as a broker sees it.
class ITradingMarket {
public:
    virtual ~ITradingMarket() = default;

    virtual int TradingDate() const = 0;
    virtual SymbolHandle Find(const CString& id) const = 0;
    virtual SymbolHandle FindByTradeCode(const CString& code) const = 0;  // "2330", "TXFA7", "TXO23000A7"
    virtual SharedAttr Attr(SymbolHandle symbol) const = 0;

    // The symbol's quote. An unknown symbol, and odd lots of one that has none, give a quote with trading date 0.
    virtual Quote GetQuote(SymbolHandle symbol, Lot lot) const = 0;

    // Call this with the services' lock held, or before their thread runs.
    virtual void AddListener(IMarketListener& listener) = 0;
    virtual void RemoveListener(IMarketListener& listener) = 0;
};
