// Every pane's own commands, each chosen once: the menus of a right click, and the buttons. The lists come from the
// menus as they open, and from the windows as they stand there.
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageFile.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"
#include "panes/tick/TickPaneWnd.h"
#include "platform/bars/ToolBar.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/resources/MenuTemplate.h"
#include "tests/client/BuiltInPages.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"

#include <typeindex>

namespace {

constexpr const char* trendPage = "page://[PELM.RCFILE]\\個股分析?2330.TW;PaneTab,0";

// One of each kind that has views of its own.
constexpr const char* symbols[] = {"2330.TW",  "0050.TW", "TSE.TW",  "FITXN*1.TF",
                                   "BLOCK.TF", "0005.HK", "7801.TE", "SIRQ.TW"};

// These end or hide the client, or open a second one.
constexpr UINT notOnWalk[] = {
    FrameCommand::Exit,          FrameCommand::LogOutButton, ManagerCommand::LogOut,  ManagerCommand::Exit,
    FrameCommand::NewQuoteFrame, ViewModeCommand::Mini,      ViewModeCommand::Hidden, FrameCommand::NewTradeFrame,
};

// Windows of one class in the same surroundings are one kind; of buttons, each command.
CString KindOf(const CWnd& window)
{
    const CWnd& parent = *window.GetParent();
    CString kind = CString(typeid(parent).name()) + "/" + typeid(window).name();
    if (dynamic_cast<const CButton*>(&window))
        kind += fmt::format("/{}", window.GetDlgCtrlID());
    return kind;
}

bool IsChecked(const CWnd& window)
{
    const auto* const button = dynamic_cast<const CButton*>(&window);
    return button && button->GetCheck() == BST_CHECKED && button->GetButtonStyle() != BS_AUTOCHECKBOX;
}

CWnd* FindBelow(const CWnd& parent, const std::function<bool(const CWnd&)>& fits)
{
    for (const HWND handle : parent.GetChildren()) {
        CWnd* const child = CWnd::FromHandle(handle);
        if (!child || !child->IsWindowVisible())
            continue;
        if (fits(*child))
            return child;
        if (CWnd* const found = FindBelow(*child, fits))
            return found;
    }
    return nullptr;
}

class CPaneWalk : public CTour {
public:
    // Chooses what no earlier stop had, in the window `root` and those below it, else in the page. `open` also brings
    // back what a command has closed or changed.
    void Walk(const std::function<void()>& open, const std::function<CWnd*()>& root = {})
    {
        const auto findFirst = [&](const std::function<bool(const CWnd&)>& fits) -> CWnd* {
            const CWnd* const top = root ? root() : Doc().GetRootWindow();
            return top ? FindBelow(*top, fits) : nullptr;
        };
        open();
        const CString url = GetPageUrl();
        const auto isNew = [&](const CWnd& window) { return !m_kinds.contains(KindOf(window)); };
        const auto isNewAndOff = [&](const CWnd& window) { return isNew(window) && !IsChecked(window); };
        while (true) {
            // What is on already comes last: another choice of its group has switched it off by then.
            const CWnd* window = findFirst(isNewAndOff);
            window = window ? window : findFirst(isNew);
            if (!window)
                return;
            const CString kind = KindOf(*window);
            m_kinds.insert(kind);
            const auto prepare = [&]() -> CWnd* {
                const auto find = [&] { return findFirst([&](const CWnd& other) { return KindOf(other) == kind; }); };
                if (GetPageUrl() == url) {
                    if (CWnd* const found = find())
                        return found;
                }
                open();
                return find();
            };
            if (dynamic_cast<const CButton*>(window))
                PressButton(kind, prepare);
            else if (auto* bar = dynamic_cast<const CXTPToolBar*>(window))
                PressControls(kind, *bar, prepare);
            else
                RightClickEverywhere(kind, prepare);
            if (dynamic_cast<const CPaneWnd*>(prepare()))
                PressKeys(kind, prepare);
        }
    }

protected:
    void OnModal(CWnd& window) override
    {
        for (const int answer : {IDYES, IDOK}) {
            if (FindPaintedText(window, "?") && window.GetDlgItem(answer))
                return static_cast<void>(window.SendMessage(WM_COMMAND, answer));
        }
        CTour::OnModal(window);
    }

