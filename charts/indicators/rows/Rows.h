#pragma once

// The tables of all indicators, a file for each category, in the order in which they are offered. In these files a
// comment above an indicator gives the texts behind its string ids: its name, then the names of its series. An
// indicator whose formula or DataType already says its name has no such comment.

#include "charts/indicators/Spec.h"

using TARows = std::span<const TASpec>;

TARows GetTechnicalRows();
TARows GetVolumeRows();
TARows GetSymbolRows();
TARows GetMarketRows();
TARows GetDerivativeRows();
TARows GetWarrantRows();
TARows GetOverlayRows();
