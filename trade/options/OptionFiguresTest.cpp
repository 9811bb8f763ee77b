/*
 * Checks the calculated figures against fixed numbers, and the orders built from the same spreads
 * and arbitrages. Model values need records, so those cases set prices in a test market and fetch
 * the records from a pool. The spread and arbitrage figures get literal bids and asks and need no
 * market. Orders are compared as text, which shows their legs, sides and order.
 */
#include "trade/options/OptionFigures.h"

#include "market/testing/TestMarket.h"
#include "modules/records/StockkeyPoolMgr.h"
#include "tests/support/Testing.h"
#include "trade/options/OptionOrders.h"

namespace {

// An order with two legs shows its price but no volume, and a single one its volume but no price,
// so a wrong value in the part left out goes unnoticed here.
CString Describe(const COrder& order)
{
    CString text = fmt::format("{} {}", order.bs, order.prodId);
    return text
           + (order.HasTwoLegs() ? fmt::format(" {} {} at {}", order.bs2, order.prodId2, order.price)
                                 : fmt::format(" x{}", order.vol));
}

}  // namespace

// The expected values were calculated independently, by integrating the payoff numerically: index 22200, volatility 18
// %, interest 1.6 %, at 10:00, expiry at 13:30.
TEST_CASE("model values agree with an independent calculation")
{
    using namespace Field;
    // The numbers in `values` below follow this order; a field added here needs a number at the
    // same place in each case.
    static constexpr int fields[] = {TheoreticalPrice, Delta, Gamma, Theta, Vega, Rho, ImpliedVolatility};
    const struct {
        const char* id;
        double last;
        double values[std::size(fields)];
    } cases[] = {
        {"TXO22200F4.TF", 250, {226.5097, 0.5100, 0.000713, -16.0890, 12.3882, 2.1722, 19.8962}},
        {"TXO22400R4.TF", 340, {333.6123, -0.6297, 0.000675, -14.1477, 11.7312, -2.8022, 18.5436}},
        // An option on its last trading day.
        {"TX222200F4.TF", 40, {31.9362, 0.5014, 0.004995, -109.7382, 1.7703, 0.0443, 22.5551}},
        {"TXO24000F4.TF", 0.5, {0.1651, 0.0011, 0.000006, -0.1410, 0.1112, 0.0046, 19.8697}},
    };
    CTestMarket market;
    // This one underlying price applies to all cases, so it is set before the loop.
    market.Do("price TXO00.TF 22200");
    CStockkeyPoolMgr pool;
    const CStockKey* spot = pool.AddPoolStockKey("TXO00.TF");
    for (const auto& c : cases) {
        market.Do(fmt::format("price {} {}", c.id, c.last));
        const CStockKey* option = pool.AddPoolStockKey(c.id);
        for (int index = 0; const int field : fields) {
            INFO(c.id, " field ", field);
            const double expected = c.values[index++];
            // Gamma is as small as 0.000006, where the general tolerance of at least 0.0001 would
            // accept almost anything. For a price of 226.5 that tolerance is about 0.023.
            const double tolerance = field == Field::Gamma ? 1e-6 : 1e-4 * (1 + std::abs(expected));
            CHECK(std::abs(GetOptionValue(option, field, spot).value() - expected) < tolerance);
            // Quote tables show the same value.
            CHECK(option->GetDoubleField(field) == GetOptionValue(option, field, spot).value());
        }
    }

    // The intrinsic value is 22200 - 21000 = 1200, which is 100 above this price.
    market.Do("price TXO21000F4.TF 1100");  // at a price below its intrinsic value, an option has no implied volatility
    CHECK_FALSE(GetOptionValue(pool.AddPoolStockKey("TXO21000F4.TF"), ImpliedVolatility, spot));
    // Set up by its symbol alone and not taken from the pool, this record is expected to give no
    // theoretical price.
    CStockKey withoutQuote;
    withoutQuote.Setup("TXO22200F4.TF");
    CHECK_FALSE(GetOptionValue(&withoutQuote, TheoreticalPrice, spot));
}

