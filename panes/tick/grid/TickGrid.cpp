// CTickGrid: its rows, their order and its columns.
#include "panes/tick/grid/TickGrid.h"

#include "app/settings/SysParam.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/TickChildWnd.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int realTimeSortFields[] = {Field::Change, Field::ChangePercent, Field::Volume, Field::TotalVolume};

// SortKeyOf returns the number or text by which a row is sorted. Missing values come below all others. Prices are
// compared as the user reads them, whatever the decimals of their symbols.
std::pair<double, CString> SortKeyOf(cstr id, const CStockKey* symbol, int field)
{
    // Text fields differ in the second part of the key and numbers in the first, so the part that
    // isn't used must be the same for all rows.
    if (IsTextField(field))
        return {0, symbol ? symbol->GetFieldText(field) : CString(id)};
    const int shown = symbol ? GetShownField(*symbol, field) : field;
    const double value = symbol ? symbol->GetDoubleField(shown) : NO_DOUBLE;
    // Volumes are compared by the number in their formatted text, so that the order agrees with
    // what is shown. If that text can't be parsed, the raw value counts.
    if (value != NO_DOUBLE && IsVolumeField(shown))
        return {ParseNumber<double>(FormatFieldNumber(*symbol, shown)).value_or(value), {}};
    // A raw 5000 with two decimals reads 50.00 and has to come below a raw 60 without decimals.
    const bool isPrice = value != NO_DOUBLE && CStockAttr::IsScaledByDecimals(field);
    return {isPrice ? symbol->PriceToDouble(ToFieldValue(value)) : value, {}};
}

}  // namespace

const MessageMap CTickGrid::s_messages{&CQuoteDraw::s_messages,
                                       {
                                           {WM_SIZE, &CTickGrid::OnSize},
                                           {WM_TIMER, &CTickGrid::OnTimer},
                                           {WM_MOUSEMOVE, &CTickGrid::OnMouseMove},
                                           {WM_MOUSELEAVE, &CTickGrid::OnMouseLeave},
                                           {WM_LBUTTONDOWN, &CTickGrid::OnLButtonDown},
                                           {WM_LBUTTONDBLCLK, &CTickGrid::OnLButtonDblClk},
                                           {WM_SETCURSOR, &CTickGrid::OnSetCursor},
                                           {WM_CONTEXTMENU, &CTickGrid::OnContextMenu},
                                           {ReflectedNotification{HEADER_CLICKED}, &CTickGrid::SortByClickedColumn},
                                       }};

BOOL CTickGrid::Create(CTickChildWnd& view, const std::vector<int>& fields, std::vector<int> hidingOrder)
{
    m_view = &view;
    m_hidingOrder = std::move(hidingOrder);
    if (!CGrid::Create(&view, view.GetClientRect(), ID) || !m_tips.Create(this))
        return FALSE;
    m_tips.AddHitTestTool(this);
    // FitColumns sets all widths, so a width dragged by the user would not last.
    EnableColumnSizing(FALSE);
    SetFields(fields);
    // Needs the columns that SetFields has just made, as all of them become fixed.
    SetFixedColumnCount(GetColumnCount());
    OnFontChanged();
    return TRUE;
}

void CTickGrid::SetSymbolKeys(const std::vector<CString>& ids)
{
    // The new ids are added before the former ones are taken out, so an id in both lists doesn't
    // leave the pool in between. This relies on the pool counting how often an id was added.
    for (const CString& id : ids)
        m_records.AddPoolStockKey(id);
    for (const CString& id : std::exchange(m_symbols, ids))
        m_records.DelPoolStockKey(id);
    Refresh();
    OnFontChanged();  // forgets the widths that the former list needed
}

void CTickGrid::OnNyDDataNotify(int event, const NyDNotify& notice)
{
    if (m_records.DoNyDSDataNotify(event, &notice) == 0)
        return;
    // Only the rows in view are refreshed, and their order stays: sorting again is left to the
    // timer.
    for (int item = GetTopItem(); item < std::min(GetItemCount(), GetTopItem() + GetVisibleRowCount()); ++item)
        OnItemChanged(item);
}

void CTickGrid::OnFontChanged()
{
    SetLook(m_view->GetModeData().m_font, {.showsSymbolCode = false});
    // The font changes how many rows fit and how wide the columns must be, so the top row is
    // limited again and the columns are fitted.
    SetTopRow(GetTopItem());
}

void CTickGrid::Refresh()
{
    // Starts from the list as it was set, not from the rows as shown. So Unsorted brings back the
    // original order, and rows with equal keys keep it.
    std::vector<CString> order = m_symbols;
    const SortState state = GetSortState();
    if (state != Unsorted) {
        std::map<CString, std::pair<double, CString>> keys;
        // The keys are worked out once for each symbol, so the sort compares fixed values and
        // doesn't format texts at each comparison.
        for (const CString& id : order)
            keys[id] = SortKeyOf(id, m_records.GetPoolStockKey(id), GetSortFieldID());
        // Descending swaps the operands instead of reversing the result, which would also reverse
        // rows with equal keys.
        std::ranges::stable_sort(
            order, [&](cstr a, cstr b) { return state == Ascending ? keys[a] < keys[b] : keys[b] < keys[a]; });
    }
    SetSortMark(state == Unsorted ? -1 : GetSortSetting().first,
                state == Ascending ? SortOrder::Ascending : SortOrder::Descending);
    SetRowOrder(std::move(order));
}

