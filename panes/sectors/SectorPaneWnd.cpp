/*
 * Joins the parts of the sector pane: the table of sectors, its chart with tabs, the members,
 * their peers and the bubble chart. Subscribe resolves the chosen group and fills the table; from
 * there the selection flows on, from the chosen sector to members and bubbles, and from the chosen
 * member to the peers. OnMarketEvent passes quote events to the parts, or subscribes anew when the
 * groups have changed. LayOut divides the room by the fractions in m_separateRate, which dragging
 * a bar rewrites. Tabs, timer and settings all change the chart through ShowChartType.
 */
#include "panes/sectors/SectorPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDM_SECTOR_PANE = 8422;

constexpr int LEAST_PART = 50;  // the least height or width, in pixels, to which a part can be dragged
constexpr int BAR_REACH = 2;
constexpr int MEMBERS_PERCENT_ABOVE_BUBBLES = 66;
// The types are numbered from 1 to this count without a gap; OnTimer and the tabs rely on it.
constexpr int CHART_TYPE_COUNT = 3;

// How much of `length` a part gets: fraction 0 or 1 of m_separateRate, or half when it is not set.
int GetPart(const std::vector<int>& rates, std::size_t fraction, int length)
{
    // Each fraction is a pair of part and whole, so the rates 300 and 1000 give a part of 240 in a
    // length of 800. Storing the whole keeps the proportion when the pane is resized. A missing
    // pair or a whole of 0 gives half.
    const bool isThere = rates.size() >= 2 * fraction + 2 && rates[2 * fraction + 1] > 0;
    const double share = isThere ? 1.0 * rates[2 * fraction] / rates[2 * fraction + 1] : 0.5;
    return static_cast<int>(std::lround(length * std::clamp(share, 0.02, 0.98)));
}

// An empty rectangle hides the part, so the layout switches a part off by giving it no room.
// SW_SHOWNA shows it without activating it.
void Place(CWnd& part, const CRect& rect)
{
    part.MoveWindow(rect);
    part.ShowWindow(rect.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
}

constexpr UINT IDS_WINDOW_TYPE = 36010;  // 資金流向
const WindowType<CSectorModeData, CSectorPaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

const MessageMap CSectorPaneWnd::s_messages{
    &CMarketPaneWnd::s_messages,
    {
        {WM_TIMER, &CSectorPaneWnd::OnTimer},
        {WM_KEYDOWN, &CSectorPaneWnd::OnKeyDown},
        {WM_CONTEXTMENU, &CSectorPaneWnd::OnContextMenu},
        {WM_SETCURSOR, &CSectorPaneWnd::OnSetCursor},
        {WM_LBUTTONDOWN, &CSectorPaneWnd::OnLButtonDown},
        {WM_MOUSEMOVE, &CSectorPaneWnd::OnMouseMove},
        {WM_LBUTTONUP, &CSectorPaneWnd::OnLButtonUp},
        {WM_CAPTURECHANGED, &CSectorPaneWnd::OnCaptureChanged},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CSectorPaneWnd::OnTabChanged},
        {ControlEvent{CDurezuTabCtrl::ROTATION_TOGGLED, ID_TABS}, &CSectorPaneWnd::OnRotationToggled},
        {Command{ID_SHOW_HEADER}, &CSectorPaneWnd::OnSwitch},
        {Command{ID_SHOW_TRIANGLES, ID_SHOW_SUTTLE}, &CSectorPaneWnd::OnSwitch},
        {UpdateCommand{ID_SHOW_HEADER}, &CSectorPaneWnd::OnUpdateSwitch},
        {UpdateCommand{ID_SHOW_TRIANGLES, ID_SHOW_SUTTLE}, &CSectorPaneWnd::OnUpdateSwitch},
        {Command{ID_ADD_MENU_SYMBOL}, &CSectorPaneWnd::OnAddToList},
        {Command{PaneCommand::SetAlert}, &CSectorPaneWnd::OnSetAlert},
    }};

