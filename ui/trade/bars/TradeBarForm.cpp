// CTradeBarForm: enters an order by keys and clicks. TradeBarFormSending.cpp sends it.
#include "ui/trade/bars/TradeBarForm.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Static.h"
#include "platform/resources/Resources.h"
#include "platform/system/Sound.h"
#include "ui/trade/OrderGate.h"
#include "ui/trade/bars/EntryPath.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;

namespace {

constexpr UINT IDS_WHICH_SIDES = 45958;  // 請先到要選買賣別的商品，再按 Alt+B 或 Alt+S

// The character of a key that begins a code or a number; otherwise 0.
char CharOf(WPARAM key)
{
    const WPARAM digit = key >= VK_NUMPAD0 && key <= VK_NUMPAD9 ? key - VK_NUMPAD0 + '0' : key;
    if (IsKeyDown(VK_CONTROL))
        return '\0';
    return (digit >= '0' && digit <= '9') || (key >= 'A' && key <= 'Z') ? static_cast<char>(digit)
           : key == VK_SUBTRACT || key == VK_OEM_MINUS                  ? '-'
           : key == VK_DECIMAL || key == VK_OEM_PERIOD                  ? '.'
                                                                        : '\0';
}

}  // namespace

const MessageMap CTradeBarForm::s_messages{
    &CPricedOrderForm::s_messages,
    {
        {ControlEvent{EN_KILLFOCUS, Symbol, OfLeg(Symbol, 1)}, &CTradeBarForm::OnCodeLeft},
        {Command{Buy, Sell}, &CTradeBarForm::OnSideChosen},
        {Command{OfLeg(Buy, 1), OfLeg(Sell, 1)}, &CTradeBarForm::OnSideChosen},
        {Notification{CQuoteStrip::QSN_PICKED, QuoteLine, DepthLine}, &CTradeBarForm::OnPricePicked},
        {Command{Send}, &CTradeBarForm::OnSend},
        {Command{HandOver}, &CTradeBarForm::OnHandOver},
        {Command{ClearAll}, &CTradeBarForm::OnClear},
        {COrderGate::WM_ORDER_NOT_SENT, &CTradeBarForm::OnNotSent},
        {WM_ORDERS_LOOKED_UP, &CTradeBarForm::OnOrdersLookedUp},
        {WM_TRADE_NOTICE, &CTradeBarForm::OnTradeNotice},
        {WM_QUOTE_EVENT, &CTradeBarForm::OnQuoteEvent},
        {WM_TIMER, &CTradeBarForm::OnTimer},
        {WM_LBUTTONDOWN, &CTradeBarForm::OnLButtonDown},
    }};

CTradeBarForm::CTradeBarForm(int tradeType)
    : CPricedOrderForm(tradeType)
{
}

void CTradeBarForm::BeginWith(cstr code)
{
    m_draft.StartWith({});
    ShowGiven();
    ShowText(Symbol, code);
    EnterCode(0);
}

BOOL CTradeBarForm::SetOrder(const COrder& order)
{
    if (std::ranges::count(m_draft.GetTradeTypes(), order.GetTradeType()) == 0)
        return FALSE;
    const SharedAttr symbol = COrderDraft::FindSymbol(order.prodId);
    const CString product = symbol ? symbol->id : CString();
    if (!order.accountId.empty())
        // The account comes first, because it decides which credit types are possible.
        m_helper.BorrowAccount(order.accountId, product, order.GetNetSide());
    else
        m_helper.ReturnAccountUnlessFor(product, order.GetNetSide());
    m_draft.Load(order);
    ShowGiven();
    if (m_draft.GetOrder().HasEnded() && !IsMereSymbol(order)) {
        const int leg = COrderUtil::HasEnded(m_draft.GetProduct(0)) ? 0 : 1;
        Complain({COrderUtil::OrderCheckErrorString(ORDER_ENDED), OfLeg(Symbol, leg)});
    } else if (IsWindowVisible() && !IsMereSymbol(order)) {
        const bool lacksPrice = m_draft.HasOwnPrice() && !m_draft.GetPrice();
        GotoDlgCtrl(GetDlgItem(m_draft.GetProduct(0).empty() ? Symbol : lacksPrice ? Price : Quantity));
    }
    return TRUE;
}

