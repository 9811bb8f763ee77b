#include "services/accounts/AccountMgr.h"

#include "app/settings/Config.h"
#include "modules/log/Log.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "services/accounts/SecretFile.h"
#include "services/accounts/TradeSvcAccount.h"

#include <utility>

namespace {

constexpr const char* DIGEST_START = "<Info>";
constexpr const char* DIGEST_END = "</Info>";

CString PasswordIn(pugi::xml_attribute attribute)
{
    return Base64Dec(attribute.value()).value_or("");
}

CUIDItem ReadItem(pugi::xml_node element)
{
    CUIDItem item{element.attribute("ID").value(), PasswordIn(element.attribute("PWD")),
                  element.attribute("STATUS").as_int(CUIDItem::InUse)};
    for (const pugi::xml_node account : element.children("ACC"))
        item.accounts.push_back({account.attribute("ID").value(), account.attribute("USE").as_int()});
    item.certificate = {element.attribute("KeyPath").value(), PasswordIn(element.attribute("CaPW")),
                        element.attribute("CaMethod").as_int(1)};
    return item;
}

void WriteItem(pugi::xml_node element, const CUIDItem& item)
{
    element.append_attribute("ID") = item.uid.c_str();
    element.append_attribute("PWD") = Base64Enc(item.password).c_str();
    element.append_attribute("STATUS") = item.status;
    if (!item.certificate.keyPath.empty()) {
        element.append_attribute("KeyPath") = item.certificate.keyPath.c_str();
        element.append_attribute("CaPW") = Base64Enc(item.certificate.password).c_str();
        element.append_attribute("CaMethod") = item.certificate.method;
    }
    for (const CUIDItem::Account& account : item.accounts) {
        pugi::xml_node child = element.append_child("ACC");
        child.append_attribute("ID") = account.id.c_str();
        child.append_attribute("USE") = account.use;
    }
}

std::vector<AccInfo> AccountsOf(cstr uid)
{
    const CTradeSvcAccount* const service = CTradeSvcAccountVector::FindActiveService();
    const CUserAcc* const user = service ? service->FindUserAcc(uid) : nullptr;
    return user ? user->accounts : std::vector<AccInfo>();
}

}  // namespace

CAccountMgr& GetAccountMgr()
{
    static CAccountMgr manager;
    return manager;
}

bool CAccountMgr::Load(cstr mainUid)
{
    RemoveAll();
    m_mainUid = mainUid;
    const std::optional<CString> text = ReadSecretFile(File(), File().parent_path(), PlainName());
    CXmlDoc document;
    if (!text || !document.LoadString(*text))
        return false;
    m_fileError = CheckDigest(*text);
    for (const pugi::xml_node element : document.GetRoot().child("UIDs").children("UID")) {
        if (CUIDItem item = ReadItem(element); !item.uid.empty() && !Find(item.uid))
            m_items.push_back(std::move(item));
    }
    for (const pugi::xml_node element : document.GetRoot().child("DefAcc").children("Account"))
        SetDefAccount(element.attribute("Type").value(), element.attribute("ID").value());
    return true;
}

// SaveFile saves the login IDs. If the file that was read had no valid digest, the new one gets none either, so that
// its IDs still count as not verified.
bool CAccountMgr::SaveFile()
{
    if (m_mainUid.empty())
        return false;
    const CXmlDoc document("Data");
    pugi::xml_node ids = document.GetRoot().append_child("UIDs");
    for (const CUIDItem& item : m_items)
        WriteItem(ids.append_child("UID"), item);
    pugi::xml_node defaults = document.GetRoot().append_child("DefAcc");
    for (const auto& [type, accountId] : m_defaults) {
        pugi::xml_node element = defaults.append_child("Account");
        element.append_attribute("Type") = type.c_str();
        element.append_attribute("ID") = accountId.c_str();
    }

    CString text = "<Data>\n" + XmlTextOf(ids) + XmlTextOf(defaults);
    if (m_fileError == 0 || m_items.size() <= 1)
        text += DIGEST_START + TradeHashText(text + File().filename().string()) + DIGEST_END;
    return WriteSecretFile(File(), text + "\n</Data>\n");
}

void CAccountMgr::RemoveEncipheredFile()
{
    std::error_code ignored;
    std::filesystem::remove(File(), ignored);
}

