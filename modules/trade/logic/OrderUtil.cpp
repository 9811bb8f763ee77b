/*
 * Converts the codes of orders between the client, the trade proxy and the broker, and finds the
 * products and prices behind them. The functions keep no state of their own except the spreads
 * that MakeFutureMProdID remembers; the rest is read afresh from the symbol directory, the quotes
 * and DealMgr. Trade types, deal types and order forms are translated through one table,
 * tradeTypes, by way of RowWith. Prices are held as integers scaled by the decimals of the symbol
 * and become doubles only at the end. The questions about an order at the broker go through
 * ReadOrder, which picks the way to find it.
 */
#include "modules/trade/logic/OrderUtil.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "platform/controls/ListCtrl.h"
#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDS_CHECK_NO_SIDE = 21100;         // 請選擇買賣別
constexpr UINT IDS_CHECK_BAD_PRODUCT = 21101;     // 查無此商品或此商品無法交易
constexpr UINT IDS_CHECK_NO_PRICE = 21102;        // 請輸入委託價格
constexpr UINT IDS_CHECK_OFF_GRID = 21103;        // 委託價格不符升降單位
constexpr UINT IDS_CHECK_OUTSIDE_LIMITS = 21104;  // 委託價格超過漲跌停範圍
constexpr UINT IDS_CHECK_NO_ACCOUNT = 21105;      // 沒有可交易此商品的帳號，請先登入
constexpr UINT IDS_CHECK_BAD_TRADE_TYPE = 21106;  // 此商品不適用此交易類別
constexpr UINT IDS_CHECK_BAD_CONDITION = 21107;   // 此價格類別不適用此委託條件
constexpr UINT IDS_CHECK_UNSAFE = 21108;          // 此委託違反下單保險設定
constexpr UINT IDS_CHECK_BAD_QUANTITY = 21109;    // 委託數量須大於零，且不得超過單筆上限
constexpr UINT IDS_CHECK_BROKEN_UNIT = 21110;     // 委託數量須為交易單位的整數倍
constexpr UINT IDS_CHECK_UNANSWERED = 21111;      // 券商尚未回覆這筆委託
constexpr UINT IDS_CHECK_NOT_CHANGEABLE = 21113;  // 此委託目前無法刪除或修改
constexpr UINT IDS_CHECK_WRONG_SIGN = 21114;  // 價格為第二腳減第一腳，正負號與兩腳的履約價不符
constexpr UINT IDS_CHECK_ENDED = 45946;       // 此商品已到期
constexpr UINT IDS_SAME_LEGS = 45605;         // 兩個商品不可相同
constexpr UINT IDS_NO_SPREAD = 45606;         // 請選擇同一商品的近月與遠月

// A code that has no row here gets an empty text from OrderCheckErrorString, which looks as if
// there were no error. A new ORDER_ code therefore needs a row.
const std::map<int, UINT> checkTexts = {
    {ORDER_NO_SIDE, IDS_CHECK_NO_SIDE},
    {ORDER_BAD_PRODUCT, IDS_CHECK_BAD_PRODUCT},
    {ORDER_NO_PRICE, IDS_CHECK_NO_PRICE},
    {ORDER_OFF_GRID, IDS_CHECK_OFF_GRID},
    {ORDER_OUTSIDE_LIMITS, IDS_CHECK_OUTSIDE_LIMITS},
    {ORDER_NO_ACCOUNT, IDS_CHECK_NO_ACCOUNT},
    {ORDER_BAD_TRADE_TYPE, IDS_CHECK_BAD_TRADE_TYPE},
    {ORDER_BAD_CONDITION, IDS_CHECK_BAD_CONDITION},
    {ORDER_UNSAFE, IDS_CHECK_UNSAFE},
    {ORDER_BAD_QUANTITY, IDS_CHECK_BAD_QUANTITY},
    {ORDER_BROKEN_UNIT, IDS_CHECK_BROKEN_UNIT},
    {ORDER_UNANSWERED, IDS_CHECK_UNANSWERED},
    {ORDER_NOT_CHANGEABLE, IDS_CHECK_NOT_CHANGEABLE},
    {ORDER_WRONG_SIGN, IDS_CHECK_WRONG_SIGN},
    {ORDER_ENDED, IDS_CHECK_ENDED},
};

