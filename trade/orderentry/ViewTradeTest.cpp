/*
 * Checks when CViewTrade::PrepareIncomingOrder fills in an order's account, before and after the
 * test client logs out.
 */
#include "trade/orderentry/ViewTrade.h"

#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"

TEST_CASE("an order that is handed over gets the account of its market, and keeps one that it has")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    COrder future = CTradingClient::NewOrder("FITXN*1.TF", NyT_BS::Buy, 23000, 1);
    future.accountId.clear();
    REQUIRE(CViewTrade::PrepareIncomingOrder(future));
    CHECK(future.accountId == CTradingClient::futures);
    CHECK(future.tradeDate != 0);

    COrder share{.prodId = "2330.TW", .accountId = "OTHER"};
    CHECK(CViewTrade::PrepareIncomingOrder(share));
    CHECK(share.accountId == "OTHER");

    // After the logout there is no account to fill in, so an order whose own account was cleared
    // must be refused.
    client.TradeLogout();
    share.accountId.clear();
    CHECK(!CViewTrade::PrepareIncomingOrder(share));
}
