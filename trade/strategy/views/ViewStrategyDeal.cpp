/*
 * Lets the user edit the legs of a combination as report rows and sends the ticked ones as orders.
 * The rows are a working copy of a shared leg store: edits go into it through StoreLegs, and a
 * change made elsewhere comes back as WM_LEGS_CHANGED and rebuilds the rows. A change to the set
 * of legs goes through OnLegsChanged, while a change of prices or terms needs only OnPricesChanged
 * and StoreLegs. Follow must attach a store before edits are stored, which EnableDeal does at
 * login. Dialogs and sending may let the view be destroyed, so the code checks the window or finds
 * rows again by key afterwards.
 */
#include "trade/strategy/views/ViewStrategyDeal.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/xml/AttrSet.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/windows/SeenPicture.h"
#include "trade/frame/TradeDesk.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/trade/OrderWindows.h"

namespace {

constexpr UINT IDD_DEAL = 421;
constexpr UINT IDM_MULTIPLY = 7002, IDM_TERMS = 25720;
constexpr UINT ID_MULTIPLY_TITLE = 7004, ID_TIMES_ONE = 25721;
constexpr UINT IDS_NO_FURTHER_STRIKE = 25702;  // 「%s」已無更高或更低的履約價
constexpr UINT IDS_NOT_ALL_LIVE = 25703;       // 策略未全部送達，送出當時各部位的狀態如下：\n\n%s
constexpr UINT IDS_NO_HOLDINGS = 25713;        // 沒有可加入的庫存部位
constexpr UINT IDS_CHOOSE_SIDE = 37453;        // 請填入買賣別
constexpr UINT IDS_CONFIRM_DELETE = 37463;     // 確定刪除?
constexpr UINT IDS_NOTHING_FITS = 63584;       // 無符合條件商品
constexpr UINT IDS_WEEKLY_IS_FIXED = 64149;    // 台指選短期商品暫不提供變更商品

const MadeByName<CViewStrategyDeal> byName{"CViewStrategyDeal"};

bool IsAccepted(const COrder& order)
{
    return order.sendState == SendState::Accepted;
}

}  // namespace

// A Command with two ids stands for the range between them, so the ids 745 to 749 reach
// OnSetAllTerms. The enum in the header must keep each such group consecutive.
const MessageMap CViewStrategyDeal::s_messages{
    &CViewStrategyTitleReport::s_messages,
    {
        {Command{ID_ADD_OPTION, ID_ADD_FUTURES}, &CViewStrategyDeal::OnAddContract},
        {Command{ID_STRIKES_UP, ID_STRIKES_DOWN}, &CViewStrategyDeal::OnShiftStrikes},
        {Command{ID_MULTIPLY}, &CViewStrategyDeal::OnMultiply},
        {Command{ID_TERMS}, &CViewStrategyDeal::OnTerms},
        {Command{ID_ALL_FIT_PRICES, ID_ALL_FOK}, &CViewStrategyDeal::OnSetAllTerms},
        {Command{ID_KEEP_ORDERS}, &CViewStrategyDeal::OnKeepOrders},
        {Command{ID_TICK_ALL}, &CViewStrategyDeal::OnTickAll},
        {Command{ID_DELETE_TICKED}, &CViewStrategyDeal::OnDeleteTicked},
        {Command{ID_SEND}, &CViewStrategyDeal::SendCheckedOrders},
        {WM_LEGS_CHANGED, &CViewStrategyDeal::OnStoreChanged},
        {WM_DESTROY, &CViewStrategyDeal::OnDestroy},
        {Notification{VELT_NM_CHOICE, ID_REPORT}, &CViewStrategyDeal::OnCellChanged},
        {Notification{XTP_NM_REPORT_VALUECHANGED, ID_REPORT}, &CViewStrategyDeal::OnCellChanged},
        {WM_SYSCOLORCHANGE, &CViewStrategyDeal::OnColorsChanged},
        {WM_IDLEUPDATECMDUI, &CViewStrategyDeal::UpdateButtons},
        {Notification{VELT_NM_BUTTON, ID_REPORT}, &CViewStrategyDeal::OnRowButton},
        {Notification{NM_KEYDOWN, ID_REPORT}, &CViewStrategyDeal::OnRowKey},
        {Command{ID_IMPORT}, &CViewStrategyDeal::OnImport},
        {Command{ID_EXPORT}, &CViewStrategyDeal::OnExport},
        {Command{ID_HOLDINGS}, &CViewStrategyDeal::OnHoldings},
        {Command{ID_FIRST_GALLERY, ID_LAST_GALLERY}, &CViewStrategyDeal::ChooseRefStrategy},
    }};