struct TradeTypeRow {
    int tradeType, dealType, barKind;
};

// For each trade type: its kind of product (NyT_DEAL) and its order form. The first row of each NyT_DEAL has the usual
// trade type.
constexpr TradeTypeRow tradeTypes[] = {
    {NyT_TT::WholeLots, NyT_DEAL::Securities, TRADE_TYPE::Securities},
    {NyT_TT::FixedPrice, NyT_DEAL::Securities, TRADE_TYPE::Securities},
    {NyT_TT::AllWholeLots, NyT_DEAL::Securities, TRADE_TYPE::Securities},
    {NyT_TT::AllSecurities, NyT_DEAL::Securities, TRADE_TYPE::Securities},
    {NyT_TT::OddAfterHours, NyT_DEAL::Securities, TRADE_TYPE::OddShares},
    {NyT_TT::OddInSession, NyT_DEAL::Securities, TRADE_TYPE::OddShares},
    {NyT_TT::Futures, NyT_DEAL::Futures, TRADE_TYPE::Futures},
    {NyT_TT::AllDerivatives, NyT_DEAL::Futures, TRADE_TYPE::Futures},
    {NyT_TT::Options, NyT_DEAL::Options, TRADE_TYPE::Options},
    {NyT_TT::OptionCombination, NyT_DEAL::OptionCombination, TRADE_TYPE::OptionCombination},
    {NyT_TT::FuturesSpread, NyT_DEAL::FuturesCombination, TRADE_TYPE::FuturesSpread},
    {NyT_TT::Emerging, NyT_DEAL::Emerging, TRADE_TYPE::Emerging},
    {NyT_TT::SubBrokerage, NyT_DEAL::SubBrokerage, TRADE_TYPE::SubBrokerage},
    {NyT_TT::SubBrokerageQuery, NyT_DEAL::SubBrokerage, TRADE_TYPE::SubBrokerage},
};

// Searches the table by whichever column is passed, and the first match wins. Looking for
// NyT_DEAL::Securities in dealType thus gives the row of WholeLots, so the order of the rows
// matters. An unknown value gives a row that is NotTradable but still has a valid order form.
TradeTypeRow RowWith(int TradeTypeRow::*column, int value)
{
    const auto found = std::ranges::find(tradeTypes, value, column);
    return found != std::end(tradeTypes) ? *found
                                         : TradeTypeRow{NyT_TT::None, NyT_DEAL::NotTradable, TRADE_TYPE::Securities};
}

// Gives an empty list for an unknown symbol and for anything that isn't a futures spread. Callers
// can pass any symbol and need only compare the number of legs.
std::vector<CString> LegsOf(const SharedAttr& attr)
{
    const bool isSpread = attr && attr->type == SymbolType::Futures && attr->subType == SubType::Spread;
    return isSpread ? NyDGetSymbolRelationID(attr->handle, Relation::Contracts) : std::vector<CString>();
}

// Turns a scaled price into a real one: 12345 with 2 decimals becomes 123.45. An unknown symbol
// and NO_VALUE both give 0, so 0 means that there is no price.
double Unscaled(int price, const QuoteSnapshot& market)
{
    return market.attr && price != NO_VALUE ? price / std::pow(10, market.attr->decimals) : 0;
}

// The order with its fills, as the broker has told last. An order that comes from no list has no key yet.
std::optional<ITSResultOrderMatch> ReadOrder(const COrder& order)
{
    ITSObject* service = DealMgr()->GetTSObject(order.serviceId);
    const NyTP_ACCOUNT_INFO account{COrderUtil::AccountKindOf(order.dealType), order.accountId};
    // The key wins over all other fields. Whoever changes the order number or OID of a copy must
    // clear its key first, or the old order is found again, as in FindAtBroker.
    if (!order.orderKey.empty())
        return NyTPGet_QueryOrderMatch(service, account, order.orderKey);
    return NyTPGet_QueryOrderMatch2(
        service, account, {.product = NyDGetTradeID(order.prodId), .orderNo = order.orderNo, .oid = order.oid});
}

}  // namespace

