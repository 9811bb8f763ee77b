#pragma once

// The rows of all indicators, a file for each category, in the order in which they are offered.
// Above each row stand the texts of its string ids: the name, then those of the series.

#include "charts/indicators/Spec.h"

using TARows = std::span<const TASpec>;

TARows GetTechnicalRows();
TARows GetVolumeRows();
TARows GetSymbolRows();
TARows GetMarketRows();
TARows GetDerivativeRows();
TARows GetWarrantRows();
TARows GetOverlayRows();
