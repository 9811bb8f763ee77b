#include "ui/trade/bars/OrderForm.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/TypedNumber.h"
#include "platform/core/Encoding.h"
#include "platform/core/ScopeExit.h"
#include "platform/report/ReportControl.h"
#include "platform/resources/Resources.h"
#include "platform/system/Sound.h"
#include "ui/trade/bars/EntryPath.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

constexpr UINT IDS_CHOOSE_ACCOUNT = 45630;                       // 請選擇帳號
constexpr UINT IDS_HAS_NO_ACCOUNT[] = {0, 45641, 45642, 45643};  // a text for each AccountKind, such as 您沒有證券帳號
constexpr UINT IDS_NOT_LOGGED_IN = 57602;                        // 目前尚未登入，此功能無法使用
constexpr UINT IDS_SYMBOL_HINT = 45631;                          // 代碼或名稱
constexpr UINT IDS_SEARCH_TIP = 45952;                           // 選擇商品

}  // namespace

const MessageMap COrderForm::s_messages{
    &CDialog::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, Account}, &COrderForm::OnAccountChosen},
        {ControlEvent{EN_CHANGE, Symbol, OfLeg(Symbol, 1)}, &COrderForm::OnSymbolTyped},
        {Command{Search}, &COrderForm::OnSearch},
        {ControlEvent{CBN_SELCHANGE, TradeType, Condition}, &COrderForm::OnTermChosen},
        {ControlEvent{EN_CHANGE, Quantity}, &COrderForm::OnQuantityTyped},
        {Notification{UDN_DELTAPOS, QuantityStep}, &COrderForm::OnQuantityStep},
    }};

COrderForm::COrderForm(int tradeType)
    : m_draft(tradeType)
    , m_helper(COrderUtil::AccountKindOf(COrderUtil::Convert(tradeType)), [this] { ShowAccounts(); })
{
}

CString COrderForm::GetAccountProblem() const
{
    if (!m_helper.CanDeal())
        return LoadString(IDS_NOT_LOGGED_IN);
    const int kind = COrderUtil::AccountKindOf(m_draft.GetOrder().dealType);
    return LoadString(m_helper.GetAccounts().empty() ? IDS_HAS_NO_ACCOUNT[kind] : IDS_CHOOSE_ACCOUNT);
}

CString COrderForm::GetQuantityProblem() const
{
    return FindEntryProblem(m_quantity.GetWindowText());
}

std::vector<CRect> COrderForm::GetPlaces(const CWnd& window, std::initializer_list<int> controls) const
{
    std::vector<CRect> places;
    for (const int id : controls) {
        const CWnd* control = GetDlgItem(id);
        if (!control || !control->IsWindowVisible() || (id == Account && m_helper.GetAccounts().size() < 2))
            continue;
        CRect& place = places.emplace_back(control->GetWindowRect());
        window.ScreenToClient(&place);
    }
    return places;
}

bool COrderForm::TakeTypedCode(const MSG& message)
{
    const auto key = static_cast<UINT>(message.wParam);
    const bool isComposed = message.message == WM_IME_STARTCOMPOSITION;
    const bool isOfCode =
        isComposed || (message.message == WM_CHAR && (key > 0x7F || std::isalnum(static_cast<int>(key))));
    const CWnd* target = FromHandle(message.hwnd);
    if (!isOfCode || !target || !IsWindowVisible())
        return false;
    const auto* list = dynamic_cast<const CComboBox*>(target);
    // A closed list of this form gets no characters: the first letter of "FITX" would choose FOK.
    const bool choosesTerm = list && (list->GetDroppedState() || !IsChild(list));
    // Tables of orders have no use for typed characters, so these may begin a symbol code.
    const bool isReport = dynamic_cast<const CXTPReportControl*>(target) != nullptr;
    if (list ? choosesTerm && list->FindString(-1, ToUtf8(static_cast<char32_t>(key))) >= 0
             : !isReport && (target->SendMessage(WM_GETDLGCODE) & DLGC_WANTCHARS))
        return false;
    // The first of several characters has moved the focus already. Moving it again would select the text, and the next
    // character would replace the first.
    if (!GetDlgItem(Symbol)->HasFocus())
        GotoDlgCtrl(GetDlgItem(Symbol));
    if (CWnd* field = GetFocus(); field && IsChild(field) && !isComposed)
        field->SendMessage(WM_CHAR, message.wParam, message.lParam);
    return true;
}

// IsHeldCommandKey: true for a key that is still held down from another field or a closed window. It must not act again
// here.
bool COrderForm::IsHeldCommandKey(const MSG& message)
{
    constexpr WPARAM commands[] = {VK_RETURN, VK_TAB, VK_ESCAPE};
    const bool isCommand = message.message == WM_SYSKEYDOWN
                           || (message.message == WM_KEYDOWN && std::ranges::count(commands, message.wParam) > 0);
    return isCommand && (HIWORD(message.lParam) & KF_REPEAT);
}

