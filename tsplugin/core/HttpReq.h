#pragma once

#include "protocol/envelope/Envelope.h"
#include "tsplugin/core/Settings.h"

namespace Ts {

struct HttpOutcome {
    bool mayHaveLeft = false;  // true unless it is certain that nothing was sent, because there was never a connection
    bool isAddressRefused = false;
    int networkError = 0;  // code of the transfer library; 0: the answer is whole
    int status = 0;
    Envelope answer;
};

// A POST on a connection of its own. The request is never repeated and no redirection followed, whatever the server
// does. The time-out is for the whole exchange. Plain http is refused except for this machine: the loopback address, or
// a socket file in "http://unix:FILE:/PAGE". A server's certificate must come from an authority of the system, or of
// the file that SSL_CERT_FILE names.
class CHttpReq {
public:
    static HttpOutcome Post(cstr url, const Envelope& request, const Proxy& proxy, int timeOutSecs,
                            std::stop_token stop);
};

}  // namespace Ts
