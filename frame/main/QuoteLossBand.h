#pragma once

#include "platform/frames/ControlBar.h"

// CQuoteLossBand says under the tool bars since when prices stand still. Without it they pass for live ones.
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
