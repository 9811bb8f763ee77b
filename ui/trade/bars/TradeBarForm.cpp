#include "ui/trade/bars/TradeBarForm.h"

#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeColor.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/Static.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/windows/KeptFocus.h"
#include "platform/windows/SeenPicture.h"
#include "ui/trade/OrderGate.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/FormControls.h"
#include "ui/trade/bars/Handover.h"

using namespace FormControl;
using Words = CTradeFormatUtil;

namespace {

constexpr UINT IDS_LIMIT_PRICE = 59582;        // 限價
constexpr UINT IDS_UNKNOWN_SYMBOL = 37005;     // 商品代碼錯誤
constexpr UINT IDS_NO_QUANTITY = 37460;        // 請填入委託數量
constexpr UINT IDS_SEND = 45632;               // 下單
constexpr UINT IDS_SEND_SIDE = 45633;          // %s下單
constexpr UINT IDS_SENDING = 45634;            // 委託處理中...
constexpr UINT IDS_ACCEPTED = 45635;           // 委託成功 %s：%s
constexpr UINT IDS_WAITS_FOR_OPENING = 45645;  // 預約單 %s：%s
constexpr UINT IDS_REFUSED = 45636;            // 委託失敗：%s
constexpr UINT IDS_PRICE_OF_SUM = 45637;       // 價格(一＋二)
constexpr UINT IDS_PRICE_OF_GAP = 45638;       // 價格(二－一)
constexpr UINT IDS_OTHER_REFUSED = 45950;      // %s 委託失敗：%s
constexpr UINT IDS_NOT_FOLLOWED = 45951;       // 輸入中的委託保留，未換為 %s
constexpr UINT IDS_BESIDE_EARLIER = 45955;     // %s，前一筆%s
constexpr UINT IDS_NOT_SENT = 45956;           // 本次並未送出
constexpr UINT IDS_UNANSWERED = 45957;         // 委託尚未回覆
constexpr UINT IDS_ASK_LOTS = 45958;           // 前一筆數量以股計 ...
constexpr UINT IDS_SAFETY_SETTINGS = 62650;    // 下單保險設定

constexpr UINT_PTR restTimer = 1, answerTimer = 2;
constexpr std::chrono::milliseconds rest{500}, restAfterWait{2000};  // who has waited long clicks on
constexpr int depthCellWidth = 100;
constexpr int tintPercent = 55;  // of the ground of a side: a whole form of it would be loud

std::optional<ButtonColors> FaceOf(char side)
{
    const Theme& theme = GetTheme();
    if (side == NyT_BS::None)
        return std::nullopt;
    return side == NyT_BS::Buy ? ButtonColors{theme.limitUp, theme.limitInk} : ButtonColors{theme.sell, theme.ground};
}

int GroundOf(char side)
{
    using namespace ColorIndexVelt;
    return side == NyT_BS::Buy ? BuyGround : side == NyT_BS::Sell ? SellGround : Ground;
}

CString PriceTypeWord(int priceType)
{
    return priceType == NyT_PT::Limit ? LoadString(IDS_LIMIT_PRICE) : Words::FormatPrice({.priceType = priceType});
}

int LeastWidth(const CWnd& control, int designed)
{
    constexpr int besideText = 8, besideListText = 34, percentOfNumber = 70;
    const CFont& font = *control.GetFont();
    if (const auto* list = dynamic_cast<const CComboBox*>(&control)) {
        int widest = 0;
        for (int index = 0; index < list->GetCount(); ++index)
            widest = std::max(widest, font.GetTextWidth(list->GetLBText(index)));
        return widest + besideListText;
    }
    return dynamic_cast<const CButton*>(&control) ? font.GetTextWidth(control.GetWindowText()) + besideText
           : dynamic_cast<const CEdit*>(&control) ? designed * percentOfNumber / 100
                                                  : designed;
}

bool HasSameSymbols(const COrder& first, const COrder& second)
{
    return EqualsNoCase(first.prodId, second.prodId) && EqualsNoCase(first.prodId2, second.prodId2);
}

// 0 for keys that no number begins with.
char NumberCharOf(WPARAM key)
{
    const WPARAM digit = key >= VK_NUMPAD0 && key <= VK_NUMPAD9 ? key - VK_NUMPAD0 + '0' : key;
    return digit >= '0' && digit <= '9'                ? static_cast<char>(digit)
           : key == VK_SUBTRACT || key == VK_OEM_MINUS ? '-'
           : key == VK_DECIMAL || key == VK_OEM_PERIOD ? '.'
                                                       : '\0';
}

bool IsSideButton(int id)
{
    return id == Buy || id == Sell || id == OfLeg(Buy, 1) || id == OfLeg(Sell, 1);
}

bool IsNumberField(int id)
{
    return id == Price || id == Quantity;
}

bool IsAllChosen(const CWnd* control)
{
    const auto* field = dynamic_cast<const CEdit*>(control);
    int start = 0, end = 0;
    if (field)
        field->GetSel(start, end);
    return field && end - start == field->GetWindowTextLength();
}

bool IsListOfTerms(int id)
{
    return (id >= TradeType && id <= Condition) || id == PriceType;
}

int ControlOf(ORDER_CHECK_ERROR error)
{
    switch (error) {
    case ORDER_NO_PRICE:
    case ORDER_OFF_GRID:
    case ORDER_WRONG_SIGN:
    case ORDER_OUTSIDE_LIMITS: return Price;
    case ORDER_BAD_QUANTITY:
    case ORDER_BROKEN_UNIT: return Quantity;
    case ORDER_BAD_CONDITION: return Condition;
    default: return Symbol;
    }
}

}  // namespace

const MessageMap CTradeBarForm::s_messages{
    &COrderForm::s_messages,
    {
        {WM_SIZE, &CTradeBarForm::OnSize},
        {WM_LBUTTONDOWN, &CTradeBarForm::OnPress},
        {WM_LBUTTONDBLCLK, &CTradeBarForm::OnPress},
        {Command{Buy, Sell}, &CTradeBarForm::OnSideChosen},
        {Command{OfLeg(Buy, 1), OfLeg(Sell, 1)}, &CTradeBarForm::OnSideChosen},
        {ControlEvent{CBN_SELCHANGE, PriceType}, &CTradeBarForm::OnPriceTypeChosen},
        {ControlEvent{EN_CHANGE, Price}, &CTradeBarForm::OnPriceTyped},
        {Notification{UDN_DELTAPOS, PriceStep}, &CTradeBarForm::OnPriceStep},
        {Notification{CQuoteStrip::QSN_PICKED, QuoteLine, DepthLine}, &CTradeBarForm::OnPricePicked},
        {ControlEvent{CQuoteStrip::QSN_CHANGED, QuoteLine}, &CTradeBarForm::ShowAmount},
        {Command{Send}, &CTradeBarForm::OnSend},
        {Command{HandOver}, &CTradeBarForm::OnHandOver},
        {Command{ClearAll}, &CTradeBarForm::OnClear},
        {WM_ORDERS_LOOKED_UP, &CTradeBarForm::OnOrdersLookedUp},
        {WM_TRADE_NOTICE, &CTradeBarForm::OnTradeNotice},
        {WM_QUOTE_EVENT, &CTradeBarForm::OnQuoteEvent},
        {WM_TIMER, &CTradeBarForm::OnTimer},
        {WM_SYSCOLORCHANGE, &CTradeBarForm::ShowDraft},
    }};

CTradeBarForm::CTradeBarForm(int tradeType)
    : COrderForm(tradeType)
    , m_depth(DepthCellsOf, depthCellWidth)
    , m_handover(std::make_shared<CHandover>())
{
}

