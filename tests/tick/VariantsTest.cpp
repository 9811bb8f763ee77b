#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

namespace {

struct Variant {
    int kind;
    const char* symbol;
};

constexpr Variant VARIANTS[] = {
    {TickKind::OddQuote, "2330.TW"},         {TickKind::OddChart, "2330.TW"},
    {TickKind::OddTrades, "2330.TW"},        {TickKind::TrialMatches, "2330.TW"},
    {TickKind::PastDay, "2330.TW"},          {TickKind::PreMarket, "FITXN*1.TF"},
    {TickKind::DerivedOrders, "FITXN*1.TF"}, {TickKind::BlockSingles, "FITXN*1.TF"},
};

CTestTickPane::Setup Pinned(int kind)
{
    return [kind](CTickModeData& settings) {
        OnlyKind(kind)(settings);
        settings.m_rotatePaneID = {kind};
    };
}

}  // namespace

TEST_CASE("a variant says so when the symbol does not fit it")
{
    CTestMarket market;
    for (const Variant& variant : VARIANTS) {
        INFO(variant.kind);
        CTestTickPane pane("TSE.TW", Pinned(variant.kind));
        CHECK(GetPaintedTexts(pane).size() == 1);
        CHECK(ShowsText(pane, "本商品不"));
    }
}

TEST_CASE("no variant is empty in a pane of 100 pixels, and none keeps anything of the day before")
{
    CTestMarket market;
    std::vector<std::unique_ptr<CTestTickPane>> small, large;
    for (const Variant& variant : VARIANTS) {
        small.push_back(std::make_unique<CTestTickPane>(variant.symbol, Pinned(variant.kind), CSize(100, 100)));
        large.push_back(std::make_unique<CTestTickPane>(variant.symbol, Pinned(variant.kind)));
        large.back()->UpdateWindow();
    }
    market.Do("time 20240613-085000");

    const auto textsOf = [](CWnd& pane) {
        CString all;
        for (const ShownRow& row : GetShownRows(pane))
            all += Join(row) + "\n";
        return all;
    };
    for (std::size_t index = 0; index < large.size(); ++index) {
        const Variant& variant = VARIANTS[index];
        INFO(variant.kind);
        CTestTickPane fresh(variant.symbol, Pinned(variant.kind));
        CHECK(textsOf(*large[index]) == textsOf(fresh));
        CHECK_FALSE(textsOf(*small[index]).empty());
        KeepPicture(*small[index], Format("variant-small-%d", variant.kind));
    }
}
