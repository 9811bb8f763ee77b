// A report as it stands on paper.
#pragma once

#include "platform/printing/PrintedTable.h"

class CXTPReportControl;

// All rows, in sight or not, in the order shown, and in black. Columns of ticks and buttons are left out.
PrintedTable PrintedTableOf(CXTPReportControl& report);
