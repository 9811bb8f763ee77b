#include "market/GroupList.h"
#include "market/RelatedSymbols.h"
#include "market/StockNewsArray.h"
#include "market/testing/TestMarket.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/MarketFeed.h"
#include "tests/support/Testing.h"

namespace {

// The embedded market, with a ranking, a sector and headlines that the test can change.
class CChangingFeed : public CMarketFeed {
public:
    static constexpr const char* RANKING_SOURCE = "OTC.TW";

    explicit CChangingFeed(CEmbeddedServices& services)
        : CMarketFeed(services.Context(), dynamic_cast<CMarket&>(services.Market()), [](cstr) { return true; })
    {
    }

    std::vector<SymbolGroup> Groups(int groupClass) const override
    {
        const bool isRanking = groupClass == GroupClass::SpecialLists;
        return {{"C", "類", {{"G", "群", {}, isRanking ? std::vector<CString>{RANKING_SOURCE} : m_sector}}}};
    }

    FieldSeries Series(SymbolHandle, int) const override
    {
        std::vector<double> handles;
        for (cstr id : m_ranked)
            handles.push_back(Find(id));
        return {{Field::RankedSymbol}, SharedSeries<double>(handles)};
    }

    SharedAttr Attr(SymbolHandle symbol) const override
    {
        return m_renamed && m_renamed->handle == symbol ? m_renamed : CMarketFeed::Attr(symbol);
    }

    std::vector<NewsHeadline> Headlines(cstr provider, int date) const override
    {
        std::vector<NewsHeadline> found = m_headlines;
        std::erase_if(found,
                      [&](const auto& headline) { return headline.provider != provider || headline.date != date; });
        return found;
    }

    std::vector<NewsDayInfo> NewsDays(cstr provider) const override
    {
        return {{provider, 20240612}, {provider, 20240610}};
    }

    std::vector<CString> m_sector{"2330.TW"}, m_ranked;
    SharedAttr m_renamed;
    std::vector<NewsHeadline> m_headlines;
};

struct ChangingMarket : CTestMarket {
    ChangingMarket()
    {
        NyDInitData(feed);
        m_stocks.GetSymbolListMgr().UpdateGroupType(GroupClass::Sectors);
    }

    std::unique_ptr<CStockList> Open(ListType type, cstr id)
    {
        CListID listId(type, id);
        return m_stocks.CreateStockList(listId);
    }

    // Tell sends a quote event to the stock manager and then to `list`, as the program does. Returns what the list has
    // answered.
    int Tell(CStockList& list, const NyDNotify& notice)
    {
        rows.clear();
        m_onEvent(notice);
        return list.OnDataNotify(notice.event, &notice, &rows);
    }

    std::shared_ptr<CChangingFeed> feed = std::make_shared<CChangingFeed>(*CEmbeddedServices::Shared());
    CUIntArray rows;
};

}  // namespace

TEST_CASE_FIXTURE(ChangingMarket, "a ranking follows its source, and catches up after it was hidden")
{
    const NyDNotify tick{NyDEvent::SymbolTick, CChangingFeed::RANKING_SOURCE};
    feed->m_ranked = {"2330.TW", "2317.TW"};
    const auto list = Open(ListType::Special, "C,G");
    CHECK(list->GetSymbolListIDs() == "2330.TW,2317.TW");
    list->LoadQuotes();
    const CStockKey* stays = list->GetStockKey(0);
    CHECK(Tell(*list, tick) == 0);

    feed->m_ranked = {"2412.TW", "2330.TW"};
    CHECK(Tell(*list, tick) == 1);
    CHECK(list->GetSymbolListIDs() == "2412.TW,2330.TW");
    CHECK(list->GetStockKey(1) == stays);

    list->SetActive(false);
    feed->m_ranked = {"2317.TW"};
    CHECK(Tell(*list, tick) == 0);
    list->SetActive(true);
    CHECK(list->GetSymbolListIDs() == "2317.TW");
}

TEST_CASE_FIXTURE(ChangingMarket, "a group's list hears of changes to its own group and class only")
{
    const auto list = Open(ListType::Group, "C,G");
    feed->m_sector.push_back("2317.TW");
    const auto tell = [&](int event, GroupDetail detail) { return Tell(*list, {.event = event, .detail = detail}); };

    CHECK(tell(NyDEvent::GroupTypeChange, {GroupClass::Exchanges}) == 0);
    CHECK(list->IsCurrent());
    CHECK(tell(NyDEvent::GroupChange, {GroupClass::Sectors, "other"}) == 0);
    CHECK(tell(NyDEvent::GroupChange, {GroupClass::Sectors, "G"}) == 1);
    CHECK(tell(NyDEvent::GroupTypeChange, {GroupClass::Sectors}) == 1);
    CHECK_FALSE(list->IsCurrent());
    REQUIRE(list->Reload());
    CHECK(list->GetSymbolListIDs() == "2330.TW,2317.TW");
}

