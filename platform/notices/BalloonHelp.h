#pragma once

#include "platform/windows/MessageLoop.h"
#include "platform/windows/Wnd.h"

// A balloon with a title and a few lines, whose tail points at a place in a window. It takes no focus. Closing only
// destroys the window: the object may be used again.
class CBalloonHelp : public CWnd {
public:
    // Events that close the balloon. With any of them, a press on the balloon also reaches the window below; with none,
    // the balloon closes when it is clicked.
    enum Options : UINT {
        unCLOSE_ON_LBUTTON_DOWN = 0x1,  // a press anywhere closes the balloon
        unCLOSE_ON_MOUSE_MOVE = 0x2,
        unCLOSE_ON_KEYPRESS = 0x4,
    };

    void SetTimeout(int ms) { m_timeoutMs = ms; }  // 0 or less: the balloon stays
    void SetMouseMoveTolerance(int pixels) { m_tolerance = pixels; }

    // Shows the balloon. `anchor` is in the parent's client area.
    BOOL Create(cstr title, cstr content, CPoint anchor, UINT options, CWnd* parent);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnDestroy();
    void Close();

    bool IsClosedBy(const MSG& message) const;
    CSize MeasureTexts() const;
    void Shape(CSize bodySize, CPoint screenAnchor);

    CString m_title, m_content;
    UINT m_options = 0;
    int m_timeoutMs = 0;
    int m_tolerance = 3;
    CPoint m_pointerAtStart;
    CRect m_body;
    std::vector<CPoint> m_outline;
    std::optional<CMessageHook> m_hook;
};
