/*
 * Runs a logged-in client against an embedded broker and compares what the deal manager foretells
 * with what the broker then does. The money cases build an order at a price taken from the current
 * quotes, ask for the estimated amount, send the order, and read the fee, deposit or cash back
 * from the broker. The other cases set dates, quotes or clock by hand and check how orders are
 * dated, which products are supported and how symbols are looked up. Orders sent in one case body
 * stay in the account, so later steps of that body must reckon with the positions left behind.
 */
#include "modules/quotes/Directory.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/market/Market.h"
#include "tests/trading/Trading.h"

using namespace NyT_BS;

TEST_CASE("the broker charges what its settings say")
{
    // The settings are in percent while the expected columns are fractions: FeeRate = 0.05 must
    // come out as 0.0005. FeeMin is a plain amount of money in both.
    const struct {
        const char* settings;
        double feeRate, feeMin, taxRate;
    } cases[] = {
        {"", 0.001425, 20, 0.003},
        {"FeeRate = 0.05\nTaxRate = 0.2\n", 0.0005, 20, 0.002},
        {"FeeRate = 0\nFeeMin = 77\nTaxRate = 0\n", 0, 77, 0},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.settings));
        Trading client("demo", c.settings);
        // A sale, because the tax is checked too. It is priced at the bid, so it fills at once and
        // the match query below has a first record to read.
        COrder sale = client.NewOrder(tsmc, Sell, COrderUtil::GetFitPrice(tsmc, Sell), 1000);
        REQUIRE(client.Send(sale));
        const NyTP_QUERYMATCH_RECORD fill =
            *NyTPResult_QueryMatch(*client.Ask(NyTPRequest_QueryMatch(client.service))).value().begin();
        // The minimum replaces a smaller fee. On an amount of 1,000,000 the second row gives 500,
        // well above 20, while the third gives 0 and so 77. The tolerance of less than 1 leaves
        // room for rounding to whole money.
        CHECK(std::abs(fill.fee - std::max(fill.amount * c.feeRate, c.feeMin)) < 1);
        CHECK(std::abs(fill.tax - fill.amount * c.taxRate) < 1);
    }
}

TEST_CASE("the margin that the client expects is the one that the broker ties up")
{
    Trading client("demo", "MarginFuture = 200000\nMarginOptionA = 60000\n");
    const COptSymbolList& month = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front();
    // The strikes are taken from the end of the month's list; true selects the call rather than
    // the put.
    const CString highestCall = month.GetOptSymbolInfo(month.back().strike, true)->id;
    for (cstr id : {CString(nearFuture), CString("FIMTX00.TF"), highestCall}) {
        INFO(id);
        COrder sale = client.NewOrder(id, Sell, COrderUtil::GetFitPrice(id, Sell), 1);
        // Estimated before sending, since a position in the same contract can change what an order
        // is expected to cost.
        const double expected = DealMgr()->EstimateAmount(sale);
        REQUIRE(client.Send(sale));
        // The query is narrowed to this contract, so at(0) is its position and not one left by an
        // earlier pass of the loop.
        const auto positions = NyTPResult_TFXQueryOI(
            *client.Ask(NyTPRequest_TFXQueryOI(client.service), client.futures), {NyDGetTradeID(id)});
        // The estimate for a sold option contains the premium besides the deposit that the broker
        // reports, so it is added here. For futures there is no premium to add.
        const double premium = id == highestCall ? sale.price * month.front().moneyPerPoint : 0;
        CHECK(positions.value().at(0).deposit + premium == doctest::Approx(expected).epsilon(0.01));
    }
}

TEST_CASE("a credit order is expected to take the customer's own share")
{
    // With fee and tax at zero, the change in cash is the customer's share and nothing else.
    Trading client("demo", "FeeRate = 0\nFeeMin = 0\nTaxRate = 0\n");
    for (const auto& [side, orderType] : {std::pair(Buy, NyT_OT::Margin), {Sell, NyT_OT::Short}}) {
        COrder order = client.NewOrder(tsmc, side, COrderUtil::GetFitPrice(tsmc, side), 1000);
        order.orderType = orderType;
        const double before = client.Books()["cash"].asDouble();
        REQUIRE(client.Send(order));
        CHECK(before - client.Books()["cash"].asDouble() == doctest::Approx(DealMgr()->EstimateAmount(order)));
    }
}

TEST_CASE_FIXTURE(Trading, "orders that wait at the market are no price for those of the other side")
{
    const double bid = COrderUtil::GetFitPrice(tsmc, Sell);
    CInstrument& instrument = *static_cast<CMarket&>(services->Market()).Instruments().Find(tsmc);
    Quote quote = instrument.Current();
    // Moves each bid one level down, which drops the last one, and so frees the first level for
    // the orders at market price.
    std::shift_right(quote.bids.begin(), quote.bids.end(), 1);
    quote.bids[0] = {MARKET_PRICE, 100};
    instrument.Publish(Lot::Board, quote);
    CHECK(COrderUtil::GetFitPrice(tsmc, Sell) == bid);
    // The price is 0, so the estimate has to find one itself. It must pass over the market-price
    // level and use the best bid with a real price, the one read before the quote was changed.
    COrder sale = NewOrder(tsmc, Sell, 0, 1000);
    sale.priceType = NyT_PT::Market;
    CHECK(DealMgr()->EstimateAmount(sale) == bid * sale.vol);
}

