// CViewTradeM: shows the orders of a bucket tab. The commands are in ViewTradeMCommands.cpp.
#include "trade/orderentry/ViewTradeM.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/xml/AttrSet.h"
#include "platform/controls/Button.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/SeenPicture.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/BucketSender.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/reports/ToolRow.h"
#include "ui/report/ReportHeaders.h"

namespace {

constexpr UINT IDS_ALL_ACCOUNTS = 47265;  // 全部帳號
constexpr UINT IDS_HOW_TO_ADD = 48867;    // 尚無委託，填好後按「加入多筆」

constexpr int IDC_GRID_PLACE = 665;
constexpr DWORD viewWithoutPrices = 2;
constexpr int columnMargin = 16, roomyMargin = 60;
// Views outside a bucket window look for their tab under this instance, so those with the same
// bucket type share one tab.
constexpr const char* sharedInstance = "V";

// Registration by name takes a class, not an object, so each kind of grid needs a class whose
// default constructor picks the kind.
template <std::size_t index>
struct CViewOfKind : CViewTradeM {
    CViewOfKind()
        : CViewTradeM(GetOrderGridKinds()[index])
    {
    }
};

// Both packs expand in step: the class name at index 3 belongs to CViewOfKind<3>. The returned
// tuple has to be kept, since it owns the registrations.
template <std::size_t... index>
auto RegisterKinds(std::index_sequence<index...>)
{
    return std::tuple<MadeByName<CViewOfKind<index>>...>{GetOrderGridKinds()[index].className...};
}

const auto byName = RegisterKinds(std::make_index_sequence<orderGridKindCount>());

// The item number is the column's position in the kind's list. Refresh relies on this when it uses
// one index for both the grid column and m_kind.columns.
PelmFieldReport FieldOf(int item, const OrderColumn& column)
{
    using enum OrderField;
    const auto isAmong = [&](std::initializer_list<OrderField> fields) {
        return std::ranges::count(fields, column.field) > 0;
    };
    return {.item = item,
            .captionId = column.captionId,
            .alignment = isAmong({Last, Volume, Price}) ? DT_RIGHT : DT_CENTER,
            .kind = column.field == Tick ? ColumnKind::Ticks : ColumnKind::Plain,
            .sortable = !isAmong({Delete, Send, DeleteAndSend, ChangeProduct, MarketMaker}),
            .editable = isAmong({Volume, Price})};
}

// Any bucket type other than the two named ones counts as securities.
int AccountKindOf(int bucketType)
{
    return bucketType == BucketType::Derivatives    ? AccountKind::Futures
           : bucketType == BucketType::SubBrokerage ? AccountKind::SubBrokerage
                                                    : AccountKind::Securities;
}

}  // namespace

// UpdateButtons also runs when the message loop becomes idle, so code that changes rows or ticks
// needn't call it.
const MessageMap CViewTradeM::s_messages{
    &CViewTrade::s_messages,
    {
        {WM_SIZE, &CViewTradeM::OnSize},
        {WM_SYSCOLORCHANGE, &CViewTradeM::UpdateButtons},
        {WM_TRADE_FRAME, &CViewTradeM::OnTradeNotify},
        {WM_BUCKET_EVENT, &CViewTradeM::OnBucketEvent},
        {WM_QUOTE_EVENT, &CViewTradeM::OnQuoteEvent},
        {WM_IDLEUPDATECMDUI, &CViewTradeM::UpdateButtons},
        {Command{TickAll, TickNone}, &CViewTradeM::OnTickAll},
        {Command{AllAtMarket}, &CViewTradeM::SetAllMarketPrice},
        {Command{SendTicked}, &CViewTradeM::OnSendTicked},
        {Command{DeleteTicked}, &CViewTradeM::DeleteTickedRows},
        {Command{KeepOrders}, &CViewTradeM::OnKeepOrders},
        {Command{Import}, &CViewTradeM::OnImport},
        {Command{Export}, &CViewTradeM::OnExport},
        {ControlEvent{CBN_SELCHANGE, AccountList}, &CViewTradeM::ReloadRowsFromBucket},
        {Notification{VELT_NM_CHOICE, Grid}, &CViewTradeM::OnCellChanged},
        {Notification{XTP_NM_REPORT_VALUECHANGED, Grid}, &CViewTradeM::OnCellChanged},
        {Notification{VELT_NM_BUTTON, Grid}, &CViewTradeM::OnRowButton},
        {Notification{NM_KEYDOWN, Grid}, &CViewTradeM::OnGridKey},
    }};

