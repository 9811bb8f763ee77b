#pragma once

#include "platform/frames/ControlBar.h"

// A line below the tool bars that tells since when the prices have stopped, or they would be taken for live ones.
class CQuoteLossBand : public CControlBar {
public:
    CQuoteLossBand()
        : CControlBar(Side::Top)
    {
    }

    BOOL Create(CWnd& frame);
    void ShowText(cstr text);  // shows the text in the band; an empty text hides the band

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
};
