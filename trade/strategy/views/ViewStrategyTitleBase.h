#pragma once

#include "modules/trade/logic/WindowQuery.h"
#include "ui/trade/ViewFooter.h"
#include "ui/trade/bars/DealHelper.h"

// A view with a choice of futures accounts. It can ask for the open positions of the chosen one.
class CViewStrategyTitleBase : public CViewStrategyBaseFooter {
public:
    static constexpr UINT ID_ACCOUNTS = 670;

    void EnableDeal(cstr tsid, bool isOn) override { m_deal.EnableDeal(tsid, isOn); }
    void ResetQuest() override { StopQuery(); }
    bool SetQueryData(cstr accountId, bool queriesAtOnce) override;

protected:
    CViewStrategyTitleBase(UINT templateId, UINT queryButtonId);

    const CDealHelper& GetDeal() const { return m_deal; }
    void DealFor(cstr accountId);  // deals for this account until the user chooses another; empty: for the chosen one
    virtual void OnAccountChanged() {}  // called at a login and a logout, too
    virtual void OnAccountSelected();   // called when the user has chosen an account

    bool OnQuery();  // replaces a query that is under way; false without an account
    bool IsQuerying() const { return m_query.IsUnderWay(); }
    virtual void OnQuerying(bool /*isUnderWay*/) {}
    virtual std::vector<AccInfo> GetQueriedAccounts() const;  // the chosen one first
    // a position for each contract and side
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
    std::vector<AccInfo> m_toQuery;  // the first is being asked for
};
