/*
 * Builds the cells for the bands above a benchmark's chart: a short list of quote fields, and a
 * table that compares the buying and selling orders of a whole market. The table is filled column
 * by column, each following one entry of COLUMNS, which names its quote fields and the unit of the
 * difference.
 */
#include "panes/tick/benchmark/BenchmarkFigures.h"

#include "modules/records/StockKey.h"
#include "panes/tick/quote/PanelLayout.h"
#include "panes/tick/quote/PanelValues.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"

namespace {

using namespace Field;

constexpr UINT IDS_BIDS = 39011;        // 委買
constexpr UINT IDS_ASKS = 39012;        // 委賣
constexpr UINT IDS_TRADES = 39001;      // 成交
constexpr UINT IDS_DIFFERENCE = 40443;  // 買賣差

struct Column {
    UINT title;
    int bids;
    int asks;
    int trades;
    double unit;  // the surplus of buying is shown in units of this size
};

constexpr Column COLUMNS[] = {
    {42031, BuyOrderVolume, SellOrderVolume, TradedVolume, 1e4},          // 張數(萬張)
    {42032, BuyOrderCount, SellOrderCount, TradeCount, 1e4},              // 筆數(萬筆)
    {42030, VolumePerBuyOrder, VolumePerSellOrder, VolumePerTrade, 100},  // 均張(張/筆)
};

}  // namespace

std::vector<LabelledCell> MakeBenchmarkQuote(const CStockKey& benchmark, const CColorSet& colors)
{
    const CPanelValues values(benchmark, MarketScope::Whole, colors);
    std::vector<LabelledCell> fields;
    // Six fields in BENCHMARK_QUOTE_COLUMNS columns fill BENCHMARK_QUOTE_ROWS rows, the number
    // from which the top of the chart is derived.
    for (const int field : {Last, Change, Volume, Time, ChangePercent, TotalVolume})
        fields.push_back({PanelLayout().GetLabel(field, benchmark.GetSymbolType()), values.MakeCell(field)});
    return fields;
}

HeadedTable MakeMarketStatistics(const CStockKey& market, const CColorSet& colors)
{
    HeadedTable table;
    // The order of these labels must match the fixed row indexes 0 to 3 used below.
    for (const UINT label : {IDS_BIDS, IDS_ASKS, IDS_TRADES, IDS_DIFFERENCE})
        table.rows.push_back({LoadString(label), {}});
    // Keeps just the text of the quote cell and colours it by its row: bids like a rise, asks like
    // a fall, trades like no change.
    const auto cellOf = [&](int field, int direction) {
        return MakePlainCell(MakeQuoteCell(market.GetID(), &market, field, colors).text,
                             GetSignColor(colors, direction));
    };
    for (const Column& column : COLUMNS) {
        const int more = CStockAttr::CalcPriceDiff(market.GetField(column.bids), market.GetField(column.asks));
        table.heads.push_back(LoadString(column.title));
        table.rows[0].cells.push_back(cellOf(column.bids, 1));
        table.rows[1].cells.push_back(cellOf(column.asks, -1));
        table.rows[2].cells.push_back(cellOf(column.trades, 0));
        // A surplus of 25000 with the unit 1e4 reads +2.50.
        table.rows[3].cells.push_back(
            MakePlainCell(more == NO_VALUE ? CString(NO_VALUE_TEXT) : Format("%+.2f", more / column.unit),
                          GetSignColor(colors, more)));
    }
    return table;
}
