/*
 * Turns the codes and quantities of an order into the words that the user reads. Small functions
 * map one code each through WordFor, and the Format functions join their results or put them
 * beside numbers. Nothing is kept between calls: words come from the string resources, while
 * units, legs and trading days come from the order and CDealMgr. Quantities arrive in shares or
 * contracts, and FormatQuantity decides whether they can be shown in lots.
 */
#include "modules/trade/logic/TradeFormatUtil.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_AUCTION = 59580;             // 競價(AO)
constexpr UINT IDS_LIMIT_ORDER = 59582;         // 限價
constexpr UINT IDS_BUY = 37143;                 // 買進
constexpr UINT IDS_SELL = 37144;                // 賣出
constexpr UINT IDS_ROD = 37279;                 // ROD
constexpr UINT IDS_FOK = 37282;                 // FOK
constexpr UINT IDS_IOC = 37283;                 // IOC
constexpr UINT IDS_OFFSET_OPEN = 37276;         // 新倉
constexpr UINT IDS_OFFSET_CLOSE = 37277;        // 平倉
constexpr UINT IDS_OFFSET_AUTOMATIC = 37278;    // 自動
constexpr UINT IDS_DAY_TRADE = 37369;           // 當沖
constexpr UINT IDS_WHOLE_LOTS = 21130;          // 整股
constexpr UINT IDS_ODD_AFTER_HOURS = 21131;     // 盤後零股
constexpr UINT IDS_AFTER_HOURS = 37147;         // 盤後
constexpr UINT IDS_ODD_IN_SESSION = 21132;      // 盤中零股
constexpr UINT IDS_FUTURES = 37150;             // 期貨
constexpr UINT IDS_OPTIONS = 37151;             // 選擇權
constexpr UINT IDS_OPTION_COMBINATION = 21133;  // 選擇權複式
constexpr UINT IDS_FUTURES_SPREAD = 21134;      // 期貨價差
constexpr UINT IDS_EMERGING = 21135;            // 興櫃
constexpr UINT IDS_SUB_BROKERAGE = 21136;       // 複委託
constexpr UINT IDS_CASH = 37153;                // 現股
constexpr UINT IDS_AGENCY_MARGIN = 21137;       // 代辦融資
constexpr UINT IDS_AGENCY_SHORT = 21138;        // 代辦融券
constexpr UINT IDS_OWN_MARGIN = 21139;          // 自辦融資
constexpr UINT IDS_OWN_SHORT = 21140;           // 自辦融券
constexpr UINT IDS_MARGIN = 37158;              // 融資
constexpr UINT IDS_SHORT = 37159;               // 融券
constexpr UINT IDS_SELL_FIRST = 21141;          // 現股先賣
constexpr UINT IDS_LIMIT_UP = 37226;            // 漲停
constexpr UINT IDS_LIMIT_DOWN = 37227;          // 跌停
constexpr UINT IDS_FLAT = 37228;                // 平盤
constexpr UINT IDS_MARKET = 37229;              // 市價
constexpr UINT IDS_MARKET_WITH_RANGE = 37249;   // 範圍市價
constexpr UINT IDS_CLOSING_PRICE = 21142;       // 定盤價
// In this text and the next, the first %s takes the order's text and the second the date, which is
// the order in which WithDay passes them.
constexpr UINT IDS_PRE_ORDER = 21173;           // %s　預約單 %s
constexpr UINT IDS_OF_OTHER_DAY = 21176;        // %s　先前交易日輸入，%s 委託
constexpr UINT IDS_LOTS = 41059;                // 張
constexpr UINT IDS_CONTRACTS = 41061;           // 口
constexpr UINT IDS_SHARES = 41067;              // 股

// Searches the pairs from the front, so the first of two equal codes would win. Char codes such as
// the side are widened to int to share this function.
CString WordFor(int code, std::initializer_list<std::pair<int, UINT>> words)
{
    const auto found = std::ranges::find(words, code, &std::pair<int, UINT>::first);
    return found != words.end() ? LoadString(found->second) : CString();
}

// The words appear in the order of the list, whatever the values of their bits. Empty words are
// dropped before joining, so an unknown code leaves no double space.
CString JoinWanted(int wanted, std::initializer_list<std::pair<int, CString>> words)
{
    std::vector<CString> taken;
    for (const auto& [bit, word] : words) {
        if ((wanted & bit) && !word.empty())
            taken.push_back(word);
    }
    return Join(taken, " ");
}

}  // namespace

