/*
 * Shows the triggered alerts of a pane as a table, with a title line above it and tabs for the
 * direction below. Handlers that change the pane's DUZModeData mostly end in CommitSettings, which
 * brings the panel in line through ShowSettings: first the columns, then the choice of alerts,
 * then ShowRows, which sorts, fills the table, lays it out and scrolls. New alerts take a shorter
 * way, through TakeAlerts to ShowRows. The tab is not a setting; MakeChoice reads it from the
 * control. The store can be absent, so each use asks for it anew.
 */
#include "panes/monitor/alerts/AlertPanel.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/common/SingleDBChecker.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/monitor/DUZModeData.h"
#include "panes/monitor/MonitorFields.h"
#include "panes/monitor/alerts/AlertCell.h"
#include "panes/monitor/alerts/AlertSignalSourceSettingDlg.h"
#include "platform/controls/ControlLook.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/WindowDC.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/grid/Scrolling.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_ALL = 47858;        // 全部
constexpr UINT IDS_ALERTS = 64101;     // 警示記錄
constexpr UINT IDS_SOURCE = 64109;     // 來源
constexpr UINT IDS_LONG = 64129;       // 多頭
constexpr UINT IDS_SHORT = 64130;      // 空頭
constexpr UINT IDS_BY_SYMBOL = 64133;  // 依商品
constexpr UINT IDS_BY_TIME = 64134;    // 依時間
constexpr UINT IDS_NO_ALERTS = 64213;  // 目前沒有符合條件的警示
constexpr UINT IDD_SORTING = 26081;
constexpr int LONG_SORT = 5000;  // with more rows, a notice says that sorting takes a moment
constexpr int ARROW_WIDTH = 16;
constexpr int BUTTON_PADDING = 12;
constexpr int NEW_ALERTS = 2;  // what OnNotify is told when there are new alerts

// The order must be that of the captions inserted in OnCreate, since MakeChoice uses the number of
// the tab as the index: tab 1 is Long.
constexpr AlertDirection tabs[] = {AlertDirection::Any, AlertDirection::Long, AlertDirection::Short};

void Place(CWnd& child, const CRect& rect, bool isShown = true)
{
    // A hidden child is moved as well. OnPaint relies on this when it writes the notice about
    // missing alerts into the rectangle of the hidden table.
    child.MoveWindow(rect);
    child.ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
}

int TextWidth(const CWnd& button)
{
    return button.GetFont()->GetTextExtent(button.GetWindowText()).cx + BUTTON_PADDING;
}

}  // namespace

const MessageMap CAlertPanel::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CAlertPanel::OnCreate},
        {WM_PAINT, &CAlertPanel::OnPaint},
        {WM_SIZE, &CAlertPanel::LayOut},
        {WM_COLOR_SET_CHANGED, &CAlertPanel::OnColorSetChanged},
        {WM_VSCROLL, &CAlertPanel::OnVScroll},
        {WM_MOUSEWHEEL, &CAlertPanel::OnMouseWheel},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CAlertPanel::OnTabChosen},
        {Command{ID_BY_TIME, ID_BY_SYMBOL}, &CAlertPanel::OnRowKind},
        {Command{ID_SOURCES}, &CAlertPanel::OnSources},
        {Command{ID_LEFT, ID_RIGHT}, &CAlertPanel::OnScrollColumns},
        {Notification{CGrid::HEADER_CLICKED, ID_GRID}, &CAlertPanel::OnHeaderClicked},
        {Notification{CGrid::COLUMN_SIZED, ID_GRID}, &CAlertPanel::OnColumnSized},
        {Notification{CGrid::BORDER_DBLCLK, ID_GRID}, &CAlertPanel::OnBorderDoubleClicked},
        {Notification{CGrid::ROW_DBLCLK, ID_GRID}, &CAlertPanel::OnRowDoubleClicked},
    }};

BOOL CAlertPanel::Create(CPaneWnd* pane, UINT id)
{
    // Messages are already handled while the window is being created, and Settings reads this
    // pointer, so it is set first.
    m_pane = pane;
    return CWnd::Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, pane, id);
}

