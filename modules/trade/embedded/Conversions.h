// Between the records of the trade proxy and those of the embedded broker, which numbers things alike.
#pragma once

#include "modules/trade/BrokerLink.h"
#include "simulator/broker/Broker.h"

Broker::OrderRequest ToOrderRequest(const NyTP_ORDER_ROW& row);
Broker::ChangeRequest ToChangeRequest(const NyTP_ORDER_ROW& row, OrderAction action);

NyTP_ACCOUNT_INFO ToRecord(const Broker::AccountTerms& terms);
NyTP_ORDER_RESULT ToRecord(const Broker::Answer& answer);
NyTP_QUERYORDER_RECORD ToRecord(const Broker::Order& order);
NyTP_HOLDING ToRecord(const Broker::Holding& holding);
NyTP_TFX_QUERYOI_REC ToRecord(const Broker::OpenInterest& position);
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
