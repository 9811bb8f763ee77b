#include "modules/spreadsheet/Spreadsheet.h"
#include "modules/spreadsheet/LiveFiles.h"
#include "modules/utility/Frequency.h"
#include "services/Session.h"
#include "settings/spreadsheet/LiveLink.h"
#include "settings/spreadsheet/SpreadsheetDialogs.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

TEST_CASE("a linked table follows the market, and shows no value after the logout")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // The result is false because no program here can open the workbook. The files are written all the same.
    CHECK_FALSE(ddeQuoteSeltitle("測試", "GONE.TW,2330.TW,2317", "1,2,48"));
    const Path table = LiveFolder() / "測試.csv", workbook = LiveFolder() / "測試.fods";
    const auto shows = [&](cstr text) {
        return [table, text] { return CString(ReadFile(table).value_or({})).Contains(text); };
    };
    CHECK(CString(ReadFile(workbook).value_or({})).Contains("PT1S"));
    // An unknown symbol keeps its row in the file: otherwise the cells below would show other symbols than before.
    CHECK(shows("\r\nGONE.TW,--,--\r\n")());
    REQUIRE(CEmbeddedServices::Shared()->Do("price 2317.TW 188") == "ok");
    CHECK(PumpUntil(shows("鴻海,188")));  // 2317.TW was requested by its trade code "2317", as in older versions
    for (const char* price : {"950", "951"}) {
        REQUIRE(CEmbeddedServices::Shared()->Do(CString("price 2330.TW ") + price) == "ok");
        CHECK(PumpUntil(shows(fmt::format("台積電,{}", price))));
    }
    Logout();
    CHECK(PumpUntil(shows("台積電,--")));
}

TEST_CASE("a link to bars takes a number of lines that there can be, and nothing else")
{
    constexpr int IDC_COUNT = 1005;
    const CFreshDataFolder data;
    const CTestClient client;
    WhenModal([&](CWnd& dialog) {
        CWnd& count = *dialog.GetDlgItem(IDC_COUNT);
        for (const char* typed : {"0", "12.5", "5001"}) {
            INFO(typed);
            count.SetWindowText("");
            count.SetFocus();
            TypeText(typed);
            WhenModal([](CWnd& box) {
                CHECK(ShowsText(box, "整數"));
                box.PostMessage(WM_COMMAND, IDOK);
            });
            dialog.SendMessage(WM_COMMAND, IDOK);
            CHECK(count.HasFocus());
        }
        dialog.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(SpreadsheetCommand::Bars);
}