// Listens to the alert store while the panel is shown. The store exists only after the first login, and may be
// destroyed before this window.
void CAlertPanel::SetActive(bool isActive)
{
    IKeloSymbolAlertData* const store = GetIKeloSymbolAlertData();
    m_isActive = isActive && store;
    if (m_isActive) {
        // Registers first and then takes in what the history gained in the meantime, so that no
        // alert is lost between the two.
        store->RegisterSink(*this);
        TakeAlerts();
    } else if (store) {
        store->UnregisterSink(*this);
    }
}

void CAlertPanel::ShowSettings()
{
    const DUZModeData& settings = Settings();
    m_columns = settings.GetColumns(DUZModeData::Alerts);
    ShowMonitorColumns(m_grid, settings, m_columns);
    m_grid.ShowMarks(settings.m_alertRows == DUZModeData::BySymbol);
    m_byTime.SetChecked(settings.m_alertRows == DUZModeData::ByTime);
    m_bySymbol.SetChecked(settings.m_alertRows == DUZModeData::BySymbol);
    const CFont& font = settings.GetSmallerFont(FontKind::Text).GetFont();
    for (CWnd* button : std::initializer_list<CWnd*>{&m_byTime, &m_bySymbol, &m_sources})
        button->SetFont(&font);
    m_filter.SetButtonFont(font);

    // The choice is set before the history is read. The result of Update is not needed, because
    // ShowRows fills the table in either case.
    m_rows.Choose(MakeChoice());
    if (const IKeloSymbolAlertData* store = GetIKeloSymbolAlertData())
        m_rows.Update(store->GetHistory());
    ShowRows(0);
}

void CAlertPanel::ShowSearch()
{
    const DUZModeData& settings = Settings();
    // Passes a copy of the text, because OnFilterChange assigns to m_filterText and could
    // otherwise change the argument during the call.
    m_filter.SetFilter(settings.m_filterKind == DUZModeData::FilterAlertName ? ByAlertName : BySymbol,
                       CString(settings.m_filterText));
}

void CAlertPanel::FitColumns()
{
    const DUZModeData& settings = Settings();
    std::vector<int> widths(m_grid.GetColumnCount());
    for (int column = 0; column < std::ssize(widths); ++column) {
        // A stored width counts if it is above 0 and the widths are not automatic. With 80 and 0
        // stored for three columns, the first gets 80 and the other two get the width that they
        // need.
        const bool isOwn = !settings.m_autoWidths && column < std::ssize(settings.m_columnWidths)
                           && settings.m_columnWidths[column] > 0;
        widths[column] = isOwn ? settings.m_columnWidths[column] : m_grid.GetNeededWidth(column);
    }
    // Automatic widths are fitted to the client area of the table, so LayOut must place the table
    // before it calls this method.
    if (settings.m_autoWidths)
        widths = SpreadWidths(std::move(widths), m_grid.GetClientRect().Width());
    // SetTop comes here after each scroll, so the table is left alone if nothing differs.
    if (m_grid.GetColumnWidths() != widths || m_grid.GetFirstScrollColumn() != settings.m_firstCol) {
        for (int column = 0; column < std::ssize(widths); ++column)
            m_grid.SetColumnWidth(column, widths[column]);
        m_grid.ReturnToColumn(settings.m_firstCol);
    }
    m_left.EnableWindow(m_grid.CanScrollColumns(CGrid::Step::Left));
    m_right.EnableWindow(m_grid.CanScrollColumns(CGrid::Step::Right));
}

void CAlertPanel::ForgetColumnWidths()
{
    Settings().m_autoWidths = true;
    Settings().m_columnWidths.clear();
    CommitSettings();
}

bool CAlertPanel::OnKey(UINT key)
{
    const std::optional<UINT> code = ScrollCodeOf(key);
    if (code)
        OnVScroll(*code, 0);
    return code.has_value();
}

std::vector<CString> CAlertPanel::GetSymbolList() const
{
    std::vector<CString> symbols;
    for (const SharedAlert& alert : m_rows.GetRows()) {
        // The symbols stay in the order in which they first appear: rows of 2330, 2317 and 2330
        // give 2330, 2317. They are read from m_rows, so sorting by a column head does not change
        // the list.
        if (std::ranges::count(symbols, alert->symbol) == 0)
            symbols.push_back(alert->symbol);
    }
    return symbols;
}

