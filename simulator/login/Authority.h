#pragma once

#include "platform/core/Files.h"
#include "protocol/signing/Credential.h"

#include <atomic>
#include <mutex>

// CAuthority: issues and checks the certificates of the embedded broker's customers. Any thread may call it.
class CAuthority {
public:
    static constexpr int usualLifeDays = 365;

    explicit CAuthority(Path file)
        : m_file(std::move(file))
    {
    }

    // Issues a certificate. Empty when the request is invalid, or the authority's own key cannot be had.
    CString Issue(cstr request, cstr user, CTime now);
    // Sets how long the next certificate is valid; 0 or less: it has expired already.
    void SetLifeOfNext(int days) { m_nextLifeDays = days; }

    // Why the broker refuses the signature; empty when the user's valid certificate has signed `text`.
    CString Check(cstr user, cstr signature, cstr text, CTime now) const;

private:
    std::optional<CCredential> Own() const;  // the authority's own key and certificate, made at the first call

    const Path m_file;
    std::atomic<int> m_nextLifeDays = usualLifeDays;
    mutable std::mutex m_mutex;
    mutable std::optional<CCredential> m_own;
};
