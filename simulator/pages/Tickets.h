#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Broker.h"
#include "simulator/pages/Form.h"

namespace Pages {

// The slow way to the bank balances of the sub-brokerage, whose requests carry no key: the name of a user who is
// logged in gets a ticket, and that gets the balances, once. Any thread may call it.
class CTickets {
public:
    static bool Serves(cstr page, const CForm& form);

    CString Answer(Broker::CBroker& broker, const CForm& form);

private:
    Guarded<std::map<CString, CString>> m_ticketsByUser;
};

}  // namespace Pages