CViewStrategyDeal::CViewStrategyDeal()
    : CViewStrategyTitleReport(IDD_DEAL, ID_HOLDINGS)
{
}

// Opens the deal view by a posted call, because that may destroy the view `from`.
void CViewStrategyDeal::HandOver(const CViewBase& from, std::vector<StrategyLeg> legs, cstr accountId)
{
    CTradeDesk* desk = CTradeDesk::Of(&from);
    const auto location =
        from.GetVeltViewFace() ? from.GetVeltViewFace()->GetViewLocation(TradeViewKind::Order) : std::nullopt;
    if (!desk || !location)
        return;
    // The posted call holds its own copies of the legs and of the account id, because it runs
    // after this function has returned.
    PostCall(desk->m_hWnd, [=, account = CString(accountId)] {
        auto* view = dynamic_cast<CViewStrategyDeal*>(desk->OpenTradeView(*location));
        if (!view)
            return;
        // The account must be set before the legs are added, since AddOrderRow gives each new leg
        // the account in use at that moment.
        view->DealFor(account);
        view->AddStrategyLegs(legs);
    });
}

void CViewStrategyDeal::AddStrategyLegs(std::vector<StrategyLeg> legs)
{
    GetReport().CheckAllItems(false, TICK_COLUMN);
    for (StrategyLeg& leg : legs)
        AddOrderRow(std::move(leg));
    // Called once after the last leg. It also fills the report again, so that the row count below
    // includes the new rows.
    OnLegsChanged();
    GetReport().EnsureVisible(GetReport().GetRow(GetReport().GetRowCount() - 1));
}

void CViewStrategyDeal::DoPropExchange(IAttrSet& section)
{
    const auto controls = section.GetChild("UserUI");
    // The stored name counts only if KeepOrder is 1. Otherwise the keeper stays empty, which
    // ShowKeeping treats as switched off.
    m_keeper = controls && controls->Get<int>("KeepOrder") == 1 ? controls->GetText("Keeper").value_or("") : CString();
    ShowKeeping();
    CreateRefButtons(section);
}

void CViewStrategyDeal::StoreSettings(IAttrSet& section)
{
    section.GetChild("UserUI")->Set("KeepOrder", m_keeper.empty() ? 0 : 1);
    section.GetChild("UserUI")->SetText("Keeper", m_keeper);
}

void CViewStrategyDeal::EnableDeal(cstr tsid, bool isOn)
{
    CViewStrategyTitleReport::EnableDeal(tsid, isOn);
    EnableDlgItem(ID_IMPORT, isOn);
    EnableDlgItem(ID_EXPORT, isOn);
    // At logout this passes null, which empties the rows but leaves the legs in the store that was
    // followed until then.
    Follow(isOn ? GetLegStore() : nullptr);
    if (isOn)
        LookUpLockedLegs(GetDeal().GetTSID());
}

// Empties the rows. When Follow calls this, m_legs is already null, so StoreLegs does nothing and
// the former store keeps its legs. Called while a store is attached, it stores the empty list.
void CViewStrategyDeal::ResetView()
{
    m_rows.Remove(m_rows.GetLegs());
    OnLegsChanged();
}

// While the gallery is open, key presses go to it, whichever control has the focus, and Escape
// closes it. TRUE ends the handling of the key, so that it doesn't also act on the focused
// control.
BOOL CViewStrategyDeal::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || !m_galleryDropDown.IsOpen())
        return CViewStrategyTitleReport::PreTranslateMessage(message);
    if (message->wParam == VK_ESCAPE)
        m_galleryDropDown.Close();
    else
        m_gallery.SendMessage(WM_KEYDOWN, message->wParam);
    return TRUE;
}

