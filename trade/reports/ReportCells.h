// Texts of the cells of a report, and how they compare.
#pragma once

#include "modules/trade/logic/Order.h"
#include "trade/reports/ReportColumns.h"

#include <variant>

// An order of two legs takes two rows.
enum class RowLeg { First, Second };

struct ReportCell {
    const COrder& order;
    ReportMarket market;
    RowLeg leg = RowLeg::First;
    bool trimsPrices = false;  // drops needless zeros, as prices of stocks always do
};

CString GetCellText(ReportField field, const ReportCell& cell);
char GetShownSide(const ReportCell& cell);
bool HoldsData(ReportField field);  // false: buttons and the like
bool IsFigure(ReportField field);

// ReportSortKey: texts come before numbers. CReportRows works it out only when the row comes, so a value that changes
// with time, such as an age, gives the moment that it counts from.
using ReportSortKey = std::variant<CString, double>;

ReportSortKey GetSortKey(ReportField field, const ReportCell& cell);