void CTradeBarForm::AddDepthLine()
{
    const CRect client = GetClientRect();
    const int edge = client.bottom - GetDlgItemRect(Send).bottom;
    const CRect line(edge, client.bottom, client.right - edge, client.bottom + Measure::row);
    m_depth.Create(WS_VISIBLE, line, this, DepthLine);
    m_depth.Follow(m_draft.GetOrder());
    m_designed[m_depth.m_hWnd] = line;
    SetWindowPos(nullptr, 0, 0, client.Width(), line.bottom + edge, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void CTradeBarForm::EnableHandOver()
{
    if (CWnd* button = GetDlgItem(HandOver))
        button->ShowWindow(SW_SHOWNA);
    FitButtons();
}

int CTradeBarForm::GetLeastHeight() const
{
    constexpr int usualGap = 8, leastGap = 2;
    return m_designedHeight * (Measure::control + leastGap) / (Measure::control + usualGap);
}

CTradeBarForm::Notice CTradeBarForm::GetNotice() const
{
    const COrder& order = m_draft.GetOrder();
    if (m_handover->IsInDoubt(order))
        return {COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED), true};
    if (m_helper.CanDeal() && m_helper.GetAccounts().empty())
        return {GetAccountProblem(), true};
    const bool isReady = order.bs != NyT_BS::None || IsBeingEntered();
    const bool hasPageGoneOn = isReady && !m_pageOrder.prodId.empty() && !HasSameSymbols(m_pageOrder, order);
    const CString problem = !m_problem.empty() ? m_problem
                            : hasPageGoneOn && !m_handover->IsUnderWay(order)
                                ? Format(LoadString(IDS_NOT_FOLLOWED), m_pageOrder.FormatSymbolString())
                                : CString();
    if (!problem.empty() && !m_notice.text.empty())
        return {Format(LoadString(IDS_BESIDE_EARLIER), problem, m_notice.text), true};
    if (!problem.empty())
        return {problem, true};
    if (!m_notice.text.empty())
        return m_notice;
    return m_handover->IsAnyUnderWay() ? Notice{LoadString(IDS_SENDING)} : Notice();
}

void CTradeBarForm::EnterSymbol(cstr code)
{
    Clear();
    SetDlgItemText(Symbol, code);
    OnEnter(Symbol);
}

BOOL CTradeBarForm::SetOrder(const COrder& order)
{
    if (std::ranges::count(m_draft.GetTradeTypes(), order.GetTradeType()) == 0)
        return FALSE;
    if (!order.accountId.empty())
        m_helper.BorrowAccount(order.accountId);  // first: the credit types depend on it
    else if (order.prodId != m_borrowedFor.product
             || (order.bs != NyT_BS::None && order.GetNetSide() == COrderUtil::Opposite(m_borrowedFor.bs)))
        m_helper.ReturnAccount();
    const bool isOnlySymbol = IsMereSymbol(order);
    const bool isByUser = CSeenPicture::GetPressTime() != CSeenPicture::Time::max();
    if (isOnlySymbol && !HasSameSymbols(order, m_draft.GetOrder()))
        m_turnedAt = isByUser ? Clock::time_point() : Clock::now();
    m_draft.Load(order);
    if (!order.accountId.empty())
        m_borrowedFor = {m_draft.GetProduct(0), GetBS()};
    ShowGiven();
    m_isMereSymbol = isOnlySymbol;
    if (IsWindowVisible() && !isOnlySymbol) {
        m_refusedAt = {};  // what is typed now belongs to this order
        const bool lacksPrice = m_draft.HasOwnPrice() && !m_draft.GetPrice();
        GotoDlgCtrl(GetDlgItem(m_draft.GetProduct(0).empty() ? Symbol : lacksPrice ? Price : Quantity));
        m_nextNumber = Quantity;
    }
    return TRUE;
}

COrder CTradeBarForm::GetBegunOrder()
{
    TakeQuantityForPrice();  // he has left it
    return m_isMereSymbol ? COrder() : GetOrder();
}

void CTradeBarForm::AwaitNoQuantity()
{
    m_nextNumber = Symbol;
}

void CTradeBarForm::Clear()
{
    m_draft.Clear();
    ShowGiven();
}

bool CTradeBarForm::GivesWayTo(const COrder& order, bool isByItself)
{
    const bool isOther = !HasSameSymbols(order, m_draft.GetOrder()), isBegun = IsBeingEntered();
    const bool isReady = isBegun || (isByItself && GetBS() != NyT_BS::None);
    const bool isKept = isReady || (isByItself && KeepsFocus(*this));
    m_pageOrder = isOther && isKept ? order : COrder();
    m_isHeldByCursor = isOther && isKept && !isReady;
    if (!isOther && !isByItself)  // its code may have been entered there, as the beginning of the next order
        m_refusedProduct.clear();
    if (isOther && isBegun && !isByItself)
        SetNotice({});
    SendControlEvent(FN_NOTICE);
    return isOther && !isKept;
}

// What has gone must not stand ready when its tab comes to the front again. Where the page shows another kind of
// symbol, the form's own stays, without its terms.
void CTradeBarForm::FollowBehind(const COrder& pageOrder, bool isByItself)
{
    if ((isByItself && GetBS() != NyT_BS::None) || !GivesWayTo(pageOrder))
        return;
    const COrder own = m_draft.GetOrder();
    const COrder& next = pageOrder.dealType == own.dealType ? pageOrder : own;
    Clear();
    m_draft.SetTradeType(own.tradeType);
    m_draft.SetSide(0, NyT_BS::None);
    m_draft.SetSymbol(0, COrderDraft::FindSymbol(next.prodId));
    m_draft.SetSymbol(1, COrderDraft::FindSymbol(next.prodId2));
    ShowGiven();
}

void CTradeBarForm::ShowGiven()
{
    m_given = m_draft.GetOrder();
    m_pageOrder = {};
    m_refusedProduct.clear();
    m_numberLedTo = 0;
    m_nextNumber = 0;
    m_unitsBefore.reset();
    DropNumbers();
    ShowSymbols();
    Edited();
    m_isMereSymbol = true;
}

// The account is none of the order's terms: it stays for the next one. Without a symbol there is nothing to keep but
// the beginning of one.
bool CTradeBarForm::IsBeingEntered() const
{
    if (m_draft.GetProduct(0).empty())
        return GetDlgItem(Symbol)->HasFocus() && !GetDlgItemText(Symbol).empty();
    COrder given = m_given;
    given.accountId = m_draft.GetOrder().accountId;
    return !HasSameTerms(given, m_draft.GetOrder());
}

BOOL CTradeBarForm::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDBLCLK && message->hwnd == HandleOf(GetDlgItem(Send)))
        return TRUE;
    const bool isPress = message->message == WM_LBUTTONDOWN;
    const bool isTab = message->message == WM_KEYDOWN && message->wParam == VK_TAB;
    CWnd* const quantity = GetDlgItem(Quantity);
    if (quantity->HasFocus() && !m_refusedProduct.empty() && !m_unitsBefore
        && (isTab || (isPress && message->hwnd != quantity->m_hWnd)) && BeginNextOrder(Quantity)) {  // as Enter does
        GotoDlgCtrl(GetDlgItem(Symbol));
        if (isTab)
            message->hwnd = HandleOf(GetDlgItem(Symbol));
        if (message->hwnd == HandleOf(GetDlgItem(Send))) {  // it was for the order before
            m_draft.SetSide(0, NyT_BS::None);
            ShowDraft();
            return TRUE;
        }
    }
    const CWnd* control = FromHandle(message->hwnd);
    const int typedAt = message->message == WM_KEYDOWN && control ? control->GetDlgCtrlID() : 0;
    const CWnd* focus = GetFocus();
    if (focus && IsSideButton(focus->GetDlgCtrlID()) && (isPress || (typedAt && isTab)))
        BeginNextOrder(0);  // a button does not show what was typed on it
    if (isPress) {          // he looks
        m_typedOnSide.clear();
        m_numberLedTo = 0;
    }
    if (typedAt && LeadToField(*message, typedAt))
        return TRUE;
    const bool isAltKey = message->message == WM_SYSKEYDOWN && message->wParam != VK_MENU;
    const bool isKeyOn = control == GetDlgItem(Symbol) && (isAltKey || (typedAt && message->wParam == VK_TAB));
    const int pressed = isPress && control ? control->GetDlgCtrlID() : 0;
    if (IsNumberField(pressed) || (typedAt && typedAt != Quantity))
        m_nextNumber = pressed == Quantity ? Quantity : 0;
    if (isPress && pressed != Quantity && pressed != Send)  // there he sees it first
        TakeQuantityForPrice();
    if (pressed == Quantity) {  // no refusal has led him there
        m_refusedAt = {};
        m_refusedProduct.clear();
        m_unitsBefore.reset();
    }
    const bool isPressOn =
        GetDlgItem(Symbol)->HasFocus() && (IsSideButton(pressed) || pressed == Price || pressed == Quantity);
    if (CTradeBarForm* other = isKeyOn || isPressOn ? m_onEntered(GetDlgItemText(Symbol)) : nullptr) {  // without Enter
        other->GotoDlgCtrl(other->GetDlgItem(Symbol));
        if (isKeyOn)
            return HandleDialogKey(*other, *message, 0);
        message->hwnd = HandleOf(other->GetDlgItem(pressed));
        return FALSE;
    }
    if (isAltKey && !IsHeldCommandKey(*message)
        && (ChooseSideOfNextOrder(*message) || ChooseSideBesideNumber(*message)))
        return TRUE;
    const bool isEscape = message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE;
    if (!isEscape || IsHeldCommandKey(*message)
        || (::SendMessage(message->hwnd, WM_GETDLGCODE, VK_ESCAPE) & DLGC_WANTALLKEYS))
        return COrderForm::PreTranslateMessage(message);
    Clear();
    GotoDlgCtrl(GetDlgItem(Symbol));
    return TRUE;
}

