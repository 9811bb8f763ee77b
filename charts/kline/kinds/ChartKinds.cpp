/*
 * Chooses the chart class for a main chart value, and tells whether two values can use the same
 * chart object.
 */
#include "charts/kline/kinds/ChartKinds.h"

#include "charts/kline/kinds/DuelChartWnd.h"
#include "charts/kline/kinds/OXChartWnd.h"
#include "charts/kline/kinds/TLBChartWnd.h"
#include "charts/kline/settings/ChartRecords.h"

std::unique_ptr<CTABaseWnd> MakeChartWnd(int mainChart, IKChartHost& host)
{
    switch (mainChart) {
    case MainChart::PointAndFigure: return std::make_unique<COXChartWnd>(host);
    case MainChart::DualAxis: return std::make_unique<CDuelChartWnd>(host);
    case MainChart::LineBreak: return std::make_unique<CTLBChartWnd>(host);
    default: return std::make_unique<CTAChartWnd>(host);
    }
}

bool ShareChartWnd(int mainChart, int other)
{
    // Two different values share an object only if both take indicators; the special charts stand
    // alone.
    return mainChart == other || (TakesIndicators(mainChart) && TakesIndicators(other));
}
