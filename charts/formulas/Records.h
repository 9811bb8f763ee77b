#pragma once

// Formulas over a data series, which has up to four values for a bar, or none.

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

// Calculates a line's value from a bar's record and the one before it.
using TAExpression = double (*)(const TARecord&);

// Fills `line` by `expression`. A result that is not finite (a missing value, a division by 0) leaves the bar empty.
void CalcExpression(const TAColumns& bars, TALine line, TAExpression expression, const TAPass& pass);

// Running totals from the pass's origin on. A bar without a record keeps the total of the bar before.
void CalcNetBuying(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // lines: total of value 0, value 0
void CalcNetTotal(const TAColumns&, TALines&, const TAParams&, const TAPass&);   // total of value 0 less value 1

// Market breadth over p[0] bars. Values: rising and falling issues, then their volumes.
void CalcADR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcOBOS(const TAColumns&, TALines&, const TAParams&, const TAPass&);
// Lines: share of the rising issues, its average.
void CalcBBRatio(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcSTIX(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcARMS(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // uses only the bar's own record
void CalcOTI(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // the ratio of CalcARMS over OTI_PERIOD bars
constexpr int OTI_PERIOD = 10;

// Line 2 is value 1 less value 0; lines 0 and 1 are its averages over p[0] and p[1].
void CalcDistriIndex(const TAColumns&, TALines&, const TAParams&, const TAPass&);
