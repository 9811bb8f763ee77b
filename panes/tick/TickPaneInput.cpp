// CTickPaneWnd: keys, menus and commands.
#include "panes/tick/TickPaneWnd.h"

#include "app/PageFunctions.h"
#include "modules/common/Messages.h"
#include "panekit/tools/ToolTypes.h"
#include "panes/tick/TickCodes.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickTitleWnd.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDM_TICK_PANE = 7510;
constexpr UINT IDS_KIND_NOT_OFFERED = 42069;  // 本商品不支援此相關資訊！
constexpr UINT IDS_UNSUITED_SYMBOL = 35082;   // 此商品不適用這項內容

// A range of codes, each for one kind of view. The user types them after "/" or "*", depending on the keyboard type.
struct KindCodes {
    // Both ends of the range belong to it, and the kinds count up from firstKind along with the
    // codes.
    int firstCode;
    int lastCode;
    int firstKind;
};
constexpr KindCodes KIND_CODES[] = {{41, 70, 1}, {72, 76, 31}, {78, 78, 49}, {80, 81, 36}, {82, 87, 39}, {98, 98, 50}};

// Returns the TickKind that a typed code stands for; 0: none.
int KindOfCode(int number)
{
    for (const KindCodes& codes : KIND_CODES) {
        if (codes.firstCode <= number && number <= codes.lastCode)
            return codes.firstKind + number - codes.firstCode;
    }
    return 0;
}

}  // namespace

// Sees mouse clicks before the child windows get them, which is how the pane learns which view was
// clicked. The message then goes on to the base class as usual.
BOOL CTickPaneWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN) {
        const CWnd* clicked = FromHandle(message->hwnd);
        for (const CTickChildWnd* view : m_shownViews) {
            // IsChild also finds deeper descendants, so a click on a control inside a view counts
            // as a click on that view.
            if (view == clicked || view->IsChild(clicked)) {
                m_clickedKind = view->GetKind();
                // The pane takes the focus itself and hands keys on through GetKeyView.
                SetFocus();
            }
        }
        // Starts the waiting time anew, so that the tab does not turn away just after a click.
        // This holds for clicks on the title and the tabs too.
        StartRotation();
    }
    return CSymbolPaneWnd::PreTranslateMessage(message);
}

// Offers a command to the pane first, then to the shown views until one handles it. Other
// notifications do not reach the views from here. The walk uses a copy, because a command may show
// or hide views.
BOOL CTickPaneWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if (CSymbolPaneWnd::OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    const bool isCommand = code == CN_COMMAND || code == CN_UPDATE_COMMAND_UI;
    return isCommand && std::ranges::any_of(std::vector(m_shownViews), [&](CTickChildWnd* view) {
               return view->OnCmdMsg(id, code, extra, handlerInfo);
           });
}

// The view that was clicked last; without one, the view in the tabbed region.
CTickChildWnd* CTickPaneWnd::GetFocusedView() const
{
    CTickChildWnd* clicked = GetShownView(m_clickedKind);
    return clicked ? clicked : GetShownView(GetShownKind());
}

// A chart with an inspected place gets the keys even if another view was clicked last; otherwise
// the focused view gets them.
CToolPaneBase* CTickPaneWnd::GetKeyView() const
{
    CToolPaneBase* chart = GetToolChild();
    return chart && chart->GetInspectedPlace() ? chart : GetFocusedView();
}

// Scrolls the focused view, not the one under the pointer, by three lines for each message. Only
// the sign of delta counts, not its size.
BOOL CTickPaneWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screenPoint*/)
{
    constexpr int ROWS = 3;
    const CTickChildWnd* view = GetFocusedView();
    for (int row = 0; view && row < ROWS; ++row)
        view->SendMessage(WM_VSCROLL, delta > 0 ? SB_LINEUP : SB_LINEDOWN);
    return TRUE;
}

void CTickPaneWnd::OnKeyDown(UINT key)
{
    StartRotation();
    // The zeros are not used: OnOtherKeyMessage takes the real parameters from the current
    // message.
    if (!HandleContentKey(key))
        OnOtherKeyMessage(0, 0);
}

// Serves key down, key up and character messages alike, and sends the current one unchanged to the
// view that has the keys. Without such a view the result is 0.
LRESULT CTickPaneWnd::OnOtherKeyMessage(WPARAM, LPARAM)
{
    const MSG message = *GetCurrentMessage();
    const CToolPaneBase* view = GetKeyView();
    return view ? view->SendMessage(message.message, message.wParam, message.lParam) : 0;
}

// Returns true if the key was used here; OnKeyDown passes the others to a view.
bool CTickPaneWnd::HandleContentKey(UINT key)
{
    if (key == VK_UP && GetKeyState(VK_CONTROL) < 0) {
        // Flips between the saved layout and the override. ChooseKinds must follow, because the
        // set of fixed kinds changes with the effective layout, and then ShowViews adds the views
        // that are now missing.
        GetTickSettings().m_isLayoutOverridden ^= true;
        ChooseKinds();
        ShowViews();
    } else if (key == (HasPadKeys() ? VK_MULTIPLY : VK_SPACE)) {
        StepKind(1);
    } else if (key == VK_BACK && !HasPadKeys()) {
        StepKind(-1);
    } else {
        return false;
    }
    return true;
}

