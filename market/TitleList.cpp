/*
 * Gives a pane its own copy of a column set and compares it on request with the manager's set;
 * CheckChanged only reports, and leaves the copy as it is.
 */
#include "market/TitleList.h"

#include "modules/lists/TitleMgr.h"

CTitleList::CTitleList(const CVELTitle& title, const CVELTitleMgr& titles)
    : CVELTitle(title)
    , m_titles(titles)
{
}

CString CTitleList::GetFieldName(int level, int column) const
{
    return CVELTitleMgr::GetFieldName(GetField(level, column));
}

CTitleList::Changes CTitleList::CheckChanged() const
{
    // Looked up by ID at each call, since the set may have been deleted meanwhile.
    const CVELTitle* now = m_titles.GetTitle(GetID());
    if (!now)
        return {.isGone = true};
    return {.name = now->GetName() != GetName(),
            .cycleTime = now->GetCycleTime() != GetCycleTime(),
            .fields = now->GetColumns() != GetColumns()};
}