// Who types on a button or a list does not look. A number belongs to the field that comes next, letters to a code.
bool CTradeBarForm::LeadToField(MSG& key, int typedAt)
{
    // The next key may be Enter, which has no business in the search, nor on the button that clears the form.
    // Two options have their sides before their codes, and Tab has to get past those.
    const bool isAtSymbol =
        typedAt == Symbol || (typedAt == OfLeg(Symbol, 1) && m_draft.GetOrder().tradeType != NyT_TT::OptionCombination);
    if (key.wParam == VK_TAB && !IsKeyDown(VK_SHIFT) && !IsKeyDown(VK_CONTROL)
        && ((isAtSymbol && !GetDlgItemText(typedAt).empty())
            || (typedAt == Quantity && m_helper.CanDeal() && !GetDlgItem(Send)->IsWindowEnabled()))) {
        OnEnter(typedAt);
        return true;
    }
    const char number = NumberCharOf(key.wParam);
    const bool isLetter = key.wParam >= 'A' && key.wParam <= 'Z' && !IsKeyDown(VK_CONTROL);
    if (typedAt == m_numberPastSide && IsAllChosen(FromHandle(key.hwnd)) && (isLetter || key.wParam == VK_SPACE)) {
        typedAt = Buy;
        GotoDlgCtrl(GetDlgItem(Buy));
        key.hwnd = HandleOf(GetDlgItem(Buy));
    }
    if (typedAt == Quantity && key.wParam == VK_TAB && TakeQuantityForPrice()) {
        GotoDlgCtrl(GetDlgItem(Quantity));
        return true;
    }
    // No key leads on from what can't be ordered, as when the code of the next order was typed behind a number.
    const bool leadsOn = key.wParam == VK_TAB || key.wParam == VK_UP || key.wParam == VK_DOWN;
    if (const auto wrong = leadsOn ? FindWrongNumber() : std::nullopt; wrong && wrong->controlId == typedAt) {
        Complain(*wrong);
        return true;
    }
    if (typedAt == Price && m_numberLedTo == Price && key.wParam == VK_TAB)  // leads on as Enter does
        m_numberLedTo = Quantity;
    if (key.wParam == VK_UP || key.wParam == VK_DOWN)  // steps the quantity, and means it
        m_unitsBefore.reset();
    // After an order whatever is typed beside the fields begins the next one.
    if (IsSideButton(typedAt) && isLetter && !m_isDone)
        return TypeLetterOnSide(key, LegOf(typedAt));
    const CWnd* control = FromHandle(key.hwnd);
    const auto* list = IsListOfTerms(typedAt) ? dynamic_cast<const CComboBox*>(control) : nullptr;
    if (MSG enter{key.hwnd, WM_KEYDOWN, VK_RETURN}; list && list->GetDroppedState() && (number || key.wParam == VK_TAB))
        FromHandle(key.hwnd)->PreTranslateMessage(&enter);  // what he has marked decides which number comes next
    const bool isForList = list && (number || list->FindString(-1, ToUtf8(key.wParam)) >= 0);
    const bool isTerm = !m_isDone && (IsSideButton(typedAt) || isForList);
    const bool isStep = IsSideButton(typedAt) && (key.wParam == VK_UP || key.wParam == VK_DOWN) && !FindSideToChoose();
    if (isStep && !m_draft.HasOwnPrice())
        return true;
    const bool hasNoUse = !isTerm && !(::SendMessage(key.hwnd, WM_GETDLGCODE) & DLGC_HASSETSEL);
    // Who began to type the next symbol when the refusal came does not see yet that the cursor has left it.
    if ((hasNoUse && (number || isLetter))
        || (typedAt == Quantity
            && CSeenPicture::GetPressTime() < std::exchange(m_refusedAt, {}) + CSeenPicture::timeToAim)) {
        if (typedAt == Send && !m_isDone)
            Clear();
        GotoDlgCtrl(GetDlgItem(Symbol));
        key.hwnd = HandleOf(GetDlgItem(Symbol));
    } else if (isTerm && (number || isStep)) {
        const bool isPastSides = IsSideButton(typedAt) && !FindSideToChoose();
        if (number && m_nextNumber)
            GotoDlgCtrl(GetDlgItem(m_nextNumber));
        else if (m_typedOnSide.empty() || !FindSideToChoose())
            OnEnter(isPastSides ? OfLeg(Buy, 1) : typedAt);
        key.hwnd = HandleOf(GetFocus());
    } else if ((typedAt == Quantity || typedAt == Send) && key.wParam == VK_SPACE && BeginNextOrder(0)) {
        OnEnter(Symbol);  // on to the side that it chooses
        key.hwnd = HandleOf(GetFocus());
    }
    const CWnd* target = number ? FromHandle(key.hwnd) : nullptr;
    if (target && IsSideButton(target->GetDlgCtrlID()))
        m_typedOnSide += number;
    else if (target && target->GetDlgCtrlID() == m_numberLedTo && IsAllChosen(target))
        m_typedOnSide.assign(1, number);
    return false;
}

// It begins the code of the next order. B and S choose the leg's side, until another letter follows.
bool CTradeBarForm::TypeLetterOnSide(MSG& key, int leg)
{
    const CString typed = m_typedOnSide;
    if (key.wParam == 'B' || key.wParam == 'S') {
        const int side = OfLeg(key.wParam == 'B' ? Buy : Sell, leg);
        GotoDlgCtrl(GetDlgItem(side));
        OnSideChosen(side);
        m_typedOnSide = typed + static_cast<char>(key.wParam);
        return true;
    }
    const bool isNext = !typed.empty() || !m_draft.GetProduct(leg).empty();
    if (isNext)
        Clear();
    auto* symbol = GetDlgItemAs<CEdit>(OfLeg(Symbol, isNext ? 0 : leg));
    GotoDlgCtrl(symbol);
    symbol->ReplaceSel(typed);
    key.hwnd = symbol->m_hWnd;
    return false;
}

