#pragma once

#include "platform/core/String.h"

class CColorSet;

// The colours of the style for web pages that draw charts, as a script object: "{ChartBackground:{R:0,G:0,B:0}, ...}".
const CString& GetChartStyleText(const CColorSet& colors);