// Only these three types are renumbered; any other code is passed through unchanged.
int COrderUtil::Transform(int tradeType)
{
    switch (tradeType) {
    case NyT_TT::OptionCombination: return NyTP_TTType::OptionCombination;
    case NyT_TT::AllDerivatives: return NyTP_TTType::AllDerivatives;
    case NyT_TT::SubBrokerage: return NyTP_TTType::SubBrokerage;
    default: return tradeType;
    }
}

int COrderUtil::Convert(int tradeType)
{
    return RowWith(&TradeTypeRow::tradeType, tradeType).dealType;
}

int COrderUtil::TradeTypeOf(int dealType)
{
    // Several trade types share a deal type, so this isn't the exact reverse of Convert:
    // OddInSession becomes Securities there, and Securities becomes WholeLots here.
    return RowWith(&TradeTypeRow::dealType, dealType).tradeType;
}

// Whatever is neither securities, emerging nor sub-brokerage falls to the futures account, and
// that includes NotTradable.
int COrderUtil::AccountKindOf(int dealType)
{
    if (dealType == NyT_DEAL::Securities || dealType == NyT_DEAL::Emerging)
        return AccountKind::Securities;
    return dealType == NyT_DEAL::SubBrokerage ? AccountKind::SubBrokerage : AccountKind::Futures;
}

// The several kinds of cancel and of price change are merged, because only the action matters to
// the bookkeeping of orders. An empty result means that the code stands for none of the four
// actions.
std::optional<OrderAction> COrderUtil::ActionOf(int auth)
{
    switch (auth) {
    case AUTH_OPTION::New: return OrderAction::New;
    case AUTH_OPTION::Cancel:
    case AUTH_OPTION::CancelOne:
    case AUTH_OPTION::CancelOverseas: return OrderAction::Cancel;
    case AUTH_OPTION::ChangeQuantity: return OrderAction::Quantity;
    case AUTH_OPTION::ChangePrice:
    case AUTH_OPTION::ChangeStockPrice: return OrderAction::Price;
    default: return std::nullopt;
    }
}

// Only None and Buy are tested; any other value counts as a sale.
char COrderUtil::SideOf(int proxySide)
{
    if (proxySide == NyTP_Side::None)
        return NyT_BS::None;
    return proxySide == NyTP_Side::Buy ? NyT_BS::Buy : NyT_BS::Sell;
}

char COrderUtil::Opposite(char side)
{
    if (side == NyT_BS::Buy)
        return NyT_BS::Sell;
    return side == NyT_BS::Sell ? NyT_BS::Buy : NyT_BS::None;
}

// The range test depends on the numeric order of the NyT_OT values from Cash to Short. SellFirst
// is tested separately because it isn't covered by that range.
int COrderUtil::ConvertNyTP_OT_ForActRep(int reportedOrderType)
{
    const bool isKnown = (reportedOrderType >= NyT_OT::Cash && reportedOrderType <= NyT_OT::Short)
                         || reportedOrderType == NyT_OT::SellFirst;
    return isKnown ? reportedOrderType : NyT_OT::Cash;
}

CTime COrderUtil::ConvertTime(int date, int time)
{
    return IsValidDate(date) ? CTime(date, time) : CTime();
}

// Searches from the end, so "A.B.TW" gives "TW". Without a point the result is empty.
CString COrderUtil::MarketCodeOf(cstr id)
{
    const int point = id.ReverseFind('.');
    return point < 0 ? CString() : id.Mid(point + 1);
}

bool COrderUtil::IsValidSymbol(cstr id)
{
    return !NyDGetTradeID(id).empty();
}

// A contract ends either by its date or, on its last trading day itself, as soon as the market
// reports the close. The trading date of the quote is compared too, because a quote that still
// shows the close of an earlier day must not end the contract.
bool COrderUtil::HasEnded(cstr id)
{
    const CStaticKey contract(id);
    const Quote quote = NyDGetQuote(NyDGetSymbol(id)).quote;
    return contract.HasExpired()
           || (quote.state == TradingState::Closed && quote.tradingDate == contract.GetBaseAttr().lastTradingDate);
}

