#include "modules/trade/proxy/OrderSending.h"

#include "tests/support/Testing.h"

using namespace std::chrono_literals;

namespace {

// CLenientBroker: a broker for tests, who has no orders and answers for any account, even for one without an ID.
class CLenientBroker : public IBrokerLink {
    ITSConfig Config() const override { return {}; }
    void Start(IBrokerEvents&) override {}
    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO&, std::stop_token) override { return ITSResultLogin(); }
    void LogOut(const NyTP_LOGOUT_INFO&) override {}
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO&, std::stop_token) override
    {
        return ITSResultChangePwd();
    }
    BrokerReply<ITSResultTDate> QueryDates(std::stop_token) override { return ITSResultTDate(); }
    std::vector<NyTP_ORDER_RESULT> TransmitOrders(const NyTP_ORDER_INFO&, std::stop_token) override { return {}; }
    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account, std::stop_token) override
    {
        return std::vector<NyTP_QUERYORDER_RECORD>();
    }
    BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account, std::stop_token) override
    {
        return std::vector<NyTP_HOLDING>();
    }
    BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account, std::stop_token) override
    {
        return std::vector<NyTP_TFX_QUERYOI_REC>();
    }
    BrokerReply<CString> QueryPage(Account, cstr, const std::vector<CString>&, std::stop_token) override
    {
        return CString();
    }
};

}  // namespace

TEST_CASE("an order is called lost only when its own account was asked about")
{
    NyTP_ORDER_INFO info{OrderAction::New};
    info.rows.resize(2);
    info.rows[0].account.accountId = "SIM0-0000001";
    CLenientBroker broker;
    const auto results = FindUnansweredOrders(broker, info, {1ms, 1ms, 1ms}, {});
    REQUIRE(results.size() == 2);
    CHECK(results[0].state == SendState::NotSent);
    CHECK(results[1].state == SendState::Unknown);
}
