#pragma once

#include "platform/windows/Wnd.h"

class CPaneFrame;

// CMsgWnd: shows a line of text over a pane's content, for example while a search runs. Deletes itself with its window.
class CMsgWnd : public CWnd {
public:
    static constexpr int ID = 25218;

    static void ShowMsg(CPaneFrame& frame, cstr text);  // shows `text` over the frame's pane; an empty text removes it

protected:
    void PostNcDestroy() override { delete this; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnColorSetChanged() { Invalidate(); }
};
