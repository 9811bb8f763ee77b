#pragma once

#include "platform/controls/Edit.h"

// A text field that selects its whole text when it gets the focus, so that typing replaces it.
class CFocusEdit : public CEdit {
public:
    void Refuse();  // marks the text as wrong, selects it and sets the focus

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetFocus(CWnd* old);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);

    bool m_isUntouched = false;          // true: the user has not clicked into the field since it got the focus
    std::optional<CPoint> m_firstPress;  // where the user has pressed for the first time, unless he has dragged since
};