CUIDItem* CAccountMgr::FindUIDItem(cstr uid)
{
    return const_cast<CUIDItem*>(Find(uid));
}

CUIDItem& CAccountMgr::AddUIDItem(cstr uid, cstr password)
{
    TradeLog().Info("Multi Account - AddUIDItem(): Add UID {}", uid);
    CUIDItem& item = Find(uid) ? *FindUIDItem(uid) : m_items.emplace_back(CUIDItem{uid});
    if (!password.empty())
        item.password = password;
    return item;
}

bool CAccountMgr::DelUIDItem(cstr uid)
{
    const CUIDItem* const item = Find(uid);
    if (!item)
        return false;
    TradeLog().Info("Multi Account - DelUIDItem(): Delete UID {}", uid);
    m_items.erase(m_items.begin() + (item - m_items.data()));
    return true;
}

void CAccountMgr::SetAccounts(cstr uid, const std::vector<AccInfo>& accounts)
{
    CUIDItem& item = AddUIDItem(uid, {});
    const std::vector<CUIDItem::Account> before = std::exchange(item.accounts, {});
    for (const AccInfo& account : accounts) {
        const auto known = std::ranges::find(before, account.accountId, &CUIDItem::Account::id);
        item.accounts.push_back({account.accountId, known != before.end() ? known->use : 0});
    }
}

int CAccountMgr::GetAccountFlag(cstr uid, cstr accountId, int accountKind, AccountFlag flag) const
{
    if (!Find(uid) || !Find(uid)->IsInUse())
        return -1;
    for (const AccInfo& account : AccountsOf(uid)) {
        if (account.accountId != accountId || account.kind != accountKind)
            continue;
        if (flag == ManagerValue)
            return account.managerValue;
        return accountKind == AccountKind::Securities ? account.mayOrderSecurities
                                                      : accountKind == AccountKind::Futures && account.mayOrderFutures;
    }
    return -1;
}

int CAccountMgr::FindServiceAccount(AccountFlag flag) const
{
    int value = -1;
    for (const AccInfo& account : AccountsOf(m_mainUid)) {
        if (value != 1 && EqualsNoCase(account.ownerUid, m_mainUid))
            value = GetAccountFlag(m_mainUid, account.accountId, account.kind, flag);
    }
    return value;
}

CString CAccountMgr::GetDefAccount(cstr type) const
{
    return m_defaults.contains(type) ? m_defaults.at(type) : CString();
}

std::vector<CString> CAccountMgr::GetUIDList() const
{
    std::vector<CString> uids;
    std::ranges::transform(m_items, std::back_inserter(uids), &CUIDItem::uid);
    return uids;
}

CString CAccountMgr::GetUIDPassword(cstr uid) const
{
    return Find(uid) ? Find(uid)->password : CSecret();
}

std::optional<AccInfo> CAccountMgr::GetMainStockAccountInfo() const
{
    for (const AccInfo& account : AccountsOf(m_mainUid)) {
        if (account.kind == AccountKind::Securities && EqualsNoCase(account.ownerUid, m_mainUid))
            return account;
    }
    return std::nullopt;
}

const CUIDItem* CAccountMgr::Find(cstr uid) const
{
    const auto found = std::ranges::find_if(m_items, [&](const CUIDItem& item) { return EqualsNoCase(item.uid, uid); });
    return found != m_items.end() ? &*found : nullptr;
}

// Returns 0 if the file's digest is right, else the ID of a text for the user. The digest covers the file's name too,
// so that one user's file is of no use under another's name.
UINT CAccountMgr::CheckDigest(cstr text) const
{
    const int start = text.Find(DIGEST_START);
    if (start < 0) {
        MainLog().Info("Multi Account - LoadFileAndCheck(): Can't find <Info> tag");
        return IDS_VERIFY_ACCOUNTS;
    }
    const CString stored = GetSubstringBefore(GetSubstringAfter(text, DIGEST_START), DIGEST_END);
    for (cstr name : {CString(File().filename().string()), PlainName()}) {
        if (stored == TradeHashText(text.Left(start) + name))
            return 0;
    }
    MainLog().Info("Multi Account - LoadFileAndCheck(): Compare hash error");
    return IDS_ACCOUNTS_DAMAGED;
}

Path CAccountMgr::File() const
{
    return GetConfig().GetUserRoot() / "Data" / (TradeHashText(m_mainUid) + "-AccountMgr.enc");
}
