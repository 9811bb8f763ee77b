/*
 * Builds the table of block order totals, with a row each for the bids, the asks and their
 * difference. FiguresOf turns one side into lots, orders and average, and MakeBlockOrderTable goes
 * through these column by column, so the order of that array, of the headings and of DECIMALS must
 * agree.
 */
#include "panes/tick/futures/BlockOrders.h"

#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/NumberTexts.h"

namespace {

constexpr UINT IDS_LOTS = 39014;            // 口數
constexpr UINT IDS_ORDERS = 39009;          // 筆數
constexpr UINT IDS_LOTS_PER_ORDER = 39015;  // 均口
constexpr UINT IDS_BIDS = 39011;            // 委買
constexpr UINT IDS_ASKS = 39012;            // 委賣
constexpr UINT IDS_DIFFERENCE = 40443;      // 買賣差

constexpr int DECIMALS[] = {0, 0, 2};

// The average is rounded as it is shown, so that the difference adds up.
std::array<double, 3> FiguresOf(BlockOrderTotals side)
{
    const bool hasAverage = side.lots != NO_VALUE && side.orders > 0;
    // 1 lot in 3 orders gives 0.33 and 2 lots in 3 give 0.67, so the difference shows as -0.34,
    // not -0.33.
    return {1.0 * side.lots, 1.0 * side.orders,
            hasAverage ? std::round(100.0 * side.lots / side.orders) / 100 : NO_DOUBLE};
}

}  // namespace

HeadedTable MakeBlockOrderTable(BlockOrderTotals bids, BlockOrderTotals asks, const CColorSet& colors)
{
    HeadedTable table{{LoadString(IDS_LOTS), LoadString(IDS_ORDERS), LoadString(IDS_LOTS_PER_ORDER)},
                      {{LoadString(IDS_BIDS), {}}, {LoadString(IDS_ASKS), {}}, {LoadString(IDS_DIFFERENCE), {}}}};
    for (std::size_t column = 0; column < table.heads.size(); ++column) {
        const auto cellOf = [&](double value, int direction, cstr sign = {}) {
            if (value == NO_DOUBLE)
                return MakePlainCell(NO_VALUE_TEXT, GetSignColor(colors, 0));
            // A zero is shown without decimals, also in the column of averages.
            return MakePlainCell(sign + FormatFixed(value, value == 0 ? 0 : DECIMALS[column]),
                                 GetSignColor(colors, direction));
        };
        const double bid = FiguresOf(bids)[column];
        const double ask = FiguresOf(asks)[column];
        // Without an average on one side, as with 0 orders, there is no difference either.
        const double more = bid == NO_DOUBLE || ask == NO_DOUBLE ? NO_DOUBLE : bid - ask;
        table.rows[0].cells.push_back(cellOf(bid, 1));
        table.rows[1].cells.push_back(cellOf(ask, -1));
        table.rows[2].cells.push_back(cellOf(more, (more > 0) - (more < 0), more > 0 ? "+" : ""));
    }
    return table;
}
