#pragma once

#include "platform/windows/Wnd.h"

class CPaneFrame;

// CMsgWnd: a line of text in place of a pane's content, as while a search runs. It deletes itself with its window.
class CMsgWnd : public CWnd {
public:
    static constexpr int ID = 25218;

    static void ShowMsg(CPaneFrame& frame, cstr text);  // empty: the content shows again

protected:
    void PostNcDestroy() override { delete this; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnColorSetChanged() { Invalidate(); }
};
