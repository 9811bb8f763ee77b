#pragma once

#include "platform/controls/Edit.h"

// A field whose whole text is chosen when it gets the focus, so that typing replaces it.
class CFocusEdit : public CEdit {
public:
    void Refuse();  // takes the focus: what is typed next replaces the entry

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetFocus(CWnd* old);
    void OnLButtonDown(UINT flags, CPoint point);

    bool m_isUntouched = false;  // not clicked since the field got the focus
};
