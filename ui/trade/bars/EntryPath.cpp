/*
 * Decides where the focus goes in an order form after Enter, Tab or a typed character, and which
 * message holds it at a field. FindProblem picks a check by control id; the checks for code, price
 * and quantity start from the text of the field, go on to the order in the draft, and return the
 * first problem they meet. They change copies of that order, so the draft stays as it is.
 * PutInOrder arranges the tab order, which LeadsOnByTab and FindNext then read through
 * GetNextTabStop.
 */
#include "ui/trade/bars/EntryPath.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/resources/Resources.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/OrderDraft.h"

using namespace FormControl;

namespace {

constexpr UINT IDS_UNKNOWN_SYMBOL = 37005;   // 商品代碼錯誤
constexpr UINT IDS_NO_QUANTITY = 37460;      // 請填入委託數量
constexpr UINT IDS_NO_OWN_PRICE = 45959;     // 定盤交易不可指定價格
constexpr UINT IDS_SAFETY_SETTINGS = 62650;  // 下單保險設定

// The sequence matters: PutInOrder moves these to the end one after another, so PriceType comes
// last of all.
constexpr int listsOfTerms[] = {TradeType, Credit, Offset, Condition, PriceType};

CString TextOf(ORDER_CHECK_ERROR error)
{
    return error == ORDER_VALID ? CString() : COrderUtil::OrderCheckErrorString(error);
}

// Checks the whole order against the user's safety limits. The check at the time of sending sees only the pieces of a
// split order.
CString FindBreach(const COrder& order, int rules)
{
    // Without settings there are no limits to break, and the order passes.
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CString breach = settings ? settings->safety.FindBreach(order, rules) : CString();
    return breach.empty() ? CString() : LoadString(IDS_SAFETY_SETTINGS) + "：" + breach;
}

CString FindCodeProblem(const COrderDraft& draft, int leg, cstr text)
{
    const SharedAttr symbol = COrderDraft::FindSymbol(text);
    if (!symbol)
        return LoadString(IDS_UNKNOWN_SYMBOL);
    if (COrderUtil::HasEnded(symbol->id))
        return TextOf(ORDER_ENDED);
    if (!draft.Takes(*symbol))
        return TextOf(ORDER_BAD_TRADE_TYPE);
    // The limits are checked for the product that the text names, whatever product the draft holds
    // at this moment.
    COrder order = draft.GetOrder();
    order.prodId = symbol->id;
    // For the second leg the question is instead whether the two products in the draft fit
    // together.
    return leg == 0 ? FindBreach(order, CTradeSafeSetting::ExcludedList | CTradeSafeSetting::OnlyList)
                    : COrderUtil::FindLegsProblem(draft.GetProduct(0), draft.GetProduct(1));
}

CString FindPriceProblem(const COrderDraft& draft, cstr text)
{
    COrder order = draft.GetOrder();
    // A draft without a price of its own accepts just an empty field; the checks below would ask
    // for a price.
    if (!draft.HasOwnPrice())
        return text.empty() ? CString() : LoadString(IDS_NO_OWN_PRICE);
    if (const CString unread = FindEntryProblem(text, PriceRuleOf(order)); !unread.empty())
        return unread;
    // Comes after the check of the text, so that an unreadable price gets its own message and not
    // the one for a missing price.
    if (!draft.GetPrice())
        return TextOf(ORDER_NO_PRICE);
    // The quantity and the side get any valid value, because only the price is checked here.
    order.vol = order.GetVolUnit();
    if (order.GetNetSide() == NyT_BS::None)
        order.bs = order.bs2 = NyT_BS::Buy;
    // IsValid judges the whole order. Errors other than these four belong to other fields and are
    // not reported at the price.
    const ORDER_CHECK_ERROR error = order.IsValid();
    const bool isOfPrice = error == ORDER_NO_PRICE || error == ORDER_OFF_GRID || error == ORDER_WRONG_SIGN
                           || error == ORDER_OUTSIDE_LIMITS;
    return isOfPrice ? TextOf(error) : FindBreach(order, CTradeSafeSetting::PriceBan);
}

CString FindQuantityProblem(const COrderDraft& draft, cstr text)
{
    if (const CString unread = FindEntryProblem(text); !unread.empty())
        return unread;
    if (!draft.GetUnits())
        return LoadString(IDS_NO_QUANTITY);
    // The permitted quantity is judged by the first piece of a split order, but the safety limits
    // below by the whole order.
    const COrder order = SplitOddShares(draft.GetOrder())[0];
    if (!order.CheckVolValid())
        return TextOf(ORDER_BAD_QUANTITY) + " "
               + CTradeFormatUtil::FormatQuantity(order, order.GetMaxVol() * order.GetVolUnit());
    return FindBreach(draft.GetOrder(), CTradeSafeSetting::MaxUnits | CTradeSafeSetting::MaxAmount);
}

}  // namespace