// Nobody chooses the side again that stands there: what he has typed since was no price, but another share. For another
// side it may have been either, so then he has to look. Who is still at the number that Enter has led to past a side
// just corrects that one.
bool CTradeBarForm::ChooseSideOfNextOrder(const MSG& key)
{
    const auto isMeant = [&](int id) { return AccessKeyOf(GetDlgItemText(id)) == static_cast<int>(key.wParam); };
    const char before = GetBS(), side = isMeant(Buy) ? NyT_BS::Buy : NyT_BS::Sell;
    const CWnd* control = FromHandle(key.hwnd);
    if (m_isDone || !control || (!isMeant(Buy) && !isMeant(Sell))
        || (before != side && control->GetDlgCtrlID() == m_numberPastSide))
        return false;
    const bool isWithoutEnter = m_typedOnSide.empty() && BeginNextOrder(control->GetDlgCtrlID());
    if (!isWithoutEnter && !BeginNextOrder(0))
        return false;
    CTradeBarForm* other = m_onEntered(GetDlgItemText(Symbol));
    CTradeBarForm& form = other ? *other : *this;
    if (!other)
        OnEnter(Symbol);
    HandleDialogKey(form, key, 0);
    if (before != side) {
        form.m_draft.SetSide(0, NyT_BS::None);
        form.ShowDraft();
        form.Complain({COrderUtil::OrderCheckErrorString(ORDER_NO_SIDE), Buy});
    }
    return true;
}

// Who is at a number stays there. What he has typed of it is complete where the order could be sent: a further number
// begins it anew, or the price. Where Enter has just passed a side that was chosen already, the same keys lead through
// the same fields as if it had not been. So they do where only the form has led him back to the quantity, after an
// order that did not go out.
bool CTradeBarForm::ChooseSideBesideNumber(const MSG& key)
{
    auto* number = dynamic_cast<CFocusEdit*>(FromHandle(key.hwnd));
    if (!number || !IsNumberField(number->GetDlgCtrlID()))
        return false;
    TakeQuantityForPrice();
    const int id = number->GetDlgCtrlID();
    const bool isChosen = IsAllChosen(number), isLedBack = id == Quantity && m_isDone && !m_refusedProduct.empty();
    const auto problem = FindProblem();
    const bool isComplete = (!problem || (id == Price && problem->controlId != Price)) && !HasCodeInPrice();
    const std::optional<int> units = m_draft.GetUnits();
    if ((isChosen && (isLedBack || m_numberPastSide == id)) || !HandleDialogKey(*this, key, 0))
        return false;
    if (const CWnd* focus = GetFocus(); focus && IsSideButton(focus->GetDlgCtrlID())) {
        GotoDlgCtrl(number);
        number->SetSel(isChosen || isComplete ? 0 : number->GetWindowTextLength(), -1);
        m_unitsBefore = id == Quantity && isComplete && m_nextNumber != Quantity ? units : std::nullopt;
    }
    return true;
}

// Who has gone back to the side may go on with the price. A number that is about as high as that is one.
bool CTradeBarForm::TakeQuantityForPrice()
{
    const std::optional<int> units = std::exchange(m_unitsBefore, std::nullopt);
    const COrder& order = m_draft.GetOrder();
    const auto price = ReadPrice(GetDlgItemText(Quantity), order);
    if (!units || !price || m_draft.GetUnits() == units || !m_draft.HasOwnPrice())
        return false;
    constexpr double usualChange = 1.25;  // from limit to limit
    const double change = order.dealType == NyT_DEAL::Options || order.HasTwoLegs() ? 2 : usualChange;
    const double before = m_draft.GetPrice().value_or(0);
    if (*price > 0 && (*price < before / change || *price > before * change))
        return false;
    m_draft.SetUnits(*units);
    m_draft.SetPrice(*price);
    Edited();
    return true;
}

// Of the next order, where no limit tells.
bool CTradeBarForm::HasCodeInPrice() const
{
    constexpr int farFromMarket = 10;
    const double market = COrderUtil::GetFitPrice(m_draft.GetProduct(0), NyT_BS::None);
    return market > 0 && m_draft.GetPrice().value_or(0) > market * farFromMarket;
}

// On to what comes next; an order is only sent from its button.
void CTradeBarForm::OnEnter(int controlId)
{
    if (m_isDone && m_isResting)  // whoever only goes on pressing still means the order that has gone
        Rest();
    if (controlId == Quantity && TakeQuantityForPrice())
        return GotoDlgCtrl(GetDlgItem(Quantity));
    if (controlId == Account && !HasAccount())  // else the arrows, meant for its list, would change the price
        return Complain({GetAccountProblem(), Account});
    if (controlId == Symbol && m_draft.CountLegs() == 2 && !m_draft.GetProduct(0).empty()) {
        const SharedAttr typed = COrderDraft::FindSymbol(GetDlgItemText(Symbol));
        const bool namesBoth = !m_draft.GetProduct(1).empty() && typed && typed->id != m_draft.GetProduct(0);
        if (!namesBoth)  // also where the second one of the order before still stands
            return GotoDlgCtrl(GetDlgItem(OfLeg(Symbol, 1)));
    }
    if (BeginNextOrder(controlId))
        return OnEnter(Symbol);
    if (controlId == Symbol && m_onEntered(GetDlgItemText(Symbol)))
        return;
    if (const auto problem = FindSymbolProblem())
        return Complain(*problem);
    if (const auto unread = FindWrongNumber(); unread && unread->controlId == controlId)
        return Complain(*unread);
    if (controlId == Price && m_price.IsWrongEntry())  // else its correction would become the quantity
        return RejectEntry(Price);
    const bool isAtSymbol = controlId == Symbol || controlId == OfLeg(Symbol, 1);
    if (isAtSymbol)
        m_refusedProduct.clear();
    if (controlId == Symbol) {
        ::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::ShowSymbol,
                      ToParam(&m_draft.GetOrder()));
    } else if (controlId != Price && controlId != Quantity && m_refusedProduct == m_draft.GetProduct(0)) {
        // A number is corrected in its field. Who goes on from a side may have typed the next symbol in there.
        return GotoDlgCtrl(GetDlgItem(Symbol));
    }
    if (const int side = FindSideToChoose())
        return IsSideButton(controlId) && LegOf(controlId) == LegOf(side)
                   ? Complain({COrderUtil::OrderCheckErrorString(ORDER_NO_SIDE), side})
                   : GotoDlgCtrl(GetDlgItem(side));
    // The sides of two options have no keys of their own: Enter stops there each time, or the same keys would lead
    // through other fields after an order whose sides stay.
    const bool isAtFirstSide = IsSideButton(controlId) && LegOf(controlId) == 0;
    if (m_draft.GetOrder().tradeType == NyT_TT::OptionCombination && (isAtSymbol || isAtFirstSide))
        return GotoDlgCtrl(GetDlgItem(OfLeg(Buy, isAtFirstSide)));
    if (controlId != Quantity) {
        const int next = controlId != Price && m_draft.HasOwnPrice() ? Price : Quantity;
        const bool hasPassedSide = isAtSymbol || controlId == Search;
        m_numberPastSide = hasPassedSide ? next : 0;
        const bool isLedOn = hasPassedSide || IsSideButton(controlId) || (controlId == Price && m_numberLedTo == Price);
        m_numberLedTo = isLedOn ? next : 0;
        return GotoDlgCtrl(GetDlgItem(next));
    }
    if (const auto problem = CanSend() ? FindProblem() : std::nullopt)
        return Complain(*problem);
    if (CanSend())
        return GotoDlgCtrl(GetDlgItem(Send));
    // What is typed next may be the code of the next order.
    m_refusedProduct = m_draft.GetProduct(0);
    GotoDlgCtrl(GetDlgItem(Quantity));
    RefuseSecondOrder();
}

