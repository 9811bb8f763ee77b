#pragma once

#include "platform/core/Types.h"

enum class ReportGround { Light, Dark };

// The colours of the cells of query reports, by number. One that is not listed is that of plain text.
COLORREF GetReportColor(ReportGround ground, int id);
