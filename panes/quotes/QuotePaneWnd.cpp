/*
 * Shows a symbol list as a table of quotes and keeps rows, columns, scroll position and timers in
 * step with the pane's settings. CQuoteRows holds the list with its order, cursor and page,
 * CQuoteColumns holds the column set, and the grids are built on both. Opening a list runs through
 * OpenList, RestoreView and ShowSettings to LayOut, which ends in ShowPosition and FitColumns;
 * changed rows enter at ShowRows. Settings() is shared state: the page may put a list or symbol
 * there, and the table writes back its position, sort and chosen symbol.
 */
#include "panes/quotes/QuotePaneWnd.h"

#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "panes/effect/warrants/EffectChartWnd.h"
#include "panes/quotes/PrintProgressDlg.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/web/WebViewHost.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_EMPTY_LIST = 21968;      // 此組合沒有商品
constexpr UINT IDS_EMPTY_OWN_LIST = 21969;  // 此組合還沒有商品，連按兩下即可加入

constexpr UINT SUBSCRIBE_DELAY_MS = 50;  // the rows in view are subscribed this long after the last scroll step
// Upper bound for timer periods, which StartTimers turns into milliseconds: 3600 gives 3,600,000,
// far below the int limit that an unchecked number of seconds could exceed.
constexpr int LONGEST_PERIOD_SECS = 3600;

constexpr UINT IDS_WINDOW_TYPE = 36005;  // 報價組合
const WindowType<CQuoteModeData, CQuotePaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

