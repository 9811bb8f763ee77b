/*
 * Shows the signals of the chosen alert lists as a table with tabs or as a ticker. m_signals
 * supplies the signals and reports changes to OnSignalsChanged, which updates the grid. A change
 * of settings, lists or groups goes through ReloadSignals, which brings alert lists, data, tabs,
 * timer and grid into line in that order. Column widths and scroll positions live in the settings,
 * with one entry for each tab, and ShowTab hands them to the grid. Handlers therefore write to the
 * settings first and call ShowTab afterwards.
 */
#include "panes/signals/SignalPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/PageFunctions.h"
#include "app/StockMgrUtil.h"
#include "modules/common/WindowUtil.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/grid/Scrolling.h"
#include "ui/style/ColorSet.h"

namespace {

using Data = CSignalModeData;

constexpr UINT IDM_SIGNAL_PANE = 9165;
constexpr UINT ID_FAST = 9166, ID_NO_TITLE_SWITCH = 0;
constexpr UINT IDS_SHIFT_RIGHT = 40032;    // 往右移一欄
constexpr UINT IDS_SHIFT_LEFT = 40033;     // 往左移一欄
constexpr UINT IDS_LATEST_SIGNAL = 47332;  // 最新一則訊息
constexpr UINT IDB_BUTTONS = 57;
constexpr int LATEST_IMAGE = 9;
constexpr int STRIP_WIDTH = 16;

constexpr UINT IDS_WINDOW_TYPE = 36009;  // 即時選股
const WindowType<CSignalModeData, CSignalPaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

const MessageMap CSignalPaneWnd::s_messages{
    &CTickerPaneWnd::s_messages,
    {
        {WM_CREATE, &CSignalPaneWnd::OnCreate},
        {WM_DESTROY, &CSignalPaneWnd::OnDestroy},
        {WM_TIMER, &CSignalPaneWnd::OnTimer},
        {WM_KEYDOWN, &CSignalPaneWnd::OnKeyDown},
        {WM_VSCROLL, &CSignalPaneWnd::OnVScroll},
        {WM_CONTEXTMENU, &CSignalPaneWnd::OnContextMenu},
        {WM_QUOTE_EVENT, &CSignalPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CSignalPaneWnd::OnListsChanged},
        {WM_REFRESH_PANE, &CSignalPaneWnd::OnRefresh},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CSignalPaneWnd::OnTabChanged},
        {ControlEvent{CDurezuTabCtrl::ROTATION_TOGGLED, ID_TABS}, &CSignalPaneWnd::OnRotationToggled},
        {Notification{CSignalScrollGrid::SCROLLED, ID_GRID}, &CSignalPaneWnd::OnScrolled},
        {Notification{CGrid::ROW_CLICKED, ID_GRID}, &CSignalPaneWnd::OnRowClicked},
        {Notification{CGrid::ROW_DBLCLK, ID_GRID}, &CSignalPaneWnd::OnRowClicked},
        {Notification{CGrid::COLUMN_SIZED, ID_GRID}, &CSignalPaneWnd::OnColumnSized},
        {Notification{CGrid::BORDER_DBLCLK, ID_GRID}, &CSignalPaneWnd::OnBorderDoubleClicked},
        {Command{ID_LATEST}, &CSignalPaneWnd::OnLatest},
        {Command{ID_SHIFT_LEFT, ID_SHIFT_RIGHT}, &CSignalPaneWnd::OnShiftColumns},
        {Command{ID_SIGNAL_SETTINGS}, &CSignalPaneWnd::OnSignalSettings},
        {UpdateCommand{ID_SIGNAL_SETTINGS}, &CSignalPaneWnd::OnUpdateSignalSettings},
        {Command{ID_AUTO_WIDTHS}, &CSignalPaneWnd::OnAutoWidths},
        {Command{ID_ADD_MENU_SYMBOL}, &CSignalPaneWnd::OnAddToList},
        {Command{PaneCommand::SetAlert}, &CSignalPaneWnd::OnSetAlert},
    }};