CSectorPaneWnd::CSectorPaneWnd()
    : CMarketPaneWnd(IDM_SECTOR_PANE)
{
}

CString CSectorPaneWnd::GetRowDisplayName(int row) const
{
    cstr id = m_grid.GetRowSymbolID(row);
    const auto name = m_group.names.find(id);
    return name == m_group.names.end() || name->second.empty() ? id : name->second;
}

// Null until every reference index is in the pool, even though only the first is returned.
const CStockKey* CSectorPaneWnd::GetReferenceKey() const
{
    const auto isThere = [this](cstr id) { return m_pool.GetPoolStockKey(id) != nullptr; };
    return !m_referenceIDs.empty() && std::ranges::all_of(m_referenceIDs, isThere)
               ? m_pool.GetPoolStockKey(m_referenceIDs[0])
               : nullptr;
}

// Two share fields depend on the reference key: they are withheld without one, or while its value
// is not above 0. Other fields always pass.
bool CSectorPaneWnd::CanShow(int field) const
{
    return (field != Field::TurnoverShare && field != SHARE_GAP_FIELD)
           || (GetReferenceKey() && GetReferenceKey()->GetStockValue() > 0);
}

std::optional<double> CSectorPaneWnd::GetChartValue(const CStockKey* sector) const
{
    const int field = Settings().GetChartField();
    return CanShow(field) ? GetPercent(sector, field) : std::nullopt;
}

// Compares absolute values, so changes of 2 and -5 give 5. Rows without a value count as 0, and an
// empty table gives 0, for which callers that divide by the result must allow.
double CSectorPaneWnd::GetLargestChartValue() const
{
    double largest = 0;
    for (int row = 0; row < m_grid.GetRowCount(); ++row)
        largest = std::max(largest, std::abs(GetChartValue(m_grid.GetRowStockKey(row)).value_or(0)));
    return largest;
}

void CSectorPaneWnd::StepChart(int step)
{
    const int count = m_tabs.GetTabCount();
    // Adding count keeps the sum from going negative: with 3 tabs, a step of -1 from tab 0 gives
    // (0 - 1 + 3) % 3 = 2.
    m_tabs.SetCurSel((m_tabs.GetCurSel() + step + count) % count, TRUE);
}

// Passes a new selection down the chain. The tables below are reset before their rows are loaded,
// because their chosen symbol and scroll position belong to the previous owner. A choice among the
// peers loads nothing further. The menu's symbol is cleared, as it would otherwise still take
// precedence in GetSymbol.
void CSectorPaneWnd::OnActiveSymbolChanged(SectorView view)
{
    m_menuSymbol.clear();
    if (view == SectorView::Sectors) {
        m_members.ResetSelection();
        m_peers.ResetSelection();
        LoadMembers();
    } else if (view == SectorView::Members) {
        m_peers.ResetSelection();
        LoadPeers();
    }
    SetPageModified(Modified::View);
}

void CSectorPaneWnd::OnRowsReordered()
{
    m_chart.Invalidate();
    SetPageModified(Modified::View);
}

void CSectorPaneWnd::ApplyModeData(CModeData* edited)
{
    // Sort, selection and scroll position belong to a group, so another group starts without them.
    // They are reset in a copy, and the comparison comes before the base call, while Settings()
    // still holds the previous group.
    CSectorModeData next = static_cast<const CSectorModeData&>(*edited);
    if (!EqualsNoCase(next.m_groupSubIdx, Settings().m_groupSubIdx)) {
        next.m_sortType = SortState::None;
        next.m_sortColumn = -1;
        next.m_activeSymbolIDs.clear();
        next.m_screenStarts.clear();
    }
    CMarketPaneWnd::ApplyModeData(&next);
}

