#pragma once

#include "news/store/NewsItem.h"

#include <map>
#include <set>

// The news store: every headline of the providers that the user may read. Main thread only.
class CNewsCage {
public:
    using Items = std::set<NewsItemPtr, NewestFirst>;

    // Updates the store after an event of the quote service. Call this before the windows hear of the event. False: the
    // event was empty, and the windows need not hear of it.
    bool OnNewsNotify(int event, const NyDNotify& notice);

    // Reads the categories from the quote service. If that fails, the old ones stay.
    void LoadCategories();
    // reads the list of providers again, and the headlines of `changedProvider` or, without one, of all
    void RefreshProviders(cstr changedProvider = {});
    void RemoveProviders();
    // Reads the headlines of these providers again, or of all if none are given. The windows then get an event.
    void UpdateNews(const std::vector<CString>& providers = {});
    void Store(NewsHeadline headline);

    const std::vector<NewsProviderInfo>& GetProviders() const { return m_providers; }
    bool HasProvider(cstr id) const;
    const std::vector<NewsCategoryInfo>& GetCategories() const { return m_categories; }
    const Items& GetItems() const { return m_items; }
    NewsItemPtr FindHeadline(const NewsDetail& notice) const;

    // The dates of the oldest and the newest headline in the store; 0 when it is empty.
    int GetFirstNewsDate() const { return m_items.empty() ? 0 : (*m_items.rbegin())->date; }
    int GetLastNewsDate() const { return m_items.empty() ? 0 : (*m_items.begin())->date; }

private:
    // identifies a headline: its provider, its date and its number on that day
    using NewsId = std::tuple<CString, int, int>;

    void LoadProvider(cstr id);
    void FetchHeadlines(const NewsDetail& stretch);
    void RemoveProviderNews(cstr id);

    std::vector<NewsProviderInfo> m_providers;
    std::vector<NewsCategoryInfo> m_categories;
    Items m_items;
    std::map<NewsId, NewsItemPtr> m_itemsById;
};

CNewsCage& GetNewsCage();
