#include "modules/quotes/Quotes.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

namespace {

// Servers may send 0 for a price that does not exist. Only a spread can be traded at 0.
void DropMissingPrices(Quote& quote)
{
    for (int Quote::*price : {&Quote::open, &Quote::high, &Quote::low, &Quote::last, &Quote::previousTrade}) {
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
    if (!now.attr || (now.attr->type == SymbolType::Futures && now.attr->subType == SubType::Spread))
        return now;
    DropMissingPrices(now.quote);
    if (now.oddQuote)
        DropMissingPrices(*now.oddQuote);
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
