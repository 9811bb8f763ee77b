/*
 * Paints the mode's name in the middle of the pane and, while the mode is Unassigned, frames it as
 * a prompt. Painting stores the frame in m_promptBox, and PreTranslateMessage tests later clicks
 * against it, so the prompt can be hit only once it has been painted. The window never changes its
 * own mode: it posts a wizard command to its pane frame, or offers the modes as commands in a
 * context menu.
 */
#include "panekit/framework/UnassignedPaneWnd.h"

#include "panekit/framework/PaneFrame.h"
#include "platform/controls/ControlLook.h"
#include "platform/menus/Menu.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDM_EMPTY_PANE = 8475;

// Returns the largest font in which `prompt` takes at most two thirds of the pane's width.
const CFont& PromptFont(CDC& dc, cstr prompt, int paneWidth)
{
    constexpr int sizes[] = {32, 20, 10};
    // Each try leaves its font selected in `dc`, so the caller must select the returned font
    // itself.
    const auto fits = [&](int size) {
        dc.SetFont(GetFontMgr().GetFontBySize(size).GetFont());
        return dc.GetTextExtent(prompt).cx <= paneWidth * 2 / 3;
    };
    // The sizes must stay in descending order, as the first that fits is taken. In a pane 300 wide
    // the limit is 200: a prompt 260 wide at size 32 and 170 at size 20 gets 20. If none fits, the
    // smallest is used anyway.
    const auto size = std::ranges::find_if(sizes, fits);
    return GetFontMgr().GetFontBySize(size == std::end(sizes) ? sizes[2] : *size).GetFont();
}

}  // namespace

const MessageMap CUnassignedPaneWnd::s_messages{&CPaneWnd::s_messages,
                                                {
                                                    {WM_CONTEXTMENU, &CUnassignedPaneWnd::OnContextMenu},
                                                    {WM_SETCURSOR, &CUnassignedPaneWnd::OnSetCursor},
                                                }};

void CUnassignedPaneWnd::PaintContent(CDC* dc)
{
    dc->SetFont(PromptFont(*dc, GetModeName(GetMode()), GetClientRect().Width()));
    dc->SetTextColor(GetColorSet().GetColor(Color::QuoteTitle));
    dc->SetBkMode(TRANSPARENT);
    dc->DrawText(GetModeName(GetMode()), GetClientRect(), DT_CELL | DT_CENTER);
    if (GetMode() == PaneMode::Unassigned) {
        const CSize text = dc->GetTextExtent(GetModeName(GetMode()));
        // The extent depends on the font selected above. The margins follow the text height, so
        // they grow with the font.
        m_promptBox = GetClientRect().Centered(text).Inflated(text.cy, text.cy / 2);
        dc->FrameSolidRect(m_promptBox, GetColorSet().GetColor(Color::InactiveBorder));
    }
}

// Opens the wizard on a click or with Enter. In a pane that was not active, a click beside the prompt only activates
// the pane.
BOOL CUnassignedPaneWnd::PreTranslateMessage(MSG* message)
{
    const bool isClick = message->message == WM_LBUTTONDOWN || message->message == WM_LBUTTONDBLCLK;
    const bool isEnter = message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
    const bool isOnPrompt = isClick && m_promptBox.PtInRect(UnpackPoint(message->lParam));
    const CPaneFrame* frame = GetPaneFrame();
    // Mouse coordinates are relative to the window that gets the message, so the box test holds
    // only together with the check of hwnd. The command is posted, so this message is finished
    // before the wizard starts.
    if ((isClick || isEnter) && message->hwnd == m_hWnd && GetMode() == PaneMode::Unassigned && frame
        && (isOnPrompt || frame->IsActiveFrame()))
        frame->PostMessage(WM_COMMAND, PaneCommand::Wizard);
    return CPaneWnd::PreTranslateMessage(message);
}

void CUnassignedPaneWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    CMenu menu;
    // Starts at 1 to leave out Unassigned, which is 0. The command id carries the mode as its
    // distance from WizardForModeBase.
    for (int mode = 1; mode < PaneMode::Count; ++mode) {
        if (IsModeBuilt(mode) && !IsModeHidden(mode))
            menu.AppendMenu(MF_STRING, PaneCommand::WizardForModeBase + mode, GetModeName(mode));
    }
    menu.AppendItemsOf(CMenu::LoadPopup(IDM_EMPTY_PANE));
    if (GetPaneFrame())
        ShowContextMenu(menu, screenPoint);
}

BOOL CUnassignedPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    const IPageView* page = GetPageViewWnd();
    if (GetMode() != PaneMode::Unassigned || (page && page->GetSyncPickCursor()))
        return CPaneWnd::OnSetCursor(under, hitTest, message);
    // TRUE ends the handling of WM_SETCURSOR; otherwise the default handling could replace the
    // hand.
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}
