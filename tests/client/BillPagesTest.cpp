#include "app/commands/PageCommands.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "platform/printing/Printing.h"
#include "platform/web/WebEngine.h"
#include "platform/web/WebViewHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"

namespace {

struct BillClient {
    BillClient() { AllowWebEngine(false); }

    CvelDoc& Doc() { return *frame.GetWorkspaces().GetActiveDoc(); }
    void Open(cstr url) { REQUIRE(frame.ExecuteCommandString(url, 0)); }
    bool Shows(cstr text)
    {
        return PumpUntil([&] { return ShowsText(frame, text); });
    }
    void Choose(cstr text) { REQUIRE((Shows(text) && ClickText(frame, text))); }

    // The order of these members matters: the data folder exists before the client starts, and
    // frame refers into client. They are destroyed in reverse, so the client ends while its folder
    // is still there.
    CFreshDataFolder folder;
    CTestClient client;
    CMainFrame& frame = client.Frame();
};

}  // namespace

TEST_CASE_FIXTURE(BillClient, "the bill pages open filled, whatever symbol their address names")
{
    const std::array<const char*, 3> pages[] = {
        {"module://18", "票券成交利率分時圖", "SIRQ.TW"},
        {"module://18?2330.TW", "票券成交利率分時圖", "SIRQ.TW"},
        {"module://19?SIRQ.TW", "RP賣出", "SIRQ.TW"},
        {"module://20?RIT06.tw", "成交分盤利率走勢圖", "RIT06.TW"},
        {"module://20?2330.TW", "12個月", "RIT01.TW"},
        {"module://21", "成交累計利率走勢圖", "RI01.TW"},
        {"module://6?1102", "台幣", ""},
    };
    for (const auto& [url, text, symbol] : pages) {
        INFO(url);
        Open(url);
        CHECK(Shows(text));
        CString shown;
        Doc().GetRootWindow()->GetCurrentSymbol(shown);
        CHECK(shown == symbol);
    }
}

TEST_CASE_FIXTURE(BillClient, "the list follows the filter of its page and its buttons, and comes back with it")
{
    Open("module://19?SIRQ.TW");
    Choose("已取消");
    // Both conditions are tested in the same look, because the text for cancelled trades alone
    // would not prove that the others have left the list.
    const auto showsCancelledOnly = [&] {
        return PumpUntil([&] { return ShowsText(frame, "取消(") && !ShowsText(frame, "一般"); });
    };
    CHECK(showsCancelledOnly());
    Choose("RP賣出");
    const CString filter = Doc().GetRootWindow()->GetPlace();

    Open("module://20");
    Choose("9個月");
    Open("module://6?1102");
    // The pages were opened in the order 19, 20, 6, so the first Back leads to 20 with its choice
    // RIT09.TW, and the second to 19 with the filter noted above.
    client.Command(PageCommand::Back);
    CHECK(Doc().GetRootWindow()->GetPlace() == "RIT09.TW");
    client.Command(PageCommand::Back);
    CHECK(Doc().GetRootWindow()->GetPlace() == filter);
    CHECK(showsCancelledOnly());
}

TEST_CASE_FIXTURE(BillClient, "the list is printed with the trades out of view")
{
    Open("module://19?SIRQ.TW");
    REQUIRE(Shows("RP賣出"));
    CPrintInfo info;
    info.settings.pdfFile = (folder / "bills.pdf").string();
    REQUIRE(PrintPages(static_cast<IPrintable&>(*Doc().GetRootWindow()->FindAncestor<CvelView>()), info));
    CHECK(info.pageCount > 1);
}

TEST_CASE_FIXTURE(BillClient, "the head of the bill pages names the day that has begun")
{
    const auto names = [&](cstr date) {
        return PumpUntil([&] {
            const std::vector<CWebViewHost*> heads = FindShown<CWebViewHost>(*Doc().GetRootWindow());
            return std::ranges::any_of(heads, [date](CWebViewHost* head) {
                // The head offers its text only as a selection, so everything in it is selected
                // before the date is searched for.
                head->SelectAll();
                return head->GetSelectedText().Contains(date);
            });
        });
    };
    int day = 4;
    for (const char* page : {"module://18", "module://19"}) {
        INFO(page);
        Open(page);
        REQUIRE(names(fmt::format("2025/03/{:02}", day - 1)));
        CEmbeddedServices::Shared()->Do(fmt::format("time 202503{:02}-100000", day));
        CHECK(names(fmt::format("2025/03/{:02}", day)));
        ++day;
    }
}
