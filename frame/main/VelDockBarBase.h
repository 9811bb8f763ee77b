#pragma once

#include "platform/windows/Wnd.h"

// A bar that floats over a main frame and is only hidden when it is closed.
class CVelDockBarBase : public CWnd {
protected:
    // Makes a hidden bar. Its size is given in shares of the screen's work area.
    BOOL CreateBar(CWnd* frame, cstr title, double widthShare, double heightShare);
    // Shows the bar without giving it the focus. A bar that is visible already stays where it is.
    void ShowAt(CPoint corner);
    void ShowClearOfOrders();

    virtual void Arrange(const CRect& client) = 0;
    virtual void OnDockFrameClose() {}

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize() { Arrange(GetClientRect()); }
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnClose();
};