void CTradeBarForm::DropQuantity()
{
    m_draft.SetUnits(std::nullopt);
    m_given.vol = 0;
    ShowDraft();
}

void CTradeBarForm::Clear()
{
    m_answers.ForgetLast();
    m_draft.Clear();
    ShowGiven();
}

// IsTyped returns true if the user has typed a symbol, price or quantity. Sides and terms don't count, because he can
// quickly choose them again.
bool CTradeBarForm::IsTyped() const
{
    const COrder& order = m_draft.GetOrder();
    return IsAnyCodeTyped() || !HasSameSymbols(order, m_given) || order.vol != m_given.vol
           || (order.price != m_given.price && !m_draft.IsPriceSuggested());
}

bool CTradeBarForm::HasBegun() const
{
    return IsTyped() || (!m_draft.GetProduct(0).empty() && GetBS() != NyT_BS::None);
}

bool CTradeBarForm::HasTypedOther(const COrder& order) const
{
    return IsTyped() && !HasSameSymbols(order, m_draft.GetOrder());
}

bool CTradeBarForm::TryGiveWayTo(const COrder& pageOrder)
{
    TellLeftOut(HasTypedOther(pageOrder) ? pageOrder : COrder());
    return !IsTyped() && !HasSameSymbols(pageOrder, m_draft.GetOrder());
}

void CTradeBarForm::TellLeftOut(const COrder& order)
{
    m_leftOut = order;
    if (!order.prodId.empty())
        m_problem = {};
    SendControlEvent(FN_NOTICE);
}

// Follows the page while another tab is selected. Otherwise an order that was already sent would be ready to be sent
// again when the user comes back. If the page's symbol is of another kind, the form keeps its own, but without the
// terms.
void CTradeBarForm::FollowBehind(const COrder& pageOrder)
{
    if (!TryGiveWayTo(pageOrder))
        return;
    const COrder own = m_draft.GetOrder();
    m_draft.StartWith(pageOrder.dealType == own.dealType ? pageOrder : own);
    ShowGiven();
}

void CTradeBarForm::ShowGiven()
{
    m_given = m_draft.GetOrder();
    m_leftOut = {};
    DropNumbers();
    ShowSymbols();
    Edited();
}

BOOL CTradeBarForm::PreTranslateMessage(MSG* message)
{
    const CWnd* control = FromHandle(message->hwnd);
    const int id = control ? control->GetDlgCtrlID() : 0;
    const UINT kind = message->message;
    return IsHeldCommandKey(*message) || TakeSideKey(*message)
           || (kind == WM_LBUTTONDBLCLK && id == Send)  // ignores the second click of a double click
           || (kind == WM_LBUTTONDOWN && TakePress(*message, id)) || (kind == WM_KEYDOWN && TakeKey(*message, id))
           || (dynamic_cast<const CButton*>(control) && TakeTypedCode(*message))
           || CPricedOrderForm::PreTranslateMessage(message);
}

bool CTradeBarForm::IsSideKey(const MSG& key)
{
    return key.message == WM_SYSKEYDOWN && (key.wParam == 'B' || key.wParam == 'S');
}

bool CTradeBarForm::TakeSideKey(const MSG& key)
{
    if (!IsSideKey(key))
        return false;
    if (CTradeBarForm* const form = TakeCodes())
        form->ChooseSideAtCursor(key.wParam == 'B' ? Buy : Sell);
    return true;
}

void CTradeBarForm::TakeCursor()
{
    if (!IsChild(GetFocus()))
        GotoDlgCtrl(GetDlgItem(Symbol));
}