// Handles Enter before the dialog that contains this form does.
BOOL COrderForm::PreTranslateMessage(MSG* message)
{
    if (IsHeldCommandKey(*message))
        return TRUE;
    const CWnd* control = FromHandle(message->hwnd);
    if (message->message != WM_KEYDOWN || message->wParam != VK_RETURN || !control)
        return CDialog::PreTranslateMessage(message);
    if (control->SendMessage(WM_GETDLGCODE, VK_RETURN) & (DLGC_WANTALLKEYS | DLGC_UNDEFPUSHBUTTON))
        return CDialog::PreTranslateMessage(message);
    OnEnter(control->GetDlgCtrlID());
    return TRUE;
}

void COrderForm::ShowDraft()
{
    using Words = CTradeFormatUtil;
    const COrder& order = m_draft.GetOrder();
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg)
        ShowName(leg);
    ShowChoices(TradeType, m_draft.GetTradeTypes(), order.tradeType, Words::FormatTTString);
    ShowChoices(Credit, m_draft.GetOrderTypes(), order.orderType, [](int type) { return Words::FormatOTString(type); });
    ShowChoices(Offset, m_draft.GetOffsets(), order.offset, Words::GetOffserString);
    ShowChoices(Condition, m_draft.GetConditions(), order.cond,
                [](int condition) { return Words::GetCondString(static_cast<char>(condition)); });
    // A text that is no valid number stays in the field, so that the user can correct it. The draft then has no
    // quantity.
    if (const auto units = m_draft.GetUnits(); units != ReadUnits())
        ShowText(Quantity, units ? std::to_string(*units) : "");
    // Foreign stocks are ordered in lots or in shares. Without a product, the unit is not known.
    const bool hasUnit = order.dealType != NyT_DEAL::SubBrokerage || !order.prodId.empty();
    ShowText(Unit, hasUnit ? Words::GetVolUnitTypeString(order) : CString());
}

bool COrderForm::HasAccount() const
{
    return !m_draft.GetOrder().accountId.empty() && m_helper.GetAccount();
}

void COrderForm::Edited()
{
    OnEdited();
    ShowDraft();
}

bool COrderForm::IsCodeTyped(int leg) const
{
    return GetDlgItemText(OfLeg(Symbol, leg)) != NyDGetTradeID(m_draft.GetProduct(leg));
}

bool COrderForm::EnterCode(int leg)
{
    const SharedAttr symbol = COrderDraft::FindSymbol(GetDlgItemText(OfLeg(Symbol, leg)));
    if (!symbol || !m_draft.Takes(*symbol) || COrderUtil::HasEnded(symbol->id))
        return false;
    m_draft.SetSymbol(leg, symbol);
    // the typed code is that of a spread, which sets both legs
    if (COrderDraft::DealTypeOf(*symbol) == NyT_DEAL::FuturesCombination)
        ShowSymbols();
    ShowText(OfLeg(Symbol, leg), NyDGetTradeID(m_draft.GetProduct(leg)));
    Edited();
    return true;
}

void COrderForm::ShowSymbols()
{
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg)
        ShowText(OfLeg(Symbol, leg), NyDGetTradeID(m_draft.GetProduct(leg)));
}

void COrderForm::DropNumbers()
{
    ShowText(Quantity, "");
}

void COrderForm::ShowChoices(int id, const std::vector<int>& codes, int chosen, CString (*wordFor)(int))
{
    auto* box = GetDlgItemAs<CComboBox>(id);
    if (!box)
        return;
    const auto codeAt = [&](int item) { return static_cast<int>(box->GetItemData(item)); };
    if (!std::ranges::equal(std::views::iota(0, box->GetCount()), codes, {}, codeAt)) {
        box->ResetContent();
        for (const int code : codes)
            box->AddString(wordFor(code), code);
    }
    box->SetCurSel(box->FindItemData(chosen));
    EnableDlgItem(id, codes.size() > 1);
}

void COrderForm::ShowText(int id, cstr text)
{
    const ScopedValue showing(m_isShowing, true);
    if (GetDlgItemText(id) == text)
        return;
    SetDlgItemText(id, text);
    if (auto* field = GetDlgItemAs<CEdit>(id); field && field->HasFocus())
        field->SetSel(0, -1);  // selects the new text, so that typing replaces it
}

int COrderForm::GetChosenCode(int id) const
{
    const CComboBox& box = *GetDlgItemAs<CComboBox>(id);
    return static_cast<int>(box.GetItemData(box.GetCurSel()));
}

void COrderForm::RejectEntry(int id)
{
    if (auto* field = GetDlgItemAs<CFocusEdit>(id))
        return field->Refuse();
    GotoDlgCtrl(GetDlgItem(id));
    Beep();
}

