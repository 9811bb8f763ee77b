// The layouts of the trade query pane, by the numbers stored in page files.
#pragma once

#include "trade/reports/ReportColumns.h"

namespace QuickLayout {
enum : int {
    StockOrders = 0,
    StockFills = 1,
    StockOrders2 = 2,
    StockHoldings = 3,
    OpenPositions = 4,
    OverseasHoldings = 5,
    OrdersPage = 6,  // OrdersPage and FillsPage are no longer valid
    FillsPage = 7,
    OrderEntry = 8,
    OverseasOrders = 9,
    OverseasFills = 10,
    FutOptOrders = 11,
    FutOptFills = 12,
    AnyHoldings = 13,
    OverseasOrders2 = 14,
    FutOptOrders2 = 15,
    StockFills2 = 16,
    OverseasFills2 = 17,
    FutOptFills2 = 18,
    FuturesEquity = 19,
    StockOrderSummary = 20,
    FutOptOrders3 = 21,
    OverseasOrders3 = 22,
    DaySummary = 23,
    Last = DaySummary,
};
}

enum class QuickStyle { One, Two, Three };

struct QuickReportKind {
    ReportSide side;
    ReportMarket market;
    QuickStyle style;

    bool operator==(const QuickReportKind&) const = default;
};

std::optional<QuickReportKind> ReportKindOf(int layout);  // nullopt: the layout is no report of orders or fills

// Returns the layout that shows the same (orders or fills) for another market, in the same style. The third style
// exists only for stocks; other markets get the second one.
int LayoutInMarket(int reportLayout, ReportMarket market);

UINT GetLayoutTitleId(int layout);  // 0: the layout has no title of its own
