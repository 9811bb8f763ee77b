// What commands of panes do to the user's data, and where they lead.
#include "app/commands/PaneCommands.h"
#include "app/StockMgrUtil.h"
#include "market/StockMgr.h"
#include "modules/lists/SymbolListMgr.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"

TEST_CASE("panes add to the user's lists and take from them, and the file says so")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const CListID mine(ListType::User, "mine");
    REQUIRE(lists.AddSymbolList(mine.GetID(), "Mine", "2330.TW,2317.TW,2454.TW"));
    lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
    const auto stored = [&] {
        lists.UpdateVELSymbolList();
        return lists.GetSymbolListIDs(mine.GetID());
    };
    const auto confirm = [&](UINT command) {
        WhenModal([](CWnd& dialog) { dialog.SendMessage(WM_COMMAND, dialog.GetDlgItem(IDYES) ? IDYES : IDOK); });
        client.Command(command);
    };

    client.Frame().ShowListInActiveView(mine);
    CQuotePaneWnd& table = *FindShown<CQuotePaneWnd>(client.Frame()).at(0);
    REQUIRE(ClickText(table, "鴻海"));
    confirm(CQuotePaneWnd::ID_DELETE_SYMBOL);
    CHECK(stored() == "2330.TW,2454.TW");

    constexpr std::pair<const char*, SymbolPage> pages[] = {{"2603.TW", SymbolPage::Trend},
                                                            {"2609.TW", SymbolPage::Technical}};
    for (const auto& [symbol, page] : pages) {
        REQUIRE(client.Frame().OpenSymbolPage(fmt::format("{}|{}", symbol, mine.ToString()), page));
        confirm(PaneCommand::AddToListByKey);
    }
    CHECK(stored() == "2330.TW,2454.TW,2603.TW,2609.TW");
}

TEST_CASE("the keys for trend and technical page open those of the symbol, from each kind of page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto url = [&] { return client.Frame().GetWorkspaces().GetActiveDoc()->GetPageUrl().GetUrl(); };
    for (const char* page : {"page://[PELM.RCFILE]\\個股分析?2603.TW;PaneTab,0", "module://7?2603.TW"}) {
        INFO(CString(page));
        for (const auto& [key, tab] : {std::pair(VK_F7, "PaneTab,0"), std::pair(VK_F8, "PaneTab,1")}) {
            REQUIRE(client.Frame().ExecuteCommandString(page, 0));
            client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow()->SetFocus();
            PressKey(key);
            CHECK(url().ends_with(tab));
        }
    }
}