std::unique_ptr<PrintedTable> CAlertPanel::PreparePrint(cstr title) const
{
    auto table = std::make_unique<PrintedTable>(PrintedTable{.title = title});
    for (int column = 0; column < m_grid.GetColumnCount(); ++column)
        table->columns.push_back(PrintedColumnOf(m_grid.GetField(column), m_grid.GetColumn(column).title));
    for (int row = 0; row < m_grid.GetItemCount(); ++row) {
        PrintedTable::Row& cells = table->rows.emplace_back();
        for (int column = 0; column < m_grid.GetColumnCount(); ++column)
            cells.push_back(PrintedCellOf(m_grid.MakeCell(row, m_grid.GetField(column))));
    }
    return table;
}

int CAlertPanel::OnCreate(CREATESTRUCT* cs)
{
    const auto makeButton = [this](CButton& button, UINT textId, UINT id) {
        button.SetNoFocus();
        return button.Create(textId ? LoadString(textId) : CString(), WS_CHILD | WS_VISIBLE | BS_PUSHBUTTON, {}, this,
                             id);
    };
    // The children are made without a size, which LayOut gives them later. The first failure ends
    // the chain, and -1 makes the creation of the window fail.
    if (CWnd::OnCreate(cs) == -1 || !m_grid.Create(this, {}, ID_GRID) || !m_filter.Create(this, ID_FILTER)
        || !m_scrollBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SCROLL_BAR)
        || !m_tabs.Create(WS_VISIBLE, {}, this, ID_TABS) || !makeButton(m_byTime, IDS_BY_TIME, ID_BY_TIME)
        || !makeButton(m_bySymbol, IDS_BY_SYMBOL, ID_BY_SYMBOL) || !makeButton(m_sources, IDS_SOURCE, ID_SOURCES)
        || !makeButton(m_left, 0, ID_LEFT) || !makeButton(m_right, 0, ID_RIGHT))
        return -1;
    m_sources.SetXButtonStyle(BS_XT_SEMIFLAT, FALSE);
    for (int index = 0; const UINT textId : {IDS_ALL, IDS_LONG, IDS_SHORT})
        m_tabs.InsertTab(index++, LoadString(textId));
    m_tabs.SetCurSel(0);
    OnColorSetChanged();
    return 0;
}

void CAlertPanel::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    // LayOutTitle hides this button together with the title, so its visibility tells whether there
    // is a title to paint.
    if (m_byTime.IsWindowVisible()) {
        dc.SetFont(Settings().GetLargerFont(FontKind::Text).GetFont());
        dc.SetTextColor(colors.GetColor(Color::Text));
        dc.DrawText(LoadString(IDS_ALERTS),
                    CRect(Measure::cellPadding, 0, m_byTime.GetRectInParent().left, m_grid.GetRectInParent().top),
                    DT_CELL);
    }
    if (m_grid.GetItemCount() == 0) {
        dc.SetFont(Settings().GetFont(FontKind::Text).GetFont());
        dc.SetTextColor(colors.GetColor(Color::QuoteTitle));
        dc.DrawText(LoadString(IDS_NO_ALERTS), m_grid.GetRectInParent(), DT_CELL | DT_CENTER);
    }
}

