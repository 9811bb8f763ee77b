#pragma once

#include "modules/trade/logic/WindowQuery.h"
#include "ui/trade/ViewFooter.h"
#include "ui/trade/bars/DealHelper.h"

// Base of the strategy views with a list of futures accounts. It can ask for the open positions of the chosen account.
class CViewStrategyTitleBase : public CViewStrategyBaseFooter {
public:
    static constexpr UINT ID_ACCOUNTS = 670;

    void EnableDeal(cstr tsid, bool isOn) override { m_deal.EnableDeal(tsid, isOn); }
    void ResetQuest() override { StopQuery(); }
    bool SetQueryData(cstr accountId, bool queriesAtOnce) override;

protected:
    CViewStrategyTitleBase(UINT templateId, UINT queryButtonId);

    const CDealHelper& GetDeal() const { return m_deal; }
    // Uses this account until the user chooses another one. Empty: uses the account in the list.
    void DealFor(cstr accountId);
    virtual void OnAccountChanged() {}  // called when another account is used, and after a login or logout
    virtual void OnAccountSelected();   // called when the user has chosen an account

    bool OnQuery();  // asks for positions and ends a running query; false if there is no account
    bool IsQuerying() const { return m_query.IsUnderWay(); }
    virtual void OnQuerying(bool /*isUnderWay*/) {}
    // returns the accounts that OnQuery asks about, the chosen one first
    virtual std::vector<AccInfo> GetQueriedAccounts() const;
    // `positions` contains one entry for each contract and side.
    virtual void OnPositionQueryResult(cstr accountId, const std::vector<COrder>& positions) = 0;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnRequestDone(WPARAM, LPARAM cookie);
    void OnTimer(UINT_PTR id);

    void ShowAccounts();
    bool QueryNext();
    void StopQuery();

    const UINT m_queryButtonId;
    CDealHelper m_deal;
    CWindowQuery m_query;
    std::vector<AccInfo> m_toQuery;  // accounts left to query; the first one is being queried
};
