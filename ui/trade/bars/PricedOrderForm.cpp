/*
 * Adds prices to COrderForm: the buttons for the sides, the price with its type and arrows, the
 * quotes and the estimated amount. Input goes one way, from a control's message into m_draft and
 * then to Edited; display goes the other way, from the draft to the controls in ShowDraft. As
 * writing to the price field raises the same message as typing, m_isShowing keeps the two apart.
 * The depth line is optional and exists only after AddDepthLine.
 */
#include "ui/trade/bars/PricedOrderForm.h"

#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeColor.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/Static.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/trade/PriceEntry.h"
#include "ui/trade/bars/FormControls.h"

using namespace FormControl;
using Words = CTradeFormatUtil;

namespace {

constexpr UINT IDS_LIMIT_PRICE = 59582;   // 限價
constexpr UINT IDS_PRICE_OF_SUM = 45637;  // 價格(一＋二)
constexpr UINT IDS_PRICE_OF_GAP = 45638;  // 價格(二－一)

constexpr int depthCellWidth = 100;
// How much of the side's colour is mixed into the background; more would be too strong for a whole form.
constexpr int tintPercent = 55;

int GroundOf(char side)
{
    using namespace ColorIndexVelt;
    return side == NyT_BS::Buy ? BuyGround : side == NyT_BS::Sell ? SellGround : Ground;
}

CString PriceTypeWord(int priceType)
{
    return priceType == NyT_PT::Limit ? LoadString(IDS_LIMIT_PRICE) : Words::FormatPrice({.priceType = priceType});
}

}  // namespace

// Messages not listed here go on to COrderForm's map. New quotes refresh the amount alone, while
// new system colours need the whole of ShowDraft, because ShowSides mixes its colours itself.
const MessageMap CPricedOrderForm::s_messages{
    &COrderForm::s_messages,
    {
        {WM_SIZE, &CPricedOrderForm::OnSize},
        {ControlEvent{CBN_SELCHANGE, PriceType}, &CPricedOrderForm::OnPriceTypeChosen},
        {ControlEvent{EN_CHANGE, Price}, &CPricedOrderForm::OnPriceTyped},
        {Notification{UDN_DELTAPOS, PriceStep}, &CPricedOrderForm::OnPriceStep},
        {ControlEvent{CQuoteStrip::QSN_CHANGED, QuoteLine}, &CPricedOrderForm::ShowAmount},
        {WM_SYSCOLORCHANGE, &CPricedOrderForm::ShowDraft},
    }};

CPricedOrderForm::CPricedOrderForm(int tradeType)
    : COrderForm(tradeType)
    , m_depth(DepthCellsOf, depthCellWidth)
{
}

