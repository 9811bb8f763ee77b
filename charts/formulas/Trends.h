#pragma once

// Price levels that tell where a trend stands and where it turns.

#include "charts/formulas/Formula.h"

// Lines, all calculated from the bar before: AH, NH, CDP, NL, AL.
void CalcCDP(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// p: first acceleration and its step in hundredths, its limit in tenths.
void CalcSAR(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// p: conversion period, base period (also the shift), period of the second span.
// The two spans run ahead of the prices, into the places after the last bar.
enum IKHLine { IKH_CONVERSION, IKH_BASE, IKH_LAGGING, IKH_FIRST_SPAN, IKH_SECOND_SPAN };
void CalcIKH(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// The lines of a formula that draws a box for each bar, from BOX_FROM to BOX_TO. p[0]: the number of bars (tower line)
// or boxes (three-line break) that a close must pass to turn the trend.
enum BoxLine { BOX_FROM, BOX_TO, BOX_TREND, BOX_TREND_BEFORE };
enum BoxTrend { TREND_RISING = 1, TREND_FALLING = 2, TREND_NONE = 3 };
void CalcTWR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcTLB(const TAColumns&, TALines&, const TAParams&, const TAPass&);
