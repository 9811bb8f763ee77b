// Every dialog that a command of the client opens, with every button in it.
#include "tests/client/DialogWalk.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/commands/ViewModeCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "pages/model/PageFile.h"
#include "pages/view/VelDoc.h"
#include "platform/controls/Button.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "tests/client/MenuItems.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/panes/TradePane.h"
#include "trade/frame/views/VeltView.h"
#include "trade/messages/ReportOptions.h"
#include "trade/options/OptionPaneWnd.h"
#include "trade/quickorder/QuickTradeDlg4.h"

namespace {

// Commands that end or hide the client, or open a second one.
constexpr UINT notOnWalk[] = {FrameCommand::Exit,         FrameCommand::LogOutButton,  ManagerCommand::LogOut,
                              ManagerCommand::Exit,       FrameCommand::NewQuoteFrame, ViewModeCommand::Mini,
                              ViewModeCommand::Hidden,    FrameCommand::StandardMenu,  FrameCommand::SimpleMenu,
                              FrameCommand::NewTradeFrame};

// True while a trade view waits for the broker: its button is grey until then.
bool IsQueryRunning(const CWnd& parent)
{
    return std::ranges::any_of(FindShown<CButton>(parent), [](const CButton* button) {
        return !button->IsWindowEnabled() && button->GetWindowText() == TranslateText("查詢");
    });
}

class CMenuWalk : public CDialogWalk {
public:
    void SkipMenus()
    {
        for (const MenuItem& item : CollectMenuItems(Frame()))
            m_visited.insert(NameOf(item));
    }

    // Chooses every menu entry, also those that others have enabled. `show` opens the page again to which the menus
    // belong.
    void WalkMenus(const std::function<void()>& show = [] {})
    {
        show();
        while (const std::optional<MenuItem> item = FindNew()) {
            m_visited.insert(NameOf(*item));
            Walk(StripMnemonics(item->text), [&] { Client().Command(item->id); });
            LogInAgain();
            show();
        }
    }

    void LogInAgain()
    {
        CHECK(PumpUntil([] { return IsSessionLive() || !IsLoggedIn(); }));
        if (!IsLoggedIn())  // changing some settings logs the user out
            Walk("login", [&] { Client().Command(ManagerCommand::LogIn); });
    }

    // Chooses every entry in the menu of the program's icon in the desktop's tray
    void WalkTray()
    {
        constexpr UINT IDM_TRAY = 2000;
        ChooseEachEntry(
            "tray", [this] { return &Frame(); },
            [](CWnd&) { CMenu::LoadPopup(IDM_TRAY).TrackPopupMenu(TPM_RIGHTBUTTON, 0, 0, CFrameMgr::Get()); });
    }

protected:
    bool Wants(const MenuItem& entry, CWnd& owner) override
    {
        return std::ranges::count(notOnWalk, entry.id) == 0 && CDialogWalk::Wants(entry, owner);
    }

private:
    // Returns the name of a menu entry, without the number that pages get in the list of recent ones
    static CString NameOf(const MenuItem& item)
    {
        const CString text = StripMnemonics(item.text), name = WithoutDigits(text);
        return name == text ? CString(fmt::format("{} {}", item.id, name)) : name;
    }

    // Returns the next entry that was not chosen yet. Checked entries come last: they have no effect until another
    // entry of their group was chosen.
    std::optional<MenuItem> FindNew()
    {
        std::vector<MenuItem> items = CollectMenuItems(Frame());
        std::ranges::stable_partition(items, [](const MenuItem& item) { return !item.checked; });
        const auto isNew = [this](const MenuItem& item) {
            const bool isPage = item.id >= FrameCommand::FirstConfigured && item.id <= FrameCommand::LastConfigured;
            const bool isInUse = item.checked && item.id >= ManagerCommand::FirstLoginId;
            return item.enabled && !isPage && !isInUse && std::ranges::count(notOnWalk, item.id) == 0
                   && !m_visited.contains(NameOf(item));
        };
        const auto found = std::ranges::find_if(items, isNew);
        return found != items.end() ? std::optional(*found) : std::nullopt;
    }

    std::set<CString> m_visited;
};

}  // namespace