void CTradeBarForm::OnSearched()
{
    OnEnter(Search);
}

// The code of another share does, where it was typed on a side, or after an order that did not go out. What
// can be a number of this order is one, until a side key after it shows that it was a code.
bool CTradeBarForm::BeginNextOrder(int controlId)
{
    CString typed = std::exchange(m_typedOnSide, {});
    if (IsNumberField(controlId)) {
        const CString number = GetDlgItemText(controlId);
        const bool isAfterRefusal =
            controlId == Quantity && !m_refusedProduct.empty() && m_refusedProduct == m_draft.GetProduct(0);
        const bool isRead = controlId == Price ? ReadTypedPrice().has_value()
                                               : m_draft.GetUnits().value_or(INT_MAX) <= m_draft.GetOrder().GetMaxVol();
        const bool isNoQuantity = controlId == Quantity && !isRead && FindSideToChoose();  // so he is not asked for it
        if (typed != number && !isAfterRefusal && !isNoQuantity)
            return false;
        typed = number;
        if (isRead && !number.starts_with('0')) {
            m_typedOnSide = typed;
            return false;
        }
    }
    const bool hasOnlyChosenSides = typed.find_first_not_of("BS") == CString::npos;
    if (hasOnlyChosenSides || !COrderDraft::FindSymbol(typed))
        return false;
    Clear();
    SetDlgItemText(Symbol, typed);
    return true;
}

void CTradeBarForm::OnEdited()
{
    const CWnd* focus = GetFocus();
    m_isDone &= IsChild(focus) && (focus->GetDlgCtrlID() == Account || IsListOfTerms(focus->GetDlgCtrlID()));
    m_isMereSymbol = m_isHeldByCursor = false;
    if (GetDlgItem(Symbol)->HasFocus())  // he knows where he is
        m_refusedProduct.clear();
    if (GetDlgItem(Quantity)->HasFocus())
        m_nextNumber = 0;
    else
        m_unitsBefore.reset();
    SetNotice({});
    const CString number = IsChild(focus) && IsNumberField(focus->GetDlgCtrlID()) ? focus->GetWindowText() : CString();
    m_typedOnSide = !m_typedOnSide.empty() && number.starts_with(m_typedOnSide) ? number : CString();
    m_sentCids.clear();
    m_isResting = false;
    m_acceptedAt = {};
    m_price.SetWrongEntry(false);
    m_day = NyDGetQuote(NyDGetSymbol(m_draft.GetProduct(0))).quote.tradingDate;
    if (m_draft.GetProduct(0) != m_borrowedFor.product)
        m_helper.ReturnAccount();
}

void CTradeBarForm::ShowDraft()
{
    COrderForm::ShowDraft();
    ShowSides();
    ShowPrice();
    ShowAmount();
    ShowSendButton();
    m_quote.Follow(m_draft.GetOrder());
    if (m_depth.m_hWnd)
        m_depth.Follow(m_draft.GetOrder());
    SendControlEvent(FN_NOTICE);
}

