/*
 * Turns an order or report into the words shown for it: the status, account, detail and time of a
 * card, its title, a line for a fill, a failure text and a view spec. EventOf first reduces the
 * report's flags to one event, and the status and detail functions branch on that event. DetailOf
 * then chooses between foreign, contract and stock terms by the deal type. A text function returns
 * an empty string where it has nothing to tell, and JoinFilled drops such parts, so no stray
 * separators appear. Nothing is kept between calls.
 */
#include "trade/messages/ReportTexts.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/messages/ReportRecords.h"

namespace {

constexpr UINT IDS_LAPSED = 21143;            // 委託失效
constexpr UINT IDS_SUCCEEDED = 37168;         // 成功
constexpr UINT IDS_FAILED = 37169;            // 失敗
constexpr UINT IDS_MARKET = 37229;            // 市價
constexpr UINT IDS_LONG_LIVED = 37230;        // 長效單
constexpr UINT IDS_FIXED_PRICE = 37231;       // 定價
constexpr UINT IDS_ORDER_REPORT = 37235;      // 委託回報
constexpr UINT IDS_FILL_REPORT = 37236;       // 成交回報
constexpr UINT IDS_ACTIVE_REPORT = 37237;     // 主動回報
constexpr UINT IDS_TAKEN_BACK = 37243;        // 取消
constexpr UINT IDS_ADDED = 37244;             // 增加
constexpr UINT IDS_CANCEL = 37250;            // 刪單
constexpr UINT IDS_QUANTITY_CHANGE = 37251;   // 改量
constexpr UINT IDS_CANCEL_SUCCEEDED = 37252;  // 委託單刪除成功
constexpr UINT IDS_CANCEL_FAILED = 37253;     // 委託單刪除失敗
constexpr UINT IDS_PRE_ORDER = 37254;         // 預約
constexpr UINT IDS_ORDER = 37255;             // 委託
constexpr UINT IDS_FILLED_WHOLLY = 37256;     // 完全成交
constexpr UINT IDS_FILLED_PARTLY = 37257;     // 部分成交
constexpr UINT IDS_SHARES_LEFT = 37259;       // \n剩餘有效股數
constexpr UINT IDS_ABROAD_ORDER = 37265;      // 原委託 %d股, %s %s   已取消 %d股, 已成交 %d股
constexpr UINT IDS_ABROAD_PRE_ORDER = 37266;  // 預約委託 %d股, %s %s
constexpr UINT IDS_ABROAD_FILL = 37267;       // 本次成交　%d股, 成交價 %s %s
constexpr UINT IDS_ABROAD_CHANGE = 37268;     // 取消股數 %d股 %s
constexpr UINT IDS_SHARES = 37274;            // 股
constexpr UINT IDS_DOLLARS = 41055;           // 元
constexpr UINT IDS_POINTS = 41056;            // 點
constexpr UINT IDS_CANCEL_OR_CHANGE = 45699;  // 刪改單
constexpr UINT IDS_STOCK_TERMS = 58104;       // %s%s %s%s
constexpr UINT IDS_STOCK_CANCEL = 58105;      // 取消 %s%s
constexpr UINT IDS_STOCK_CHANGE = 58106;      // %s %s%s, 剩餘 %s%s
constexpr UINT IDS_CONTRACT_TERMS = 58107;    // %d口 %s%s
constexpr UINT IDS_CONTRACT_CANCEL = 58108;   // 取消 %d口
constexpr UINT IDS_CONTRACT_CHANGE = 58109;   // 取消 %d口, 剩餘 %d口
constexpr UINT IDS_MARKED_TERMS = 58111;      // %d股, %s %s
constexpr UINT IDS_MARKED_LEFT = 58112;       // %d股 %s %s
constexpr UINT IDS_MARKED_CANCEL = 58114;     // 取消: %d股
constexpr UINT IDS_FILL_TEXT = 58115;         // %s %s 成交
constexpr UINT IDS_NEW_PRICE = 58116;         // 改價 %s %s%s
constexpr UINT IDS_PRICE_CHANGE = 59311;      // 改價
constexpr UINT IDS_FOREIGN_MONEY = 62976;     // 外幣

// Compared with the priceType of foreign orders; OverseasDetail then adds the long-lived words in
// brackets after the side.
constexpr int longLivedPriceType = 5;

enum class Event { PreOrder, Cancel, QuantityChange, PriceChange, Fill, NewOrder };

// Tests the flags in order of precedence, and the first match wins: a report with both Cancel and
// Fill set counts as a cancel. Without any of the tested flags it is a new order. Flags of
// ReportFlag and MoreReportFlag are read from the same number, so a new flag in one must not reuse
// a bit of the other.
Event EventOf(const COrder& order)
{
    const int flags = order.report.flags;
    return flags & MoreReportFlag::PreOrder      ? Event::PreOrder
           : flags & ReportFlag::Cancel          ? Event::Cancel
           : flags & ReportFlag::QuantityChange  ? Event::QuantityChange
           : flags & MoreReportFlag::PriceChange ? Event::PriceChange
           : flags & ReportFlag::Fill            ? Event::Fill
                                                 : Event::NewOrder;
}

// The values must fit the placeholders of the string resource in number, order and type, so a
// changed string needs a look at its callers. IDS_CONTRACT_CANCEL with 3 gives "取消 3口".
template <class... Values>
CString Say(UINT textId, const Values&... values)
{
    return Format(LoadString(textId), values...);
}

// Takes the parts by value because it erases the empty ones before joining: "a", "" and "b" become
// "a b", with one separator. If all are empty, there is nothing to join.
CString JoinFilled(std::vector<CString> parts, std::string_view separator = " ")
{
    std::erase_if(parts, [](cstr part) { return part.empty(); });
    return Join(parts, separator);
}

CString ResultWord(const COrder& order)
{
    return Say(HasFailed(order) ? IDS_FAILED : IDS_SUCCEEDED);
}

// True when the market cancelled the order because it was not filled in time. Such a report gives its reason in words;
// other cancels have at most a code.
bool HasLapsed(const COrder& order)
{
    // The reason is the last of the report's texts; GetReportContent reads it from the same place.
    const CString& reason = order.report.texts.back();
    // A reason such as "12" can be read as a number, so it counts as a code and the cancel as an
    // ordinary one.
    return EventOf(order) == Event::Cancel && !HasFailed(order) && !reason.empty() && !ParseNumber<int>(reason);
}

// Puts the word for the event before the word for its result, such as "刪單" and "成功". A lapsed
// order and a fill have no result word, because their texts already say what happened.
CString StatusOf(const COrder& order)
{
    switch (EventOf(order)) {
    case Event::PreOrder: return Say(order.report.isMarked ? IDS_ORDER : IDS_PRE_ORDER) + ResultWord(order);
    case Event::Cancel: return HasLapsed(order) ? Say(IDS_LAPSED) : Say(IDS_CANCEL) + ResultWord(order);
    case Event::QuantityChange: return Say(IDS_QUANTITY_CHANGE) + ResultWord(order);
    case Event::PriceChange: return Say(IDS_PRICE_CHANGE) + ResultWord(order);
    // Cancelled quantity no longer waits for a fill. With vol 10 and cancelVol 4, a matchVol of 6
    // is a complete fill and 5 a partial one.
    case Event::Fill: return Say(order.matchVol == order.vol - order.cancelVol ? IDS_FILLED_WHOLLY : IDS_FILLED_PARTLY);
    // A refused pre-order is called a plain order here, so it reads "委託失敗".
    default: return Say(order.isPreOrder && !HasFailed(order) ? IDS_PRE_ORDER : IDS_ORDER) + ResultWord(order);
    }
}

CString NumericPrice(const COrder& order)
{
    return TrimNumberString(CActReportConfig::FormatDecimal(order.price, -1));
}

// Returns the order's price and its unit, or a word such as "market" with an empty unit.
std::pair<CString, CString> PriceWords(const COrder& order, cstr unit)
{
    // For a fill, 0 is told as a price like any other number. In other events a price of 0 means
    // that the number may say nothing, and the tests below look for a word instead.
    if (order.price != 0 || EventOf(order) == Event::Fill)
        return {NumericPrice(order), unit};
    // Must come before the test of priceType, or a fixed-price order whose type isn't Limit would
    // get the words of FormatPrice.
    if (order.tradeType == NyT_TT::FixedPrice)
        return {Say(IDS_FIXED_PRICE), {}};
    if (order.priceType != NyT_PT::Limit)
        return {CTradeFormatUtil::FormatPrice(order), {}};
    // A limit order at 0 makes sense with two legs, since its price is a difference between them.
    // With one leg, both strings stay empty.
    return order.HasTwoLegs() ? std::pair(NumericPrice(order), unit) : std::pair<CString, CString>();
}

// A fill tells what was matched, other events what is left after cancels: vol 10 with cancelVol 3
// gives 7.
int QuantityTold(const COrder& order)
{
    return EventOf(order) == Event::Fill ? order.matchVol : order.vol - order.cancelVol;
}

CString StockTerms(const COrder& order)
{
    // Looks for a converter only for emerging stocks. It supplies just the name of the unit; the
    // counts below are not converted. Without one, the unit is "股".
    const auto converter =
        order.dealType == NyT_DEAL::Emerging ? DealMgr()->GetTradeUnitConverter(order.prodId) : std::nullopt;
    const CString unit = converter ? CString(converter->GetSmallTradeUnit()) : Say(IDS_SHARES);
    const auto count = [](int shares) { return ConvertNumber(std::to_string(shares)); };
    const int change = order.report.quantityChange;
    switch (EventOf(order)) {
    // A failed cancel took nothing off, so it gives no terms, and DetailOf leaves the gap out.
    case Event::Cancel: return HasFailed(order) ? CString() : Say(IDS_STOCK_CANCEL, count(order.cancelVol), unit);
    case Event::QuantityChange:
        if (HasFailed(order))
            return {};
        // The sign of the change chooses the word and std::abs removes it from the number: a
        // change of -2 with a vol of 10 reads "增加 2股, 剩餘 10股". The vol is told as what is left,
        // without taking off cancelVol.
        return Say(IDS_STOCK_CHANGE, Say(change < 0 ? IDS_ADDED : IDS_TAKEN_BACK), count(std::abs(change)), unit,
                   count(order.vol), unit);
    default:
        // If PriceWords returns a word instead of a number, money is empty and no "元" follows it.
        const auto [price, money] = PriceWords(order, Say(IDS_DOLLARS));
        return Say(IDS_STOCK_TERMS, count(QuantityTold(order)), unit, price, money);
    }
}

CString ContractTerms(const COrder& order)
{
    const auto [price, unit] = PriceWords(order, Say(IDS_POINTS));
    // Needed just for a price change, whose text has to name the condition because DetailOf leaves
    // it out of the type words.
    const CString condition = CTradeFormatUtil::GetCondString(order.cond);
    switch (EventOf(order)) {
    case Event::Cancel:
        // A cancel that took off no contracts gives no text, rather than "取消 0口".
        return HasFailed(order) || order.cancelVol == 0 ? CString() : Say(IDS_CONTRACT_CANCEL, order.cancelVol);
    case Event::QuantityChange:
        return HasFailed(order) ? CString() : Say(IDS_CONTRACT_CHANGE, order.report.quantityChange, order.vol);
    case Event::PriceChange:
        // A refused price change names the condition but not the price, which did not come into
        // force. The empty strings fill the two remaining placeholders.
        return HasFailed(order) ? Say(IDS_NEW_PRICE, condition, "", "") : Say(IDS_NEW_PRICE, condition, price, unit);
    default: return Say(IDS_CONTRACT_TERMS, QuantityTold(order), price, unit);
    }
}

// "MUT" is shown as the general word for foreign money; other codes are shown as they are.
CString CurrencyOf(const COrder& order)
{
    return order.currencyCode == "MUT" ? Say(IDS_FOREIGN_MONEY) : order.currencyCode;
}

// Texts for a foreign order whose report contains the whole order.
CString OverseasTerms(const COrder& order)
{
    const bool isMarket = order.priceType == NyT_PT::Market;
    const CString price = isMarket ? Say(IDS_MARKET) : NumericPrice(order);
    // The word for a market price stands alone, so it gets no currency.
    const CString currency = isMarket ? CString() : CurrencyOf(order);
    // The same string as for a new order, but with blanks for price and currency: the cancel,
    // change and fill texts need just its quantities.
    const CString sums = Say(IDS_ABROAD_ORDER, order.vol, "", "", order.cancelVol, order.matchVol);
    // The sums are worth telling after a cancel or change only if some quantity has really been
    // cancelled. JoinFilled drops them otherwise, together with their line break.
    const CString sumsIfChanged = HasFailed(order) || order.cancelVol == 0 ? CString() : sums;
    const int change = order.report.quantityChange;
    switch (EventOf(order)) {
    case Event::PreOrder:
        return HasFailed(order) || order.vol == 0 ? CString() : Say(IDS_ABROAD_PRE_ORDER, order.vol, price, currency);
    case Event::Cancel:
        return JoinFilled({sumsIfChanged, Say(HasFailed(order) ? IDS_CANCEL_FAILED : IDS_CANCEL_SUCCEEDED)}, "\n");
    case Event::QuantityChange:
        return JoinFilled({sumsIfChanged, Say(IDS_ABROAD_CHANGE, change, ResultWord(order))}, "\n");
    // For a fill, quantityChange holds the shares of this one fill, while matchVol in the sums is
    // the total. The price is formatted anew, because `price` would be just a word for a market
    // order.
    case Event::Fill: return sums + "\n" + Say(IDS_ABROAD_FILL, change, NumericPrice(order), CurrencyOf(order));
    default:
        return HasFailed(order) ? CString()
                                : Say(IDS_ABROAD_ORDER, order.vol, price, currency, order.cancelVol, order.matchVol);
    }
}

// Texts for a foreign order whose report contains only the latest change (OrderReportData::isMarked).
CString MarkedOverseasTerms(const COrder& order)
{
    const CString price = NumericPrice(order), currency = CurrencyOf(order);
    // In a marked report, vol is the quantity of the change itself, not that of the whole order.
    // So 0 means that there is no quantity to tell.
    const bool tellsNothing = HasFailed(order) || order.vol == 0;
    switch (EventOf(order)) {
    case Event::Cancel: return tellsNothing ? CString() : Say(IDS_MARKED_CANCEL, order.vol);
    case Event::QuantityChange:
        // IDS_SHARES_LEFT begins with a line break, so the rest starts a new line although
        // OverseasDetail joins the parts with spaces. The number is what is left, not what was
        // taken off.
        return Say(IDS_SHARES_LEFT) + Say(IDS_MARKED_LEFT, order.report.furtherQuantity, price, currency);
    case Event::Fill: return Say(IDS_ABROAD_FILL, order.vol, price, currency);
    default: return tellsNothing ? currency : Say(IDS_MARKED_TERMS, order.vol, price, currency);
    }
}

CString OverseasDetail(const COrder& order)
{
    CString side = CTradeFormatUtil::GetSideString(order.bs);
    if (order.priceType == longLivedPriceType)
        side += "(" + Say(IDS_LONG_LIVED) + ")";
    // A marked report puts the side, symbol and terms together with spaces. A whole order gets a
    // first line with side, exchange and symbol, and its terms below; if those are empty, no line
    // break is left at the end.
    if (order.report.isMarked)
        return JoinFilled({side, order.FormatSymbolString(), MarkedOverseasTerms(order)});
    return JoinFilled({JoinFilled({side, order.exchangeName, order.FormatSymbolString()}, "  "), OverseasTerms(order)},
                      "\n");
}

CString DetailOf(const COrder& order)
{
    using enum CTradeFormatUtil::Words;
    // Foreign orders leave here, since their texts use neither the type words nor the source texts
    // below.
    if (order.dealType == NyT_DEAL::SubBrokerage)
        return OverseasDetail(order);
    const bool isContract = COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
    // ContractTerms names the condition itself when the price changes, so the type words must
    // leave it out or it would appear twice.
    const bool termsNameCondition = isContract && EventOf(order) == Event::PriceChange;
    // An order with two legs names the side of each leg with its product, so the side isn't repeated here.
    const int words = (order.HasTwoLegs() ? 0 : Side) | CreditOrOffset | (termsNameCondition ? 0 : Condition)
                      | (order.dealType == NyT_DEAL::Securities ? TradeType : 0);
    // May be null for a service without a configuration; the detail then simply lacks the source
    // text. So it does for a source code without a text, and for a lapsed order.
    const CActReportConfig* config = GetActReportConfig(order.serviceId);
    const int sourceKind = isContract ? ReportKind::Derivatives : ReportKind::Securities;
    return JoinFilled(
        {isContract ? CTradeFormatUtil::FormatFutOptTypeString(order, order.GetNetSide(), words)
                    : CTradeFormatUtil::FormatStockTypeString(order, words),
         order.FormatSymbolString(), isContract ? ContractTerms(order) : StockTerms(order),
         config && !HasLapsed(order) ? config->GetSourceText(sourceKind, order.sourceCode).value_or("") : CString()});
}

}  // namespace