// Draws both arrow buttons; the control ID tells which way the arrow points. A disabled button
// isn't highlighted under the mouse.
void CSignalShiftButton::DrawItem(DRAWITEMSTRUCT* item)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const bool pointsLeft = GetDlgCtrlID() == CSignalPaneWnd::ID_SHIFT_LEFT;
    const bool isLit = IsHot() && IsWindowEnabled();
    item->pDC->FillSolidRect(item->rcItem, colors.GetColor(isLit ? Color::HeadingHighLight : Color::HeadingBG));
    DrawChevron(*item->pDC, item->rcItem, pointsLeft ? Direction::Left : Direction::Right,
                colors.GetColor(IsWindowEnabled() ? Color::HeadingText : Color::ChartBorder));
}

CSignalPaneWnd::CSignalPaneWnd()
    : CTickerPaneWnd({IDM_SIGNAL_PANE, ID_NO_TITLE_SWITCH, ID_FAST})
{
}

void CSignalPaneWnd::InitialUpdate()
{
    CPaneWnd::InitialUpdate();
    // The window and the callback are set before activation, so that a change reported from then
    // on has a receiver.
    m_signals.SetUI(m_hWnd, [this] { OnSignalsChanged(); });
    m_signals.Activate(true);
    ReloadSignals();
}

// Drops all signals when the pane is hidden, and gets those of the day when it is shown again.
void CSignalPaneWnd::SetTabActive(BOOL active)
{
    m_signals.Activate(active);
    OnSignalsChanged();
}

void CSignalPaneWnd::ApplyModeData(CModeData* edited)
{
    // Has to be a copy: Settings() returns a reference to the object that the next call changes.
    const Data before = Settings();
    CPaneWnd::ApplyModeData(edited);
    Data& now = Settings();
    // Must run before the comparison below, because it can add or remove lists. Replacing one list
    // by another keeps the tab count, and only the comparison of the keys then notices that the
    // widths belong to other lists.
    now.SyncConditionAlerts();
    if (now.m_alertIDs != before.m_alertIDs || now.m_columnOrder != before.m_columnOrder
        || now.m_shownColumns != before.m_shownColumns || !(now.m_font == before.m_font))
        now.ResetColumns();
    ReloadSignals();
    if (now.m_symbolList) {
        BroadcastSymbolList();
        RefreshActiveFrame();
    }
}

void CSignalPaneWnd::OnFontChanged()
{
    // Stored widths were chosen for the old font.
    Settings().ResetColumns();
    ShowTab();
}

void CSignalPaneWnd::OnColorSetChanged()
{
    CTickerPaneWnd::OnColorSetChanged();
    // Cells carry finished colours, so they have to be made again with the new set.
    m_grid.ReloadItems();
}

BOOL CSignalPaneWnd::GetSymbol(CString& id) const
{
    // Set by OnContextMenu, so there is no symbol until a menu has been asked for over one.
    id = m_menuSymbol;
    return !id.empty();
}

BOOL CSignalPaneWnd::WantsToolKeys(MSG* message)
{
    // OnKeyDown uses these two keys to change tabs.
    return message->message == WM_CHAR && (message->wParam == VK_SPACE || message->wParam == VK_BACK);
}

std::unique_ptr<PrintedTable> CSignalPaneWnd::PreparePrint()
{
    auto table = std::make_unique<PrintedTable>();
    table->title = GetHeaderText();
    m_grid.Print(*table);
    return table;
}

CTickerPaneWnd::TickerParts CSignalPaneWnd::GetTickerParts()
{
    // A title is needed when the signals come from a single list: a tab other than the one for
    // all, or a pane with just one list.
    m_hasTitle = m_tabs.GetCurSel() > CSignalUIDataManager::ALL_TAB || Settings().GetTabCount() == 1;
    return {m_ticker, Settings().m_type == Data::Ticker, Settings().m_speed, m_hasTitle};
}

// Returns the name of the current tab. With a single list there are no tabs, so the header names that list.
CString CSignalPaneWnd::GetHeaderText() const
{
    // With a single list the selected tab is not 1, yet text 1 names that list. The max turns a
    // negative selection into tab 0.
    return m_signals.GetTabText(Settings().GetTabCount() == 1 ? 1 : std::max(m_tabs.GetCurSel(), 0));
}

