// Turns the embedded broker's accounts and news into the records that a client gets.
#pragma once

#include "protocol/broker/BrokerSession.h"
#include "simulator/broker/Broker.h"

NyTP_ACCOUNT_INFO ToRecord(const Broker::AccountTerms& terms);
NyTP_QUERYORDER_RECORD ToRecord(const Broker::Order& order);
NyTP_TFX_QUERYOI_REC ToRecord(const Broker::ListedInterest& position);
AccountUpdate ToRecord(const Broker::AccountNews& news);

template <class Item>
auto ToRecords(const std::vector<Item>& items)
{
    std::vector<decltype(ToRecord(items.front()))> records;
    records.reserve(items.size());
    for (const Item& item : items)
        records.push_back(ToRecord(item));
    return records;
}
