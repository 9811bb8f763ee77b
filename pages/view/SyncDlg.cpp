#include "pages/view/SyncDlg.h"

#include "panekit/framework/PaneFrame.h"

namespace {

constexpr UINT IDD_SYNC_PANES = 207;

}  // namespace

bool CSyncDlg::Open(CWnd& page)
{
    if (!m_guard.emplace().Check(&page) || !Create(IDD_SYNC_PANES, &page)) {
        m_guard.reset();
        return false;
    }
    m_hwndPage = page.GetSafeHwnd();
    m_hook.emplace([this](MSG& message) { return FilterInput(message); });
    CenterWindow(&page);
    ShowWindow(SW_SHOW);
    return true;
}

void CSyncDlg::Finish()
{
    if (!IsOpen())
        return;
    m_hook.reset();
    m_guard.reset();
    DestroyWindow();
    m_onDone();
}

bool CSyncDlg::FilterInput(const MSG& message)
{
    const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    const bool isButton = message.message > WM_MOUSEMOVE && message.message <= WM_MOUSELAST;
    CWnd* target = FromHandle(message.hwnd);
    const CWnd* page = FromHandle(m_hwndPage);
    if (!(isKey || isButton) || !target || !page || target->GetTopLevelWindow() != page->GetTopLevelWindow())
        return false;

    if (message.message == WM_KEYDOWN && (message.wParam == VK_RETURN || message.wParam == VK_ESCAPE)) {
        Finish();
    } else if (message.message == WM_LBUTTONDOWN) {
        while (target && target->GetParent() != page)
            target = target->GetParent();
        if (auto* frame = dynamic_cast<CPaneFrame*>(target))
            m_onPaneClicked(*frame);
    }
    return true;
}
