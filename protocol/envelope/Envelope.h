// Compresses and enciphers the texts between the plug-in and the broker's server, in both directions.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/core/Result.h"

#include <map>

namespace Ts {

constexpr const char* cipherMethod = "M1";
constexpr const char* cipherMark = "&Enc=M1";  // added to the end of a request's body before it is enciphered
constexpr const char* timestampPattern = "%Y%m%d%H%M-%S";
constexpr std::size_t mostAnswerBytes = 64 << 20;

struct Envelope {
    std::string bytes;
    std::map<CString, CString, LessNoCase> headers;
};

enum class EnvelopeFault { Packing, Cipher };

// Enciphers the envelope's bytes with a key derived from the server's time. Call it before Pack.
void Encipher(Envelope& envelope, CTime serverNow);
void Pack(Envelope& envelope);

bool IsEnciphered(const Envelope& envelope);

// Unpacks and deciphers the bytes as the headers tell.
Result<CString, EnvelopeFault> Unwrap(Envelope envelope, std::size_t mostBytes = mostAnswerBytes);

}  // namespace Ts
