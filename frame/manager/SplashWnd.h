#pragma once

#include "platform/drawing/Bitmap.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Wnd.h"

// The picture that is shown while the program starts, or saves at its end. The constructor paints it at once, since no
// message loop runs. It is hidden while a dialog is open, which it would cover.
class CSplashWnd : public CWnd {
public:
    enum class Occasion { Start, End };

    explicit CSplashWnd(Occasion occasion);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();

    CBitmap m_picture;
    CString m_text;
    CRect m_textRect;
    const CMessageObserver m_dialogWatch{WM_KICKIDLE, [this](const MSG&) { ShowWindow(SW_HIDE); }};
};