BOOL CSectorPaneWnd::GetSymbol(CString& id) const
{
    id = m_menuSymbol.empty() ? m_grid.GetActiveSymbolID() : m_menuSymbol;
    return !id.empty();
}

void CSectorPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    const std::vector<SectorGroup> groups = ReadSectorGroups();
    if (const SectorGroup* group = FindSectorGroup(groups, Settings().m_groupIdx, Settings().m_groupSubIdx))
        title = group->marketName + group->partName + " " + title;
}

// Returns the table of sectors for printing. Null while a chart or another table is shown beside it: the pane is then
// printed as a picture.
std::unique_ptr<PrintedTable> CSectorPaneWnd::PreparePrint()
{
    if (Settings().m_showChart || Settings().m_showIdxInfo || Settings().m_showScatter)
        return nullptr;
    auto table = std::make_unique<PrintedTable>();
    table->title = GetTabTitle(TRUE);
    m_grid.Print(*table);
    return table;
}

BOOL CSectorPaneWnd::WantsToolKeys(MSG* message)
{
    return message->message == WM_CHAR && message->wParam == VK_SPACE;
}

BOOL CSectorPaneWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN) {
        // Climbs from the clicked window to the direct child of the pane that contains it, as the
        // click may hit a control inside a part. A click on the pane itself ends with null, and
        // OnKeyDown then turns to the table of sectors.
        m_clickedPart = FromHandle(message->hwnd);
        while (m_clickedPart && m_clickedPart->GetParent() != this)
            m_clickedPart = m_clickedPart->GetParent();
    }
    return CMarketPaneWnd::PreTranslateMessage(message);
}

void CSectorPaneWnd::CreateChildren()
{
    for (const auto& [part, id] : std::initializer_list<std::pair<CWnd*, UINT>>{{&m_grid, ID_SECTORS},
                                                                                {&m_chart, ID_CHART},
                                                                                {&m_members, ID_MEMBERS},
                                                                                {&m_peers, ID_PEERS},
                                                                                {&m_bubbles, ID_BUBBLES}})
        part->Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, this, id);
    m_tabs.Create(WS_CHILD, {}, this, ID_TABS);
}

void CSectorPaneWnd::Subscribe()
{
    // Comes first, because it fills m_group and may correct the group in the settings. LoadMembers
    // comes last, as it reads the chosen row of the table, which must have its symbols by then.
    ResolveGroup();
    m_grid.ShowSettings();
    m_members.ShowSettings();
    m_peers.ShowSettings();
    ShowChartType();
    m_grid.SetSymbols(m_group.symbols);
    LoadMembers();
}

void CSectorPaneWnd::Unsubscribe()
{
    KillTimer(ROTATION_TIMER);
    m_grid.SetSymbols({});
    LoadMembers();
    CMarketPaneWnd::Unsubscribe();
}

void CSectorPaneWnd::OnMarketEvent(int event, const NyDNotify& notice, bool isMine)
{
    const bool isTableNew = event == NyDEvent::InfoDataChange && notice.As<NumberDetail>().number == InfoTable::Sectors;
    // These events may alter which sectors there are, so the group is resolved and loaded again
    // instead of being updated row by row.
    if (isTableNew || event == NyDEvent::GroupTypeChange || event == NyDEvent::GroupChange) {
        Resubscribe();
        return RefreshFrameTabs();
    }
    // UpdateRows stands first so that the short circuit never skips it.
    if (m_grid.UpdateRows(event, notice) || isMine) {
        m_grid.OnValuesChanged();
        m_chart.Invalidate();
    }
    if (m_members.OnDataNotify(event, notice))
        LoadPeers();
    m_peers.OnDataNotify(event, notice);
    m_bubbles.OnDataNotify(event, notice);
}

