#pragma once

#include "platform/core/Guarded.h"
#include "protocol/broker/OrderRecords.h"

// COrderOrigins: which of the broker's orders come from which sending of this client. Finds an unanswered order in the
// list of a broker who returns no CID. Any thread may call.
class COrderOrigins {
public:
    void NoteSending(cstr cid);  // call it before a new order leaves
    // Notes that the client knows of this order; `cid`: the sending that it comes from, or empty.
    void NoteOrder(cstr accountId, const NyTP_ORDER_TERMS& order, cstr cid = {});

    // True if `order`, which has no CID, can only be the one that was sent in `row`: it has its terms, was not known
    // before, and comes from no other sending.
    bool IsOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& row) const;

private:
    struct Known {
        int turn = 0;  // when the client learnt of the order
        CString cid;
    };
    struct Memory {
        int turn = 0;  // rises with each sending and each order
        std::map<CString, int> sendings;
        std::map<CString, Known> orders;  // each by its order number and by its OID
    };

    Guarded<Memory> m_memory;
};
