// For tests: the embedded broker with its clock stopped, and a user who calls its pages through the plug-in.
#pragma once

#include "platform/core/Encoding.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/pages/PageServer.h"
#include "tests/plugin/PluginCaller.h"
#include "tests/support/Testing.h"

namespace PagesDesk {

using namespace Ts;
using Broker::Action;

constexpr const char* stocks = "SIM0-0000001";
constexpr const char* futures = "SIM0-1000001";
constexpr const char* overseas = "SIM0-2000001";
enum { Place = 1, Modify = 2, Orders = 3, PlaceSeveral = 10, CancelSeveralFutures = 11, CancelSeveralStocks = 12 };

struct PausedBroker : CFreshDataFolder {
    void Do(cstr command) { REQUIRE_MESSAGE(services->Do(command).starts_with("ok"), command); }

    std::shared_ptr<CEmbeddedServices> services =
        CEmbeddedServices::Start({GetPath(), "Speed = 0\nClock = 20250303-091000"});
};

struct Desk : PausedBroker, CPluginCaller {
    explicit Desk(int timeOutSecs = 30)
        : CPluginCaller(services->Pages()->BaseUrl(),
                        {stocks, "demo", *services->Trading().Core().LogIn("demo"), "demo1234"}, timeOutSecs)
    {
        TakeTime();
    }

    // Tells the plug-in the broker's time, as a login does.
    void TakeTime()
    {
        const CTime now = services->Context().clock.Now();
        services->Pages()->ExpectClock(now);
        plugin.SetTimeOffset(static_cast<int>(CTime::GetCurrentTime() - now));
    }

    static Row Stock(cstr cid, cstr price = "900", cstr quantity = "2", cstr tradeType = "0", cstr side = "1")
    {
        return {stocks, tradeType, "0", side, "2330", quantity, "0", price, "0", cid, "", "", "0"};
    }

    static Row Contract(cstr cid, cstr productType, cstr code, cstr price, cstr side = "1")
    {
        return {futures, productType, code, side, "0", price, "3", "2", "0", "", "", "", cid};
    }

    static Row OfSeveral(Row row)
    {
        row.emplace(row.begin() + 1);
        return row;
    }

    // Returns the orders in the journal, one a line: the CID, then its steps with quantity and price. The services are
    // ended first, so that all is written.
    CString Journal()
    {
        services.reset();
        const CHabits noHabits;
        Broker::CLedger ledger(noHabits);
        Broker::CJournal(GetPath() / "journal.db").Replay([&](const Broker::Event& event) { ledger.Apply(event); });
        const std::map<Action, const char*> words = {{Action::New, "new"},         {Action::Fill, "fill"},
                                                     {Action::Quantity, "reduce"}, {Action::Cancel, "cancel"},
                                                     {Action::Price, "reprice"},   {Action::Refused, "refuse"}};
        CString text;
        for (const auto& [oid, order] : ledger.Orders()) {
            text += order.request.cid + " " + order.OrderNo();
            for (const Broker::OrderStep& step : order.steps)
                text +=
                    fmt::format(", {} {} at {}", words.at(step.action), step.quantity, Broker::FromPrice(step.price));
            text += "\n";
        }
        return text;
    }

    // Returns the result XML of a query. It is about the user's account for that market.
    CString Page(int marketType, int command) const
    {
        return FromBig5(Ask(marketType, command, {{marketType == Market::Futures ? futures : stocks}}).xml);
    }

    CResultAnyOrder Accepted(int marketType, int command, const Row& row)
    {
        const Reply reply = Ask(marketType, command, {row});
        REQUIRE_MESSAGE(reply.holder.DeliveryOf(0) == Delivery::Accepted, FromBig5(reply.xml));
        return reply.At<CResultAnyOrder>(0);
    }
};

}  // namespace PagesDesk
