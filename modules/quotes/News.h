#pragma once

#include "platform/core/Types.h"
#include "protocol/feed/News.h"

// Headlines and texts. A provider's day is named by provider and date.

std::vector<NewsProviderInfo> NyDGetNewsProviderInfos();
std::vector<NewsCategoryInfo> NyDGetNewsCategoryInfos();

// Switch the provider's events on and off: NewsSunrise, NewsTick, NewsTickList.
BOOL NyDAddNews(const CString& provider);
BOOL NyDRemoveNews(const CString& provider);

// Announces every headline again; an empty provider means all.
void NyDUpdateNews(const CString& provider);

std::vector<NewsDayInfo> NyDGetNewsSymbolInfos(const CString& provider);  // oldest first
std::vector<NewsHeadline> NyDGetNewsHeadline(const CString& provider, int date, int firstSequence, int count);
CString NyDGetNewsDetail(const CString& provider, int date, int sequence);  // empty: not here

// Headlines of all providers about a symbol, in the days up to and including `date`, newest first.
std::vector<NewsHeadline> NyDGetStockNewsHeadline(const CString& symbol, int date, int days);
