/*
 * Decides which columns a report shows, from left to right, for each layout, market and side. The
 * helper functions hold the plain lists, and the two public functions choose one and add the
 * settings of the style, such as trimmed prices or a shorter title. Nothing is stored: each call
 * builds a new list, and the service active at that moment can change it through ForTheService. A
 * column used here also needs an entry in the report's table in GetReportDefinition, which
 * ReportRowsTest.cpp checks.
 */
#include "trade/reports/ReportStyles.h"

#include "modules/trade/logic/DealMgr.h"
#include "trade/reports/QuickLayouts.h"

namespace {

// Replaces the usual title of the column Ordered in the futures and options layout of
// QuickStyle::One.
constexpr UINT IDS_ORDERED_SHORT = 51010;  // 委託

using enum ReportField;
using enum ReportMarket;
using Fields = std::vector<ReportField>;

// Columns of the combined list. The state is next to the product, because popups about orders may cover the right end
// of the rows.
Fields CombinedOrders(ReportMarket market)
{
    // As in the other lists by market, the last return takes what the conditions before it leave
    // over, which is Overseas.
    if (market == Stock)
        return {Tick,   Buttons, Product,   Status,  Kind,      Condition, Price, Ordered,
                Filled, Average, Cancelled, OrderNo, TradeDate, Time,      Source};
    if (market == FutOpt)
        return {Tick,  Buttons,   Time,   OrderNo, Product,   Status, Kind,  Ordered,
                Price, Cancelled, Filled, Open,    TradeDate, Source, Detail};
    return {Tick,    Buttons, Time,     OrderNo,   Kind,   ExchangeName, Product, Status,
            Ordered, Price,   Currency, Cancelled, Filled, Average,      Source};
}

// In this layout orders and fills stand side by side, so the list is shorter than the combined
// one.
Fields HorizontalOrders(ReportMarket market)
{
    if (market == Stock)
        return {Tick, Buttons, Product, Kind, Condition, Ordered, Price, Filled, Status, Time};
    if (market == FutOpt)
        return {Tick, Buttons, Product, Kind, Price, Ordered, Filled, Open, Status, Time};
    return {Tick, Buttons, Time, Kind, ExchangeName, Product, Ordered, Price, Currency, Cancelled, Filled, Status};
}

Fields HorizontalFills(ReportMarket market)
{
    if (market == Overseas)
        return {ExchangeName, Product, Kind, FillQuantity, FillPrice, Time};
    return {Product, Kind, FillPrice, FillQuantity, Time};
}

Fields VerticalOrders(ReportMarket market)
{
    if (market == Stock)
        return {Tick, Buttons, Product, Kind, Condition, Price, Open, Filled, Average, Status, Time};
    if (market == FutOpt)
        return {Tick, Buttons, Product, Kind, Price, Open, Filled, Average, Status, Time};
    // LongLived has its only place here. Without it the test of the layouts fails, because the
    // column would be shown nowhere.
    return {Tick,  Buttons,  Time,       Kind,   ExchangeName, Product,  Ordered,
            Price, Currency, Settlement, Filled, Status,       LongLived};
}

// The fullest lists of fills. Session, Fee and Tax are in no other list of this file, so they
// can't be dropped here without a new place elsewhere.
Fields VerticalFills(ReportMarket market)
{
    if (market == Stock)
        return {OrderNo, Session, Product, Kind, FillPrice, FillQuantity, Time, Amount};
    if (market == FutOpt)
        return {OrderNo, Product, Offset, Kind, FillPrice, FillQuantity, Time, Currency};
    return {Time,     Kind,       ExchangeName, Product, FillQuantity, FillPrice, Amount,
            Currency, Settlement, Fee,          Tax,     OrderNo,      Source};
}

// The style matters only for futures and options; stocks and overseas orders have one list each.
// Keep Filled in every list: GetQuickReportStyle may insert Average behind it, and without Filled
// it would step past the end.
Fields QuickOrders(const QuickReportKind& kind)
{
    if (kind.market == Stock)
        return {Tick,  Buttons, Product,   Status, OrderNo,   Kind, Condition,
                Price, Ordered, Cancelled, Filled, TradeDate, Time, Source};
    if (kind.market == Overseas)
        return {Tick, Buttons, Time, Kind, ExchangeName, Product, Ordered, Price, Cancelled, Filled, Status};
    if (kind.style == QuickStyle::Two)
        return {Tick, Buttons, Time, OrderNo, Kind, Product, Ordered, Price, Cancelled, Filled, Source, Status};
    if (kind.style == QuickStyle::Three)
        return {Tick,   Buttons, Status,  Product,   Kind, Price,  Ordered, Cancelled,
                Filled, Average, OrderNo, TradeDate, Time, Source, Detail};
    // Reached by futures and options in the remaining style, One, which is the narrowest.
    return {Tick, Buttons, Product, Kind, Price, Ordered, Filled, Status, Time};
}

Fields QuickFills(const QuickReportKind& kind, bool isSummary)
{
    if (kind.market == Stock)
        return {OrderNo, Product, Kind, FillPrice, FillQuantity, Time};
    // Must be tested before the general Overseas case, which would otherwise take the summary too
    // and give it the column Time.
    if (kind.market == Overseas && isSummary && kind.style == QuickStyle::One)
        return {Kind, ExchangeName, Product, FillQuantity, FillPrice};
    if (kind.market == Overseas)
        return {Time, Kind, ExchangeName, Product, FillQuantity, FillPrice};
    // Style One has the same columns with and without a summary, so it is decided before isSummary
    // is looked at.
    if (kind.style == QuickStyle::One)
        return {Product, Offset, Kind, FillPrice, FillQuantity};
    if (isSummary)
        return {Kind, Product, FillQuantity, FillPrice, Offset};
    // Single fills have a time and an order number of their own, which the summary above leaves
    // out.
    return {Time, Kind, Product, FillQuantity, FillPrice, Offset, OrderNo};
}

// Removes the column Condition in simulated trading, where orders have no condition.
Fields ForTheService(Fields fields)
{
    // Asked anew on each call, so a style fetched after a change of service fits the new one.
    // Lists without Condition pass unchanged.
    if (DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated))
        std::erase(fields, Condition);
    return fields;
}

}  // namespace

