#pragma once

#include "simulator/broker/Ledger.h"
#include "simulator/broker/Tariff.h"

#include <functional>

namespace Broker {

// Tries waiting orders against the market: releases, fills and expires them.
class CMatcher {
public:
    using Recorder = std::function<void(Event)>;  // must apply the event to the ledger before it returns

    CMatcher(const IExchange& exchange, const Tariff& tariff, const CLedger& ledger, Recorder record);

    // All orders that wait for this product, best price first, then oldest first.
    void Match(const std::string& code);
    void MatchAll();

private:
    // What our orders have taken out of the book shown at one tick.
    struct Taken {
        std::int64_t serial = -1;
        Quantity bought = 0, sold = 0;
    };
    using Market = std::pair<std::string, Board>;
    using Views = std::array<MarketView, 2>;

    void Try(const Order& order);
    void Release(const Order& order, const MarketView& quote);
    void TryInSession(const Order& order, const Views& quotes);
    void TryAtClose(const Order& order, const Views& quotes);
    void Fill(const Order& order, Quantity quantity, const std::array<Price, 2>& prices, const Views& quotes);
    void CancelRest(const Order& order);
    const std::optional<MarketView>& ViewOf(const std::string& code, Board board);
    Quantity& TakenFrom(const Order& order, const Leg& leg, const MarketView& quote);

    const IExchange& m_exchange;
    const Tariff& m_tariff;
    const CLedger& m_ledger;
    Recorder m_record;
    std::map<Market, std::optional<MarketView>> m_views;  // read once for each round of matching
    std::map<Market, Taken> m_taken;
};

}  // namespace Broker