void CTradeBarForm::ChooseSideAtCursor(int side)
{
    if (!GetDlgItem(OfLeg(side, 1)))
        return OnSideChosen(side);
    for (const int leg : {0, 1}) {
        for (const int id : {Symbol, Buy, Sell}) {
            if (GetDlgItem(OfLeg(id, leg))->HasFocus())
                return OnSideChosen(OfLeg(side, leg));
        }
    }
    Beep();
    Tell({LoadString(IDS_WHICH_SIDES)});
}

// TakePress: enters a typed code before the click reaches its control. A click that would send an order or take over a
// price was meant for the previous product, and is ignored.
bool CTradeBarForm::TakePress(MSG& press, int pressedAt)
{
    const CWnd* control = FromHandle(press.hwnd);
    const bool leavesCode = IsAnyCodeTyped() && control && control != this && !dynamic_cast<const CStatic*>(control)
                            && !EntryPath::IsCode(pressedAt) && pressedAt != Search && pressedAt != ClearAll;
    if (!leavesCode)
        return false;
    CTradeBarForm* const form = TakeCodes();
    if (pressedAt == Send || pressedAt == HandOver || pressedAt == QuoteLine || pressedAt == DepthLine) {
        if (form)
            form->TakeCursor();
        return true;
    }
    if (form && form != this)
        press.hwnd = HandleOf(form->GetDlgItem(pressedAt));
    return false;
}

bool CTradeBarForm::TakeKey(MSG& key, int typedAt)
{
    if (key.wParam == VK_TAB && !IsKeyDown(VK_SHIFT) && !IsKeyDown(VK_CONTROL)
        && EntryPath::LeadsOnByTab(*this, typedAt))
        return OnEnter(typedAt), true;
    if (key.wParam == VK_ESCAPE && !(::SendMessage(key.hwnd, WM_GETDLGCODE, VK_ESCAPE) & DLGC_WANTALLKEYS))
        return OnClear(), true;
    return LeadTyping(key, typedAt);
}

// LeadTyping: moves a character that was typed on a button or list to the field that it is meant for.
bool CTradeBarForm::LeadTyping(MSG& key, int typedAt)
{
    const char typed = CharOf(key.wParam);
    CWnd* control = FromHandle(key.hwnd);
    if (!typed || !control || (control->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL))
        return false;
    if (EntryPath::IsSide(typedAt) && (typed == 'B' || typed == 'S')) {
        OnSideChosen(OfLeg(typed == 'B' ? Buy : Sell, LegOf(typedAt)));
        return true;
    }
    const int field = EntryPath::FindFieldOf(typed, typedAt);
    if (auto* list = dynamic_cast<CComboBox*>(control); list && list->GetDroppedState()) {
        if (field != Price)  // a letter chooses an entry of the open list; only a number goes to the price field
            return false;
        list->ShowDropDown(FALSE);
    }
    GotoDlgCtrl(GetDlgItem(field));
    key.hwnd = HandleOf(GetDlgItem(field));
    return false;
}

bool CTradeBarForm::IsAnyCodeTyped() const
{
    return IsCodeTyped(0) || (m_draft.CountLegs() == 2 && IsCodeTyped(1));
}

Result<CTradeBarForm*, CTradeBarForm::Problem> CTradeBarForm::EnterCodes()
{
    for (int leg = 0; leg < m_draft.CountLegs(); ++leg) {
        const int id = OfLeg(Symbol, leg);
        const CString code = GetDlgItemText(id);
        if (!IsCodeTyped(leg) || EnterCode(leg))
            continue;
        ShowSymbols();  // shows the order's own symbols again, because the typed code may be for another form
        if (CTradeBarForm* const other = m_turnToFormOf ? m_turnToFormOf(code) : nullptr)
            return other;
        ShowText(id, code);
        return Problem{EntryPath::FindProblem(m_draft, id, code), id};
    }
    return this;
}

CTradeBarForm* CTradeBarForm::TakeCodes()
{
    const bool isNew = IsAnyCodeTyped();
    const auto form = EnterCodes();
    if (!form)
        return Complain(form.error()), nullptr;
    if (isNew)
        ::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::ShowSymbol,
                      ToParam(&(*form)->m_draft.GetOrder()));
    return *form;
}

