// The values that get a label on an axis, far enough apart for texts of `lineHeight`.
#pragma once

#include "panes/tick/chart/ChartScales.h"
#include "panes/tick/chart/PriceRange.h"

// Labels for the reference price, both ends, and up to three prices on either side. Rates have round numbers instead.
std::vector<int> BuildPriceLabels(const CStockAttr& symbol, int reference, const ValueScale& scale, int lineHeight);

// The labels from the bottom up. None comes near the top, where the lowest label of the area above is.
std::vector<double> BuildVolumeLabels(const ValueScale& scale, int lineHeight);
std::vector<double> ChooseRoundLabels(const ValueScale& scale, double step, int lineHeight);

// 1, 2 or 5 times a power of ten, so that `span` is cut into at most `parts` steps.
double GetRoundStep(double span, int parts);
