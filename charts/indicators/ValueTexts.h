#pragma once

// How an indicator's values read in titles, in legends and on its axis.

#include "charts/indicators/ValueAxis.h"
#include "platform/core/String.h"

class CStockAttr;
class ITAChart;

enum class TANumber {
    Plain,  // two decimals
    Whole,
    Fine,             // four decimals
    Compact,          // 12.3K, 4.56M
    Turnover,         // like Compact, and also shortened on the axis
    Price,            // a price in ticks, written with the symbol's decimals
    PriceDifference,  // a difference in ticks, written with at least two decimals
    Money,            // an amount of money: a volume times a price in ticks
    VolumePerPrice,   // a volume divided by a price in ticks
    Fraction,         // a part of 1, shown in percent
    KnownFraction,    // like Fraction, but 0 means unknown
    KnownPlain,       // like Plain, but 0 means unknown
    Volume,           // a volume of the chart's bars
    Quantity,         // lots or contracts; for an index in ten thousands
    OrderQuantity,    // lots or contracts of orders; for a whole market in ten thousands
    Revenue,          // ten thousands, or hundred millions when large
    Declared,         // series 0 and 1 are counts, series 2 is written like Revenue
    Holding,          // series 0 is a ratio, the others are counts
    DayTrade,         // series 0 is written like Quantity, series 1 is a ratio
    DayTradeMoney,    // an amount of money in thousands
};

enum class TAUnit {
    None,
    Percent,
    Sheets,
    Contracts,
    Companies,
    // Units whose word depends on the kind of symbol
    Lots,
    Margin,
    ShortSales,
    NetBuying,
    Orders,
    Volume,
    DayTradeMoney,
    // Units whose word depends on the series and the size of its values
    Revenue,
    Declared,
    DayTrade,
    Holding,
};

// Whether a label may end in K or M.
enum class TAScaling { Allowed, None };

// The texts of one indicator on one symbol's chart.
class CTAValueTexts {
public:
    CTAValueTexts(const CStockAttr& symbol, const ITAChart& chart, const TAValueAxis& axis, TANumber number,
                  TAUnit unit);

    // Writes a value without its unit; "N/A" for TA_EMPTY.
    CString FormatValue(double value, int series) const;
    // FormatNumber writes the number in full, where FormatValue would end in K, M or 億. Its unit is GetNumberUnit.
    CString FormatNumber(double value, int series) const;
    CString GetNumberUnit(int series) const;

    // FormatAxisLabel writes the marks of the axis; FormatAxisValue writes any value between them, with one more
    // decimal.
    CString FormatAxisLabel(double value) const { return FormatOnAxis(value, false, TAScaling::Allowed); }
    CString FormatAxisValue(double value, TAScaling scaling) const { return FormatOnAxis(value, true, scaling); }

    // False: FormatValue returns a text such as "N/A", which takes no unit.
    bool IsKnown(double value) const;
    CString GetUnitText(int series) const;

private:
    CString FormatOnAxis(double value, bool finer, TAScaling scaling) const;
    CString FormatQuantity(double value) const;
    CString FormatMoney(double value, bool withDecimals) const;
    double GetFactor() const;
    double GetDivisor() const;
    int GetPriceDecimals() const;

    const CStockAttr& m_symbol;
    const ITAChart& m_chart;
    const TAValueAxis& m_axis;
    TANumber m_number;
    TAUnit m_unit;
};

CString GetNoValueText();
