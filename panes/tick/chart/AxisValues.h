// Which values the axes name, so that their texts, `lineHeight` high, do not touch.
#pragma once

#include "panes/tick/chart/ChartScales.h"
#include "panes/tick/chart/PriceRange.h"

// The reference, both ends, and up to three prices on either side. A rate has round numbers instead.
std::vector<int> BuildPriceLabels(const CStockAttr& symbol, int reference, const ValueScale& scale, int lineHeight);

// The labels from the bottom up; none comes near the top, where the area above has its last label.
std::vector<double> BuildVolumeLabels(const ValueScale& scale, int lineHeight);
std::vector<double> ChooseRoundLabels(const ValueScale& scale, double step, int lineHeight);

// 1, 2 or 5 times a power of ten that cuts the span into at most so many parts.
double GetRoundStep(double span, int parts);
