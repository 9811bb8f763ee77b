#include "frame/main/PictureDlg.h"

#include "platform/dialogs/Dialog.h"

namespace {

constexpr UINT IDD_BIRTHDAY = 25730;
constexpr int IDC_GREETING = 651, IDC_COUNTDOWN = 652, IDC_GREETING_FORMAT = 653, IDC_COUNTDOWN_FORMAT = 654;
constexpr UINT_PTR secondsTimer = 1;

// CPictureDlg: the birthday greeting for a customer. It deletes itself with its window.
class CPictureDlg : public CDialog {
public:
    explicit CPictureDlg(cstr customer)
        : m_customer(customer)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void OnOK() override { DestroyWindow(); }
    void OnCancel() override { DestroyWindow(); }
    void PostNcDestroy() override { delete this; }
    void OnTimer();
    void ShowCountdown() { SetDlgItemText(IDC_COUNTDOWN, Format(GetDlgItemText(IDC_COUNTDOWN_FORMAT), m_secondsLeft)); }

    const CString m_customer;
    int m_secondsLeft = 5;
};

const MessageMap CPictureDlg::s_messages{&CDialog::s_messages,
                                         {
                                             {WM_TIMER, &CPictureDlg::OnTimer},
                                         }};

BOOL CPictureDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_GREETING, Format(GetDlgItemText(IDC_GREETING_FORMAT), m_customer));
    ShowCountdown();
    SetTimer(secondsTimer, 1000);
    return TRUE;
}

void CPictureDlg::OnTimer()
{
    if (--m_secondsLeft > 0)
        ShowCountdown();
    else
        DestroyWindow();
}

}  // namespace

void ShowBirthdayGreeting(CWnd* owner, cstr customer)
{
    auto* greeting = new CPictureDlg(customer);
    if (greeting->Create(IDD_BIRTHDAY, owner))
        greeting->SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0,
                               SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
}
