/*
 * Shows the slots of a shared trade buffer as grid rows, where the item number is the slot number.
 * The grid holds no trades itself: each cell, symbol and highlight is looked up in the buffer when
 * needed, so the buffer must outlive the grid.
 */
#include "panes/monitor/matches/MatchGrid.h"

#include "panes/monitor/matches/MatchCell.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NO_TRADES = 47247;  // 尚無成交資料

}  // namespace

CMatchGrid::CMatchGrid(const CMatchGridShowBuffer& matches)
    : m_matches(matches)
{
    EnableColumnSizing(FALSE);
    EnableFlashes(false);
}

QuoteCell CMatchGrid::MakeCell(int item, int field) const
{
    const MatchRecord* match = m_matches.GetMatch(item);
    // An empty slot still gets a cell that knows its field, but has no content.
    return match ? MakeMatchCell(*match, field, GetColorSet(), GetCellOptions()) : QuoteCell{.field = field};
}

CString CMatchGrid::GetSymbolID(int item) const
{
    const MatchRecord* match = m_matches.GetMatch(item);
    return match ? match->attr->id : CString();
}

// Draws the newest trade on a background of its own.
void CMatchGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    if (GetTopItem() + row != m_matches.GetNewestSlot())
        return CMonitorGrid::DrawRow(row, rowRect, dc);
    // The fill covers the whole row, so it must come before the cells are drawn.
    dc->FillSolidRect(rowRect, GetColorSet().GetColor(Color::RefreshBG));
    CGrid::DrawRow(row, rowRect, dc);
}

CString CMatchGrid::GetNotice() const
{
    // Only a grid that begins at slot 0 shows the notice, so grids side by side don't repeat it.
    return m_matches.GetMatches().empty() && GetTopItem() == 0 ? LoadString(IDS_NO_TRADES) : CString();
}
