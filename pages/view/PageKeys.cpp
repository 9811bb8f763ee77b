#include "pages/view/PageKeys.h"

#include "app/commands/PaneCommands.h"
#include "pages/view/PageViewWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"

namespace {

constexpr int codeOfFirstPaneType = 21;  // typing "*21" gives the active pane the first window type

}  // namespace

// Handles a key for the page: "/" opens the menu of the active pane, Tab goes to the next pane.
bool RunPageKey(CPageViewWnd& view, UINT key)
{
    const bool withShift = GetKeyState(VK_SHIFT) < 0;
    if (GetKeyState(VK_CONTROL) < 0)
        return false;
    // The menu key is handled here, too, since panes that use keys themselves would swallow it.
    if (key == VK_APPS || (key == VK_OEM_2 && !withShift)) {
        constexpr CPoint byKey(-1, -1);
        const CPaneWnd& pane = *view.GetActivePaneWnd();
        const CPoint place = key == VK_APPS ? byKey : pane.GetWindowRect().TopLeft();
        return pane.PostMessage(WM_CONTEXTMENU, WPARAM(pane.GetSafeHwnd()), PackPoint(place));
    }
    if (key != VK_TAB || view.IsPaneZoomed())
        return false;
    const int count = view.GetPaneFrameCount();
    const int next = (view.GetActivePageData()->Active + (withShift ? count - 1 : 1)) % count;
    return view.ActivateWindowFrame(view.GetPaneFrameAt(next));
}

bool RunPageCode(CPageViewWnd& view, CString& code)
{
    CPaneWnd* const pane = view.GetActivePaneWnd();
    if (!pane || pane->RunKeyText(code))
        return pane != nullptr;
    const int type = code.size() == 3 && code[0] == '*' ? ToInt(code.Mid(1)) - codeOfFirstPaneType + 1 : 0;
    if (type < 1 || view.GetPages().System || !IsModeBuilt(type) || IsModeHidden(type))
        return false;
    return view.GetActivePaneFrame()->OnCmdMsg(PaneCommand::SwitchModeBase + type, CN_COMMAND, nullptr, nullptr);
}
