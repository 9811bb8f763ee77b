#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/logic/WindowQuery.h"

#include <unordered_set>

// The orders of one account, with their fills. It starts from what the trade proxy has been told, has the broker
// confirm that, and is kept up to date notice by notice.
class CAccountDay {
public:
    using Record = NyTP_QUERYORDER_RECORD;

    struct Answer {
        enum Kind { Outdated, Failed, FewChanges, WholeDay };

        Kind kind = Outdated;
        std::vector<Record> changes;  // filled for FewChanges
    };

    // The window gets WM_TRADE_REQUEST_DONE. False: nothing could be asked.
    bool Query(cstr tsid, const NyTP_ACCOUNT_INFO& account, HWND window);
    bool IsAsking() const { return m_query.IsUnderWay(); }
    Answer TakeAnswer(LPARAM cookie);
    // Why the last query failed. Orders of this day that were known before it stay.
    cstr GetFailure() const { return m_failure; }

    // The new state of an order that a notice has named. Null when only a query can tell.
    const Record* LookUp(cstr oid, cstr orderNo = {});

    bool IsKnown() const { return m_isKnown; }
    std::span<const Record> GetOrders() const { return m_orders; }
    const Record* Find(cstr oid) const;

    void Forget();  // gives up the query under way, too

private:
    void CancelRequest();
    void Fail(const ITSResult* result);
    Answer Merge(const ITSResultQueryOrder& answered);
    void Assign(std::vector<Record> orders);
    const Record& Store(Record order);

    ITSObject* m_service = nullptr;
    NyTP_ACCOUNT_INFO m_account;  // only its id and kind are set
    bool m_isKnown = false;
    std::vector<Record> m_orders;
    std::unordered_map<CString, std::size_t> m_placesByOid;

    CWindowQuery m_query;
    std::unordered_set<CString> m_noticedMeanwhile;  // for these oids the answer may bring an older state
    CString m_failure;
};
