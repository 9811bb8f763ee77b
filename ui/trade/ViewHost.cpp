/*
 * Keeps shared items in the order of their insertion, with a unique key for each; FindCacheItem
 * compares whole keys, GetCacheItems only their text.
 */
#include "ui/trade/ViewHost.h"

#include <algorithm>

bool CVeltCache::AddCacheItem(CacheItemPtr item)
{
    // For a duplicate key, the item already stored stays and the new one is dropped.
    if (!item || FindCacheItem(item->GetKey()))
        return false;
    m_cache.push_back(std::move(item));
    return true;
}

std::vector<CacheItemPtr> CVeltCache::GetCacheItems(cstr text) const
{
    std::vector<CacheItemPtr> items;
    std::ranges::copy_if(m_cache, std::back_inserter(items),
                         [&](const CacheItemPtr& item) { return item->GetKey().text == text; });
    return items;
}

CacheItemPtr CVeltCache::FindCacheItem(const CVeltCacheItem::Key& key) const
{
    const auto found = std::ranges::find(m_cache, key, &CVeltCacheItem::GetKey);
    return found != m_cache.end() ? *found : nullptr;
}
