#include "modules/trade/plugin/CertificateStore.h"

#include "modules/quotes/Connection.h"
#include "modules/utility/Cipher.h"
#include "platform/core/Files.h"

namespace {

constexpr UINT IDS_NOT_STORED = 20554;  // 無法儲存憑證，原有的憑證未被更動
constexpr UINT IDS_MISSING = 20555;     // 此帳號須以憑證簽章，請至「多帳號設定」申請憑證
constexpr UINT IDS_EXPIRED = 20556;     // 憑證已過期，請至「多帳號設定」更新憑證
constexpr UINT IDS_DAMAGED = 20557;     // 憑證檔已損毀，請至「多帳號設定」重新申請憑證

// Returns a text that stands for the signer's name, for example in a file name, but doesn't reveal it. Empty when the
// user's secret key cannot be read.
CString DigestOf(std::string_view purpose, cstr signer)
{
    const auto cipher = CEncryptEngine::Open(purpose);
    return cipher ? cipher->HashMessage(signer) : CString();
}

Path FileOf(cstr signer)
{
    return DataFolder() / "User" / "Data" / "Certificates" / (DigestOf("certificate names", signer) + ".p12");
}

CString PasswordOf(cstr signer)
{
    return DigestOf("certificate passwords", signer);
}

CTime ServerTime()
{
    const int date = NyDGetServerDate(), time = NyDGetServerTime();
    return date > 0 && time >= 0 ? CTime(date, time) : CTime::GetCurrentTime();
}

}  // namespace

Result<> CCertificateStore::Install(cstr signer, const CCredential& credential)
{
    const CString password = PasswordOf(signer);
    const std::string bytes = password.empty() ? std::string() : credential.ToPkcs12(password);
    if (bytes.empty() || !WriteFileAtomically(FileOf(signer), bytes))
        return Error{IDS_NOT_STORED};
    m_opened.With([&](auto& opened) { opened.insert_or_assign(signer, credential); });
    return {};
}

CertificateState CCertificateStore::QueryStatus(const CAInfo& certificate, int warningDays)
{
    const std::optional<CCredential> credential = Open(certificate.signer);
    if (!credential)
        return {FileExists(FileOf(certificate.signer)) ? CAStatus::Wrong : CAStatus::Missing};
    const CertificateFacts facts = credential->GetFacts();
    const std::int64_t secondsLeft = facts.validUntil - ServerTime();
    const int status = !EqualsNoCase(facts.owner, certificate.signer)               ? CAStatus::Wrong
                       : secondsLeft <= 0                                           ? CAStatus::Expired
                       : secondsLeft <= std::int64_t{warningDays} * SECONDS_PER_DAY ? CAStatus::ExpiresSoon
                                                                                    : CAStatus::Good;
    return {status, facts.serialNumber, facts.validUntil};
}

Result<CString> CCertificateStore::Sign(const CAInfo& certificate, cstr text)
{
    const int status = QueryStatus(certificate, 0).status;
    const std::optional<CCredential> credential = status == CAStatus::Good ? Open(certificate.signer) : std::nullopt;
    if (CString signature = credential ? credential->Sign(text) : CString(); !signature.empty())
        return signature;
    return Error{status == CAStatus::Missing ? IDS_MISSING : status == CAStatus::Expired ? IDS_EXPIRED : IDS_DAMAGED};
}

std::optional<CCredential> CCertificateStore::Open(cstr signer)
{
    return m_opened.With([&](auto& opened) -> std::optional<CCredential> {
        if (opened.contains(signer))
            return opened.at(signer);
        const auto read = CCredential::FromPkcs12(ReadFile(FileOf(signer)).value_or({}), PasswordOf(signer));
        if (read)
            opened.emplace(signer, *read);
        return read;
    });
}
