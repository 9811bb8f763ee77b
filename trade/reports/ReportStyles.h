// Which columns the layouts of the report panes show, and in which order.
#pragma once

#include "trade/reports/ReportColumns.h"

#include <vector>

enum class ReportLayout { Combined = 0, Vertical = 1, Horizontal = 2 };  // the numbers are stored

struct ReportStyle {
    std::vector<ReportField> fields;  // columns from left to right
    bool trimsPrices = false;
    UINT orderedCaptionId = 0;  // id of the title for the column Ordered; 0: the usual title
};

ReportStyle GetTradeReportStyle(ReportLayout layout, ReportMarket market, ReportSide side);
// Returns the columns of a layout of the trade query pane. `quickLayout`: a layout in QuickLayouts.h that shows orders
// or fills.
ReportStyle GetQuickReportStyle(int quickLayout, bool isSummary);
