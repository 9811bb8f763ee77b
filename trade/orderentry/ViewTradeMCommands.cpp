// CViewTradeM: commands. While a question is open, rows or even the view may be deleted, so orders are remembered by
// their keys.
#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/windows/Cursor.h"
#include "platform/windows/SeenPicture.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/BucketSender.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/bars/OrderDraft.h"

namespace {

constexpr UINT IDS_NONE_TICKED = 37462;      // 請勾選委託單
constexpr UINT IDS_ASK_DELETE = 37463;       // 確定刪除?
constexpr UINT IDS_TOO_MANY_ORDERS = 38875;  // 委託數不可以超過500筆
constexpr UINT IDS_ORDER_FILES = 48866;      // Orders Data(*.xml)|*.xml||
constexpr UINT IDS_NOT_IMPORTED = 48869;     // 下列商品已到期或無法交易，未匯入其委託：\n\n%s
constexpr UINT IDS_ASK_REPLACE = 48870;      // 匯入後會刪除現有的下列委託，是否仍要匯入？

std::vector<COrderRow*> TickedAmong(std::vector<COrderRow*> rows)
{
    std::erase_if(rows, [](const COrderRow* row) { return !row->IsTicked(); });
    return rows;
}

std::vector<CString> KeysOf(const std::vector<COrderRow*>& rows)
{
    std::vector<CString> keys;
    for (const COrderRow* row : rows)
        keys.push_back(row->GetOrder().bucketKey);
    return keys;
}

COrder AsNewRow(const COrder& given)
{
    COrder order = AsNewOrder(given);
    order.isTicked = true;
    return order;
}

// Splits an order of more odd shares than one order may have. It stays whole if it exceeds a limit set by the user: the
// smaller parts would get past that limit.
std::vector<COrder> AsNewRows(const COrder& given)
{
    const COrder whole = AsNewRow(given);
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    return settings && settings->safety.Allows(whole) ? SplitOddShares(whole) : std::vector{whole};
}

const char* LogNameOf(const OrderGridKind& kind)
{
    return kind.edition == ViewEdition::First ? "CViewTradeM" : "CViewHVMTradeM";
}

}  // namespace

bool CViewTradeM::AddOrderRows(const OrderArray& orders)
{
    if (!m_isDealOn || !FindTab())
        return false;
    const HWND self = m_hWnd;
    const bool asksAboutFaults = m_isInBucketWindow || m_kind.bucketType == BucketType::SubBrokerage;
    std::vector<COrder> copies;
    for (const COrder* given : orders)
        std::ranges::copy(AsNewRows(*given), std::back_inserter(copies));

    std::vector<COrder> taken;
    for (COrder& order : copies) {
        const bool isKnown = COrderUtil::IsValidSymbol(order.prodId);
        if (!isKnown || !PrepareIncomingOrder(order) || !IsUsable(order)) {
            ShowMessageBox(this, COrderUtil::OrderCheckErrorString(isKnown ? ORDER_NO_ACCOUNT : ORDER_BAD_PRODUCT,
                                                                   order.FormatSymbolString()));
            return false;
        }
        CompleteFromCodes(order);
        DealMgr()->NoteBegun(order);
        OrderEdits::FitToSimulation(order);
        const bool isWanted = !asksAboutFaults || AcceptIncomingOrder(order);
        // Orders that arrive in a bucket window together may be the legs of one trade, so either all are added or none.
        if (!IsWindow(self) || (!isWanted && m_isInBucketWindow))
            return false;
        if (isWanted)
            taken.push_back(order);
    }
    if (CountUsableOrders() + std::ssize(taken) > CBucketTabItem::mostOrders) {
        ShowMessageBoxById(this, IDS_TOO_MANY_ORDERS);
        return false;
    }
    for (const COrder& order : taken)
        m_store->AddOrderCopy(m_hWnd, m_tabKey, order);
    ShowAllAccounts();
    m_grid.EnsureVisible(m_grid.FindRow(m_grid.GetRecords()->GetAt(m_grid.GetRecords()->GetCount() - 1)));
    return !taken.empty();
}

