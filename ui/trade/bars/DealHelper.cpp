#include "ui/trade/bars/DealHelper.h"

#include "modules/trade/logic/AccountMgrInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"

CDealHelper::CDealHelper(int accountKind, std::function<void()> whenChanged)
    : m_accountKind(accountKind)
    , m_whenChanged(std::move(whenChanged))
{
}

// Chooses an account if none is chosen: the one that the user chose last in another form, or else his default account,
// or else the only one. A default account that has changed since the last call replaces the chosen one.
void CDealHelper::EnableDeal(cstr tsid, bool isConnected)
{
    m_tsid = tsid.empty() ? DealMgr()->GetActServiceTSID() : tsid;
    m_isEnabled = isConnected;
    if (const CString user = TradeHub()->GetTradeUser(m_tsid); std::exchange(m_user, user) != user) {
        m_chosen = {};
        m_borrowed.reset();
        m_default.reset();
    }
    if (m_chosen.accountId.empty())
        m_chosen.accountId = DealMgr()->GetLastAccount(m_accountKind);
    const std::vector<AccInfo> accounts = GetAccounts();
    if (const IAccountMgr* users = DealMgr()->GetAccMgrIF(); users && !accounts.empty()) {
        const CString usual = users->GetDefAccount(IAccountMgr::DefaultTypeOf(m_accountKind));
        const bool isNew = std::exchange(m_default, usual).value_or(usual) != usual;
        // After a change of user, the default account may be that of another person.
        const bool isOffered =
            std::ranges::any_of(accounts, [&](const AccInfo& known) { return EqualsNoCase(known.accountId, usual); });
        if (isOffered && (isNew || m_chosen.accountId.empty()))
            m_chosen = {usual};
    }
    if (m_chosen.accountId.empty() && accounts.size() == 1)
        m_chosen.accountId = accounts[0].accountId;
    m_whenChanged();
}

bool CDealHelper::CanDeal() const
{
    return m_isEnabled && DealMgr()->TradeConnState(m_tsid) == ConnState::In;
}

std::vector<AccInfo> CDealHelper::GetAccounts() const
{
    std::vector<AccInfo> accounts = CanDeal() ? DealMgr()->GetAccounts(m_tsid) : std::vector<AccInfo>();
    std::erase_if(accounts, [&](const AccInfo& account) {
        const bool mayOrder =
            account.mayOrderSecurities || account.mayOrderFutures || account.kind == AccountKind::SubBrokerage;
        return account.kind != m_accountKind || !mayOrder;
    });
    return accounts;
}

std::optional<AccInfo> CDealHelper::GetAccount() const
{
    for (const AccInfo& account : GetAccounts()) {
        if (EqualsNoCase(account.accountId, GetChoice().accountId))
            return account;
    }
    return std::nullopt;
}

void CDealHelper::ChooseAccount(cstr accountId)
{
    m_chosen = {accountId, Time::clock::now()};
    m_borrowed.reset();
    DealMgr()->SetLastAccount(m_accountKind, m_chosen.accountId);
    m_whenChanged();
}

void CDealHelper::ShareChoice(const CDealHelper& form)
{
    if (form.m_accountKind != m_accountKind)
        return;
    // Takes over the user, too: otherwise EnableDeal would see a change of user, and drop the account.
    m_user = form.m_user;
    m_chosen = form.m_chosen;
    m_default = form.m_default;
    m_whenChanged();
}

void CDealHelper::BorrowAccount(cstr accountId, cstr product, char side)
{
    m_borrowed = {accountId, Time::clock::now()};
    m_borrowedFor = product;
    m_borrowedSide = side;
    m_whenChanged();
}

void CDealHelper::ReturnAccountUnlessFor(cstr product, char side)
{
    if (product != m_borrowedFor || (side != NyT_BS::None && side == COrderUtil::Opposite(m_borrowedSide)))
        ReturnAccount();
}

void CDealHelper::ReturnAccount()
{
    if (std::exchange(m_borrowed, std::nullopt))
        m_whenChanged();
}
