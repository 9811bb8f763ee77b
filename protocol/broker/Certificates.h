// Electronic certificates, for brokers that want orders signed. A login that brings none leaves orders unsigned.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/core/Result.h"
#include "platform/core/String.h"

struct CAInfo {
    int accountKind = 0;
    CString uid;

    int type = 0;
    bool isRequired = false;
    CString pluginId, parameter;
    CString signer;
    CString signerKey;  // secret
    CString message;    // HTML, from the broker
    CString initialSignText;
    int signMode = 0;
    bool skipsStatusCheck = false;
    int signParameter = 0;

    bool operator==(const CAInfo&) const = default;
};

namespace CAStatus {
enum : int { Good = 1, Missing = 0, ExpiresSoon = -1, Expired = -2, Wrong = -3, SystemError = -99 };
}

struct CertificateState {
    int status = CAStatus::Missing;
    CString serialNumber;  // number of the certificate; empty if there is none
    CTime validUntil;
};

// Keeps the users' certificates and signs orders with them.
class ICAPlugin {
public:
    virtual bool Init(cstr parameter) = 0;
    virtual CertificateState QueryStatus(const CAInfo& certificate, int warningDays) = 0;
    virtual Result<CString> Sign(const CAInfo& certificate, cstr text) = 0;
    virtual void Reset() = 0;

protected:
    ~ICAPlugin() = default;
};

struct NyTP_CASIGNCHECK {
    CString signer;
    CString initialSignText;
    CString signature;  // signs initialSignText; made by ICAPlugin::Sign
    CString serialNumber;
};
