/*
 * Signs certificates with one key kept in a file, and later checks signatures against that same
 * key. Issue and Check both get the key from Own, which loads or makes it under a lock and then
 * keeps it in memory. Without a key, Issue returns an empty string and Check refuses.
 */
#include "simulator/login/Authority.h"

#include "simulator/login/Secrets.h"

CString CAuthority::Issue(cstr request, cstr user, CTime now)
{
    const CTime until = now + std::int64_t{m_nextLifeDays.exchange(usualLifeDays)} * SECONDS_PER_DAY;
    // The start lies a day before the earlier of both times, so it precedes the end even for an
    // expired certificate: with -3 days, it runs from now - 4 days to now - 3 days.
    const std::optional<CCredential> own = Own();
    return own ? own->Issue(request, user, std::min(now, until) + -SECONDS_PER_DAY, until) : CString();
}

CString CAuthority::Check(cstr user, cstr signature, cstr text, CTime now) const
{
    if (signature.empty())
        return "此帳號須以憑證簽章";
    const std::optional<CCredential> own = Own();
    const std::optional<CertificateFacts> signer = own ? own->Verify(signature, text) : std::nullopt;
    if (!signer)
        return "簽章不正確";
    if (!EqualsNoCase(signer->owner, user))
        return "憑證不屬於此帳號";
    return now < signer->validFrom || now >= signer->validUntil ? "憑證已過期" : "";
}

// Reads the authority's own key, or makes it. A damaged file is not replaced: all certificates would become invalid,
// and nobody would know why.
std::optional<CCredential> CAuthority::Own() const
{
    const std::scoped_lock lock(m_mutex);
    if (!m_own && !FileExists(m_file)) {
        const auto made =
            CCredential::MakeAuthority("Embedded broker " + RandomKey(), CTime(20000101, 0), CTime(20991231, 0));
        // Kept only once saved, or certificates would be signed with a key that is lost at the
        // next start.
        if (made && WriteFileAtomically(m_file, made->ToPkcs12({})))
            m_own = made;
    } else if (!m_own) {
        m_own = CCredential::FromPkcs12(ReadFile(m_file).value_or({}), {});
    }
    return m_own;
}