// Returns how many units make up one lot. A trading unit of 1 or less is believed only for foreign
// stocks: a foreign stock with 1 gives 1, but a home stock with 1 gives 1000, as does an unknown
// symbol. A unit of 100 is taken as it is for both.
int COrderUtil::GetVolUnit(int dealType, int tradeType, cstr id)
{
    constexpr int usualLot = 1000;
    if (AccountKindOf(dealType) == AccountKind::Futures || tradeType == NyT_TT::OddAfterHours
        || tradeType == NyT_TT::OddInSession)
        return 1;
    const SharedAttr attr = NyDGetBaseAttr(id);
    return attr && (attr->tradingUnit > 1 || attr->type == SymbolType::ForeignStock) ? attr->tradingUnit : usualLot;
}

CString COrderUtil::FormatSymbolString(cstr id, cstr name)
{
    if (!name.empty())
        return name;
    const SharedAttr attr = NyDGetBaseAttr(id);
    return attr ? attr->name : id;
}

// Returns the symbol ID of a trade code. Foreign codes are looked up on the Hong Kong exchange only: the same code can
// exist in the home market.
CString COrderUtil::QuoteIdOf(cstr tradeCode, int accountKind)
{
    const int exchange = accountKind == AccountKind::SubBrokerage ? Exchange::HongKong : Exchange::Any;
    const CString id = tradeCode.empty() ? CString() : NyDGetKeloID(exchange, tradeCode);
    return id.empty() ? tradeCode : id;
}

// Only products of futures accounts can stand for another contract, so other IDs stay as they are.
// The name is looked up for the converted ID, so that it shows the real month and not the symbol
// that was passed in.
COrderUtil::Product COrderUtil::ConvertSymbol(cstr id, int dealType)
{
    const CString converted = AccountKindOf(dealType) == AccountKind::Futures ? FindMonth(id) : CString(id);
    return {converted, FormatSymbolString(converted, {})};
}

// Goes from the ID to its trade code and back to an ID, which leads from a continuous contract to
// the real month with the same code. An ID that already names a month is returned even after its
// end; only a continuous contract moves on to the next month. If a step finds nothing, the caller
// gets back the best ID known so far.
CString COrderUtil::FindMonth(cstr id)
{
    const CString tradeCode = NyDGetTradeID(id);
    CString month = tradeCode.empty() ? CString() : NyDGetKeloID(Exchange::Any, tradeCode);
    if (month.empty())
        return id;
    // A continuous contract stands for the old month until the next trading day, although that has ended at 13:30.
    if (!EqualsNoCase(month, id) && HasEnded(month)) {
        if (const CString next = FindNearMonth(month); !next.empty())
            return next;
    }
    return month;
}

// Takes the first month that hasn't ended, so the result is the nearest only because the months of
// a series run from near to far. An unknown product gives an empty ID, and so does a series whose
// months have all ended.
CString COrderUtil::FindNearMonth(cstr future)
{
    const CFutOptSymbolArray futures = CFutOptSymbolArray::Load(SymbolType::Futures);
    const CStrikeMonth* series = futures.LookupFromTargetID(future);
    for (const COptSymbolList& month : series ? series->months : std::vector<COptSymbolList>()) {
        if (!HasEnded(month.front().id))
            return month.front().id;
    }
    return {};
}

// Trimming removes the space that is left over when the code or the name is empty.
CString COrderUtil::ConvertBroker(cstr brokerId, cstr brokerName)
{
    return Trimmed(brokerId + " " + (brokerName.empty() ? DealMgr()->GetBrokerName(brokerId) : brokerName));
}

// The two results are written only on success; on false they keep their old values.
bool COrderUtil::FutureMID2TwoID(cstr spreadId, CString& nearId, CString& farId)
{
    const std::vector<CString> legs = LegsOf(NyDGetBaseAttr(spreadId));
    if (legs.size() != 2)
        return false;
    nearId = legs[0];
    farId = legs[1];
    return true;
}