BOOL CViewStrategyDeal::OnInitDialog()
{
    CViewStrategyTitleReport::OnInitDialog();
    CCustomReportHeader::InitHeader(GetReport(), CDealRow::GetColumns());
    OnColorsChanged();
    return TRUE;
}

void CViewStrategyDeal::OnColorsChanged()
{
    GetDlgItemAs<CButton>(ID_SEND)->SetColors(ButtonColors{GetTheme().accent, GetTheme().panel});
}

// Gives the account now in use only to rows that have none yet. Rows with an account keep it,
// because the change may come from ShowAccountOfTicked and not from the user. The account column
// is shown only if there is more than one account to tell apart.
void CViewStrategyDeal::OnAccountChanged()
{
    const std::optional<AccInfo> account = GetDeal().GetAccount();
    GetReport().GetColumns()->Find(CDealRow::Account)->SetVisible(GetDeal().GetAccounts().size() > 1);
    for (CDealRow* row : m_rows.GetAll()) {
        if (account && row->GetOrder().accountId.empty())
            row->SetAccount(account->accountId);
    }
    GetReport().RedrawControl();
}

// Unlike OnAccountChanged, this overwrites the account of each row, as the user has asked for it.
// The base must run first, because it makes the selected account the one that GetAccount returns.
void CViewStrategyDeal::OnAccountSelected()
{
    CViewStrategyTitleReport::OnAccountSelected();
    if (const std::optional<AccInfo> account = GetDeal().GetAccount()) {
        for (CDealRow* row : m_rows.GetAll())
            row->SetAccount(account->accountId);
    }
    StoreLegs();
}

// Turns positions into new legs with the same side and volume: a bought position of 3 becomes a
// bought leg of 3. Positions without a matching strategy contract are skipped.
void CViewStrategyDeal::OnPositionQueryResult(cstr, const std::vector<COrder>& positions)
{
    std::vector<StrategyLeg> legs;
    for (const COrder& position : positions) {
        if (const CSymbolInfoFutOpt* contract = FindStrategyContract(position.prodId))
            legs.push_back({MakeLegOrder(*contract, position.bs, position.vol)});
    }
    if (legs.empty()) {
        ShowMessageBoxById(this, IDS_NO_HOLDINGS);
        return;
    }
    // The old legs are removed only now that there are new ones, so a query that brings nothing
    // usable leaves the rows as they were.
    m_rows.Remove(m_replacedLegs);
    AddStrategyLegs(std::move(legs));
    NoteOtherContent(*this);  // makes the program ignore a click that the user began before the legs changed
}

// Runs when the program is idle, so code that changes ticks or accounts doesn't have to update
// these buttons itself.
void CViewStrategyDeal::UpdateButtons()
{
    const bool isAnyTicked = !m_rows.GetTicked().empty();
    EnableDlgItem(ID_DELETE_TICKED, isAnyTicked);
    EnableDlgItem(ID_SEND, isAnyTicked && GetDeal().GetAccount());
}

// The order matters: the base refreshes report and analysis, then the account may switch, which
// can fill in missing accounts in the rows. Storing comes last to include them.
void CViewStrategyDeal::OnLegsChanged()
{
    CViewStrategyTitleReport::OnLegsChanged();
    ShowAccountOfTicked();
    StoreLegs();
}

// Leaves out legs without a side or volume. A row fresh from OnAddContract is ticked but has no
// side, so it doesn't enter the analysis until the user chooses one.
std::vector<COrder> CViewStrategyDeal::GetTickedLegs()
{
    std::vector<COrder> legs;
    for (const CDealRow* row : m_rows.GetAll()) {
        const COrder order = row->GetLeg().order;
        if ((order.isTicked || row->IsLocked()) && order.bs != NyT_BS::None && order.vol > 0)
            // A locked leg is no longer ticked, but is still part of the combination that the user looks at.
            legs.push_back(order);
    }
    return legs;
}

