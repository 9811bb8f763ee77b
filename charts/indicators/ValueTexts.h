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
    Turnover,         // Compact, also on the axis
    Price,            // from ticks, to the decimals of the symbol
    PriceDifference,  // from ticks, to two decimals or more
    Money,            // volume x ticks
    VolumePerPrice,   // volume / ticks
    Fraction,         // shown as percent
    KnownFraction,    // Fraction; 0 means unknown
    KnownPlain,       // 0 means unknown
    Volume,           // a volume of the chart's bars
    Quantity,         // lots or contracts; for an index in ten thousands
    OrderQuantity,    // in ten thousands only for a whole market
    Revenue,          // ten thousands, or hundred millions when large
    Declared,         // two counts, then as Revenue
    Holding,          // a ratio, then two counts
    DayTrade,         // a Quantity, then a ratio
    DayTradeMoney,    // from thousands
};

enum class TAUnit {
    None,
    Percent,
    Sheets,
    Contracts,
    Companies,
    // By the kind of symbol
    Lots,
    Margin,
    ShortSales,
    NetBuying,
    Orders,
    Volume,
    DayTradeMoney,
    // By series and size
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

    // "N/A" for TA_EMPTY.
    CString FormatValue(double value, int series) const;
    // the number in full, where FormatValue would end in K, M or 億
    CString FormatNumber(double value, int series) const;

    // For a mark of the axis, and with one decimal more for any value between the marks.
    CString FormatAxisLabel(double value) const { return FormatOnAxis(value, false, TAScaling::Allowed); }
    CString FormatAxisValue(double value, TAScaling scaling) const { return FormatOnAxis(value, true, scaling); }

    // Whether FormatValue gives a number, which may take a unit.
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