ReportStyle GetTradeReportStyle(ReportLayout layout, ReportMarket market, ReportSide side)
{
    // Fills have two forms: the combined layout shares the horizontal one. Their prices are not
    // trimmed, since trimsPrices keeps its default.
    if (side == ReportSide::Fills)
        return {layout == ReportLayout::Vertical ? VerticalFills(market) : HorizontalFills(market)};
    // The second value is trimsPrices. The default branch serves Combined and would also take a
    // stored number that is no known layout.
    switch (layout) {
    case ReportLayout::Vertical: return {VerticalOrders(market), true};
    case ReportLayout::Horizontal: return {ForTheService(HorizontalOrders(market)), true};
    default: return {ForTheService(CombinedOrders(market))};
    }
}

ReportStyle GetQuickReportStyle(int quickLayout, bool isSummary)
{
    // Throws std::bad_optional_access for a layout that shows neither orders nor fills, so callers
    // ask ReportKindOf first if they are not sure.
    const QuickReportKind kind = ReportKindOf(quickLayout).value();
    if (kind.side == ReportSide::Fills)
        return {QuickFills(kind, isSummary)};
    // Only the narrow style One trims prices. For StockOrderSummary the list is extended below:
    // "Cancelled, Filled, TradeDate" becomes "Cancelled, Filled, Average, TradeDate".
    ReportStyle style{ForTheService(QuickOrders(kind)), kind.style == QuickStyle::One};
    if (kind.market == FutOpt && kind.style == QuickStyle::One)
        style.orderedCaptionId = IDS_ORDERED_SHORT;
    // This layout exists to show the average price of an order's fills, so it gets that column.
    if (quickLayout == QuickLayout::StockOrderSummary)
        style.fields.insert(std::ranges::find(style.fields, Filled) + 1, Average);
    return style;
}
