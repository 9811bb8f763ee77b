#pragma once

#include "simulator/broker/Office.h"

namespace Broker {

// Tries waiting orders against the market: releases, fills and expires them.
class CMatcher {
public:
    explicit CMatcher(const Office& office)
        : m_office(office)
    {
    }

    // Tries all orders that wait for this product, best price first, then oldest first.
    void Match(const std::string& code);
    void MatchAll();

private:
    // Taken: how much the customers' orders have bought and sold from the order book of the tick `serial`.
    struct Taken {
        std::int64_t serial = -1;
        Quantity bought = 0, sold = 0;
    };
    using Market = std::pair<std::string, Board>;
    using Views = std::array<MarketView, 2>;

    // Offer: a quantity that can be traded at once, with a price for each leg.
    struct Offer {
        Quantity quantity = 0;
        std::array<Price, 2> prices{};
    };

    void Try(const Order& order);
    void Release(const Order& order);
    void TryInSession(const Order& order, const Views& quotes);
    std::vector<Offer> OffersFor(const Order& order, const Views& quotes);
    void TryAtClose(const Order& order, const Views& quotes);
    void Fill(const Order& order, Quantity quantity, const std::array<Price, 2>& prices, const Views& quotes);
    void CancelRest(const Order& order, const char* why);
    const std::optional<MarketView>& ViewOf(const std::string& code, Board board);
    Quantity& TakenFrom(const Order& order, const Leg& leg, const MarketView& quote);

    const Office& m_office;
    // m_views: the quotes of each product. They are read when an order first needs them, and forgotten at the next
    // Match.
    std::map<Market, std::optional<MarketView>> m_views;
    std::map<Market, Taken> m_taken;
    std::map<int, Price> m_rested;  // for each OID: the limit price with which the order waits in the book
};

}  // namespace Broker
