#pragma once

#include "protocol/envelope/Envelope.h"
#include "tsplugin/core/Log.h"
#include "tsplugin/core/Settings.h"

namespace Ts {

// A text from the broker, or the reason for its absence in words for the user.
using Answer = Result<CString>;

// The data of a POST.
struct ReqInfo {
    CString URL, Body, BodyForLog;
    int Timeout = 0;  // time-out in seconds
    bool EncryptAllowed = true;
    std::stop_token stop;

    int Duration = 0;  // milliseconds
};

// Wraps forms in envelopes, posts them, and unwraps the answers.
class CReqMgr {
public:
    CReqMgr(const Settings& settings, const Logs& logs)
        : m_settings(settings)
        , m_logs(logs)
    {
    }

    // Sends the request and returns the broker's answer. `bodySent` becomes true unless it is certain that nothing was
    // sent.
    Answer Send(ReqInfo& request, bool& bodySent) const;

    // WrapBody and UnwrapAnswer are for a caller that sends the request itself.
    Result<Envelope> WrapBody(cstr body, bool encrypt) const;
    static Answer UnwrapAnswer(Envelope answer);

private:
    const Settings& m_settings;
    const Logs& m_logs;
};

}  // namespace Ts
