#include "tests/client/PaneWalk.h"

#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "app/settings/SysParam.h"
#include "frame/modes/MiniWindow.h"
#include "market/StockMgr.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/CommonPages.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/framework/SymbolMenu.h"
#include "platform/bars/ToolBar.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/resources/MenuTemplate.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/DrawnButtons.h"
#include "tests/client/MenuItems.h"
#include "ui/trade/bars/TradeBar.h"

#include <fmt/ranges.h>

namespace {

constexpr const char* ownPage = "[PELM.RCFILE]\\個股分析";

// Commands that end or hide the client, or open a second one.
constexpr UINT notOnWalk[] = {
    FrameCommand::Exit,
    FrameCommand::LogOutButton,
    ManagerCommand::LogOut,
    ManagerCommand::Exit,
    FrameCommand::NewQuoteFrame,
    ViewModeCommand::Mini,
    ViewModeCommand::Hidden,
    FrameCommand::NewTradeFrame,
    FrameCommand::MinimizeFullScreen,
    FrameCommand::CloseFullScreen,
    CMiniWindow::ID_EXIT,
};

// True for commands that restore default fonts: they have no effect when the fonts are the default ones already.
bool IsAboutDefaults(UINT command)
{
    return command == PaneCommand::DefaultFonts || command == CFontSize::ID_FONT_DEFAULT;
}

std::vector<UINT> ListCommands(const CXTPToolBar& bar)
{
    const auto isButton = [&](const CXTPControl& control) {
        const bool isOnTour = bar.GetCommandBars() && dynamic_cast<const CXTPControlPopup*>(&control);
        return !isOnTour && !dynamic_cast<const CXTPControlStatic*>(&control);
    };
    std::vector<UINT> commands;
    for (const auto& control : *bar.GetControls()) {
        if (control->IsVisible() && control->GetID() != 0 && isButton(*control)
            && std::ranges::count(notOnWalk, control->GetID()) == 0)
            commands.push_back(control->GetID());
    }
    return commands;
}

// Returns the kind of a window: its class, that of its parent and that of `top`, for buttons and bars also their
// commands. The walk tries one window of each kind.
CString KindOf(const CWnd& window, const CWnd& top)
{
    const CWnd& parent = *window.GetParent();
    CString kind = fmt::format("{}/{}/{}", typeid(top).name(), typeid(parent).name(), typeid(window).name());
    if (dynamic_cast<const CButton*>(&window))
        kind += fmt::format("/{}", window.GetDlgCtrlID());
    if (const auto* bar = dynamic_cast<const CXTPToolBar*>(&window))
        kind += fmt::format("/{}", fmt::join(ListCommands(*bar), ","));
    return kind;
}

bool IsChecked(const CWnd& window)
{
    const auto* const button = dynamic_cast<const CButton*>(&window);
    return button && button->GetCheck() == BST_CHECKED && button->GetButtonStyle() != BS_AUTOCHECKBOX;
}

// Finds a window below `parent`. Order forms are left out: they have tests of their own, which know what may be pressed
// when.
CWnd* FindBelow(const CWnd& parent, const std::function<bool(const CWnd&)>& fits)
{
    for (const HWND handle : parent.GetChildren()) {
        CWnd* const child = CWnd::FromHandle(handle);
        if (!child || !child->IsWindowVisible() || dynamic_cast<CTradeBar*>(child))
            continue;
        if (fits(*child))
            return child;
        if (CWnd* const found = FindBelow(*child, fits))
            return found;
    }
    return nullptr;
}

}  // namespace

// Prepares the client: some windows that only a user's settings bring, and a few minutes of news, alerts and signals.
CPaneWalk::CPaneWalk()
{
    constexpr const char* minutes = "step 300";
    constexpr const char* moreThanOnePage =
        "2330.TW,2317.TW,2454.TW,2412.TW,2603.TW,2609.TW,1504.TW,0050.TW,0005.HK,030001.TW,TSE.TW,FITXN*1.TF";
    GetSysParam().CustomPage0 = GetSysParam().CustomPage1 = ownPage;
    CommonPages pages;
    pages[0] = {CString("page://") + ownPage, "Common"};
    SaveCommonPages(pages);
    const CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    m_lists = lists.GetLists();
    std::swap(m_lists.front(), m_lists.at(lists.GetDefaultListIdx()));
    m_lists.front().entries = Split(moreThanOnePage, ',');
    PutListsBack();
    CEmbeddedServices::Shared()->Do(minutes);
}