    // What one class does by one command is the same from wherever it is chosen.
    bool Wants(const MenuItem& entry, CWnd& owner) override
    {
        CmdHandlerInfo handler;
        return std::ranges::count(notOnWalk, entry.id) == 0
               && (!owner.OnCmdMsg(entry.id, 0, nullptr, &handler) || !handler.target
                   || m_commands.emplace(typeid(*handler.target), entry.id).second);
    }

private:
    // Those that the pane takes itself
    void PressKeys(cstr kind, const std::function<CWnd*()>& prepare)
    {
        constexpr UINT IDA_KEYBOARD_ONE = 15;
        const std::vector<AcceleratorTemplate> keys = LoadAcceleratorTemplate(IDA_KEYBOARD_ONE).value();
        for (const AcceleratorTemplate& key : keys) {
            auto* const pane = dynamic_cast<CPaneWnd*>(prepare());
            if (!pane)
                return;
            pane->ActivateFrame();
            pane->SetFocus();
            PumpMessages();
            CmdHandlerInfo handler;
            if (Frame().OnCmdMsg(key.command, 0, nullptr, &handler) && handler.target == pane
                && Frame().IsCommandEnabled(key.command))
                Try(fmt::format("{}/key {} for {}", kind, key.key, key.command), *pane,
                    [&] { PressKey(key.key, (key.control ? WithControl : 0) | (key.alt ? WithAlt : 0)); });
        }
    }

    void PressButton(cstr kind, const std::function<CWnd*()>& prepare)
    {
        const CWnd* const button = prepare();
        if (button && button->IsWindowEnabled() && !IsChecked(*button))
            ChooseEachEntry(kind, prepare, [](const CWnd& found) { Click(found); });
    }

    void PressControls(cstr kind, const CXTPToolBar& bar, const std::function<CWnd*()>& prepare)
    {
        std::vector<UINT> commands;
        for (const auto& control : *bar.GetControls()) {
            if (control->IsVisible() && control->GetEnabled())
                commands.push_back(control->GetID());
        }
        for (const UINT command : commands)
            ChooseEachEntry(fmt::format("{}/{}", kind, command), prepare, [command](const CWnd& found) {
                if (const CXTPControl* control =
                        static_cast<const CXTPToolBar&>(found).GetControls()->FindControl(command))
                    Click(found, control->GetRect().CenterPoint());
            });
    }

    void RightClickEverywhere(cstr kind, const std::function<CWnd*()>& prepare)
    {
        constexpr int columns = 3, rows = 4;
        for (int place = 0; place < columns * rows; ++place) {
            const auto pointIn = [&](const CWnd& window) {
                const CRect area = window.GetClientRect();
                return CPoint(area.Width() * (2 * (place % columns) + 1) / (2 * columns),
                              area.Height() * (2 * (place / columns) + 1) / (2 * rows));
            };
            CWnd* const window = prepare();
            if (!window)
                return;
            if (window->ChildWindowFromPoint(pointIn(*window)) != window)
                continue;
            if (const CString menu = ReadMenu(*window, pointIn(*window));
                !menu.empty() && m_menus.insert(kind + menu).second)
                ChooseEachEntry(kind, prepare, [&](const CWnd& found) { RightClick(found, pointIn(found)); });
        }
    }

    std::set<CString> m_kinds;
    std::set<CString> m_menus;
    std::set<std::pair<std::type_index, UINT>> m_commands;
};

}  // namespace

TEST_CASE_FIXTURE(CPaneWalk, "walk of windows: every command of every window type does something" * doctest::skip())
{
    OpenPage(trendPage);
    Client().Command(FrameCommand::CopyToNewPage);
    const auto frame = [&] { return dynamic_cast<CPageViewWnd&>(*Doc().GetRootWindow()).GetActivePaneFrame(); };
    const Path file = DataFolder() / "walk.velp";
    for (int mode = PaneMode::Unassigned + 1; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode) || !IsModeBuilt(mode))
            continue;
        CHECK(frame()->SwitchMode(mode));
        REQUIRE(SavePageFile(file, *Doc().GetMultiPageData()));
        const std::string content = *ReadFile(file);
        Walk([&] {
            REQUIRE(Frame().ExecuteCommandString(trendPage, 0));
            REQUIRE(WriteFileAtomically(file, content));
            OpenPage("page://" + file.string(), Wanted::Nothing);
        });
    }
}

TEST_CASE_FIXTURE(CPaneWalk, "walk of ticks: every command of every tick view does something" * doctest::skip())
{
    std::set<int> seen;
    for (const char* symbol : symbols) {
        const CStaticKey key(symbol);
        for (const int kind : GetMenuConfig().GetTickModeList(key.GetSymbolType(), key.GetSubType())) {
            if (!DoesTickViewSupport(kind, key) || !seen.insert(kind).second)
                continue;
            CTickModeData settings;
            settings.m_htType = 1;
            settings.m_layout = TickLayout::Single;
            settings.m_subchart = kind;
            settings.SetSymbol(symbol, TRUE);
            Walk([&] {
                OpenPage(trendPage);
                FindShown<CTickPaneWnd>(Frame()).at(0)->ApplyModeData(&settings);
                PumpMessages();
            });
        }
    }
}

TEST_CASE_FIXTURE(CPaneWalk, "walk of pages: every command of every page view does something" * doctest::skip())
{
    for (cstr url : ListBuiltInPages())
        Walk([&] { OpenPage(url, Wanted::Nothing); });
}
