/*
 * Runs a ping and then a route trace on a worker thread and posts both texts in one message,
 * numbered so that the window can ignore the result of a superseded check.
 */
#include "settings/connection/LineCheck.h"

#include "modules/utility/NetCheck.h"
#include "platform/resources/Resources.h"

namespace {

CString Readable(const Result<CString>& output)
{
    return output ? *output : output.error().textId ? LoadString(output.error().textId) : CString();
}

}  // namespace

void CLineCheck::Start(HWND window, cstr target)
{
    GiveUp();
    m_isRunning = true;
    m_worker = std::jthread([window, target = CString(target), run = ++m_run](const std::stop_token& stop) {
        CString text = Readable(GetSysPingResult(target, stop)) + "\n";
        text += Readable(GetSysTracertResult(target, stop)) + "\n";
        PostOwned(window, WM_CHECKED, LineCheckResult{run, text});
    });
}

void CLineCheck::GiveUp()
{
    m_isRunning = false;
    // Assigning an empty jthread requests a stop and joins the old worker, so this call waits
    // until that worker has returned.
    m_worker = {};
}

bool CLineCheck::Take(int run)
{
    return run == m_run && std::exchange(m_isRunning, false);
}
