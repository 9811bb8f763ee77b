/*
 * Maps layouts to the functions that create their views; a lookup gives report layouts to the
 * shared report maker before it consults the registered ones.
 */
#include "trade/reports/TradeQueryViews.h"

#include "trade/reports/QuickLayouts.h"
#include "trade/reports/QuickReportPane.h"

namespace {

std::map<int, TradeQueryViewMaker>& GetMakers()
{
    // Built at first use, so static registrations in other source files work in whatever order
    // those files are initialised.
    static std::map<int, TradeQueryViewMaker> makers;
    return makers;
}

std::unique_ptr<CWnd> MakeReport(CWnd& pane, CQuickReportModeData& settings)
{
    auto report = std::make_unique<CQuickReportPane>(settings);
    return report->Create(&pane) ? std::move(report) : nullptr;
}

}  // namespace

TradeQueryView::TradeQueryView(std::initializer_list<int> layouts, TradeQueryViewMaker make)
{
    for (const int layout : layouts)
        GetMakers()[layout] = make;
}

TradeQueryViewMaker FindViewForLayout(int layout)
{
    if (ReportKindOf(layout))
        return MakeReport;
    return GetMakers().contains(layout) ? GetMakers().at(layout) : nullptr;
}