bool CViewTradeM::SendCheckedOrders()
{
    m_grid.EndEdit();
    std::vector<COrderRow*> rows = TickedAmong(GetRows());
    if (rows.empty()) {
        TradeLog().Info("{} CHECK_SEL {}", LogNameOf(m_kind), LoadString(IDS_NONE_TICKED));
        ShowMessageBoxById(this, IDS_NONE_TICKED);
        return false;
    }
    // Leaves out locked rows, which an earlier press has sent: with them the others could not be sent. If all are
    // locked they stay, so that the user is told why nothing is sent.
    if (!std::ranges::all_of(rows, &COrderRow::IsLocked))
        std::erase_if(rows, std::mem_fn(&COrderRow::IsLocked));
    std::ranges::reverse(rows);
    return SendRows(rows, m_kind.bucketType != BucketType::SubBrokerage || m_kind.edition == ViewEdition::Second);
}

// Replaces the rows by the orders in a file. Rows whose order may be live at the broker stay, because nothing else
// shows these orders.
bool CViewTradeM::ImportOrders(const Path& file)
{
    Result<OrdersFile> read = ReadOrdersFile(file, m_kind.bucketType);
    if (!read)
        ShowError(this, read.error());
    if (!read || !MayReplaceRows(read->orders))
        return false;
    const CBucketTabItem* tab = FindTab();
    if (!tab)
        return false;

    std::vector<COrder>& orders = read->orders;
    std::vector<CString> replaced;
    for (const COrder& old : tab->GetOrders()) {
        if (old.sendState != SendState::Unknown && IsShown(old))
            replaced.push_back(old.bucketKey);
        else if (const auto twin = std::ranges::find_if(orders, std::bind_front(HasSameTerms, old));
                 twin != orders.end())
            // `old` stays, because it may be live, or its account is not shown. So its equal from the file is left out.
            orders.erase(twin);
    }
    if (CountUsableOrders() - std::ssize(replaced) + std::ssize(orders) > CBucketTabItem::mostOrders) {
        ShowMessageBoxById(this, IDS_TOO_MANY_ORDERS);
        return false;
    }
    const CWaitCursor waiting;
    for (cstr key : replaced)
        m_store->RemoveOrder(m_hWnd, m_tabKey, key);
    for (COrder& order : orders) {
        CompleteFromCodes(order);
        OrderEdits::FitToSimulation(order);
        order.readyDay = DealMgr()->GetMarketDay(order);
        m_store->AddOrderCopy(m_hWnd, m_tabKey, order);
    }
    ShowAllAccounts();
    // Tells the user which orders were left out: the imported ones may lack the other leg of their spread.
    if (!read->unlisted.empty())
        ShowMessageBox(this, Format(LoadString(IDS_NOT_IMPORTED), Join(read->unlisted, "\n")));
    return true;
}

// Asks before rows are replaced by `orders`, if that would delete an order that is not among them.
bool CViewTradeM::MayReplaceRows(std::vector<COrder> orders)
{
    const HWND self = m_hWnd;
    std::vector<CString> lost;
    for (const COrderRow* row : GetRows()) {
        if (row->IsLocked())
            continue;
        const auto twin = std::ranges::find_if(orders, std::bind_front(HasSameTerms, row->GetOrder()));
        if (twin != orders.end())
            orders.erase(twin);
        else
            lost.push_back(CTradeFormatUtil::Describe(row->GetOrder()));
    }
    return lost.empty() || (AskAbout(this, LoadString(IDS_ASK_REPLACE), lost) && IsWindow(self));
}

bool CViewTradeM::ExportOrders(const Path& file)
{
    std::vector<COrder> orders;
    for (const COrderRow* row : GetRows())
        orders.push_back(row->GetOrder());
    if (m_kind.edition == ViewEdition::Second)
        std::ranges::reverse(orders);
    const Result<> written = WriteOrdersFile(file, orders);
    if (!written)
        ShowError(this, written.error());
    return written.has_value();
}

void CViewTradeM::OnTickAll(UINT command)
{
    for (cstr key : KeysOf(GetRows()))
        Tick(key, command == TickAll);
}

void CViewTradeM::SetAllMarketPrice()
{
    for (cstr key : KeysOf(GetRows()))
        Change(key, [&](COrder& order) { OrderEdits::SetToMarket(order, m_kind.edition); });
}

void CViewTradeM::OnSendTicked()
{
    m_grid.SetFocus();  // takes the focus from the button, which a held key would press again
    SendCheckedOrders();
}

