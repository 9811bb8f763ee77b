// CTradeBarForm: finds what is wrong with the order, sends it, and tells what became of it.
#include "ui/trade/bars/TradeBarForm.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/controls/Button.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/trade/OrderGate.h"
#include "ui/trade/bars/EntryPath.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;
using Words = CTradeFormatUtil;

namespace {

constexpr UINT IDS_SEND = 45632;            // 下單
constexpr UINT IDS_SENDING = 45634;         // 委託處理中...
constexpr UINT IDS_NOT_FOLLOWED = 45951;    // 輸入中的委託保留，未換為 %s
constexpr UINT IDS_KEPT_BEHIND = 45949;     // 其他頁籤輸入中的委託保留，未換為 %s
constexpr UINT IDS_BESIDE_EARLIER = 45955;  // %s　前一筆%s
constexpr UINT IDS_NOT_LISTED = 48871;      // 此處的多筆下單不收這類商品，未加入
constexpr UINT IDS_PRE_ORDER = 45947;       // 預約%s

constexpr UINT_PTR lookAgain = 1;
constexpr UINT lookAgainMs = 250;  // interval in which the form checks whether its order can be sent again

}  // namespace

COrderAnswers::Notice CTradeBarForm::GetNotice() const
{
    const COrder& order = m_draft.GetOrder();
    const auto state = GetState();
    if (state == COrdersUnderWay::State::Unanswered) {
        const auto find = [&](COrdersUnderWay::Same same) {
            return OrdersUnderWay().FindUnanswered(order, OrderAction::New, same, COrdersUnderWay::Time::clock::now());
        };
        const auto equal = find(COrdersUnderWay::Same::Price), all = find(COrdersUnderWay::Same::Side);
        const COrder* sent = !equal.empty() ? equal.back() : !all.empty() ? all.back() : nullptr;
        // The broker may have answered, but not about the order.
        const CString said = sent ? sent->resultText : CString();
        const CString text = said.empty() ? COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED) : said;
        // An order at another price is named, because `text` would be taken for the one in the form.
        return {sent && equal.empty() ? CString(Words::Describe(*sent) + "　" + text) : text, true};
    }
    if (m_helper.CanDeal() && m_helper.GetAccounts().empty())
        return {GetAccountProblem(), true};
    CString problem = m_problem.text;
    // A problem with the account is looked up anew, because a login or a choice in another form may have solved it.
    if (m_problem.controlId == Account)
        problem = HasAccount() ? CString() : GetAccountProblem();
    if (problem.empty() && !m_leftOut.prodId.empty() && !HasSameSymbols(m_leftOut, order))
        problem = Format(LoadString(IsTyped() ? IDS_NOT_FOLLOWED : IDS_KEPT_BEHIND), m_leftOut.FormatSymbolString());
    const COrderAnswers::Notice earlier = m_answers.GetNotice(order);
    if (!problem.empty())
        return {earlier.text.empty() ? problem : Format(LoadString(IDS_BESIDE_EARLIER), problem, earlier.text), true};
    if (!earlier.text.empty())
        return earlier;
    return {state == COrdersUnderWay::State::UnderWay ? LoadString(IDS_SENDING) : CString()};
}

void CTradeBarForm::OnSend()
{
    if (!m_helper.CanDeal())
        return Tell({GetAccountProblem(), Account});
    if (const auto problem = FindProblem())
        return Complain(*problem);
    const COrder sent = m_draft.GetOrder();
    std::vector<COrder> pieces = SplitOddShares(sent);
    const HWND self = m_hWnd;
    auto ticket =
        COrderGate::Admit(*this, CTradeUtility::ArrayOf(pieces), AUTH_OPTION::New,
                          GetPlaces(*this, {Account, Symbol, OfLeg(Symbol, 1), Buy, Sell, Price, Quantity, Send}));
    if (!IsWindow(self))
        return;
    if (!ticket) {
        // A click puts the cursor on the button. Left there after the form's order has gone, the next Enter would send
        // it once more.
        if (!IsTyped())
            GotoDlgCtrl(GetDlgItem(Symbol));
        return;
    }
    m_answers.Await(ticket->GetOrders());
    // Makes IsTyped return false: if the page changes to another symbol, the form takes it over, even before the broker
    // has answered.
    m_given = sent;
    // Admit may have asked the broker about an earlier order first. What the user has typed meanwhile is his next
    // order: the answer to this one must not clear it.
    if (IsTyped())
        m_answers.LeaveLast();
    m_leftOut = {};
    m_problem = {};
    GotoDlgCtrl(GetDlgItem(Symbol));
    ShowDraft();
    ::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::SendOrders, ToParam(&*ticket));
    ticket.reset();
    if (IsWindow(self))
        TakeOutcomes(pieces);
}

// Side, price and quantity may be missing, because the user can enter them in the list of orders.
void CTradeBarForm::OnHandOver()
{
    if (const auto problem = FindProblemAt(Account))
        return Complain(*problem);
    for (const int id : EntryPath::stops) {
        const bool isNeeded = EntryPath::IsCode(id) || (EntryPath::IsSide(id) && m_draft.CountLegs() == 2);
        const bool isNumber = (id == Price || id == Quantity) && !GetDlgItemText(id).empty();
        if (const auto problem = isNeeded || isNumber ? FindProblemAt(id) : std::nullopt)
            return Complain(*problem);
    }
    COrder order = m_given = m_draft.GetOrder();
    GotoDlgCtrl(GetDlgItem(Symbol));
    const HWND self = m_hWnd;
    if (!::SendMessage(HandleOf(GetParent()->GetOwner()), WM_TRADE_FRAME, TradeFrame::HandOverOrder, ToParam(&order))
        && IsWindow(self))
        Tell({LoadString(IDS_NOT_LISTED)});
}