BOOL CTradeBarForm::OnInitDialog()
{
    COrderForm::OnInitDialog();
    for (const HWND control : GetChildren())
        m_designed[control] = FromHandle(control)->GetRectInParent();
    m_designedHeight = GetClientRect().Height();
    FitRows();
    m_given = m_draft.GetOrder();
    TradeHub()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void CTradeBarForm::DoDataExchange(CDataExchange* exchange)
{
    COrderForm::DoDataExchange(exchange);
    DDX_Control(exchange, Price, m_price);
    DDX_Control(exchange, QuoteLine, m_quote);
}

void CTradeBarForm::OnSize(UINT type, int cx, int cy)
{
    COrderForm::OnSize(type, cx, cy);
    FitRows();
    FitButtons();
}

void CTradeBarForm::FitRows()
{
    const int height = std::clamp(GetClientRect().Height(), GetLeastHeight(), m_designedHeight);
    m_places = m_designed;
    for (auto& [control, place] : m_places) {
        place.OffsetRect(0, -place.CenterPoint().y * (m_designedHeight - height) / m_designedHeight);
        const int lacking = std::clamp<int>(place.right - GetClientRect().right, 0, place.Width());
        const bool isButton = dynamic_cast<const CButton*>(FromHandle(control));
        FromHandle(control)->MoveWindow(
            {place.left - (isButton ? lacking : 0), place.top, place.right - lacking, place.bottom});
    }
}

// An order must be sendable from a narrow window too. There the buttons stand where the amount is, or else at the end
// of the quotes.
void CTradeBarForm::FitButtons()
{
    std::vector<HWND> buttons;
    CRect all;
    for (const int id : {Send, ClearAll, HandOver}) {
        const CWnd* button = GetDlgItem(id);
        if (button && m_places.contains(button->m_hWnd) && (id != HandOver || (button->GetStyle() & WS_VISIBLE)))
            all.UnionRect(all, m_places[buttons.emplace_back(button->m_hWnd)]);
    }
    if (buttons.empty())
        return;
    const CRect amount = m_places[HandleOf(GetDlgItem(Amount))], quotes = m_places[m_quote.m_hWnd];
    const int unitEnd = m_places[HandleOf(GetDlgItem(Unit))].right - Measure::cellPadding;  // its words are short
    const int shift = std::max(static_cast<int>(all.right) - GetClientRect().Width(), 0);
    const bool hasOwnRow = all.top >= amount.bottom || all.bottom <= amount.top;
    const bool isAboveAmount = hasOwnRow || all.left - shift >= unitEnd;
    const int lift = isAboveAmount ? 0 : all.top - quotes.top;

    for (const HWND button : buttons)
        FromHandle(button)->MoveWindow(m_places[button] - CSize(shift, lift));
    constexpr int leastAmount = 90;  // millions
    const int amountEnd = isAboveAmount && !hasOwnRow ? all.left - shift - Measure::cellPadding : GetClientRect().right;
    std::vector<CWnd*> amountAndWord;
    for (const auto& [control, place] : m_places) {
        if (place.top >= amount.bottom || place.bottom <= amount.top || place.left < unitEnd || place.right > all.left)
            continue;
        amountAndWord.push_back(FromHandle(control));
        CRect shown = place;  // an amount that loses its end at the edge must show that it does
        shown.right = std::clamp<int>(amountEnd, place.left, place.right);
        FromHandle(control)->MoveWindow(shown);
    }
    // The quotes give way to them, and in a very narrow window the symbol's name too.
    const LONG end = all.left - shift - Measure::cellPadding;
    for (const auto& [control, place] : m_places) {
        if (place.top >= quotes.bottom || place.bottom <= quotes.top || std::ranges::count(buttons, control) > 0)
            continue;
        CRect shown = place;
        shown.right = std::clamp(lift > 0 ? end : GetClientRect().right, place.left, place.right);
        FromHandle(control)->MoveWindow(shown);
    }
    if (const CWnd* secondLeg = GetDlgItem(OfLeg(Symbol, 1)))
        PackLegs(m_places[secondLeg->m_hWnd], lift > 0 ? end : GetClientRect().right);
    const bool hasRoom =
        isAboveAmount ? amount.left + leastAmount <= amountEnd : SqueezeRow(amount, amount.left + leastAmount);
    for (CWnd* window : amountAndWord)
        window->ShowWindow(hasRoom ? SW_SHOWNA : SW_HIDE);
    if (isAboveAmount || !hasRoom)
        SqueezeRow(amount, unitEnd + Measure::cellPadding);
    if (hasOwnRow)
        SqueezeEntryRows(amount.top);
}

// Those of an upright form, above its amount. The names of symbols may lose their ends.
void CTradeBarForm::SqueezeEntryRows(int amountTop)
{
    std::multimap<int, CRect> beyond;  // by where they end: the last of a row counts
    for (const auto& [control, place] : m_places) {
        const CWnd& window = *FromHandle(control);
        const int id = window.GetDlgCtrlID();
        if (place.right > GetClientRect().Width() && place.bottom <= amountTop && (window.GetStyle() & WS_VISIBLE)
            && id != QuoteLine && id != Name && id != OfLeg(Name, 1))
            beyond.emplace(place.right, place);
    }
    for (const auto& [end, place] : beyond)
        SqueezeRow(place, end);
}

// Both legs must be seen, so the names between them give way to the second one; then the account, then all entries.
void CTradeBarForm::PackLegs(const CRect& secondLeg, int end)
{
    constexpr double leastAccount = 0.4;
    if (secondLeg.right <= end)
        return;
    const HWND account = HandleOf(GetDlgItem(Account));
    std::map<int, CWnd*> packed;  // by place
    int entries = 0, words = 0;
    for (const auto& [control, place] : m_places) {
        CWnd* window = FromHandle(control);
        const int id = window->GetDlgCtrlID();
        if (place.top >= secondLeg.bottom || place.bottom <= secondLeg.top || place.left > secondLeg.left)
            continue;
        if (id == Name) {
            window->MoveWindow({place.TopLeft(), CSize(0, place.Height())});
            continue;
        }
        packed[place.left] = window;
        if (control != account)
            (dynamic_cast<CStatic*>(window) ? words : entries) += place.Width();
    }
    const int room = end - packed.begin()->first - words - static_cast<int>(packed.size() - 1) * Measure::cellPadding;
    const int accountWidth = m_places[account].Width();
    const int shownAccount = std::clamp(room - entries, static_cast<int>(accountWidth * leastAccount), accountWidth);
    const double scale = std::min(1.0 * (room - shownAccount) / entries, 1.0);
    int left = packed.begin()->first;
    for (const auto& [at, window] : packed) {
        CRect shown = m_places[window->m_hWnd];
        const int width = window->m_hWnd == account        ? shownAccount
                          : dynamic_cast<CStatic*>(window) ? shown.Width()
                                                           : static_cast<int>(shown.Width() * scale);
        window->MoveWindow({left, shown.top, left + width, shown.bottom});
        left += width + Measure::cellPadding;
    }
}

// So that the quantity, its unit and the amount are seen too: gaps and entries give what they don't need for their
// texts.
bool CTradeBarForm::SqueezeRow(const CRect& row, int end)
{
    constexpr int leastGap = 2;
    std::vector<std::pair<CRect, CWnd*>> parts;
    for (const auto& [control, place] : m_places) {
        if (place.top < row.bottom && place.bottom > row.top && place.left < end)
            parts.emplace_back(place, FromHandle(control));
    }
    std::ranges::sort(parts, {}, [](const auto& part) { return part.first.left; });

    std::vector<int> spare;  // of each gap and the entry behind it
    int before = parts.front().first.left, all = 0;
    for (const auto& [place, control] : parts) {
        for (const int each :
             {static_cast<int>(place.left) - before - leastGap, place.Width() - LeastWidth(*control, place.Width())})
            all += spare.emplace_back(std::max(each, 0));
        before = place.right;
    }
    const double share = std::clamp((end - GetClientRect().Width()) / std::max<double>(all, 1), 0.0, 1.0);
    double given = 0;
    for (std::size_t index = 0; const auto& [place, control] : parts) {
        const auto give = [&] { return static_cast<int>(std::lround(given += spare[index++] * share)); };
        const int left = place.left - give(), right = place.right - give();
        control->MoveWindow({left, place.top, std::min<int>(right, GetClientRect().right), place.bottom});
    }
    return end - GetClientRect().Width() <= all;
}

// The button that is off leaves its clicks to the form. Whoever goes on clicking after the answer still means that
// order.
void CTradeBarForm::OnPress(UINT, CPoint point)
{
    const bool isOnSend = GetDlgItemRect(Send).PtInRect(point);
    if (isOnSend && m_isResting)
        Rest();
    else if (isOnSend && !m_isDone)
        RefuseSecondOrder();
    Default();
}

void CTradeBarForm::Rest()
{
    m_isResting = true;
    SetTimer(restTimer, m_rest.count());
}

void CTradeBarForm::OnSideChosen(UINT id)
{
    if (CSeenPicture::GetPressTime() - CSeenPicture::timeToAim < m_turnedAt)  // it was for the product before
        return ShowDraft();
    TakeQuantityForPrice();
    const bool isAfterSent = GetBS() == NyT_BS::None || (m_isDone && m_refusedProduct.empty());
    if (m_isDone && m_pageOrder.prodId.empty())  // the next order begins with it, and its price comes next
        m_refusedProduct.clear();
    const int leg = LegOf(id);
    m_draft.SetSide(leg, static_cast<int>(id) == OfLeg(Buy, leg) ? NyT_BS::Buy : NyT_BS::Sell);
    if (isAfterSent && GetBS() == COrderUtil::Opposite(m_borrowedFor.bs))
        m_helper.ReturnAccount();
    Edited();
}

void CTradeBarForm::OnPriceTypeChosen()
{
    m_draft.SetPriceType(GetChosenCode(PriceType));
    Edited();
}

void CTradeBarForm::OnPriceTyped()
{
    if (m_isShowing)
        return;
    m_draft.SetPrice(ReadTypedPrice());
    Edited();
}

void CTradeBarForm::OnPriceStep(NMUPDOWN* step, LRESULT* isHandled)
{
    *isHandled = TRUE;
    m_draft.StepPrice(step->iDelta > 0);
    Edited();
}

void CTradeBarForm::OnPricePicked(UINT, CQuoteStrip::Pick* pick, LRESULT*)
{
    if (pick->price == MARKET_PRICE)
        m_draft.SetPriceType(NyT_PT::Market);
    else
        m_draft.SetPrice(pick->price);
    Edited();
    m_refusedAt = {};
    GotoDlgCtrl(GetDlgItem(Quantity));  // as after a price that is clicked on the page
    m_nextNumber = m_draft.GetOrder().vol == m_given.vol ? Quantity : 0;  // unless he has entered it already
}

void CTradeBarForm::OnSend()
{
    if (m_acceptedAt > CSeenPicture::GetNoticedTime(m_rest))  // the program stood still while the rest ran out
        Rest();
    if (!CanSend() || TakeQuantityForPrice())  // which he sees first
        return ShowDraft();
    if (const auto problem = FindProblem())
        return Complain(*problem);
    const HWND self = m_hWnd;
    const COrder meant = m_draft.GetOrder();
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const bool isConfirmed = !settings || !settings->SkipsConfirmation(meant.dealType);
    if (!std::shared_ptr(m_handover)->MayFollow({&meant, 1}, *this) || !IsWindow(self)
        || !(isConfirmed || MayGoUnconfirmed(Words::Describe(meant))) || !IsWindow(self)
        || !(isConfirmed || MayCountLots(meant)) || !IsWindow(self) || !HasSameTerms(meant, m_draft.GetOrder()))
        return;

    DealMgr()->SetLastUnit(COrderUtil::AccountKindOf(meant.dealType), meant.GetVolUnit());
    m_refusedProduct.clear();
    m_isDone = true;
    m_nextNumber = 0;
    // A further Enter then finds no button to press.
    GotoDlgCtrl(GetDlgItem(Symbol));
    SetNotice({});
    m_sentAt = std::min(Clock::now(), CSeenPicture::GetPressTime());
    SetTimer(answerTimer, std::chrono::milliseconds(CHandover::timeToAnswer).count());
    const COrder given = m_given;
    std::vector<COrder> pieces = SplitOddShares(m_draft.GetOrder());
    const std::vector<COrder> untold = std::shared_ptr(m_handover)->Send(pieces, [&] {
        m_sentCids.clear();
        std::ranges::transform(pieces, std::inserter(m_sentCids, m_sentCids.end()), &COrder::cid);
        m_given = m_draft.GetOrder();  // it gives way to the next symbol that he chooses, before the answer too
        ShowDraft();
        if (auto ticket = COrderGate::Admit(*this, CTradeUtility::ArrayOf(pieces), AUTH_OPTION::New, {}))
            ::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::SendOrders, ToParam(&*ticket));
    });
    if (!IsWindow(self))
        return;
    TakeOutcomes(untold);
    const bool isDeclined = std::ranges::any_of(pieces, [&](const COrder& piece) {
        return m_sentCids.contains(piece.cid) && piece.sendState == SendState::NotSent && piece.resultText.empty();
    });
    if (isDeclined)
        m_given = given;
    // What did not go out is corrected, not replaced by another symbol.
    const bool isRefused = std::ranges::any_of(pieces, [&](const COrder& piece) {
        return m_sentCids.contains(piece.cid)
               && (piece.sendState == SendState::NotSent || piece.sendState == SendState::Refused);
    });
    if (isRefused && GetDlgItem(Symbol)->HasFocus()) {
        if (!isDeclined)  // else he knows
            m_refusedAt = Clock::now();
        m_refusedProduct = m_draft.GetProduct(0);
        GotoDlgCtrl(GetDlgItem(Quantity));
    }
}