void CViewTradeM::DeleteTickedRows()
{
    if (const std::vector<COrderRow*> ticked = TickedAmong(GetRows()); !ticked.empty())
        AskAndDelete(KeysOf(ticked));
    else if (m_grid.GetRowCount() > 0)
        ShowMessageBoxById(this, IDS_NONE_TICKED);
}

void CViewTradeM::OnKeepOrders()
{
    m_store->SetKeepOrder(m_tabKey, IsDlgButtonChecked(KeepOrders));
}

void CViewTradeM::OnImport()
{
    if (const Path file = ChooseOrdersFile(true); !file.empty())
        ImportOrders(file);
}

void CViewTradeM::OnExport()
{
    if (const Path file = ChooseOrdersFile(false); !file.empty())
        ExportOrders(file);
}

void CViewTradeM::OnCellChanged(XTP_NM_REPORTRECORDITEM* cell, LRESULT*)
{
    // Without a row, the click was on the check box in a column's heading, and all rows are already ticked or unticked.
    if (!cell->pRow)
        return OnTickAll(m_grid.AreAllChecked(cell->pColumn->GetItemIndex()) ? TickAll : TickNone);
    auto& row = static_cast<COrderRow&>(*cell->pRow->GetRecord());
    const CString key = row.GetOrder().bucketKey;
    const int item = cell->pColumn->GetItemIndex();
    if (m_kind.columns[item].field == OrderField::Tick)
        return Tick(key, row.IsTicked());

    Change(key, [&](COrder& order) { row.ReadCell(item, order); });
}

void CViewTradeM::OnRowButton(ReportButtonNotice* click, LRESULT*)
{
    auto* row = static_cast<COrderRow*>(click->pRow->GetRecord());
    if (click->command == RowCommand::Delete)
        AskAndDelete(KeysOf({row}));
    else if (click->command == RowCommand::ChangeProduct)
        ChangeProduct(row->GetOrder());
    else
        SendRows({row}, true);
}

void CViewTradeM::OnGridKey(XTP_NM_REPORTRECORDITEM* key, LRESULT* isTaken)
{
    *isTaken = key->pRow && (key->nVKey == VK_SPACE || key->nVKey == VK_DELETE);
    if (!*isTaken)
        return;
    const auto& row = static_cast<const COrderRow&>(*key->pRow->GetRecord());
    const CString orderKey = row.GetOrder().bucketKey;
    if (key->nVKey == VK_SPACE)
        Tick(orderKey, !row.IsTicked());
    else if (row.IsLocked())
        AskAndDelete({orderKey});
    else
        m_store->RemoveOrder(m_hWnd, m_tabKey, orderKey);
}

int CViewTradeM::CountUsableOrders() const
{
    const CBucketTabItem* tab = FindTab();
    return tab ? static_cast<int>(std::ranges::count_if(tab->GetOrders(), IsUsable)) : 0;
}

const COrder* CViewTradeM::FindOrder(cstr orderKey) const
{
    const CBucketTabItem* tab = FindTab();
    return tab ? tab->FindOrder(orderKey) : nullptr;
}

void CViewTradeM::Tick(cstr orderKey, bool isTicked)
{
    if (const COrder* stored = FindOrder(orderKey)) {
        COrder order = *stored;
        order.isTicked = isTicked;
        m_store->ReplaceOrder(m_hWnd, m_tabKey, order);
    }
}

// Changes an order in the store. A locked order is stored unchanged, which resets what the user typed into its row.
void CViewTradeM::Change(cstr orderKey, const std::function<void(COrder&)>& edit)
{
    const COrder* stored = FindOrder(orderKey);
    if (!stored)
        return;
    COrder order = *stored;
    if (order.sendState != SendState::Unknown) {
        CompleteFromCodes(order);
        edit(order);
    }
    m_store->ReplaceOrder(m_hWnd, m_tabKey, order);
}

void CViewTradeM::AskAndDelete(const std::vector<CString>& orderKeys)
{
    const HWND self = m_hWnd;
    std::vector<CString> orders;
    for (cstr key : orderKeys) {
        if (const COrder* order = FindOrder(key))
            orders.push_back(CTradeFormatUtil::Describe(*order));
    }
    if (!AskAbout(this, LoadString(IDS_ASK_DELETE), orders) || !IsWindow(self))
        return;
    for (cstr key : orderKeys)
        m_store->RemoveOrder(m_hWnd, m_tabKey, key);
}

