/*
 * Turns one typed value into a changed order. Trade notices and OK both run OnTradeNotice first,
 * which brings the order up to date and redraws it; MakeChange then judges the field's text
 * against that state and gives a changed copy or the reason for a refusal. The spin buttons and
 * clicks on a quote fill the field but leave the order alone. m_nModifyType must be set before the
 * dialog opens, because the captions, the starting text and the checks depend on it.
 */
#include "ui/trade/OrderModify.h"

#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/Static.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/PriceEntry.h"

namespace {

constexpr UINT IDD_ORDER_CHANGE = 45610;
constexpr int IDC_SIDE = 1100, IDC_PRODUCT = 1101, IDC_SIZE = 1102, IDC_TERMS = 1103, IDC_QUOTE = 1104;
constexpr int IDC_PROMPT = 1105, IDC_VALUE = 1106, IDC_STEP = 1107, IDC_UNIT = 1108, IDC_PROBLEM = 1109;

constexpr UINT IDS_CHANGE_QUANTITY = 45650;  // 改量
constexpr UINT IDS_CHANGE_PRICE = 45651;     // 改價
constexpr UINT IDS_NEW_QUANTITY = 45652;     // 剩餘數量改為
constexpr UINT IDS_NEW_PRICE = 45653;        // 價格改為
constexpr UINT IDS_ORDER_PROGRESS = 45654;   // 書號 %s　委託 %s　已成交 %s
constexpr UINT IDS_QUANTITY_RANGE = 45655;   // 請輸入 1 到 %d；要全部取消請用刪單
constexpr UINT IDS_CANNOT_REDUCE = 45656;    // 已無法再減量；要全部取消請用刪單
constexpr UINT IDS_SAME_PRICE = 45657;       // 價格沒有改變
constexpr UINT IDS_NOTHING_LEFT = 45658;     // 沒有剩餘可改：已成交 %s，已取消 %s

constexpr int headlinePixels = 22;
constexpr int quoteCellWidth = 174;

using Words = CTradeFormatUtil;
constexpr int termWords = Words::TradeType | Words::CreditOrOffset | Words::Condition;

}  // namespace

const MessageMap COrderModify::s_messages{
    &CDialog::s_messages,
    {
        {Notification{UDN_DELTAPOS, IDC_STEP}, &COrderModify::OnStep},
        {Notification{CQuoteStrip::QSN_PICKED, IDC_QUOTE}, &COrderModify::OnPricePicked},
        {ControlEvent{EN_CHANGE, IDC_VALUE}, &COrderModify::OnTyped},
        {WM_TRADE_NOTICE, &COrderModify::OnTradeNotice},
        {WM_SYSCOLORCHANGE, &COrderModify::ShowOrder},
        {WM_DESTROY, &COrderModify::OnDestroy},
    }};

// The dialog holds a reference, so the order must outlive it. A price taken over from the broker
// in OnTradeNotice stays in the caller's order even if the user cancels.
COrderModify::COrderModify(COrder& order, CWnd* owner)
    : CDialog(IDD_ORDER_CHANGE, owner)
    , m_order(order)
    , m_quote(SummaryCellsOf, quoteCellWidth)
{
}

CString COrderModify::DescribeTerms(const COrder& order) const
{
    return Words::FormatTTString(order.GetTradeType());
}

CString COrderModifyStock::DescribeTerms(const COrder& order) const
{
    return Words::FormatStockTypeString(order, termWords);
}

CString COrderModifyFutOpt::DescribeTerms(const COrder& order) const
{
    return Words::FormatFutOptTypeString(order, order.bs, termWords);
}

BOOL COrderModify::OnInitDialog()
{
    CDialog::OnInitDialog();
    ShowOrder();
    const bool isPrice = m_nModifyType == Price;
    SetWindowText(LoadString(isPrice ? IDS_CHANGE_PRICE : IDS_CHANGE_QUANTITY));
    SetDlgItemText(IDC_PROMPT, LoadString(isPrice ? IDS_NEW_PRICE : IDS_NEW_QUANTITY));
    SetDlgItemText(IDC_UNIT, isPrice ? CString() : Words::GetVolUnitTypeString(m_order));
    m_value.SetWindowText(isPrice ? PriceText(m_order.price) : CString(std::to_string(GetUnitsLeft())));
    TradeHub()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void COrderModify::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_VALUE, m_value);
    DDX_Control(exchange, IDC_QUOTE, m_quote);
}

void COrderModify::OnOK()
{
    OnTradeNotice();
    const Result<COrder, CString> changed = MakeChange();
    if (!changed) {
        SetDlgItemText(IDC_PROBLEM, changed.error());
        return m_value.Refuse();
    }
    m_order = *changed;
    m_press = CSeenPicture::GetTimes();
    EndDialog(IDOK);
}

// TRUE tells the spin button not to move its own position, since the number lives in the edit
// field.
void COrderModify::OnStep(NMUPDOWN* step, LRESULT* isHandled)
{
    *isHandled = TRUE;
    if (m_nModifyType == Price) {
        const double price = ReadPrice(m_value.GetWindowText(), m_order).value_or(m_order.price);
        m_value.SetWindowText(PriceText(FindNextPrice(m_order, price, step->iDelta > 0).value_or(price)));
    } else {
        // At least 1, because std::clamp needs a lower bound that is not above the upper one. With
        // 3 units left, a step up from 3 stays at 3 and a step down gives 2.
        const int most = std::max(GetUnitsLeft(), 1);
        const double units = ReadTypedNumber(m_value.GetWindowText()).value_or(most);
        SetDlgItemInt(IDC_VALUE, static_cast<int>(std::clamp<double>(units + step->iDelta, 1, most)));
    }
    m_value.SetSel(0, -1);
}