BOOL COrderForm::OnInitDialog()
{
    CDialog::OnInitDialog();
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg)
        m_symbols[leg].SetCueBanner(LoadString(IDS_SYMBOL_HINT));
    // A code can be typed on each button but those of the side. Without a caret there, its first key would not pass
    // through the input method, but the rest would.
    for (const HWND child : GetChildren()) {
        if (auto* button = FromHandleAs<CButton>(child); button && !EntryPath::IsSide(button->GetDlgCtrlID()))
            button->SetInputCaret({});
    }
    m_tips.Create(this);
    m_tips.AddTool(GetDlgItem(Search), LoadString(IDS_SEARCH_TIP));
    ShowAccounts();
    return TRUE;
}

void COrderForm::DoDataExchange(CDataExchange* exchange)
{
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg)
        DDX_Control(exchange, OfLeg(Symbol, leg), m_symbols[leg]);
    DDX_Control(exchange, Quantity, m_quantity);
}

void COrderForm::OnAccountChosen()
{
    const int item = GetDlgItemAs<CComboBox>(Account)->GetCurSel();
    if (item < 0)
        return;
    m_helper.ChooseAccount(CString(m_listedAccounts[item]));
    Edited();
    OnAccountChanged();
}

void COrderForm::OnSymbolTyped()
{
    if (!m_isShowing)
        Edited();
}

void COrderForm::OnSearch()
{
    const COrder order = m_draft.GetOrder();
    const auto [side, side2] = order.GetLegSides();
    SymbolChoice first{.id = order.prodId, .side = side}, second{.id = order.prodId2, .side = side2};
    if (IsCodeTyped(0)) {
        const SharedAttr typed = COrderDraft::FindSymbol(GetDlgItemText(Symbol));
        // Lets the user search for the beginning of a code or name.
        first.id = typed ? typed->id : Trimmed(GetDlgItemText(Symbol));
    }
    const HWND self = m_hWnd;
    if (CDealMgr::SymbolDlgSearch(this, order.dealType, first, second) != IDOK || !IsWindow(self))
        return;
    m_draft.SetSymbol(0, NyDGetBaseAttr(first.id));
    if (order.HasTwoLegs()) {
        const bool isSpread = order.dealType == NyT_DEAL::FuturesCombination;
        m_draft.SetSymbol(1, NyDGetBaseAttr(second.id));
        m_draft.SetSide(0, isSpread ? second.side : first.side);
        m_draft.SetSide(1, isSpread ? static_cast<char>(NyT_BS::None) : second.side);
    }
    ShowSymbols();
    Edited();
    OnSearched();
}

void COrderForm::OnTermChosen(UINT id)
{
    const int code = GetChosenCode(id);
    switch (id) {
    case TradeType:
        m_draft.SetTradeType(code);
        ShowText(Price, "");  // clears the price, which was for the former kind of trade
        break;
    case Credit: m_draft.SetOrderType(code); break;
    case Offset: m_draft.SetOffset(code); break;
    default: m_draft.SetCondition(code); break;
    }
    Edited();
}

void COrderForm::OnQuantityTyped()
{
    if (m_isShowing)
        return;
    m_draft.SetUnits(ReadUnits());
    Edited();
}

void COrderForm::OnQuantityStep(NMUPDOWN* step, LRESULT* isHandled)
{
    *isHandled = TRUE;
    m_draft.StepUnits(step->iDelta);
    Edited();
}

std::optional<int> COrderForm::ReadUnits() const
{
    const auto typed = ReadTypedNumber(m_quantity.GetWindowText());
    return typed ? std::optional(static_cast<int>(*typed)) : std::nullopt;
}

// ShowName: shows the name of a product while its code is being typed. Products that this form does not take get no
// name, because the quotes are still those of the previous one.
void COrderForm::ShowName(int leg)
{
    const SharedAttr symbol = COrderDraft::FindSymbol(GetDlgItemText(OfLeg(Symbol, leg)));
    ShowText(OfLeg(Name, leg), symbol && m_draft.Takes(*symbol) ? symbol->name : CString());
}

void COrderForm::ShowAccounts()
{
    const std::optional<AccInfo> chosen = m_helper.GetAccount();
    m_draft.SetAccount(m_helper.GetTSID(), chosen ? &*chosen : nullptr);
    auto* box = GetDlgItemAs<CComboBox>(Account);
    if (!box)
        return;
    int chosenItem = -1;
    std::vector<CString> texts;
    m_listedAccounts.clear();
    for (const AccInfo& account : m_helper.GetAccounts()) {
        if (chosen && chosen->accountId == account.accountId)
            chosenItem = static_cast<int>(texts.size());
        m_listedAccounts.push_back(account.accountId);
        texts.push_back(account.displayText.empty() ? account.accountId : account.displayText);
    }
    const auto textAt = [&](int item) { return box->GetLBText(item); };
    if (!std::ranges::equal(std::views::iota(0, box->GetCount()), texts, {}, textAt)) {
        box->ResetContent();
        for (cstr text : texts)
            box->AddString(text);
    }
    box->SetCurSel(chosenItem);
    EnableDlgItem(Account, !m_listedAccounts.empty());
    ShowDraft();
}
