#include "ui/trade/bars/QuickBar.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/search/SymbolChoice.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/MenuTracker.h"
#include "platform/resources/Resources.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

constexpr UINT IDS_SHARES = 45600;   // 選擇股票
constexpr UINT IDS_FUTURES = 45601;  // 選擇期貨
constexpr UINT IDS_OPTIONS = 45602;  // 選擇選擇權

constexpr UINT IDD_QUICK_SHARES = 30340, IDD_QUICK_FUTURES = 30341, IDD_QUICK_OPTIONS = 30342;

template <int tradeType>
struct CQuickBarOf : CQuickBarBase4 {
    CQuickBarOf()
        : CQuickBarBase4(tradeType)
    {
    }
};

const MadeByName<CQuickBarOf<NyT_TT::WholeLots>> sharesByName{"CQuickBarStock4"};
const MadeByName<CQuickBarOf<NyT_TT::Futures>> futuresByName{"CQuickBarFuture4"};
const MadeByName<CQuickBarOf<NyT_TT::Options>> optionsByName{"CQuickBarOption4"};

constexpr int templatePixels = 15;

int PixelsOf(int fontSize)
{
    constexpr std::array pixels{16, templatePixels, 13, 12};
    return fontSize >= 0 && fontSize < std::ssize(pixels) ? pixels[fontSize] : templatePixels;
}

int SideBarPercent(bool hasTouchOrders)
{
    return hasTouchOrders ? 25 : 30;
}

}  // namespace

const MessageMap CQuickBarBase4::s_messages{
    &COrderForm::s_messages,
    {
        {Command{FirstQuickQuantity, LastQuickQuantity}, &CQuickBarBase4::OnQuickQuantity},
        {Command{ToggleSideBar}, &CQuickBarBase4::OnToggleSideBar},
        {ControlEvent{CBN_CLOSEUP, Account, Condition}, &CQuickBarBase4::OnListClosed},
        {Notification{UDN_DELTAPOS, QuantityStep}, &CQuickBarBase4::OnQuantityArrow},
    }};

CQuickBarBase4::CQuickBarBase4(int tradeType)
    : COrderForm(tradeType)
{
}

BOOL CQuickBarBase4::CtxCreate(UINT contextId, CWnd* parent)
{
    if (!Create(contextId, parent))
        return FALSE;
    SetDlgCtrlID(static_cast<int>(contextId));
    m_helper.EnableDeal({}, DealMgr()->TradeConnState() == ConnState::In);
    return TRUE;
}

void CQuickBarBase4::Clear()
{
    m_draft.Clear();
    DropNumbers();
    ShowSymbols();
    ShowDraft();
}

BOOL CQuickBarBase4::GetAccount(AccInfo* account) const
{
    const std::optional<AccInfo> chosen = m_helper.GetAccount();
    if (chosen)
        *account = *chosen;
    return chosen.has_value();
}

BOOL CQuickBarBase4::FillOrder(COrder* order)
{
    const COrder& own = m_draft.GetOrder();
    const SharedAttr wanted = COrderDraft::FindSymbol(order->prodId.empty() ? own.prodId : order->prodId);
    if (!HasAccount() || !wanted || wanted->id != own.prodId || IsCodeTyped(0))
        return FALSE;
    if (!own.CheckVolValid()) {
        RejectEntry(Quantity);
        return FALSE;
    }
    order->dealType = own.dealType;
    order->tradeType = own.tradeType;
    order->prodId = own.prodId;
    order->prodName = own.prodName;
    order->serviceId = own.serviceId;
    order->accountId = own.accountId;
    order->accountText = own.accountText;
    order->vol = own.vol;
    order->orderType = own.orderType;
    order->offset = own.offset;
    order->cond = own.cond;
    return TRUE;
}

BOOL CQuickBarBase4::AcceptSymbol(cstr id, int& dealType) const
{
    const SharedAttr symbol = COrderDraft::FindSymbol(id);
    UINT contextId = 0;
    if (!symbol || !QTBarCtxHelper::GetQTBarCtx4(COrderDraft::DealTypeOf(*symbol), contextId))
        return FALSE;
    dealType = COrderDraft::DealTypeOf(*symbol);
    return TRUE;
}

CString CQuickBarBase4::GetSymbol(int& dealType) const
{
    const CString typed = GetDlgItemText(Symbol);
    dealType = m_draft.GetOrder().dealType;
    return AcceptSymbol(typed, dealType) ? COrderDraft::FindSymbol(typed)->id : CString();
}

