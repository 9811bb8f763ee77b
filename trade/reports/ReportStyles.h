// Columns of the report panes' layouts, in their order.
#pragma once

#include "trade/reports/ReportColumns.h"

#include <vector>

enum class ReportLayout { Combined = 0, Vertical = 1, Horizontal = 2 };  // the numbers are stored

struct ReportStyle {
    std::vector<ReportField> fields;  // from left to right
    bool trimsPrices = false;
    UINT orderedCaptionId = 0;  // replaces the usual caption
};

ReportStyle GetTradeReportStyle(ReportLayout layout, ReportMarket market, ReportSide side);
ReportStyle GetQuickReportStyle(int quickLayout, bool isSummary);  // a report layout of QuickLayouts.h