CViewTradeM::CViewTradeM(const OrderGridKind& kind)
    : CViewTrade(kind.templateId, kind.trade)
    , m_kind(kind)
    , m_store(GetBucketOrderMgr())
{
}

CViewTradeM::~CViewTradeM() = default;

// Rows are rebuilt from the records only by Populate, so a postponed refresh is done first;
// otherwise an added order would be absent. The pointers belong to the grid and end with the next
// reload.
std::vector<COrderRow*> CViewTradeM::GetRows()
{
    if (m_isRefreshDue)
        Refresh();
    std::vector<COrderRow*> rows;
    for (int index = 0; index < m_grid.GetRowCount(); ++index)
        rows.push_back(static_cast<COrderRow*>(m_grid.GetRow(index)->GetRecord()));
    return rows;
}

void CViewTradeM::DoPropExchange(IAttrSet& section)
{
    // A tab key in the section ties the view to that tab. Without one the view takes the shared
    // tab on reloading, and has to listen to the store itself.
    m_tabKey = section.GetText(CVeltBucketWnd::tabKeyName).value_or("");
    m_isInBucketWindow = !m_tabKey.empty();
    if (m_store && !m_isInBucketWindow)
        m_store->AddListener(m_hWnd);
    if (!m_isInBucketWindow)
        m_grid.GetPaintManager()->m_strNoItems = LoadString(IDS_HOW_TO_ADD);
}

void CViewTradeM::EnableDeal(cstr tsid, bool isOn)
{
    // While this flag is true m_store isn't null, which TakeSharedTab relies on. The flag is set
    // first because FillAccountCombo and ReloadRowsFromBucket read it, and the list is filled
    // before the reload because IsShown reads its selection.
    m_isDealOn = isOn && m_store;
    for (const int id : {KeepOrders, TickAll, TickNone, AllAtMarket, Import, Export})
        EnableDlgItem(id, m_isDealOn);
    FillAccountCombo(tsid);
    CViewTrade::EnableDeal(tsid, isOn);
    LayOut();
    ReloadRowsFromBucket();
}

BOOL CViewTradeM::OnInitDialog()
{
    CViewTrade::OnInitDialog();
    // The template's control only marks the place of the grid. The grid starts without a size and
    // gets one from LayOut.
    GetDlgItem(IDC_GRID_PLACE)->DestroyWindow();
    m_grid.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, {}, this, Grid);
    BuildColumns();
    if (CWnd* button = GetDlgItem(AllAtMarket);
        button && m_kind.bucketType != BucketType::Securities && m_kind.bucketType != BucketType::Derivatives)
        button->ShowWindow(SW_HIDE);
    TradeHub()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void CViewTradeM::DoDataExchange(CDataExchange* exchange)
{
    // Not every template has an account list. Without it m_accountList has no window, which the
    // other methods take to mean that orders of all accounts are shown.
    if (GetDlgItem(AccountList))
        DDX_Control(exchange, AccountList, m_accountList);
    DDX_Control(exchange, SendTicked, m_sendButton);
}

void CViewTradeM::SetViewData(DWORD data)
{
    if (data != viewWithoutPrices)
        return;
    ShowColumn(OrderField::Price, false);
    if (CWnd* button = GetDlgItem(AllAtMarket))
        button->ShowWindow(SW_HIDE);
}

// Asks the bucket and not the grid, so orders hidden by the chosen account count too. Orders in
// the Unknown state are locked and don't count.
bool CViewTradeM::HasMoreToSend()
{
    const CBucketTabItem* tab = FindTab();
    return tab && std::ranges::any_of(tab->GetOrders(), [](const COrder& order) {
               return IsUsable(order) && order.sendState != SendState::Unknown;
           });
}

