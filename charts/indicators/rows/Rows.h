#pragma once

// The tables of all indicators, a file for each category, in the order in which they are offered.
// Above a row stand the texts of its string ids, unless its formula or DataType bears the name: the indicator's name,
// then those of its series.

#include "charts/indicators/Spec.h"

using TARows = std::span<const TASpec>;

TARows GetTechnicalRows();
TARows GetVolumeRows();
TARows GetSymbolRows();
TARows GetMarketRows();
TARows GetDerivativeRows();
TARows GetWarrantRows();
TARows GetOverlayRows();
