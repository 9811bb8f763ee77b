/*
 * Turns the terms of an order into what its cells show: a start value, the choices with their
 * words, and colours from the current theme. The constructors pass these to the general cells of
 * EntryCells.h and keep no pointer to the order, so a later change of the order does not reach a
 * cell by itself.
 */
#include "ui/trade/OrderCells.h"

#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Keys.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_BUY_SHORT = 37201;   // 買
constexpr UINT IDS_SELL_SHORT = 37202;  // 賣

constexpr int mostPriceDecimals = 4;

// type_identity_t keeps the list out of the deduction: `Code` comes from the parameter of
// `wordFor` alone, and the codes are converted to it. The choices keep the order of the list.
template <class Code>
std::vector<CellChoice> ChoicesOf(CString (*wordFor)(Code), std::initializer_list<std::type_identity_t<Code>> codes)
{
    std::vector<CellChoice> choices;
    for (const Code code : codes)
        choices.push_back({code, wordFor(code)});
    return choices;
}

}  // namespace

COLORREF GetSideColor(char side)
{
    const Theme& theme = GetTheme();
    return side == NyT_BS::Buy ? theme.up : side == NyT_BS::Sell ? theme.sell : theme.ink;
}

// Only a change of exactly 0 gets the neutral ink; -0.05 already counts as a fall.
COLORREF GetTrendColor(double change)
{
    const Theme& theme = GetTheme();
    return change == 0 ? theme.ink : CColorSet::OfTrend(change > 0, theme.up, theme.down);
}

// Looks at the button at the moment of the call, so call it while the end of the entry is being
// handled. After an entry ended by Enter or Tab it gives false.
bool IsEntryEndedByPress()
{
    return IsKeyDown(VK_LBUTTON);
}

CVeltRecItemRadioBS::CVeltRecItemRadioBS(char side)
    : CVeltRecItemRadio(side, {{NyT_BS::Buy, LoadString(IDS_BUY_SHORT)}, {NyT_BS::Sell, LoadString(IDS_SELL_SHORT)}})
{
}

void CVeltRecItemRadioBS::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS*, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    // Uses the present value, not the side given to the constructor, so the colour follows the
    // user's choice.
    metrics->clrForeground = GetSideColor(static_cast<char>(GetValue()));
}

CVeltRecItemComboTT::CVeltRecItemComboTT(int tradeType)
    : CVeltRecItemCombo(tradeType,
                        ChoicesOf(CTradeFormatUtil::FormatTTString,
                                  {NyT_TT::WholeLots, NyT_TT::FixedPrice, NyT_TT::OddAfterHours, NyT_TT::OddInSession}))
{
}

CVeltRecItemComboOT::CVeltRecItemComboOT(int orderType)
    : CVeltRecItemCombo(orderType,
                        ChoicesOf(CTradeFormatUtil::FormatOTString, {NyT_OT::Cash, NyT_OT::Margin, NyT_OT::Short}))
{
}

CVeltRecItemComboCond::CVeltRecItemComboCond(char condition)
    : CVeltRecItemCombo(condition, ChoicesOf(CTradeFormatUtil::GetCondString,
                                             {NyT_COND::RestOfDay, NyT_COND::ImmediateOrCancel, NyT_COND::FillOrKill}))
{
}

CVeltRecItemComboOffset::CVeltRecItemComboOffset(int offset)
    : CVeltRecItemCombo(offset, ChoicesOf(CTradeFormatUtil::GetOffserString, {NyT_OFFSET::Automatic, NyT_OFFSET::Open,
                                                                              NyT_OFFSET::Close, NyT_OFFSET::DayTrade}))
{
}

CVeltRecItemVolume::CVeltRecItemVolume(const COrder& order)
    : CVeltRecItemComboSpin(CTradeFormatUtil::GetTT3(order, order.vol))
{
}

CVeltRecItemPrice::CVeltRecItemPrice(const COrder& order)
    : CVeltRecItemComboSpin(order.price, mostPriceDecimals)
{
    // The price of two legs is the difference between them, so 0 or -5 can be a real price.
    SetCanZero(order.HasTwoLegs());
    CanMinus(order.HasTwoLegs());
    const bool isFixed = order.tradeType == NyT_TT::FixedPrice;
    Enable(!isFixed);
    // A fixed-price trade leaves no price to enter: GetKind gives Market whatever the order's own
    // price type is. Both limit types skip SetKind and keep the number.
    if (isFixed)
        SetKind(NyT_PT::Market, CTradeFormatUtil::FormatPrice(order));
    else if (order.priceType != NyT_PT::Limit && order.priceType != NyT_PT::LongLivedLimit)
        SetKind(order.priceType, CTradeFormatUtil::FormatPrice(order));
}
