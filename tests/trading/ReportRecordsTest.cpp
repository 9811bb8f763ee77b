// Stored reports are texts: each field must stand at the position where its readers look.
#include "modules/quotes/Directory.h"
#include "modules/router/Router.h"
#include "modules/trade/logic/OrderUtil.h"
#include "tests/trading/Trading.h"

using namespace NyT_BS;

namespace {

// One expected piece of a record: at counts from 0, and the length of text is also the length
// compared.
struct Place {
    const char* what;
    int at;
    CString text;
};

void CheckPlaces(cstr record, std::initializer_list<Place> places)
{
    for (const Place& place : places) {
        INFO(std::string(place.what));
        // Mid returns less than asked for when the record is too short, so a missing field fails
        // the check like a wrong one.
        CHECK(record.Mid(place.at, place.text.GetLength()) == place.text);
    }
}

// Rounds to a whole number and fills up with zeros on the left: 500.5 * 100 in 8 places gives
// 00050050. A longer number is not cut, and would show as a mismatch.
CString Digits(double number, int width)
{
    return fmt::format("{:0{}}", std::llround(number), width);
}

// Fills up with blanks on the right, so that the side which follows stands at its fixed place.
CString Padded(cstr quoteId, int width)
{
    return fmt::format("{:{}}", std::string(NyDGetTradeID(quoteId)), width);
}

}  // namespace

TEST_CASE_FIXTURE(Trading, "stored reports of securities count lots, and shares for odd lots")
{
    COrder lots = FarBelow(3000), odd = FarBelow(25);
    lots.orderType = NyT_OT::Margin;
    odd.tradeType = NyT_TT::OddAfterHours;
    REQUIRE(Send(lots));
    // With 1000 left of 3000, the record of the change holds 1 lot after and 3 before.
    lots.vol = 1000;
    REQUIRE((Send(lots, AUTH_OPTION::ChangeQuantity) && Send(lots, AUTH_OPTION::Cancel) && Send(odd)));
    // A price far below the market finds no seller, so an order that must be filled at once ends
    // by itself. That gives a record without any request of the customer.
    COrder atOnce = FarBelow(1000);
    atOnce.cond = NyT_COND::ImmediateOrCancel;
    REQUIRE(Send(atOnce));

    const std::vector<CString> records = NyTGetMsgSymbolData("M1", stocks, 1, 99);
    // Three records for the order in lots, one for the odd lot, and two for the last order: its
    // acceptance and its end.
    REQUIRE(records.size() == 6);
    CheckPlaces(records[0], {{"kind and code", 0, "0301"},
                             {"account", 15, "00001"},
                             {"trade type, order type, stock", 20, "052330  "},
                             {"price", 28, Digits(lots.price * 100, 8)},
                             {"price type, side, quantity", 36, "0B00000003"},
                             {"date and time", 54, "20250303100000"},
                             {"order number", 80, lots.orderNo},
                             {"not to be skipped", 93, " "},
                             {"in lots", 112, "1"}});
    CheckPlaces(records[1], {{"changed", 2, "03"}, {"after and before", 38, "0000000100000003"}});
    CheckPlaces(records[2], {{"cancelled", 2, "04"}, {"quantity", 38, "00000001"}, {"by the customer", 71, " "}});
    CheckPlaces(records[3], {{"odd lot", 20, "2"}, {"quantity", 38, "00000025"}, {"in shares", 112, "0"}});
    CheckPlaces(records[5], {{"ended", 2, "04"}, {"by the market", 71, "L"}});
}

TEST_CASE("stored reports of futures give each leg its side and price, also through the router")
{
    Trading client("sales");
    constexpr const char* farFuture = "FITXN*2.TF";
    REQUIRE(TORConnect());
    // The 500 is the most that the far month may cost above the near one, enough to be filled at
    // once.
    COrder spread = client.NewOrder(nearFuture, Buy, 500, 1);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    spread.prodId2 = farFuture;
    spread.offset = NyT_OFFSET::Open;
    // Buying the spread means selling the near month at its bid and buying the far one at its ask,
    // hence S and B below although the order itself is a buy.
    const double bid = COrderUtil::GetFitPrice(nearFuture, Sell), ask = COrderUtil::GetFitPrice(farFuture, Buy);
    REQUIRE(client.Send(spread));

    const std::vector<CString> stored = NyTGetMsgSymbolData("M2", client.futures, 1, 99);
    // The first record is the order and the second its fill, which is the one with a price for
    // each leg.
    REQUIRE(stored.size() == 2);
    CheckPlaces(stored[1], {{"kind, class, code", 0, "04F05"},
                            {"price type, condition, offset", 25, "LR0"},
                            {"first leg", 28, Padded(nearFuture, 10) + "S"},
                            {"second leg", 49, Padded(farFuture, 10) + "B"},
                            {"quantity", 70, "0001"},
                            {"date and time", 78, "20250303100000"},
                            {"not to be skipped", 112, " "},
                            {"prices", 180, Digits(bid * 10'000, 12) + Digits(ask * 10'000, 12)}});

    const std::vector<CString> routed = NyTGetMsgSymbolData("R2", "1000001", 1, 99);
    REQUIRE(routed.size() == 2);
    // The router writes the same prices in another scale: 22,000 is 0022000000 here, in
    // thousandths with 10 digits, but 000220000000 in the stored record, in ten-thousandths with
    // 12.
    CheckPlaces(routed[1], {{"type, class, kind, account", 0, "11F881000001" + spread.orderNo},
                            {"first leg", 21, Padded(nearFuture, 10) + "S" + Digits(bid * 1000, 10)},
                            {"second leg", 42, Padded(farFuture, 10) + "B" + Digits(ask * 1000, 10)},
                            {"quantity", 63, "0001"},
                            {"date, time, sequence", 72, "2025030310000000000002"}});
}
