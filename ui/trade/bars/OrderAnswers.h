#pragma once

#include "modules/trade/logic/Order.h"

#include <set>

// COrderAnswers: what the broker has answered to the orders that a form has sent, and what the user is told of it.
// Independent of windows.
class COrderAnswers {
public:
    void Await(const std::vector<COrder>& pieces);  // remembers the pieces of an order that is just being sent
    void LeaveLast();  // hides the last answer, unless it was a refusal; call it when the user enters something
    void ForgetLast() { m_last = {}; }

    // Take returns what became of the pieces that this form has sent. Pieces with the same answer are combined to one
    // order. Those not accepted come last, because the last one is what the user sees.
    std::vector<COrder> Take(const std::vector<COrder>& pieces);
    bool IsOfLast(const COrder& answered) const { return m_last.cids.contains(answered.cid); }

    struct Notice {
        CString text;
        bool isProblem = false;
    };
    void Tell(const COrder& answered);  // remembers the answer for GetNotice, unless a later order already has one
    // The text for the user. A refusal names the order, unless the form still contains that order.
    Notice GetNotice(const COrder& inForm) const;
    bool DropOldNotice();  // forgets an accepted order that has since been changed or cancelled; true: there was one

private:
    struct {
        // CIDs of the pieces in which the order was sent; empty after the user's next entry
        std::set<CString> cids;
        std::optional<COrder> told;  // the answer that is shown; empty: none
    } m_last;                        // the order that was sent last
    std::set<CString> m_awaited;     // CIDs of all pieces whose answer has not come yet
};