// Grid notices are mapped over ID_FIRST_GRID to ID_LAST_GRID, so one handler serves every grid.
// The update entry from ID_EDIT_SYMBOLS to ID_EDIT_LISTS spans 21951 to 21953 and so takes in
// ID_DELETE_SYMBOL, 21952; new numbers must keep such ranges together.
const MessageMap CQuotePaneWnd::s_messages{
    &CPaneWnd::s_messages,
    {
        {WM_QUOTE_EVENT, &CQuotePaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CQuotePaneWnd::OnLoginEvent},
        {WM_SIZE, &CQuotePaneWnd::OnSize},
        {WM_TIMER, &CQuotePaneWnd::OnTimer},
        {WM_REFRESH_PANE, &CQuotePaneWnd::OnRefresh},
        {CWebViewHost::WM_PAPER, &CQuotePaneWnd::OnPaper},

        {WM_KEYDOWN, &CQuotePaneWnd::OnKeyDown},
        {WM_MOUSEWHEEL, &CQuotePaneWnd::OnMouseWheel},
        {WM_VSCROLL, &CQuotePaneWnd::OnVScroll},
        {WM_LBUTTONDOWN, &CQuotePaneWnd::OnLButtonDown},
        {WM_LBUTTONDBLCLK, &CQuotePaneWnd::OnLButtonDblClk},
        {WM_SETCURSOR, &CQuotePaneWnd::OnSetCursor},
        {WM_CONTEXTMENU, &CQuotePaneWnd::OnContextMenu},
        {Notification{CGrid::ROW_CLICKED, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnRowClicked},
        {Notification{CGrid::ROW_DBLCLK, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnRowDoubleClicked},
        {Notification{CGrid::HEADER_CLICKED, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnHeaderClicked},
        {Notification{CGrid::COLUMN_SIZED, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnColumnSized},
        {Notification{CGrid::BORDER_DBLCLK, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnBorderDoubleClicked},
        {Notification{CGrid::COLUMN_MOVED, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::OnColumnMoved},
        {Notification{CQuoteGrid::NEEDS_WIDTH, ID_FIRST_GRID, ID_LAST_GRID}, &CQuotePaneWnd::FitColumns},
        {ControlEvent{CQuoteTitleBar::ListName, ID_TITLE_BAR}, &CQuotePaneWnd::OnListNameClicked},
        {ControlEvent{CQuoteTitleBar::ListChoice, ID_TITLE_BAR}, &CQuotePaneWnd::OnChooseList},
        {ControlEvent{CQuoteTitleBar::ColumnSet, ID_TITLE_BAR}, &CQuotePaneWnd::OnEditColumnSet},
        {ControlEvent{CQuoteTitleBar::ScrollLeft, ID_TITLE_BAR}, &CQuotePaneWnd::OnScrollLeft},
        {ControlEvent{CQuoteTitleBar::ScrollRight, ID_TITLE_BAR}, &CQuotePaneWnd::OnScrollRight},

        {Command{ID_EDIT_LISTS}, &CQuotePaneWnd::OnEditLists},
        {Command{ID_EDIT_SYMBOLS}, &CQuotePaneWnd::OnEditSymbols},
        {Command{ID_DELETE_SYMBOL}, &CQuotePaneWnd::OnDeleteSymbol},
        {Command{PaneCommand::AddToList}, &CQuotePaneWnd::OnAddToList},
        {Command{PaneCommand::SetAlert}, &CQuotePaneWnd::OnSetAlert},
        {Command{PaneCommand::AddToListByKey}, &CQuotePaneWnd::OnAddToList},
        {Command{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CQuotePaneWnd::OnStepSymbol},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CQuotePaneWnd::OnUpdateStepSymbol},
        {Command{ID_COLUMN_SETTINGS}, &CQuotePaneWnd::OnColumnSettings},
        {Command{ID_FIT_COLUMNS}, &CQuotePaneWnd::OnFitColumns},
        {Command{ID_ONE_GRID, ID_FIVE_GRIDS}, &CQuotePaneWnd::OnGridCount},
        {Command{ID_SHOW_TITLE}, &CQuotePaneWnd::OnShowTitle},
        {Command{ID_WARRANT_RETURNS}, &CQuotePaneWnd::OnWarrantReturns},
        {ControlEvent{CEffectChartWnd::WARRANT_CHOSEN, ID_WARRANT_CHART}, &CQuotePaneWnd::OnWarrantChosen},
        {UpdateCommand{ID_EDIT_SYMBOLS, ID_EDIT_LISTS}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{PaneCommand::SetAlert}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{PaneCommand::AddToList}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{ID_COLUMN_SETTINGS}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{ID_ONE_GRID, ID_FIVE_GRIDS}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{ID_SHOW_TITLE}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{ID_WARRANT_RETURNS}, &CQuotePaneWnd::OnUpdateCommand},
        {UpdateCommand{FrameCommand::CategoryBox}, &CQuotePaneWnd::OnUpdateCommand},
    }};

// m_grids is given m_rows and m_columns, so the class must declare both before it: members are
// constructed in that order and destroyed in reverse.
CQuotePaneWnd::CQuotePaneWnd()
    : m_rows(std::make_shared<CQuoteRows>(*GetStockMgr()))
    , m_grids(*m_rows, m_columns)
{
}

// Defined here because the header only forward-declares CEffectChartWnd, and the unique_ptr needs
// the complete type to delete the chart.
CQuotePaneWnd::~CQuotePaneWnd() = default;

void CQuotePaneWnd::InitialUpdate()
{
    // The child windows are created once, even if InitialUpdate runs again.
    if (!m_titleBar.m_hWnd) {
        m_titleBar.Create(nullptr, "", WS_CHILD, {}, this, ID_TITLE_BAR);
        m_scrollBar.Create(SBS_VERT | WS_CHILD, {}, this, ID_SCROLL_BAR);
    }
    // Must come before OpenList: RestoreView finds the sort field by looking up the sort column in
    // the loaded set.
    LoadColumnSet();
    // A copy, because OpenList replaces m_symbolID with the symbol at the cursor if the list lacks
    // the page's symbol. Comparing the two afterwards shows whether that happened. An empty list
    // leaves m_symbolID as it was.
    const CString pageSymbol = Settings().m_symbolID;
    OpenList();
    CPaneWnd::InitialUpdate();
    if (pageSymbol.empty() || pageSymbol == Settings().m_symbolID)
        return;
    // The list lacks the page's symbol. An expired contract gives way to the row at the cursor, in the whole page.
    if (SymbolExists(pageSymbol))
        OnSymbolSync(pageSymbol);
    else
        BroadcastSymbol();
}

void CQuotePaneWnd::ApplyModeData(CModeData* edited)
{
    // Must be a copy, not a reference: the base class puts the edited values into the settings,
    // and the old sort and list are needed afterwards.
    const CQuoteModeData before = Settings();
    CPaneWnd::ApplyModeData(edited);
    if (!IsReady())
        return;
    // Keeps the table's own sort: `edited` may be a copy of another pane, or the defaults.
    Settings().m_sortColumn = before.m_sortColumn;
    // The sort has to be back before LoadColumnSet, which reads the sort column against the old
    // column set to learn which field the table is sorted by.
    Settings().m_sortField = before.m_sortField;
    Settings().m_ascending = before.m_ascending;
    LoadColumnSet();
    // With the same list the rows stay open, so cursor and scroll position are kept; ShowPosition
    // writes the current position back into the settings.
    if (Settings().m_listID == before.m_listID)
        return ShowSettings();
    // The saved position belongs to other rows, so a different list starts at its first row.
    Settings().m_screenStart = 0;
    OpenList();
    RefreshActiveFrame();
}

void CQuotePaneWnd::OnColorSetChanged()
{
    Invalidate();
    // The scroll bar takes its ground from the color set, see GetGroundColor, so it needs a redraw
    // of its own.
    m_scrollBar.Invalidate();
}

BOOL CQuotePaneWnd::AcceptsSymbol(cstr id) const
{
    // Only the part before "|" is looked up, as in OnSymbolSync: "ABC|1" is accepted if the list
    // has ABC.
    return m_rows->FindRow(GetSubstringBefore(id, "|")) != CQuoteRows::NONE;
}

void CQuotePaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    // A copy, so that filling in the name leaves the list ID in the settings untouched. A list
    // without a name keeps the base class's title; otherwise the long form puts the name before
    // that title and the short form is the name alone.
    CListID list = Settings().m_listID;
    list.SetNameAndList(GetStockMgr()->GetSymbolListMgr());
    if (!list.GetName().empty())
        title = longForm ? CString(list.GetName() + " " + title) : list.GetName();
}

std::unique_ptr<PrintedTable> CQuotePaneWnd::PreparePrint()
{
    auto table = std::make_unique<PrintedTable>(PrintedTable{.title = GetTabTitle(TRUE)});
    m_grids.Print(*table);
    return table;
}

void CQuotePaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
    if (!IsReady())
        return;
    // The grids are hidden while the list is empty, see LayOut, so the text has the whole client
    // area.
    if (m_rows->GetCount() == 0)
        return DrawEmptyText(dc);
    m_grids.DrawGaps(*dc);
}

void CQuotePaneWnd::DrawEmptyText(CDC* dc)
{
    dc->SetFont(Settings().GetFont(FontKind::Text).GetFont());
    dc->SetTextColor(GetColorSet().GetColor(Color::QuoteTitle));
    dc->SetBkMode(TRANSPARENT);
    // The text that invites the user to add symbols appears only where the command to edit them is
    // enabled.
    dc->DrawText(LoadString(IsCommandEnabled(ID_EDIT_SYMBOLS) ? IDS_EMPTY_OWN_LIST : IDS_EMPTY_LIST), GetClientRect(),
                 DT_CELL | DT_CENTER);
}

BOOL CQuotePaneWnd::OnSymbolSync(cstr symbol)
{
    const CString id = GetSubstringBefore(symbol, "|");
    // Before the table is ready the symbol is just stored. RestoreView puts the cursor on it when
    // the list is opened.
    if (!IsReady())
        return Settings().SetSymbol(id);
    const int row = m_rows->FindRow(id);
    if (row == CQuoteRows::NONE) {
        // Stored before ShowPosition, which compares m_symbolID with the rows and marks none if it
        // is missing. The cursor itself stays where it was.
        Settings().SetSymbol(id);
        ShowPosition();
        return FALSE;
    }
    // If the list has the symbol in several rows, and the cursor is on one of them, the cursor stays there.
    if (m_rows->GetSymbolID(m_rows->GetCursor()) != m_rows->GetSymbolID(row))
        m_rows->SetCursor(row);
    m_rows->RevealCursor();
    ChooseCursorSymbol();
    ShowPosition();
    return TRUE;
}

BOOL CQuotePaneWnd::OnListSync(const CListID& list, cstr extra)
{
    if (!MayShowList(list))
        return FALSE;
    // The same list is opened again if `extra` is given, because the parameter may change what is
    // shown.
    if (list == Settings().m_listID && extra.empty())
        return TRUE;
    Settings().SetListID(list);
    Settings().m_screenStart = 0;
    Settings().SetInitModeParam(extra);
    // A pane that is not ready keeps the new list in its settings, and InitialUpdate opens it from
    // there.
    if (IsReady())
        OpenList();
    RefreshFrameTabs();
    SetPageModified(Modified::View);
    return TRUE;
}

COLORREF CQuotePaneWnd::CRowScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}

void CQuotePaneWnd::OnSize()
{
    if (IsReady())
        LayOut();
}

void CQuotePaneWnd::OnTimer(UINT_PTR id)
{
    switch (id) {
    case SORT_TIMER: return SortAgain();
    case PAGE_TIMER: return TurnPage();
    case LEVEL_TIMER: return ShowNextLevel();
    // This timer fires once, so it is stopped first; ShowPosition starts it again when needed. The
    // other three repeat.
    case SUBSCRIBE_TIMER: KillTimer(id); return RefreshRows();
    }
}

void CQuotePaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsReady())
        return;
    // A status event with a real-time connection subscribes the page again, instead of being
    // treated as a change to single rows.
    if (event == NyDEvent::SystemStatus && GetStockMgr()->IsRealTime())
        return RefreshRows();
    const CQuoteRows::Changes changes = m_rows->OnDataNotify(event, notice);
    // Other rows need a new layout and a reload of the grids. That comes before the loop, so that
    // single rows are updated in grids that already show the new rows.
    if (changes.areRowsOthers)
        ShowRows();
    for (const int row : changes.rows)
        m_grids.OnRowChanged(row);
    if (m_warrantChart)
        m_warrantChart->OnDataNotify(event, notice);
}

void CQuotePaneWnd::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (!IsReady() || !notice)
        return;
    // Other kinds of event do not touch lists, column sets or what the rows show, so they end
    // here.
    if (kind != VelsNotify::Call && kind != VelsNotify::Connection && kind != VelsNotify::RightsChanged
        && kind != VelsNotify::TradeStatus && kind != VelsNotify::Holdings)
        return;
    // OnListsChanged and OnColumnSetsChanged run at each of these events: most change nothing, but the check is cheap,
    // and no change is missed.
    OnListsChanged();
    OnColumnSetsChanged();
    // Changed system parameters need ShowSettings, because StartTimers reads the sort period from
    // them; ShowRows would leave the old timer running.
    if (kind == VelsNotify::Call && notice->code == VelsCall::SystemParametersChanged)
        ShowSettings();
    else
        ShowRows();
}