void CSignalPaneWnd::LayoutChildren()
{
    const bool isTable = Settings().m_type == Data::Table;
    CRect body = GetBodyRect();
    const bool hasTabs = isTable && Settings().m_showTab && m_tabs.GetTabCount() > 1 && !IsBare();
    Place(m_tabs, hasTabs, {body.left, std::max(body.bottom - Measure::innerTabs, body.top), body.right, body.bottom});
    // Takes no more than there is: a body 15 high loses 15 even if the tabs measure 20, so its
    // height never becomes negative.
    body.bottom -= hasTabs ? std::min<int>(Measure::innerTabs, body.Height()) : 0;

    // m_grid is placed a first time without the scroll bar: only then are the widths of its columns known, which depend
    // on the rows in view.
    Place(m_grid, isTable, body);
    const bool scrolls = isTable && m_grid.GetItemCount() > m_grid.GetVisibleRowCount(body.Height()) && !IsBare();
    // The scroll strip itself can make the columns too wide. With a body of 400 and columns of
    // 390, nothing shifts without the strip, but 390 exceeds the 384 left beside it.
    const bool shifts = isTable && m_grid.GetColumnsWidth() > body.Width() - (scrolls ? STRIP_WIDTH : 0);
    const CRect strip = scrolls || shifts ? TakeRight(body, STRIP_WIDTH) : CRect();
    // The body is narrower now if a strip was taken off, so the grid is placed again.
    Place(m_grid, isTable, body);
    // The arrows share the height of the grid's header. With the strip at 0 and a header of 24,
    // left takes 0 to 12, right 12 to 24, the button for the latest signal 24 to 40, and the
    // scroll bar the rest. Without arrows the button moves to the top.
    const int arrowsBottom = strip.top + (shifts ? m_grid.GetHeaderHeight() : 0);
    const int arrowsMiddle = (strip.top + arrowsBottom) / 2;
    Place(m_shiftLeft, shifts, {strip.left, strip.top, strip.right, arrowsMiddle});
    Place(m_shiftRight, shifts, {strip.left, arrowsMiddle, strip.right, arrowsBottom});
    Place(m_latestButton, scrolls, {strip.left, arrowsBottom, strip.right, arrowsBottom + STRIP_WIDTH});
    Place(m_scrollBar, scrolls, {strip.left, arrowsBottom + STRIP_WIDTH, strip.right, strip.bottom});
    // The new height changes the rows of a page, so the scroll bar and arrows need fresh values.
    OnScrolled();
}

BOOL CSignalPaneWnd::OnListSync(const CListID& list, cstr)
{
    Data& settings = Settings();
    if (!settings.m_symbolList || !settings.AcceptsListType(list.GetType()))
        return FALSE;
    // The same list again is still accepted with TRUE, but neither reloads the signals nor marks
    // the page as modified.
    if (list.ToString() != settings.m_listID.ToString()) {
        settings.SetListID(list);
        ReloadSignals();
        SetPageModified(Modified::View);
    }
    return TRUE;
}

int CSignalPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // The chain stops at the first control that can't be created, and returning -1 makes Windows
    // abandon the pane. m_tips must exist before the loop below adds the buttons to it.
    const bool isMade = CPaneWnd::OnCreate(cs) != -1 && m_grid.Create(this, ID_GRID) && m_ticker.Create(this, ID_TICKER)
                        && m_tabs.Create(WS_CHILD, {}, this, ID_TABS)
                        && m_scrollBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SCROLL_BAR) && m_tips.Create(this);
    if (!isMade)
        return -1;
    for (const auto& [button, id, tip] :
         {std::tuple<CXTButton*, UINT, UINT>{&m_latestButton, ID_LATEST, IDS_LATEST_SIGNAL},
          {&m_shiftLeft, ID_SHIFT_LEFT, IDS_SHIFT_LEFT},
          {&m_shiftRight, ID_SHIFT_RIGHT, IDS_SHIFT_RIGHT}}) {
        button->Create("", WS_CHILD, {}, this, id);
        m_tips.AddWindowTool(button, LoadString(tip));
    }
    m_latestButton.InitBitmap(IDB_BUTTONS, STRIP_WIDTH, LATEST_IMAGE);
    m_tabs.SetShowRotationBtn(TRUE);
    return 0;
}

void CSignalPaneWnd::OnDestroy()
{
    m_signals.Activate(false);
    CPaneWnd::OnDestroy();
}

