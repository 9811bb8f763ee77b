#include "frame/manager/SplashWnd.h"

#include "app/settings/VersionInfo.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDB_START = 98;
constexpr UINT IDB_END = 99;
constexpr UINT IDS_START_TEXT_PLACE = 10050;  // "x,y"
constexpr UINT IDS_END_TEXT_PLACE = 10051;
constexpr UINT IDS_VERSION = 37105;  // 版本編號
constexpr UINT IDS_SAVING = 37194;   // 系統資料儲存中,請稍候...

CPoint LoadPlace(UINT id)
{
    const CString place = LoadString(id);
    return {ToInt(place), ToInt(place.Mid(place.Find(',') + 1))};
}

}  // namespace

const MessageMap CSplashWnd::s_messages{&CWnd::s_messages, {{WM_PAINT, &CSplashWnd::OnPaint}}};

CSplashWnd::CSplashWnd(Occasion occasion)
{
    if (occasion == Occasion::Start) {
        m_picture.LoadBitmap(IDB_START);
        m_text = fmt::format("{}\n{} {}", LoadString(IDS_VERSION), GetAppTitle(), GetVersionInfo().version);
        m_textRect = {LoadPlace(IDS_START_TEXT_PLACE) - CSize(0, 14), CSize(236, 44)};
    } else {
        m_picture.LoadBitmap(IDB_END);
        m_text = LoadString(IDS_SAVING);
        m_textRect = {LoadPlace(IDS_END_TEXT_PLACE), CSize(240, 22)};
    }
    const CRect place = GetMonitors().front().workArea.Centered(m_picture.GetSize());
    CreateEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, nullptr, m_text, WS_POPUP | WS_VISIBLE, place,
             nullptr);
    UpdateWindow();
    PumpMessages();
}

void CSplashWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.DrawBitmap(m_picture, CPoint());
    dc.SetFont(GetThemeFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(Theme::ForStyle(ThemeStyle::White).label);
    dc.DrawText(m_text, std::as_const(m_textRect), DT_NOPREFIX);
}