void COrderModify::OnPricePicked(CQuoteStrip::Pick* pick, LRESULT*)
{
    // WithNewPrice makes a limit order, so the marker for the market price must not get into the
    // field.
    if (m_nModifyType == Price && pick->price != MARKET_PRICE)
        m_value.SetWindowText(PriceText(pick->price));
    GotoDlgCtrl(&m_value);
}

// A message belongs to the text it was shown for. Once it is gone, OnTradeNotice raises no new one
// for a half-typed value unless the order is over.
void COrderModify::OnTyped()
{
    SetDlgItemText(IDC_PROBLEM, "");
}

void COrderModify::OnTradeNotice()
{
    COrderUtil::TakeNewFills(m_order);
    // An earlier change of the price may have been answered since the order was read.
    if (const std::optional<COrder> told = COrderUtil::FindAtBroker(m_order, m_order.oid))
        std::tie(m_order.price, m_order.priceType) = std::tie(told->price, told->priceType);
    ShowOrder();
    // A message already on show is judged again, since new fills can change it: with 3 units left
    // the range ends at 2, and after one more unit is filled it ends at 1.
    if (const auto changed = MakeChange(); IsOver() || !GetDlgItemText(IDC_PROBLEM).empty())
        SetDlgItemText(IDC_PROBLEM, changed ? CString() : changed.error());
}

void COrderModify::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void COrderModify::ShowOrder()
{
    const auto quantity = [&](int shares) { return Words::FormatQuantity(m_order, shares); };
    const CFont headline(FACE_INTERFACE, headlinePixels);
    const auto show = [&](int id, cstr text, COLORREF color, bool isLarge) {
        CStatic& label = *GetDlgItemAs<CStatic>(id);
        label.SetWindowText(text);
        label.SetTextColor(color);
        label.SetFont(isLarge ? &headline : GetFont());
    };
    const Theme& theme = GetTheme();
    const char side = m_order.GetNetSide();
    show(IDC_SIDE, Words::GetSideString(side), GetSideColor(side), true);
    show(IDC_PRODUCT, m_order.FormatSymbolString(), theme.ink, !m_order.HasTwoLegs());
    show(IDC_SIZE, Words::FormatPrice(m_order) + " × " + quantity(m_order.curVol - m_order.matchVol), theme.ink, true);
    const CString progress =
        Format(LoadString(IDS_ORDER_PROGRESS), m_order.orderNo, quantity(m_order.curVol), quantity(m_order.matchVol));
    show(IDC_TERMS, DescribeTerms(m_order) + "　" + progress, theme.label, false);
    GetDlgItemAs<CStatic>(IDC_PROBLEM)->SetTextColor(theme.state);
    m_quote.Follow(m_order);
}

// Counts in steps of the order's volume, not in raw volume. With curVol 5000, matchVol 2000 and a
// step of 1000 it returns 3.
int COrderModify::GetUnitsLeft() const
{
    return (m_order.curVol - m_order.matchVol) / m_order.GetVolStep();
}

Result<COrder, CString> COrderModify::MakeChange() const
{
    // Comes before the checks of the text, because no entry can help once nothing is left. IsOver
    // wants curVol plus cancelVol above 0, so an order with both still at 0 does not count as
    // finished.
    if (IsOver())
        return Format(LoadString(IDS_NOTHING_LEFT), Words::FormatQuantity(m_order, m_order.matchVol),
                      Words::FormatQuantity(m_order, m_order.cancelVol));
    return m_nModifyType == Price ? WithNewPrice() : WithNewQuantity();
}

// Returns the order with the new quantity, or the reason why that is invalid. Quantities can only be reduced. The
// broker needs the new total, including what has been filled.
Result<COrder, CString> COrderModify::WithNewQuantity() const
{
    // One less than what is left, since an equal number would be no reduction. With 1 unit left
    // this gives 0, and the test below answers before a range of 1 to 0 could be shown.
    const int most = GetUnitsLeft() - 1;
    const auto units = ReadTypedNumber(m_value.GetWindowText(), {.most = static_cast<double>(most)});
    if (most < 1)
        return LoadString(IDS_CANNOT_REDUCE);
    if (!units)
        return units.error() == EntryFault::Unreadable ? DescribeFault(units.error())
                                                       : Format(LoadString(IDS_QUANTITY_RANGE), most);
    COrder changed = m_order;
    // With 2000 filled, a step of 1000 and 2 typed, the new total is 2000 + 2 × 1000 = 4000.
    changed.vol = m_order.matchVol + static_cast<int>(*units) * m_order.GetVolStep();
    return changed;
}

Result<COrder, CString> COrderModify::WithNewPrice() const
{
    const auto price = ReadPrice(m_value.GetWindowText(), m_order);
    if (const CString problem = FindEntryProblem(m_value.GetWindowText(), PriceRuleOf(m_order)); !problem.empty())
        return problem;
    // Compares the texts, so two doubles that differ by less than the display shows count as the
    // same price.
    if (price && PriceText(*price) == PriceText(m_order.price))
        return LoadString(IDS_SAME_PRICE);
    COrder changed = m_order;
    changed.priceType = NyT_PT::Limit;
    // The 0 is a filler: without a price the check below yields ORDER_NO_PRICE, and the copy is
    // dropped.
    changed.price = price.value_or(0);
    if (const int check = price ? changed.IsValid(AUTH_OPTION::ChangePrice) : ORDER_NO_PRICE; check != ORDER_VALID)
        return COrderUtil::OrderCheckErrorString(check);
    return changed;
}