// Before printing: fetches the rows out of view, which are not followed. If the user cancels that, they are printed as
// they were last known.
void CQuotePaneWnd::OnPaper()
{
    if (IsReady() && GetActivePaneWnd() == this)
        FetchAllQuotes();
}

// Loads the chosen column set. The table stays sorted by the same field, in whichever column the new set has it.
void CQuotePaneWnd::LoadColumnSet()
{
    CQuoteModeData& settings = Settings();
    const std::unique_ptr<CVELTitle> set = GetStockMgr()->CreateTitleList(settings.m_titleListID);
    // If there is no set for the ID, or it equals the loaded one, the table keeps its columns and
    // sort.
    if (!set || *set == m_columns.GetColumnSet())
        return;
    // On the first load there are no columns yet, so the saved field counts. Later the old set
    // tells the field, which must be read before SetColumnSet replaces it. Example: the table is
    // sorted by column 2 with main field 5; if the new set has field 5 in column 4, m_sortColumn
    // becomes 4.
    const int sortField =
        m_columns.GetCount() == 0 ? settings.m_sortField : m_columns.GetMainField(settings.m_sortColumn);
    settings.m_titleListID = set->GetID();
    m_columns.SetColumnSet(*set);
    if (sortField != 0)
        settings.m_sortColumn = m_columns.FindColumn(sortField);
    settings.m_sortField = m_columns.GetMainField(settings.m_sortColumn);
    // The new set has no column for the field, so sorting ends. The rows must be told here, since
    // callers that go on to ShowSettings alone do not set the sort again.
    if (settings.m_sortField == 0) {
        settings.m_sortColumn = CQuoteModeData::NO_SORT;
        m_rows->Sort(std::nullopt);
    }
}

