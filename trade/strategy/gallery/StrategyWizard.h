#pragma once

#include "modules/trade/logic/options/OptionSeries.h"

class CWnd;

// Runs the wizard: "CRule33" asks for the user's view of the market on three pages, "CRule34" on one. Returns the
// suggested strategy; empty if there is none.
CStrategyPackVector RunStrategyWizard(cstr ruleName, cstr caption, CWnd& owner);