// Chooses the next tab, but never the first, which has the signals of all others.
void CSignalPaneWnd::OnTimer(UINT_PTR id)
{
    const int lists = m_tabs.GetTabCount() - 1;
    if (id == ROTATION_TIMER && lists > 0 && !IsUserBusy())
        m_tabs.SetCurSel(m_tabs.GetCurSel() % lists + 1, TRUE);
}

void CSignalPaneWnd::OnKeyDown(UINT key)
{
    const int tabs = m_tabs.GetTabCount();
    // Adding tabs - 1 steps back without a negative remainder: with three tabs, Backspace on tab 0
    // gives (0 + 2) % 3 = 2.
    if ((key == VK_SPACE || key == VK_BACK) && tabs > 1)
        m_tabs.SetCurSel((m_tabs.GetCurSel() + (key == VK_SPACE ? 1 : tabs - 1)) % tabs, TRUE);
    else if (key == VK_LEFT || key == VK_RIGHT)
        OnShiftColumns(key == VK_LEFT ? ID_SHIFT_LEFT : ID_SHIFT_RIGHT);
    else if (!m_grid.OnKey(key))
        Default();
}

void CSignalPaneWnd::OnVScroll(UINT code, UINT position)
{
    m_grid.ScrollTo(GetScrolledRow(code, static_cast<int>(position), m_grid.GetTopItem(), m_grid.GetPageRows()));
}

void CSignalPaneWnd::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    const bool isTicker = Settings().m_type == Data::Ticker;
    // Kept after the menu closes, since GetSymbol returns it. If no symbol menu can be built, the
    // general menu of the base class appears.
    m_menuSymbol = isTicker ? m_ticker.GetSymbolAt(screenPoint) : m_grid.GetSymbolAt(screenPoint);
    if (CMenu menu; AppendSymbolMenu(menu, *this, m_menuSymbol))
        ShowContextMenu(menu, screenPoint);
    else
        CTickerPaneWnd::OnContextMenu(clicked, screenPoint);
}

// Reloads the signals when exchanges or groups have changed, because there may be other alert lists. Fetches missed
// signals when the connection is back.
void CSignalPaneWnd::OnQuoteEvent(int event)
{
    if (!IsReady())
        return;
    if (event == NyDEvent::ExchChange || event == NyDEvent::GroupTypeChange || event == NyDEvent::GroupChange)
        ReloadSignals();
    else if (event == NyDEvent::SystemStatus)
        m_signals.FetchMissed();
}

void CSignalPaneWnd::OnListsChanged()
{
    // A reload rebuilds the tabs and resets the ticker, so it is skipped while the lists are still
    // current.
    if (IsReady() && !m_signals.IsListCurrent())
        ReloadSignals();
}

void CSignalPaneWnd::OnTabChanged()
{
    ShowTab();
}

void CSignalPaneWnd::OnRotationToggled()
{
    Settings().m_rotate = m_tabs.GetTabRotate();
    ApplyRotation();
    SetPageModified(Modified::Settings);
}

void CSignalPaneWnd::OnScrolled()
{
    // Windows counts nMax inclusively: 50 rows with a page of 10 give nMax 49 and a last position
    // of 49 - 10 + 1 = 40. An empty grid uses 0.
    const SCROLLINFO info{.fMask = SIF_ALL,
                          .nMax = std::max(m_grid.GetItemCount() - 1, 0),
                          .nPage = m_grid.GetPageRows(),
                          .nPos = m_grid.GetTopItem()};
    m_scrollBar.SetScrollInfo(&info);
    m_shiftLeft.EnableWindow(m_grid.CanScrollColumns(CGrid::Step::Left));
    m_shiftRight.EnableWindow(m_grid.CanScrollColumns(CGrid::Step::Right));
}

// Passes the symbol to the page, or opens its page after a double click. Only clicks on a symbol's name count.
void CSignalPaneWnd::OnRowClicked(NMHDR* notice, LRESULT*)
{
    const auto& click = *reinterpret_cast<const GridNotify*>(notice);
    // click.row counts from the first visible row, hence the added top item. The shared pointer
    // keeps the signal alive even if it is dropped from the list while its page opens.
    const SignalItemPtr signal = m_signals.GetItem(std::max(m_tabs.GetCurSel(), 0), m_grid.GetTopItem() + click.row);
    if (click.row < 0 || click.column < 0 || m_grid.GetField(click.column) != Field::Name || !signal)
        return;
    if (notice->code == CGrid::ROW_DBLCLK)
        OpenLink(PageFunction::Trend, signal->symbol);
    else
        SetPageSymbol(signal->symbol, FALSE, TRUE);
}

