#pragma once

#include "platform/notices/BalloonHelp.h"
#include "ui/widgets/PlainControls.h"

// A password field that warns when letters are typed with Caps Lock on.
class CBalloonEdit : public CStyledEdit<ES_PASSWORD> {
protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnChar(UINT character, UINT repeat, UINT flags);
    void OnKillFocus(CWnd* next);

    void HideWarning();

    CBalloonHelp m_warning;
};
