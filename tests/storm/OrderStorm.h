#pragma once

#include "modules/trade/logic/OrderPrompts.h"
#include "simulator/broker/Order.h"
#include "tests/client/TestClient.h"
#include "tests/storm/Diary.h"
#include "tests/storm/OrderKinds.h"
#include "ui/trade/OrderGate.h"

class CBucketTabItem;

// COrderStorm: a user who goes on trading whatever happens to the connection. Faults that he finds go to the standard
// error stream.
class COrderStorm : public CWnd {
public:
    COrderStorm(const Path& folder, unsigned seed);
    ~COrderStorm() override;

    // Trades until `orders` orders have been sent, those of earlier runs included.
    void Run(int orders);
    bool HasFaults() const { return m_faults > 0; }

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    struct Prompts;
    struct Changes {
        int begun = 0, ended = 0;
    };

    std::vector<Broker::Order> Books() const;
    std::string Do(cstr command) const;
    void AnswerDialog();
    void Complain(cstr what);

    // Trouble with the connection and the broker
    void MakeTrouble();
    void CalmLine();
    void CalmDown();

    // Steps of the user
    void LogInAgain();
    void SendSomethingMeanwhile();
    void SendSome();
    void SendAgain();
    void FillBucket();
    void SendBucket();
    void ChangeSome();
    void CancelSome();
    void TouchSome();
    std::optional<COrderTicket> Admit(std::vector<COrder>& orders, int auth = AUTH_OPTION::New);
    void Hand(std::vector<COrder> orders);
    void Change(COrder order, int auth);
    std::vector<COrder> LiveOrders(cstr accountId) const;
    const CBucketTabItem& Tab() const;

    // Checks once the connection works again
    void Check();
    void CheckBooks();
    void CheckBucket();
    void CheckReports();
    void CheckSecrets();

    CDiary m_diary;
    Random m_random;
    std::shared_ptr<Prompts> m_prompts;
    std::optional<CTestClient> m_client;
    std::set<CString> m_unanswered;
    // CIDs of orders whose outcome was learnt while the call that sent them was still waiting
    std::set<CString> m_settledEarly;
    std::map<CString, Changes> m_changes;  // changes of orders, by OID
    int m_underWay = 0;
    HWND m_answeredLogin{};
    std::vector<COrder> m_notFound;
    bool m_wantsSecond = false;  // true while an order is sent again that may still come to the broker
    int m_nextNumber = 0;
    int m_faults = 0;
    std::jthread m_cutter;
};
