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

// Selects the text, except when the user comes back from another window: he may be in the middle of typing.
void CFocusEdit::OnSetFocus(CWnd* old)
{
    if (old && old->GetTopLevelWindow() == GetTopLevelWindow())
        SetSel(0, -1);
    m_isUntouched = true;
    CEdit::OnSetFocus(old);
}

// The first click after the field got the focus leaves everything selected. The second one places the cursor.
void CFocusEdit::OnLButtonDown(UINT flags, CPoint point)
{
    if (!HasFocus())
        SetFocus();
    int start = 0, end = 0;
    GetSel(start, end);
    if (!std::exchange(m_isUntouched, false) || end - start < GetWindowTextLength())
        CEdit::OnLButtonDown(flags, point);
}
