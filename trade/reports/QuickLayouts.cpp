/*
 * Maps the layout numbers of the trade query pane to the kind of report they show, and back. One
 * constant table serves both directions: ReportKindOf searches it by number, LayoutInMarket by
 * kind. GetLayoutTitleId settles the special layouts itself and leaves the rest to ReportKindOf.
 */
#include "trade/reports/QuickLayouts.h"

namespace {

constexpr UINT IDS_ORDERS = 51055;          // 委託
constexpr UINT IDS_FILLS = 51056;           // 成交
constexpr UINT IDS_OPEN_POSITIONS = 51059;  // 期權未平倉
constexpr UINT IDS_ORDER_ENTRY = 51062;     // 下單
constexpr UINT IDS_HOLDINGS = 51069;        // 即時庫存
constexpr UINT IDS_EQUITY = 51070;          // 期貨權益
constexpr UINT IDS_DAY_SUMMARY = 51071;     // 當日進出總表
constexpr UINT IDS_ORDER_SUMMARY = 51072;   // 證券委託總表

using namespace QuickLayout;
using enum ReportSide;
using enum ReportMarket;
using enum QuickStyle;

struct Report {
    int layout;
    QuickReportKind kind;
};

// Each side and market needs an entry for styles One and Two, because LayoutInMarket relies on
// finding them.
constexpr Report reports[] = {
    {StockOrders, {Orders, Stock, One}},          {StockOrders2, {Orders, Stock, Two}},
    {StockOrderSummary, {Orders, Stock, Three}},  {StockFills, {Fills, Stock, One}},
    {StockFills2, {Fills, Stock, Two}},           {FutOptOrders, {Orders, FutOpt, One}},
    {FutOptOrders2, {Orders, FutOpt, Two}},       {FutOptOrders3, {Orders, FutOpt, Three}},
    {FutOptFills, {Fills, FutOpt, One}},          {FutOptFills2, {Fills, FutOpt, Two}},
    {OverseasOrders, {Orders, Overseas, One}},    {OverseasOrders2, {Orders, Overseas, Two}},
    {OverseasOrders3, {Orders, Overseas, Three}}, {OverseasFills, {Fills, Overseas, One}},
    {OverseasFills2, {Fills, Overseas, Two}},
};

}  // namespace

std::optional<QuickReportKind> ReportKindOf(int layout)
{
    const auto found = std::ranges::find(reports, layout, &Report::layout);
    return found != std::end(reports) ? std::optional(found->kind) : std::nullopt;
}

int LayoutInMarket(int reportLayout, ReportMarket market)
{
    // Throws std::bad_optional_access if the layout is no report, so callers must pass one that
    // ReportKindOf knows.
    const QuickReportKind kind = ReportKindOf(reportLayout).value();
    // Returning early also keeps a third style, which the next step would turn into the second.
    if (kind.market == market)
        return reportLayout;
    const QuickStyle style = kind.style == Three && market != Stock ? Two : kind.style;
    // StockOrderSummary (20) moved to FutOpt becomes Orders, FutOpt, Two, which is FutOptOrders2
    // (15). The result is dereferenced unchecked.
    return std::ranges::find(reports, QuickReportKind{kind.side, market, style}, &Report::kind)->layout;
}

UINT GetLayoutTitleId(int layout)
{
    switch (layout) {
    case StockHoldings:
    case OverseasHoldings:
    case AnyHoldings: return IDS_HOLDINGS;
    case OpenPositions: return IDS_OPEN_POSITIONS;
    case OrderEntry: return IDS_ORDER_ENTRY;
    case FuturesEquity: return IDS_EQUITY;
    // Must be named here, as its style is Three and would get 0 below.
    case StockOrderSummary: return IDS_ORDER_SUMMARY;
    case DaySummary: return IDS_DAY_SUMMARY;
    }
    const auto kind = ReportKindOf(layout);
    if (!kind || kind->style == Three)
        return 0;
    return kind->side == Orders ? IDS_ORDERS : IDS_FILLS;
}