void CViewTradeM::ChangeProduct(COrder old)
{
    const HWND self = m_hWnd;
    const auto [side, side2] = old.GetLegSides();
    SymbolChoice first{old.prodId, old.prodName, side}, second{old.prodId2, old.prodName2, side2};
    if (CDealMgr::SymbolDlgSearch(this, old.dealType, first, second) != IDOK || !IsWindow(self))
        return;
    Change(old.bucketKey, [&](COrder& order) {
        order.prodId = first.id;
        order.prodName = first.name;
        order.price = 0;
        order.brokerId = order.brokerName = {};  // the market maker was chosen for the old product
        if (order.HasTwoLegs()) {
            order.prodId2 = second.id;
            order.prodName2 = second.name;
            order.bs = order.tradeType == NyT_TT::FuturesSpread ? COrderUtil::Opposite(second.side) : first.side;
            order.bs2 = order.combinationSide = second.side;
            // With two legs, a price of 0 would mean that both cost the same. SetPriceType replaces it by a suitable
            // price.
            OrderEdits::SetPriceType(order, order.priceType, m_kind.edition);
        }
    });
}

std::vector<CRect> CViewTradeM::GetPlaces(const std::vector<COrderRow*>& rows) const
{
    using enum OrderField;
    const int columns[] = {m_kind.FindItem(Account), m_kind.FindItem(Side), m_kind.FindItem(Product),
                           m_kind.FindItem(Volume), m_kind.FindItem(Price)};
    std::vector<CRect> places;
    for (const COrderRow* row : rows)
        std::ranges::copy(m_grid.GetPlaces(*this, m_grid.FindRow(row)->GetIndex(), columns),
                          std::back_inserter(places));
    return places;
}

bool CViewTradeM::SendRows(const std::vector<COrderRow*>& rows, bool mayGoUnconfirmed)
{
    std::vector<COrder> orders;
    for (COrderRow* row : rows) {
        // Locked rows are not checked: the user could not correct them, and COrderGate refuses them.
        if (const auto problem = row->IsLocked() ? std::nullopt : OrderEdits::FindProblem(row->GetOrder())) {
            const CString unread = row->GetEntryProblem();
            const CString text = unread.empty() ? problem->text : CString(problem->text + "\n" + unread);
            TradeLog().Info("{} {} {}", LogNameOf(m_kind), problem->tag, text);
            m_grid.SetFocus();
            m_grid.SetFocusedRow(m_grid.FindRow(row));
            COrderRow::ShowEndedOrders(m_grid);
            ShowMessageBox(this, text);
            return false;
        }
        orders.push_back(row->GetOrder());
    }

    const HWND self = m_hWnd;
    auto ticket = COrderGate::Admit(*this, CTradeUtility::ArrayOf(orders), AUTH_OPTION::New, GetPlaces(rows),
                                    mayGoUnconfirmed ? COrderGate::Asks::AsSet : COrderGate::Asks::Always,
                                    COrderGate::Same::Price);
    if (!ticket)
        return false;
    const TradeSend sent = CBucketSender::Get()->Send(CString(m_tabKey), std::move(*ticket));
    // Shows the order list only if all orders were accepted. Otherwise the user stays here, where the rows show the
    // reasons.
    if (IsWindow(self) && sent.accepted == std::ssize(orders) && GetVeltViewFace())
        GetVeltViewFace()->ShowQueryView(orders);
    return sent.handed;
}

// Asks for a file to open or to save. Empty if the user cancels, or if the view was closed meanwhile.
Path CViewTradeM::ChooseOrdersFile(bool opens)
{
    const HWND self = m_hWnd;
    const Path folder = GetConfig().GetUserRoot() / "OrderBucket";
    if (!MakeFolders(folder))
        return {};
    CFileDialog dialog(opens, "xml", "", OFN_OVERWRITEPROMPT, LoadString(IDS_ORDER_FILES), this);
    dialog.SetInitialDir(folder);
    return dialog.DoModal() == IDOK && IsWindow(self) ? Path(dialog.GetPathName().c_str()) : Path();
}
