/*
 * Starts the trade proxy three times and asks the plug-in for orders after each start, to see that
 * a request still reaches the broker.
 */
#include "modules/trade/TradeProxy.h"
#include "modules/trade/plugin/PluginLoader.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/trading/Trading.h"

TEST_CASE("a second start of the proxy, good or failed, leaves the plug-in at work")
{
    const CFreshDataFolder folder;
    const auto services = CEmbeddedServices::Start({folder.GetPath(), "Speed = 0"});
    const CResultWindow window;
    // Goes straight to the plug-in, past the proxy, so the answer shows the state of the plug-in
    // itself.
    const auto isAnsweredByBroker = [] {
        constexpr int ordersQuery = 3;
        Ts::ResultHolder holder;
        CString xml;
        (*OpenTradePlugin())->RequestUrl(Ts::Market::Securities, ordersQuery, {{}}, {}, {{""}}, nullptr, xml, &holder);
        return holder.isRefusal;  // true: the broker has answered with a refusal, because nobody has logged in
    };

    REQUIRE(NyTPInit(window.GetSafeHwnd()));
    CHECK(isAnsweredByBroker());
    // A start without a window has to fail, and must not take down what the first start set up.
    CHECK(!NyTPInit(HWND{}));
    CHECK(isAnsweredByBroker());
    CHECK(NyTPInit(window.GetSafeHwnd()));
    CHECK(isAnsweredByBroker());
    NyTPFini();
}
