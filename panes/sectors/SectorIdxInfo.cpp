/*
 * Serves as the table of a sector's members or as that of a member's peers, as m_slot says.
 * LoadMembers asks for the rows of an owner and shows what is there; rows that arrive later come
 * in through OnDataNotify, whose result tells the pane to load the peers anew. Each role has its
 * own sets of columns, one per tab, and its own entries for sort, selection and scroll position in
 * the pane's settings. A change of tab is first stored there and then shown by ShowSettings.
 */
#include "panes/sectors/SectorIdxInfo.h"

#include "panes/sectors/SectorPaneWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_PRICES = 62694, IDS_ORDERS = 62695, IDS_CHANGES = 62696;  // 價與量 委託 漲跌幅
constexpr UINT IDS_MONEY_FLOW = 62698;                                       // 資金流向

using namespace Field;

struct ColumnSet {
    UINT tabTextId;
    std::vector<int> fields;
};

// A set's position is its tab. The settings accept tabs 0 to 1 here and 1 to 3 for PEER_SETS, so a
// new set also needs a wider range there.
const std::vector<ColumnSet> MEMBER_SETS = {
    {IDS_CHANGES, {Name, ChangePercent, WEEK_CHANGE_FIELD, MONTH_CHANGE_FIELD}},
    {IDS_MONEY_FLOW, {Name, TradedValue, TurnoverShare, SHARE_GAP_FIELD}},
};
const std::vector<ColumnSet> PEER_SETS = {
    {IDS_PRICES, {Name, Bid, Ask, Last, Change, ChangePercent, TotalVolume, PreviousVolume}},
    {IDS_ORDERS, {Name, Bid, Ask, Last, BestBidVolume, BestAskVolume, Volume, TotalVolume}},
    {IDS_CHANGES, {Name, ChangePercent, Amplitude, WEEK_CHANGE_FIELD, MONTH_CHANGE_FIELD, QUARTER_CHANGE_FIELD}},
};

// Needs an entry for each field used in the sets above, since GetColumns looks titles up with
// at(), which throws for a missing one.
const std::map<int, UINT> TITLE_IDS = {
    {Name, 62679},
    {Change, 62680},
    {ChangePercent, 62681},
    {Amplitude, 62682},
    {WEEK_CHANGE_FIELD, 62683},
    {MONTH_CHANGE_FIELD, 62684},
    {QUARTER_CHANGE_FIELD, 62685},
    {Bid, 62686},
    {Ask, 62687},
    {Last, 62688},
    {Volume, 62689},
    {TotalVolume, 62690},
    {PreviousVolume, 62691},
    {BestBidVolume, 62692},
    {BestAskVolume, 62693},
    {TradedValue, 40307},
    {TurnoverShare, 40308},
    {SHARE_GAP_FIELD, 40310},
};

}  // namespace

const MessageMap CSectorIdxInfo::s_messages{
    &CSymbolTableWnd::s_messages,
    {
        {WM_CREATE, &CSectorIdxInfo::OnCreate},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CSectorIdxInfo::OnTabChanged},
    }};

CSectorIdxInfo::CSectorIdxInfo(CSectorPaneWnd& pane, SectorView view)
    : CSymbolTableWnd(pane, view)
    , m_slot(view)
{
}

void CSectorIdxInfo::LoadMembers(cstr ownerID)
{
    m_members.SetOwner(ownerID, IsOfPeers() ? DBBlock::SectorPeers : DBBlock::SectorMembers);
    SetSymbols(m_members.Get());
}

// True while the rows have not arrived yet. Peers are found through a member, so they come after the members.
bool CSectorIdxInfo::IsWaiting() const
{
    return m_members.IsWaiting() || (IsOfPeers() && m_pane.IsWaitingForMembers());
}

void CSectorIdxInfo::ResetSelection()
{
    CSectorModeData::Entry(Settings().m_activeSymbolIDs, m_slot).clear();
    CSectorModeData::Entry(Settings().m_screenStarts, m_slot) = 0;
}

bool CSectorIdxInfo::OnDataNotify(int event, const NyDNotify& notice)
{
    UpdateRows(event, notice);
    if (event == NyDEvent::DBDataChange)
        Invalidate();  // removes the notice of waiting, also when the sector has no members
    if (!m_members.OnDataNotify(event, notice))
        return false;
    SetSymbols(m_members.Get());
    return true;
}

void CSectorIdxInfo::ShowSettings()
{
    m_tabs.SetCurSel(GetTab());
    CSymbolTableWnd::ShowSettings();
}

void CSectorIdxInfo::OnKey(UINT key)
{
    const int count = m_tabs.GetTabCount();
    // Backspace adds count - 1 instead of subtracting 1, so the sum never goes negative: of 3
    // tabs, tab 0 leads to (0 + 2) % 3 = 2.
    if (key == VK_SPACE || key == VK_BACK)
        m_tabs.SetCurSel((GetTab() + (key == VK_SPACE ? 1 : count - 1)) % count, TRUE);
    else
        CSymbolTableWnd::OnKey(key);
}

std::vector<CSectorIdxInfo::Column> CSectorIdxInfo::GetColumns() const
{
    std::vector<Column> columns;
    for (const int field : (IsOfPeers() ? PEER_SETS : MEMBER_SETS).at(GetTab()).fields)
        columns.push_back({field, TITLE_IDS.at(field)});
    return columns;
}

CSectorIdxInfo::Sort CSectorIdxInfo::LoadSort() const
{
    // The settings table gives the sort states no range, so they are clamped here. Entry enlarges
    // a short list to three with zeros, which means no sort in a new pane.
    return {CSectorModeData::Entry(Settings().m_sortFields, m_slot),
            std::clamp<int>(CSectorModeData::Entry(Settings().m_sortStates, m_slot), SortState::None,
                            SortState::Ascending)};
}

void CSectorIdxInfo::SaveSort(Sort sort)
{
    CSectorModeData::Entry(Settings().m_sortFields, m_slot) = sort.field;
    CSectorModeData::Entry(Settings().m_sortStates, m_slot) = sort.state;
}

void CSectorIdxInfo::PlaceExtras(CRect& room, CRect& scrollBar)
{
    // The tabs take a strip off the bottom of rows and scroll bar alike. In a room lower than the
    // strip, the bottom becomes 0 instead of a negative number.
    scrollBar.bottom = room.bottom = std::max(room.bottom - Measure::innerTabs, 0);
    m_tabs.MoveWindow({0, room.bottom, room.right, room.bottom + Measure::innerTabs});
}

int CSectorIdxInfo::OnCreate(CREATESTRUCT* cs)
{
    if (CSymbolTableWnd::OnCreate(cs) == -1 || !m_tabs.Create(WS_CHILD | WS_VISIBLE, {}, this, ID_TABS))
        return -1;
    for (const ColumnSet& set : IsOfPeers() ? PEER_SETS : MEMBER_SETS)
        m_tabs.InsertTab(m_tabs.GetTabCount(), LoadString(set.tabTextId));
    return 0;
}

void CSectorIdxInfo::OnTabChanged()
{
    // The peers' tab is counted from 1 in the settings, the members' from 0; GetTab undoes this.
    if (IsOfPeers())
        Settings().m_csTabType = m_tabs.GetCurSel() + 1;
    else
        Settings().m_fiTabType = m_tabs.GetCurSel();
    ShowSettings();
    m_pane.SetPageModified(Modified::View);
}