TEST_CASE_FIXTURE(Trading, "an automatic offset is expected to close first, unless another order will")
{
    // Estimates a buy at the lowest price of the day. An order sent at that price stays waiting,
    // which the last step of this case relies on.
    const auto estimate = [&](int contracts) {
        return DealMgr()->EstimateAmount(NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitDown), contracts));
    };
    // Taken while there is no position yet, so it is the full margin of one contract.
    const double margin = estimate(1);
    COrder sale = NewOrder(nearFuture, Sell, COrderUtil::GetFitPrice(nearFuture, Sell), 2);
    REQUIRE(Send(sale));
    // Two contracts are sold at this point. Buying 2 merely closes them and costs nothing; buying
    // 3 closes 2 and opens 1, which costs one margin.
    CHECK(estimate(2) == 0);
    CHECK(estimate(3) == margin);
    COrder waiting = NewOrder(nearFuture, Buy, PriceOf(nearFuture, NyT_PT::LimitDown), 1);
    REQUIRE(Send(waiting));
    // The waiting buy will close one of the two sold contracts, so of these 2 one closes the other
    // and one opens a new position.
    CHECK(estimate(2) == margin);
}

TEST_CASE_FIXTURE(Trading, "of a pair too, whatever its kind")
{
    const COptSymbolList& month = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front();
    // Counts strikes from the middle of the month's list, so 0 and 2 lie two strikes apart on the
    // same side of it.
    const auto idOf = [&](int index, bool isCall) {
        return month.GetOptSymbolInfo(month.at(month.size() / 2 + index).strike, isCall)->id;
    };
    // Call spreads, put spreads, and a call with a put of one strike, each in both directions,
    // then two futures of different months.
    const struct {
        CString first, second;
        char side, side2;
        int dealType = NyT_DEAL::OptionCombination;
    } cases[] = {
        {idOf(0, true), idOf(2, true), Buy, Sell},
        {idOf(0, true), idOf(2, true), Sell, Buy},
        {idOf(0, false), idOf(2, false), Buy, Sell},
        {idOf(0, false), idOf(2, false), Sell, Buy},
        {idOf(0, true), idOf(0, false), Sell, Sell},
        {idOf(0, true), idOf(0, false), Buy, Buy},
        {nearFuture, "FITXN*2.TF", Sell, Buy, NyT_DEAL::FuturesCombination},
    };
    for (const auto& c : cases) {
        INFO("case ", &c - cases);
        const double first = COrderUtil::GetFitPrice(c.first, c.side),
                     second = COrderUtil::GetFitPrice(c.second, c.side2);
        // The pair has one net price: the sum when both legs have the same side, otherwise the
        // second less the first. Legs at 120 and 80 give 200 or -40.
        COrder order = NewOrder(c.first, c.side, c.side == c.side2 ? second + first : second - first, 1);
        order.dealType = c.dealType;
        order.tradeType = COrderUtil::TradeTypeOf(c.dealType);
        order.prodId2 = c.second;
        order.bs2 = c.side2;
        order.offset = NyT_OFFSET::Open;  // always opens a new position, instead of closing one from an earlier case
        const double expected = DealMgr()->EstimateAmount(order);
        const double before = Books(futures)["cash"].asDouble();
        REQUIRE(Send(order));
        // received: the premium that a sale brings. The broker keeps it as a part of the margin.
        double received = 0;
        // A sold leg adds its price and a bought one takes it away: selling at 120 and buying at
        // 80 brings 40 points, turned into money by the value of a point. The futures pair has no
        // premium and stays at 0.
        if (c.dealType == NyT_DEAL::OptionCombination)
            received = ((c.side == Sell ? first : -first) + (c.side2 == Sell ? second : -second))
                       * month.front().moneyPerPoint;
        const double paid = before - Books(futures)["cash"].asDouble();
        // A net premium paid makes received negative; it is already within paid, so it counts as
        // 0. The scale widens the tolerance to 1% of the amount plus 100, because some pairs tie
        // up little or nothing.
        CHECK(paid + std::max(received, 0.0) == doctest::Approx(expected).epsilon(0.01).scale(10000));
    }
}

