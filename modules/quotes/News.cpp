#include "modules/quotes/News.h"

#include "modules/quotes/QuoteModule.h"

#include <algorithm>

namespace {

BOOL SwitchNews(const CString& provider, bool isOn)
{
    if (std::ranges::count(NyDGetNewsProviderInfos(), provider, &NewsProviderInfo::id) == 0)
        return FALSE;
    CQuoteModule::Get().SetNewsOn(provider, isOn);
    return TRUE;
}

std::vector<NewsDayInfo> DaysOfAllProviders()
{
    std::vector<NewsDayInfo> days;
    for (const NewsProviderInfo& provider : NyDGetNewsProviderInfos())
        std::ranges::copy(NyDGetNewsSymbolInfos(provider.id), std::back_inserter(days));
    return days;
}

}  // namespace

std::vector<NewsProviderInfo> NyDGetNewsProviderInfos()
{
    return AskFeed(&IQuoteFeed::NewsProviders);
}

std::vector<NewsCategoryInfo> NyDGetNewsCategoryInfos()
{
    return AskFeed(&IQuoteFeed::NewsCategories);
}

BOOL NyDAddNews(const CString& provider)
{
    return SwitchNews(provider, true);
}

BOOL NyDRemoveNews(const CString& provider)
{
    return SwitchNews(provider, false);
}

void NyDUpdateNews(const CString& provider)
{
    for (const NewsDayInfo& day : DaysOfAllProviders()) {
        if (day.headlineCount == 0 || (!provider.empty() && day.provider != provider))
            continue;
        const NewsDetail all{day.provider, day.date, 1, day.headlineCount};
        CQuoteModule::Get().OnNotify({.event = NyDEvent::NewsTickList, .detail = all});
    }
}

std::vector<NewsDayInfo> NyDGetNewsSymbolInfos(const CString& provider)
{
    return AskFeed(&IQuoteFeed::NewsDays, provider);
}

std::vector<NewsHeadline> NyDGetNewsHeadline(const CString& provider, int date, int firstSequence, int count)
{
    std::vector<NewsHeadline> headlines = AskFeed(&IQuoteFeed::Headlines, provider, date);
    std::erase_if(headlines, [&](const NewsHeadline& headline) {
        return headline.sequence < firstSequence || std::int64_t{headline.sequence} - firstSequence >= count;
    });
    return headlines;
}

CString NyDGetNewsDetail(const CString& provider, int date, int sequence)
{
    return AskFeed(&IQuoteFeed::NewsText, provider, date, sequence);
}

std::vector<NewsHeadline> NyDGetStockNewsHeadline(const CString& symbol, int date, int days)
{
    const auto namesSymbol = [&](const NewsHeadline& headline) {
        return std::ranges::any_of(headline.codes, [&](const CString& code) { return EqualsNoCase(code, symbol); });
    };
    std::vector<NewsHeadline> found;
    for (const NewsDayInfo& day : DaysOfAllProviders()) {
        if (day.date <= date && DayNumberOf(date) - DayNumberOf(day.date) < days)
            std::ranges::copy_if(AskFeed(&IQuoteFeed::Headlines, day.provider, day.date), std::back_inserter(found),
                                 namesSymbol);
    }
    std::ranges::stable_sort(found, std::greater(),
                             [](const NewsHeadline& headline) { return std::pair(headline.date, headline.time); });
    return found;
}
