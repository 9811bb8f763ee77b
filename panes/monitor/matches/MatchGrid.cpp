#include "panes/monitor/matches/MatchGrid.h"

#include "panes/monitor/matches/MatchCell.h"
#include "platform/drawing/DC.h"
#include "ui/style/ColorSet.h"

CMatchGrid::CMatchGrid(const CMatchGridShowBuffer& matches)
    : m_matches(matches)
{
    EnableColumnSizing(FALSE);
    EnableFlashes(false);
}

QuoteCell CMatchGrid::MakeCell(int item, int field) const
{
    const MatchRecord* match = m_matches.GetMatch(item);
    return match ? MakeMatchCell(*match, field, GetColorSet(), GetCellOptions()) : QuoteCell{.field = field};
}

CString CMatchGrid::GetSymbolID(int item) const
{
    const MatchRecord* match = m_matches.GetMatch(item);
    return match ? match->attr->id : CString();
}

// The newest trade stands out.
void CMatchGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    if (GetTopItem() + row != m_matches.GetNewestSlot())
        return CMonitorGrid::DrawRow(row, rowRect, dc);
    dc->FillSolidRect(rowRect, GetColorSet().GetColor(Color::RefreshBG));
    CGrid::DrawRow(row, rowRect, dc);
}
