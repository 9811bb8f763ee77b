/*
 * Keeps the tray icon in step with the login state and announces fills through it. Flash sets the
 * tip, starts the blinking and opens a balloon; OnClick undoes all three. OnClick serves both as
 * the handler of the icon's messages and as the reset that SetLoggedIn runs first.
 */
#include "trade/messages/FillLight.h"

#include "app/ViewModes.h"
#include "app/settings/VersionInfo.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ACTIVE_REPORT = 37237;  // 主動回報
constexpr UINT IDI_OFF = 7020, IDI_ON = 7022, IDI_BLINK_OFF = 7023, IDI_BLINK_ON = 7024;
constexpr UINT blinkMs = 500;
constexpr int balloonMs = 10'000;

CBitmap PictureOf(UINT iconId, COLORREF color)
{
    return LoadIconPicture(iconId, Measure::largeIcon, color);
}

CString GetUsualTip()
{
    return GetAppTitle() + " " + LoadString(IDS_ACTIVE_REPORT);
}

}  // namespace

const MessageMap CFillLight::s_messages{&CWnd::s_messages,
                                        {
                                            {TIN_XT_TRAYICON, &CFillLight::OnClick},
                                            {WM_VIEW_MODE_CHANGED, &CFillLight::OnViewModeChanged},
                                        }};

CFillLight::CFillLight()
{
    // The window comes first because the icon is given it as owner and reports clicks to it.
    CreateMessageWindow();
    m_icon.Create(GetUsualTip(), this, PictureOf(IDI_OFF, GetTheme().faint));
    m_balloon.SetTimeout(balloonMs);
}

void CFillLight::SetLoggedIn(bool isLoggedIn)
{
    OnClick();
    m_icon.SetIcon(isLoggedIn ? PictureOf(IDI_ON, GetTheme().accent) : PictureOf(IDI_OFF, GetTheme().faint));
}

void CFillLight::Flash(cstr text)
{
    m_icon.SetTooltipText(text);
    // A second fill during the blinking changes the tip and the balloon but leaves the running
    // animation alone.
    if (!IsFlashing())
        m_icon.StartAnimation({PictureOf(IDI_BLINK_ON, GetTheme().volume), PictureOf(IDI_BLINK_OFF, GetTheme().accent)},
                              blinkMs);
    if (!CTrayIcon::IsAvailable())
        return;
    // The balloon of an earlier fill has to go before m_balloon can be created again.
    m_balloon.DestroyWindow();
    CPoint anchor = m_icon.GetIconRect().CenterPoint();
    ScreenToClient(&anchor);
    m_balloon.Create(GetAppTitle(), text, anchor, 0, this);
}

void CFillLight::OnClick()
{
    m_balloon.DestroyWindow();
    m_icon.StopAnimation();
    m_icon.SetTooltipText(GetUsualTip());
}

void CFillLight::OnViewModeChanged()
{
    m_icon.ShowIcon(GetViewMode() != ViewMode::Hidden);
}
