#pragma once

#include "modules/trade/TradeProxy.h"
#include "platform/windows/Wnd.h"
#include "services/Retry.h"
#include "services/trade/StandingQuery.h"
#include "services/trade/TradeDates.h"

// CTradeSvcVelc2: a broker's service. During a session it tells the login module which accounts there are, and keeps
// their holdings and the trading dates up to date. All answers arrive in this hidden window, so nothing here needs a
// lock.
class CTradeSvcVelc2 : public CWnd {
public:
    CTradeSvcVelc2(CString tsid, CString name);
    ~CTradeSvcVelc2() override;

    cstr GetTSID() const { return m_tsid; }
    cstr GetServiceName() const { return m_name; }
    ITSObject* GetTSObject() const { return NyTPGetTSObject(m_tsid); }

    // StartProcTradeData begins to watch holdings and trading dates, and StopProcTradeData ends this. Both tell all
    // windows by VelsNotify::TradeStatus.
    void StartProcTradeData();
    void StopProcTradeData();

    void HandleLoginTDate(const ITSResultTDate& login);
    void MarkHoldingRefresh(int accountKind);

    // Keeps the passwords of the IDs that are logged in. An empty password removes that of an ID.
    void KeepPassword(cstr uid, cstr password);
    CSecret GetPassword(cstr uid) const { return m_passwords.contains(uid) ? m_passwords.at(uid) : CSecret(); }

    // Whether orders are only simulated: chosen at the first login of the session, and used for all further ones.
    bool isSimulation = false;
    bool isTestAccount = false;  // set by the broker for a test login, which may have no accounts

    // Describes the accounts that windows were last told of, to notice whether they have changed.
    CString lastAccounts;
    bool areAccountsTold = false;  // false: windows were last told that there are no accounts

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTimer();
    void ServeQueries();

    void WatchHoldings(const AccInfo& account);
    void WatchDates(int accountKind);

    const CString m_tsid, m_name;
    CTradeDates m_dates;
    // The queries that ask the broker every few minutes for the holdings of each account, by kind of account.
    std::multimap<int, CStandingQuery> m_holdingQueries;
    std::map<int, CStandingQuery> m_dateQueries;  // the repeated query for trading dates, by kind of account
    std::map<CString, CSecret, LessNoCase> m_passwords;
    std::optional<CRetry> m_lookAgain;  // while the broker reports nothing about an open order, makes the windows query
    bool m_isRunning = false;
};
