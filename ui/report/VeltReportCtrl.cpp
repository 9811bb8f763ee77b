/*
 * Adds check boxes for whole columns, the user's fonts, messages about cells, and column
 * arrangements stored per user to the report control. KeepColumns names an arrangement after the
 * columns, loads it and applies order, widths and sorting. It has to run once the columns exist;
 * until then OnColumnsArranged, which writes the same text form, stores nothing. The check box
 * methods look up their cells through FindEnabledTick, so disabled boxes are neither changed nor
 * counted.
 */
#include "ui/report/VeltReportCtrl.h"

#include "app/MainFrameInterface.h"
#include "app/settings/Config.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ReportFontStyle.h"
#include "ui/report/ReportHeaders.h"

namespace {

CVeltRecItemCheck* FindEnabledTick(const CXTPReportRecord& record, int column)
{
    auto* tick = dynamic_cast<CVeltRecItemCheck*>(record.GetItem(column));
    return tick && tick->IsEnabled() ? tick : nullptr;
}

const CString SHARED_COLUMNS = "ReportColumns";

CString SectionOfUser()
{
    cstr user = GetConfig().GetUserName();
    // Without a user name, the section is the shared one itself.
    return SHARED_COLUMNS + (user.empty() ? "" : "\\" + user);
}

bool AreInOrderOf(const std::vector<CString>& columns, const std::vector<CString>& some)
{
    // `place` never moves back, so the order counts: in a, b, c this finds a, c but not c, a.
    auto place = columns.begin();
    return std::ranges::all_of(some, [&](cstr column) {
        place = std::find(place, columns.end(), column);
        return place != columns.end();
    });
}

// An arrangement's name lists the columns for which it was made, in their usual order.
constexpr char COLUMN_SEPARATOR = ',', FORMER_COLUMN_SEPARATOR = ' ';

// Finds the stored arrangement that fits `columns` and returns its name. Up to two columns may be missing in it, so
// that the user keeps his arrangement when an update adds columns.
CString FindKeptName(cstr section, const std::vector<CString>& columns, char separator)
{
    constexpr int MOST_NEW = 2;
    CString found;
    // Starting at 3 lets through names that lack 0, 1 or 2 columns. The one that lacks the fewest
    // wins; among equals, the first.
    for (int fewestNew = MOST_NEW + 1; cstr name : GetUserReg().GetNames(section)) {
        const std::vector<CString> kept = Split(name, separator);
        const int newCount = static_cast<int>(columns.size()) - static_cast<int>(kept.size());
        if (newCount < fewestNew && AreInOrderOf(columns, kept)) {
            found = name;
            fewestNew = newCount;
        }
    }
    return found;
}

// Loads the arrangement for these columns: "item,width,sorting" for each, from left to right.
CString LoadArrangement(cstr section, const std::vector<CString>& columns)
{
    // Earlier versions put a blank between the columns of a name, and the first ones sorted them by item.
    std::vector<CString> byItem = columns;
    std::ranges::sort(byItem, {}, [](cstr column) { return ToInt(column); });
    CString arrangement = GetUserReg().Load(section, FindKeptName(section, columns, COLUMN_SEPARATOR), "");
    // The older forms are tried only while nothing has been found, so an arrangement in the
    // present form wins.
    for (const auto& former : {columns, byItem}) {
        if (arrangement.empty())
            arrangement = GetUserReg().Load(section, FindKeptName(section, former, FORMER_COLUMN_SEPARATOR), "");
    }
    return arrangement;
}

}  // namespace

const MessageMap CVeltReportCtrl::s_messages{&CXTPReportControl::s_messages,
                                             {
                                                 {WM_LBUTTONDOWN, &CVeltReportCtrl::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CVeltReportCtrl::OnLButtonDblClk},
                                                 {WM_FONTS_CHANGED, &CVeltReportCtrl::OnFontsChanged},
                                             }};

CVeltReportCtrl::CVeltReportCtrl()
{
    // The report has no columns yet, so this sets only the fonts. InitHeader scales the widths
    // when it adds columns.
    ReportFontStyle().ApplyTo(*this);
}

