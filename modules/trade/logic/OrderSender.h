#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "platform/windows/Wnd.h"

class CDealMgr;

// HasPointerMovedSinceSending: once the pointer has moved, what the user sees must stay, as his next press may be aimed
// at it.
bool HasPointerMovedSinceSending();
CString GetAccountOfLastSending();

// Takes orders to the broker: checks, confirmation, sending once, and looking up those that got no answer.
// As a window it hears the ends of the look-ups.
class COrderSender : public CWnd {
public:
    COrderSender(const CDealMgr& deals, HWND manager);
    ~COrderSender() override;

    // See CDealMgr::SendOrder. Other messages are served meanwhile; they may send too.
    bool Send(const OrderArray& orders, int auth, HWND owner, HWND resultWnd, IOrderPrompts& prompts, bool confirm,
              const OrderCheck& check);

    // NewCid is for a caller that stores an order before it leaves: with `keepsCid` it is sent under this CID.
    static CString NewCid();

    // StartLookUp asks the broker what became of orders without an answer; Send does so by itself. While the broker
    // can't be reached, it tries again for as long as account and trade date last. All trade windows get
    // WM_ORDERS_LOOKED_UP: once that an order is still unknown, and once what became of it.
    void StartLookUp(const OrderArray& unanswered, HWND resultWnd)
    {
        StartLookUp(unanswered, OrderAction::New, resultWnd, false);
    }

    // The broker tells of the current trade date, and of accounts that are logged in.
    bool CanBeLookedUp(const COrder& order) const;

    // Closes confirmations: their orders were for accounts that may be gone.
    void WithdrawConfirmations();
    std::stop_token GetWithdrawal() const { return m_confirmations.get_token(); }

    void SetLookUpPauses(const LookUpPauses& pauses) { m_pauses = pauses; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct LookUp {
        TSRequestPtr request;
        OrderAction action;
        std::vector<COrder> orders;
        HWND resultWnd;
        bool isRepeated;
    };

    // Messages
    void OnLookUpDone(WPARAM, LPARAM cookie);
    void OnRetry(UINT_PTR);

    // Steps of sending
    std::optional<CString> FindProblem(const OrderArray& orders, int auth) const;
    // FindOpenings: each order's trade date, and whether it would wait for the next session. Two answers compare as
    // greater when a session has ended in between.
    std::vector<std::pair<int, bool>> FindOpenings(const OrderArray& orders) const;
    void StartAsNew(const OrderArray& orders) const;
    std::optional<NyTP_ACCOUNT_INFO> FindAccount(const COrder& order) const;
    NyTP_ORDER_ROW RowOf(const COrder& order) const;
    using TakeAnswer = std::function<void(const std::vector<NyTP_ORDER_RESULT>& results)>;
    void Deliver(const OrderArray& orders, OrderAction action, const TakeAnswer& take) const;
    void TellOthers(const OrderArray& orders) const;
    void StartLookUp(const OrderArray& unanswered, OrderAction action, HWND resultWnd, bool isRepeated);
    void LookUpLater(std::vector<COrder> unanswered, OrderAction action, HWND resultWnd);
    void ReportFailures(const OrderArray& orders, OrderAction action,
                        std::initializer_list<SendState> states = {SendState::NotSent, SendState::Refused}) const;

    const CDealMgr& m_deals;
    const HWND m_manager;
    LookUpPauses m_pauses = usualLookUpPauses;
    std::stop_source m_confirmations;
    int m_underWay = 0;
    std::map<LPARAM, LookUp> m_lookUps;
    LPARAM m_lastCookie = 0;
    std::vector<LookUp> m_toRetry;
};
