/*
 * Shows the name of the pane's mode in the middle of an otherwise empty pane, and sends a double
 * click on to the frame as the command for the wizard.
 */
#include "panes/framework/UnassignedPaneWnd.h"

#include "panes/framework/PaneFrame.h"
#include "platform/controls/ControlLook.h"
#include "ui/style/ColorSet.h"

const MessageMap CUnassignedPaneWnd::s_messages{&CPaneWnd::s_messages,
                                                {
                                                    {WM_LBUTTONDBLCLK, &CUnassignedPaneWnd::OnLButtonDblClk},
                                                }};

void CUnassignedPaneWnd::PaintContent(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
    dc->SetFont(CFontSize().GetFont(FontKind::Text).GetFont());
    dc->SetTextColor(GetColorSet().GetColor(Color::QuoteTitle));
    dc->SetBkMode(TRANSPARENT);
    dc->DrawText(GetModeName(GetMode()), GetClientRect(), DT_CELL | DT_CENTER);
}

void CUnassignedPaneWnd::OnLButtonDblClk()
{
    // Only a tab without a type leads to the wizard; one whose type the program lacks keeps its
    // mode. The command is posted, so it runs after this handler has returned.
    if (CPaneFrame* frame = GetPaneFrame(); frame && GetMode() == PaneMode::Unassigned)
        frame->PostMessage(WM_COMMAND, PaneCommand::Wizard);
}