void CPaneWalk::PutListsBack()
{
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    lists.SetLists(m_lists, m_lists.front().id);
    lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
}

void CPaneWalk::WalkWindows(const std::function<void()>& open, const Finder& top)
{
    const auto findTop = [&] { return top ? top() : Doc().GetRootWindow(); };
    const auto findFirst = [&](const std::function<bool(cstr kind, const CWnd&)>& fits) -> CWnd* {
        CWnd* const root = findTop();
        if (!root)
            return nullptr;
        // With `variant`, the page's address, a view counts as new at each address. Panes have none, so that each kind
        // of pane is tried on one page only.
        const bool hasVariants = dynamic_cast<CChildViewWnd*>(root) && typeid(*root) != typeid(CPageViewWnd);
        const CString variant = hasVariants ? GetSubstringBefore(GetPageUrl(), "?") : CString();
        const auto fitsHere = [&](const CWnd& window) { return fits(variant + KindOf(window, *root), window); };
        return fitsHere(*root) ? root : FindBelow(*root, fitsHere);
    };
    const auto isNew = [&](cstr kind, const CWnd&) { return !m_kinds.contains(kind); };
    const auto isNewAndOff = [&](cstr kind, const CWnd& window) { return isNew(kind, window) && !IsChecked(window); };

    PutListsBack();
    open();
    CEmbeddedServices::Shared()->Do("step 20");  // makes some trades, so that monitors have rows
    PumpMessages();
    const CString url = GetPageUrl();
    while (true) {
        // Checked buttons come last: they have no effect until another button of their group was pressed.
        const CWnd* window = findFirst(isNewAndOff);
        window = window ? window : findFirst(isNew);
        if (!window)
            break;
        CString kind;
        findFirst([&](cstr name, const CWnd& other) {
            kind = name;
            return &other == window;
        });
        m_kinds.insert(kind);
        bool isGone = false;  // true: the window can't be opened again, because only an earlier command could do so
        VisitWindow(kind, [&]() -> CWnd* {
            const auto find = [&] { return findFirst([&](cstr other, const CWnd&) { return other == kind; }); };
            CWnd* found = isGone || GetPageUrl() != url ? nullptr : find();
            if (!found && !isGone) {
                open();
                found = find();
                isGone = !found;
            }
            return found;
        });
    }
    const auto bringBack = [&] {
        if (GetPageUrl() != url)
            open();
    };
    for (const UINT command : std::exchange(m_toRepeat, {})) {
        bringBack();
        // Leaves out commands that can't be tried here: ID_ADD_MENU_SYMBOL needs an open menu, and disabled ones need
        // another active pane.
        if (command == ID_ADD_MENU_SYMBOL || !Frame().IsCommandEnabled(command))
            continue;
        Walk(fmt::format("{} {}", url, command), [&] {
            bringBack();
            Client().Command(command);
        });
    }
}

void CPaneWalk::VisitWindow(cstr kind, const Finder& find)
{
    const CWnd* const window = find();
    if (dynamic_cast<const CXTPToolBar*>(window))
        return PressControls(kind, find);
    if (dynamic_cast<const CButton*>(window)) {
        if (window->IsWindowEnabled() && !IsChecked(*window))
            ChooseEachEntry(kind, find, [](const CWnd& found) { Click(found); });
        return;
    }
    RightClickEverywhere(kind, find);
    PressDrawnButtons(kind, find);
    if (dynamic_cast<const CPaneWnd*>(find()) || dynamic_cast<const CChildViewWnd*>(find()))
        PressKeys(kind, find);
}

