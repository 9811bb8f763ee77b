/*
 * Stores the headlines of the providers that the user may read, and keeps them up to date from the
 * events of the quote service. OnNewsNotify decides how much to read again: the provider list, one
 * provider, or a stretch of headlines. What is read passes through Store, which puts the same
 * object into m_items, sorted for the lists, and into m_itemsById, for finding it by its ID. The
 * two must change together.
 */
#include "news/store/NewsCage.h"

#include "modules/login/LoginInfo.h"
#include "modules/quotes/News.h"

namespace {

// Returns the providers whose news the user may read. If the login says nothing about news, he may read all.
std::vector<NewsProviderInfo> AuthorizedAmong(std::vector<NewsProviderInfo> providers)
{
    const std::vector<LoginRight> rights = VELSGetLoginInfoAuth(RightKind::News);
    std::erase_if(providers, [&](const NewsProviderInfo& provider) {
        const auto right =
            std::ranges::find_if(rights, [&](const LoginRight& each) { return EqualsNoCase(each.id, provider.id); });
        // Once the login lists any right to news, a provider that it does not name is dropped just
        // like one whose right is not in force.
        return !rights.empty() && (right == rights.end() || !right->isInForce);
    });
    return providers;
}

}  // namespace

CNewsCage& GetNewsCage()
{
    static CNewsCage cage;
    return cage;
}

bool CNewsCage::OnNewsNotify(int event, const NyDNotify& notice)
{
    const NewsDetail& news = notice.As<NewsDetail>();
    switch (event) {
    case NyDEvent::SystemStatus:
        // A line that is not up changes nothing in the store, but the result is still true, so the
        // windows hear of it.
        if (!LineStatus::IsUp(notice.As<StatusDetail>().status))
            break;
        [[fallthrough]];
    case NyDEvent::DirectoryChange:
    case NyDEvent::NewsProviderChange:
        LoadCategories();
        RefreshProviders(news.provider);
        break;
    case NyDEvent::NewsCategoryChange: LoadCategories(); break;
    case NyDEvent::NewsSunrise:
    case NyDEvent::NewsTick:
    case NyDEvent::NewsTickList:
        if (news.provider.empty())
            return false;
        // For an unknown provider the list is read again. Without an argument RefreshProviders
        // reloads all headlines, so the new one needs no fetch of its own. For a known provider,
        // NewsSunrise reloads all its headlines, while a tick fetches only those named in the
        // notice.
        if (!HasProvider(news.provider))
            RefreshProviders();
        else if (event == NyDEvent::NewsSunrise)
            LoadProvider(news.provider);
        else
            FetchHeadlines(
                {news.provider, news.date, news.firstSequence, event == NyDEvent::NewsTick ? 1 : news.count});
    }
    return true;
}

void CNewsCage::LoadCategories()
{
    std::vector<NewsCategoryInfo> categories = NyDGetNewsCategoryInfos();
    for (NewsCategoryInfo& category : categories) {
        // The codes of headlines are trimmed in CNewsItem::Make, too, so both sides compare equal.
        category.code.Trim();
        category.parent.Trim();
    }
    if (!categories.empty())
        m_categories = std::move(categories);
}

void CNewsCage::RefreshProviders(cstr changedProvider)
{
    const std::vector<NewsProviderInfo> offered = NyDGetNewsProviderInfos();
    // An empty answer leaves the store as it is instead of clearing it.
    if (offered.empty())
        return;
    const std::vector<NewsProviderInfo> providers = AuthorizedAmong(offered);
    // Compares only the IDs, in their order, after the login's rights have been applied. If they
    // are the same and a provider is named, only that one is loaded again.
    const bool reloadsAll =
        changedProvider.empty()
        || !std::ranges::equal(providers, m_providers, {}, &NewsProviderInfo::id, &NewsProviderInfo::id);
    // Must come before m_providers is replaced, as it signs off the old providers one by one.
    if (reloadsAll)
        RemoveProviders();
    m_providers = providers;
    for (const NewsProviderInfo& provider : providers) {
        if (reloadsAll || provider.id == changedProvider)
            LoadProvider(provider.id);
    }
}

void CNewsCage::RemoveProviders()
{
    // The exchange empties m_providers at once, while the loop runs over the old list.
    for (const NewsProviderInfo& provider : std::exchange(m_providers, {}))
        NyDRemoveNews(provider.id);
    m_items.clear();
    m_itemsById.clear();
}

void CNewsCage::UpdateNews(const std::vector<CString>& providers)
{
    for (const NewsProviderInfo& provider : m_providers) {
        if (providers.empty() || std::ranges::count(providers, provider.id) > 0) {
            LoadProvider(provider.id);
            NyDUpdateNews(provider.id);
        }
    }
}

// Adds a headline, or replaces the old one if it is sent again. If it has not changed, the old object stays, since
// lists may hold it.
void CNewsCage::Store(NewsHeadline headline)
{
    // Make has put title, time and codes into their final form, so the comparison below is between
    // like and like.
    const NewsItemPtr item = CNewsItem::Make(std::move(headline));
    if (!item)
        return;
    // For a new headline this creates an entry with a null pointer, which the last line fills. As
    // a reference it also lets that line update the map.
    NewsItemPtr& held = m_itemsById[{item->provider, item->date, item->sequence}];
    if (held && held->time == item->time && held->title == item->title && held->codes == item->codes)
        return;
    // The old object must leave the set while `held` still points to it, since the set finds it by
    // its old time. Left in, it would stay listed beside a version with another time, or block the
    // insertion of one with the same time.
    if (held)
        m_items.erase(held);
    m_items.insert(held = item);
}

bool CNewsCage::HasProvider(cstr id) const
{
    return std::ranges::count(m_providers, id, &NewsProviderInfo::id) > 0;
}

NewsItemPtr CNewsCage::FindHeadline(const NewsDetail& notice) const
{
    const auto found = m_itemsById.find({notice.provider, notice.date, notice.firstSequence});
    return found == m_itemsById.end() ? nullptr : found->second;
}

void CNewsCage::LoadProvider(cstr id)
{
    // Removing the old headlines first makes those vanish that the service no longer has.
    RemoveProviderNews(id);
    NyDAddNews(id);
    // The numbers of a day start at 1, so a day with 3 headlines is fetched as 1 to 3.
    for (const NewsDayInfo& day : NyDGetNewsSymbolInfos(id))
        FetchHeadlines({id, day.date, 1, day.headlineCount});
}

void CNewsCage::FetchHeadlines(const NewsDetail& stretch)
{
    for (NewsHeadline& headline :
         NyDGetNewsHeadline(stretch.provider, stretch.date, stretch.firstSequence, stretch.count))
        Store(std::move(headline));
}

void CNewsCage::RemoveProviderNews(cstr id)
{
    // Goes through all items, because the set is sorted by date and not by provider.
    std::erase_if(m_items, [&](const NewsItemPtr& item) { return item->provider == id; });
    std::erase_if(m_itemsById, [&](const auto& entry) { return entry.second->provider == id; });
}
