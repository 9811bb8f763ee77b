#pragma once

#include "platform/windows/Wnd.h"

#include <functional>

// A small window over a frame that holds one bar or pane while it floats. It has a caption with a close button.
class CFloatingWnd : public CWnd {
public:
    enum class Sizing { Fixed, ByUser };

    BOOL Create(CWnd& frame, cstr title, Sizing sizing, DWORD exStyle = 0);
    void SetContent(CWnd& content);  // `content` becomes a child of this window and fills it
    void SetContentSize(CSize size);
    void MoveTo(CPoint screenTopLeft);  // moves the window, but not beyond the edges of the screen

    std::function<void()> m_onClose;               // called when the user closes the window, which is not destroyed
    std::function<void()> m_onCaptionDoubleClick;  // called to dock the bar or pane again
    std::function<void()> m_onCaptionRightClick;
    std::function<void()> m_onDropped;  // called after the user has dragged the window by its caption

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnClose();
    void OnSize();
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnNcLButtonDblClk(UINT hitTest);
    void OnNcRButtonUp(UINT hitTest);
    void OnEnterSizeMove() { m_placeBefore = GetWindowRect(); }
    void OnExitSizeMove();

    HWND m_content;
    Sizing m_sizing = Sizing::Fixed;
    CRect m_placeBefore;
};