void CViewTradeM::OnSize(UINT type, int cx, int cy)
{
    CViewTrade::OnSize(type, cx, cy);
    // WM_SIZE can arrive before OnInitDialog has created the grid.
    if (m_grid.m_hWnd)
        LayOut();
}

void CViewTradeM::LayOut()
{
    CRect room = GetRoomBelowBar();
    ArrangeToolRow(*this, room,
                   {AccountList, TickAll, TickNone, AllAtMarket, DeleteTicked, SendTicked, KeepOrders, Import, Export});
    // Keeps the grid above the footer and its height from becoming negative: with a top of 150 and
    // a limit of 120 the bottom becomes 150, and the grid has no height.
    room.bottom = std::max(room.top, std::min(room.bottom, GetAreaAboveFooter().bottom));
    m_grid.MoveWindow(room);
}

// Adds orders from another window as rows. Returns 0 for orders of another market, which the sender has to bring
// elsewhere.
LRESULT CViewTradeM::OnTradeNotify(WPARAM wParam, LPARAM value)
{
    const int code = static_cast<int>(wParam);
    if (code == TradeFrame::BucketChanged)
        return OnBucketEvent(static_cast<WPARAM>(value), 0);
    if (code != TradeFrame::HandOverOrder && code != TradeFrame::HandOverOrders)
        return OnTradeFrame(wParam, value);
    const OrderArray orders =
        code == TradeFrame::HandOverOrder ? OrderArray{FromParam<COrder>(value)} : *FromParam<OrderArray>(value);
    // A single order of another market rejects the whole array before any row is added. A lone
    // order goes on to the host through OnTradeFrame, but an array isn't passed on, so it can't
    // travel in circles.
    if (std::ranges::any_of(orders,
                            [&](const COrder* order) { return BucketTypeOf(order->dealType) != m_kind.bucketType; }))
        return code == TradeFrame::HandOverOrder ? OnTradeFrame(wParam, value) : 0;
    AddOrderRows(orders);
    return 1;
}

LRESULT CViewTradeM::OnBucketEvent(WPARAM record, LPARAM)
{
    const CBucketEvent& change = *FromParam<const CBucketEvent>(record);
    // A load replaces everything, so it is tested before `change.tab` is used. Other changes are
    // ignored while dealing is off, since EnableDeal reloads the rows anyway.
    if (change.event == CBucketEvent::Loaded)
        ReloadRowsFromBucket();
    else if (m_isDealOn && change.tab->key == m_tabKey)
        ShowChange(change);
    return 0;
}

void CViewTradeM::OnQuoteEvent(WPARAM, const NyDNotify* notice)
{
    // The list of symbols may arrive after the login. Then more orders can be shown than before, so the rows are
    // reloaded.
    const CBucketTabItem* tab = notice->symbol.empty() && m_isDealOn ? FindTab() : nullptr;
    // Only the counts are compared: with 3 records in the grid and 5 orders that can be shown, the
    // rows are reloaded.
    if (tab && std::ranges::count_if(tab->GetOrders(), [&](const COrder& order) {
                   return IsShown(order);
               }) != m_grid.GetRecords()->GetCount())
        return ReloadRowsFromBucket();

    bool isConcerned = false;
    for (const auto& row : *m_grid.GetRecords())
        isConcerned |= static_cast<COrderRow&>(*row).ShowQuoteOf(notice->symbol);
    if (isConcerned)
        m_grid.Invalidate(FALSE);
}

void CViewTradeM::UpdateButtons()
{
    // With three ticked rows of which one is locked, `ticked` is 3 and `free` is 2, and the send
    // button shows 2. If all three are locked it shows no number but still reacts.
    int ticked = 0, free = 0;
    for (const auto& record : *m_grid.GetRecords()) {
        const auto& row = static_cast<const COrderRow&>(*record);
        ticked += row.IsTicked();
        free += row.IsTicked() && !row.IsLocked();
    }
    for (const int id : {SendTicked, DeleteTicked})
        EnableDlgItem(id, ticked > 0);
    // While no ticked row can be sent the button only looks disabled: a press tells why.
    const Theme& theme = GetTheme();
    m_sendButton.SetColors(free > 0 ? ButtonColors{theme.accent, theme.panel} : ButtonColors{theme.panel, theme.faint});
    m_sendButton.ShowNumber(free > 0 ? std::optional(free) : std::nullopt);
}

