#include "modules/quotes/Quotes.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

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
    return AskFeed(&IQuoteFeed::Snapshot, symbol);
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
