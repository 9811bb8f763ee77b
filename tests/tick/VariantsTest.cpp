/*
 * Opens the kinds of tick views one after another, each alone in a pane, and reads their texts.
 * The first case gives variants a symbol that does not fit and expects a single message. The
 * second moves the market to another day and compares views that lived through the change with new
 * ones.
 */
#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

namespace {

struct Variant {
    int kind;
    const char* symbol;
};

// Views that exist only for some symbols, each with one that fits. The first test shows them with
// TSE.TW instead, so a kind that works with TSE.TW does not belong here.
constexpr Variant VARIANTS[] = {
    {TickKind::OddQuote, "2330.TW"},         {TickKind::OddChart, "2330.TW"},
    {TickKind::OddTrades, "2330.TW"},        {TickKind::TrialMatches, "2330.TW"},
    {TickKind::PastDay, "2330.TW"},          {TickKind::PreMarket, "FITXN*1.TF"},
    {TickKind::DerivedOrders, "FITXN*1.TF"}, {TickKind::BlockSingles, "FITXN*1.TF"},
};

constexpr Variant OTHERS[] = {
    {TickKind::Chart, "2330.TW"},
    {TickKind::Quote, "2330.TW"},
    {TickKind::Quote, "TSE.TW"},
    {TickKind::Trades, "2330.TW"},
    {TickKind::PriceVolumeTable, "2330.TW"},
    {TickKind::PriceVolumeChart, "2330.TW"},
    {TickKind::VolumeTable, "2330.TW"},
    {TickKind::SupportAndResistance, "2330.TW"},
    {TickKind::OrderBook, "2330.TW"},
    {TickKind::OrderBook, "TSE.TW"},
    {TickKind::BuyingPower, "2330.TW"},
    {TickKind::BuyingPower, "TSE.TW"},
    {TickKind::OpeningOrders, "TSE.TW"},
    {TickKind::RelatedSymbols, "2330.TW"},
    {TickKind::ComparedSymbols, "2330.TW"},
    {TickKind::RelatedFutures, "2330.TW"},
    {TickKind::Market, "2330.TW"},
    {TickKind::BestBidAsk, "2330.TW"},
    {TickKind::PriceVolumeAnalysis, "2330.TW"},
    {TickKind::Integrated, "2330.TW"},
    {TickKind::IntegratedTwo, "2330.TW"},
    {TickKind::MatchStatistics, "TSE.TW"},
    {TickKind::BlockTables, "BLOCK.TF"},
};

// Shows one kind and makes it the only entry in the pane's rotation list as well.
CTestTickPane::Setup Pinned(int kind)
{
    return [kind](CTickModeData& settings) {
        OnlyKind(kind)(settings);
        settings.m_rotatePaneID = {kind};
        settings.m_htType = 1;
    };
}

}  // namespace

TEST_CASE("a variant says so when the symbol does not fit it")
{
    CTestMarket market;
    for (const Variant& variant : VARIANTS) {
        INFO(variant.kind);
        CTestTickPane pane("TSE.TW", Pinned(variant.kind));
        // Exactly one text: nothing of the view itself may be painted beside the message.
        CHECK(GetPaintedTexts(pane).size() == 1);
        CHECK(ShowsText(pane, "本商品不"));
    }
}

TEST_CASE("no view is empty in a pane of 100 pixels, and none keeps anything of the day before")
{
    CTestMarket market;
    std::vector<Variant> views(std::begin(VARIANTS), std::end(VARIANTS));
    views.insert(views.end(), std::begin(OTHERS), std::end(OTHERS));
    std::vector<std::unique_ptr<CTestTickPane>> small, large;
    for (const Variant& variant : views) {
        small.push_back(std::make_unique<CTestTickPane>(variant.symbol, Pinned(variant.kind), CSize(100, 100)));
        large.push_back(std::make_unique<CTestTickPane>(variant.symbol, Pinned(variant.kind)));
        // Paints the large pane now, so that it has really shown the old day before the time
        // changes.
        large.back()->UpdateWindow();
    }
    // All panes are open at this point and have to notice the new day by themselves.
    market.Do("time 20240613-085000");

    const auto textsOf = [](CWnd& pane) {
        CString all;
        for (const ShownRow& row : GetShownRows(pane))
            all += Join(row) + "\n";
        return all;
    };
    // The three vectors were filled in the same order, so one index stands for the same view in
    // each.
    for (std::size_t index = 0; index < large.size(); ++index) {
        const Variant& variant = views[index];
        INFO(variant.kind);
        // Opened after the change, so it cannot hold anything of the old day. The old pane must
        // show the same text, row by row.
        CTestTickPane fresh(variant.symbol, Pinned(variant.kind));
        CHECK(textsOf(*large[index]) == textsOf(fresh));
        CHECK_FALSE(textsOf(*small[index]).empty());
        KeepPicture(*small[index], Format("variant-small-%d-%s", variant.kind, variant.symbol));
    }
}
