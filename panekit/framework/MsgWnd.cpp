/*
 * Puts a message over a pane as a child window of its frame, found again by a fixed ID. The
 * message is the window's own text, which OnPaint reads and draws in the frame's colors.
 */
#include "panekit/framework/MsgWnd.h"

#include "app/MainFrameInterface.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

const MessageMap CMsgWnd::s_messages{&CWnd::s_messages,
                                     {
                                         {WM_PAINT, &CMsgWnd::OnPaint},
                                         {WM_COLOR_SET_CHANGED, &CMsgWnd::OnColorSetChanged},
                                     }};

void CMsgWnd::ShowMsg(CPaneFrame& frame, cstr text)
{
    // Removes the previous message first, so that the ID stays unique in the frame. The object
    // deletes itself in PostNcDestroy.
    if (CWnd* shown = frame.GetDlgItem(ID))
        shown->DestroyWindow();
    // The window is created with an empty rectangle; the frame's layout then gives it its size.
    if (!text.empty() && (new CMsgWnd)->Create(nullptr, text, WS_CHILD | WS_VISIBLE, {}, &frame, ID))
        frame.UpdateLayout();
}

void CMsgWnd::OnPaint()
{
    CPaintDC dc(this);
    CRect client = GetClientRect();
    const CColorSet& colors = *GetFrameColorSet(this);
    const ScopedFont font(dc, CFontSize().GetFont(FontKind::Text).GetFont());
    dc.FillSolidRect(client, colors.GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::Text));
    // DT_NOPREFIX shows an "&" in the message as it is, instead of underlining the next character.
    dc.DrawText(GetWindowText(), &client, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}
