/*
 * Runs one edit at a time: Begin stores the callback and takes the focus, and Accept or Cancel
 * leads to End, which hands the text or nullopt to that callback once.
 */
#include "platform/controls/InPlaceEdit.h"

const MessageMap CInPlaceEdit::s_messages{&CEdit::s_messages,
                                          {
                                              {WM_KILLFOCUS, &CInPlaceEdit::OnKillFocus},
                                              {WM_LBUTTONDOWN, &CInPlaceEdit::OnLButtonDown},
                                          }};

void CInPlaceEdit::Begin(CWnd& parent, const CRect& rect, cstr text, Done done)
{
    if (!m_hWnd)
        Create(WS_BORDER, rect, &parent, 1);
    SetFont(parent.GetFont());
    MoveWindow(rect.Inflated(0, 1));
    SetWindowText(text);
    SetSel(0, -1);
    m_keepsChosen = false;
    m_done = std::move(done);
    ShowWindow(SW_SHOW);
    SetFocus();
}

BOOL CInPlaceEdit::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || (message->wParam != VK_RETURN && message->wParam != VK_ESCAPE))
        return CEdit::PreTranslateMessage(message);
    message->wParam == VK_RETURN ? Accept() : Cancel();
    return TRUE;
}

void CInPlaceEdit::OnKillFocus(CWnd* next)
{
    CEdit::OnKillFocus(next);
    Accept();
}

void CInPlaceEdit::OnLButtonDown(UINT flags, CPoint point)
{
    int start = 0, end = 0;
    GetSel(start, end);
    // After KeepChosen, a first press while the whole text is selected is swallowed, because the
    // base handler would place the caret and drop the selection.
    if (!std::exchange(m_keepsChosen, false) || end - start < GetWindowTextLength())
        CEdit::OnLButtonDown(flags, point);
}

void CInPlaceEdit::End(std::optional<CString> text)
{
    // Emptying m_done first makes a nested call return early: moving the focus below leads to
    // OnKillFocus, whose Accept would otherwise report the text even after a Cancel.
    const Done done = std::exchange(m_done, nullptr);
    if (!done)
        return;
    if (HasFocus())
        GetParent()->SetFocus();
    ShowWindow(SW_HIDE);
    done(std::move(text));
}
