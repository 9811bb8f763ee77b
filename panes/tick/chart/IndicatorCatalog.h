// The real-time indicators that can stand under the tick chart. Their numbers are stored in pages.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

enum class IndicatorUnit { Volume, Orders, Companies, Amount, VolumeEach, Plain, Fine, Percent };

// Up to three figures in each record of a tick series.
struct IndicatorSource {
    int series;
    std::array<int, 3> fields;
    IndicatorUnit unit;
    std::array<int, 3> divisors{};  // fields; 0: none
};

struct IndicatorDef {
    enum Form { OneLine, TwoLines, ThreeLines, Ratio, Difference, Negated };

    int id;
    IndicatorSource source;
    Form form;  // Ratio: the first figure in percent of the first two

    int GetLineCount() const { return form == TwoLines ? 2 : form == ThreeLines ? 3 : 1; }
    IndicatorUnit GetUnit() const { return form == Ratio ? IndicatorUnit::Percent : source.unit; }
};

// As it is worked out for that symbol; nothing unless it is offered for it.
std::optional<IndicatorDef> FindIndicator(int id, const CStockAttr& symbol);
std::vector<int> GetOfferedIndicators(const CStockAttr& symbol);

// `wanted` if it suits the symbol, else the user's last choice for the type of symbol, else the first; 0: none.
int ResolveIndicator(int wanted, const CStockAttr& symbol);
void RememberIndicator(int id, const CStockAttr& symbol);

CString GetIndicatorName(int id);
std::vector<CString> GetIndicatorLineNames(const IndicatorDef& indicator, const CStockAttr& symbol);

// How its values are written: divided by `size`, with the word behind.
struct IndicatorFormat {
    double size = 1;
    int decimals = 0;
    CString word{};
};
IndicatorFormat GetIndicatorFormat(IndicatorUnit unit, const CStockAttr& symbol);
