#pragma once

#include "news/store/NewsItem.h"

#include <climits>
#include <unordered_set>

// CNewsCriteria: conditions for headlines. If one of the sets is given, a headline must have a code that is in the set.
// So an empty set excludes all headlines.
struct CNewsCriteria {
    using Codes = std::unordered_set<CString>;

    void AddSymbolNewsIDs(cstr symbol);  // adds the symbol, and others under which its news are published
    bool Matches(const CNewsItem& item) const;

    std::optional<Codes> providers;
    std::optional<Codes> categories;
    std::optional<Codes> symbols;
    int fromDate = 0;
    int toDate = INT_MAX;
};

// True for events after which all lists of headlines must be read again.
bool ReplacesNews(int event);

// The headlines of the store that pass some criteria, newest first.
class CNewsArray {
public:
    static constexpr int NO_LIMIT = INT_MAX;

    // Lists the newest headlines that meet the criteria. Returns true when the rows have changed.
    bool QueryNews(CNewsCriteria criteria, int maxCount = NO_LIMIT);
    bool InsertNews(const NewsDetail& notice);  // inserts the headline if it meets the criteria of the last query

    int GetCount() const { return static_cast<int>(m_rows.size()); }
    NewsItemPtr GetItem(int index) const { return index >= 0 && index < GetCount() ? m_rows[index] : nullptr; }
    int FindNews(const NewsItemPtr& item) const;  // returns the row of the headline; -1: it is not listed

protected:
    std::vector<NewsItemPtr> m_rows;

private:
    CNewsCriteria m_criteria;
    int m_maxCount = NO_LIMIT;
};

// CVELNewsArray: the headlines of a symbol. Headlines that are older than all in the store come from the quote service.
class CVELNewsArray : public CNewsArray {
public:
    // Lists the symbol's headlines between two dates. With INT_MAX as `toDate`, news that are still to come are listed,
    // too.
    void QuerySymbolNews(cstr symbol, int fromDate, int toDate);
};
