#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/logic/WindowQuery.h"

#include <unordered_map>

// The day's orders of one account, with their fills. It begins with the orders that the trade proxy knows, has the
// broker confirm them, and then updates them with each notice.
class CAccountDay {
public:
    using Record = NyTP_QUERYORDER_RECORD;

    struct Answer {
        enum Kind { Outdated, Failed, FewChanges, WholeDay };

        Kind kind = Outdated;
        std::vector<Record> changes;  // the orders that have changed; empty unless `kind` is FewChanges
    };

    // Asks the broker for the day's orders. `window` gets WM_TRADE_REQUEST_DONE when the answer arrives. False: the
    // request could not be sent.
    bool Query(cstr tsid, const NyTP_ACCOUNT_INFO& account, HWND window);
    bool IsAsking() const { return m_query.IsUnderWay(); }
    Answer TakeAnswer(LPARAM cookie);
    // Why the last query failed; empty if it didn't. Orders known before are kept.
    cstr GetFailure() const { return m_failure; }

    // Returns the new state of an order that a notice has named by its key. Null if a query is needed to learn it.
    const Record* LookUp(cstr key);

    bool IsKnown() const { return m_isKnown; }
    std::span<const Record> GetOrders() const { return m_orders; }
    const Record* Find(cstr key) const;

    void Forget();  // deletes all data, and ends a running query

private:
    void Fail(const ITSResult* result);
    Answer Take(std::vector<Record> orders);
    void Assign(std::vector<Record> orders);
    const Record& Store(Record order);

    ITSObject* m_service = nullptr;
    NyTP_ACCOUNT_INFO m_account;  // only its id and kind are set
    bool m_isKnown = false;
    std::vector<Record> m_orders;
    std::unordered_map<CString, std::size_t> m_places;  // by the orders' keys

    CWindowQuery m_query;
    CString m_failure;
};
