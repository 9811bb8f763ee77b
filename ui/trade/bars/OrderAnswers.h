#pragma once

#include "modules/trade/logic/Order.h"

#include <set>

// COrderAnswers: answers to the orders that one form has sent, and what to tell of them. It knows no window.
class COrderAnswers {
public:
    void Await(const std::vector<COrder>& pieces);  // the pieces of an order that has just been sent
    void LeaveLast();                               // call when something is entered; a refusal stays told
    void ForgetLast() { m_last = {}; }

    // Take answers what has become of awaited pieces, those with the same answer as one order. Last comes what was not
    // accepted: told first, it would be hidden by the rest.
    std::vector<COrder> Take(const std::vector<COrder>& pieces);
    bool IsOfLast(const COrder& answered) const { return m_last.cids.contains(answered.cid); }

    struct Notice {
        CString text;
        bool isProblem = false;
    };
    void Tell(const COrder& answered);             // does nothing if a later answer has been told already
    Notice GetNotice(const COrder& inForm) const;  // names the order unless it stands in the form
    bool DropOldNotice();  // drops what is told of an accepted order that has been changed or cancelled

private:
    struct {
        std::set<CString> cids;      // a CID for each piece; empty once something has been entered
        std::optional<COrder> told;  // accepted or refused
    } m_last;                        // the last order
    std::set<CString> m_awaited;     // CIDs of all orders whose end is not known yet
};
