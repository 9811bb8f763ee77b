#include "simulator/pages/Tickets.h"

#include "simulator/login/Secrets.h"
#include "simulator/pages/Books.h"

namespace Pages {

bool CTickets::Serves(cstr page, const CForm& form)
{
    return page == "eHKBankBalance2" || (page == "eHKBankBalance" && form["u3"].empty());
}

// Returns a new ticket if the request names a user, or the balances if it contains a ticket. If p0 is not "0", the
// ticket is used up without balances.
CString CTickets::Answer(Broker::CBroker& broker, const CForm& form)
{
    const CString ticket = form["p1"];
    const CString user = ticket.empty() ? form["u0"] : m_ticketsByUser.With([&](auto& tickets) {
        const auto found =
            std::ranges::find_if(tickets, [&](const auto& known) { return SecretsMatch(known.second, ticket); });
        return found != tickets.end() ? tickets.extract(found).key() : CString();
    });
    const std::optional<std::string> tradeKey = broker.TradeKeyOf(user);
    if (!tradeKey)
        throw PageError::Of(Broker::Refusal::NotLoggedIn);

    const Visit visit{broker, form, *tradeKey};
    const Books books = BooksOf(visit, visit.Account(Broker::AccountKind::SubBrokerage), Days::Today);
    if (!ticket.empty())
        return Data(books, form["p0"] == "0" ? OverseasBalanceRows(books) : CString());
    const CString fresh = m_ticketsByUser.With([&](auto& tickets) { return tickets[user] = RandomKey(); });
    return Data(books, Row({{"Cookie", fresh}})) + Element("Account", {}, OverseasBankRow(books));
}

}  // namespace Pages
