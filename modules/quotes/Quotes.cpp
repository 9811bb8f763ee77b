/*
 * Forwards the public quote functions: subscriptions go to CQuoteModule, and reads go to the feed
 * through AskFeed. Snapshots are corrected on the way out, where a 0 that stands for a missing
 * price is replaced. The board quote is mended from its own trades and the odd-lot quote from the
 * odd-lot trades.
 */
#include "modules/quotes/Quotes.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

namespace {

// Searches from the newest trade back, so prices of 9500, 9510 and 0 give 9510. Without a priced
// trade the result is NO_VALUE.
int FindLastPrice(const SharedSeries<Trade>& trades)
{
    for (const Trade& trade : trades | std::views::reverse) {
        if (trade.price > 0)
            return trade.price;
    }
    return NO_VALUE;
}

// Servers may send 0 for a price that does not exist. Only a spread can be traded at 0. `trades` keep the last real
// price: without it, windows and order forms would take yesterday's close.
void DropMissingPrices(Quote& quote, const SharedSeries<Trade>& trades)
{
    if (quote.last == 0)
        quote.last = FindLastPrice(trades);
    for (int Quote::*price : {&Quote::open, &Quote::high, &Quote::low, &Quote::previousTrade}) {
        if (quote.*price == 0)
            quote.*price = NO_VALUE;
    }
}

}  // namespace

Subscription NyDAddQuote(const CString& symbols)
{
    return CQuoteModule::Get().Subscribe(0, symbols);
}

BOOL NyDUpdateQuote(Subscription subscription, const CString& symbols)
{
    // Subscribe takes 0 as a request for a new subscription, so the number of a failed one must be
    // stopped here.
    return subscription != 0 && CQuoteModule::Get().Subscribe(subscription, symbols) != 0;
}

BOOL NyDRemoveQuote(Subscription subscription)
{
    return CQuoteModule::Get().Unsubscribe(subscription);
}

void NyDUpdateData(const CString& symbols)
{
    CQuoteModule& module = CQuoteModule::Get();
    for (const SharedAttr& attr : NyDGetBaseAttrs(symbols)) {
        if (!attr)
            continue;
        module.notices.Post({NyDEvent::SymbolChange, attr->id, attr->handle, SeriesDetail()});
        module.SendSignalsOf(attr->id);
    }
}

QuoteSnapshot NyDGetQuote(SymbolHandle symbol)
{
    QuoteSnapshot now = AskFeed(&IQuoteFeed::Snapshot, symbol);
    // attr is tested first: it is null for an unknown handle, and the type is read through it.
    if (!now.attr || (now.attr->type == SymbolType::Futures && now.attr->subType == SubType::Spread))
        return now;
    DropMissingPrices(now.quote, now.trades);
    if (now.oddQuote)
        DropMissingPrices(*now.oddQuote, now.oddTrades);
    return now;
}

MinuteSeries NyDGetMinutes(SymbolHandle symbol, Lot lot)
{
    return AskFeed(&IQuoteFeed::Minutes, symbol, lot);
}

FieldSeries NyDGetFieldSeries(SymbolHandle symbol, int series)
{
    return AskFeed(&IQuoteFeed::Series, symbol, series);
}

std::vector<FixPage> NyDGetFixPages(SymbolHandle symbol)
{
    return AskFeed(&IQuoteFeed::FixPages, symbol);
}