// Sends no notice of the change; the header does that itself after a click.
void CVeltReportCtrl::CheckAllItems(bool checked, int column)
{
    for (const auto& record : *GetRecords()) {
        if (CVeltRecItemCheck* tick = FindEnabledTick(*record, column))
            tick->SetChecked(checked);
    }
    RedrawControl();
}

bool CVeltReportCtrl::CheckItem(const CXTPReportRecord& record, int column, bool checked)
{
    CVeltRecItemCheck* tick = FindEnabledTick(record, column);
    if (!tick)
        return false;
    tick->SetChecked(checked);
    RedrawControl();
    return true;
}

bool CVeltReportCtrl::ToggleCheckItem(const CXTPReportRow* row, int column)
{
    const CVeltRecItemCheck* tick = row ? FindEnabledTick(*row->GetRecord(), column) : nullptr;
    return tick && CheckItem(*row->GetRecord(), column, !tick->IsChecked());
}

bool CVeltReportCtrl::AreAllChecked(int column)
{
    // Stays false if the column has no enabled box, so that an empty report does not show a
    // checked header.
    bool any = false;
    for (const auto& record : *GetRecords()) {
        const CVeltRecItemCheck* tick = FindEnabledTick(*record, column);
        if (tick && !tick->IsChecked())
            return false;
        any = any || tick;
    }
    return any;
}

void CVeltReportCtrl::AdjustColWidth(int column, int margin)
{
    for (int place = 0; place < GetColumns()->GetCount(); ++place) {
        CXTPReportColumn& fitted = *GetColumns()->GetAt(place);
        // `column` is an item index, not a place, so it still fits after the user has moved
        // columns.
        if (column == ALL_COLUMNS || column == fitted.GetItemIndex())
            fitted.SetWidth(CalcMaxItemWidth(fitted) + margin);
    }
    RedrawControl();
}

void CVeltReportCtrl::KeepColumns()
{
    CXTPReportColumns& columns = *GetColumns();
    // The columns in their usual order, because this differs between lists that have the same columns.
    std::vector<CString> names;
    for (int place = 0; place < columns.GetCount(); ++place) {
        // Clears a width from an earlier call, which would otherwise stay if the stored text does
        // not name this column.
        columns.GetAt(place)->ChooseWidth(0);
        // Items 0 and 1 with the caption ids 0 and 500 give the name "0:0,1:500". Hidden columns
        // are left out of it.
        if (const auto* column = dynamic_cast<CVeltReportCol*>(columns.GetAt(place)); column && column->IsVisible())
            names.push_back(fmt::format("{}:{}", column->GetItemIndex(), column->GetCaptionId()));
    }
    m_keptColumns = Join(names, {&COLUMN_SEPARATOR, 1});
    // Set before the return below, so that HasColumnsOfUser also holds for a report without named
    // columns.
    m_keptSection = SectionOfUser();
    if (m_keptColumns.empty())
        return;

    GetUserReg().BeginSection(m_keptSection, SHARED_COLUMNS);
    const CString arrangement = LoadArrangement(m_keptSection, names);
    // Stores the arrangement for exactly these columns, because it may have been found under the name of similar ones.
    GetUserReg().Save(m_keptSection, m_keptColumns, arrangement);
    const std::vector<CString> kept = Split(arrangement, ' ');
    // Has to be read before the next loop moves the columns.
    const std::vector<ColumnSpan> usual = GetColumnSpans();
    std::set<const CXTPReportColumn*> arranged;
    for (int place = 0; cstr text : kept) {
        const std::vector<CString> values = Split(text, ',');
        // "3,80,1" means item 3, 80 wide, sorted upwards. Entries without three values or with an
        // unknown item are skipped and take up no place.
        CXTPReportColumn* column = values.size() == 3 ? columns.Find(ToInt(values[0])) : nullptr;
        if (!column)
            continue;
        columns.ChangeColumnOrder(columns.IndexOf(column), place++);
        arranged.insert(column);
        column->ChooseWidth(std::max(ToInt(values[1]), 0));
        if (const int sorting = ToInt(values[2]); sorting != 0 && column->IsSortable())
            columns.SetSortColumn(column, sorting > 0);
    }
    // A column that is missing in the stored arrangement is put behind its usual left neighbour.
    for (const CXTPReportColumn* neighbour = nullptr; const ColumnSpan& span : usual) {
        // With the usual order a, b, c and a stored a, c, the loop above leaves a, c, b, and this
        // one moves b behind a again.
        if (!arranged.contains(span.column))
            columns.ChangeColumnOrder(columns.IndexOf(span.column), columns.IndexOf(neighbour) + 1);
        neighbour = span.column;
    }
    if (columns.GetSortColumn())
        Populate();
}

