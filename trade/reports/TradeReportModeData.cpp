/*
 * Loads and saves the layout and pane ratios of a report bar in one section of the configuration.
 */
#include "trade/reports/TradeReportModeData.h"

#include "platform/settings/RegConfig.h"

void CTradeReportModeData::Load(const CRegConfig& config, cstr from)
{
    section = from;
    ratios = *AttrText<PaneRatios>::Read(config.Load(section, "PaneRatio", ""));
    layout = static_cast<ReportLayout>(config.Load(section, "Layout", 0));
    // A stored number that matches no layout becomes Combined, so other code need only handle the
    // three known ones.
    if (layout != ReportLayout::Vertical && layout != ReportLayout::Horizontal)
        layout = ReportLayout::Combined;
}

void CTradeReportModeData::Save(const CRegConfig& config) const
{
    config.Save(section, "PaneRatio", AttrText<PaneRatios>::Write(ratios));
    config.Save(section, "Layout", static_cast<int>(layout));
}
