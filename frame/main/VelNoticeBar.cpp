/*
 * Shows a notice page in a floating bar with a check box below it, unless the user has declined
 * this very notice. Closing the bar stores the notice's address, its cookie and the state of the
 * box, and the next ShowNotice compares against them.
 */
#include "frame/main/VelNoticeBar.h"

#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "platform/controls/Button.h"
#include "platform/resources/Resources.h"
#include "ui/html/HtmlMessageWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_NOTICE = 44302;     // 公告
constexpr UINT IDS_NOT_AGAIN = 47362;  // 下次不再通知我
constexpr UINT IDC_PAGE = 9605, IDC_NOT_AGAIN = 9606;
constexpr int distanceFromFrame = 20;
const CString section = "Settings";

}  // namespace

CVelNoticeBar::CVelNoticeBar()
    : m_page(std::make_unique<CHtmlMessageWnd>())
    , m_notAgain(std::make_unique<CButton>())
{
}

CVelNoticeBar::~CVelNoticeBar() = default;

BOOL CVelNoticeBar::Create(CWnd* frame)
{
    constexpr DWORD style = WS_CHILD | WS_VISIBLE;
    m_page->SetColorStyle(ThemeStyle::White);
    return CreateBar(frame, LoadString(IDS_NOTICE), 1.0 / 3, 1.0 / 3) && m_page->Create(style, {}, this, IDC_PAGE)
           && m_notAgain->Create(LoadString(IDS_NOT_AGAIN), style | BS_AUTOCHECKBOX, {}, this, IDC_NOT_AGAIN);
}

BOOL CVelNoticeBar::ShowNotice(const NoticeInfo& notice)
{
    const CRegConfig reg = GetUserReg();
    // All three must agree, so a new cookie at the same address is shown again. The address is
    // compared in its macro form, as OnDockFrameClose stores it.
    const bool isSpared = reg.Load(section, "NotNotice", 0)
                          && reg.Load(section, "NoticeUrl", "") == MacroizeUrl(notice.url)
                          && reg.Load(section, "NoticeCookie", "") == notice.cookie;
    if (notice.url.empty() || notice.cookie.empty() || isSpared)
        return FALSE;

    const CRect own = GetWindowRect(), frame = GetOwner()->GetWindowRect();
    // The size is set first, because ShowAt keeps the size that it finds.
    MoveWindow(own.left, own.top, notice.width > 0 ? notice.width : own.Width(),
               notice.height > 0 ? notice.height : own.Height());
    // With a frame from 0 to 1920, a notice 400 wide starts at 1500; one without a width starts at
    // 1280.
    ShowAt({notice.width > 0 ? frame.right - notice.width - distanceFromFrame : frame.left + frame.Width() * 2 / 3,
            frame.top + distanceFromFrame});
    // Kept for OnDockFrameClose, which stores it.
    m_shown = notice;
    m_notAgain->SetCheck(BST_UNCHECKED);
    m_page->Load(MakeWebRequest(notice.url));
    return TRUE;
}

void CVelNoticeBar::Arrange(const CRect& client)
{
    // In a client area lower than the check box, the page gets height 0, not a negative one.
    const int line = std::max(client.bottom - Measure::control, 0);
    m_page->MoveWindow({0, 0, client.right, line});
    m_notAgain->MoveWindow({0, line, client.right, client.bottom});
}

void CVelNoticeBar::OnDockFrameClose()
{
    const CRegConfig reg = GetUserReg();
    reg.Save(section, "NotNotice", m_notAgain->GetCheck() == BST_CHECKED);
    reg.Save(section, "NoticeUrl", MacroizeUrl(m_shown.url));
    reg.Save(section, "NoticeCookie", m_shown.cookie);
}
