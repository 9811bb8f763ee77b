#pragma once

#include "platform/notices/PopupControl.h"

// A warning that data arrive late. It covers the right end of a main frame's caption until it is closed.
class CDelayStrip : public CWnd {
public:
    void Show(cstr text, const CRect& frameRect);  // shows the strip with this text, in place of an earlier one
    void Close() { m_popup.reset(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPopupNotify(WPARAM code, LPARAM);

    std::unique_ptr<CXTPPopupControl> m_popup;
};
