#pragma once

#include "platform/controls/Edit.h"

// A field whose whole text is chosen when it gets the focus, so that typing replaces it.
class CFocusEdit : public CEdit {
public:
    // Takes the focus with the caret at the end. Who types on without looking only makes the number longer; were it
    // replaced, one that belongs to his next order could be sent in this one.
    void RefuseNumber();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetFocus(CWnd* old);
    void OnLButtonDown(UINT flags, CPoint point);

    bool m_isUntouched = false;  // by the mouse, since it got the focus
};