void CViewTradeM::BuildColumns()
{
    std::vector<PelmFieldReport> fields;
    for (const OrderColumn& column : m_kind.columns)
        fields.push_back(FieldOf(static_cast<int>(fields.size()), column));
    CCustomReportHeader::InitHeader(m_grid, fields);
    m_grid.KeepColumns();
    m_grid.SetMultipleSelection(false);
    // Columns can be hidden only after InitHeader has created them, because ShowColumn looks them
    // up in the grid and does nothing if one is absent.
    ShowColumn(OrderField::LongLived, DealMgr()->GetTradeDefaultSetting().hasLongLivedOrders);
    if (m_kind.bucketType == BucketType::Securities)
        ShowColumn(OrderField::Condition, !DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated));
}

void CViewTradeM::ShowColumn(OrderField field, bool isShown)
{
    if (CXTPReportColumn* column = m_grid.GetColumns()->Find(m_kind.FindItem(field)))
        column->SetVisible(isShown);
}

void CViewTradeM::FillAccountCombo(cstr tsid)
{
    std::vector<AccInfo> accounts = m_isDealOn ? DealMgr()->GetAccounts(tsid) : std::vector<AccInfo>();
    std::erase_if(accounts, [&](const AccInfo& account) { return account.kind != AccountKindOf(m_kind.bucketType); });
    // With a single account the column would repeat the same text in each row.
    ShowColumn(OrderField::Account, accounts.size() > 1);
    if (!m_accountList.m_hWnd)
        return;
    // The added entry has an empty account id, which IsShown takes as a match for any order. Two
    // accounts thus give three entries, the first for all; one account gives just itself.
    if (accounts.size() > 1)
        accounts.insert(accounts.begin(), {.displayText = LoadString(IDS_ALL_ACCOUNTS)});
    m_accountList.ResetContent();
    // m_accountIds runs parallel to the list, so that the selected index finds the id. Both must
    // be filled together and in the same order, and the list must not sort its entries.
    m_accountIds.clear();
    for (const AccInfo& account : accounts) {
        m_accountList.AddString(account.displayText);
        m_accountIds.push_back(account.accountId);
    }
    m_accountList.SetCurSel(0);
}

// Destroys all row objects, so pointers from GetRows or FindRow can't be used afterwards. The
// shared tab is taken before FindTab because it determines m_tabKey. The final Refresh also runs
// without a tab, to empty the grid.
void CViewTradeM::ReloadRowsFromBucket()
{
    m_grid.GetRecords()->RemoveAll();
    if (m_isDealOn && !m_isInBucketWindow)
        TakeSharedTab();
    if (const CBucketTabItem* tab = m_isDealOn ? FindTab() : nullptr) {
        CheckDlgButton(KeepOrders, tab->KeepsOrdersNow());
        for (const COrder& order : tab->GetOrders()) {
            if (IsShown(order))
                m_grid.AddRecord(std::make_unique<COrderRow>(m_kind, order));
        }
        CBucketSender::Get()->LookUpUnanswered(m_tabKey);
    }
    Refresh();
}

void CViewTradeM::ShowAllAccounts()
{
    // Without a list, a selection or a particular account there is nothing to widen, and only the
    // pending changes are shown.
    if (!m_accountList.m_hWnd || m_accountList.GetCurSel() <= 0)
        return Refresh();
    m_accountList.SetCurSel(0);
    // SetCurSel doesn't send CBN_SELCHANGE, so the reload has to be called here.
    ReloadRowsFromBucket();
    NoteOtherContent(*this, ChangedIn::AnotherWindow);
}