// Tries the keys, entries of the main menus and buttons of the bars whose commands the window handles itself
void CPaneWalk::PressKeys(cstr kind, const Finder& find)
{
    constexpr UINT IDA_KEYBOARD_ONE = 15;
    CWnd* const first = find();
    std::vector<std::pair<UINT, std::function<void()>>> acts;
    const auto add = [&](UINT command, const std::function<void()>& act) {
        CmdHandlerInfo handler;
        if (first && first->OnCmdMsg(command, 0, nullptr, &handler) && handler.target == first)
            acts.emplace_back(command, act);
    };
    const auto keys = LoadAcceleratorTemplate(IDA_KEYBOARD_ONE).value();
    for (const AcceleratorTemplate& key : keys)
        add(key.command,
            [key] { PressKey(key.key, (key.control ? WithControl : NoKey) | (key.alt ? WithAlt : NoKey)); });
    const auto addCommand = [&](UINT command) { add(command, [this, command] { Client().Command(command); }); };
    for (const MenuItem& item : CollectMenuItems(Frame())) {
        if (!item.checked)
            addCommand(item.id);
    }
    for (const CVELToolBar* bar : Frame().GetBars().GetToolBars()) {
        for (const auto& control : *bar->GetControls()) {  // includes the buttons of hidden bars
            if (std::ranges::count(notOnWalk, control->GetID()) == 0)
                addCommand(control->GetID());
        }
    }

    for (const auto& [command, act] : acts) {
        CWnd* const window = find();
        if (!window)
            return;
        if (auto* const pane = dynamic_cast<CPaneWnd*>(window))
            pane->ActivateFrame();
        window->SetFocus();
        PumpMessages();
        CmdHandlerInfo handler;
        if (Frame().OnCmdMsg(command, 0, nullptr, &handler) && handler.target == window
            && Frame().IsCommandEnabled(command) && IsNew(command, Frame()))
            IsAboutDefaults(command) ? Visit(kind, act) : Try(fmt::format("{}/{}", kind, command), *window, act);
    }
}

void CPaneWalk::PressControls(cstr bar, const Finder& find)
{
    const auto findControl = [](const CWnd* found, UINT command) {
        const auto* const toolBar = dynamic_cast<const CXTPToolBar*>(found);
        return toolBar ? toolBar->GetControls()->FindControl(command) : nullptr;
    };
    const auto* const first = dynamic_cast<const CXTPToolBar*>(find());
    for (const UINT command : first ? ListCommands(*first) : std::vector<UINT>()) {
        CWnd* const window = find();
        const CXTPControl* const control = findControl(window, command);
        if (control && control->GetEnabled() && window->GetClientRect().PtInRect(control->GetRect().CenterPoint())
            && IsNew(command, *static_cast<CXTPToolBar*>(window)->GetSite()))
            ChooseEachEntry(fmt::format("{}/{}", bar, command), find, [&](const CWnd& found) {
                if (const CXTPControl* const now = findControl(&found, command))
                    Click(found, now->GetRect().CenterPoint());
            });
    }
}

void CPaneWalk::RightClickEverywhere(cstr kind, const Finder& find)
{
    constexpr int columns = 3, rows = 4;
    constexpr CPoint inTitle{4, 4};
    for (int place = -1; place < columns * rows; ++place) {
        const auto pointIn = [&](const CWnd& window) {
            const CRect area = window.GetClientRect();
            if (place < 0)
                return inTitle;
            return CPoint(area.Width() * (2 * (place % columns) + 1) / (2 * columns),
                          area.Height() * (2 * (place / columns) + 1) / (2 * rows));
        };
        CWnd* const window = find();
        if (!window)
            return;
        if (window->ChildWindowFromPoint(pointIn(*window)) != window)
            continue;
        if (const CString menu = ReadMenu(*window, pointIn(*window));
            !menu.empty() && m_menus.insert(kind + menu).second)
            ChooseEachEntry(kind, find, [&](const CWnd& found) { RightClick(found, pointIn(found)); });
    }
}

void CPaneWalk::PressDrawnButtons(cstr kind, const Finder& find)
{
    const CWnd* const window = find();
    for (const TOOLINFO& button : window ? FindDrawnButtons(*window) : std::vector<TOOLINFO>())
        ChooseEachEntry(fmt::format("{}/{}", kind, button.lpszText), find,
                        [&](const CWnd& found) { Click(found, button.rect.CenterPoint()); });
}

void CPaneWalk::OnModal(CWnd& window)
{
    if (m_command && !IsMessageBox(window))
        m_toRepeat.insert(std::exchange(m_command, 0));
    CDialogWalk::OnModal(window);
}

bool CPaneWalk::Wants(const MenuItem& entry, CWnd& owner)
{
    const bool isWanted = std::ranges::count(notOnWalk, entry.id) == 0 && IsNew(entry.id, owner);
    if (isWanted)
        m_command = &owner == &Frame() && !CWnd::GetInnermostModal() ? entry.id : 0;
    return isWanted;
}

// True when this command is new to the class that handles it. From which window it was chosen makes no difference.
bool CPaneWalk::IsNew(UINT command, CWnd& owner)
{
    CmdHandlerInfo handler;
    return !owner.OnCmdMsg(command, 0, nullptr, &handler) || !handler.target
           || m_commands.emplace(typeid(*handler.target), command).second;
}