void CSignalPaneWnd::OnColumnSized(NMHDR* notice, LRESULT*)
{
    const auto& sized = *reinterpret_cast<const GridNotify*>(notice);
    // StoreWidths reads all widths back from the grid, so the grid must have the new one first.
    m_grid.SetColumnWidth(sized.column, sized.value);
    StoreWidths();
}

void CSignalPaneWnd::OnBorderDoubleClicked(NMHDR* notice, LRESULT*)
{
    m_grid.FitColumn(reinterpret_cast<const GridNotify*>(notice)->column);
    StoreWidths();
}

void CSignalPaneWnd::OnShiftColumns(UINT command)
{
    // If the columns can't move further, nothing is stored and the page isn't marked as modified.
    if (!m_grid.ScrollColumns(command == ID_SHIFT_LEFT ? CGrid::Step::Left : CGrid::Step::Right))
        return;
    Settings().m_startColumns.at(m_tabs.GetCurSel()) = m_grid.GetFirstScrollColumn();
    OnScrolled();
    SetPageModified(Modified::Settings);
}

void CSignalPaneWnd::OnSignalSettings()
{
    EditSettings(0, DefaultButtons::Hidden);
}

void CSignalPaneWnd::OnUpdateSignalSettings(CCmdUI* item)
{
    item->Enable(!IsPageLocked() && CanOpenSettings(TRUE));
}

void CSignalPaneWnd::OnAutoWidths()
{
    // An empty entry means that no widths are stored for this tab; ResetColumns leaves the same
    // state for all tabs.
    Settings().m_columnWidths.at(m_tabs.GetCurSel()).clear();
    ShowTab();
    SetPageModified(Modified::Settings);
}

void CSignalPaneWnd::ReloadSignals()
{
    Data& settings = Settings();
    // Comes first, since both the data and the number of tabs depend on the final alert lists.
    settings.SyncConditionAlerts();
    m_signals.SetModeData(settings);
    const int before = m_tabs.GetCurSel();
    m_tabs.BuildTabs(settings.GetTabCount());
    // Restores the selection by position, not by list. After a cut from four tabs to two, tab 3 no
    // longer exists and isn't selected again.
    if (before > 0 && before < m_tabs.GetTabCount())
        m_tabs.SetCurSel(before);
    m_ticker.Reset();
    ApplyRotation();
    ShowTab();
}

void CSignalPaneWnd::OnSignalsChanged()
{
    m_grid.OnSignalsChanged();
    ApplyDisplay();
}

void CSignalPaneWnd::ShowTab()
{
    m_grid.SetTab(Settings(), std::max(m_tabs.GetCurSel(), 0));
    ApplyDisplay();
}

void CSignalPaneWnd::StoreWidths()
{
    // Must precede ShowTab, which passes the settings to the grid again and would otherwise bring
    // back the old widths.
    Settings().m_columnWidths.at(m_tabs.GetCurSel()) = m_grid.GetColumnWidths();
    ShowTab();
    SetPageModified(Modified::Settings);
}

void CSignalPaneWnd::ApplyRotation()
{
    constexpr UINT SECOND_MS = 1000;
    const Data& settings = Settings();
    m_tabs.SetTabRotate(settings.m_rotate);
    // Setting a timer that is already running restarts it with the new period, so this can be
    // called repeatedly. A cycle of 3 gives 3000 ms. A ticker shows no tabs and needs no timer.
    if (settings.m_rotate && settings.m_type == Data::Table)
        SetTimer(ROTATION_TIMER, settings.m_cycleSecs * SECOND_MS);
    else
        KillTimer(ROTATION_TIMER);
}

// In this mode LayoutChildren leaves out the tabs and the scroll bar. Without a main frame above
// the pane, the result is false.
bool CSignalPaneWnd::IsBare() const
{
    const IMainFrame* frame = FindAncestor<IMainFrame>();
    return frame && frame->IsPlainFullScreen();
}