TEST_CASE_FIXTURE(CMenuWalk,
                  "walk of dialogs: every button of every dialog in the menus does something" * doctest::skip())
{
    const Path file = GetConfig().GetUserPageFolder() / "mine.velp";
    Client().Command(FrameCommand::CopyToNewPage);
    // adds a second tab, without which the commands for page tabs do nothing
    Client().Command(PageCommand::InsertBlankTab);
    REQUIRE(SavePageFile(file, *Doc().GetMultiPageData()));
    const CString url = "page://" + file.string();
    WalkMenus([&, page = *ReadFile(file)] {
        CHECK(WriteFileAtomically(file, page));  // writes the page's file again, which a dialog may have deleted
        if (GetPageUrl() != url)
            CHECK(Frame().ExecuteCommandString(url, 0));
    });
    WalkTray();
}

TEST_CASE_FIXTURE(CMenuWalk,
                  "walk of trade: every button and menu of every trade view does something" * doctest::skip())
{
    BuyShares();

    SkipMenus();
    WalkMenus([&] { Client().Command(TradeCommand::ShowTradeWorkspace); });
    ReportOptions options = ReportOptions::Get();
    options.usesCentre = true;
    options.Store();
    for (const UINT command : {TradeCommand::OpenBook, TradeCommand::OpenOrderFolder, TradeCommand::OpenMessageCentre})
        Walk(LoadString(command), [&] { Client().Command(command); });
    Client().Command(TradeCommand::OpenQuickTrade);
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (!dynamic_cast<CQuickTradeDlg4*>(CWnd::FromHandle(handle)))
            continue;
        // The walk does not find buttons in the caption of the mini trade window by itself.
        for (const UINT button : {CQuickTradeDlg4::ID_SETTINGS, CQuickTradeDlg4::ID_HELP_TEXT})
            Walk(fmt::format("ladder {}", button), [&] { SendMessage(handle, WM_COMMAND, button); });
    }
    PressBars("trade groups", [&] { return &Frame().GetTradeDesk()->GetTradeWorkView(); });
    const auto show = [&](int group, int tab) -> CWnd* {
        LogInAgain();
        Client().Command(TradeCommand::ShowTradeWorkspace);
        CVeltView& view = Frame().GetTradeDesk()->GetTradeWorkView();
        const bool isShown = view.SwitchGroup(group, tab);
        std::ignore = PumpUntil([&] { return !IsQueryRunning(view); });
        return isShown ? view.GetActiveView() : nullptr;
    };
    for (int group = 0; group <= GroupKind::Last; ++group) {
        if (!show(group, 0))
            continue;
        CVeltView& view = Frame().GetTradeDesk()->GetTradeWorkView();
        const int tabs = view.GetMainTab()->GetItemCount();
        for (int tab = 0; tab < tabs; ++tab) {
            show(group, tab);
            const CString name = fmt::format("trade {} {}", group, view.GetTabCaption(tab));
            WalkView(name, [&] { return show(group, tab); });
        }
    }

    WalkView("option table", [&]() -> CWnd* {
        LogInAgain();
        if (FindShown<COptionPaneWnd>(Frame()).empty())
            CHECK(Frame().ExecuteCommandString("page://[PELM.RCFILE]\\台指選擇權報價", 0));
        const std::vector<COptionPaneWnd*> tables = FindShown<COptionPaneWnd>(Frame());
        return tables.empty() ? nullptr : tables[0];
    });

    REQUIRE(Frame().ExecuteCommandString("page://[PELM.RCFILE]\\個股分析?2330.TW", 0));
    for (const char* wizard : {"多面向策略精靈", "多面向策略快選"}) {
        CWnd* const tiles = show(GroupKind::Strategies, 4);
        REQUIRE(tiles);
        Walk(wizard, [&] { CHECK(ClickText(*tiles, wizard)); });
    }

    if (FindShown<CTradePane>(Frame()).size() < 2)
        Client().Command(TradeCommand::ToggleReportBar);
    const auto countBars = [&] { return std::ssize(FindShown<CTradePane>(Frame())); };
    for (int bar = 0; bar < countBars(); ++bar) {
        WalkView(fmt::format("trade bar {}", bar), [&]() -> CWnd* {
            LogInAgain();
            std::ignore = PumpUntil([&] { return !IsQueryRunning(Frame()); });
            return bar < countBars() ? FindShown<CTradePane>(Frame()).at(bar) : nullptr;
        });
    }
}
