#pragma once

#include "modules/trade/Requests.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "platform/windows/Wnd.h"

class CDealMgr;

// Sends orders to the broker: checks them, asks for confirmation, sends them once, and looks up those without an
// answer. Is a window so that it can receive the ends of the look-ups.
class COrderSender : public CWnd {
public:
    COrderSender(const CDealMgr& deals, HWND manager);
    ~COrderSender() override;

    // Does the work of CDealMgr::SendOrder. Messages are handled meanwhile, and can start another sending.
    bool Send(const OrderArray& orders, int auth, HWND owner, HWND resultWnd, IOrderPrompts& prompts, bool confirm,
              const OrderCheck& check);

    static CString NewCid();

    // Asks the broker what became of new orders that got no answer. Send does this by itself. While he hasn't got or
    // refused an order, asks again until its account is logged out or its trade date has passed, when it becomes
    // Missing. Trade windows get WM_ORDERS_LOOKED_UP after the first look-up, and again when there is news of an order.
    void StartLookUp(const OrderArray& unanswered, HWND resultWnd)
    {
        StartLookUp(unanswered, OrderAction::New, resultWnd, false);
    }

    // Asks the broker about unanswered orders, changes or cancels at once, and waits a moment for his answer. Returns
    // them with what is known of them then.
    std::vector<COrder> AskNow(const std::vector<COrder>& unanswered, OrderAction action);

    // True while the broker can be asked what became of the order: its account is logged in.
    bool CanBeLookedUp(const COrder& order) const;

    // Closes all open confirmations without sending, because their accounts may have been logged out.
    void WithdrawConfirmations();
    std::stop_token GetWithdrawal() const { return m_confirmations.get_token(); }

    void SetLookUpPauses(const LookUpPauses& pauses) { m_pauses = pauses; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Sending;
    struct LookUp {
        TSRequestPtr request;
        OrderAction action;
        std::vector<COrder> orders;
        HWND resultWnd;
        bool isRepeated;
    };

    // Handlers of the window's messages
    void OnLookUpDone(WPARAM, LPARAM cookie);
    void OnRetry(UINT_PTR);
    void OnTradeNotice();  // the broker has reported something; it may be about an unanswered order

    // The steps of Send
    bool IsSound(const Sending& sending) const;  // false: the user has been told why not
    void AskAndDeliver(Sending& sending);
    void Deliver(Sending& sending);
    void TakeResults(Sending& sending, const std::vector<NyTP_ORDER_RESULT>& results);
    std::optional<CString> FindProblem(const OrderArray& orders, int auth) const;
    // For each order: its trade date, and whether it would wait for the next session. If the result is greater (">") at
    // a second call, a session has ended in between.
    std::vector<std::pair<int, bool>> FindOpenings(const OrderArray& orders) const;
    void StartAsNew(const OrderArray& orders) const;
    std::optional<NyTP_ACCOUNT_INFO> FindAccount(const COrder& order) const;
    NyTP_ORDER_ROW RowOf(const COrder& order) const;
    void TellOthers(const OrderArray& orders) const;
    void StartLookUp(const OrderArray& unanswered, OrderAction action, HWND resultWnd, bool isRepeated);
    LookUp MakeLookUp(const OrderArray& unanswered, OrderAction action, HWND resultWnd, bool isRepeated) const;
    void TakeLookUp(LookUp& lookUp, std::vector<NyTP_ORDER_RESULT> found);
    bool IsPast(const COrder& order) const;  // true when the order's trade date has passed
    void LookUpLater(std::vector<COrder> unanswered, OrderAction action, HWND resultWnd);
    void ReportFailures(const OrderArray& orders, OrderAction action,
                        std::initializer_list<SendState> states = {SendState::Refused}) const;

    const CDealMgr& m_deals;
    const HWND m_manager;
    LookUpPauses m_pauses = usualLookUpPauses;
    std::stop_source m_confirmations;
    int m_underWay = 0;
    std::map<LPARAM, LookUp> m_lookUps;
    LPARAM m_lastCookie = 0;
    std::vector<LookUp> m_toRetry;
};