void CQuotePaneWnd::OpenList()
{
    // The order matters: RestoreView needs the opened rows and must read m_screenStart before
    // ShowSettings, whose layout overwrites it in ShowPosition. StartTimers, in turn, asks the
    // rows for the sort key set by RestoreView.
    m_rows->Open(Settings().m_listID);
    RestoreView();
    ShowSettings();
}

void CQuotePaneWnd::RestoreView()
{
    CQuoteModeData& settings = Settings();
    const int sortField = m_columns.GetField(settings.m_sortColumn);
    // Field 0 means that no column sorts, so the rows get no sort key.
    m_rows->Sort(sortField ? std::optional(SortKey{sortField, settings.m_ascending}) : std::nullopt);
    // A saved order is applied after the sort, so that it has the last word. The exchange empties
    // it, so it is used once and cannot be applied to a list opened later.
    if (!settings.m_sortIdx.empty())
        m_rows->TakeOrder(std::exchange(settings.m_sortIdx, {}));
    m_rows->ScrollTo(settings.m_screenStart);
    const int row = m_rows->FindRow(settings.m_symbolID);
    // If the list lacks the chosen symbol, the cursor goes to the top row of the restored page.
    m_rows->SetCursor(row == CQuoteRows::NONE ? m_rows->GetTopRow() : row);
    // A chosen row above the saved top does not move the page: with top row 20, a symbol in row 35
    // is kept in view, while one in row 5 leaves the page at 20.
    if (row >= m_rows->GetTopRow())
        m_rows->KeepCursorInView();
    // An empty list has no symbol to offer, so the one in the settings is kept.
    if (m_rows->GetCount() > 0)
        ChooseCursorSymbol();
}