TEST_CASE("a spread's figures follow from the ask of its bought leg and the bid of its sold one")
{
    // A call is dearer at the lower strike and a put at the upper one, so the loop below swaps the
    // two quotes for puts.
    const BidAsk dear{48, 50}, cheap{30, 33};
    const struct {
        SpreadKind kind;
        double loss, profit, breakEven, closing, opening;
    } cases[] = {
        {SpreadKind::BullCall, -20, 80, 9020, 15, -20},
        {SpreadKind::BearCall, -85, 15, 9015, -20, 15},
        {SpreadKind::BullPut, -85, 15, 9085, -20, 15},
        {SpreadKind::BearPut, -20, 80, 9080, 15, -20},
    };
    // The bull call buys at 50 and sells at 30, which opens at -20; closing it gets 48 and pays
    // 33, which gives 15. The bear call sells at 48 and buys at 33, which opens at 15.
    for (const auto& c : cases) {
        CAPTURE(c.kind);
        const bool isOfCalls = SideOf(c.kind) == OptionSide::Call;
        const SpreadFigures figures =
            CalcSpread(c.kind, 9000, 9100, isOfCalls ? dear : cheap, isOfCalls ? cheap : dear);
        CHECK(figures.maximumLoss == c.loss);
        CHECK(figures.maximumProfit == c.profit);
        CHECK(figures.rewardToRisk == c.profit / -c.loss);
        CHECK(figures.breakEven == c.breakEven);
        CHECK(figures.closingValue == c.closing);
        CHECK(figures.openingPrice == c.opening);
    }
    // Without the bought leg's ask there is no opening price, but closing needs only 48 - 33.
    const SpreadFigures withoutAsk = CalcSpread(SpreadKind::BullCall, 9000, 9100, {48, {}}, cheap);
    CHECK((!withoutAsk.maximumProfit && !withoutAsk.rewardToRisk && withoutAsk.closingValue));
    // Buying at 30 and selling at 30 leaves no loss to divide by.
    CHECK_FALSE(CalcSpread(SpreadKind::BullCall, 9000, 9100, {28, 30}, cheap).rewardToRisk);
}

TEST_CASE("arbitrage is reckoned with the prices that can be had")
{
    // The synthetic long costs 9000 + 102 - 60 = 9042, and selling futures at 9045 leaves 3. The
    // synthetic short brings 9000 + 100 - 63 = 9037, and buying futures at 9046 leaves -9.
    const BidAsk call{100, 102}, put{60, 63}, futures{9045, 9046};
    CHECK(CalcArbitrageCell(OptionField::SyntheticLong, 9000, call, put, futures) == 9042);
    CHECK(CalcArbitrageCell(OptionField::LongArbitrage, 9000, call, put, futures) == 3);
    CHECK(CalcArbitrageCell(OptionField::SyntheticShort, 9000, call, put, futures) == 9037);
    CHECK(CalcArbitrageCell(OptionField::ShortArbitrage, 9000, call, put, futures) == -9);
    CHECK_FALSE(CalcArbitrageCell(OptionField::LongArbitrage, 9000, call, {{}, 63}, futures));
}

TEST_CASE("orders have the legs, sides and price of their figure")
{
    CTestMarket market;
    CStockkeyPoolMgr pool;
    const auto record = [&](cstr code) -> const CStockKey& { return *pool.AddPoolStockKey(code + ".TF"); };
    const CStockKey &call = record("TXO22200F4"), &put = record("TXO22200R4");
    const CStockKey &upperCall = record("TXO22300F4"), &upperPut = record("TXO22300R4");

    // The sign of the figure is dropped in the order's price. For calls the upper strike is the
    // first leg and for puts the lower one, whichever of them is bought.
    CHECK(Describe(BuildSpreadOrder(SpreadKind::BullCall, call, upperCall, -52))
          == "S TXO22300F4.TF B TXO22200F4.TF at 52");
    CHECK(Describe(BuildSpreadOrder(SpreadKind::BearCall, call, upperCall, 48))
          == "B TXO22300F4.TF S TXO22200F4.TF at 48");
    CHECK(Describe(BuildSpreadOrder(SpreadKind::BullPut, put, upperPut, 48))
          == "B TXO22200R4.TF S TXO22300R4.TF at 48");
    CHECK(Describe(BuildSpreadOrder(SpreadKind::BearPut, put, upperPut, -52))
          == "S TXO22200R4.TF B TXO22300R4.TF at 52");

    const auto legs = [&](int field, cstr futures) {
        CString text;
        for (const COrder& order : BuildArbitrageOrders(field, call, put, record(futures)))
            text += Describe(order) + ";";
        return text;
    };
    // Four options on each side go with one FITXN06 contract, but only one with a FIMTX06
    // contract.
    CHECK(legs(OptionField::LongArbitrage, "FITXN06") == "B TXO22200F4.TF x4;S TXO22200R4.TF x4;S FITXN06.TF x1;");
    CHECK(legs(OptionField::ShortArbitrage, "FIMTX06") == "S TXO22200F4.TF x1;B TXO22200R4.TF x1;B FIMTX06.TF x1;");
}

TEST_CASE("the last trading day counts as one day left")
{
    CHECK(GetDaysToExpiry(20151201, 20151216) == 16);
    CHECK(GetDaysToExpiry(20151216, 20151216) == 1);
    // The count would be 16 - 20 + 1 = -3, so it is held at 0.
    CHECK(GetDaysToExpiry(20151220, 20151216) == 0);
    CHECK(GetDaysToExpiry(20151201, 20191216) == 0);
}
