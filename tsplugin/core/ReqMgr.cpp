#include "tsplugin/core/ReqMgr.h"

#include "tsplugin/core/HttpReq.h"
#include "tsplugin/resources/Resources.h"

namespace Ts {
namespace {

constexpr int statusOk = 200;

Error ErrorOf(Text text, int number = 0)
{
    return {static_cast<UINT>(text), LoadText(text, number)};
}

}  // namespace

Answer CReqMgr::Send(ReqInfo& request, bool& bodySent) const
{
    Result<Envelope> envelope = WrapBody(request.Body, request.EncryptAllowed && m_settings.Encrypt != 0);
    if (!envelope)
        return envelope.error();
    envelope->headers["Content-Type"] = "application/x-www-form-urlencoded";

    const DWORD start = GetTickCount();
    bodySent = true;  // if Post throws, the request may have been sent
    HttpOutcome outcome = CHttpReq::Post(request.URL, *envelope, m_settings.proxy, request.Timeout, request.stop);
    bodySent = outcome.mayHaveLeft;
    request.Duration = static_cast<int>(GetTickCount() - start);
    m_logs.transport.Write(
        false, fmt::format("TimeCost: {} ms, URL: {}?{}", request.Duration, request.URL, request.BodyForLog));

    if (outcome.isAddressRefused)
        m_logs.transport.Write(true, "CrackUrl not http protocol");
    if (outcome.networkError != 0) {
        m_logs.transport.Write(
            true, fmt::format("HttpSendRequest Error: code= {} URL={}", outcome.networkError, request.URL));
        return ErrorOf(Text::NetworkError, outcome.networkError);
    }
    if (outcome.status != statusOk) {
        m_logs.transport.Write(true, fmt::format("nHttpStatus != 200, nHttpStatus = {}", outcome.status));
        return ErrorOf(Text::BadStatus, outcome.status);
    }
    return UnwrapAnswer(std::move(outcome.answer));
}

Result<Envelope> CReqMgr::WrapBody(cstr body, bool encrypt) const
try {
    Envelope envelope{body, {{"Accept-Encoding", "gzip"}}};
    if (encrypt && (m_settings.EncryptMethod.empty() || m_settings.EncryptMethod == cipherMethod)) {
        envelope.bytes += cipherMark;
        Encipher(envelope, m_settings.GetServerNow());
    }
    return envelope;
} catch (const std::runtime_error&) {
    return ErrorOf(Text::CannotEncipher);
}

Answer CReqMgr::UnwrapAnswer(Envelope answer)
{
    auto text = Unwrap(std::move(answer));
    if (!text)
        return ErrorOf(text.error() == EnvelopeFault::Packing ? Text::CannotUnpack : Text::CannotDecipher);
    return *std::move(text);
}

}  // namespace Ts
