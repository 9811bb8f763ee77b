#pragma once

#include "modules/trade/logic/options/OptionSeries.h"

class CWnd;

// "CRule33" asks for a view of the market on three pages, "CRule34" on one. Answers the suggested strategy, or nothing.
CStrategyPackVector RunStrategyWizard(cstr ruleName, cstr caption, CWnd& owner);