void CViewTradeM::ShowChange(const CBucketEvent& change)
{
    // A change that this view made itself needs no note.
    if (change.source && change.source != m_hWnd)
        NoteOtherContent(*this, ChangedIn::AnotherWindow);
    if (change.event == CBucketEvent::KeepChanged)
        return CheckDlgButton(KeepOrders, change.tab->KeepsOrdersNow());
    // An order of an account that isn't chosen has no row, so its change or removal does nothing
    // here. An added order passes through IsShown for the same reason.
    COrderRow* row = change.order ? FindRow(change.order->bucketKey) : nullptr;
    if (change.event == CBucketEvent::OrderAdded && IsShown(*change.order))
        m_grid.AddRecord(std::make_unique<COrderRow>(m_kind, *change.order));
    else if (change.event == CBucketEvent::OrderChanged && row)
        row->Show(*change.order);
    else if (change.event == CBucketEvent::OrderRemoved && row)
        m_grid.GetRecords()->RemoveRecord(row);
    RefreshSoon();
}

// Refreshes the rows a moment later: once for several changes, and never while the grid handles a message.
void CViewTradeM::RefreshSoon()
{
    if (!std::exchange(m_isRefreshDue, true))
        PostCall(m_hWnd, [this] {
            // GetRows may have refreshed in the meantime and cleared the flag; then the posted
            // call has nothing left to do.
            if (m_isRefreshDue)
                Refresh();
        });
}

// Shows the changed rows. While there are rows, columns only get wider, so that no button moves away from under the
// mouse.
void CViewTradeM::Refresh()
{
    m_isRefreshDue = false;
    // The rows must be populated before their cells are measured, or new orders wouldn't count
    // towards the widths.
    m_grid.Populate();
    m_grid.ChangeRows([this] {
        for (int item = 0; item < std::ssize(m_kind.columns); ++item) {
            CXTPReportColumn& column = *m_grid.GetColumns()->Find(item);
            const OrderField field = m_kind.columns[item].field;
            const bool isRoomy = field == OrderField::Product || column.IsEditable();
            // Product and editable columns get the larger margin: a text 80 wide needs 140 there
            // and 96 elsewhere. A product column that is already 150 wide stays so while there are
            // rows, and shrinks to what it needs when the grid is empty.
            const int needed = m_grid.CalcMaxItemWidth(column) + (isRoomy ? roomyMargin : columnMargin);
            column.SetWidth(m_grid.GetRowCount() > 0 ? std::max(column.GetWidth(), needed) : needed);
        }
        m_grid.RedrawControl();
    });
}

bool CViewTradeM::IsShown(const COrder& order) const
{
    // A value of -1 means that there is no list or no selection, and then no account is excluded.
    // It must be ruled out before it is used as an index.
    const int chosen = m_accountList.m_hWnd ? m_accountList.GetCurSel() : -1;
    const bool isOfChosenAccount =
        chosen < 0 || m_accountIds[chosen].empty() || m_accountIds[chosen] == order.accountId;
    return isOfChosenAccount && BucketTypeOf(order.dealType) == m_kind.bucketType && IsUsable(order);
}

// Searches the records and not the rows, so it also finds an order that was added since the last
// refresh.
COrderRow* CViewTradeM::FindRow(cstr orderKey)
{
    for (const auto& record : *m_grid.GetRecords()) {
        if (auto* row = static_cast<COrderRow*>(record.get()); row->GetOrder().bucketKey == orderKey)
            return row;
    }
    return nullptr;
}

const CBucketTabItem* CViewTradeM::FindTab() const
{
    // The view keeps only the key and looks the tab up on each use, so callers have to expect
    // null.
    return m_store ? m_store->FindTab(m_tabKey) : nullptr;
}

// Needs m_store. The first existing tab of this bucket type is used, and one is added only if
// there is none, so later views find the same tab.
void CViewTradeM::TakeSharedTab()
{
    const std::vector<const CBucketTabItem*> tabs = m_store->GetTabs(sharedInstance, m_kind.bucketType);
    m_tabKey = (tabs.empty() ? m_store->AddTab(m_hWnd, sharedInstance, m_kind.bucketType, 0, {}) : tabs.front())->key;
}
