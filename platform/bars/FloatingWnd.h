#pragma once

#include "platform/windows/Wnd.h"

#include <functional>

// A small window over a frame that holds one bar or pane while it floats. It has a caption with a close button.
class CFloatingWnd : public CWnd {
public:
    enum class Sizing { Fixed, ByUser };

    BOOL Create(CWnd& frame, cstr title, Sizing sizing, DWORD exStyle = 0);
    void SetContent(CWnd& content);  // becomes its child and fills it
    void SetContentSize(CSize size);
    void MoveTo(CPoint screenTopLeft);  // keeps the window on the screen

    std::function<void()> m_onClose;               // the window itself stays
    std::function<void()> m_onCaptionDoubleClick;  // to dock again
    std::function<void()> m_onDropped;             // after it was dragged by its caption

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnClose();
    void OnSize();
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnNcLButtonDblClk(UINT hitTest);
    void OnExitSizeMove();

    HWND m_content;
    Sizing m_sizing = Sizing::Fixed;
};
