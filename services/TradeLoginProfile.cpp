#include "services/TradeLoginProfile.h"

#include "app/settings/Config.h"
#include "services/UserProfile.h"

namespace {

using Profile = CTradeLoginProfile;

constexpr const char* SECTION = "Settings";

// The texts that are stored encrypted. A personal ID is as private as a password.
constexpr struct {
    const char* name;
    CString Profile::*text;
    bool Profile::*isKept;
} texts[] = {
    {"TradePID", &Profile::PID, &Profile::RemPID},
    {"LoginSerial", &Profile::LoginSerial, &Profile::RemPID},
    {"TradePIDPWDEnc", &Profile::PIDPassword, &Profile::KeepPass},
    {"TradeBID", &Profile::BID, &Profile::RemAcc},
    {"TradeIVACNO", &Profile::IVACNO, &Profile::RemAcc},
    {"TradeFOID", &Profile::FOID, &Profile::RemAcc},
    {"TradeGenID", &Profile::GenID, &Profile::RemAcc},
    {"TradePWDEnc", &Profile::Password, &Profile::KeepAccPass},
    {"TradeFutOptPass", &Profile::FutOptPass, &Profile::KeepFutOptPass},
};

constexpr std::pair<const char*, bool Profile::*> switches[] = {
    {"TradeRemPID", &Profile::RemPID},
    {"TradeRemAcc", &Profile::RemAcc},
    {"TradeKeepPass", &Profile::KeepPass},
    {"TradeKeepAccPass", &Profile::KeepAccPass},
    {"TradeKeepFutOptPass", &Profile::KeepFutOptPass},
    {"TradeFutOptContinue", &Profile::FutOptContinue},
    {"BookKeeping", &Profile::BookKeeping},
};

}  // namespace

void CTradeLoginProfile::Load()
{
    for (const auto& row : texts)
        this->*row.text = LoadSecretSetting(row.name);
    for (const auto& [name, isOn] : switches)
        this->*isOn = GetUserReg().Load(SECTION, name, 0);
    Method = GetUserReg().Load(SECTION, "TradeMethod", static_cast<int>(ById));
}

void CTradeLoginProfile::Save() const
{
    for (const auto& row : texts)
        SaveSecretSetting(row.name, this->*row.isKept ? this->*row.text : CString());
    for (const auto& [name, isOn] : switches)
        GetUserReg().Save(SECTION, name, this->*isOn);
    GetUserReg().Save(SECTION, "TradeMethod", Method);
}

// Sets the password for the chosen way to log in. If the user does not want it to be remembered, it is not kept in
// memory either.
void CTradeLoginProfile::SetPassword(cstr password)
{
    if (Method == ById)
        PIDPassword = KeepPass ? password : CString();
    else if (Method == ByAccount)
        Password = KeepAccPass ? password : CString();
}

CString CTradeLoginProfile::GetLoginID() const
{
    switch (Method) {
    case ByAccount: return IVACNO;
    case ByFuturesAccount: return FOID;
    case ByGeneralId: return GenID;
    default: return PID;
    }
}

NyTP_LOGIN_INFO CTradeLoginProfile::ToLoginInfo(cstr password) const
{
    switch (Method) {
    case ByAccount: return {BID + GetLoginID(), password, BID, LoginKind::Account};
    case ByFuturesAccount: return {BID + GetLoginID(), password, BID, LoginKind::FuturesAccount};
    case ByGeneralId: return {GetLoginID(), password, BID, LoginKind::GeneralId};
    default: return {GetLoginID() + LoginSerial, password, BID, LoginKind::Id};
    }
}
