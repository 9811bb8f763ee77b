#pragma once

#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"
#include "trade/mit/TaskAlgm1.h"

struct VELS_NOTIFY;

// All touch orders of the program. Sends an order once when it fires, and tells the user whenever one is lost. A hidden
// window; main thread only.
class CTaskMgr : public CWnd {
public:
    // Sent to the sinks after touch orders were added, removed or fired.
    static constexpr UINT WM_TOUCH_ORDERS_CHANGED = WM_USER + 474;

    CTaskMgr();  // create after TradeHub()->Create; destroy before TradeHub()->Fini
    ~CTaskMgr() override;

    void AddQTSink(HWND window) { m_sinks.Add(window); }
    void RemoveQTSink(HWND window) { m_sinks.Remove(window); }

    // Returns why this order could not be sent now; empty if it could.
    static CString FindProblem(COrder order);

    void AddTask(CMITTask task);
    // removes the tasks with these keys; returns how many had not fired yet
    int RemoveTasks(const std::vector<CString>& keys);
    int RemoveAllTasks();
    // Returns copies of the waiting orders. `oid` of each copy is the task's key, for RemoveTasks.
    std::vector<COrder> QueryTasks(cstr accountId, cstr symbol) const;
    int GetTaskCount() const { return m_algorithm.GetTaskCount(); }
    // Number of orders fired since the program started.
    int GetFiredCount() const { return m_algorithm.GetTouchedCount(); }

    void OnLoggedIn();
    void OnLoggedOut(cstr tsid);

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

    void DropEndedTasks();
    int Remove(const CTaskAlgm1::Filter& isMeant);
    void OnTasksGone(const CTaskAlgm1::Tasks& tasks);
    void NoteWaiting() const;
    void Ready2SendOrder(std::vector<COrder> orders);
    void ReportFailure(const COrder& order, cstr reason);
    void CheckQuoteLine();
    void TellUser(cstr text);
    void ShowUntoldTexts();

    CNotifyWindows m_sinks;
    Path m_note;  // file with the number of orders that wait or are being sent, for the next start after a crash
    int m_ordersUnderWay = 0;
    std::vector<CString> m_untoldTexts;
    bool m_isTelling = false;
    bool m_hasToldOfLostLine = false;
    bool m_hasNewDay = false;  // true: a call of DropEndedTasks is posted and will follow soon
    CTaskAlgm1 m_algorithm;
};

CTaskMgr* GetMITHost();  // null before the trade windows are created and after they are destroyed

bool AreTouchOrdersWaiting();

// Asks the user whether his waiting touch orders may be dropped. False: he has declined, or one of them has fired while
// the question was open.
bool AskToDropTouchOrders(CWnd* owner, cstr question);
