#include "ui/widgets/FocusEdit.h"

#include "platform/drawing/Font.h"
#include "platform/system/Sound.h"

const MessageMap CFocusEdit::s_messages{&CEdit::s_messages,
                                        {
                                            {WM_SETFOCUS, &CFocusEdit::OnSetFocus},
                                            {WM_LBUTTONDOWN, &CFocusEdit::OnLButtonDown},
                                            {WM_MOUSEMOVE, &CFocusEdit::OnMouseMove},
                                            {WM_LBUTTONUP, &CFocusEdit::OnLButtonUp},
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

// The first click after the field got the focus leaves everything selected, unless the user drags. The second one
// places the cursor.
void CFocusEdit::OnLButtonDown(UINT flags, CPoint point)
{
    if (!HasFocus())
        SetFocus();
    int start = 0, end = 0;
    GetSel(start, end);
    m_firstPress.reset();
    if (!std::exchange(m_isUntouched, false) || end - start < GetWindowTextLength())
        return CEdit::OnLButtonDown(flags, point);
    m_firstPress = point;
    SetCapture();
}

void CFocusEdit::OnMouseMove(UINT flags, CPoint point)
{
    if (m_firstPress && HasCapture()) {
        // A hasty click slips by some pixels. It must not place the cursor beside a digit, where typing adds others.
        if (std::abs(point.x - m_firstPress->x) < GetFont()->GetTextWidth("0")
            || CharFromPos(point) == CharFromPos(*m_firstPress))
            return;
        CEdit::OnLButtonDown(flags, *std::exchange(m_firstPress, {}));
    }
    CEdit::OnMouseMove(flags, point);
}

void CFocusEdit::OnLButtonUp(UINT flags, CPoint point)
{
    if (std::exchange(m_firstPress, {}))
        ReleaseCapture();
    else
        CEdit::OnLButtonUp(flags, point);
}
