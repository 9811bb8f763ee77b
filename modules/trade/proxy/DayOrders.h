#pragma once

#include "protocol/broker/OrderRecords.h"

#include <unordered_map>

// CDayOrders: the orders of one account, put together from all that the broker tells about them in reports, lists and
// answers. These come late and in any order, so what has happened stays happened: a filled quantity only grows, and an
// order that is over never opens again.
class CDayOrders {
public:
    using Record = NyTP_QUERYORDER_RECORD;

    // Takes what the broker has told about an order. Returns the order as it is known now.
    const Record& Take(Record told);

    // Takes a list of the whole day. Orders that it lacks stay, because it may have been made before they came. Only
    // those whose trading day was before `today` go. Returns the orders that are new or have changed.
    std::vector<Record> TakeWholeDay(const std::vector<Record>& listed, int today);

    const std::vector<Record>& GetAll() const { return m_orders; }
    const Record* Find(cstr key) const;  // finds an order by any of its keys
    const Record* FindSame(const Record& told) const;
    // Finds the newest order for the product, if one is named, that has this OID or, without an OID, this order number.
    const Record* Find(const NyTP_ORDER_TERMS& named) const;

private:
    std::vector<Record> m_orders;                       // in the order in which they became known
    std::unordered_map<CString, std::size_t> m_places;  // by each key of each order
};
