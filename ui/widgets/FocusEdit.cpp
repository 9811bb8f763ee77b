#include "ui/widgets/FocusEdit.h"

const MessageMap CFocusEdit::s_messages{&CEdit::s_messages,
                                        {
                                            {WM_SETFOCUS, &CFocusEdit::OnSetFocus},
                                            {WM_LBUTTONDOWN, &CFocusEdit::OnLButtonDown},
                                        }};

void CFocusEdit::OnSetFocus(CWnd* old)
{
    SetSel(0, -1);
    CEdit::OnSetFocus(old);
}

// Only a second click places the caret.
void CFocusEdit::OnLButtonDown(UINT flags, CPoint point)
{
    if (HasFocus())
        CEdit::OnLButtonDown(flags, point);
    else
        SetFocus();
}
