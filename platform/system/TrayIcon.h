#pragma once

#include "platform/drawing/Bitmap.h"

#include <functional>

class QSystemTrayIcon;

// A picture in the desktop's notification area. Where the desktop has none, it shows nothing and hears nothing.
class CTrayIcon {
public:
    // `clicked` gets WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_MBUTTONUP or WM_RBUTTONUP; GetCursorPos tells where.
    explicit CTrayIcon(std::function<void(UINT mouseMessage)> clicked);
    ~CTrayIcon();

    // Without a notification area a window must not hide behind its icon: nothing could bring it back.
    static bool IsAvailable();

    void SetPicture(const CBitmap& picture);
    void SetToolTip(cstr text);
    void Show(bool show);
    void ShowBalloon(cstr title, cstr text);  // for some seconds; takes the place of the one before
    bool IsShown() const;
    CRect GetScreenRect() const;  // empty when the desktop does not tell

private:
    std::shared_ptr<std::function<void(UINT)>> m_clicked;  // a queued click looks whether it is still there
    std::unique_ptr<QSystemTrayIcon> m_icon;
};