void CQuotePaneWnd::ShowSettings()
{
    m_grids.Show(Settings(), *this, ID_FIRST_GRID);
    m_columns.LoadOwnWidths(Settings().m_columnWidths);
    // Widths measured earlier may not fit the present font or columns. LayOut then fits the
    // columns afresh, by way of ShowPosition.
    m_columns.ForgetNeededWidths();
    LayOut();
    StartTimers();
}

void CQuotePaneWnd::StartTimers()
{
    const auto run = [this](UINT_PTR timer, bool isWanted, int secs) {
        // Nothing runs while the rows are paused. The clamp keeps the period usable: 0 seconds
        // becomes 1000 ms, and 7200 becomes 3,600,000 ms. Calling SetTimer for a running timer
        // restarts its period.
        if (isWanted && !m_rows->IsPaused())
            SetTimer(timer, std::clamp(secs, 1, LONGEST_PERIOD_SECS) * 1000);
        else
            KillTimer(timer);
    };
    const CSysParam& parameters = GetSysParam();
    const CVELTitle& set = m_columns.GetColumnSet();
    // Runs whenever the rows have a sort key. SortAgain checks at each tick whether automatic
    // sorting is switched on.
    run(SORT_TIMER, m_rows->GetSortKey().has_value(), parameters.FieldAutoSortSecs);
    run(PAGE_TIMER, Settings().m_cycleMode, Settings().m_cycleSecs);
    run(LEVEL_TIMER, set.GetLevelCount() > 1, set.GetCycleTime());
}

void CQuotePaneWnd::LayOut()
{
    const auto place = [](CWnd& window, const CRect& rect, bool isShown) {
        window.MoveWindow(rect);
        window.ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
    };
    CRect room = GetClientRect();
    // In a very low pane the title bar is cut to the client height, so that the room below it
    // never becomes negative.
    room.top = Settings().m_showTitle ? std::min(CQuoteTitleBar::GetHeight(Settings().m_font), room.bottom) : 0;
    place(m_titleBar, {0, 0, room.right, room.top}, Settings().m_showTitle);

    const std::vector<CString> warrants = m_warrantChart ? m_rows->GetWarrants() : std::vector<CString>();
    // Without warrants the chart is closed, and the grids take its place further down.
    if (warrants.empty())
        m_warrantChart.reset();
    if (m_warrantChart) {
        m_warrantChart->SetFont(Settings().m_font);
        m_warrantChart->SetWarrants(warrants);
        place(*m_warrantChart, room, true);
    }

    // The page size must be set before the scroll bar is decided on. With a page of 40 rows, 60
    // rows get a scroll bar and 40 do not.
    m_rows->SetPageSize(m_grids.GetPageSize(room.Height()));
    const bool scrolls = m_rows->GetCount() > m_rows->GetPageSize() && !m_warrantChart;
    place(m_scrollBar, TakeRight(room, scrolls ? GetSystemMetrics(SM_CXVSCROLL) : 0), scrolls);
    m_grids.Place(room, m_rows->GetCount() > 0 && !m_warrantChart);
    Invalidate();
    ShowPosition();
}

