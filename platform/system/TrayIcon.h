#pragma once

#include "platform/drawing/Bitmap.h"

#include <functional>

class QSystemTrayIcon;

// A picture in the desktop's notification area. On a desktop without one nothing is shown or reported.
class CTrayIcon {
public:
    // `clicked` gets WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_MBUTTONUP or WM_RBUTTONUP; GetCursorPos returns the place.
    explicit CTrayIcon(std::function<void(UINT mouseMessage)> clicked);
    ~CTrayIcon();

    // False: the desktop has no notification area. Then a window must not hide behind its icon, since nothing could
    // bring it back.
    static bool IsAvailable();

    void SetPicture(const CBitmap& picture);
    void SetToolTip(cstr text);
    void Show(bool show);
    void ShowBalloon(cstr title, cstr text);  // shows a text for some seconds, in place of an earlier one
    bool IsShown() const;
    CRect GetScreenRect() const;  // empty when the desktop does not tell

private:
    // m_clicked: the function that is told of clicks. Destroyed with this object, so that clicks still on their way are
    // dropped.
    std::shared_ptr<std::function<void(UINT)>> m_clicked;
    std::unique_ptr<QSystemTrayIcon> m_icon;
};
