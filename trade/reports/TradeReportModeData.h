#pragma once

#include "trade/reports/PaneRatios.h"
#include "trade/reports/ReportStyles.h"

class CRegConfig;

// The settings of a main frame's report bar, docked or floating.
struct CTradeReportModeData {
    void Load(const CRegConfig& config);
    void Save(const CRegConfig& config) const;

    ReportLayout layout = ReportLayout::Combined;
    PaneRatios ratios;
};