void CQuotePaneWnd::ShowRows()
{
    // The layout comes first, because a new row count may change the page and the need for a
    // scroll bar. Columns are fitted again after the reload, since the new rows may need other
    // widths.
    LayOut();
    m_grids.ReloadRows();
    FitColumns();
}

void CQuotePaneWnd::ShowPosition()
{
    // No row is marked while the page shows a symbol that is not in the list.
    const bool hasSymbol = Settings().m_symbolID.empty() || m_rows->FindRow(Settings().m_symbolID) != CQuoteRows::NONE;
    m_grids.ShowPosition(hasSymbol ? m_rows->GetCursor() : CQuoteRows::NONE);
    // nMax is the index of the last row, not the count: 60 rows give 59.
    const SCROLLINFO info{.nMax = m_rows->GetCount() - 1, .nPage = m_rows->GetPageSize(), .nPos = m_rows->GetTopRow()};
    m_scrollBar.SetScrollInfo(&info);
    FitColumns();
    // Setting the timer again restarts it, so quick scrolling subscribes only the page where it
    // stops: steps at 0, 30 and 60 ms lead to one subscription at about 110 ms.
    if (!m_rows->IsPageSubscribed())
        SetTimer(SUBSCRIBE_TIMER, SUBSCRIBE_DELAY_MS);

    // Written at each call, so a saved position has to be restored before the first layout.
    Settings().m_screenStart = m_rows->GetChosenTop();
    if (Settings().m_symbolID.empty())  // nothing was chosen yet, because the list was empty
        ChooseCursorSymbol();
    if (m_warrantChart)
        m_warrantChart->SetChosen(Settings().m_symbolID);
}

void CQuotePaneWnd::ShowTitle()
{
    cstr listName = m_rows->GetList().GetName();
    // The first grid answers for the others when it comes to scrolling columns. A list without a
    // name is titled with the name of the pane's mode.
    m_titleBar.SetContent(
        {.font = Settings().m_font,
         .listName = listName.empty() ? GetModeName(GetMode()) : listName,
         .columnSetName = m_columns.GetColumnSet().GetName(),
         .canChooseList = !Settings().m_lockSymbol,
         .canScrollLeft = GetGrid(0).CanScrollColumns(CGrid::Step::Left),
         .canScrollRight = m_rows->GetCount() > 0 && GetGrid(0).CanScrollColumns(CGrid::Step::Right)});
}

void CQuotePaneWnd::FitColumns()
{
    m_grids.FitColumns();
    // Comes after the fit, because the column widths decide whether the title bar's scroll arrows
    // are enabled.
    ShowTitle();
}

void CQuotePaneWnd::OnListsChanged()
{
    // A copy, because ReopenIfChanged is given the list ID in the settings and may replace it; the
    // comparison below detects that.
    const CListID listBefore = Settings().m_listID;
    if (!m_rows->ReopenIfChanged(Settings().m_listID))
        return;
    RefreshFrameTabs();
    if (!IsCursorChosen())  // if the list has got the chosen symbol only now, selects it
        OnSymbolSync(CString(Settings().m_symbolID));
    if (Settings().m_listID == listBefore)
        return;
    // The list was deleted, so the table shows another one. The panes that follow the table are told the new list and
    // symbol.
    ChooseCursorSymbol();
    RefreshActiveFrame();
    BroadcastSymbolList();
    BroadcastSymbol();
}

// Shows the edited list, and tells the page if another symbol is at the cursor now.
void CQuotePaneWnd::OnRowsEdited()
{
    // A copy, since ChooseCursorSymbol overwrites the setting. An edit that leaves the same symbol
    // at the cursor is not reported to the page.
    const CString symbolBefore = Settings().m_symbolID;
    ChooseCursorSymbol();
    ShowRows();
    if (Settings().m_symbolID != symbolBefore)
        OnRowSelected();
}

