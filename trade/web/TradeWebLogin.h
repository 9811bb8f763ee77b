#pragma once

#include "platform/web/WebFetch.h"

// True: secrets may be sent to `url`, which is https or on this machine.
bool IsPrivateAddress(cstr url);

// The header lines of a trade service, and an enciphered form "time=...&pwd=...". That holds a digest of the message,
// the time and the session's key, never the message itself. Nothing without such a service; `headers` then stays.
std::optional<std::string> MakeTradeWebLogin(cstr tsid, CString& headers, cstr message, cstr actingUid);

// The token for the active service and the name of the login.
std::optional<std::string> MakeTradeWebLoginToken(CString& headers, cstr activeUid);

// An address of the broker's site with what tells it that its user asks: a to e, and the item of the page. A site that
// is not private learns the user's name only.
CString AddWebTicket(cstr address, cstr tsid, int item);