void CAlertPanel::LayOut()
{
    // The parts are cut from this rectangle in turn: the title, the tabs, and a strip at the right
    // for arrows and scroll bar. The table gets the rest.
    CRect room = GetClientRect();
    int titleHeight =
        Settings().m_showTitle ? Settings().GetLargerFont(FontKind::Text).GetHeight() + 2 * Measure::cellPadding : 0;
    // Only a visible header can be measured. A pane as low as a ticker then hides it, and shows only the newest alert,
    // without tabs.
    m_grid.ShowHeader(Settings().m_showHeader);
    // With a title of 30, a header and a row of 20 each and tabs of 24, a pane lower than 94
    // counts as low.
    const bool isLow =
        room.Height() < titleHeight + m_grid.GetHeaderHeight() + m_grid.GetRowHeight() + Measure::innerTabs;
    m_grid.ShowHeader(Settings().m_showHeader && !isLow);
    if (isLow)
        titleHeight = 0;
    LayOutTitle(TakeTop(room, titleHeight));
    // What remains in room after this cut belongs to the tabs: of 300, with tabs of 24, the
    // content gets 276. In a low pane nothing remains for them.
    const CRect content = TakeTop(room, room.Height() - (isLow ? 0 : Measure::innerTabs));
    Place(m_tabs, room);
    room = content;

    const int rowsInView = m_grid.GetVisibleRowCount(room.Height());
    int needed = 0;
    for (int column = 0; column < m_grid.GetColumnCount(); ++column)
        needed += m_grid.GetNeededWidth(column);
    const bool hasRows = m_grid.GetItemCount() > 0;
    const bool scrolls = m_grid.GetItemCount() > rowsInView;
    // With widths set by the user the arrows are shown even if the columns fit, as long as there
    // are rows.
    const bool overflows = hasRows && (needed > room.Width() || !Settings().m_autoWidths);
    CRect strip = TakeRight(room, scrolls || overflows ? ARROW_WIDTH : 0);
    const int besideTop = std::max(m_grid.GetHeaderHeight(), m_grid.GetRowHeight());
    CRect arrows = TakeTop(strip, overflows && !isLow ? besideTop : 0);
    Place(m_left, TakeTop(arrows, arrows.Height() / 2), overflows);
    Place(m_right, arrows, overflows);
    Place(m_scrollBar, strip, scrolls);
    Place(m_grid, room, hasRows);
    FitColumns();
    Invalidate();
}

// Places the parts of the title line. When it is too narrow, the search field is left out first.
void CAlertPanel::LayOutTitle(CRect title)
{
    const bool isShown = !title.IsRectEmpty();
    CRect room = title.Deflated(0, 2);
    const CFontRef& font = Settings().GetLargerFont(FontKind::Text);
    TakeLeft(room, font.CalcTextSize(LoadString(IDS_ALERTS)).cx + 2 * Measure::groupGap);
    Place(m_byTime, TakeLeft(room, TextWidth(m_byTime)), isShown);
    TakeLeft(room, Measure::cellPadding);
    Place(m_bySymbol, TakeLeft(room, TextWidth(m_bySymbol)), isShown);
    Place(m_sources, TakeRight(room, TextWidth(m_sources)), isShown);
    TakeRight(room, Measure::cellPadding);
    const bool hasFilter = isShown && room.Width() >= m_filter.GetMinWidth() + Measure::groupGap;
    Place(m_filter, TakeRight(room, hasFilter ? m_filter.GetMinWidth() : 0), hasFilter);
}

void CAlertPanel::OnColorSetChanged()
{
    ApplySwitchColors(m_byTime);
    ApplySwitchColors(m_bySymbol);
    Invalidate();
}

void CAlertPanel::OnVScroll(UINT code, UINT position)
{
    SetTop(GetScrolledRow(code, static_cast<int>(position), m_grid.GetTopItem(), m_grid.GetVisibleRowCount()));
}

BOOL CAlertPanel::OnMouseWheel(UINT /*flags*/, short delta)
{
    if (std::abs(delta) >= WHEEL_DELTA)
        OnVScroll(delta > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0);
    return TRUE;
}

void CAlertPanel::OnRowKind(UINT id)
{
    Settings().m_alertRows = id == ID_BY_SYMBOL ? DUZModeData::BySymbol : DUZModeData::ByTime;
    CommitSettings();
}

