/*
 * Drives the modal sheet of the system parameters in a running client and checks what is stored
 * when OK is pressed. The helpers open the sheet, show a page, click a painted label and answer
 * message boxes; each handler for a modal window has to be registered before the action that opens
 * the window. The tests compare settings inside one client, or across two clients that use the
 * same fresh data folder one after the other, which amounts to a restart.
 */
#include "app/StockMgrUtil.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/lists/SymbolTableMgr.h"
#include "pages/view/VelDoc.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

// The values serve as page indexes of the sheet and as the number in the picture's name: Markets
// gives "system-parameters-2".
enum Page { General, Advanced, Markets };
constexpr int IDC_EXCHANGES = 26090, IDC_DOWN = 1103, IDC_FONT_SIZE = 26139, IDC_MINI_QUOTE_KEY = 26142;

// Command sends its message and comes back only when the sheet has ended, so `act` must be
// registered first and has to close the sheet itself.
void InSheet(const CTestClient& client, std::function<void(CPropertySheet&)> act)
{
    WhenModal([&](CWnd& sheet) { act(static_cast<CPropertySheet&>(sheet)); });
    client.Command(FrameCommand::SystemParameters);
}

CPropertyPage& Show(CPropertySheet& sheet, Page page)
{
    REQUIRE(sheet.SetActivePage(page));
    KeepPicture(sheet, fmt::format("system-parameters-{}", static_cast<int>(page)));
    return *sheet.GetActivePage();
}

// Clicks the first painted text that begins with `start`, so a label's opening words are enough.
// Without a match, FAIL ends the test.
void Choose(CWnd& page, cstr start)
{
    for (const PaintedText& shown : GetPaintedTexts(page)) {
        if (CString(shown.text).starts_with(start))
            return Click(page, shown.rect.CenterPoint());
    }
    FAIL(start);
}

// Because the message is sent, not posted, a box that refuses the input opens and is answered
// within this call. ExpectMessage therefore has to come before it.
void PressOk(CWnd& sheet)
{
    sheet.SendMessage(WM_COMMAND, IDOK);
}

void ExpectMessage(cstr text, int answer = IDOK)
{
    WhenModal([=](CWnd& box) {
        CHECK(ShowsText(box, text));
        box.SendMessage(WM_COMMAND, answer);
    });
}

}  // namespace

TEST_CASE("system parameters take effect at once and hold after a restart")
{
    const CFreshDataFolder data;
    // Declared outside the block, because the first client must be gone before the second one
    // starts.
    CString homeTitle;
    {
        const CTestClient client;
        client.Enter("2330");
        homeTitle = client.Frame().GetWorkspaces().GetActiveDoc()->GetTitle();
        InSheet(client, [](CPropertySheet& sheet) {
            Show(sheet, General).GetDlgItemAs<CComboBox>(IDC_FONT_SIZE)->SelectString(-1, "20");
            Choose(Show(sheet, Advanced), "自動重新排序");
            Choose(Show(sheet, Advanced), "使用目前的頁面");

            CPropertyPage& markets = Show(sheet, Markets);
            Choose(markets, "使用者自定");
            // The first exchange is unchecked and then moved one place down, from index 0 to 1,
            // where the restarted client must find Taiwan.
            markets.GetDlgItemAs<CCheckListBox>(IDC_EXCHANGES)->SetCheck(0, false);
            markets.SendMessage(WM_COMMAND, IDC_DOWN);
            PressOk(sheet);
        });
        // Asked while the first client still runs, so it shows that the new order needs no
        // restart.
        CHECK(GetStockMgr()->HandleDefaultExchangeSymbol("2330.TW") == "2330.TW");
    }
    const CTestClient restarted;
    CHECK(GetSysParam().DefaultFont == 20);
    CHECK(GetSysParam().TextFont == "");
    CHECK(GetSysParam().FieldAutoSort);
    CHECK(GetSysParam().UserDefExchOrder.at(1) == Exchange::Taiwan);
    CHECK(restarted.Frame().GetWorkspaces().GetActiveDoc()->GetTitle() == homeTitle);
}

TEST_CASE("a page of the system parameters that refuses leaves all of them as they were")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const UINT key = GetViewModes()->GetHotkey(CHotkeySetting::MiniKey);
    InSheet(client, [](CPropertySheet& sheet) {
        Show(sheet, General).GetDlgItemAs<CComboBox>(IDC_MINI_QUOTE_KEY)->SelectString(-1, "F9");
        Choose(Show(sheet, General), "只發出警告音");
        Choose(Show(sheet, General), "自定");
        ExpectMessage("請輸入有效的走勢圖頁面路徑");
        PressOk(sheet);
        // Makes the first page valid again. Otherwise the next OK would stop there and not reach
        // the refusal of the exchanges.
        Choose(Show(sheet, General), "系統內定");

        auto& exchanges = *Show(sheet, Markets).GetDlgItemAs<CCheckListBox>(IDC_EXCHANGES);
        for (int index = 0; index < exchanges.GetCount(); ++index)
            exchanges.SetCheck(index, false);
        ExpectMessage("不得選取少於一個交易所別");
        PressOk(sheet);
        sheet.SendMessage(WM_COMMAND, IDCANCEL);
    });
    CHECK(GetSysParam().InvalidIDType == CSysParam::InvalidSymbolAction::OpenTrendPage);
    CHECK(GetViewModes()->GetHotkey(CHotkeySetting::MiniKey) == key);
}

TEST_CASE("settings by account begin with the shared ones, and the shared ones come back")
{
    const CFreshDataFolder data;
    const auto write = [](cstr page) {
        REQUIRE(WriteFileAtomically(GetConfig().GetUserPageFolder() / page.c_str(), page));
    };
    // Ends its client on return, so the caller's client is a restart. Each call clicks the same
    // check box: the first turns storage by account on, the second turns it off again.
    const auto switchFolder = [&] {
        const CTestClient client;
        write("own.velp");
        write("deleted.velp");
        GetSysParam().CustomPage0 = (GetConfig().GetUserPageFolder() / "own.velp").string();
        InSheet(client, [](CPropertySheet& sheet) {
            Choose(Show(sheet, General), "依個人帳號儲存");
            ExpectMessage("需重新開啟", IDYES);
            PressOk(sheet);
        });
        write("later.velp");
        REQUIRE(std::filesystem::remove(GetConfig().GetUserPageFolder() / "deleted.velp"));
    };
    for (const char* pages : {"User/demo/Page", "User/Page"}) {
        switchFolder();
        const CTestClient client;
        CHECK(Path(GetSysParam().CustomPage0.c_str()) == data / pages / "own.velp");
        CHECK(FileExists(data / pages / "own.velp"));
        CHECK(FileExists(data / pages / "later.velp"));
        CHECK_FALSE(FileExists(data / pages / "deleted.velp"));
    }
}
