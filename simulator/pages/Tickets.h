#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Broker.h"
#include "simulator/pages/Form.h"

namespace Pages {

// CTickets answers requests for the bank balances of the sub-brokerage, which carry no key. The name of a user who is
// logged in gets a ticket, and the ticket gets the balances, once. Any thread may call it.
class CTickets {
public:
    static bool Serves(cstr page, const CForm& form);

    CString Answer(Broker::CBroker& broker, const CForm& form);

private:
    Guarded<std::map<CString, CString>> m_ticketsByUser;
};

}  // namespace Pages
