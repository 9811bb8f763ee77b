/*
 * Wraps outgoing texts and unwraps incoming ones. Encipher runs before Pack, and Unwrap undoes the
 * steps in reverse, guided by the headers. The key is never sent: a header carries the date and a
 * number, from which BuildKeyText makes the same pass text on both sides.
 */
#include "protocol/envelope/Envelope.h"

#include "platform/core/Gzip.h"
#include "protocol/envelope/EncryptEngine.h"

namespace Ts {
namespace {

constexpr const char* methodHeader = "X-Tarn-EncMethod";
constexpr const char* keyHeader = "X-Tarn-EncKey";
constexpr const char* packingHeader = "Content-Encoding";

}  // namespace

void Encipher(Envelope& envelope, CTime serverNow)
{
    const int time = serverNow.GetHhmmss();
    // For 10:07:09 the time is 100709, so the number is 7 + 9 = 16. It ranges from 0 to 118.
    const int date = serverNow.GetDate(), minutePlusSecond = time / 100 % 100 + time % 100;
    const CEncryptEngine& engine = CEncryptEngine::Get();
    envelope.bytes = engine.EncryptBytes(engine.BuildKeyText(date, minutePlusSecond), envelope.bytes);
    envelope.headers[methodHeader] = cipherMethod;
    envelope.headers[keyHeader] = fmt::format("{}-{}", date, minutePlusSecond);
}

void Pack(Envelope& envelope)
{
    envelope.bytes = Gzip(envelope.bytes);
    envelope.headers[packingHeader] = "gzip";
}

bool IsEnciphered(const Envelope& envelope)
{
    const auto method = envelope.headers.find(methodHeader);
    return method != envelope.headers.end() && method->second == cipherMethod;
}

Result<CString, EnvelopeFault> Unwrap(Envelope envelope, std::size_t mostBytes)
{
    // operator[] adds an empty header where there is none; `envelope` is a copy, so the caller's
    // headers stay as they were.
    if (ToLower(envelope.headers[packingHeader]).Contains("gzip")) {
        std::optional<std::string> unpacked = Gzip2A(envelope.bytes, mostBytes);
        if (!unpacked || unpacked->empty())
            return EnvelopeFault::Packing;
        envelope.bytes = std::move(*unpacked);
    }
    if (!IsEnciphered(envelope))
        return CString(std::move(envelope.bytes));

    const std::vector<CString> key = Split(envelope.headers[keyHeader], '-');
    // A failure in either part leaves `number` empty, so one check below covers a wrong count of
    // parts and unreadable numbers.
    const auto date = key.size() == 2 ? ParseNumber<int>(key[0]) : std::nullopt;
    const auto number = date ? ParseNumber<int>(key[1]) : std::nullopt;
    if (!number)
        return EnvelopeFault::Cipher;
    const CEncryptEngine& engine = CEncryptEngine::Get();
    return engine.Decrypt(engine.BuildKeyText(*date, *number), envelope.bytes);
}

}  // namespace Ts
