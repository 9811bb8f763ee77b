/*
 * Follows a background job that fetches quotes, and opens a window only if the job outlasts a
 * short wait. StartAllItems fills m_job, and DoModal, the event handler and the destructor all
 * refer to the job by that number. While the window exists it is registered for quote events; each
 * status event of this job makes ShowState read the state anew.
 */
#include "panes/quotes/PrintProgressDlg.h"

#include "app/StockMgrUtil.h"
#include "modules/quotes/BackProc.h"
#include "modules/quotes/Connection.h"

namespace {

constexpr auto PATIENCE = std::chrono::milliseconds(500);

}  // namespace

const MessageMap CPrintProgressDlg::s_messages{&CProgressDlg::s_messages,
                                               {
                                                   {WM_CREATE, &CPrintProgressDlg::OnCreate},
                                                   {WM_DESTROY, &CPrintProgressDlg::OnDestroy},
                                                   {WM_QUOTE_EVENT, &CPrintProgressDlg::OnQuoteEvent},
                                               }};

CPrintProgressDlg::~CPrintProgressDlg()
{
    // Runs whether or not a window was ever opened, so cancelling the dialog ends the job once the
    // object goes.
    NyDBackProcAbort(m_job);
}

bool CPrintProgressDlg::StartAllItems(cstr symbols)
{
    return NyDBackProcAllItems(symbols, m_job);
}

INT_PTR CPrintProgressDlg::DoModal()
{
    return NyDBackProcWait(m_job, PATIENCE) ? IDOK : CProgressDlg::DoModal();
}

BOOL CPrintProgressDlg::OnInitDialog()
{
    const BOOL result = CProgressDlg::OnInitDialog();
    ShowState();
    return result;
}

int CPrintProgressDlg::OnCreate(CREATESTRUCT* create)
{
    // Returning -1 makes Windows abandon the window, so no dialog opens that could not hear of the
    // job's end.
    return CProgressDlg::OnCreate(create) == 0 && GetStockMgr()->AddNotifyWnd(m_hWnd) ? 0 : -1;
}

void CPrintProgressDlg::OnDestroy()
{
    GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CProgressDlg::OnDestroy();
}

LRESULT CPrintProgressDlg::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (event != NyDEvent::BackProcStatus)
        return 0;
    if (notice && notice->As<NumberDetail>().number == m_job)
        ShowState();
    return 1;
}

// Called once at the start, too, because the job may have ended before the dialog could hear of it.
void CPrintProgressDlg::ShowState()
{
    const BackProcState state = NyDGetBackProcState(m_job);
    SetTotal(state.total);
    state.hasEnded ? CloseIf(TRUE) : SetPos(state.done);
}