ActReportContent GetReportContent(const COrder& report)
{
    // A pre-order and a refused new order are shown without an order number. A refused cancel or
    // change keeps it, because it concerns an order that has one.
    const bool hasNumber =
        EventOf(report) != Event::PreOrder && !(EventOf(report) == Event::NewOrder && HasFailed(report));
    // Pads to three digits, so 7 milliseconds become ".007". With 0 the time ends at the seconds.
    const CString fraction = report.milliseconds != 0 ? fmt::format(".{:03}", report.milliseconds) : "";
    const CString& given = report.report.texts.back();
    // A stored report gives the reason only as a code of one character, which the user could not understand.
    const bool isMark = HasLapsed(report) && given.size() == 1;
    // The last text is shown only for a failure or a lapse. A code of one character is held back
    // just for a lapse; a failure shows even that.
    const CString reason = (HasFailed(report) || HasLapsed(report)) && !isMark ? given : CString();
    // A stateText replaces the whole status, including the reason.
    return {.status = report.stateText.empty() ? JoinFilled({StatusOf(report), reason}) : report.stateText,
            .account = JoinFilled({report.accountText, hasNumber ? report.orderNo : CString()}),
            .detail = DetailOf(report),
            .time = report.updateTime.Format("%H:%M:%S") + fraction};
}

