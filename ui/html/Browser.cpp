#include "ui/html/Browser.h"

#include "platform/windows/WinApp.h"
#include "ui/html/VELHtmlCtrl.h"

namespace {

constexpr UINT IDC_PAGE = 1;
constexpr CSize WINDOW_SIZE{960, 680};

// Deletes itself when it is closed, at the latest with the main window.
class CBrowserWnd : public CWnd {
public:
    BOOL Open(cstr url, cstr headers, cstr title)
    {
        if (!CreateEx(0, "Browser", title, WS_OVERLAPPEDWINDOW, CRect(CPoint(), WINDOW_SIZE), AfxGetMainWnd()))
            return FALSE;
        m_page.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_PAGE);
        if (title.empty())
            m_page.m_onLoaded = [this](bool) { SetWindowText(m_page.GetTitle()); };
        m_page.Navigate(url, headers);
        CenterWindow();
        ShowWindow(SW_SHOW);
        m_page.SetFocusToDocument();
        return TRUE;
    }

private:
    void PostNcDestroy() override { delete this; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize() { m_page.MoveWindow(GetClientRect()); }
    void OnSetFocus() { m_page.SetFocusToDocument(); }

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
    return IsWebUrl(url) && (new CBrowserWnd)->Open(url, headers, title);
}
