#pragma once

#include "platform/controls/Control.h"

// A centred text that works as a link. It is underlined while the mouse is over it, and a click is posted to the
// parent.
class CHyperlinkStatic : public CControl {
public:
    static constexpr UINT WM_LINK_CLICKED = WM_USER + 115;  // wParam: id of this control; lParam: its window handle

    void SetLinkText(cstr text) { SetWindowText(text); }
    void SetColors(COLORREF ground, COLORREF text);

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLButtonDown();
    BOOL OnSetCursor();

    COLORREF m_ground = RGB(255, 255, 255);
    COLORREF m_text = RGB(0, 0, 255);
};
