/*
 * Keeps one CStockKey for each ID and counts its uses, so that callers and lists naming the same
 * symbol share one record. A list holds one use for each of its entries and gives it back when it
 * is replaced. Events go to the record of the symbol that they name, or to all records when a
 * whole exchange is concerned.
 */
#include "modules/records/StockkeyPoolMgr.h"

#include <utility>

CStockKey* CStockkeyPoolMgr::AddPoolStockKey(cstr id)
{
    auto found = m_entries.find(id);
    if (found == m_entries.end()) {
        auto key = std::make_unique<CStockKey>();
        // The entry is made only after Setup has succeeded, so an unknown ID leaves nothing
        // behind.
        if (!key->Setup(id))
            return nullptr;
        key->UpdateQuote();
        found = m_entries.emplace(id, Entry{std::move(key)}).first;
    }
    ++found->second.uses;
    return found->second.symbol.get();
}

CStockKey* CStockkeyPoolMgr::GetPoolStockKey(cstr id) const
{
    const auto found = m_entries.find(id);
    return found == m_entries.end() ? nullptr : found->second.symbol.get();
}

int CStockkeyPoolMgr::GetStockKeyRefCount(cstr id) const
{
    const auto found = m_entries.find(id);
    return found != m_entries.end() ? found->second.uses : 0;
}

void CStockkeyPoolMgr::DelPoolStockKey(cstr id)
{
    const auto found = m_entries.find(id);
    if (found != m_entries.end() && --found->second.uses == 0)
        m_entries.erase(found);
}

void CStockkeyPoolMgr::ClearPoolStockKey()
{
    m_entries.clear();
    // Clearing the pool has already ended the lists' uses; IDs left here would be given back a
    // second time at the next update.
    for (auto& [list, ids] : m_lists)
        ids.clear();
}

CStockkeyPoolMgr::ListHandle CStockkeyPoolMgr::AddQuoteListWithData(cstr ids)
{
    m_lists.try_emplace(++m_lastList);
    UpdateQuoteListWithData(m_lastList, ids);
    return m_lastList;
}

// Replaces the symbols of a list. Adds the new ones before it drops the old ones, so that symbols in both lists keep
// their CStockKey.
bool CStockkeyPoolMgr::UpdateQuoteListWithData(ListHandle list, cstr ids)
{
    const auto found = m_lists.find(list);
    if (found == m_lists.end())
        return false;
    std::vector<CString> added;
    for (cstr id : Split(ids, ',', EmptyParts::Skip)) {
        // A symbol named twice is kept twice, so its two uses are also given back twice.
        if (AddPoolStockKey(id))
            added.push_back(id);
    }
    for (cstr id : std::exchange(found->second, std::move(added)))
        DelPoolStockKey(id);
    return true;
}

void CStockkeyPoolMgr::UpdateStocksData(cstr ids)
{
    for (cstr id : Split(ids, ',')) {
        if (CStockKey* symbol = GetPoolStockKey(id))
            symbol->UpdateQuote();
    }
}

int CStockkeyPoolMgr::DoNyDSDataNotify(int event, const NyDNotify* notice)
{
    if (!notice)
        return 0;
    if (event != NyDEvent::ExchChange && event != NyDEvent::ExchSymbolChange) {
        CStockKey* symbol = GetPoolStockKey(notice->symbol);
        return symbol && symbol->OnNyDSDataNotify(event, notice);
    }
    int concerned = 0;
    for (auto& [id, entry] : m_entries)
        concerned += entry.symbol->OnNyDSDataNotify(event, notice);
    return concerned;
}
