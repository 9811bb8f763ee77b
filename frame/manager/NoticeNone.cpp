/*
 * Opens the announcement page with the broker's service ID put in, either directly or from the
 * link of a dialog that says there is nothing new.
 */
#include "frame/manager/NoticeNone.h"

#include "app/settings/VersionInfo.h"
#include "services/trade/MgrNyT2.h"
#include "ui/html/Browser.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDD_NO_NOTICE = 373;
constexpr int IDC_MORE = 6539;

}  // namespace

void OpenAnnouncements(cstr address)
{
    // A copy, because the placeholder is replaced in place.
    CString page = address;
    page.Replace("@TSID", GetMgrNyT2().GetTradeServiceId(0));
    OpenBrowser({.request = MakeWebRequest(page), .title = GetAppTitle(), .isNotice = true});
}

const MessageMap CNoticeNone::s_messages{&CDialog::s_messages, {{Command{IDC_MORE}, &CNoticeNone::OnLinkClicked}}};

CNoticeNone::CNoticeNone(cstr address, CWnd* owner)
    : CDialog(IDD_NO_NOTICE, owner)
    , m_address(address)
{
}

// Following the link also closes the dialog, with IDOK as its result.
void CNoticeNone::OnLinkClicked()
{
    OpenAnnouncements(m_address);
    EndDialog(IDOK);
}