void CViewStrategyDeal::OnQuote(cstr symbol)
{
    // A quote of the index matters only while the analysis has no result. By itself it updates the
    // prices without a recalculation.
    bool isConcerned = symbol == INDEX_OPTIONS_ID && !GetAnalysed().result, hasFirstPrice = false;
    // The loop goes on after a match, because several rows may hold the same contract.
    for (CDealRow* row : m_rows.GetAll()) {
        if (row->GetOrder().prodId == symbol) {
            isConcerned = true;
            hasFirstPrice |= row->TakeQuote();
        }
    }
    if (isConcerned)
        OnPricesChanged(hasFirstPrice);
}

// PlaceBand cuts the lines that it fills off the top of `room`, so the report gets what the two
// bands leave over.
void CViewStrategyDeal::LayOutRows(CRect room)
{
    std::vector<UINT> sources = {ID_ADD_OPTION, ID_ADD_FUTURES, ID_STRIKES_UP, ID_STRIKES_DOWN, ID_MULTIPLY};
    for (const auto& reference : m_refButtons)
        sources.push_back(reference->button.GetDlgCtrlID());
    sources.push_back(ID_HOLDINGS);
    PlaceBand(room, sources);
    PlaceBand(room,
              {ID_ACCOUNTS, ID_TICK_ALL, ID_DELETE_TICKED, ID_TERMS, ID_SEND, ID_KEEP_ORDERS, ID_IMPORT, ID_EXPORT});
    GetReport().MoveWindow(room);
}

void CViewStrategyDeal::OnAddContract(UINT command)
{
    if (const CSymbolInfoFutOpt* contract =
            ChooseContract(command == ID_ADD_OPTION ? NyT_DEAL::Options : NyT_DEAL::Futures, {})) {
        // The side is left open on purpose of the check in SendCheckedOrders, which stops at a
        // ticked row until it has one.
        AddOrderRow({MakeLegOrder(*contract, NyT_BS::None, 1)});
        OnLegsChanged();
    }
}

void CViewStrategyDeal::OnShiftStrikes(UINT command)
{
    // A returned row is one that has no further strike. The user is then told its contract, and
    // neither analysis nor store is refreshed.
    if (const CDealRow* last = m_rows.ShiftStrikes(command == ID_STRIKES_UP))
        ShowMessageBox(this, Format(LoadString(IDS_NO_FURTHER_STRIKE), last->GetOrder().FormatSymbolString()));
    else
        OnLegsChanged();
}

void CViewStrategyDeal::OnMultiply()
{
    CMenu menu = CMenu::LoadPopup(IDM_MULTIPLY);
    menu.EnableMenuItem(ID_MULTIPLY_TITLE, MF_GRAYED);
    const UINT chosen = ShowMenuBelow(ID_MULTIPLY, std::move(menu));
    // A cancelled menu returns 0, which is also below the first factor.
    if (chosen < ID_TIMES_ONE)
        return;
    // The factor follows from the position of the id: 25721 gives 1 and 25723 gives 25723 - 25721
    // + 1 = 3. The menu ids must therefore stay consecutive.
    m_rows.Multiply(static_cast<int>(chosen - ID_TIMES_ONE) + 1);
    OnLegsChanged();
}

void CViewStrategyDeal::OnTerms()
{
    if (const UINT chosen = ShowMenuBelow(ID_TERMS, CMenu::LoadPopup(IDM_TERMS)))
        OnSetAllTerms(chosen);
}

// Applies one setting to each row, ticked or not. It serves both the commands and the menu of
// OnTerms, and recalculates once after the loop instead of once for each row.
void CViewStrategyDeal::OnSetAllTerms(UINT command)
{
    for (CDealRow* row : m_rows.GetAll()) {
        switch (command) {
        case ID_ALL_FIT_PRICES: row->SetLimit(row->GetOrder().CalcPricePT4HK()); break;
        case ID_ALL_MARKET: row->SetMarket(); break;
        case ID_ALL_ROD: row->SetCondition(NyT_COND::RestOfDay); break;
        case ID_ALL_IOC: row->SetCondition(NyT_COND::ImmediateOrCancel); break;
        case ID_ALL_FOK: row->SetCondition(NyT_COND::FillOrKill); break;
        }
    }
    OnPricesChanged(true);
    StoreLegs();
}

