/*
 * Holds the accounts and report types to follow, and reads and writes the accounts as an XML
 * settings file. In memory an account is its last seven characters, with one broker ID for all;
 * stored entries carry that ID in front, and GetStoredAccounts and SetStoredAccounts convert
 * between the two. The free functions find the settings path and ask the stock manager which
 * accounts are authorized.
 */
#include "news/reports/ReportChoice.h"

#include "app/settings/Config.h"
#include "market/StockMgr.h"
#include "modules/xml/XmlDoc.h"
#include "services/Session.h"

namespace {

constexpr int ACCOUNT_DIGITS = 7;

}  // namespace

Path GetPathOfCustomers(cstr name)
{
    const Path own = GetConfig().GetPersonFolder() / name.c_str();
    // Moves the file to the user's own folder. Older versions kept it with the shared settings, so the first sales user
    // who logs in gets it.
    if (std::error_code ignored; HasMatchReports() && !std::filesystem::exists(own, ignored))
        std::filesystem::rename(GetConfig().GetUserDataFolder() / name.c_str(), own, ignored);
    return own;
}

bool IsSalesAuthorized(cstr account)
{
    // Without a stock manager no account counts as authorized, so CMatchReportFeed then wants no
    // streams.
    return GetStockMgr() && static_cast<CStockMgr*>(GetStockMgr())->GetSalesAuth().IsSalesAuthorized(account);
}

std::vector<CString> GetSalesAccounts()
{
    const CString accounts =
        GetStockMgr() ? static_cast<CStockMgr*>(GetStockMgr())->GetSalesAuth().GetSalesAuthText() : CString();
    return Split(accounts, ',', EmptyParts::Skip);
}

std::vector<CString> ReportChoice::GetAccounts() const
{
    const CString broker = GetTORBrokerInfo(0);
    // Hides the accounts only when both broker IDs are known and differ. They stay in m_accounts
    // and show again under their own broker.
    return broker.empty() || m_brokerId.empty() || broker == m_brokerId ? m_accounts : std::vector<CString>();
}

void ReportChoice::SetAccounts(std::vector<CString> accounts)
{
    m_accounts = std::move(accounts);
    // While the broker is unknown, the earlier ID is kept.
    if (const CString broker = GetTORBrokerInfo(0); !broker.empty())
        m_brokerId = broker;
}

std::vector<int> ReportChoice::GetDisTypes() const
{
    // Starting from the full list gives a fixed order without duplicates or unknown types. If
    // nothing remains, both types are followed.
    std::vector<int> types{Securities, Derivatives};
    std::erase_if(types, [&](int type) { return std::ranges::count(m_disTypes, type) == 0; });
    return types.empty() ? std::vector<int>{Securities, Derivatives} : types;
}

std::vector<CString> ReportChoice::GetStoredAccounts() const
{
    std::vector<CString> entries;
    for (cstr account : m_accounts)
        entries.push_back(m_brokerId + account);
    return entries;
}

void ReportChoice::SetStoredAccounts(const std::vector<CString>& entries)
{
    std::vector<CString> accounts;
    for (cstr entry : entries) {
        // The part before the last seven characters is the broker ID: "AB0012345" splits into "AB"
        // and "0012345".
        const CString broker = entry.Left(entry.GetLength() - ACCOUNT_DIGITS);
        // If no ID is set, the first entry that has one decides it, and entries of other brokers
        // are then dropped. Entries without an ID are kept.
        if (m_brokerId.empty())
            m_brokerId = broker;
        if (!entry.empty() && (broker.empty() || broker == m_brokerId) && accounts.size() < MOST_ACCOUNTS)
            accounts.push_back(entry.Right(ACCOUNT_DIGITS));
    }
    m_accounts = std::move(accounts);
}

bool ReportChoice::LoadAccountsFile(const Path& file)
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(file))
        return false;
    // Must be set before the accounts are read, as SetStoredAccounts filters by it. If loading
    // fails, the choice stays as it was.
    m_brokerId = document.GetRoot().attribute("BID").value();
    SetStoredAccounts(Split(document.GetRoot().attribute("Accounts").value(), ','));
    return true;
}

void ReportChoice::SaveAccountsFile(const Path& file, cstr rootName) const
{
    const CXmlDoc document(rootName);
    document.GetRoot().append_attribute("BID") = m_brokerId.c_str();
    document.GetRoot().append_attribute("Accounts") = Join(GetStoredAccounts(), ",").c_str();
    document.SaveSettingsFile(file);
}
