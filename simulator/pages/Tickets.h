#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Broker.h"
#include "simulator/pages/Form.h"

namespace Pages {

// CTickets answers requests for the bank balances of the sub-brokerage, which contain no key. A request with the name
// of a logged-in user is answered with a ticket. A request with this ticket is answered with the balances, but only
// once. Any thread may call it.
class CTickets {
public:
    static bool Serves(cstr page, const CForm& form);

    CString Answer(Broker::CBroker& broker, const CForm& form);

private:
    Guarded<std::map<CString, CString>> m_ticketsByUser;
};

}  // namespace Pages
