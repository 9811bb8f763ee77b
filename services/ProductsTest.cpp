#include "services/Products.h"

#include <doctest/doctest.h>

TEST_CASE("rights are named by their product or its option, and told by the time they have left")
{
    const std::vector<CECOrder> products = ParseProductList(
        R"(<ECCenter><ECURL/><Exch><A ID="HK" IDList="7,8" Display="港股" Cost="300;900;1500" SubDisplay="月;季;年"
           SubIDList="q;y"/></Exch><Other><B IDList="9" Display="x"/></Other><News><C IDList="N" Display="新聞"/></News>
           </ECCenter>)");
    REQUIRE(products.size() == 2);
    CHECK(products[0].options.size() == 2);
    const std::tuple<const char*, const char*, const char*> names[] = {
        {"7", "", "港股(月)"}, {"8", "y", "港股(年)"}, {"N", "", "新聞"}, {"9", "", ""}, {"", "", ""}, {"7", "z", ""}};
    for (const auto& [id, subId, name] : names)
        CHECK(GetProductDisplayName(products, id, subId) == name);

    const CTime now(20250306, 100000);
    const auto right = [](const char* id, const char* end) { return LoginRight{id, "", end, true}; };
    const std::vector<LoginRight> rights{right("7", "202503061130"), right("N", "20250306"),
                                         right("9", "202503061100")};
    CHECK(GetSecondsToExpiry(products, rights, now) == std::map<CString, std::int64_t>{{"港股(月)", 5400}});
    CHECK(GetExpiredNames(products, rights, now) == std::vector<CString>{"新聞"});
    CHECK(ParseProductList("<broken").empty());
}
