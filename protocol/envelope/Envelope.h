// How a text travels between the plug-in and the broker's server, in either direction.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/core/Result.h"

#include <map>

namespace Ts {

constexpr const char* cipherMethod = "M1";
constexpr const char* cipherMark = "&Enc=M1";  // ends an enciphered form
constexpr const char* timestampPattern = "%Y%m%d%H%M-%S";
constexpr std::size_t mostAnswerBytes = 64 << 20;

struct Envelope {
    std::string bytes;
    std::map<CString, CString, LessNoCase> headers;
};

enum class EnvelopeFault { Packing, Cipher };

// The cipher comes first; its key follows from the server's time.
void Encipher(Envelope& envelope, CTime serverNow);
void Pack(Envelope& envelope);

bool IsEnciphered(const Envelope& envelope);

// Undoes what the headers name.
Result<CString, EnvelopeFault> Unwrap(Envelope envelope, std::size_t mostBytes = mostAnswerBytes);

}  // namespace Ts