void CSectorPaneWnd::LayOut()
{
    const CSectorModeData& settings = Settings();
    CRect left = GetClientRect();
    TakeTop(left, GetTitleHeight());
    CRect right;
    m_uprightBar = {};
    if (settings.m_showIdxInfo || settings.m_showScatter) {
        right = TakeRight(left, left.Width() - GetPart(settings.m_separateRate, 0, left.Width()));
        // With the members shown, the right side starts below the title; the bubbles alone reach
        // up to the top edge.
        right.top = settings.m_showIdxInfo ? right.top : 0;
        m_uprightBar = TakeLeft(right, Measure::paneGap);
    }
    PlaceSectors(left);
    PlaceMembers(right);
    Invalidate();
}

void CSectorPaneWnd::PaintContent(CDC* dc)
{
    CPlotPainter(*dc, GetColorSet(), Settings().GetLargerFont(FontKind::Text))
        .DrawText(Settings().m_showTitle ? m_group.marketName + m_group.partName : "",
                  {Measure::cellPadding, 0, GetClientRect().right, GetTitleHeight()}, Color::Text, DT_LEFT);
    for (const CRect& bar : {m_uprightBar, m_upperBar, m_lowerBar})
        dc->FillSolidRect(bar, GetColorSet().GetColor(Color::InactiveBorder));
}

void CSectorPaneWnd::OnTimer(UINT_PTR id)
{
    if (id != ROTATION_TIMER || IsMenuOpen())
        return;
    // Counts 1, 2, 3 and back to 1, as 3 % 3 + 1 = 1.
    Settings().m_type = Settings().m_type % CHART_TYPE_COUNT + 1;
    ShowChartType();
}

void CSectorPaneWnd::OnKeyDown(UINT key, UINT /*repeat*/, UINT /*flags*/)
{
    if (!IsReady())
        return;
    // A part that has been hidden since the click no longer gets keys; they go to the table of
    // sectors.
    const CWnd* part = m_clickedPart && m_clickedPart->IsWindowVisible() ? m_clickedPart : nullptr;
    if (part == &m_bubbles)
        m_bubbles.OnKey(key);
    else if (part == &m_members || part == &m_peers)
        (part == &m_members ? m_members : m_peers).OnKey(key);
    else
        m_grid.OnKey(key);
}

void CSectorPaneWnd::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    OnLButtonUp();
    const std::array found{m_grid.GetStockKeyAt(screenPoint), m_chart.GetStockKeyAt(screenPoint),
                           m_members.GetStockKeyAt(screenPoint), m_peers.GetStockKeyAt(screenPoint)};
    const auto symbol = std::ranges::find_if(found, std::identity());
    if (symbol == found.end())
        return CMarketPaneWnd::OnContextMenu(clicked, screenPoint);

    // Kept after the menu closes, so that its commands find this symbol through GetSymbol.
    m_menuSymbol = (*symbol)->GetID();
    CMenu menu;
    AppendSymbolMenu(menu, *this, m_menuSymbol);
    ShowContextMenu(menu, screenPoint);
}

BOOL CSectorPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (under != this || HitTestBar(point) == Bar::None)
        return CMarketPaneWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(HitTestBar(point) == Bar::Upright ? IDC_SIZEWE : IDC_SIZENS));
    return TRUE;
}

void CSectorPaneWnd::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    if (HitTestBar(point) == Bar::None)
        return;
    // The function passed along puts back the rates from before the drag and lays the pane out
    // again.
    SetCapture([this, before = Settings().m_separateRate] {
        Settings().m_separateRate = before;
        LayOut();
    });
    // Set after SetCapture, because OnCaptureChanged clears it.
    m_draggedBar = HitTestBar(point);
}

void CSectorPaneWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    const bool isUpright = m_draggedBar == Bar::Upright;
    const int whole = isUpright ? GetClientRect().Width() : m_membersRoom.Height();
    // In a room of less than 100 pixels the limits below would cross, and std::clamp needs them in
    // order.
    if (m_draggedBar == Bar::None || whole < 2 * LEAST_PART)
        return;
    const int part = std::clamp(isUpright ? point.x : point.y - m_membersRoom.top, LEAST_PART, whole - LEAST_PART);
    std::vector<int>& rates = Settings().m_separateRate;
    // If the other fraction was not set yet, it becomes 0 of 0, which GetPart reads as half.
    rates.resize(4);
    rates[isUpright ? 0 : 2] = part;
    rates[isUpright ? 1 : 3] = whole;
    LayOut();
    SetPageModified(Modified::View);
}

void CSectorPaneWnd::OnLButtonUp()
{
    // Releasing the capture leads to OnCaptureChanged, where the drag ends, as it also does when
    // another window takes the capture away.
    if (HasCapture())
        ReleaseCapture();
}

void CSectorPaneWnd::OnCaptureChanged()
{
    m_draggedBar = Bar::None;
}

void CSectorPaneWnd::OnTabChanged()
{
    Settings().m_type = m_tabs.GetCurSel() + 1;
    ShowChartType();
    SetPageModified(Modified::View);
}

void CSectorPaneWnd::OnRotationToggled()
{
    Settings().m_chartRotate = m_tabs.GetTabRotate();
    ShowChartType();
}

void CSectorPaneWnd::OnSwitch(UINT command)
{
    GetSwitch(command) = !GetSwitch(command);
    Resubscribe();
    SetPageModified(Modified::Settings);
}

void CSectorPaneWnd::OnUpdateSwitch(CCmdUI* item)
{
    item->SetCheck(GetSwitch(item->m_nID));
}

void CSectorPaneWnd::OnSetAlert()
{
    if (CString id; GetSymbol(id))
        SetUpAlert(*this, id);
}

void CSectorPaneWnd::ResolveGroup()
{
    CSectorModeData& settings = Settings();
    const std::vector<SectorGroup> groups = ReadSectorGroups();
    const SectorGroup* group = FindSectorGroup(groups, settings.m_groupIdx, settings.m_groupSubIdx);
    m_group = group ? *group : SectorGroup();
    m_referenceIDs.clear();
    if (!group)
        return;
    // Writes back the group that was found, so that the settings name the one really shown.
    settings.m_groupIdx = group->GetMarket();
    settings.m_groupSubIdx = group->key;
    // The first symbol that is known decides the sub-exchange; if none is known, an empty one is
    // passed.
    const auto first = std::ranges::find_if(group->symbols, [](cstr id) { return CStaticKey(id).IsKnown(); });
    m_referenceIDs = GetReferenceIndices(
        settings.m_groupIdx, first == group->symbols.end() ? CString() : CStaticKey(*first).GetSubExchange());
    for (cstr id : m_referenceIDs)
        Follow(id, {});
}

void CSectorPaneWnd::LoadMembers()
{
    m_members.LoadMembers(Settings().m_showIdxInfo ? m_grid.GetActiveSymbolID() : CString());
    m_bubbles.Reload(Settings().m_showScatter ? m_grid.GetActiveSymbolID() : CString());
    LoadPeers();
}

void CSectorPaneWnd::LoadPeers()
{
    m_peers.LoadMembers(m_members.GetActiveSymbolID());
}

void CSectorPaneWnd::ShowChartType()
{
    const CSectorModeData& settings = Settings();
    const int count = settings.m_nationalIndex ? 1 : CHART_TYPE_COUNT;
    // The tabs are built at the start and again when the pane switches between indices, which have
    // only the chart of changes, and sectors.
    if (m_tabs.GetTabCount() != count) {
        m_tabs.RemoveAllTabs();
        for (int tab = 0; tab < count; ++tab)
            m_tabs.InsertTab(tab, LoadString(CSectorModeData().GetChartNameID() + tab));
    }
    m_tabs.SetCurSel(settings.m_type - 1);
    m_tabs.SetShowRotationBtn(count > 1);
    m_tabs.SetTabRotate(settings.m_chartRotate);
    // SetTimer replaces a running timer, so a type chosen by hand stays for the full interval.
    if (settings.m_chartRotate && count > 1)
        SetTimer(ROTATION_TIMER, settings.m_chartCycleSecs * 1000);
    else
        KillTimer(ROTATION_TIMER);
    m_grid.OnChartTypeChanged();
    m_chart.Invalidate();
}

