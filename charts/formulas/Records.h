#pragma once

// Formulas over a data series: up to four values a bar, which any bar may lack.

#include "charts/formulas/Formula.h"

// One bar's record. A missing value reads as NaN, so that whatever is computed from it is missing too.
class TARecord {
public:
    TARecord(const TAColumns& bars, int bar)
        : m_bars(bars)
        , m_bar(bar)
    {
    }

    double operator[](int value) const;
    TARecord Before() const { return {m_bars, m_bar - 1}; }
    bool IsFirst() const { return m_bar == 0; }

private:
    const TAColumns& m_bars;
    int m_bar;
};

// A line that needs no more than a bar's record and the one before it.
using TAExpression = double (*)(const TARecord&);

// Fills `line` by `expression`. A result that is not finite (a missing value, a division by 0) leaves the bar empty.
void CalcExpression(const TAColumns& bars, TALine line, TAExpression expression, const TAPass& pass);

// Running totals from the pass's origin on; they are carried across bars without a record.
void CalcNetBuying(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // total of value 0, value 0
void CalcNetTotal(const TAColumns&, TALines&, const TAParams&, const TAPass&);   // total of value 0 less value 1

// Market breadth over p[0] bars. Values: rising and falling issues, then their volumes.
void CalcADR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcOBOS(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcBBRatio(const TAColumns&, TALines&, const TAParams&,
                 const TAPass&);  // share of the rising issues, its average
void CalcSTIX(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcARMS(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // of one bar
void CalcOTI(const TAColumns&, TALines&, const TAParams&, const TAPass&);   // CalcARMS over OTI_PERIOD bars
constexpr int OTI_PERIOD = 10;

// Lines: averages over p[0] and p[1] of the third, which is value 1 less value 0.
void CalcDistriIndex(const TAColumns&, TALines&, const TAParams&, const TAPass&);
