#pragma once

#include "simulator/broker/Broker.h"
#include "simulator/host/MarketLink.h"

struct ServiceContext;

// The broker as one of the embedded services: its settings, its connection to the market and the tester's commands.
class CBrokerHost : private IMarketListener {
public:
    CBrokerHost(ServiceContext& context, ITradingMarket& market, const CPastDays& history);
    ~CBrokerHost() override;

    // When the journal's last event happened. The market's clock must not start before that.
    static std::optional<CTime> LastJournalMoment(const ServiceContext& context);

    Broker::CBroker& Core() { return m_broker; }

private:
    void OnQuoteChanged(SymbolHandle symbol, Lot lot) override;
    void OnSecond() override { m_broker.OnClock(); }
    void OnDayClosed(int) override { m_broker.OnClock(); }
    void OnDayOpened(int) override { m_broker.OnClock(); }

    void AddFaultCommands();
    void AddBookCommands();

    ServiceContext& m_context;
    ITradingMarket& m_market;
    Broker::CMarketLink m_link;
    Broker::CBroker m_broker;
};