// Finds the spread whose legs are these two contracts. Compares trade codes, because a month may be given by the ID of
// a continuous contract. Remembers each result, because searching all symbols takes long.
bool COrderUtil::MakeFutureMProdID(cstr nearId, cstr farId, CString& spreadId)
{
    const std::array codes = {NyDGetTradeID(nearId), NyDGetTradeID(farId)};
    // Without this test, contracts that have no trade code could match legs that have none either.
    if (codes[0].empty() || codes[1].empty())
        return false;
    // One map for each thread, so no lock is needed.
    thread_local std::map<std::array<CString, 2>, CString> found;
    // A remembered spread counts only while its symbol still exists. Otherwise the search below
    // runs again and overwrites the entry.
    if (const auto known = found.find(codes); known != found.end() && NyDGetBaseAttr(known->second)) {
        spreadId = known->second;
        return true;
    }
    for (const SharedAttr& attr : NyDGetAllBaseAttrs()) {
        // Only the legs are converted here, since the codes already are trade codes. The order
        // counts: near and far exchanged don't match. Symbols that aren't spreads have no legs and
        // drop out by their length. A pair without a spread isn't remembered and costs a full
        // search at each call.
        if (std::ranges::equal(LegsOf(attr), codes, {}, NyDGetTradeID)) {
            spreadId = found[codes] = attr->id;
            return true;
        }
    }
    return false;
}

CString COrderUtil::FindLegsProblem(cstr firstId, cstr secondId)
{
    const SharedAttr first = NyDGetTradeSymbolInfo2(firstId), second = NyDGetTradeSymbolInfo2(secondId);
    if (!first || !second)
        return OrderCheckErrorString(ORDER_BAD_PRODUCT);
    // Trade codes are compared instead of IDs, because a continuous contract and its month have
    // different IDs but are the same product at the broker.
    if (first->tradeCode == second->tradeCode)
        return LoadString(IDS_SAME_LEGS);
    // The first leg must expire strictly before the second, so the near month has to be passed
    // first; the same two months in reverse are refused. Products other than futures skip this
    // test.
    const bool isSpread = first->productCode == second->productCode && first->lastTradingDate < second->lastTradingDate;
    return first->type == SymbolType::Futures && !isSpread ? LoadString(IDS_NO_SPREAD) : CString();
}

// Rounds instead of cutting off, because decimal prices are inexact in binary: 1.15 * 100 is
// slightly below 115 and would be cut to 114.
int COrderUtil::Double2Long(double price, int decimals)
{
    return static_cast<int>(std::lround(price * std::pow(10, decimals)));
}

// Returns 0 if there is no price, because GetFitPriceLong then gives a price of 0 with 0 decimals.
double COrderUtil::GetFitPrice(cstr id, char side, int tradeType)
{
    const auto [price, decimals] = GetFitPriceLong(id, side, tradeType);
    return price / std::pow(10, decimals);
}

COrderUtil::ScaledPrice COrderUtil::GetFitPriceLong(cstr id, char side, int tradeType)
{
    const QuoteSnapshot market = NyDGetQuote(NyDGetSymbol(id));
    // Odd lots in session trade in an order book of their own. The book of whole lots stands in
    // when there is no quote for odd lots.
    const Quote& quote = tradeType == NyT_TT::OddInSession && market.oddQuote ? *market.oddQuote : market.quote;
    // A purchase is filled from the asks and a sale from the bids. Without a side neither applies,
    // and the last or reference price is used.
    const int best = side == NyT_BS::None ? NO_VALUE : FindBestPrice(side == NyT_BS::Buy ? quote.asks : quote.bids);
    const int price = best != NO_VALUE ? best : quote.LastOrReference();
    return market.attr && price != NO_VALUE ? ScaledPrice{price, market.attr->decimals} : ScaledPrice();
}

// The trade type is tested before the price type, because a fixed-price order ignores the latter.
// The result is 0 when the quote lacks the price in question.
double COrderUtil::GetExpectedPrice(const COrder& order)
{
    const QuoteSnapshot market = NyDGetQuote(NyDGetSymbol(order.prodId));
    if (order.tradeType == NyT_TT::FixedPrice)
        return Unscaled(market.quote.LastOrReference(), market);
    switch (order.priceType) {
    case NyT_PT::LimitUp: return Unscaled(market.quote.limitUp, market);
    case NyT_PT::LimitDown: return Unscaled(market.quote.limitDown, market);
    case NyT_PT::Flat: return Unscaled(market.quote.reference, market);
    default: return order.IsMarket() ? GetFitPrice(order.prodId, order.bs, order.tradeType) : order.price;
    }
}

// The side counts as well as the type: a sale with a margin type pays a loan back and isn't meant
// here. IsShortSale treats purchases in the same way.
bool COrderUtil::IsMarginPurchase(const COrder& order)
{
    using namespace NyT_OT;
    const int type = order.orderType;
    return order.bs == NyT_BS::Buy && (type == Margin || type == AgencyMargin || type == OwnMargin);
}