void CTradeBarForm::OnOrdersLookedUp(const OrderArray* orders)
{
    std::vector<COrder> outcomes;
    for (const COrder* order : *orders)
        outcomes.push_back(*order);
    TakeOutcomes(outcomes);
}

void CTradeBarForm::OnTradeNotice()
{
    if (m_answers.DropOldNotice())
        SendControlEvent(FN_NOTICE);
}

void CTradeBarForm::OnTimer(UINT_PTR id)
{
    KillTimer(id);
    ShowSendButton();
    SendControlEvent(FN_NOTICE);
}

void CTradeBarForm::ShowSendButton()
{
    const COrder& order = m_draft.GetOrder();
    const char side = order.GetNetSide();
    const CString quantity = order.vol > 0 ? " " + Words::FormatQuantity(order, order.vol) : CString();
    // `kind` names only what isn't usual, so that the user sees when it is left from his last order.
    CString kind = order.tradeType != m_draft.GetTradeTypes().front() ? Words::FormatTTString(order.tradeType) : "";
    kind += order.orderType != m_draft.GetOrderTypes().front() ? Words::FormatOTString(order.orderType) : "";
    const CString name = kind + Words::GetSideString(side) + quantity;
    const bool waits = DealMgr()->WouldWait(order);
    ShowText(Send, side == NyT_BS::None ? LoadString(IDS_SEND)
                   : waits              ? Format(LoadString(IDS_PRE_ORDER), name)
                                        : name);
    // The button only looks disabled: a click tells why the order can't be sent.
    const ButtonColors grey{GetTheme().panel, GetTheme().faint};
    GetDlgItemAs<CButton>(Send)->SetColors(CanSend() ? FaceOf(side) : grey);
    if (!CanSend())
        SetTimer(lookAgain, lookAgainMs);
}

COrdersUnderWay::State CTradeBarForm::GetState() const
{
    return OrdersUnderWay().Find(m_draft.GetOrder(), OrderAction::New, COrdersUnderWay::Same::Side, {},
                                 std::chrono::steady_clock::now());
}

bool CTradeBarForm::CanSend() const
{
    return m_helper.CanDeal() && GetState() < COrdersUnderWay::State::Asked;
}

std::optional<CTradeBarForm::Problem> CTradeBarForm::FindProblemAt(int controlId) const
{
    if (controlId == Account && !HasAccount())
        return Problem{GetAccountProblem(), Account};
    const CString text =
        GetDlgItem(controlId) ? EntryPath::FindProblem(m_draft, controlId, GetDlgItemText(controlId)) : CString();
    return text.empty() ? std::nullopt : std::optional(Problem{text, controlId});
}

std::optional<CTradeBarForm::Problem> CTradeBarForm::FindProblem() const
{
    if (const auto problem = FindProblemAt(Account))
        return problem;
    for (const int id : EntryPath::stops) {
        if (const auto problem = FindProblemAt(id))
            return problem;
    }
    if (const auto problem = FindProblemAt(Credit))
        return problem;
    const ORDER_CHECK_ERROR error = SplitOddShares(m_draft.GetOrder())[0].IsValid();
    return error == ORDER_VALID ? std::nullopt
                                : std::optional(Problem{COrderUtil::OrderCheckErrorString(error),
                                                        error == ORDER_BAD_CONDITION ? Condition : Symbol});
}

LRESULT CTradeBarForm::OnNotSent(WPARAM, LPARAM reason)
{
    Tell({*FromParam<const CString>(reason)});
    return TRUE;
}

void CTradeBarForm::Tell(const Problem& problem)
{
    m_problem = problem;
    SendControlEvent(FN_NOTICE);
}

void CTradeBarForm::Complain(const Problem& problem)
{
    RejectEntry(problem.controlId);
    Tell(problem);
}

void CTradeBarForm::TakeOutcomes(const std::vector<COrder>& pieces)
{
    for (const COrder& outcome : m_answers.Take(pieces)) {
        m_answers.Tell(outcome);
        if (m_answers.IsOfLast(outcome))
            FinishOrder(outcome);
        ShowDraft();
    }
    OnTradeNotice();  // an order can have expired before its acceptance is told
}

// FinishOrder: after an accepted order, keeps the part that is still to be sent, or clears what the settings say.
void CTradeBarForm::FinishOrder(const COrder& answered)
{
    if (IsUnanswered(answered.sendState))
        return;
    if (answered.sendState != SendState::Accepted) {
        m_given = {};  // a refused order counts as typed by the user, so that no other order replaces it in the form
        return;
    }
    if (const int left = m_draft.GetOrder().vol - answered.vol; left > 0)
        return m_draft.SetUnits(left / m_draft.GetOrder().GetVolUnit());
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    if (!settings)
        return;
    m_draft.ClearAfterOrder(settings->GetAfterOrderWord(answered.dealType));
    m_helper.ReturnAccount();
    if (m_draft.GetProduct(0).empty())
        ShowSymbols();
    m_given = m_draft.GetOrder();
    m_draft.NoteDay(HasBegun());
    m_isLeftOver = true;
}