// Remembers the user and not just a flag, so that the setting doesn't pass to the next user who
// logs in. The store gets the new value when legs are sent.
void CViewStrategyDeal::OnKeepOrders()
{
    m_keeper = IsDlgButtonChecked(ID_KEEP_ORDERS) ? TradeHub()->GetTradeUser() : CString();
}

void CViewStrategyDeal::OnDeleteTicked()
{
    if (!RequireTicks())
        return;
    std::vector<CString> keys;
    for (const CDealRow* row : m_rows.GetTicked())
        keys.push_back(row->GetOrder().bucketKey);
    AskAndDelete(keys);
}

// Works in three steps: it checks and copies the ticked rows, asks COrderGate for a ticket, and
// sends the orders with it. The first row with a problem gets the focus and ends the whole
// attempt, so a combination isn't sent in part because of an incomplete row.
void CViewStrategyDeal::SendCheckedOrders()
{
    GetReport().SetFocus();  // takes the focus from the button, which a held key would press again
    // Ends an edit in progress before the rows are read below.
    GetReport().EndEdit();
    if (GetReport().GetRowCount() == 0 || !RequireTicks())
        return;
    std::vector<COrder> orders;
    std::vector<CString> strategyKeys;
    std::vector<CRect> places;  // places of the cells that name the orders
    for (const CDealRow* row : m_rows.GetTicked()) {
        const auto [order, strategyKey] = row->GetLeg();
        const CString unread = row->GetEntryProblem();
        if (order.bs == NyT_BS::None || !unread.empty()) {
            GetReport().SetFocusedRow(GetReport().FindRow(row));
            ShowMessageBox(this, unread.empty() ? LoadString(IDS_CHOOSE_SIDE) : unread);
            return;
        }
        orders.push_back(order);
        // Only the copy gets the service id; the row stays unchanged.
        orders.back().serviceId = GetDeal().GetTSID();
        // The keys must stay parallel to `orders`, as SendStrategyLegs gets them as a separate
        // list.
        strategyKeys.push_back(strategyKey);
        constexpr int columns[] = {CDealRow::Side, CDealRow::Product, CDealRow::Volume, CDealRow::Price,
                                   CDealRow::Account};
        std::ranges::copy(GetReport().GetPlaces(*this, GetReport().FindRow(row)->GetIndex(), columns),
                          std::back_inserter(places));
    }

    const CString shown = GetDeal().GetAccount().value_or(AccInfo()).accountId;
    // True only if each order uses the account on display. With three orders of which two match, 2
    // differs from 3 and the gate is told to ask always, because the view doesn't show the third
    // order's account in its list.
    const bool isAccountShown = std::ranges::count(orders, shown, &COrder::accountId) == std::ssize(orders);
    // Kept in a local variable, because the view may be gone after the calls below, and then its
    // members can't be read.
    const HWND self = m_hWnd;
    auto ticket =
        COrderGate::Admit(*this, CTradeUtility::ArrayOf(orders), AUTH_OPTION::New, places,
                          isAccountShown ? COrderGate::Asks::AsSet : COrderGate::Asks::Always, COrderGate::Same::Price);
    if (!ticket) {
        if (IsWindow(self))
            CStockTradeRec::ShowEndedOrders(GetReport());
        return;
    }
    // Must be set before sending, so that the store knows whether to keep accepted legs when
    // results arrive.
    m_legs->keepsLiveLegs = IsDlgButtonChecked(ID_KEEP_ORDERS);
    const std::vector<COrder> sent = SendStrategyLegs(std::move(*ticket), strategyKeys);
    if (sent.empty())
        return;
    // One order that wasn't accepted is enough to show the outcomes of the whole combination. The
    // query view opens only if each order was accepted.
    if (!std::ranges::all_of(sent, IsAccepted))
        ShowMessageBox(FromHandle(self), Format(LoadString(IDS_NOT_ALL_LIVE), DescribeOutcomes(sent)),
                       MB_ICONEXCLAMATION);
    else if (IsWindow(self) && GetVeltViewFace())
        GetVeltViewFace()->ShowQueryView(sent);
}