TEST_CASE_FIXTURE(Trading, "before any order the service tells what it trades and how its windows look")
{
    CHECK(DealMgr()->GetSupportTrade() == 0x3F);
    CHECK(std::ranges::count(DealMgr()->GetSupportMarket(), "TF", &CMarketInfo::code) == 1);
    CHECK(DealMgr()->IsSupportedTradeSymbolType({}, SymbolType::Option));
    CHECK(!DealMgr()->IsSupportedTradeSymbolType({}, SymbolType::Index));
    // The same kind of product is refused under the id of another service.
    CHECK(!DealMgr()->IsSupportedTradeSymbolType("OTHER", SymbolType::Option));
    CHECK(DealMgr()->GetActReportInfoList().at(ReportKind::Derivatives).at(1).flags
          == (ReportFlag::Order | ReportFlag::Failed));
    CHECK(DealMgr()->GetConfigObject().resourceXml[ITSConfig::Windows].Contains("證券交易"));
    // A PNG file starts with one non-letter byte followed by these three letters, so the picture
    // comes as the bytes of a file.
    CHECK(NyTLoadBitmap(DealMgr()->GetActServiceTSID()).substr(1, 3) == "PNG");
}

TEST_CASE_FIXTURE(Trading, "an order takes its product's own date, and after the roll-over it is a pre-order")
{
    const CString tsid = DealMgr()->GetActServiceTSID();
    COrder order = FarBelow(), other = NewOrder("2317.TW", Buy, 1, 1000);
    // Gives the securities a second date under sub-key 1, then assigns 2317 to that key and gives
    // the key session 7. The other stock keeps the ordinary date, so the two orders must differ in
    // date, session and pre-order mark.
    NyTSetTDate(tsid, TDateKind::Securities, {.date = CTime(20250304, 0), .subKey = 1});
    NyTSetID2SubTT(tsid, "2317", TDateKind::Securities, 1);
    NyTSetSubTT2Session(tsid, 1, 7);
    // The inner parentheses are needed, since doctest does not take a bare && within an assertion.
    REQUIRE((DealMgr()->GetOrderTDate(&order) && DealMgr()->GetOrderTDate(&other)));
    CHECK(std::tuple(order.tradeDate, order.session, order.isPreOrder) == std::tuple(20250303, 0, false));
    CHECK(std::tuple(other.tradeDate, other.session, other.isPreOrder) == std::tuple(20250304, 7, true));
    COrder begun = order;  // its product is still to be chosen
    begun.prodId.clear();
    CHECK(!DealMgr()->WouldWait(begun));

    // At 14:30 the day of the ordinary date is over, so the same order, dated again, turns into a
    // pre-order.
    NyTSetServerTime(20250303, 143000);
    DealMgr()->GetOrderTDate(&order);
    CHECK(order.isPreOrder);
    // The roll-over changes nothing for an order that waits for the next opening, also before a holiday.
    NyTSetTDate(tsid, TDateKind::Securities,
                {.date = CTime(20250303, 0), .timeNext = CTime(20250303, 143000), .dateNext = CTime(20250305, 0)});
    // The clock has reached timeNext, so dateNext counts already, and the 4th is skipped. Once the
    // date itself has moved to the 5th the answer must stay the same.
    CHECK(DealMgr()->GetMarketDay(order) == 20250305);
    NyTSetTDate(tsid, TDateKind::Securities, {.date = CTime(20250305, 0)});
    CHECK(DealMgr()->GetMarketDay(order) == 20250305);

    // An order of another service gets no date, and its status tells why it can't go out.
    order.serviceId = "OTHER";
    CHECK(!DealMgr()->GetOrderTDate(&order));
    CHECK(order.status == OrderStatus::TradingPause);
}

TEST_CASE_FIXTURE(Trading, "what the broker does not offer is a failure, never an empty success")
{
    CHECK(!NyTPResult_MIXQueryData(*Ask(NyTPRequest_MIXQueryData(service, "eNoSuchPage"))));
    CHECK(NyTPResult_CASignCheck(*Ask(NyTPRequest_CASignCheck(service, {"signer", "text"}))) != CString());
}

TEST_CASE_FIXTURE(Trading, "a foreign holding is not taken for the stock of our market with the same code")
{
    COrder holding;
    // The record carries the bare code without a market, which alone would also fit the local
    // stock.
    REQUIRE(holding.ImportHKHoldingRec({.product = "2330"}));
    CHECK(holding.tradeType == NyT_TT::SubBrokerage);
    CHECK(holding.prodId != tsmc);
}

TEST_CASE_FIXTURE(Trading, "contracts are found by the names that the strategy views use")
{
    const CStrikeMonth* mini = TradeHub()->arrFutures().LookupFromTargetID("FIMTX00.TF");
    REQUIRE(mini);
    CHECK(mini->months.front().front().moneyPerPoint == 50);

    const CString month = COrderUtil::ConvertSymbol(nearFuture, NyT_DEAL::Futures).id;
    // The name for the nearest contract turns into one with the month in it: 03, as the broker's
    // clock stands in March.
    CHECK(month == "FITXN03.TF");
    CHECK(TradeHub()->arrFutures().GetFutOptSymbolInfo(month));
}
