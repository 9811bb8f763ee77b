#pragma once

#include "platform/frames/ControlBar.h"

// Under the tool bars, while the quote line is down: the prices below are old.
class CQuoteLossBand : public CControlBar {
public:
    CQuoteLossBand()
        : CControlBar(Side::Top)
    {
    }

    BOOL Create(CWnd& frame);
    void ShowText(cstr text);  // empty: the band goes

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
};
