#pragma once

#include "app/FrameMgrInterface.h"
#include "platform/windows/Wnd.h"
#include "trade/mit/TaskAlgm1.h"

struct VELS_NOTIFY;

// All touch orders of the program. Sends an order once when it fires, and tells the user whenever one is lost. What
// becomes of them reaches the listeners of GetKeloQTHelper. A hidden window; main thread only.
class CTaskMgr : public CWnd, public IMITHost, private IServerTimeNotify {
public:
    CTaskMgr();  // create after TradeHub()->Create; destroy before TradeHub()->Fini
    ~CTaskMgr() override;

    // Returns why this order could not be sent now; empty if it could.
    static CString FindProblem(COrder order);
    // Returns why this touch order can't begin to wait; empty if it can. `lastPrice`: not above 0 without a trade
    // today.
    static CString FindProblemOfNew(const COrder& order, double lastPrice);

    void AddTask(CMITTask task);
    // Returns copies of the waiting orders. `oid` of each copy is the task's key, for RemoveTasks.
    std::vector<COrder> GetWaitingOrders(cstr accountId, cstr symbol) const;

    // Overrides of IMITHost
    int AddTasks(std::vector<CTaskRecord>& tasks) override;
    int RemoveTasks(const std::vector<CString>& keys) override;
    int RemoveAllTasks() override;
    std::vector<CTaskRecord> QueryTasks(cstr accountId, cstr symbol) const override;
    int GetTaskCount() const override { return m_algorithm.GetTaskCount(); }

    // Number of orders fired since the program started.
    int GetFiredCount() const { return m_algorithm.GetTouchedCount(); }

    void OnLoggedIn();
    // Ends all touch orders because their user has logged out himself, or another one has logged in. After any other
    // end of a session they go on as soon as he is back.
    void OnUserLeft();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_TOUCHED = WM_USER + 475;  // sent by the worker thread; carries the Tasks that have fired

    // Messages
    void OnTouched(std::unique_ptr<CTaskAlgm1::Tasks> tasks);
    void OnLateResults(WPARAM, const OrderArray* orders);
    void OnQuoteEvent(int event);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);

    void OnServerTimeTick() override;  // drops the orders whose day or contract has ended
    int Remove(const CTaskAlgm1::Filter& isMeant, IKeloQTEvent::Event event = IKeloQTEvent::Removed);
    void OnTasksGone(const CTaskAlgm1::Tasks& tasks, IKeloQTEvent::Event event);
    void NoteWaiting() const;
    void Ready2SendOrder(std::vector<COrder> orders);
    void ReportFailure(const COrder& order, cstr reason);
    void ShowPause();  // tells the user how many orders are not checked while the quote line is down
    void TellUser(cstr text);
    void ShowUntoldTexts();

    Path m_note;  // file with the number of orders that wait or are being sent, for the next start after a crash
    int m_ordersUnderWay = 0;
    std::vector<CString> m_untoldTexts;
    int m_pausedTasks = 0;  // the number that ShowPause has shown
    CTaskAlgm1 m_algorithm;
};

CTaskMgr* GetMITHost();  // null before the trade windows are created and after they are destroyed

bool AreTouchOrdersWaiting();

// Asks the user whether his waiting touch orders may be dropped. False: he has declined, or one of them has fired while
// the question was open.
bool AskToDropTouchOrders(CWnd* owner, cstr question);