// Side, price and quantity may still be open: they can be given in the order's row.
void CTradeBarForm::OnHandOver()
{
    if (!HasAccount())
        return Complain({GetAccountProblem(), Account});
    if (const auto problem = FindSymbolProblem())
        return Complain(*problem);
    if (const int side = m_draft.CountLegs() == 2 ? FindSideToChoose() : 0)
        return Complain({COrderUtil::OrderCheckErrorString(ORDER_NO_SIDE), side});
    if (const auto unread = FindWrongNumber())
        return Complain(*unread);
    COrder order = m_given = m_draft.GetOrder();
    m_isDone = true;
    m_nextNumber = 0;
    GotoDlgCtrl(GetDlgItem(Symbol));  // as after a sending: what is typed next begins the next order
    ::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::HandOverOrder, ToParam(&order));
}

void CTradeBarForm::OnClear()
{
    Clear();
    GotoDlgCtrl(GetDlgItem(Symbol));
}

void CTradeBarForm::OnOrdersLookedUp(const OrderArray* orders)
{
    std::vector<COrder> own;
    for (const COrder* order : *orders) {
        if (m_handover->Settle(*order))
            own.push_back(*order);
    }
    TakeOutcomes(own);
}

// What was said of an order no longer holds once that is changed or cancelled.
void CTradeBarForm::OnTradeNotice()
{
    if (!m_notice.accepted || !COrderUtil::HasBeenChanged(*m_notice.accepted))
        return;
    m_notice = {};
    SendControlEvent(FN_NOTICE);
}

// An order of yesterday must not stand ready at yesterday's price. The line may have been down when the day began.
void CTradeBarForm::OnQuoteEvent(int event, const NyDNotify* record)
{
    const std::array symbols{CString(m_draft.GetProduct(0)), CString(m_draft.GetProduct(1))};
    if (symbols[0].empty() || m_handover->IsUnderWay(m_draft.GetOrder()))
        return;
    if (MayBeginDay(event) && std::ranges::any_of(symbols, COrderDraft::HasEnded)) {  // no quote of its own will tell
        m_draft.Clear();
        m_draft.SetSide(0, NyT_BS::None);  // nothing stands ready that nobody has entered
        if (m_draft.CountLegs() == 1)
            m_draft.SetSymbol(0, COrderDraft::FindNearMonth(symbols[0]));
        m_turnedAt = Clock::now();
        return ShowGiven();
    }
    if (!EqualsNoCase(record->symbol, symbols[0]))
        return;
    const int day = NyDGetQuote(record->handle).quote.tradingDate, before = std::exchange(m_day, day);
    if (before == 0 || day <= before)
        return;
    const COrder page = m_pageOrder;  // which the order had kept out
    const bool isHeldByCursor = !page.prodId.empty() && KeepsFocus(*this);
    const bool follows = !page.prodId.empty() && !isHeldByCursor && page.dealType == m_draft.GetOrder().dealType;
    m_draft.Clear();
    m_draft.SetSide(0, NyT_BS::None);
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg)
        m_draft.SetSymbol(leg, COrderDraft::FindSymbol(!follows ? symbols[leg] : leg ? page.prodId2 : page.prodId));
    if (follows)
        m_turnedAt = Clock::now();
    ShowGiven();
    m_isHeldByCursor = isHeldByCursor;
}

void CTradeBarForm::OnTimer(UINT_PTR id)
{
    KillTimer(id);
    m_isResting &= id != restTimer;
    ShowSendButton();
}

void CTradeBarForm::ShowSides()
{
    const COrder& order = m_draft.GetOrder();
    for (const auto& [leg, chosen] : {std::pair(0, order.bs), {1, order.bs2}}) {
        for (const auto& [id, side] : {std::pair<int, char>(Buy, NyT_BS::Buy), {Sell, NyT_BS::Sell}}) {
            if (auto* button = GetDlgItemAs<CButton>(OfLeg(id, leg))) {
                button->SetCheck(side == chosen);
                button->SetColors(side == chosen ? FaceOf(side) : std::nullopt);
            }
        }
    }
    SetBackgroundColor(
        MixColors(GetColor(ColorIndexVelt::Ground), GetColor(GroundOf(order.GetNetSide())), tintPercent));
}

void CTradeBarForm::ShowPrice()
{
    const COrder& order = m_draft.GetOrder();
    const bool isFixed = order.tradeType == NyT_TT::FixedPrice;
    ShowChoices(PriceType, m_draft.GetPriceTypes(), order.priceType, PriceTypeWord);
    // What can't be read stays, and so does the draft without a price.
    const std::optional<double> price = m_draft.GetPrice();
    if (price != ReadTypedPrice() || !m_draft.HasOwnPrice())
        ShowText(Price, price ? PriceText(*price) : CString());
    m_price.SetCueBanner(m_draft.HasOwnPrice() ? CString() : Words::FormatPrice(order));
    m_price.ModifyStyle(WS_TABSTOP, m_draft.HasOwnPrice() ? WS_TABSTOP : 0);  // what is typed next is the quantity
    EnableDlgItem(Price, !isFixed);
    EnableDlgItem(PriceStep, !isFixed);
    ShowText(PriceTitle, LoadString(m_draft.AddsLegs() ? IDS_PRICE_OF_SUM : IDS_PRICE_OF_GAP));
}

void CTradeBarForm::ShowAmount()
{
    COrder order = m_draft.GetOrder();
    // What shares cost does not depend on the side.
    if (order.bs == NyT_BS::None && COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures)
        order.bs = NyT_BS::Buy;
    // A pair may cost nothing at all, so its order is valid without a price as well.
    const bool isPriced = !m_draft.HasOwnPrice() || m_draft.GetPrice();
    const bool isKnown = isPriced && SplitOddShares(order).front().IsValid() == ORDER_VALID;
    ShowText(Amount, isKnown ? Words::FormatAmount(order, DealMgr()->EstimateAmount(order)) : NO_VALUE_TEXT);
    GetDlgItemAs<CStatic>(Amount)->SetTextColor(GetTheme().ink);
}

