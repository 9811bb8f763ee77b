/*
 * Opens web pages in windows of the program's own. OpenBrowser refuses what is no web address and
 * leaves the rest to CBrowserWnd::Open, which creates the frame, puts the page control into it,
 * sets its callbacks and then starts the load. After that, messages and callbacks drive the
 * window. The two lists of handles outlive the windows: one lets ClosePersonalBrowsers close what
 * was opened for the logged-in user, the other lets a new notice replace the older one of its
 * address.
 */
#include "ui/html/Browser.h"

#include "platform/notices/PopupPlacement.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WinApp.h"
#include "ui/html/PageTitle.h"
#include "ui/html/VELHtmlCtrl.h"

namespace {

constexpr UINT IDC_PAGE = 1;
constexpr CSize WINDOW_SIZE{960, 680}, NOTICE_SIZE{520, 260};

// Handles stay in here when their windows close, so ClosePersonalBrowsers has to look each one up.
std::vector<HWND> s_personalWindows;
std::map<CString, HWND> s_notices;  // the notice window of each address; it may be closed by now

// Deletes itself when it is closed, at the latest with the main window.
class CBrowserWnd : public CWnd {
public:
    BOOL Open(BrowserPage page)
    {
        m_first = std::move(page);
        // For a new address, operator[] adds an empty entry, which is filled below once the window
        // exists.
        if (CWnd* older = m_first.isNotice ? FromHandle(s_notices[m_first.request.url]) : nullptr)
            older->DestroyWindow();
        const CSize size = m_first.isNotice ? NOTICE_SIZE : WINDOW_SIZE;
        if (!CreateEx(0, "Browser", "", WS_OVERLAPPEDWINDOW, CRect(CPoint(), size), AfxGetMainWnd()))
            return FALSE;
        ShowTitle(m_first.request.url);
        if (m_first.isPersonal)
            s_personalWindows.push_back(m_hWnd);
        if (m_first.isNotice)
            s_notices[m_first.request.url] = m_hWnd;
        m_page.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_PAGE);
        m_page.CountOnPaper();
        m_page.m_onBegun = [this] { ShowTitle(m_page.GetUrl()); };
        // The first load takes the script out of m_first, whether it succeeded or not. A later
        // load, by F5 or a link, finds it empty and does not run it again.
        m_page.m_onLoaded = [this](bool) {
            ShowTitle(m_page.GetUrl());
            if (!m_first.firstScript.empty())
                m_page.RunScriptApart(std::exchange(m_first.firstScript, {}), std::exchange(m_first.arguments, {}));
        };
        // A page that gets a script or data of the program is one of ours.
        const bool isOurs = !m_first.firstScript.empty() || m_first.request.postData;
        m_page.AllowScripts(isOurs ? m_first.request.url : CString());
        // Comes after the callbacks and AllowScripts, so that they already hold for the first
        // page.
        m_page.Load(m_first.request);
        CenterWindow();
        if (m_first.isNotice)
            MoveClearOfOrders(*this, MonitorFromRect(GetWindowRect()).workArea);
        ShowWindow(SW_SHOW);
        if (IsUnderPinnedWindow(*this))  // a pinned window stays above all others, and would hide the new browser
            SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
        m_page.SetFocusToDocument();
        return TRUE;
    }

    BOOL PreTranslateMessage(MSG* message) override
    {
        const WPARAM key = message->message == WM_KEYDOWN ? message->wParam : 0;
        // The program's data hold for one login, so the page that answers them can't be had again.
        const bool isAnswer = m_first.request.postData && m_page.GetUrl() == m_first.request.url;
        // Once a link has led to another address, GetUrl differs from the one first asked for, and
        // F5 reloads again.
        if (key == VK_F5 && !isAnswer)
            m_page.Reload();
        else if (key == VK_ESCAPE && m_first.isNotice)
            SendMessage(WM_CLOSE);
        else
            return CWnd::PreTranslateMessage(message);
        return TRUE;
    }

private:
    void PostNcDestroy() override { delete this; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize() { m_page.MoveWindow(GetClientRect()); }
    void OnSetFocus() { m_page.SetFocusToDocument(); }

    void ShowTitle(cstr url)
    {
        // A title given by the caller also stays when the user follows links.
        SetWindowText(TitleOfPage(url, m_first.title.empty() ? m_page.GetTitle() : m_first.title));
    }

    BrowserPage m_first;
    CVELHtmlCtrl m_page;
};

const MessageMap CBrowserWnd::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_SIZE, &CBrowserWnd::OnSize},
                                             {WM_SETFOCUS, &CBrowserWnd::OnSetFocus},
                                         }};

}  // namespace

BOOL CVelcUtil::IEBrowser(cstr url, cstr headers, cstr title)
{
    return OpenBrowser({{url, headers}, title});
}

BOOL OpenBrowser(BrowserPage page)
{
    // The address is checked before the page is moved from, and before a window is made.
    return IsWebUrl(page.request.url) && (new CBrowserWnd)->Open(std::move(page));
}

void ClosePersonalBrowsers()
{
    // The loop runs over the old list while the new one is already empty, so a second call finds
    // nothing to close.
    for (const HWND handle : std::exchange(s_personalWindows, {})) {
        if (CWnd* window = CWnd::FromHandle(handle))
            window->DestroyWindow();
    }
}