bool& CSectorPaneWnd::GetSwitch(UINT command) const
{
    CSectorModeData& settings = Settings();
    return command == ID_SHOW_HEADER      ? settings.m_showHeader
           : command == ID_SHOW_TRIANGLES ? settings.m_showUpDownSymbol
                                          : settings.m_showSuttle;
}

CSectorPaneWnd::Bar CSectorPaneWnd::HitTestBar(CPoint point) const
{
    const auto isOn = [&](const CRect& bar) {
        return !bar.IsRectEmpty() && bar.Inflated(BAR_REACH, BAR_REACH).PtInRect(point);
    };
    // m_lowerBar is painted but not reported here, since its place follows from a fixed
    // percentage.
    return isOn(m_uprightBar) ? Bar::Upright : isOn(m_upperBar) ? Bar::Upper : Bar::None;
}

// Places the table of sectors and its chart. A chart below the table is twelve lines high if possible, and is left out
// if it would have no more than six.
void CSectorPaneWnd::PlaceSectors(CRect room)
{
    const CSectorModeData& settings = Settings();
    const int line = settings.GetFont(FontKind::Text).GetHeight();
    const int tabsHeight = settings.m_showChart && settings.m_showTab && !IsBareFullScreen() ? Measure::innerTabs : 0;
    const int height = room.Height() - tabsHeight;
    // With the chart as a column, the table takes the whole height above the tabs; the chart then
    // has no room left and Place hides it.
    int tableHeight = settings.m_showTable || settings.HasBarColumn() ? height : 0;
    if (settings.m_showTable && settings.m_showChart && !settings.HasBarColumn()) {
        // The height of 0 rows is what the table needs besides its rows. With a height of 600,
        // lines of 15 and 20 each for header and row, (600 - 180 - 20) / 20 = 20 rows fit. A low
        // pane may give a negative number, and the table then still gets 2 rows.
        const int rowsThatFit =
            (height - 12 * line - m_grid.GetHeightOfRows(0)) / (m_grid.GetHeightOfRows(1) - m_grid.GetHeightOfRows(0));
        tableHeight = m_grid.GetHeightOfRows(std::max(std::min(m_grid.GetRowCount(), rowsThatFit), 2));
        // The table then also takes the strip of the tabs, as there is no chart for them to
        // switch.
        if (height - tableHeight <= 6 * line)
            tableHeight = room.Height();
    }
    Place(m_grid, TakeTop(room, tableHeight));
    Place(m_chart, TakeTop(room, room.Height() - tabsHeight));
    Place(m_tabs, room);
}

void CSectorPaneWnd::PlaceMembers(CRect room)
{
    const CSectorModeData& settings = Settings();
    // Of a height of 600, members and peers together get 396 above the bubbles; without bubbles
    // they get all of it.
    const int percent = !settings.m_showIdxInfo ? 0 : settings.m_showScatter ? MEMBERS_PERCENT_ABOVE_BUBBLES : 100;
    m_membersRoom = TakeTop(room, room.Height() * percent / 100);
    m_lowerBar = TakeTop(room, settings.m_showIdxInfo ? Measure::paneGap : 0);
    Place(m_bubbles, room);

    // Divides a copy: m_membersRoom must keep the undivided height, which OnMouseMove uses as the
    // whole.
    CRect tables = m_membersRoom;
    Place(m_members, TakeTop(tables, GetPart(settings.m_separateRate, 1, tables.Height())));
    m_upperBar = TakeTop(tables, Measure::paneGap);
    Place(m_peers, tables);
}
