/*
 * Puts an icon in the notification area, passes its mouse messages on to a window and cycles
 * pictures on a timer. A filled m_frames means that an animation runs, while m_picture keeps the
 * still picture to return to. The timer's messages arrive at the window that Create makes, so
 * Create comes before StartAnimation.
 */
#include "platform/notices/TrayIcon.h"

#include "platform/windows/Monitors.h"

namespace {

constexpr UINT_PTR animationTimer = 1;
constexpr CSize assumedSize{40, 20};

}  // namespace

const MessageMap CXTTrayIcon::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_TIMER, &CXTTrayIcon::ShowNextFrame},
                                         }};

CXTTrayIcon::CXTTrayIcon()
    : m_icon([this](UINT mouseMessage) { ::PostMessage(m_notifyWindow, TIN_XT_TRAYICON, 0, mouseMessage); })
{
}

BOOL CXTTrayIcon::Create(cstr tooltip, CWnd* notifyWindow, const CBitmap& picture)
{
    m_notifyWindow = HandleOf(notifyWindow);
    SetIcon(picture);
    SetTooltipText(tooltip);
    ShowIcon();
    return CreateMessageWindow();
}

void CXTTrayIcon::SetIcon(const CBitmap& picture)
{
    // During an animation the picture is only stored, and StopAnimation shows it.
    m_picture = picture;
    if (!IsAnimating())
        m_icon.SetPicture(picture);
}

CRect CXTTrayIcon::GetIconRect() const
{
    const CRect told = m_icon.GetScreenRect();
    return told.IsRectEmpty() ? CRect(GetMonitors().front().bounds.BottomRight() - assumedSize, assumedSize) : told;
}

void CXTTrayIcon::StartAnimation(std::vector<CBitmap> frames, UINT periodMs)
{
    m_frames = std::move(frames);
    m_nextFrame = 0;
    SetTimer(animationTimer, periodMs);
}

void CXTTrayIcon::StopAnimation()
{
    KillTimer(animationTimer);
    m_frames.clear();
    m_icon.SetPicture(m_picture);
}

void CXTTrayIcon::ShowNextFrame()
{
    // A WM_TIMER already queued can still arrive after KillTimer, when a division by the empty
    // list's size would fail.
    if (IsAnimating())
        m_icon.SetPicture(m_frames[m_nextFrame++ % m_frames.size()]);
}