// `source` is the window that changed the legs, or 0 if no window did. The view ignores its own
// changes, as its rows already show them. A change without a window refreshes the rows but doesn't
// switch the account.
void CViewStrategyDeal::OnStoreChanged(WPARAM source, LPARAM)
{
    if (source == static_cast<WPARAM>(m_hWnd))
        return;
    ShowLegs();
    if (source) {
        ShowAccountOfTicked();
        NoteOtherContent(*this, ChangedIn::AnotherWindow);
    }
}

void CViewStrategyDeal::OnDestroy()
{
    // The store is shared and may outlive this view, so it must not keep the handle of a destroyed
    // window.
    if (m_legs)
        m_legs->GetListeners().Remove(m_hWnd);
    CViewStrategyTitleReport::OnDestroy();
}

void CViewStrategyDeal::OnCellChanged(XTP_NM_REPORTRECORDITEM* cell)
{
    const int column = cell->pColumn->GetItemIndex();
    if (cell->pRow)
        static_cast<CDealRow*>(cell->pRow->GetRecord())->TakeCell(column);
    // These three columns decide which legs GetTickedLegs returns, so the analysis needs a new set
    // of orders. For other columns, new prices and a recalculation are enough.
    if (column == CDealRow::Tick || column == CDealRow::Side || column == CDealRow::Volume)
        OnLegsChanged();
    else {
        OnPricesChanged(true);
        StoreLegs();
    }
}

void CViewStrategyDeal::OnRowButton(ReportButtonNotice* button)
{
    // A copy, because the row may disappear while a dialog is open.
    const COrder order = static_cast<CDealRow*>(button->pRow->GetRecord())->GetOrder();
    if (button->command == CDealRow::ID_CHANGE_PRODUCT)
        ChangeProduct(order);
    else
        AskAndDelete({order.bucketKey});
}

// Asks before it deletes legs. Rows may change while the question is open, so they are remembered by their keys.
void CViewStrategyDeal::AskAndDelete(const std::vector<CString>& bucketKeys)
{
    const HWND self = m_hWnd;
    std::vector<CString> legs;
    // Each key must belong to a present row here. Only after the question may a row be missing,
    // and it is then skipped.
    for (cstr key : bucketKeys)
        legs.push_back(CTradeFormatUtil::Describe(m_rows.Find(key)->GetOrder()));
    if (!AskAbout(this, LoadString(IDS_CONFIRM_DELETE), legs) || !IsWindow(self))
        return;
    for (cstr key : bucketKeys) {
        if (const CDealRow* row = m_rows.Find(key))
            GetReport().GetRecords()->RemoveRecord(row);
    }
    OnLegsChanged();
}

// Handles Space and Delete for the focused row only, whatever is ticked. An unlocked leg is
// deleted without a question. On a locked leg, Space is taken but changes nothing.
void CViewStrategyDeal::OnRowKey(XTP_NM_REPORTRECORDITEM* key, LRESULT* isTaken)
{
    const CXTPReportRow* row = GetReport().GetFocusedRow();
    if (!row || (key->nVKey != VK_SPACE && key->nVKey != VK_DELETE))
        return;
    *isTaken = TRUE;
    const CDealRow& leg = static_cast<const CDealRow&>(*row->GetRecord());
    if (leg.IsLocked()) {  // a locked leg may be live at the broker, so the user is asked before it is deleted
        if (key->nVKey == VK_DELETE)
            AskAndDelete({leg.GetOrder().bucketKey});
        return;
    }
    if (key->nVKey == VK_SPACE)
        GetReport().ToggleCheckItem(row, TICK_COLUMN);
    else
        GetReport().GetRecords()->RemoveRecord(&leg);
    OnLegsChanged();
}

// Adds a ticked row and replaces the leg's account with the one in use, or with an empty one that
// OnAccountChanged fills in later. The caller must call OnLegsChanged after the last row.
void CViewStrategyDeal::AddOrderRow(StrategyLeg leg)
{
    leg.order.isTicked = true;
    DealMgr()->NoteBegun(leg.order);
    leg.order.accountId = GetDeal().GetAccount().value_or(AccInfo()).accountId;
    m_rows.Add(std::move(leg));
}

