#pragma once

#include "trade/reports/PaneRatios.h"
#include "trade/reports/ReportStyles.h"

class CRegConfig;

// The settings of a main frame's report bar, docked or floating.
struct CTradeReportModeData {
    void Load(const CRegConfig& config, cstr from);
    void Save(const CRegConfig& config) const;  // saves to the section from which Load has read

    ReportLayout layout = ReportLayout::Combined;
    PaneRatios ratios;
    CString section;
};