void CQuotePaneWnd::OnColumnSetsChanged()
{
    // A copy, because LoadColumnSet replaces the set in place. The grids are set up again only on
    // a real difference, as this runs at frequent events.
    const CVELTitle before = m_columns.GetColumnSet();
    LoadColumnSet();
    if (m_columns.GetColumnSet() != before)
        ShowSettings();
}

// Brings the quotes of all rows up to date. Returns false if the user has cancelled it, or the window has gone
// meanwhile.
bool CQuotePaneWnd::FetchAllQuotes()
{
    // The handle is kept in a local because the pane may be destroyed while the dialog is open;
    // after DoModal no member may be touched until IsWindow has confirmed the window. The tests
    // run left to right: if everything is subscribed, or StartAllItems returns false, no dialog
    // opens and the result is true.
    const HWND self = m_hWnd;
    CPrintProgressDlg dialog(this);
    return m_rows->AreAllSubscribed() || !dialog.StartAllItems(m_rows->GetList().GetSymbolListIDs())
           || (dialog.DoModal() == IDOK && IsWindow(self));
}

// Subscribes the rows in view and redraws them, since their values may have changed meanwhile.
void CQuotePaneWnd::RefreshRows()
{
    m_rows->Subscribe();
    m_grids.RefreshPage();
}

void CQuotePaneWnd::SortAgain()
{
    using Stays = CQuoteRows::CursorStays;
    const CSysParam& parameters = GetSysParam();
    // Rows stay in place while a menu or dialog is open, whose commands are for the symbol under the cursor.
    if (!parameters.FieldAutoSort || !parameters.IsRealTimeSortEnabled() || GetCapture() || GetInnermostModal())
        return;
    // The setting decides what the cursor follows. If its symbol moves from row 3 to row 7, the
    // cursor either goes along to 7 or stays at 3 on another symbol. The chosen symbol in the
    // settings is not changed.
    if (m_rows->SortAgain(m_grids.GetHotRow(), parameters.FixCursorCommodity ? Stays::OnSymbol : Stays::OnRow))
        ShowRows();
}

void CQuotePaneWnd::TurnPage()
{
    // Pages do not turn while the mouse is over a row. With a page of 20 rows, top row 0 is
    // followed by 20, and the last page by row 0 again.
    if (m_grids.GetHotRow() == CQuoteRows::NONE)
        ScrollTo(m_rows->IsOnLastPage() ? 0 : m_rows->GetTopRow() + m_rows->GetPageSize());
}

void CQuotePaneWnd::ShowNextLevel()
{
    // A child window holds the mouse, for example during a drag, so its columns must not change
    // now; the next tick tries again.
    if (IsChild(GetCapture()))
        return;
    m_grids.ShowNextLevel();
    FitColumns();
}

// Follows quotes only while the table is in view.
void CQuotePaneWnd::SetInView(bool isInView)
{
    // Both SetTabActive and OnViewVisible lead here, so the same state may be reported twice.
    // Paused and in view are opposites: if they differ, the rows are already in the wanted state.
    if (!IsReady() || m_rows->IsPaused() != isInView)
        return;
    // Set before StartTimers, which stops the timers of paused rows.
    m_rows->SetPaused(!isInView);
    StartTimers();
    if (!isInView) {
        // The chart stays but follows no warrants while hidden. ShowRows gives them back through
        // LayOut when the table returns.
        if (m_warrantChart)
            m_warrantChart->SetWarrants({});
        return;
    }
    // While the tab was hidden, the page may have put another list or symbol into the settings.
    if (Settings().m_listID != m_rows->GetList().GetListID())
        return OpenList();
    ShowRows();
    if (!IsCursorChosen())
        OnSymbolSync(CString(Settings().m_symbolID));
}

void CQuotePaneWnd::ChooseCursorSymbol()
{
    Settings().m_symbolID = m_rows->GetSymbolID(m_rows->GetCursor());
}

bool CQuotePaneWnd::IsCursorChosen() const
{
    // An empty list counts as chosen, so callers do not try to select a row that does not exist.
    return m_rows->GetCount() == 0 || Settings().m_symbolID == m_rows->GetSymbolID(m_rows->GetCursor());
}

void CQuotePaneWnd::ChooseCursorRow()
{
    if (!IsCursorChosen())
        SelectRow(m_rows->GetCursor());
}