int CTickGrid::GetSortFieldID() const
{
    const int column = GetSortSetting().first;
    // The setting may name a column that this grid doesn't have; then there is no sort field, and
    // GetSortState gives Unsorted.
    return column >= 0 && column < GetColumnCount() ? GetField(column) : -1;
}

CTickGrid::SortState CTickGrid::GetSortState() const
{
    const int state = GetSortSetting().second;
    return GetSortFieldID() >= 0 && (state == Descending || state == Ascending) ? SortState(state) : Unsorted;
}

void CTickGrid::SetRealTimeSort(bool isOn)
{
    m_sortsInRealTime = isOn;
    StartSortTimer();
}

void CTickGrid::SetTopRow(int item)
{
    // The lower limit is applied last, for lists shorter than the grid: with 5 items and 8 visible
    // rows, 5 - 8 is -3 and becomes 0.
    SetTopItem(std::max(std::min(item, GetItemCount() - GetVisibleRowCount()), 0));
    FitColumns();
    SendNotification(SCROLLED);
}

void CTickGrid::SelectRow(int item)
{
    // In an empty grid this gives -1, thus no selected item; SetTopRow then turns the top row into
    // 0.
    item = std::min(std::max(item, 0), GetItemCount() - 1);
    SetCursorItem(item);
    // Scrolls no further than needed: with 10 visible rows and top row 0, selecting item 15 limits
    // the top to 6..15 and so moves it to 6. The inner max keeps the lower limit from passing the
    // upper one when no row fits.
    SetTopRow(std::clamp(GetTopItem(), item - std::max(GetVisibleRowCount() - 1, 0), item));
}

CString CTickGrid::GetSelectedSymbol() const
{
    return GetCursorItem() >= 0 && GetCursorItem() < GetItemCount() ? m_order[GetCursorItem()] : CString();
}

CString CTickGrid::GetNotice() const
{
    constexpr UINT IDS_LOADING = 40000;  // 資料讀取中..
    return m_symbols.empty() && m_view->IsWaiting() ? LoadString(IDS_LOADING) : CString();
}

QuoteCell CTickGrid::MakeCell(int item, int field) const
{
    return MakeQuoteCell(m_order[item], m_records.GetPoolStockKey(m_order[item]), field, GetColorSet(),
                         GetCellOptions());
}

CString CTickGrid::GetRowKey(int row) const
{
    // `row` counts from the top of the visible part, while m_order is indexed by item.
    const int item = GetTopItem() + row;
    return item < GetItemCount() ? m_order[item] : CString();
}

bool CTickGrid::SortsItself() const
{
    // Needs this grid's switch, both settings of the user and a sort by one of realTimeSortFields.
    // OnTimer asks at each tick, so a change of any of them takes effect without a restart of the
    // timer.
    return m_sortsInRealTime && GetSysParam().IsRealTimeSortEnabled() && GetSysParam().FieldAutoSort
           && GetSortState() != Unsorted && std::ranges::count(realTimeSortFields, GetSortFieldID()) > 0;
}

int CTickGrid::GetReservedWidth(int column) const
{
    // Keeps a square at the right of the name for the alert mark that DrawCell puts there. Without
    // an alert manager the width is 0, and DrawCell draws no mark.
    return GetField(column) == Field::Name && GetIKeloSymbolAlertMgr() ? GetTextHeight() : 0;
}

void CTickGrid::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    // The fill must come before the base class draws, or it would cover the title.
    if (m_hotSpot == HotSpot{HotSpot::HEADER, column})
        dc->FillSolidRect(cell, GetColorSet().GetColor(Color::HeadingHighLight));
    CQuoteDraw::DrawHeaderCell(column, cell, dc);
}

void CTickGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    // The base class draws first, so that the alert mark and the underline lie on top of the cell.
    CQuoteDraw::DrawCell(row, column, cell, dc);
    if (const int width = GetReservedWidth(column); width > 0) {
        const CRect place(cell.right - width, cell.top, cell.right, cell.bottom);
        DrawAlertMark(*this, *dc, {m_order[GetTopItem() + row], place.Centered(CSize(width, width)).Deflated(2, 2)});
    }
    if (m_hotSpot == HotSpot{row, column}) {
        const CRect text = GetSymbolTextRect(row, column);
        dc->FillSolidRect(text.left, text.bottom - 2, text.Width(), 1, MakeCell(GetTopItem() + row, Field::Name).color);
    }
}