bool EntryPath::IsCode(int control)
{
    return control == Symbol || control == OfLeg(Symbol, 1);
}

bool EntryPath::IsSide(int control)
{
    return control == Buy || control == Sell || control == OfLeg(Buy, 1) || control == OfLeg(Sell, 1);
}

bool EntryPath::IsListOfTerms(int control)
{
    return std::ranges::count(listsOfTerms, control) > 0;
}

void EntryPath::PutInOrder(const CWnd& form)
{
    const auto put = [&](int id, const CWnd& end) {
        if (CWnd* control = form.GetDlgItem(id))
            control->SetWindowPos(&end, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    };
    // Each control is put on top of those before it, so the loop runs backwards: Send goes first
    // and ends lowest, Symbol goes last and ends on top.
    for (const int stop : std::views::reverse(stops))
        put(stop, CWnd::wndTop);
    for (const int list : listsOfTerms)
        put(list, CWnd::wndBottom);
}

bool EntryPath::LeadsOnByTab(const CWnd& form, int control)
{
    // In a list, Tab leads on if the next tab stop is not a list as well.
    if (!IsListOfTerms(control))
        return control != Send && std::ranges::count(stops, control) > 0;
    return !IsListOfTerms(GetNextTabStop(form, form.GetDlgItem(control))->GetDlgCtrlID());
}

// For the second leg's Buy, 1123, LegOf gives (1123 - 1110) / 10 = 1 and OfLeg turns Sell into
// 1124, where the search for the next stop starts.
CWnd* EntryPath::FindNext(const CWnd& form, int control)
{
    if (std::ranges::count(stops, control) == 0)
        return form.GetDlgItem(IsListOfTerms(control) ? Price : Symbol);
    // The buttons 買進 and 賣出 count as one stop. From both, the focus moves to the control after 賣出.
    return GetNextTabStop(form, form.GetDlgItem(IsSide(control) ? OfLeg(Sell, LegOf(control)) : control));
}

int EntryPath::FindFieldOf(char typed, int control)
{
    // A 5 typed on a Buy button goes to Price, a letter typed there to Symbol.
    const bool isNumber = (typed >= '0' && typed <= '9') || typed == '-' || typed == '.';
    return isNumber && (IsSide(control) || IsListOfTerms(control)) ? Price : Symbol;
}

CString EntryPath::FindProblem(const COrderDraft& draft, int control, cstr text)
{
    const COrder& order = draft.GetOrder();
    switch (control) {
    case Symbol: return FindCodeProblem(draft, 0, text);
    case OfLeg(Symbol, 1): return FindCodeProblem(draft, 1, text);
    case Buy:
    case Sell: return order.bs == NyT_BS::None ? TextOf(ORDER_NO_SIDE) : CString();
    case OfLeg(Buy, 1):
    case OfLeg(Sell, 1): return order.bs2 == NyT_BS::None ? TextOf(ORDER_NO_SIDE) : CString();
    case Price: return FindPriceProblem(draft, text);
    case Quantity: return FindQuantityProblem(draft, text);
    case Credit: return FindBreach(order, CTradeSafeSetting::CreditBan);
    default: return {};
    }
}