CString CTradeFormatUtil::GetSideString(char side)
{
    return WordFor(side, {{NyT_BS::Buy, IDS_BUY}, {NyT_BS::Sell, IDS_SELL}});
}

CString CTradeFormatUtil::GetCondString(char cond)
{
    using namespace NyT_COND;
    // A blank condition reads as ROD, too. Without its own pair it would give an empty text.
    return WordFor(cond, {{RestOfDay, IDS_ROD}, {' ', IDS_ROD}, {ImmediateOrCancel, IDS_IOC}, {FillOrKill, IDS_FOK}});
}

CString CTradeFormatUtil::GetOffserString(int offset)
{
    using namespace NyT_OFFSET;
    return WordFor(offset, {{Open, IDS_OFFSET_OPEN},
                            {Close, IDS_OFFSET_CLOSE},
                            {Automatic, IDS_OFFSET_AUTOMATIC},
                            {DayTrade, IDS_DAY_TRADE}});
}

CString CTradeFormatUtil::FormatTTString(int tradeType)
{
    using namespace NyT_TT;
    return WordFor(tradeType, {{WholeLots, IDS_WHOLE_LOTS},
                               {OddAfterHours, IDS_ODD_AFTER_HOURS},
                               {FixedPrice, IDS_AFTER_HOURS},
                               {OddInSession, IDS_ODD_IN_SESSION},
                               {Futures, IDS_FUTURES},
                               {Options, IDS_OPTIONS},
                               {OptionCombination, IDS_OPTION_COMBINATION},
                               {FuturesSpread, IDS_FUTURES_SPREAD},
                               {Emerging, IDS_EMERGING},
                               {SubBrokerage, IDS_SUB_BROKERAGE}});
}

CString CTradeFormatUtil::FormatOTString(int orderType)
{
    using namespace NyT_OT;
    // Overseas orders keep auction or limit in the same field that holds cash, margin or short for
    // others, so one table serves both groups.
    return WordFor(orderType, {{Cash, IDS_CASH},
                               {AgencyMargin, IDS_AGENCY_MARGIN},
                               {AgencyShort, IDS_AGENCY_SHORT},
                               {OwnMargin, IDS_OWN_MARGIN},
                               {OwnShort, IDS_OWN_SHORT},
                               {Margin, IDS_MARGIN},
                               {Short, IDS_SHORT},
                               {SellFirst, IDS_SELL_FIRST},
                               {OverseasAuction, IDS_AUCTION},
                               {OverseasLimit, IDS_LIMIT_ORDER}});
}

CString CTradeFormatUtil::GetVolUnitTypeString(const COrder& order)
{
    // Futures accounts are handled first because their quantities count contracts, whatever the
    // step is. For the others, a step of 1 means that single shares can be ordered.
    if (COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures)
        return LoadString(IDS_CONTRACTS);
    return LoadString(order.GetVolStep() == 1 ? IDS_SHARES : IDS_LOTS);
}

CString CTradeFormatUtil::FormatStockTypeString(const COrder& order, int words)
{
    // The list sets the word order: trade type, credit, side, condition. All four texts are made
    // first, and JoinWanted then picks those whose bits are in the mask.
    return JoinWanted(words, {{TradeType, FormatTTString(order.GetTradeType())},
                              {CreditOrOffset, FormatOTString(order.orderType)},
                              {Side, GetSideString(order.bs)},
                              {Condition, GetCondString(order.cond)}});
}

// The side is a parameter and order.bs is not read, so a caller can describe either leg of a
// combination. The bit CreditOrOffset selects the offset here, where FormatStockTypeString uses it
// for the credit type.
CString CTradeFormatUtil::FormatFutOptTypeString(const COrder& order, char side, int words)
{
    return JoinWanted(words, {{TradeType, FormatTTString(order.GetTradeType())},
                              {CreditOrOffset, GetOffserString(order.offset)},
                              {Side, GetSideString(side)},
                              {Condition, GetCondString(order.cond)}});
}