void CVeltReportCtrl::OnColumnsArranged()
{
    if (m_keptColumns.empty())
        return;
    std::vector<CString> kept;
    for (const ColumnSpan& span : GetColumnSpans()) {
        const SortMark mark = GetColumns()->GetSortMark(span.column);
        kept.push_back(fmt::format("{},{},{}", span.column->GetItemIndex(), span.column->GetChosenWidth(),
                                   mark == SortMark::Ascending    ? 1
                                   : mark == SortMark::Descending ? -1
                                                                  : 0));
    }
    GetUserReg().Save(SectionOfUser(), m_keptColumns, Join(kept, " "));
}

bool CVeltReportCtrl::HasColumnsOfUser() const
{
    // False until KeepColumns has run, and again once the user name has changed.
    return m_keptSection == SectionOfUser();
}

// The result runs from left to right, whatever the order in `columns`, and a column that the
// report does not have gets no entry. Its positions therefore need not match those in `columns`.
std::vector<CRect> CVeltReportCtrl::GetPlaces(const CWnd& window, int row, std::span<const int> columns) const
{
    const TEXTMETRIC& font = GetPaintManager()->m_figuresFont.GetMetrics();
    const int letterHeight = font.tmHeight - font.tmInternalLeading;
    std::vector<CRect> places;
    const CRect rowRect = GetRowRect(row);
    if (rowRect.IsRectEmpty())  // a row that is scrolled out of view has no rectangles
        return places;
    for (const ColumnSpan& span : GetColumnSpans()) {
        if (std::ranges::count(columns, span.column->GetItemIndex()) == 0)
            continue;
        const CRect cell = CellAt(span.CellIn(rowRect).CenterPoint()).rcItem;
        // Letters 13 high in a cell of 21 leave a margin of 4 above and below, so the place is as
        // high as the letters.
        const int margin = std::max(cell.Height() - letterHeight, 0) / 2;
        CRect& place = places.emplace_back(cell.Deflated(0, margin) & GetClientRect());
        ClientToScreen(&place);
        window.ScreenToClient(&place);
    }
    return places;
}

void CVeltReportCtrl::NotifyOfButton(UINT command, const XTP_REPORTRECORDITEM_CLICKARGS& cell) const
{
    ReportButtonNotice notice{{.pRow = cell.pRow, .pItem = cell.pItem, .pColumn = cell.pColumn, .pt = cell.ptClient},
                              command};
    ClientToScreen(&notice.pt);
    Notify(VELT_NM_BUTTON, &notice.hdr);
}

void CVeltReportCtrl::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS*)
{
    // Gives the receiver the chance to set up a cell of this kind for the row at hand before it is
    // drawn or clicked.
    if (IsVirtualMode() && dynamic_cast<CVeltBaseRecItem*>(args->pItem))
        NotifyOfCell(VELT_NM_ITEM_PREDRAW, {*args});
}

void CVeltReportCtrl::OnLButtonDown(UINT flags, CPoint point)
{
    m_pressPoint = point;
    CXTPReportControl::OnLButtonDown(flags, point);
}

// On the arrows of a number, each quick click counts. On a button, which may send an order, only the first one does.
void CVeltReportCtrl::OnLButtonDblClk(UINT flags, CPoint point)
{
    // Windows sends a double click in place of the second press, which the arrows would otherwise
    // miss.
    if (dynamic_cast<CVeltRecItemComboSpin*>(CellAt(point).pItem))
        OnLButtonDown(flags, point);
    else
        CXTPReportControl::OnLButtonDblClk(flags, point);
}

void CVeltReportCtrl::OnFontsChanged()
{
    // A new ReportFontStyle reads the fonts as they are now, and ApplyTo changes the widths by the
    // ratio of new to old growth.
    ReportFontStyle().ApplyTo(*this);
    RedrawControl();
}
