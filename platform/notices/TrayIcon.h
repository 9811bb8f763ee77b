#pragma once

#include "platform/system/TrayIcon.h"
#include "platform/windows/Wnd.h"

// TIN_XT_TRAYICON: sent to the icon's window; lParam: WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_MBUTTONUP or WM_RBUTTONUP.
constexpr UINT TIN_XT_TRAYICON = WM_USER + 9021;

// An icon in the desktop's notification area that tells a window of clicks, and can cycle through pictures.
class CXTTrayIcon : public CWnd {
public:
    CXTTrayIcon();

    BOOL Create(cstr tooltip, CWnd* notifyWindow, const CBitmap& picture);
    void SetIcon(const CBitmap& picture);  // sets the icon that is shown whenever no animation runs
    void SetTooltipText(cstr tooltip) { m_icon.SetToolTip(tooltip); }
    void ShowIcon(bool show = true) { m_icon.Show(show); }
    // where the icon is on the screen; if that is unknown, the desktop's bottom right corner
    CRect GetIconRect() const;

    void StartAnimation(std::vector<CBitmap> frames, UINT periodMs);
    void StopAnimation();
    bool IsAnimating() const { return !m_frames.empty(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void ShowNextFrame();

    CTrayIcon m_icon;
    HWND m_notifyWindow;
    CBitmap m_picture;
    std::vector<CBitmap> m_frames;
    size_t m_nextFrame = 0;
};
