#include "frame/main/VelSectionBar.h"

#include "app/UrlMacros.h"
#include "app/WebRequest.h"
#include "modules/login/LoginInfo.h"
#include "platform/resources/Resources.h"
#include "platform/web/WebFetch.h"
#include "platform/windows/Monitors.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TIME_SECTION = 7170;  // 控盤券商進出
constexpr UINT IDS_LOADING = 40000;      // 資料讀取中..
constexpr UINT IDS_SECTION_URL = 63527;
constexpr UINT IDC_PAGE = 9608;

}  // namespace

const MessageMap CVelSectionBar::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_SIZE, &CVelSectionBar::OnSize},
                                                {WM_CLOSE, &CVelSectionBar::OnClose},
                                            }};

CString CVelSectionBar::MakeSectionUrl(cstr symbol, cstr firstDate, cstr lastDate)
{
    CString url = LoadString(IDS_SECTION_URL);
    url.Replace("[PELM.DATE1]", firstDate);
    url.Replace("[PELM.DATE2]", lastDate);
    if (!IsLoopbackUrl("http://" + VELSGetHtmlHost()))  // the request carries the session's key
        url.Replace("http://", "https://");
    return ExpandUrlMacros(url, symbol);
}

BOOL CVelSectionBar::Create(CWnd* frame)
{
    const CSize screen = MonitorFromRect(frame->GetWindowRect()).workArea.Size();
    const CRect rect(CPoint(), CSize(screen.cx * 4 / 5, screen.cy * 2 / 3));
    m_page.m_onLoaded = [this](bool) { ShowTitleOfPage(); };
    return CreateEx(WS_EX_TOOLWINDOW | WS_EX_OWNCAPTION, nullptr, "",
                    WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME, rect, frame)
           && m_page.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_PAGE);
}

// It shows at once, so that a server that is slow or absent does not look like a tool that does nothing.
void CVelSectionBar::OpenSection(cstr symbol, cstr firstDate, cstr lastDate)
{
    const CString url = MakeSectionUrl(symbol, firstDate, lastDate);
    ApplyCss();
    m_page.Navigate2("about:blank");
    m_page.Navigate(url, BuildWebRequestHeaders(url).value_or(WebIdentity()).headers);
    SetWindowText(LoadString(IDS_LOADING));
    if (!IsWindowVisible())
        ShowOverFrame();
    m_page.SetFocusToDocument();
}

void CVelSectionBar::ApplyCss()
{
    m_page.SetColorStyle(static_cast<ThemeStyle>(GetFrameColorSet(GetOwner())->GetStyle()));
}

void CVelSectionBar::OnSize()
{
    if (m_page.GetSafeHwnd())
        m_page.MoveWindow(GetClientRect());
}

void CVelSectionBar::OnClose()
{
    ShowWindow(SW_HIDE);
}

void CVelSectionBar::ShowOverFrame()
{
    const CRect frame = GetOwner()->GetWindowRect();
    const CPoint corner = frame.TopLeft() + CSize(frame.Width() / 10, frame.Height() / 4);
    MoveWindow(MovedIntoWorkArea({corner, GetWindowRect().Size()}));
    ShowWindow(SW_SHOW);
}

void CVelSectionBar::ShowTitleOfPage()
{
    const CString title = m_page.GetTitle();
    SetWindowText(title.empty() ? LoadString(IDS_TIME_SECTION) : title);
}
