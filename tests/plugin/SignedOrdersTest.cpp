#include "protocol/signing/SignedText.h"
#include "simulator/host/LoginHost.h"
#include "tests/plugin/PagesDesk.h"

using namespace PagesDesk;

namespace {

struct SigningDesk : Desk {
    SigningDesk() { account = {stocks, "cert", *services->Trading().Core().LogIn("cert"), "demo1234"}; }

    SignatureList SignedBy(cstr owner, int lifeDays)
    {
        const CString text = SignedOrder{stocks, "A", "2330", "", 1, 0, 0, 0, 0, 900, 2000, 'R'}.ToLine();
        CAuthority& authority = services->Login().Service().Authority();
        authority.SetLifeOfNext(lifeDays);
        CCredential key = CCredential::MakeKey().value();
        REQUIRE(key.TakeCertificate(authority.Issue(key.MakeRequest(owner), owner, CTime(20250303, 90000))));
        return SignatureList{key.Sign(text), text, "", "cert"};
    }
};

}  // namespace

TEST_CASE_FIXTURE(SigningDesk, "the broker tells a valid certificate from one that has run out")
{
    enum { SignCheck = 8, StatusCheck = 9 };
    signatures = SignedBy("cert", 30);
    CHECK(Ask(Market::Account, SignCheck, {}).holder.code == ResultCode::Success);
    CHECK(Page(Market::Account, StatusCheck).Contains(R"(Valid="Y")"));
    signatures = SignedBy("cert", 0);
    CHECK(Page(Market::Account, SignCheck).Contains("憑證已過期"));
    CHECK(Page(Market::Account, StatusCheck).Contains(R"(Valid="N" Msg="憑證已過期")"));
}

TEST_CASE_FIXTURE(SigningDesk,
                  "the order of a user who must sign is taken only under his valid signature of its very terms")
{
    const struct {
        SignatureList signatures;
        const char* price;
        const char* complaint;
    } cases[] = {
        {{}, "900", "須以憑證簽章"},
        {SignedBy("cert", 0), "900", "憑證已過期"},
        {SignedBy("demo", 30), "900", "不屬於此帳號"},
        {SignedBy("cert", 30), "901", "與委託不符"},
    };
    for (const auto& c : cases) {
        signatures = c.signatures;
        CHECK(FromBig5(Ask(Market::Securities, Place, {Stock("A", c.price)}).holder.errorText).Contains(c.complaint));
    }
    CHECK(services->Trading().Core().OrdersOf(stocks).empty());
    CHECK(Accepted(Market::Securities, Place, Stock("A")).Qcurrent == "2000");
}

TEST_CASE_FIXTURE(Desk, "nobody orders on the account of another ID")
{
    Row row = Stock("A");
    row[0] = "SIM0-0000002";
    account.accountId = row[0];
    CHECK(Ask(Market::Securities, Place, {row}).holder.DeliveryOf(0) == Delivery::Refused);
}