void CAlertPanel::OnSources()
{
    using Dialog = CAlertSignalSourceSettingDlg;
    const std::vector<AlertSource> shown = Settings().GetAvailableTriggerSources();
    std::vector<Dialog::Source> sources;
    for (const AlertSource source : {AlertSource::StrategyCenter, AlertSource::General})
        sources.push_back({source, IsTriggerSourceAllowed(source), std::ranges::count(shown, source) > 0});
    Dialog dialog(std::move(sources), this);
    if (!AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        return;
    // Keeps the sources that the dialog did not offer: the user may receive them after another login.
    std::vector<int>& stored = Settings().m_triggerSources;
    // Erasing before adding keeps a source from being listed twice. If 0 and 1 are stored, 1 is
    // not allowed and 0 is switched off, then 1 remains.
    for (const Dialog::Source& source : dialog.GetSources()) {
        if (source.isAllowed)
            std::erase(stored, static_cast<int>(source.source));
        if (source.isAllowed && source.isOn)
            stored.push_back(static_cast<int>(source.source));
    }
    CommitSettings();
}

void CAlertPanel::OnScrollColumns(UINT id)
{
    m_grid.ScrollColumns(id == ID_LEFT ? CGrid::Step::Left : CGrid::Step::Right);
    // Must be stored before FitColumns, which returns the table to m_firstCol and would undo the
    // step. CommitSettings is not used here, as it would also go back to the first row.
    Settings().m_firstCol = m_grid.GetFirstScrollColumn();
    m_pane->SetPageModified(Modified::View);
    FitColumns();
}

// Sorts the table if it has a row for each symbol. The first click sorts the largest values first, the second the
// smallest, and the third restores the order of the symbols.
void CAlertPanel::OnHeaderClicked(GridNotify* clicked)
{
    DUZModeData& settings = Settings();
    if (settings.m_alertRows != DUZModeData::BySymbol)
        return;
    const int field = GetSortField(m_columns.at(clicked->column), settings.m_nameKind);
    // Counted modulo 3, the states must follow one another as Descending, Ascending, Unsorted.
    // After the third click the stored field is NO_SORT, so the next click on the same head starts
    // with Descending again.
    settings.m_sortState = settings.m_sortField != field ? DUZModeData::Descending : (settings.m_sortState + 1) % 3;
    settings.m_sortField = settings.m_sortState == DUZModeData::Unsorted ? DUZModeData::NO_SORT : field;

    // The notice lives until the function returns, and so through the sorting in CommitSettings.
    // UpdateWindow paints it at once, before the sorting keeps the thread busy.
    CDialog notice(IDD_SORTING, this);
    if (m_grid.GetItemCount() > LONG_SORT && notice.Create(IDD_SORTING, this)) {
        notice.CenterWindow(this);
        notice.ShowWindow(SW_SHOWNA);
        notice.UpdateWindow();
    }
    CommitSettings();
}

void CAlertPanel::OnColumnSized(GridNotify* notice)
{
    // Stores the widths of all columns, because m_autoWidths is switched off for the whole table.
    // The dragged column then gets its new width, but not less than the minimum. LayOut is enough
    // here and leaves the rows as they are.
    Settings().m_columnWidths = m_grid.GetColumnWidths();
    Settings().m_columnWidths.at(notice->column) = std::max(notice->value, CGrid::MIN_COLUMN_WIDTH);
    Settings().m_autoWidths = false;
    m_pane->SetPageModified(Modified::Settings);
    LayOut();
}

// Filters by the alert or symbol that was clicked, and shows the search field, where the filter can be cleared.
void CAlertPanel::OnRowDoubleClicked(GridNotify* notice)
{
    // Holds the alert itself, so that it outlives the refilling of the table by CommitSettings
    // below.
    const SharedAlert alert = m_grid.GetAlert(notice->row);
    const int field = alert && notice->column >= 0 ? m_grid.GetField(notice->column) : 0;
    if (field != MonitorField::AlertName && !IsNameField(field))
        return;
    // Commits only if the title was hidden, and before the filter is set, so that the search field
    // has been laid out by then.
    if (!std::exchange(Settings().m_showTitle, true))
        CommitSettings();
    if (field == MonitorField::AlertName)
        m_filter.SetFilter(ByAlertName, alert->sensorName);
    else
        m_filter.SetFilter(BySymbol, alert->symbol);
}

void CAlertPanel::OnAlert(const SharedAlert&)
{
    // The table is not touched here. TakeAlerts reads new alerts from the history, so the one
    // passed in is not needed.
    if (IKeloSymbolAlertData* store = GetIKeloSymbolAlertData())
        store->PostNotify(*this, NEW_ALERTS);
}

// Adds the new alerts, which push the others down. The table scrolls along with the others, unless the newest alert was
// in view.
void CAlertPanel::TakeAlerts()
{
    const IKeloSymbolAlertData* store = GetIKeloSymbolAlertData();
    if (!store || !m_rows.Update(store->GetHistory()))
        return;
    const int top = m_grid.GetTopItem(), count = m_grid.GetItemCount();
    const bool isMoved = top > 0 && Settings().m_alertRows == DUZModeData::ByTime;
    // With row 10 of 50 at the top, three new alerts give 53 rows and a new top of 13. If the
    // history has begun anew, the result can be negative, and SetTop raises it to 0.
    ShowRows(isMoved ? top + static_cast<int>(m_rows.GetRows().size()) - count : top);
}

void CAlertPanel::OnReset()
{
    m_rows.Restart();
    ShowSettings();
}

void CAlertPanel::OnFilterChange(FilterMode mode, cstr text)
{
    Settings().m_filterKind = mode == ByAlertName ? DUZModeData::FilterAlertName : DUZModeData::FilterSymbol;
    Settings().m_filterText = text;
    // Leaves the table and its scroll position alone if the choice is the same, for example when
    // the stored filter is put back into the field.
    if (MakeChoice() != m_rows.GetChoice())
        ShowSettings();
}

DUZModeData& CAlertPanel::Settings() const
{
    return m_pane->GetSettings<DUZModeData>();
}

AlertChoice CAlertPanel::MakeChoice() const
{
    DUZModeData& settings = Settings();
    // Without a selected tab GetCurSel is below 0, and the first tab, Any, is taken.
    AlertChoice choice{.sources = settings.GetAvailableTriggerSources(),
                       .tab = tabs[std::max(m_tabs.GetCurSel(), 0)],
                       .textIn = settings.m_filterKind == DUZModeData::FilterAlertName ? AlertChoice::TextIn::AlertName
                                                                                       : AlertChoice::TextIn::Symbol,
                       .text = settings.m_filterText,
                       .bySymbol = settings.m_alertRows == DUZModeData::BySymbol};
    if (!settings.m_filterProd)
        return choice;
    const std::unique_ptr<CStockList> list = GetStockMgr()->CreateStockList(*settings.GetListID(TRUE));
    // The set is made with the first symbol. A missing or empty list therefore leaves
    // choice.symbols unset, which means that alerts are not limited to certain symbols.
    for (int position = 0; list && position < list->GetCount(); ++position) {
        if (!choice.symbols)
            choice.symbols.emplace();
        choice.symbols->insert(list->GetSymbolID(position));
    }
    return choice;
}

void CAlertPanel::ShowRows(int top)
{
    const DUZModeData& settings = Settings();
    // Sorts a copy, so that m_rows keeps the order to which the third click on a head returns.
    std::vector<SharedAlert> rows = m_rows.GetRows();
    // If the column of the stored sort field is no longer shown, the rows stay unsorted.
    const auto sorted = std::ranges::find(m_columns, settings.m_sortField,
                                          [&](int column) { return GetSortField(column, settings.m_nameKind); });
    const bool isSorted =
        m_rows.GetChoice().bySymbol && settings.m_sortState != DUZModeData::Unsorted && sorted != m_columns.end();
    const bool ascends = settings.m_sortState == DUZModeData::Ascending;
    const int sortedPlace = isSorted ? static_cast<int>(sorted - m_columns.begin()) : -1;
    if (isSorted)
        SortAlerts(rows, m_grid.GetField(sortedPlace), m_rows.GetChoice().tab,
                   ascends ? AlertSortOrder::Ascending : AlertSortOrder::Descending);
    m_grid.SetSortMark(sortedPlace, ascends ? CQuoteDraw::SortOrder::Ascending : CQuoteDraw::SortOrder::Descending);
    m_grid.SetRows(std::move(rows), m_rows.GetChoice().tab);
    // The layout settles how many rows are in view, and SetTop needs that number.
    LayOut();
    SetTop(top);
}

void CAlertPanel::SetTop(int top)
{
    const int page = std::max(m_grid.GetVisibleRowCount(), 1);
    // With 53 items and 20 in view the top is at most 33, so the last page is full. The inner max
    // keeps the upper bound from falling below 0 in a short table, since clamp needs its bounds in
    // order.
    m_grid.SetTopItem(std::clamp(top, 0, std::max(m_grid.GetItemCount() - page, 0)));
    RemoveAlertMarks(m_grid);
    // nMax is the number of the last item. With 52 and a page of 20 the thumb stops at 52 - 20 + 1
    // = 33, the same limit as above.
    const SCROLLINFO info{.nMax = std::max(m_grid.GetItemCount() - 1, 0), .nPage = page, .nPos = m_grid.GetTopItem()};
    m_scrollBar.SetScrollInfo(&info);
    FitColumns();
}

void CAlertPanel::CommitSettings()
{
    m_pane->SetPageModified(Modified::Settings);
    ShowSettings();
}
