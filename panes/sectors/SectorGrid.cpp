/*
 * Shows the sectors as rows of quotes and turns its pages by timer. The base class gets columns,
 * sort, cells and sort values through the overrides; the settings decide which columns there are,
 * and the pane supplies chart values, colours and whether a share can be shown. A bar's length
 * depends on the largest value of all rows, so a single new quote may change the other bars too.
 * The carousel button, the scroll lock key and the timer share m_cycleMode, which
 * ApplyCycleSettings carries over to button and timer.
 */
#include "panes/sectors/SectorGrid.h"

#include "panes/sectors/SectorPaneWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/VolumeTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDB_SMALL_BUTTONS = 57;
constexpr int CAROUSEL_PICTURE = 6;

// The position in this list is a column number: it picks the title and the m_showField entry
// (position less 1), and it is what SaveSort stores. Reordering the list would make saved sorts
// point to other fields.
constexpr int FIELDS[] = {Field::Name,          Field::Time,        Field::Last,          Field::Change,
                          Field::ChangePercent, Field::TradedValue, Field::TurnoverShare, Field::AverageTurnoverShare,
                          SHARE_GAP_FIELD,      CHANGE_BAR_FIELD};

}  // namespace

const MessageMap CSectorGrid::s_messages{&CSymbolTableWnd::s_messages,
                                         {
                                             {WM_CREATE, &CSectorGrid::OnCreate},
                                             {WM_TIMER, &CSectorGrid::OnTimer},
                                             {Command{ID_CAROUSEL}, &CSectorGrid::OnCarousel},
                                         }};

CSectorGrid::CSectorGrid(CSectorPaneWnd& pane)
    : CSymbolTableWnd(pane, SectorView::Sectors)
{
}

void CSectorGrid::OnValuesChanged()
{
    RefreshAllRows();
}

// Calls the base version, not the override: that one also runs ApplyCycleSettings, where SetTimer
// would start the page interval anew at each change of chart.
void CSectorGrid::OnChartTypeChanged()
{
    if (Settings().HasBarColumn())
        CSymbolTableWnd::ShowSettings();
}

void CSectorGrid::ShowSettings()
{
    CSymbolTableWnd::ShowSettings();
    ApplyCycleSettings();
}

void CSectorGrid::OnKey(UINT key)
{
    if (key == VK_SCROLL)
        OnCarousel();
    else if (key == VK_SPACE || key == VK_BACK)
        m_pane.StepChart(key == VK_SPACE ? 1 : -1);
    else
        CSymbolTableWnd::OnKey(key);
}

std::vector<CSectorGrid::Column> CSectorGrid::GetColumns() const
{
    const CSectorModeData& settings = Settings();
    std::vector<Column> columns{{Field::Name, settings.GetNameTitleID()}};
    // Hidden columns stay in the list with their flag off. Without m_showTable, only the name and
    // the bar can remain visible.
    for (int column = 1; column <= CSectorModeData::OPTIONAL_COLUMNS; ++column)
        columns.push_back(
            {FIELDS[column], GetSectorColumnTitleID(column), settings.m_showTable && settings.m_showField[column - 1]});
    if (settings.HasBarColumn())
        columns.push_back({CHANGE_BAR_FIELD, settings.GetChartNameID()});
    return columns;
}

CSectorGrid::Sort CSectorGrid::LoadSort() const
{
    const int column = Settings().m_sortColumn;
    return column >= 0 && column < std::ssize(FIELDS) ? Sort{FIELDS[column], Settings().m_sortType} : Sort{};
}

void CSectorGrid::SaveSort(Sort sort)
{
    Settings().m_sortType = sort.state;
    // A field that is not in FIELDS is stored as 10, the length of the list, which LoadSort reads
    // as no sort, just like -1.
    Settings().m_sortColumn =
        sort.state == SortState::None ? -1 : static_cast<int>(std::ranges::find(FIELDS, sort.field) - FIELDS);
}

QuoteCell CSectorGrid::MakeCell(const CStockKey& symbol, int field) const
{
    QuoteCell cell{.field = field, .text = NO_VALUE_TEXT, .color = m_pane.GetColorSet().GetColor(Color::Text)};
    if (field == CHANGE_BAR_FIELD) {
        // Thousandths of the longest bar: a length of -0.25 becomes -250.
        cell.value = static_cast<int>(GetBarLength(symbol) * 1000);
    } else if (field == Field::TradedValue && symbol.GetStockValue()) {
        // The text is the traded value in units of 1e8, so 250000000 gives 2.50, while the cell's
        // value is the total volume.
        cell.value = symbol.GetField(Field::TotalVolume);
        cell.text = FormatFixed(*symbol.GetStockValue() / 1e8, 2) + LoadString(IDS_UNIT_HUNDRED_MILLION);
    } else if (field == Field::Time) {
        // Sets only the text: a cell without a value does not flash when it changes.
        cell.text = CSymbolTableWnd::MakeCell(symbol, field).text;
    } else if (m_pane.CanShow(field)) {
        return CSymbolTableWnd::MakeCell(symbol, field);
    }
    return cell;
}

