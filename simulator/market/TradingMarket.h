#pragma once

#include "protocol/feed/Quote.h"

// IMarketListener is told when the market moves. Its functions are called with the services' lock held, and the new
// data can be read.
class IMarketListener {
public:
    virtual ~IMarketListener() = default;

    // Called for a trade, and for a change of an order book or a trading state. This happens for every symbol, so
    // return quickly for those that do not matter.
    virtual void OnQuoteChanged(SymbolHandle symbol, Lot lot) = 0;

    // Called for each new second of the market's clock. When the clock jumps, the seconds in between are left out.
    virtual void OnSecond() = 0;

    // Called at the end of each day, when all symbols are closed and have their final prices. Also for a day from which
    // the clock jumps away.
    virtual void OnDayClosed(int date) = 0;
    virtual void OnDayOpened(int date) = 0;
};

// The market as a broker sees it.
class ITradingMarket {
public:
    virtual ~ITradingMarket() = default;

    virtual int TradingDate() const = 0;
    virtual SymbolHandle Find(const CString& id) const = 0;
    // Finds the symbol with a trade code such as "2330", "TXFA7" or "TXO23000A7".
    virtual SymbolHandle FindByTradeCode(const CString& code) const = 0;
    virtual SharedAttr Attr(SymbolHandle symbol) const = 0;

    // The symbol's quote. Its trading date is 0 when there is no such symbol, or it has no odd lots.
    virtual Quote GetQuote(SymbolHandle symbol, Lot lot) const = 0;

    // Adds a listener. Call this with the services' lock held, or before the services' thread runs.
    virtual void AddListener(IMarketListener& listener) = 0;
    virtual void RemoveListener(IMarketListener& listener) = 0;
};
