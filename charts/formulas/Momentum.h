#pragma once

// Oscillators of how fast the price moves. Where nothing else is said, p[0] is the period and there is one line.

#include "charts/formulas/Formula.h"

// Stochastic indicators. p: period, smoothing of K, smoothing of D, JForm.
enum class JForm { ThreeKLessTwoD = 1, ThreeDLessTwoK = 2 };
void CalcRSV(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcKD(const TAColumns&, TALines&, const TAParams&, const TAPass&);     // lines: K, D, RSV
void CalcKDRSV(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // lines: fast K, fast D
void CalcKDJ(const TAColumns&, TALines&, const TAParams&, const TAPass&);    // lines: K, D, J, RSV

// Lines: one for each of the periods p[0] and p[1].
void CalcRSI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcTRIX(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcPsy(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// p: fast, slow and signal period. Lines: DIF, signal, their difference.
void CalcMACD(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Distance of the price from its moving average.
void CalcBias(const TAColumns&, TALines&, const TAParams&, const TAPass&);     // lines: one for each of three periods
void CalcBiasOsc(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // bias over p[0] less bias over p[1]
void CalcMAOsc(const TAColumns&, TALines&, const TAParams&, const TAPass&);    // average over p[0] less that over p[1]
void CalcDPO(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Change of the price against earlier bars.
void CalcMTM(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // lines: momentum, its average
void CalcACC(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcMO(const TAColumns&, TALines&, const TAParams&, const TAPass&);
// lines: rate of change, its average over p[1]
void CalcRC(const TAColumns&, TALines&, const TAParams&, const TAPass&);
// by how much the average has changed within p[1] bars
void CalcMAM(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Lines, in points: DKX, its average, the close.
void CalcDKX(const TAColumns&, TALines&, const TAParams&, const TAPass&);