// Puts the line below the present bottom edge and makes the form taller by the line and a margin,
// taken from the space under the Send button. With a bottom of 100 and Send ending at 92, the
// margin is 8 and the new height 100 + Measure::row + 8.
void CPricedOrderForm::AddDepthLine()
{
    const CRect client = GetClientRect();
    const int edge = client.bottom - GetDlgItemRect(Send).bottom;
    const CRect line(edge, client.bottom, client.right - edge, client.bottom + Measure::row);
    m_depth.Create(WS_VISIBLE, line, this, DepthLine);
    m_depth.Follow(m_draft.GetOrder());
    m_rows.AddLine(m_depth);
    SetWindowPos(nullptr, 0, 0, client.Width(), line.bottom + edge, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void CPricedOrderForm::EnableHandOver()
{
    // A form whose template has no such button is left as it is.
    if (CWnd* button = GetDlgItem(HandOver))
        button->ShowWindow(SW_SHOWNA);
    m_rows.Fit();
}

// Returns no colours for an order without a side, which leaves the button with its usual face.
std::optional<ButtonColors> CPricedOrderForm::FaceOf(char side)
{
    const Theme& theme = GetTheme();
    if (side == NyT_BS::None)
        return std::nullopt;
    return side == NyT_BS::Buy ? ButtonColors{theme.limitUp, theme.limitInk} : ButtonColors{theme.sell, theme.ground};
}

void CPricedOrderForm::ShowDraft()
{
    COrderForm::ShowDraft();
    ShowSides();
    ShowPrice();
    ShowAmount();
    m_quote.Follow(m_draft.GetOrder());
    // The window is missing until AddDepthLine was called, and the draft may be shown before that.
    if (m_depth.m_hWnd)
        m_depth.Follow(m_draft.GetOrder());
}

void CPricedOrderForm::DropNumbers()
{
    COrderForm::DropNumbers();
    // Must be done here, because ShowPrice leaves a text that is no valid price in its field when
    // the draft has no price either.
    ShowText(Price, "");
}

BOOL CPricedOrderForm::OnInitDialog()
{
    COrderForm::OnInitDialog();
    m_rows.TakeTemplate();
    m_rows.Fit();
    return TRUE;
}

void CPricedOrderForm::DoDataExchange(CDataExchange* exchange)
{
    COrderForm::DoDataExchange(exchange);
    DDX_Control(exchange, Price, m_price);
    DDX_Control(exchange, QuoteLine, m_quote);
}

void CPricedOrderForm::OnSize(UINT type, int cx, int cy)
{
    COrderForm::OnSize(type, cx, cy);
    m_rows.Fit();
}

void CPricedOrderForm::OnPriceTypeChosen()
{
    m_draft.SetPriceType(GetChosenCode(PriceType));
    Edited();
}

void CPricedOrderForm::OnPriceTyped()
{
    // EN_CHANGE also comes when the form itself writes the price; taking that for typing would
    // write the shown text back into the draft.
    if (m_isShowing)
        return;
    m_draft.SetPrice(ReadTypedPrice());
    Edited();
}

// The TRUE keeps the arrows from counting a position of their own: the draft works out the next
// price, and only the direction is taken from the control.
void CPricedOrderForm::OnPriceStep(NMUPDOWN* step, LRESULT* isHandled)
{
    *isHandled = TRUE;
    m_draft.StepPrice(step->iDelta > 0);
    Edited();
}

void CPricedOrderForm::ShowSides()
{
    const COrder& order = m_draft.GetOrder();
    // Goes through both legs; a form with a single leg has no buttons for the second, and these
    // are skipped.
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

void CPricedOrderForm::ShowPrice()
{
    const COrder& order = m_draft.GetOrder();
    ShowChoices(PriceType, m_draft.GetPriceTypes(), order.priceType, PriceTypeWord);
    // A text that is no valid price stays in the field, so that the user can correct it.
    const bool hasOwnPrice = m_draft.HasOwnPrice(), isFixed = order.tradeType == NyT_TT::FixedPrice;
    const std::optional<double> price = m_draft.GetPrice();
    // With a price of its own, the field is rewritten only if its text reads as another number
    // than the draft's, so typing is not disturbed: "900.0" stays when the draft holds 900.
    // Otherwise it takes the draft's price or is emptied, except at a fixed price, where a number
    // typed by mistake stays visible.
    if (hasOwnPrice ? price != ReadTypedPrice() : !isFixed)
        ShowText(Price, price ? PriceText(*price) : CString());
    // The banner appears in an empty field, so it can name the kind of price where no number is
    // needed.
    m_price.SetCueBanner(hasOwnPrice ? CString() : Words::FormatPrice(order));
    EnableDlgItem(PriceStep, !isFixed);
    ShowText(PriceTitle, LoadString(m_draft.AddsLegs() ? IDS_PRICE_OF_SUM : IDS_PRICE_OF_GAP));
}

void CPricedOrderForm::ShowAmount()
{
    COrder order = m_draft.GetOrder();
    // The amount of a stock order is the same for both sides, so it can be shown before the user has chosen one.
    if (order.bs == NyT_BS::None && COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures)
        order.bs = NyT_BS::Buy;
    // IsValid accepts a combination with price 0, so a missing price must be checked here.
    const bool isPriced = !m_draft.HasOwnPrice() || m_draft.GetPrice();
    // A quantity may split into several orders; the first one decides whether an amount can be
    // shown, though the estimate is made for the whole.
    const bool isKnown = isPriced && SplitOddShares(order).front().IsValid() == ORDER_VALID;
    ShowText(Amount, isKnown ? Words::FormatAmount(order, DealMgr()->EstimateAmount(order)) : NO_VALUE_TEXT);
    GetDlgItemAs<CStatic>(Amount)->SetTextColor(GetTheme().ink);
}

// Reads the text by the rules for the draft's product. The reason why a text is no price is
// dropped here; callers learn only that there is none.
std::optional<double> CPricedOrderForm::ReadTypedPrice() const
{
    const auto typed = ReadPrice(m_price.GetWindowText(), m_draft.GetOrder());
    return typed ? std::optional(*typed) : std::nullopt;
}