CString CTradeFormatUtil::FormatFutOpt2FootToOne(const COrder& order)
{
    // Each leg has its own side, so both come from GetLegSides and not from order.bs. The result
    // has the pattern "side product / side product".
    const auto [side, side2] = order.GetLegSides();
    return fmt::format("{} {} / {} {}", GetSideString(side),
                       COrderUtil::FormatSymbolString(order.prodId, order.prodName), GetSideString(side2),
                       COrderUtil::FormatSymbolString(order.prodId2, order.prodName2));
}

CString CTradeFormatUtil::GetProcessString(UINT command)
{
    return LoadCommandTexts(command).caption;
}

CString CTradeFormatUtil::FormatPrice(const COrder& order)
{
    using namespace NyT_PT;
    // This must come before the price type is looked at: a fixed-price order trades at the closing
    // price, so a number or a word such as market would mislead.
    if (order.tradeType == NyT_TT::FixedPrice)
        return LoadString(IDS_CLOSING_PRICE);
    const CString word = WordFor(order.priceType, {{LimitUp, IDS_LIMIT_UP},
                                                   {LimitDown, IDS_LIMIT_DOWN},
                                                   {Flat, IDS_FLAT},
                                                   {Market, IDS_MARKET},
                                                   {MarketWithRange, IDS_MARKET_WITH_RANGE}});
    // Limit has no word in the table, so it ends up here, as does any unknown price type. Four
    // decimals are written first, and TrimNumberString then shortens the text: 52.5 starts as
    // 52.5000.
    return word.empty() ? TrimNumberString(fmt::format("{:.4f}", order.price)) : word;
}

CString CTradeFormatUtil::Describe(const COrder& order)
{
    // An order with two legs has no single side, so none is put in front.
    const CString side = order.HasTwoLegs() ? CString() : GetSideString(order.bs) + " ";
    return side + order.FormatSymbolString() + " " + FormatPrice(order) + " × " + FormatQuantity(order, order.vol);
}

CString CTradeFormatUtil::WithDay(const COrder& order, cstr text)
{
    // Waiting takes precedence: if both conditions hold, the text is that of a pre-order. If
    // neither does, the text is returned unchanged, without a date.
    const bool waits = DealMgr()->WouldWait(order);
    if (!waits && !DealMgr()->OutlastsDay(order))
        return text;
    const int day = DealMgr()->GetMarketDay(order);
    // Month and day get two digits each, so March 7 is shown as 03/07.
    return Format(LoadString(waits ? IDS_PRE_ORDER : IDS_OF_OTHER_DAY), text,
                  fmt::format("{:02}/{:02}", MonthOf(day), DayOf(day)));
}

CString CTradeFormatUtil::FormatQuantity(const COrder& order, int quantity)
{
    // Lots are used only if the quantity is a whole number of them and the order also moves in
    // steps of one lot. With unit and step 1,000, a quantity of 2,000 becomes 2 lots, but 1,500
    // stays in shares, because GetTT3 would cut it to 1. A step of 1 with a unit of 1,000 gives
    // shares even for 2,000.
    if (quantity % order.GetVolUnit() != 0 || order.GetVolStep() != order.GetVolUnit())
        return FormatShares(quantity);
    return ConvertNumber(std::to_string(GetTT3(order, quantity))) + " " + GetVolUnitTypeString(order);
}

CString CTradeFormatUtil::FormatShares(int shares)
{
    return ConvertNumber(std::to_string(shares)) + " " + LoadString(IDS_SHARES);
}

CString CTradeFormatUtil::FormatAmount(const COrder& order, double amount)
{
    // The product is needed only for its currency. Other orders, and foreign products that the
    // directory does not know, get the amount without decimals and without a currency: 1234.56 is
    // rounded to 1235.
    const SharedAttr product = order.dealType == NyT_DEAL::SubBrokerage ? NyDGetBaseAttr(order.prodId) : nullptr;
    return product ? CString(ConvertNumber(fmt::format("{:.2f}", amount)) + " " + product->currency)
                   : ConvertNumber(fmt::format("{:.0f}", amount));
}

int CTradeFormatUtil::GetTT3(const COrder& order, int quantity)
{
    // Integer division drops the rest: 2,999 shares at 1,000 per lot give 2. A caller that must
    // not lose shares has to test for a remainder first, as FormatQuantity does.
    return quantity / order.GetVolUnit();
}