void CTradeBarForm::ShowSendButton()
{
    const char side = m_draft.GetOrder().GetNetSide();
    ShowText(Send, side == NyT_BS::None ? LoadString(IDS_SEND)
                                        : Format(LoadString(IDS_SEND_SIDE), Words::GetSideString(side)));
    GetDlgItemAs<CButton>(Send)->SetColors(FaceOf(side));
    if (!CanSend() && GetDlgItem(Send)->HasFocus())
        GotoDlgCtrl(GetDlgItem(Symbol));
    EnableDlgItem(Send, CanSend());
}

bool CTradeBarForm::CanSend() const
{
    return m_helper.CanDeal() && !m_isResting && !m_handover->IsUnderWay(m_draft.GetOrder());
}

std::optional<CTradeBarForm::Problem> CTradeBarForm::FindSymbolProblem() const
{
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg) {
        const int id = OfLeg(Symbol, leg);
        if (!m_draft.GetProduct(leg).empty())
            continue;
        const bool isOfOtherKind = COrderDraft::FindSymbol(GetDlgItemText(id)) != nullptr;
        return Problem{isOfOtherKind ? COrderUtil::OrderCheckErrorString(ORDER_BAD_TRADE_TYPE)
                                     : LoadString(IDS_UNKNOWN_SYMBOL),
                       id};
    }
    if (m_draft.CountLegs() == 2) {
        if (const CString text = COrderUtil::FindLegsProblem(m_draft.GetProduct(0), m_draft.GetProduct(1));
            !text.empty())
            return Problem{text, OfLeg(Symbol, 1)};
    }
    return std::nullopt;
}

std::optional<CTradeBarForm::Problem> CTradeBarForm::FindProblem() const
{
    if (!HasAccount())
        return Problem{GetAccountProblem(), Account};
    if (const auto problem = FindSymbolProblem())
        return problem;
    if (const int side = FindSideToChoose())
        return Problem{COrderUtil::OrderCheckErrorString(ORDER_NO_SIDE), side};
    if (const auto unread = FindWrongNumber())
        return unread;
    if (m_draft.HasOwnPrice() && !m_draft.GetPrice())
        return Problem{COrderUtil::OrderCheckErrorString(ORDER_NO_PRICE), Price};
    if (!m_draft.GetUnits())
        return Problem{LoadString(IDS_NO_QUANTITY), Quantity};
    if (const ORDER_CHECK_ERROR error = SplitOddShares(m_draft.GetOrder())[0].IsValid(); error != ORDER_VALID)
        return Problem{COrderUtil::OrderCheckErrorString(error), ControlOf(error)};
    // The sender would tell it in a box that takes the keys; and each piece may keep a limit that the whole breaks.
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CString breach = settings ? settings->safety.FindBreach(m_draft.GetOrder()) : CString();
    return breach.empty() ? std::nullopt
                          : std::optional(Problem{LoadString(IDS_SAFETY_SETTINGS) + "：" + breach, Quantity});
}

std::optional<CTradeBarForm::Problem> CTradeBarForm::FindWrongNumber() const
{
    if (const CString text = FindEntryProblem(m_price.GetWindowText(), PriceRuleOf(m_draft.GetOrder())); !text.empty())
        return Problem{text, Price};
    CString text = GetQuantityProblem();
    if (text.empty() && m_draft.GetUnits().value_or(0) > 0 && !SplitOddShares(m_draft.GetOrder())[0].CheckVolValid())
        text = COrderUtil::OrderCheckErrorString(ORDER_BAD_QUANTITY);
    return text.empty() ? std::nullopt : std::optional(Problem{text, Quantity});
}

std::optional<double> CTradeBarForm::ReadTypedPrice() const
{
    const auto typed = ReadPrice(m_price.GetWindowText(), m_draft.GetOrder());
    return typed ? std::optional(*typed) : std::nullopt;
}

void CTradeBarForm::DropNumbers()
{
    COrderForm::DropNumbers();
    ShowText(Price, "");
}

int CTradeBarForm::FindSideToChoose() const
{
    const COrder& order = m_draft.GetOrder();
    if (order.bs == NyT_BS::None)
        return Buy;
    return order.tradeType == NyT_TT::OptionCombination && order.bs2 == NyT_BS::None ? OfLeg(Buy, 1) : 0;
}

// Who goes on typing shares would order a thousand times as many. One lot stands there by itself.
bool CTradeBarForm::MayCountLots(const COrder& order)
{
    return order.GetVolUnit() == 1 || order.vol == order.GetVolUnit()
           || DealMgr()->GetLastUnit(COrderUtil::AccountKindOf(order.dealType)) != 1
           || AskAbout(this, LoadString(IDS_ASK_LOTS), {Words::Describe(order)});
}

void CTradeBarForm::RefuseSecondOrder()
{
    if (!m_handover->IsUnderWay(m_draft.GetOrder()))
        return;
    SetNotice({LoadString(IDS_UNANSWERED)}, LoadString(IDS_NOT_SENT));
    SendControlEvent(FN_NOTICE);
}

void CTradeBarForm::Complain(const Problem& problem)
{
    SetNotice({}, problem.text);
    if (problem.controlId == Price || problem.controlId == Quantity)
        m_refusedProduct = m_draft.GetProduct(0);
    SendControlEvent(FN_NOTICE);
    RejectEntry(problem.controlId);
}

// Pieces with the same answer count as one order; what was not accepted is told last, and stays to be sent again.
void CTradeBarForm::TakeOutcomes(const std::vector<COrder>& pieces)
{
    std::map<std::tuple<bool, SendState, CString>, COrder> outcomes;
    for (const COrder& piece : pieces) {
        const bool isAccepted = piece.sendState == SendState::Accepted;
        COrder& outcome = outcomes[{!isAccepted, piece.sendState, isAccepted ? CString() : piece.resultText}];
        const int before = outcome.vol;
        (outcome = piece).vol += before;
    }
    for (const auto& [answer, outcome] : outcomes)
        TakeOutcome(outcome);
}

// It may come late, when the form holds another order.
void CTradeBarForm::TakeOutcome(const COrder& order)
{
    const int wanted = m_draft.GetOrder().vol;
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const bool isAsSent = m_sentCids.contains(order.cid);
    const bool isShown = HasSameTerms(order, m_draft.GetOrder());
    if (isAsSent) {
        m_problem.clear();
        m_pageOrder = {};  // until the page goes on again there is only this to tell
    }
    const bool isLaterOneTold = !isAsSent && !m_sentCids.empty() && !m_notice.text.empty();
    if (order.sendState == SendState::Accepted) {
        const UINT textId = order.isPreOrder ? IDS_WAITS_FOR_OPENING : IDS_ACCEPTED;
        if (!isLaterOneTold)
            m_notice = {Format(LoadString(textId), order.orderNo, Words::Describe(order)), false, order};
        if (isAsSent || isShown) {
            m_acceptedAt = Clock::now();
            const bool hasWaited = settings && settings->SkipsConfirmation(order.dealType)
                                   && m_acceptedAt - m_sentAt > CSeenPicture::timeToAim;
            m_rest = hasWaited ? restAfterWait : rest;
            Rest();
        }
        if (isAsSent && order.vol < wanted) {
            m_draft.SetUnits((wanted - order.vol) / m_draft.GetOrder().GetVolUnit());
        } else if (settings && isAsSent) {
            m_draft.ClearAfterOrder(settings->GetAfterOrderWord(order.dealType));
            if (m_draft.GetProduct(0).empty()) {
                ShowSymbols();
                m_helper.ReturnAccount();
            }
            m_given = m_draft.GetOrder();
        }
    } else if (order.sendState != SendState::Unknown && !order.resultText.empty() && !isLaterOneTold) {
        m_notice = {isShown ? Format(LoadString(IDS_REFUSED), order.resultText)
                            : Format(LoadString(IDS_OTHER_REFUSED), Words::Describe(order), order.resultText),
                    true};
    }
    ShowDraft();
}
