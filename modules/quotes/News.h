#pragma once

#include "platform/core/Types.h"
#include "protocol/feed/News.h"

// News headlines and texts, sorted by provider and date.

std::vector<NewsProviderInfo> NyDGetNewsProviderInfos();
std::vector<NewsCategoryInfo> NyDGetNewsCategoryInfos();

// NyDAddNews and NyDRemoveNews switch the provider's events on and off: NewsSunrise, NewsTick, NewsTickList.
BOOL NyDAddNews(const CString& provider);
BOOL NyDRemoveNews(const CString& provider);

// Posts events for all headlines again; an empty `provider` means all providers.
void NyDUpdateNews(const CString& provider);

std::vector<NewsDayInfo> NyDGetNewsSymbolInfos(const CString& provider);  // the days with headlines, oldest first
std::vector<NewsHeadline> NyDGetNewsHeadline(const CString& provider, int date, int firstSequence, int count);
CString NyDGetNewsDetail(const CString& provider, int date, int sequence);  // empty: the text is not available

// Headlines of all providers about a symbol, newest first, from the `days` days that end with `date`.
std::vector<NewsHeadline> NyDGetStockNewsHeadline(const CString& symbol, int date, int days);
