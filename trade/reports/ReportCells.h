// The texts in the cells of a report, and the keys by which rows are sorted.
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
    bool trimsPrices = false;  // true: leaves out zeros at the end; prices of stocks never have them
};

CString GetCellText(ReportField field, const ReportCell& cell);
char GetShownSide(const ReportCell& cell);
bool HoldsData(ReportField field);  // false for columns with buttons or check boxes
bool IsFigure(ReportField field);

// ReportSortKey: the value by which rows are sorted; texts come before numbers. It is calculated only once for a row,
// so a field that changes with time, such as an age, must return a fixed moment.
using ReportSortKey = std::variant<CString, double>;

ReportSortKey GetSortKey(ReportField field, const ReportCell& cell);
