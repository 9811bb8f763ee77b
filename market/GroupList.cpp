#include "market/GroupList.h"

#include "modules/lists/SymbolListMgr.h"

const SymbolGroup* CGroupList::FindGroup() const
{
    return m_lists.FindGroup(GroupClassOf(m_id.GetType()), m_id.GetID());
}

std::optional<CStockList::Source> CGroupList::ReadSource() const
{
    if (!m_id.IsGroup())
        return std::nullopt;
    const SymbolGroup* group = FindGroup();
    return group ? Source{group->id, group->name, group->symbols} : Source();
}

bool CSpecialList::Setup(const CListID& id)
{
    m_id = id;
    const SymbolGroup* group = FindGroup();
    m_ranking.Setup(group && group->symbols.size() == 1 ? group->symbols.front() : CString());
    m_ranking.UpdateTick(TickSeries::Ranking);
    return Load();
}

void CSpecialList::SetActive(bool active)
{
    if (active)
        Reload();
    else
        m_ranking.Setup(CString());
}

std::optional<CStockList::Source> CSpecialList::ReadSource() const
{
    std::optional<Source> source = CGroupList::ReadSource();
    if (!source || !m_ranking.IsKnown())
        return std::nullopt;
    source->entries.resize(m_ranking.GetTickCurrentIndex(TickSeries::Ranking));
    for (int rank = 0; rank < std::ssize(source->entries); ++rank)
        m_ranking.GetTickFieldString(TickSeries::Ranking, rank, Field::RankedSymbol, source->entries[rank]);
    return source;
}

int CSpecialList::OnDataNotify(int event, const NyDNotify* notice, CUIntArray* rows)
{
    if (!m_ranking.OnNyDSDataNotify(event, notice) || IsCurrent())
        return CGroupList::OnDataNotify(event, notice, rows);
    Load();
    return 1;
}