// Draws a row's bar. Shares begin at the left, changes in the middle, because they may be negative.
bool CSectorGrid::DrawOwnCell(CDC& dc, const CRect& rect, const CStockKey& symbol, int field) const
{
    if (field != CHANGE_BAR_FIELD)
        return false;
    const CColorSet& colors = m_pane.GetColorSet();
    const bool isShare = Settings().m_type == CSectorModeData::BY_SHARE;
    const CRect room = rect.Deflated(Measure::cellPadding, rect.Height() / 4);
    // In a room from 0 to 200, a share of 0.25 runs from 0 to 50, and a change of -0.5 from the
    // middle, 100, back to 50. The end may thus lie left of the axis, hence std::min and std::max
    // below.
    const int axis = isShare ? room.left : room.CenterPoint().x;
    const int end = axis + static_cast<int>((room.right - axis) * GetBarLength(symbol));
    dc.FillSolidRect({std::min(axis, end), room.top, std::max(axis, end), room.bottom},
                     colors.GetColor(isShare      ? Color::Volume
                                     : end > axis ? Color::ChartPriceUp
                                                  : Color::ChartPriceDown));
    dc.FillSolidRect(axis, rect.top, 1, rect.Height(), colors.GetColor(Color::ChartGrid));
    return true;
}

double CSectorGrid::GetSortValue(const CStockKey& symbol, int field) const
{
    return field == CHANGE_BAR_FIELD ? m_pane.GetChartValue(&symbol).value_or(0)
                                     : CSymbolTableWnd::GetSortValue(symbol, field);
}

void CSectorGrid::PlaceExtras(CRect& room, CRect& scrollBar)
{
    scrollBar.bottom -= scrollBar.Width();
    m_carousel.MoveWindow({scrollBar.left, scrollBar.bottom, scrollBar.right, room.bottom});
    const bool scrolls = GetHeightOfRows(GetRowCount()) > room.Height() && !m_pane.IsBareFullScreen();
    m_carousel.ShowWindow(scrolls ? SW_SHOWNA : SW_HIDE);
}

int CSectorGrid::OnCreate(CREATESTRUCT* cs)
{
    if (CSymbolTableWnd::OnCreate(cs) == -1 || !m_carousel.Create("", WS_CHILD, {}, this, ID_CAROUSEL))
        return -1;
    m_carousel.InitBitmap(IDB_SMALL_BUTTONS, Measure::smallIcon, CAROUSEL_PICTURE);
    m_tips.Create(this);
    m_tips.AddTool(&m_carousel, LoadString(IDS_ROTATE));
    return 0;
}

void CSectorGrid::OnTimer(UINT_PTR id)
{
    // With 25 rows and pages of 10, top row 0 leads to 10; once the page reaches the last row, the
    // next one begins at 0 again. An open menu holds the pages still.
    if (id == CAROUSEL_TIMER && IsWindowVisible() && NeedsScrollBar() && !CMarketPaneWnd::IsMenuOpen())
        ScrollTo(GetTopRow() + GetPageSize() < GetRowCount() ? GetTopRow() + GetPageSize() : 0);
}

void CSectorGrid::OnCarousel()
{
    Settings().m_cycleMode = !Settings().m_cycleMode;
    ApplyCycleSettings();
    m_pane.SetFocus();
}

void CSectorGrid::ApplyCycleSettings()
{
    m_carousel.SetCheck(Settings().m_cycleMode);
    if (Settings().m_cycleMode)
        SetTimer(CAROUSEL_TIMER, Settings().m_cycleSecs * 1000);
    else
        KillTimer(CAROUSEL_TIMER);
}

double CSectorGrid::GetBarLength(const CStockKey& symbol) const
{
    // Goes through the rows on each call. When no row has a value other than 0, the length is 0
    // instead of a division by zero.
    const double longest = m_pane.GetLargestChartValue();
    return longest > 0 ? m_pane.GetChartValue(&symbol).value_or(0) / longest : 0;
}
