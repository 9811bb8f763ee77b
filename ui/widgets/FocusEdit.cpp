#include "ui/widgets/FocusEdit.h"

#include "platform/system/Sound.h"

const MessageMap CFocusEdit::s_messages{&CEdit::s_messages,
                                        {
                                            {WM_SETFOCUS, &CFocusEdit::OnSetFocus},
                                            {WM_LBUTTONDOWN, &CFocusEdit::OnLButtonDown},
                                        }};

void CFocusEdit::Refuse()
{
    SetWrongEntry(true);
    SetFocus();
    SetSel(0, -1);
    Beep();
}

// Back from another window the user types on: the text is not selected again.
void CFocusEdit::OnSetFocus(CWnd* old)
{
    if (old && old->GetTopLevelWindow() == GetTopLevelWindow())
        SetSel(0, -1);
    m_isUntouched = true;
    CEdit::OnSetFocus(old);
}

// The first click after the focus has come leaves all selected; a second one places the caret.
void CFocusEdit::OnLButtonDown(UINT flags, CPoint point)
{
    if (!HasFocus())
        SetFocus();
    int start = 0, end = 0;
    GetSel(start, end);
    if (!std::exchange(m_isUntouched, false) || end - start < GetWindowTextLength())
        CEdit::OnLButtonDown(flags, point);
}