// OnCodeLeft: enters a typed code when the focus moves to another control. The focus stays there.
void CTradeBarForm::OnCodeLeft()
{
    const CWnd* next = GetFocus();
    if (!next || next->GetTopLevelWindow() != GetTopLevelWindow() || !IsAnyCodeTyped() || next == GetDlgItem(Search)
        || next == GetDlgItem(ClearAll))
        return;
    if (const auto form = EnterCodes(); !form) {
        GetDlgItemAs<CEdit>(form.error().controlId)->SetWrongEntry(true);
        Beep();
        Tell(form.error());
    }
}

// OnEnter: moves the focus to the next stop. Only the Send button sends an order.
void CTradeBarForm::OnEnter(int controlId)
{
    CTradeBarForm* const form = TakeCodes();
    if (!form)
        return;
    if (form != this)
        return form->OnEnter(Symbol);
    if (const auto problem = FindProblemAt(controlId))
        return Complain(*problem);
    GotoDlgCtrl(EntryPath::FindNext(*this, controlId));
}

void CTradeBarForm::OnSearched()
{
    OnEnter(OfLeg(Symbol, m_draft.CountLegs() - 1));
}

void CTradeBarForm::OnEdited()
{
    m_problem = {};
    m_answers.LeaveLast();
    if (std::exchange(m_isLeftOver, false))
        m_draft.NoteDay(false);
    m_draft.NoteDay(HasBegun());
    m_helper.ReturnAccountUnlessFor(m_draft.GetProduct(0), NyT_BS::None);
}

void CTradeBarForm::ShowDraft()
{
    CPricedOrderForm::ShowDraft();
    ShowSendButton();
    SendControlEvent(FN_NOTICE);
}

BOOL CTradeBarForm::OnInitDialog()
{
    CPricedOrderForm::OnInitDialog();
    EntryPath::PutInOrder(*this);
    for (const int id : EntryPath::stops) {
        if (auto* side = EntryPath::IsSide(id) ? GetDlgItemAs<CButton>(id) : nullptr)
            side->SetNoFocus();  // a click on a side does not take the focus from a number field
    }
    m_given = m_draft.GetOrder();
    TradeHub()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void CTradeBarForm::OnSideChosen(UINT id)
{
    const CWnd* focus = GetFocus();
    const int at = focus && IsChild(focus) ? focus->GetDlgCtrlID() : 0;
    const int leg = LegOf(id);
    m_draft.SetSide(leg, static_cast<int>(id) == OfLeg(Buy, leg) ? NyT_BS::Buy : NyT_BS::Sell);
    Edited();
    if (at != Price && at != Quantity && at != Send)
        GotoDlgCtrl(GetDlgItem(id));
}

void CTradeBarForm::OnPricePicked(UINT, CQuoteStrip::Pick* pick, LRESULT*)
{
    const bool wasTyped = IsTyped();
    const char side = COrderUtil::GetTradeSetBS(m_draft.GetOrder().dealType, pick->side);
    if (side != NyT_BS::None && m_draft.CountLegs() == 1) {
        if (GetBS() != NyT_BS::None && GetBS() != side)
            m_draft.StartWith(m_draft.GetOrder());
        m_draft.SetSide(0, side);
    }
    if (pick->price == MARKET_PRICE)
        m_draft.SetPriceType(NyT_PT::Market);
    else
        m_draft.SetPrice(pick->price);
    if (!wasTyped)
        m_given = m_draft.GetOrder();
    Edited();
    pick->isDoubleClick ? GotoDlgCtrl(GetDlgItem(Quantity)) : TakeCursor();
}

void CTradeBarForm::OnClear()
{
    Clear();
    GotoDlgCtrl(GetDlgItem(Symbol));
}

// A session that begins or ends changes no entry, only what a press does. So the button tells it.
void CTradeBarForm::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (MayBeginDay(event) || EqualsNoCase(notice->symbol, m_draft.GetProduct(0)))
        ShowSendButton();
}
