#pragma once

#include "platform/notices/PopupControl.h"

// A warning that data come late, over the right end of a main frame's caption. It stays until it is closed.
class CDelayStrip : public CWnd {
public:
    void Show(cstr text, const CRect& frameRect);  // replaces the text before
    void Close() { m_popup.reset(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPopupNotify(WPARAM code, LPARAM);

    std::unique_ptr<CXTPPopupControl> m_popup;
};
