// The real-time indicators that can stand under the tick chart. Their numbers are stored in pages.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

enum class IndicatorUnit { Volume, Orders, Companies, Amount, VolumeEach, Plain, Fine, Percent, FinePercent };

// A field of a record, or what two of them make together.
struct IndicatorFigure {
    enum Rule { Alone, Per, WholeOfPercent };

    constexpr IndicatorFigure(int first = 0, Rule how = Alone, int second = 0)
        : field(first)
        , rule(how)
        , other(second)
    {
    }

    int field;  // 0: there is no such figure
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
        // One line out of the first two figures
        Ratio,  // the first in percent of both
        Share,  // the first in percent of the second
        Difference,
    };
    enum Positive { None = 0, First = 1, Second = 2, Both = First | Second };

    int id;
    IndicatorSource source;
    Form form;
    Positive needs = None;  // without these figures above 0 there is no value

    int GetLineCount() const { return form == TwoLines ? 2 : form == ThreeLines ? 3 : 1; }
    bool IsPercentScale() const { return form == Ratio || form == Share; }
    // One stock's share of its market's turnover is tiny, so its percent has more decimals.
    IndicatorUnit GetUnit() const
    {
        const bool isMoneyShare = form == Share && source.unit == IndicatorUnit::Amount;
        return isMoneyShare ? IndicatorUnit::FinePercent : IsPercentScale() ? IndicatorUnit::Percent : source.unit;
    }
};

// The indicator as it is worked out for a symbol; nothing for an unknown number.
std::optional<IndicatorDef> FindIndicator(int id, const CStockAttr& symbol);

// What the user may choose
std::vector<int> GetOfferedIndicators(const CStockAttr& symbol);
bool IsIndicatorValid(int id, const CStockAttr& symbol);
int GetDefaultIndicator(const CStockAttr& symbol);  // 0: none
bool HasIndicatorData(const CStockAttr& symbol);    // false: its chart has no such area

// `wanted` if it suits the symbol, else the user's last choice for the type of symbol, else the default.
int ResolveIndicator(int wanted, const CStockAttr& symbol);
void RememberIndicator(int id, const CStockAttr& symbol);

CString GetIndicatorName(int id);
// The names of the indicator's lines; before a line that is made of two figures, theirs may stand.
std::vector<CString> GetLegendNames(const IndicatorDef& indicator, const CStockAttr& symbol);

// How its values are written: divided by `size`, with the word behind.
struct IndicatorFormat {
    double size = 1;
    int decimals = 0;
    CString word{};
    int cursorDecimals = decimals;  // decimals of a height between the values
};
IndicatorFormat GetIndicatorFormat(IndicatorUnit unit, const CStockAttr& symbol);