// Lets the user choose a contract. Null if he cancels, if the contract doesn't fit, or if the view was closed
// meanwhile.
const CSymbolInfoFutOpt* CViewStrategyDeal::ChooseContract(int dealType, cstr current)
{
    const HWND self = m_hWnd;
    SymbolChoice choice{current}, none;
    if (CDealMgr::SymbolDlgSearch(this, dealType, choice, none) != IDOK || !IsWindow(self))
        return nullptr;
    const CSymbolInfoFutOpt* contract = FindStrategyContract(COrderUtil::ConvertSymbol(choice.id, dealType).id);
    if (!contract)
        ShowMessageBoxById(this, IDS_NOTHING_FITS);
    return contract;
}

void CViewStrategyDeal::ChangeProduct(const COrder& order)
{
    if (const CSymbolInfoFutOpt* present = FindStrategyContract(order.prodId); present && !present->subSeries.empty()) {
        ShowMessageBoxById(this, IDS_WEEKLY_IS_FIXED);
        return;
    }
    const CSymbolInfoFutOpt* contract = ChooseContract(order.dealType, order.prodId);
    // The row is looked up only after the dialog, since it may have been deleted meanwhile. In
    // that case the choice has no effect.
    if (CDealRow* row = contract ? m_rows.Find(order.bucketKey) : nullptr) {
        row->SetContract(*contract);
        OnLegsChanged();
    }
}

// Returns the chosen id, or 0 if the menu was cancelled. TPM_RETURNCMD keeps the menu from sending
// a WM_COMMAND, so the caller has to act on the id.
UINT CViewStrategyDeal::ShowMenuBelow(UINT buttonId, CMenu menu)
{
    const CRect button = GetDlgItem(buttonId)->GetWindowRect();
    return menu.TrackPopupMenu(TPM_NONOTIFY | TPM_RETURNCMD, button.left, button.bottom, this);
}

void CViewStrategyDeal::Follow(std::shared_ptr<CLegStore> store)
{
    // Without this, enabling the same login again would rebuild the rows for nothing.
    if (store == m_legs)
        return;
    if (m_legs)
        m_legs->GetListeners().Remove(m_hWnd);
    m_legs = std::move(store);
    if (!m_legs)
        return ResetView();
    m_legs->GetListeners().Add(m_hWnd);
    // Must come before the next line, which reads the checkbox that this sets for the present
    // user.
    ShowKeeping();
    m_legs->keepsLiveLegs = IsDlgButtonChecked(ID_KEEP_ORDERS);
    ShowLegs();
    ShowAccountOfTicked();
}

// Shows whether sent legs are kept. The setting counts only for the user who has switched it on.
void CViewStrategyDeal::ShowKeeping()
{
    // The test for an empty keeper is needed because an empty name would match an empty trade
    // user.
    CheckDlgButton(ID_KEEP_ORDERS, !m_keeper.empty() && EqualsNoCase(m_keeper, TradeHub()->GetTradeUser()));
}

void CViewStrategyDeal::ShowLegs()
{
    m_rows.Show(m_legs->GetLegs());
    // Calls the base version on purpose: the override would write the legs straight back to the
    // store they came from.
    CViewStrategyTitleReport::OnLegsChanged();
}

// Switches to the account of the ticked legs if they have only one. Legs that close a position must be sent from the
// account that holds it.
void CViewStrategyDeal::ShowAccountOfTicked()
{
    // A set, so that legs of the same account count once. Ticked legs of accounts A, A give one
    // entry and may switch the view to A, while A, B give two and leave the account alone.
    std::set<CString> accounts;
    for (const CDealRow* row : m_rows.GetTicked())
        accounts.insert(row->GetOrder().accountId);
    if (accounts.size() == 1 && *accounts.begin() != GetDeal().GetAccount().value_or(AccInfo()).accountId)
        DealFor(*accounts.begin());
}

void CViewStrategyDeal::StoreLegs()
{
    // The window handle lets OnStoreChanged recognise the change as the view's own.
    if (m_legs)
        m_legs->SetLegs(m_rows.GetLegs(), m_hWnd);
}
