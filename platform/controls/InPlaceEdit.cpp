#include "platform/controls/InPlaceEdit.h"

#include "platform/core/Calendar.h"

namespace {

constexpr DWORD doubleClickMs = 400;
DWORD s_begun = 0;  // there is one such field at a time

}  // namespace

const MessageMap CInPlaceEdit::s_messages{&CEdit::s_messages,
                                          {
                                              {WM_KILLFOCUS, &CInPlaceEdit::OnKillFocus},
                                          }};

void CInPlaceEdit::Begin(CWnd& parent, const CRect& rect, cstr text, Done done)
{
    if (!m_hWnd)
        Create(WS_BORDER, rect, &parent, 1);
    SetFont(parent.GetFont());
    MoveWindow(rect.Inflated(0, 1));
    SetWindowText(text);
    SetSel(0, -1);
    m_done = std::move(done);
    s_begun = GetTickCount();
    ShowWindow(SW_SHOW);
    SetFocus();
}

// When the first half of a double click has opened the field, the second leaves all of its text selected.
BOOL CInPlaceEdit::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN && GetTickCount() - s_begun < doubleClickMs)
        return TRUE;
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

void CInPlaceEdit::End(std::optional<CString> text)
{
    const Done done = std::exchange(m_done, nullptr);
    if (!done)
        return;
    if (HasFocus())
        GetParent()->SetFocus();
    ShowWindow(SW_HIDE);
    done(std::move(text));
}
