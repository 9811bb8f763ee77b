#include "services/UserProfile.h"

#include "app/settings/Config.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/Cipher.h"

namespace {

constexpr const char* SECTION = "Settings";
// section with the number of the last system message that each person has seen
constexpr const char* SEEN_MESSAGES = "Settings\\SysMsgSeq";

// reportOptions: the user's options for order reports. Their values are kept in the login module, where other programs
// can read them.
constexpr struct {
    int item;
    const char* name;
    int initial;
} reportOptions[] = {
    {LoginItem::AutoTrade, "AutoTrade", 0},        {LoginItem::ReportFlags, "ActReportAuto", 10},
    {LoginItem::ReportKinds, "ActReportWarn", 3},  {LoginItem::ReportLight, "ActReportLight", 1},
    {LoginItem::ReportSound, "ActReportSound", 1}, {LoginItem::SelfClosingPopups, "ActReportAutoClose", 0},
};

CString ReportSectionOf(cstr person)
{
    return fmt::format("{}\\{}", SECTION, ToLower(person));
}

bool s_hasUnreadableSecrets = false;

// Encrypts a password that an earlier version stored readable: in Base64, under the same name or the one without "Enc".
CString TakeReadableSecret(cstr name)
{
    const CString former = name.ends_with("Enc") ? name.Left(name.GetLength() - 3) : CString(name);
    const CString stored = GetUserReg().Load(SECTION, former, "");
    const CString text = Base64Dec(stored).value_or("");
    if (!stored.empty())
        SaveSecretSetting(name, text);
    if (!stored.empty() && former != name)
        GetUserReg().DeleteValue(SECTION, former);
    return text;
}

}  // namespace

bool TakeUnreadableSecrets()
{
    return std::exchange(s_hasUnreadableSecrets, false);
}

CString LoadSecretSetting(cstr name)
{
    const CString stored = GetUserReg().Load(SECTION, name, "");
    if (stored.empty() || CEncryptEngine::IsTooShort(stored))
        return TakeReadableSecret(name);
    const auto cipher = CEncryptEngine::Open(name);
    const std::optional<CString> text = cipher ? cipher->DecryptMessage(stored) : std::nullopt;
    if (!text) {
        MainLog().Error("{} could not be deciphered", name);
        s_hasUnreadableSecrets = true;
    }
    return text.value_or("");
}

void SaveSecretSetting(cstr name, cstr text)
{
    if (text.empty())
        return GetUserReg().DeleteValue(SECTION, name);
    const auto cipher = CEncryptEngine::Open(name);
    if (const auto encrypted = cipher ? cipher->EncryptMessage(text) : cipher.error())
        GetUserReg().Save(SECTION, name, *encrypted);
    else
        MainLog().Error("{} was not saved: {}", name, encrypted.error().detail);
}

void CNetConfig::Load()
{
    const CRegConfig store = GetUserReg();
    AutoProxy = store.Load(SECTION, "AutoProxy", 1);
    ProxyIP = store.Load(SECTION, "ProxyIP", "");
    ProxyPort = store.Load(SECTION, "ProxyPort", 0);
    AuthProxy = store.Load(SECTION, "AuthProxy", 0);
    AuthID = store.Load(SECTION, "AuthID", "");
    AuthPwd = LoadSecretSetting("AuthPwd");
    AutoRT = store.Load(SECTION, "AutoRT", 1);
    NonAutoRTOption = store.Load(SECTION, "NonAutoRTOption", 1) == 1 ? HttpMethod::Streaming : HttpMethod::Polling;
}

void CNetConfig::Save() const
{
    const CRegConfig store = GetUserReg();
    store.Save(SECTION, "AutoProxy", AutoProxy);
    store.Save(SECTION, "ProxyIP", ProxyIP);
    store.Save(SECTION, "ProxyPort", ProxyPort);
    store.Save(SECTION, "AuthProxy", AuthProxy);
    store.Save(SECTION, "AuthID", AuthID);
    SaveSecretSetting("AuthPwd", AuthPwd);
    store.Save(SECTION, "AutoRT", AutoRT);
    store.Save(SECTION, "NonAutoRTOption", static_cast<int>(NonAutoRTOption));
}

void CUserProfile::Load()
{
    const CRegConfig store = GetUserReg();
    TradeLogin.Load();
    Net.Load();
    Name = store.Load(SECTION, "Name", "");
    Password = LoadSecretSetting("PasswordEnc");
    AutoPro = store.Load(SECTION, "AutoPro", 0) == 1 ? AutoLogin::On : AutoLogin::Off;
    if (const CString deployedUser = Trimmed(store.Load("Vels", "UserAuto", "")); !deployedUser.empty()) {
        Name = deployedUser;
        AutoPro = AutoLogin::Deployed;
    }
    ShowPopup = store.Load(SECTION, "ShowPopup", 1);
    ActReportStyle = store.Load(SECTION, "ActReportStyle", 1);
    for (const auto& option : reportOptions)
        VELSSetLoginInfo(option.item, std::to_string(store.Load(SECTION, option.name, option.initial)));
}

void CUserProfile::Save() const
{
    const CRegConfig store = GetUserReg();
    TradeLogin.Save();
    Net.Save();
    store.Save(SECTION, "Name", Name);
    SaveSecretSetting("PasswordEnc", AutoPro == AutoLogin::Off ? CString() : Password);
    store.Save(SECTION, "AutoPro", AutoPro == AutoLogin::On);
    if (!MessageReader.empty())
        store.Save(SEEN_MESSAGES, MessageReader, SysMsgSeq);
    store.Save(SECTION, "ShowPopup", ShowPopup);
    const auto saveReportOption = [&](cstr name, int value) {
        store.Save(SECTION, name, value);
        if (!ActReportUser.empty())
            store.Save(ReportSectionOf(ActReportUser), name, value);
    };
    saveReportOption("ActReportStyle", ActReportStyle);
    for (const auto& option : reportOptions)
        saveReportOption(option.name, ToInt(VELSGetLoginInfo(option.item)));
    if (!ActReportUser.empty())
        store.Save(SECTION, "ActReportUser", ActReportUser);
}

void CUserProfile::LoadReportOptions(cstr person)
{
    const CRegConfig store = GetUserReg();
    // Older versions had one set of report options for all users. Users who have worked on this machine before begin
    // with these options, and new users with the defaults.
    const bool areHis = EqualsNoCase(store.Load(SECTION, "ActReportUser", person), person)
                        || !store.GetNames(ReportSectionOf(person)).empty();
    const auto load = [&](cstr name, int initial) {
        return store.Load(ReportSectionOf(person), name, areHis ? store.Load(SECTION, name, initial) : initial);
    };
    ActReportStyle = load("ActReportStyle", CUserProfile().ActReportStyle);
    for (const auto& option : reportOptions)
        VELSSetLoginInfo(option.item, std::to_string(load(option.name, option.initial)));
    ActReportUser = person;
}

void CUserProfile::LoadSeenMessages(cstr person)
{
    if (EqualsNoCase(person, MessageReader))
        return;
    // Older versions had a single number for all users, with which each person begins.
    SysMsgSeq = GetUserReg().Load(SEEN_MESSAGES, person, GetUserReg().Load(SECTION, "SysMsgSeq", 0));
    closedMessages = 0;
    MessageReader = person;
}
