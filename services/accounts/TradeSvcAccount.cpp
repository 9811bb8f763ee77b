#include "services/accounts/TradeSvcAccount.h"

#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/XmlDoc.h"
#include "services/accounts/SecretFile.h"

#include <utility>

namespace {

std::deque<CTradeSvcAccount> s_services;

template <class Records, class Test>
auto* FindIn(Records& records, Test test)
{
    const auto found = std::ranges::find_if(records, test);
    return found != records.end() ? &*found : nullptr;
}

void WriteUser(pugi::xml_node element, const CUserAcc& user)
{
    element.append_attribute("UID") = user.uid.c_str();
    element.append_attribute("DispUID") = user.GetDispUID().c_str();
}

}  // namespace

void CUserAcc::AddAccInfo(AccInfo account)
{
    account.password.clear();
    AccInfo* const known = FindIn(accounts, [&](const AccInfo& other) {
        return other.kind == account.kind && EqualsNoCase(other.accountId, account.accountId);
    });
    (known ? *known : accounts.emplace_back()) = std::move(account);
}

void CUserAcc::AddCAInfo(const CAInfo& certificate)
{
    if (std::ranges::count(certificates, certificate) == 0)
        certificates.push_back(certificate);
}

const AccInfo* CUserAcc::FindAccInfo(cstr accountId) const
{
    return FindIn(accounts, [&](const AccInfo& account) { return EqualsNoCase(account.accountId, accountId); });
}

const CUserAcc* CTradeSvcAccount::FindUserAcc(cstr uid) const
{
    return FindIn(m_users, [&](const CUserAcc& user) { return EqualsNoCase(user.uid, uid); });
}

CUserAcc* CTradeSvcAccount::FindUserAcc(cstr uid)
{
    return const_cast<CUserAcc*>(std::as_const(*this).FindUserAcc(uid));
}

bool CTradeSvcAccount::IsUserLoggedIn(cstr uid) const
{
    const CUserAcc* const user = FindUserAcc(uid);
    return user && user->isLoggedIn;
}

CUserAcc& CTradeSvcAccount::AddUserAcc(cstr uid, cstr displayUid)
{
    CUserAcc* const known = FindUserAcc(uid);
    return known ? *known : m_users.emplace_back(CUserAcc{uid, displayUid});
}

bool CTradeSvcAccount::SwapUserAcc(cstr uid, cstr otherUid)
{
    CUserAcc* const one = FindUserAcc(uid);
    CUserAcc* const other = FindUserAcc(otherUid);
    if (one && other)
        std::swap(*one, *other);
    return one && other;
}

void CTradeSvcAccount::LogOutUserAcc(cstr uid)
{
    if (CUserAcc* user = FindUserAcc(uid))
        *user = {user->uid, user->displayUid};
}

void CTradeSvcAccount::RemoveUserAcc(cstr uid)
{
    if (const CUserAcc* user = FindUserAcc(uid))
        m_users.erase(m_users.begin() + (user - m_users.data()));
}

void CTradeSvcAccount::RemoveAllUserAcc()
{
    m_users.clear();
    m_mainUid.clear();
    m_activeUid.clear();
    m_multiUid = 0;
}

void CTradeSvcAccount::AddAccInfo(const AccInfo& account)
{
    AddUserAcc(account.uid, account.displayUid).AddAccInfo(account);
}

std::vector<AccInfo> CTradeSvcAccount::GetAccounts() const
{
    std::vector<AccInfo> accounts;
    for (const CUserAcc& user : m_users)
        accounts.insert(accounts.end(), user.accounts.begin(), user.accounts.end());
    return accounts;
}

bool CTradeSvcAccount::HasAccount(int kind, cstr accountId, bool isPrefix) const
{
    return std::ranges::any_of(GetAccounts(), [&](const AccInfo& account) {
        return account.kind == kind
               && (isPrefix ? account.accountId.starts_with(accountId) : account.accountId == accountId);
    });
}

CString CTradeSvcAccount::GetHttpHeaders(cstr accountId, cstr actingUid) const
{
    const CUserAcc* const user = FindUserAcc(m_activeUid);
    if (!user)
        return {};
    const std::pair<const char*, cstr> lines[] = {
        {"X-Tarn-UIDMAIN", m_mainUid},     {"X-Tarn-UID", m_activeUid},  {"X-Tarn-AID", accountId},
        {"X-Tarn-AUTHKEY", user->authKey}, {"X-Tarn-ACTUID", actingUid},
    };
    CString headers;
    for (const auto& [name, value] : lines) {
        if (!value.empty() && value.FindOneOf("\r\n") < 0)
            headers += fmt::format("{}: {}\r\n", name, value);
    }
    return headers;
}

bool CTradeSvcAccount::LoadUIDFile()
{
    const std::optional<CString> text = ReadSecretFile(UidFile(), UidFile().parent_path(), m_mainUid + ".uid");
    CXmlDoc document;
    if (!text || !document.LoadString(*text) || document.GetRootNodeName() != "TSUID")
        return false;
    for (const pugi::xml_node further : document.GetRoot().children("Assoc")) {
        const CString uid = further.attribute("UID").value(), displayUid = further.attribute("DispUID").value();
        if (!uid.empty() && !displayUid.empty())
            AddUserAcc(uid, displayUid);
    }
    return true;
}

// Saves the login IDs. If only the main ID is left, an existing file must still be written, or the ID that was deleted
// last would come back.
bool CTradeSvcAccount::SaveUIDFile() const
{
    const CUserAcc* const main = FindUserAcc(m_mainUid);
    if (!main || (m_users.size() == 1 && !FileExists(UidFile())))
        return main != nullptr;
    const CXmlDoc document("TSUID");
    WriteUser(document.GetRoot(), *main);
    for (const CUserAcc& user : m_users) {
        if (&user != main)
            WriteUser(document.GetRoot().append_child("Assoc"), user);
    }
    return WriteSecretFile(UidFile(), XmlTextOf(document.GetRoot()));
}

Path CTradeSvcAccount::UidFile() const
{
    return GetConfig().GetUserRoot() / "UID" / (TradeHashText(m_mainUid) + ".uid.enc");
}

CTradeSvcAccount* CTradeSvcAccountVector::FindService(cstr tsid)
{
    return FindIn(s_services, [&](const CTradeSvcAccount& service) { return service.GetTSID() == tsid; });
}

CTradeSvcAccount* CTradeSvcAccountVector::FindActiveService()
{
    return FindService(DealMgr()->GetActServiceTSID());
}

CTradeSvcAccount& CTradeSvcAccountVector::AddService(cstr tsid)
{
    CTradeSvcAccount* const known = FindService(tsid);
    return known ? *known : s_services.emplace_back(tsid);
}

void CTradeSvcAccountVector::RemoveAll()
{
    s_services.clear();
}

const CUserAcc* CTradeSvcAccountVector::FindUserAcc(cstr tsid, cstr uid)
{
    const CTradeSvcAccount* const service = FindService(tsid);
    return service ? service->FindUserAcc(uid) : nullptr;
}

const AccInfo* CTradeSvcAccountVector::FindAccInfo(cstr tsid, cstr uid, cstr accountId)
{
    const CUserAcc* const user = FindUserAcc(tsid, uid);
    return user ? user->FindAccInfo(accountId) : nullptr;
}

bool CTradeSvcAccountVector::HasAccount(int kind, cstr accountId, bool isPrefix)
{
    return std::ranges::any_of(
        s_services, [&](const CTradeSvcAccount& service) { return service.HasAccount(kind, accountId, isPrefix); });
}
