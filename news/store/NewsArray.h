#pragma once

#include "news/store/NewsItem.h"

#include <climits>
#include <unordered_set>

// CNewsCriteria: conditions for headlines. A set that is given lets only its members through; an empty one nothing.
struct CNewsCriteria {
    using Codes = std::unordered_set<CString>;

    void AddSymbolNewsIDs(cstr symbol);  // the symbol, and those under which its news appear
    bool Matches(const CNewsItem& item) const;

    std::optional<Codes> providers;
    std::optional<Codes> categories;
    std::optional<Codes> symbols;
    int fromDate = 0;
    int toDate = INT_MAX;
};

// After these events any headline of the store may have come or gone.
bool ReplacesNews(int event);

// The headlines of the store that pass some criteria, newest first.
class CNewsArray {
public:
    static constexpr int NO_LIMIT = INT_MAX;

    // True: the rows have changed.
    bool QueryNews(CNewsCriteria criteria, int maxCount = NO_LIMIT);
    bool InsertNews(const NewsDetail& notice);  // inserts the headline if it meets the criteria of the last query

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    NewsItemPtr GetItem(int index) const { return index >= 0 && index < GetCount() ? m_rows[index] : nullptr; }
    int FindNews(const NewsItemPtr& item) const;  // -1: not listed

protected:
    std::vector<NewsItemPtr> m_rows;

private:
    CNewsCriteria m_criteria;
    int m_maxCount = NO_LIMIT;
};

// CVELNewsArray: the headlines of a symbol. Days that the store holds come from there, earlier ones from the quote
// service.
class CVELNewsArray : public CNewsArray {
public:
    // `toDate` may be INT_MAX, for all that is still to come.
    void QuerySymbolNews(cstr symbol, int fromDate, int toDate);
};