void CQuickBarBase4::SetSymbol(cstr id)
{
    m_draft.SetSymbol(0, COrderDraft::FindSymbol(id));
    ShowSymbols();
    ShowDraft();
}

bool CQuickBarBase4::DropEntry()
{
    const bool isCode = IsCodeTyped(0);
    const bool isNumber = !GetQuantityProblem().empty();
    DropCode();
    if (isNumber)
        DropNumbers();
    return isCode || isNumber;
}

void CQuickBarBase4::DropCode()
{
    ShowSymbols();
    ShowDraft();
}

bool CQuickBarBase4::TakeCode()
{
    int dealType = 0;
    if (!IsCodeTyped(0) || GetSymbol(dealType).empty())
        return false;
    // EnterCode refuses a product of another kind, such as a future on the page for shares. The parent then changes to
    // the page for that kind, because it is told SymbolChosen.
    EnterCode(0);
    TellParent(WM_QUICK_CHOICE, SymbolChosen);
    return true;
}

CQuickBarBase4::Choices CQuickBarBase4::SaveChoices() const
{
    const COrder& order = m_draft.GetOrder();
    return {m_draft.GetUnits().value_or(0), order.offset, order.cond, order.tradeType, order.orderType};
}

// Selects the stored choices. choices.tradeType is ignored, because the user could not see or change it on this page.
void CQuickBarBase4::RestoreChoices(const Choices& choices)
{
    if (choices.volume > 0)
        m_draft.SetUnits(choices.volume);
    m_draft.SetOffset(choices.offset);
    m_draft.SetCondition(choices.condition);
    m_draft.SetOrderType(choices.orderType);
    ShowDraft();
}

void CQuickBarBase4::SetVolArray(const CUIntArray& volumes)
{
    m_volumes = volumes;
    ShowDraft();
}

void CQuickBarBase4::OnDigitKey(int digit)
{
    if (digit < 1 || digit > m_volumes.GetSize())
        return;
    m_draft.SetUnits(static_cast<int>(m_volumes[digit - 1]));
    ShowDraft();
}

int CQuickBarBase4::GetShowReportWidth(int fontSize, bool hasTouchOrders) const
{
    return m_templateWidth * PixelsOf(fontSize) / templatePixels * 100 / (100 - SideBarPercent(hasTouchOrders)) + 1;
}

void CQuickBarBase4::ChangeFontAndShowHide(bool showsSideBar, int fontSize, bool hasTouchOrders)
{
    const int pixels = PixelsOf(fontSize);
    const auto scaled = [&](int length) { return length * pixels / templatePixels; };
    // If the page is smaller than its template, the font is one pixel smaller still, because the arrows of drop-down
    // lists do not shrink.
    const CFont font(FACE_INTERFACE, pixels - (pixels < templatePixels));
    for (const auto& [id, place] : m_templatePlaces) {
        GetDlgItem(id)->SetFont(&font);
        GetDlgItem(id)->MoveWindow({scaled(place.left), scaled(place.top), scaled(place.right), scaled(place.bottom)});
    }
    CRect rest = GetClientRect();
    m_quote.MoveWindow(TakeRight(rest, rest.Width() * SideBarPercent(hasTouchOrders) / 100));
    ShowDlgItem(AboveSideBar, showsSideBar);
}

// LeaveKeysToLadder: keeps buttons from taking the focus when they are clicked. Otherwise the ladder would no longer
// get the keys.
void CQuickBarBase4::LeaveKeysToLadder(bool doKeysOrder)
{
    for (const HWND child : GetChildren()) {
        if (auto* button = FromHandleAs<CButton>(child))
            button->SetNoFocus(doKeysOrder);
    }
}

void CQuickBarBase4::OnEnter(int controlId)
{
    if (controlId != Symbol)
        return TellParent(WM_QUICK_FOCUS);
    int dealType = 0;
    if (GetSymbol(dealType).empty())
        return RejectEntry(Symbol);
    EnterCode(0);
    GotoDlgCtrl(GetDlgItem(Symbol));  // selects the code, so that typing replaces it
    TellParent(WM_QUICK_CHOICE, SymbolChosen);
}