TEST_CASE_FIXTURE(ChangingMarket, "new attributes reach the rows they concern, whose records stay the same objects")
{
    const auto list = Open(ListType::Symbols, "2317.TW,TWD.FX,2330.TW");
    list->LoadQuotes();
    const CStockKey* symbol = list->GetStockKey(2);
    BaseAttr renamed = symbol->GetBaseAttr();
    renamed.name = "新名";
    feed->m_renamed = std::make_shared<const BaseAttr>(renamed);
    const auto tell = [&](int event, ExchangeDetail detail) { return Tell(*list, {.event = event, .detail = detail}); };

    CHECK(tell(NyDEvent::ExchChange, {Exchange::TaiwanFutures}) == 0);
    CHECK(tell(NyDEvent::ExchSymbolChange, {Exchange::Taiwan, ExchangeDetail::Changed, {"2330.TW", "2412.TW"}}) == 1);
    CHECK(rows == CUIntArray{2});
    CHECK(list->GetSymbolName(2) == "新名");
    CHECK(list->GetStockKey(2) == symbol);
    CHECK(symbol->IsQuoteValid());

    CHECK(tell(NyDEvent::ExchChange, {Exchange::Taiwan}) == 1);
    CHECK(rows == CUIntArray{0, 2});
}

TEST_CASE_FIXTURE(ChangingMarket, "a symbol's headlines are those of its days, newest first")
{
    const CString wire = feed->NewsProviders().at(0).id;
    feed->m_headlines = {{wire, 20240610, 120000, 1, {"2330.TW"}, "old"},
                         {wire, TODAY, 90000, 1, {"2330.TW"}, "early"},
                         {wire, TODAY, 91000, 2, {"2317.TW"}, "other"}};
    CStockNewsArray news;
    REQUIRE(news.Open("2330.TW", TODAY, 2));
    REQUIRE(news.GetCount() == 1);
    const CStockNewsArray before = news;

    feed->m_headlines.push_back({wire, TODAY, 93000, 3, {"2317.TW", "2330.TW"}, "late"});
    CHECK(news.IsSameAs(before));
    news.Reload();
    CHECK_FALSE(news.IsSameAs(before));
    CHECK(news.FindHeadline(*before.GetHeadline(0)) == 1);
    CHECK(news.GetHeadline(0)->title == "late");
    CHECK_FALSE(news.GetHeadline(2));

    REQUIRE(news.Open("2330.TW", TODAY, 3));
    CHECK(news.GetHeadline(2)->title == "old");
    CHECK_FALSE(news.Open("2330.TW", TODAY, 0));
    CHECK(news.GetCount() == 0);
}

TEST_CASE_FIXTURE(CTestMarket, "related symbols and a stock's groups can be opened as lists")
{
    const CString option = GetRelatedSymbolIDs("TXO.TF", Relation::Contracts).at(0);
    CHECK(GetRelatedSymbolIDs(option, Relation::Underlying).at(0) == "TSE.TW");
    CHECK(std::ranges::count(GetBenchmarkIDs("2330.TW"), "TSE.TW") == 1);
    CHECK_FALSE(GetBenchmarkID("GONE.TW"));
    CHECK(GetSymbolGroups(CStaticKey("TSE.TW")).empty());

    const std::vector<GroupName> groups = GetSymbolGroups(CStaticKey("2330.TW"));
    REQUIRE(!groups.empty());
    for (const GroupName& group : groups) {
        CListID id(ListType::Group, group.id);
        const auto list = m_stocks.CreateStockList(id);
        CHECK(list->GetName() == group.name);
        const int position = list->FindSymbol("2330.TW");
        CHECK(list->GetSymbolCode(position) == "2330");
        CHECK(list->GetExtendAttrs(Field::Decimals, {static_cast<UINT>(position)}) == std::vector<CString>{"2"});
    }
}

TEST_CASE_FIXTURE(CTestMarket, "the login names brokers, and of several exchanges one that is granted is enough")
{
    using enum CLoginRights::Market;
    CHECK(m_stocks.GetLoginRights().GetSourceName(Stock, "SIM0") == "模擬");
    CHECK_FALSE(m_stocks.GetLoginRights().GetSourceName(Future, "SIM0"));

    VELSSetUserInfo(LoginItem::BrokerValue, "<Source><Stock>", "Source");
    CLoginRights rights;
    rights.Load();
    CHECK(rights.GetSourceEntries(Stock).empty());  // a damaged list
    CHECK(rights.IsAnyExchAuthorized("JP,TF"));
    CHECK_FALSE(rights.IsAnyExchAuthorized("JP"));
}
