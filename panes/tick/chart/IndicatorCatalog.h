// The real-time indicators that can be shown below the tick chart. Page files store their numbers.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

enum class IndicatorUnit { Volume, Orders, Companies, Amount, VolumeEach, Plain, Fine, Percent, FinePercent };

// A value for an indicator: a field of a record, or computed from two fields.
struct IndicatorFigure {
    enum Rule { Alone, Per, WholeOfPercent };

    constexpr IndicatorFigure(int first = 0, Rule how = Alone, int second = 0)
        : field(first)
        , rule(how)
        , other(second)
    {
    }

    int field;  // the field of a record that the figure reads; 0: the figure is not used
    Rule rule;
    int other;
};

// Up to three figures for each record of a tick series.
struct IndicatorSource {
    int series;
    std::array<IndicatorFigure, 3> figures;
    IndicatorUnit unit;
};

struct IndicatorDef {
    enum Form {
        OneLine,
        TwoLines,
        ThreeLines,
        Negated,
        // Ratio, Share and Difference make one line of the first two figures.
        Ratio,  // the first as a percentage of both together
        Share,  // the first as a percentage of the second
        Difference,
    };
    enum Positive { None = 0, First = 1, Second = 2, Both = First | Second };

    int id;
    IndicatorSource source;
    Form form;
    Positive needs = None;  // figures that must be above 0, or the indicator has no value

    int GetLineCount() const { return form == TwoLines ? 2 : form == ThreeLines ? 3 : 1; }
    bool IsPercentScale() const { return form == Ratio || form == Share; }
    // Returns the unit of the indicator's values. One stock's share of its market's turnover is tiny, so it gets more
    // decimals.
    IndicatorUnit GetUnit() const
    {
        const bool isMoneyShare = form == Share && source.unit == IndicatorUnit::Amount;
        return isMoneyShare ? IndicatorUnit::FinePercent : IsPercentScale() ? IndicatorUnit::Percent : source.unit;
    }
};

// The indicator as it is computed for `symbol`; nothing for an unknown `id`.
std::optional<IndicatorDef> FindIndicator(int id, const CStockAttr& symbol);

// The indicators that the user can choose for a symbol
std::vector<int> GetOfferedIndicators(const CStockAttr& symbol);
bool IsIndicatorValid(int id, const CStockAttr& symbol);
int GetDefaultIndicator(const CStockAttr& symbol);  // the indicator that is shown until the user chooses one; 0: none
bool HasIndicatorData(const CStockAttr& symbol);    // False when the symbol has no data for any indicator.

// ResolveIndicator returns `wanted` if it suits the symbol. Otherwise it returns the indicator that the user last chose
// for this type of symbol, or the default one.
int ResolveIndicator(int wanted, const CStockAttr& symbol);
void RememberIndicator(int id, const CStockAttr& symbol);

CString GetIndicatorName(int id);
// The names that the legend shows for the indicator's lines. If a line is computed from two figures, the names of these
// figures may come first.
std::vector<CString> GetLegendNames(const IndicatorDef& indicator, const CStockAttr& symbol);

// The format of an indicator's values: divided by `size`, and followed by `word`.
struct IndicatorFormat {
    double size = 1;
    int decimals = 0;
    CString word{};
    int cursorDecimals = decimals;  // decimals of a value under the cross-hair, which may lie between two values
};
IndicatorFormat GetIndicatorFormat(IndicatorUnit unit, const CStockAttr& symbol);
