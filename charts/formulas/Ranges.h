#pragma once

// Oscillators of the bars' ranges. Where nothing else is said, p[0] is the period and there is one line.

#include "charts/formulas/Formula.h"

// AR, BR and ADO: strength of the buyers against the open, against the close before, and within one bar.
void CalcAR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcBR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcADO(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcHLO(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Accumulation and distribution; both are 0 at the pass's origin.
void CalcADI(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // in points
void CalcWAD(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// How far the price moves, whatever the direction.
void CalcATR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcVHF(const TAColumns&, TALines&, const TAParams&, const TAPass&);
// p: period of the smoothing, number of bars summed
void CalcMI(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// How strongly the price moves up and down.
void CalcDMI(const TAColumns&, TALines&, const TAParams&, const TAPass&);     // lines: +DI, -DI, ADX
void CalcDMIOsc(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // +DI less -DI

// Lines: one for each of three periods.
void CalcCCI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcWil(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Buying pressure over three periods, smoothed over p[3].
void CalcOscillator(const TAColumns&, TALines&, const TAParams&, const TAPass&);
