#pragma once

#include "platform/web/WebFetch.h"

// True if secrets may be sent to `url`: it uses https, or is on this computer.
bool IsPrivateAddress(cstr url);

// Sets the HTTP headers for a trade service, and returns an encrypted form "time=...&pwd=...", where `pwd` is a digest
// of the message, the time and the session's key. nullopt if nobody is logged in to the service; `headers` then stay
// unchanged.
std::optional<std::string> MakeTradeWebLogin(cstr tsid, CString& headers, cstr message, cstr actingUid);

// Makes the login data for the active service, with the name of the login as the message.
std::optional<std::string> MakeTradeWebLoginToken(CString& headers, cstr activeUid);

// Adds parameters to an address of the broker's site that tell it which user asks. A site that is not private gets only
// the user's name.
CString AddWebTicket(cstr address, cstr tsid, int item);