// Lets the user search for a product. He must first choose its kind, because the ladder can show all kinds.
void CQuickBarBase4::OnSearch()
{
    constexpr std::pair<UINT, int> kinds[] = {
        {IDS_SHARES, NyT_DEAL::Securities}, {IDS_FUTURES, NyT_DEAL::Futures}, {IDS_OPTIONS, NyT_DEAL::Options}};
    CMenu menu;
    for (const auto& [textId, dealType] : kinds)
        menu.AppendMenu(dealType == m_draft.GetOrder().dealType ? MF_CHECKED : MF_STRING, textId, LoadString(textId));
    const HWND self = m_hWnd;
    const CRect button = GetDlgItem(Search)->GetWindowRect();
    const CPoint corner(button.left, button.bottom);
    const MenuOutcome outcome =
        CMenuTracker({.anchor = {corner, CSize()}, .flags = TPM_NONOTIFY, .owner = self}).Track(menu);
    if (!IsWindow(self))
        return;
    const auto kind = std::ranges::find(kinds, outcome.command, &std::pair<UINT, int>::first);
    if (kind == std::end(kinds)) {
        DropCode();
        // The click that closes the menu does not reach the control below it. If that is a text field, it gets the
        // focus here.
        const bool isPressed = outcome.kind == MenuOutcome::Kind::PressedOutside;
        CWnd* pressed = isPressed ? WindowFromPoint(outcome.pointer) : nullptr;
        const bool isField = pressed && IsChild(pressed) && (pressed->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL);
        return isField ? GotoDlgCtrl(pressed) : TellParent(WM_QUICK_FOCUS);
    }
    const bool isOfKind = kind->second == m_draft.GetOrder().dealType;
    SymbolChoice found{.id = isOfKind ? m_draft.GetProduct(0) : CString()}, none;
    if (found.id.empty() && !COrderDraft::FindSymbol(GetDlgItemText(Symbol)))
        found.id = Trimmed(GetDlgItemText(Symbol));  // lets the user search for the beginning of a code or name
    DropCode();
    if (CDealMgr::SymbolDlgSearch(this, kind->second, found, none) != IDOK || !IsWindow(self))
        return;
    SetDlgItemText(Symbol, found.id);
    OnEnter(Symbol);
}

void CQuickBarBase4::ShowDraft()
{
    COrderForm::ShowDraft();
    for (int id = FirstQuickQuantity; id <= LastQuickQuantity; ++id) {
        const int index = id - FirstQuickQuantity;
        const int volume = index < m_volumes.GetSize() ? static_cast<int>(m_volumes[index]) : 0;
        ShowText(id, std::to_string(volume));
        ShowDlgItem(id, volume > 0);
        CheckDlgButton(id, volume == m_draft.GetUnits());
    }
    // The name is that of the order's product. The ladder does not show the product whose code is being typed yet.
    ShowText(Name, m_draft.GetOrder().prodName);
    m_quote.Follow(m_draft.GetOrder());
}

BOOL CQuickBarBase4::OnInitDialog()
{
    COrderForm::OnInitDialog();
    m_templateWidth = GetClientRect().Width();
    for (const HWND child : GetChildren())
        m_templatePlaces[FromHandle(child)->GetDlgCtrlID()] = FromHandle(child)->GetRectInParent();
    return TRUE;
}

void CQuickBarBase4::DoDataExchange(CDataExchange* exchange)
{
    COrderForm::DoDataExchange(exchange);
    DDX_Control(exchange, AboveSideBar, m_quote);
}

void CQuickBarBase4::OnQuickQuantity(UINT id)
{
    OnDigitKey(static_cast<int>(id) - FirstQuickQuantity + 1);
    TellParent(WM_QUICK_FOCUS);
}

// Gives the focus back to the ladder. Otherwise the next keys would change the choice in the list, instead of sending
// an order.
void CQuickBarBase4::OnListClosed(UINT id)
{
    if (GetDlgItem(id)->HasFocus())
        TellParent(WM_QUICK_FOCUS);
}

// After a click on an arrow, the ladder gets the focus. After an arrow key, the focus stays in the field, because the
// user is typing there.
void CQuickBarBase4::OnQuantityArrow(NMUPDOWN* step, LRESULT* isHandled)
{
    OnQuantityStep(step, isHandled);
    if (GetDlgItem(QuantityStep)->HasCapture())
        TellParent(WM_QUICK_FOCUS);
}

void CQuickBarBase4::TellParent(UINT message, WPARAM wParam, LPARAM lParam) const
{
    ::SendMessage(HandleOf(GetParent()), message, wParam, lParam);
}

const CRuntimeClass* QTBarCtxHelper::GetQTBarCtx4(int dealType, UINT& contextId)
{
    switch (dealType) {
    case NyT_DEAL::Securities: contextId = IDD_QUICK_SHARES; return &sharesByName;
    case NyT_DEAL::Futures: contextId = IDD_QUICK_FUTURES; return &futuresByName;
    case NyT_DEAL::Options: contextId = IDD_QUICK_OPTIONS; return &optionsByName;
    default: return nullptr;
    }
}