void CTickGrid::OnSize(UINT type, int cx, int cy)
{
    CQuoteDraw::OnSize(type, cx, cy);
    SetTopRow(GetTopItem());
}

// Sorts the rows at intervals, but not while a menu is open: the menu is for the symbol that was clicked, which must
// stay in its row.
void CTickGrid::OnTimer(UINT_PTR id)
{
    if (id != SORT_TIMER)
        return CQuoteDraw::OnTimer(id);
    if (SortsItself() && !GetCapture() && !GetInnermostModal())
        Refresh();
    // Also runs when no sort took place, so that the timer picks up a new interval and sorting can
    // resume later.
    StartSortTimer();
}

void CTickGrid::SortByClickedColumn(GridNotify* notice)
{
    // Both names are references into the settings, so assigning to them stores the new sort.
    const auto [column, state] = GetSortSetting();
    // Repeated clicks go from Descending to Ascending to Unsorted and round again; another column
    // starts with Descending. This has to come before `column` is overwritten, since it compares
    // with the former one.
    state = notice->column != column || state == Unsorted ? Descending : state == Descending ? Ascending : Unsorted;
    column = notice->column;
    m_view->GetHost().MarkPageModified(Modified::View);
    Refresh();
}

void CTickGrid::SetRowOrder(std::vector<CString> ids)
{
    // A timed sort often changes nothing; then the items aren't reloaded and the cursor and top
    // row stay as they are.
    if (ids == m_order)
        return;
    // Has to be read before m_order is replaced, because the cursor is an index into the former
    // order.
    const CString selected = GetSelectedSymbol();
    m_order = std::move(ids);
    ReloadItems();
    // The cursor follows its symbol to the new row. If the symbol is gone, the first row is
    // selected.
    const auto found = std::ranges::find(m_order, selected);
    if (found == m_order.end())
        return SelectRow(0);
    SetCursorItem(static_cast<int>(found - m_order.begin()));
    KeepSelectionInView();
}

// Scrolls to the cursor. But if the grid sorts itself and the cursor follows its symbol, the top row stays.
void CTickGrid::KeepSelectionInView()
{
    if (SortsItself() && GetSysParam().FixCursorCommodity)
        SetTopRow(GetTopItem());
    else
        SelectRow(GetCursorItem());
}

// Starts the timer for the next sort. The interval is read each time, because the user may have changed it.
void CTickGrid::StartSortTimer()
{
    if (m_sortsInRealTime)
        SetTimer(SORT_TIMER, GetSysParam().FieldAutoSortSecs * 1000);
    else
        KillTimer(SORT_TIMER);
}

// Gives each column the width that it needs, and an equal share of the spare width.
void CTickGrid::FitColumns()
{
    std::vector<int> shown;
    int spare = GetClientRect().Width();
    for (int column = 0; column < GetColumnCount(); ++column) {
        shown.push_back(column);
        spare -= GetNeededWidth(column);
    }
    // Hides columns in the given order until the rest fits. With needed widths of 60, 50 and 40 in
    // 120, the spare width is -30; hiding the column of 40 makes it 10, and the other two get 5
    // each. Fields without a shown column are skipped.
    for (const int field : m_hidingOrder) {
        const auto found = std::ranges::find(shown, field, [this](int column) { return GetField(column); });
        if (spare < 0 && found != shown.end()) {
            spare += GetNeededWidth(*found);
            shown.erase(found);
        }
    }

    bool hasChanged = false;
    for (int column = 0, left = static_cast<int>(shown.size()); column < GetColumnCount(); ++column) {
        // A copy of the state before the change, needed to tell below whether the layout must be
        // updated.
        const Column before = GetColumn(column);
        SetColumnShown(column, std::ranges::count(shown, column) > 0);
        if (GetColumn(column).shown) {
            // if the columns don't fit, the first one gets narrower
            const int share = spare < 0 ? spare : spare / left;
            SetColumnWidth(column, std::max(GetNeededWidth(column) + share, 0));
            // Dividing what is left by the columns that are left uses up the remainder: a spare
            // width of 10 for three columns is shared as 3, 3 and 4. A negative one goes to the
            // first column as a whole, and the others then get 0.
            spare -= share;
            --left;
        }
        hasChanged |= GetColumn(column).shown != before.shown || GetColumn(column).width != before.width;
    }
    if (hasChanged)
        UpdateLayout();
}

// Returns references, so that callers can read and change the sort in one place. Related futures
// keep theirs in a member of the grid instead of the settings, compared symbols have their own
// pair of settings, and all other kinds share the derived one.
std::pair<int&, int&> CTickGrid::GetSortSetting() const
{
    CTickModeData& settings = m_view->GetModeData();
    if (m_view->GetKind() == TickKind::RelatedFutures)
        return {m_unsavedSort.first, m_unsavedSort.second};
    if (m_view->GetKind() == TickKind::ComparedSymbols)
        return {settings.m_compareGridSortedCol, settings.m_compareGridSortedState};
    return {settings.m_derivedGridSortedCol, settings.m_derivedGridSortedState};
}