bool COrderUtil::IsShortSale(const COrder& order)
{
    using namespace NyT_OT;
    const int type = order.orderType;
    return order.bs == NyT_BS::Sell && (type == Short || type == AgencyShort || type == OwnShort);
}

// Without settings, or without an entry for this deal type, a click keeps its side. With
// OtherSide, a click on a bid (Buy) gives Sell. The remaining directions give None, which leaves
// the choice to the user.
char COrderUtil::GetTradeSetBS(int dealType, char clickedSide)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CTPSettingType* market = settings ? settings->GetTPSettingType(dealType) : nullptr;
    switch (market ? market->clickDirection : CTPSettingType::SameSide) {
    case CTPSettingType::SameSide: return clickedSide;
    case CTPSettingType::OtherSide: return Opposite(clickedSide);
    default: return NyT_BS::None;
    }
}

// Overseas orders use a separate set of codes, so the result can be read only together with the
// deal type.
int COrderUtil::GetTradeSetOT(int dealType)
{
    if (dealType == NyT_DEAL::SubBrokerage)
        return OverseasOrderType::Limit;
    return NyT_OT::Cash;
}

// Works on a copy, so the caller's order keeps its key. The result is built only from the broker's
// report; it is empty if he doesn't know the order or the report can't be imported.
std::optional<COrder> COrderUtil::FindAtBroker(COrder order, cstr oid)
{
    if (order.oid != oid)
        order.orderKey.clear();
    order.oid = oid;
    COrder found;
    const auto told = ReadOrder(order);
    return told && found.ImportQueryResData(told->order) ? std::optional(found) : std::nullopt;
}

std::optional<NyTP_QUERYORDER_RECORD> COrderUtil::FindRecord(const COrder& order)
{
    auto told = ReadOrder(order);
    return told ? std::optional(std::move(told->order)) : std::nullopt;
}

void COrderUtil::TakeNewFills(COrder& order)
{
    const auto told = ReadOrder(order);
    // Fills only grow, so a report with fewer of them is older than what the order already shows:
    // with matchVol 3, a report of 2 is ignored.
    if (!told || told->order.qtyMatched < order.matchVol)
        return;
    order.matchVol = told->order.qtyMatched;
    order.cancelVol = told->order.qtyCancelled;
    // The remaining order volume still includes the fills: 10 ordered and 4 cancelled give 6,
    // however many of them are filled.
    order.curVol = told->order.qtyOrdered - told->order.qtyCancelled;
}

// False also when the broker has no report of the order, so it doesn't prove that the order is
// unchanged.
bool COrderUtil::HasBeenChanged(const COrder& order)
{
    const auto told = ReadOrder(order);
    return told && std::ranges::any_of(told->order.details, [](const NyTP_ORDER_DETAIL& detail) {
               return detail.action != DetailAction::New && detail.action != DetailAction::Fill;
           });
}

CString COrderUtil::OrderCheckErrorString(int error, cstr product)
{
    const auto found = checkTexts.find(error);
    if (found == checkTexts.end())
        return {};
    return (product.empty() ? CString() : product + "：") + LoadString(found->second);
}

// Unknown trade types get the form for securities, from the fallback row of RowWith.
int CTradeUtility::TransTTToTradeType(int tradeType)
{
    return RowWith(&TradeTypeRow::tradeType, tradeType).barKind;
}

// The copies stay valid when the caller's orders go away. The pointers must not be null.
std::vector<COrder> CTradeUtility::DupOrderArray(const OrderArray& orders)
{
    std::vector<COrder> copies;
    for (const COrder* order : orders)
        copies.push_back(*order);
    return copies;
}

OrderArray CTradeUtility::ArrayOf(std::vector<COrder>& orders)
{
    OrderArray array;
    for (COrder& order : orders)
        array.push_back(&order);
    return array;
}

void CTradeUtility::AdjustListColWidth(CListCtrl& list)
{
    // This width fits the wider of title and texts, and makes the last column fill the rest of the
    // list.
    for (int column = 0; column < list.GetHeaderCtrl()->GetItemCount(); ++column)
        list.SetColumnWidth(column, LVSCW_AUTOSIZE_USEHEADER);
}
