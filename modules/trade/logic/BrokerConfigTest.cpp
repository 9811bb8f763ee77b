/*
 * Tests the reading of a broker's file, the filling of account data into web addresses, and the
 * saving and loading of trade settings. The settings make a round trip through a file in a fresh
 * folder.
 */
#include "modules/trade/logic/BrokerConfig.h"

#include "modules/trade/logic/TradeSetting.h"
#include "modules/trade/logic/UrlReplace.h"
#include "tests/support/Testing.h"

TEST_CASE("a broker's file fills what it names and leaves the rest")
{
    const BrokerConfig config = *BrokerConfig::Parse(R"(<Broker TradeBarSeq="1,0">
        <TradeDefault FuturesDayTrade="1"/><TradeBar ID="6" LimitResetsIOC="0"/>
        <Message ID="10001" Html="&lt;b&gt;" Width="300"/><View ID="11101" Url="https://a/b"/>
        <Reports Kinds="1,4"><Report Code="2" Flags="129"/><Source Code="K" Text="touch"/></Reports>
        <ExtraXml><TradeDefault EnableSim="16"/></ExtraXml></Broker>)");
    CHECK(config.tradeBarOrder == std::vector{1, 0});
    CHECK(config.certificateWarningDays == 14);
    CHECK((config.defaults.hasFuturesDayTrade && !config.defaults.hasLongLivedOrders));
    // The element names just one of the two switches, so the other must keep its default of true.
    CHECK((config.tradeBars.at(6).limitResetsFok && !config.tradeBars.at(6).limitResetsIoc));
    CHECK(config.messages.at(10001).html == "<b>");
    CHECK(config.views.at(11101).address == "https://a/b");
    // The report was written once for kinds 1 and 4 and has no Show, so the copy under 4 has the
    // default 1.
    CHECK(config.reports.at(4).at(0).show == 1);
    CHECK(config.sources.at(1).at("K").text == "touch");
    CHECK(config.extraXml.at("TradeDefault").Contains(R"(EnableSim="16")"));
    CHECK((config.footers.empty() && config.homeLayout.empty()));
    // The element is never closed, so loading fails and Parse passes the error on.
    CHECK(!BrokerConfig::Parse("<Broker>"));
}

TEST_CASE("an account goes into an address encoded, and only over a private line")
{
    const AccInfo account{.accountId = "SIM0-0000001", .uid = "a&b=[PARAM]"};
    // Encoding turns the brackets in the user's ID into %5B and %5D, so the [PARAM] inside it is
    // not replaced by "p". The last three addresses must give nothing: they use plain http to
    // another host. In the one with "@", the part before that sign is user information and the
    // host comes after it; the last host merely begins like the local one.
    const std::pair<CString, CString> cases[] = {
        {"https://b/?u=[UID]&n=[NUMBER]", "https://b/?u=a%26b%3D%5BPARAM%5D&n=0000001"},
        {"http://127.0.0.1:80/[BRANCH]/[PARAM]", "http://127.0.0.1:80/SIM0/p"},
        {"http://b/[UID]", ""},
        {"http://127.0.0.1:80@b/[UID]", ""},
        {"http://127.0.0.1.b/[UID]", ""},
    };
    for (const auto& [address, filled] : cases)
        CHECK(CUrlReplace::UrlReplace(account, address, "p") == filled);
}

TEST_CASE("trade settings come back as saved, and the confirmation can be switched on again")
{
    const CFreshDataFolder folder;
    CTradePriceSetting saved;
    saved.afterOptions = AfterOrder::AnyNoConfirmation | AfterOrder::ClearPrice;
    saved.safety.excludedProducts = {"2330.TW", "2317.TW"};
    saved.GetTPSettingType(NyT_DEAL::Futures)->defaultPieces = 3;
    REQUIRE(saved.Save(folder / "TradeSetting.xml"));

    CTradePriceSetting loaded = CTradePriceSetting::Load(folder / "TradeSetting.xml");
    CHECK(loaded.safety.excludedProducts == saved.safety.excludedProducts);
    // Set through Futures and read through FuturesCombination: both deal types must lead to the
    // same setting.
    CHECK(loaded.GetTPSettingType(NyT_DEAL::FuturesCombination)->defaultPieces == 3);
    CHECK(loaded.SkipsConfirmation(NyT_DEAL::OptionCombination));
    loaded.SetSkipsConfirmation(false);
    // Switching the confirmation on again must clear its own bits and leave ClearPrice alone.
    CHECK(loaded.afterOptions == AfterOrder::ClearPrice);
}
