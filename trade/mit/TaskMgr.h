#pragma once

#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"
#include "trade/mit/TaskAlgm1.h"

struct VELS_NOTIFY;

// The program's touch orders. It sends those that fire, once, and none is lost without a word to the user.
// A hidden window; main thread only.
class CTaskMgr : public CWnd {
public:
    // Sent to the sinks after tasks have come, gone or fired.
    static constexpr UINT WM_TOUCH_ORDERS_CHANGED = WM_USER + 474;

    CTaskMgr();  // create after TradeHub()->Create; destroy before TradeHub()->Fini
    ~CTaskMgr() override;

    void AddQTSink(HWND window) { m_sinks.Add(window); }
    void RemoveQTSink(HWND window) { m_sinks.Remove(window); }

    // Why this order could not be sent now; empty when it could.
    static CString FindProblem(COrder order);

    void AddTask(CMITTask task);
    int RemoveTasks(const std::vector<CString>& keys);  // answers how many had not fired yet
    int RemoveAllTasks();
    std::vector<COrder> QueryTasks(cstr accountId, cstr symbol) const;  // orders with their keys as `oid`
    int GetTaskCount() const { return m_algorithm.GetTaskCount(); }
    int GetFiredCount() const { return m_algorithm.GetTouchedCount(); }  // since the start

    void OnLoggedIn();
    void OnLoggedOut(cstr tsid);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_TOUCHED = WM_USER + 475;  // sent by the worker with the touched Tasks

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
    Path m_note;  // file that tells the next start how many orders waited or were being sent
    int m_ordersUnderWay = 0;
    std::vector<CString> m_untoldTexts;
    bool m_isTelling = false;
    bool m_hasToldOfLostLine = false;
    bool m_hasNewDay = false;  // DropEndedTasks is posted
    CTaskAlgm1 m_algorithm;
};

CTaskMgr* GetMITHost();  // null before the start and after the end

bool AreTouchOrdersWaiting();

// Asks before the session ends, and says how many touch orders would be lost. A yes does not count when some of them
// have fired meanwhile: the user believes that they are gone.
bool AskToDropTouchOrders(CWnd* owner, cstr question);