// Matches the character that belongs to the forward key in HandleContentKey, so the two must be
// changed together.
BOOL CTickPaneWnd::WantsToolKeys(MSG* message)
{
    return message->message == WM_CHAR && message->wParam == (HasPadKeys() ? '*' : ' ');
}

// Escape closes the inspector.
int CTickPaneWnd::OnSyncCommand(int key)
{
    const CToolPaneBase* chart = GetToolChild();
    // Without a chart, or with the pointer chosen already, there is nothing to close, and FALSE
    // reports Escape as unused.
    if (key != VK_ESCAPE || !chart || chart->GetCurrentToolID() == Tool::Pointer)
        return FALSE;
    // Ends a drag or mouse capture in the chart before the tool changes under it.
    chart->SendMessage(WM_CANCELMODE);
    HandleMenuCommand(ID_TOOL_FIRST + Tool::Pointer, nullptr);
    return TRUE;
}

// End and Home have their own meaning only with pad keys. passOn becomes FALSE only when the key
// is used here; otherwise the base class decides.
BOOL CTickPaneWnd::RunKeyCode(UINT key, BOOL& passOn)
{
    if (!HasPadKeys())
        return CSymbolPaneWnd::RunKeyCode(key, passOn);
    switch (key) {
    case VK_END:
        // The End key shows trial matches. If the symbol has none, it goes to the end of the symbol list.
        if (!IsKindOffered(TickKind::TrialMatches))
            return CSymbolPaneWnd::RunKeyCode(key, passOn);
        RunCode(TickCode::TrialMatches);
        break;
    case VK_HOME: RunCode(TickCode::Analysis); break;
    default: return CSymbolPaneWnd::RunKeyCode(key, passOn);
    }
    passOn = FALSE;
    return TRUE;
}

BOOL CTickPaneWnd::RunKeyText(CString& code)
{
    return RunCode(NumberOfTickCode(code));
}

// Returns whether the code is known, not whether something was opened. A kind that is not offered
// still gives true, after a message.
bool CTickPaneWnd::RunCode(int code)
{
    switch (code) {
    case TickCode::Pointer: HandleMenuCommand(ID_TOOL_FIRST + Tool::Pointer, nullptr); return true;
    case TickCode::Inspector: HandleMenuCommand(ID_TOOL_FIRST + Tool::Inspector, nullptr); return true;
    case TickCode::VendorModule: OpenVendorModule(); return true;
    case TickCode::Analysis:
        // The command is posted, so it runs after the handling of the key has returned. Without a
        // symbol with valid quotes the code does nothing but still counts as used.
        if (m_symbol && m_symbol->IsQuoteValid())
            PostMessage(WM_COMMAND, PaneCommand::OpenTechnicalPage);
        return true;
    }
    const int kind = KindOfCode(code);
    if (IsKindOffered(kind))
        ShowContentKind(kind);
    else if (kind != 0 && !GetShownView(kind))
        ShowMessageBoxById(this, IDS_KIND_NOT_OFFERED);
    return kind != 0;
}

void CTickPaneWnd::OpenVendorModule()
{
    if (m_symbol && IsSpecialSubType16(m_symbol->GetSymbolType(), m_symbol->GetSubType()))
        OpenLink(PageFunction::Address, "module://16?" + m_symbol->GetID() + ";SetSymbolToDoc");
    else
        ShowMessageBoxById(this, IDS_UNSUITED_SYMBOL);
}

void CTickPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    ShowPaneMenu(screenPoint);
}

void CTickPaneWnd::ShowPaneMenu(CPoint screenPoint)
{
    CMenu menu = CMenu::LoadPopup(IDM_TICK_PANE);
    // The Chart item marks the submenu that is to be filled, so the menu resource must contain it.
    CMenu& kinds = *menu.FindMenuHolding(TickCommand::KindBase + int{TickKind::Chart});
    kinds.CreatePopupMenu();
    for (const int kind : GetOfferedKinds())
        kinds.AppendMenu(MF_STRING, TickCommand::KindBase + kind, GetTickKindCaption(kind));
    ShowContextMenu(menu, screenPoint);
}

void CTickPaneWnd::OnTabChosen()
{
    ShowContentKind(m_tabs.TabToKind(m_tabs.GetCurSel()));
}

void CTickPaneWnd::OnToggleRotation()
{
    // Must change before StartRotation, which reads it to set or stop the timer.
    GetTickSettings().m_rotate ^= true;
    StartRotation();
    MarkPageModified(Modified::Settings);
}

void CTickPaneWnd::OnKind(UINT command)
{
    ShowContentKind(static_cast<int>(command - TickCommand::KindBase));
}

void CTickPaneWnd::OnUpdateKind(CCmdUI* item)
{
    const int kind = static_cast<int>(item->m_nID - TickCommand::KindBase);
    item->Enable(IsKindOffered(kind));
    item->SetRadio(kind == GetShownKind());
}

void CTickPaneWnd::OnToggleTitle()
{
    GetTickSettings().m_showTitle ^= true;
    // The title reloads before the layout, which asks it for its height.
    m_title->Reload();
    LayoutRegions();
    MarkPageModified(Modified::Settings);
}

void CTickPaneWnd::OnUpdateTitle(CCmdUI* item)
{
    item->SetCheck(GetTickSettings().m_showTitle);
}
