/*
 * Shows one store of trades, m_matches, in several grids side by side, each starting at the slot
 * where the one before it ends. LayOut derives the number of slots from the rows that fit, then
 * reloads the grids and fits their columns. AddMatches puts trades into slots and redraws only the
 * rows concerned, apart from the first trades. With no grids, LayOut and FitColumns do nothing.
 */
#include "panes/monitor/matches/DUZMatchGrids.h"

#include "panes/monitor/DUZModeData.h"
#include "panes/monitor/MonitorFields.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

#include <numeric>

namespace {

constexpr int ROWS_WITHOUT_GAP = 3;
// FitColumns drops columns from the front of this list, Market first and Change last. It does not
// drop a field that is missing here.
constexpr int ORDER_OF_GIVING_WAY[] = {MonitorField::Market, MonitorField::Note,   Field::TotalVolume, Field::Bid,
                                       Field::Ask,           Field::ChangePercent, Field::Time,        Field::ID,
                                       Field::Volume,        Field::Change};

}  // namespace

const MessageMap DUZMatchGrids::s_messages{
    &CWnd::s_messages,
    {
        {WM_PAINT, &DUZMatchGrids::OnPaint},
        {WM_SIZE, &DUZMatchGrids::LayOut},
        {Notification{CMatchGrid::NEEDS_WIDTH, ID_FIRST_GRID, ID_LAST_GRID}, &DUZMatchGrids::FitColumns},
    }};

BOOL DUZMatchGrids::Create(CWnd* parent, UINT id)
{
    return CWnd::Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, parent, id);
}

void DUZMatchGrids::ShowSettings(const DUZModeData& settings)
{
    // Grids that remain are reused, surplus ones are destroyed, and new places are null until
    // filled below. The IDs count up from ID_FIRST_GRID and must not pass ID_LAST_GRID, or the
    // NEEDS_WIDTH notices of the later grids are not handled.
    m_grids.resize(settings.m_gridCount);
    // Forgets the old widths so that FitColumns applies its result even if the numbers are the
    // same, as the columns may be others now.
    m_widths.clear();
    const std::vector<int> columns = settings.GetColumns(DUZModeData::Matches);
    for (UINT id = ID_FIRST_GRID; auto& grid : m_grids) {
        if (!grid) {
            grid = std::make_unique<CMatchGrid>(m_matches);
            grid->Create(this, {}, id);
        }
        ShowMonitorColumns(*grid, settings, columns);
        grid->SetFixedColumnCount(static_cast<int>(columns.size()));
        ++id;
    }
    LayOut();
}

void DUZMatchGrids::Clear()
{
    m_matches.Clear();
    ReloadGrids();
}

void DUZMatchGrids::AddMatches(std::vector<MatchRecord> matches)
{
    if (matches.empty())
        return;
    if (m_matches.GetMatches().empty() && !m_grids.empty())
        m_grids.front()->Invalidate();  // removes the notice that there are no trades yet
    // The row that was newest until now must lose its mark, so it is redrawn before Add moves the
    // newest slot on.
    MarkChanged(m_matches.GetNewestSlot());
    for (MatchRecord& match : matches)
        MarkChanged(m_matches.Add(std::move(match)));
    // The slot after the newest is redrawn too, wrapping at the end: with 60 slots and the newest
    // in 59, it is slot 0. The test avoids a division by zero while there are no slots.
    if (m_matches.GetSlotCount() > 0)
        MarkChanged((m_matches.GetNewestSlot() + 1) % m_matches.GetSlotCount());
}

CString DUZMatchGrids::GetSymbolAt(CPoint screenPoint) const
{
    for (const auto& grid : m_grids) {
        if (const CString symbol = grid->GetSymbolAt(screenPoint); !symbol.empty())
            return symbol;
    }
    return {};
}

std::vector<CString> DUZMatchGrids::GetSymbolList() const
{
    std::vector<CString> symbols;
    for (const MatchRecord& match : m_matches.GetMatches()) {
        // The search through the list keeps the symbols in the order of their first trade in
        // m_matches.
        if (std::ranges::count(symbols, match.attr->id) == 0)
            symbols.push_back(match.attr->id);
    }
    return symbols;
}

void DUZMatchGrids::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    for (const auto& grid : m_grids) {
        const CRect rect = grid->GetRectInParent();
        dc.FillSolidRect(rect.right, rect.top, 1, rect.Height(),
                         GetFrameColorSet(this)->GetColor(Color::InactiveBorder));
    }
}

void DUZMatchGrids::LayOut()
{
    if (m_grids.empty())
        return;
    const int count = static_cast<int>(m_grids.size());
    CRect room = GetClientRect();
    // With three grids, 610 of room and a gap of 5, each gets (610 - 10) / 3 = 200. The lower
    // limit of 0 covers a window narrower than its gaps.
    const int width = std::max((room.Width() - (count - 1) * Measure::paneGap) / count, 0);
    for (const auto& grid : m_grids) {
        grid->MoveWindow(TakeLeft(room, width));
        TakeLeft(room, Measure::paneGap);
    }
    // Read after the grids were moved, since the count depends on their new height. All are
    // equally high, so the first speaks for all.
    const int rows = m_grids.front()->GetVisibleRowCount();
    m_matches.SetSlots(rows * count, rows > ROWS_WITHOUT_GAP);
    // With 20 rows and three grids there are 60 slots, and the grids start at 0, 20 and 40.
    for (int top = 0; const auto& grid : m_grids)
        grid->SetTopItem(std::exchange(top, top + rows));
    ReloadGrids();
}

// FitColumns gives all grids the same column widths, so that a figure stands at the same place in each. In narrow grids
// it leaves out the least important columns, so that none is cut off.
void DUZMatchGrids::FitColumns()
{
    if (m_grids.empty())
        return;
    const CMatchGrid& first = *m_grids.front();
    const int room = first.GetClientRect().Width();
    std::vector<int> widths(first.GetColumnCount());
    for (const auto& grid : m_grids) {
        for (int column = 0; column < std::ssize(widths); ++column)
            widths[column] = std::max(widths[column], grid->GetNeededWidth(column));
    }
    // The sum is taken anew before each column, so dropping stops once the rest fits: if 400 are
    // needed, 350 are there and Market takes 60, only Market goes.
    for (const int field : ORDER_OF_GIVING_WAY) {
        for (int column = 0; column < std::ssize(widths); ++column) {
            if (first.GetField(column) == field && std::accumulate(widths.begin(), widths.end(), 0) > room)
                widths[column] = 0;
        }
    }
    widths = SpreadWidths(std::move(widths), room);
    // Stores the new widths and compares the old ones, so a notice that changes nothing causes no
    // new layout.
    if (std::exchange(m_widths, widths) == widths)
        return;
    for (const auto& grid : m_grids) {
        for (int column = 0; column < std::ssize(widths); ++column) {
            grid->SetColumnShown(column, widths[column] > 0);
            grid->SetColumnWidth(column, widths[column]);
        }
        grid->UpdateLayout();
    }
}

void DUZMatchGrids::ReloadGrids()
{
    for (const auto& grid : m_grids)
        grid->ReloadItems();
    FitColumns();
}

// Redraws the slot's whole row: its background marks the newest trade.
void DUZMatchGrids::MarkChanged(int slot)
{
    // Each grid is offered the slot, counted from its own top. With tops 0, 20 and 40, slot 25
    // becomes row 25, 5 and -15, and only the second grid, with 20 rows, shows it.
    for (const auto& grid : m_grids) {
        grid->OnItemChanged(slot);
        grid->InvalidateRow(slot - grid->GetTopItem());
    }
}
