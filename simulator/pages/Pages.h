#pragma once

#include "platform/core/Guarded.h"
#include "simulator/broker/Broker.h"
#include "simulator/pages/Form.h"
#include "simulator/pages/PageServer.h"
#include "simulator/pages/Tickets.h"

#include <deque>
#include <stop_token>

namespace Pages {

// Visit: a request whose sender is known and logged in.
struct Visit {
    Broker::CBroker& broker;
    const CForm& form;
    CString tradeKey;
    // the text that the sender has signed, if he must sign; the signature is valid
    std::optional<CString> signedText = {};

    // Returns the account with this id. Throws PageError unless the sender may use it.
    std::string Account(cstr id) const;

    // Returns the accounts that a page is about if its rows name none: all accounts of the sender, or his first one.
    std::vector<std::string> Accounts(Broker::AccountKind kind) const;
    std::string Account(Broker::AccountKind kind) const;
};

// Page: a function that answers a request with Data elements. If it returns nothing, the connection is cut.
using Page = std::optional<CString> (*)(const Visit&);

// The page with that name; null when there is none.
Page FindOrderPage(std::string_view name);
Page FindQueryPage(std::string_view name);

// CPages: checks the sender of a request and answers it, as slowly and as badly as a tester has asked for. Any thread
// may call it.
class CPages {
public:
    explicit CPages(const PageSources& sources)
        : m_sources(sources)
    {
    }

    // Returns the answer of the page `name`, in UTF-8. Nothing: the connection must be cut.
    std::optional<CString> Answer(cstr name, const CForm& form, std::stop_token stop);

    void ExpectClock(CTime serverTime);

private:
    std::optional<CString> Content(cstr name, const CForm& form);
    void CarryOutLater(cstr name, const CForm& form, std::chrono::milliseconds delay);
    CString AsOthersWrite(CString content) const;  // writes an answer as the tester's Habits have it
    bool IsFresh(cstr timestamp) const;  // tells whether a client has sent this just now, by the broker's clock
    CString AsSomeTimeAgo(cstr name, const CForm& form, CString content);  // for lists that the Habits make late
    CString CheckSender(const CForm& form) const;                          // returns the user who has sent the request
    void CheckPassword(cstr user, const CForm& form);
    void CheckSignature(cstr user, cstr signature, cstr text) const;
    CString CertificateStatus(cstr user, const CForm& form) const;

    const PageSources& m_sources;
    // The market's time less this machine's uptime, in seconds, when a client was last told the time. His own clock
    // runs on from there at normal speed, while a tester can stop the market's clock or speed it up.
    std::atomic<std::int64_t> m_toldLead = 0;
    // m_toldLead before the market's clock was last set: requests that were on their way then go by it.
    std::atomic<std::int64_t> m_formerLead = 0;

    // By user: the digest of the trade key and password that were last found right. Checking a password anew is slow on
    // purpose.
    Guarded<std::map<CString, CString>> m_proofs;

    // Earlier answers by page and sender, each with its time, for habits that make lists late.
    Guarded<std::map<CString, std::deque<std::pair<CTime, CString>>>> m_earlierAnswers;

    CTickets m_tickets;
    Guarded<std::vector<std::jthread>> m_late;  // the last member, so that the threads end before the others
};

}  // namespace Pages
