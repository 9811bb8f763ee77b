#pragma once

// Moving averages and the bands around them.

#include "charts/formulas/Formula.h"

enum class AverageType { Simple, Exponential, Weighted };
enum class PriceSource { Close, High, Low, Typical, WeightedClose, Mean };

constexpr int MAX_BANDS_PER_SIDE = 5;

// Moving average. p: period, AverageType, PriceSource.
void CalcMA(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// p: period, upper and lower step, lines on each side. Lines from the highest to the lowest, the average in the middle.
// The steps are hundredths of a standard deviation for the bands, percent for the channel.
void CalcBBands(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcMAChannel(const TAColumns&, TALines&, const TAParams&, const TAPass&);
int GetBandsPerSide(const TAParams& p);

// p: period, upper and lower step, period of the average. Lines: width in percent, its average, position of the close
// between the bands in percent.
void CalcBandB(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// Three smoothed averages, each shifted to later bars. Lines: jaw, teeth, lips.
void CalcAlligator(const TAColumns&, TALines&, const TAParams&, const TAPass&);
