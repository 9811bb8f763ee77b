/*
 * Takes a simulated user through the life of his certificate: missing, expired, about to expire.
 * Each login is a script of dialogs to be met in order, and the order sent afterwards shows
 * whether the certificate counts as valid. A second case gives the client a broker's message
 * wrapped in markup and reads the window that shows it.
 */
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/dialogs/DialogIds.h"
#include "services/VelcMgr.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/accounts/CertificateChecks.h"

namespace {

constexpr int IDC_FIRST_BUTTON = 1101;

}  // namespace

TEST_CASE("who needs a certificate fetches one, and no order leaves without a valid one")
{
    // Makes a callback for a login step that tells the simulator how many days a certificate has
    // to last. The dialog steps below pass it along with the button that fetches one.
    const auto life = [](const char* days) { return [days](CWnd&) { Force(CString("cert days ") + days); }; };
    const CFreshDataFolder data;
    const CTestClient client;
    LogInAgain({LoginAs("cert"), {"無法找到指定憑證", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::NotSent);

    // With 0 days the new certificate has expired as soon as it is installed, so the same login
    // must also report that, and the order still stays unsent.
    LogInAgain({LoginAs("cert"),
                {"無法找到指定憑證"},
                {"申請憑證", IDC_FIRST_BUTTON, {}, life("0")},
                {"憑證已安裝"},
                {"憑證已過期", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::NotSent);

    // This login begins with the expired certificate of the one before. Its renewal lasts 3 days,
    // which brings a warning only, and orders are accepted again.
    LogInAgain({LoginAs("cert"),
                {"憑證已過期"},
                {"更新憑證", IDC_FIRST_BUTTON, {}, life("3")},
                {"憑證已安裝"},
                {"憑證即將過期", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    COrder waiting = Buy(STOCKS, "2317.TW", NyT_PT::LimitDown);
    REQUIRE(waiting.sendState == SendState::Accepted);

    COrder future{.dealType = NyT_DEAL::Futures, .tradeType = NyT_TT::Futures, .bs = NyT_BS::Buy};
    future.prodId = "FIMTX00.TF";
    future.accountId = "SIM0-1000001";
    future.vol = 1;
    future.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = future.prodId});
    CHECK(Send(future).sendState == SendState::Accepted);
    // value() throws if no certificate is stored for securities, so the case also fails when there
    // is nothing to sign with.
    CHECK(GetMgrNyT2().SignCheck(0, DealMgr()->GetTSObject()->GetCertificate(AccountKind::Securities, "cert").value()));
}

TEST_CASE("the broker's word about a certificate is shown without what surrounds its body")
{
    const CFreshDataFolder data;
    const CTestClient client;
    GetMgrNyT2().GetTSObject(0)->AddCertificate(
        {.accountKind = AccountKind::Securities, .uid = "demo", .message = "head<BODY>請換發憑證</BODY>tail"});
    CCertificateChecks checks;
    checks.SetupCA(0, &client.Frame());
    const std::vector<HWND> windows = CWnd::GetTopLevelWindows();
    const auto found =
        std::ranges::find(windows, "憑證狀態", [](HWND one) { return CWnd::FromHandle(one)->GetWindowText(); });
    REQUIRE(found != windows.end());
    CWnd* const window = CWnd::FromHandle(*found);
    CHECK(PumpUntil([&] { return ShowsText(*window, "請換發憑證"); }));
    // Checked only after the body has appeared, since an empty window would pass as well.
    CHECK(!ShowsText(*window, "tail"));
}