// Tests the flags in another order than EventOf: Order goes before Fill here, and a report with
// neither is titled as an active report.
CString GetReportTitle(const COrder& report)
{
    const int flags = report.report.flags;
    return Say(flags & ReportFlag::Order  ? IDS_ORDER_REPORT
               : flags & ReportFlag::Fill ? IDS_FILL_REPORT
                                          : IDS_ACTIVE_REPORT);
}

CString FormatFillText(const COrder& report)
{
    return Say(IDS_FILL_TEXT, report.updateTime.Format("%H:%M:%S"), report.FormatSymbolString());
}

// Describes what has failed. A refused cancel or change must not sound as if its order had failed: the order is still
// live, or was filled.
CString FormatFailure(const COrder& order, bool isNewOrder)
{
    // Without an answer from the broker the order may still be live, so it is not called a failure.
    const bool hasFailed = !IsUnanswered(order.sendState);
    // A refused new order reads "委託失敗" and the result text; a refused cancel reads "刪改單失敗", the
    // order number and the result text. Unanswered, the cancel loses "失敗" and the new order keeps
    // just its result text.
    CString what = Say(isNewOrder ? IDS_ORDER : IDS_CANCEL_OR_CHANGE);
    if (hasFailed)
        what += Say(IDS_FAILED);
    else if (isNewOrder)
        what.clear();  // resultText already names the order
    return JoinFilled({what, isNewOrder ? CString() : order.orderNo, order.resultText});
}

CString BuildActReportViewSpec(const COrder& report)
{
    // A report can bring its own link with the same placeholders; placeholders that it lacks are
    // simply not replaced.
    CString spec = report.report.link;
    // The flags go in at once and the bracketed names below. Service T1, deal type 1, trade type
    // 0, account A9 and flags 4 give "Q:T1:1:0:A9:4".
    if (spec.empty())
        spec = fmt::format("Q:[TSID]:[TYPE]:[TT]:[UID]:{}", report.report.flags);
    spec.Replace("[TSID]", report.serviceId);
    spec.Replace("[TYPE]", std::to_string(report.dealType));
    spec.Replace("[TT]", std::to_string(report.tradeType));
    spec.Replace("[UID]", report.accountId);
    return spec;
}
