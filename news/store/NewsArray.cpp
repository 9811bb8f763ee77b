/*
 * Keeps lists of headlines picked from the news store, newest first. QueryNews fills the rows and
 * remembers its criteria and limit, which InsertNews then applies to single headlines that arrive
 * later. CVELNewsArray adds headlines from before the store's first day. The rows share their
 * objects with the store, so comparing pointers shows whether a headline has changed. They must
 * stay sorted by NewestFirst, because searching and inserting rely on bisection.
 */
#include "news/store/NewsArray.h"

#include "market/RelatedSymbols.h"
#include "market/StockNewsArray.h"
#include "news/store/NewsCage.h"
#include "platform/core/Calendar.h"

namespace {

constexpr int SHARED_NEWS_RELATION = 5;

bool Passes(const std::optional<CNewsCriteria::Codes>& wanted, const std::vector<CString>& codes)
{
    return !wanted || std::ranges::any_of(codes, [&](cstr code) { return wanted->contains(code); });
}

}  // namespace

void CNewsCriteria::AddSymbolNewsIDs(cstr symbol)
{
    if (!symbols)
        symbols.emplace();
    symbols->insert(symbol);
    for (cstr related : GetRelatedSymbolIDs(symbol, SHARED_NEWS_RELATION))
        symbols->insert(related);
}

bool CNewsCriteria::Matches(const CNewsItem& item) const
{
    return item.date >= fromDate && item.date <= toDate && (!providers || providers->contains(item.provider))
           && Passes(categories, item.codes) && Passes(symbols, item.codes);
}

// NewsTick is not among them, since InsertNews can take in the one headline that such a notice
// names.
bool ReplacesNews(int event)
{
    using namespace NyDEvent;
    return event == SystemStatus || event == DirectoryChange || event == NewsProviderChange || event == NewsSunrise
           || event == NewsTickList;
}

bool CNewsArray::QueryNews(CNewsCriteria criteria, int maxCount)
{
    m_criteria = std::move(criteria);
    m_maxCount = maxCount;
    const std::vector<NewsItemPtr> before = std::exchange(m_rows, {});
    for (const NewsItemPtr& item : GetNewsCage().GetItems()) {
        // The store is sorted newest first, so the first headline before fromDate ends the search,
        // and a limit keeps the newest ones.
        if (GetCount() == maxCount || item->date < m_criteria.fromDate)
            break;
        if (m_criteria.Matches(*item))
            m_rows.push_back(item);
    }
    // Compares pointers. This is enough because the store keeps the object of an unchanged
    // headline and makes a new one for a changed headline.
    return m_rows != before;
}

bool CNewsArray::InsertNews(const NewsDetail& notice)
{
    // The store must have taken in the event before, or the headline is not found here.
    const NewsItemPtr item = GetNewsCage().FindHeadline(notice);
    if (!item)
        return false;
    const bool isWanted = m_criteria.Matches(*item);
    // FindNews goes by date, time, provider and number, so it may find an earlier version. Only
    // the same object means that nothing is to be done.
    if (isWanted && GetItem(FindNews(item)) == item)
        return false;
    // The earlier version is sought by its ID, not by its place, since a correction may have
    // changed the time. It goes even if the new version no longer meets the criteria.
    const bool isCorrection = std::erase_if(m_rows, [&](const NewsItemPtr& row) { return row->IsNamedBy(notice); }) > 0;
    if (isWanted)
        m_rows.insert(std::ranges::lower_bound(m_rows, item, NewestFirst()), item);
    // With a limit of 50 and 50 rows, an insertion makes 51, and the oldest is cut off.
    m_rows.resize(std::min(GetCount(), m_maxCount));
    return isWanted || isCorrection;
}

int CNewsArray::FindNews(const NewsItemPtr& item) const
{
    if (!item)
        return -1;
    const auto found = std::ranges::equal_range(m_rows, item, NewestFirst());
    return found.empty() ? -1 : static_cast<int>(found.begin() - m_rows.begin());
}

void CVELNewsArray::QuerySymbolNews(cstr symbol, int fromDate, int toDate)
{
    CNewsCriteria criteria{.fromDate = fromDate, .toDate = toDate};
    criteria.AddSymbolNewsIDs(symbol);
    QueryNews(std::move(criteria));

    const CNewsCage& store = GetNewsCage();
    // The store covers the whole period. An empty store gives 0 and ends here as well.
    if (store.GetFirstNewsDate() <= fromDate)
        return;
    // Only the days before the store's first are asked for. If the store begins on the 10th and
    // fromDate is the 5th, lastDate is the 9th, and 9 - 5 + 1 = 5 days are read.
    const int lastDate = std::min(toDate, AddDays(store.GetFirstNewsDate(), -1));
    CStockNewsArray older;
    older.Open(symbol, lastDate, DayNumberOf(lastDate) - DayNumberOf(fromDate) + 1);
    for (int index = 0; index < older.GetCount(); ++index) {
        if (const NewsItemPtr item = CNewsItem::Make(*older.GetHeadline(index));
            item && store.HasProvider(item->provider))
            m_rows.push_back(item);
    }
    // The older rows were appended in the order of their source, but FindNews needs them sorted.
    std::ranges::sort(m_rows, NewestFirst());
}
