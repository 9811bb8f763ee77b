// Printing of reports.
#pragma once

#include "platform/printing/PrintedTable.h"

class CXTPReportControl;

// All rows, visible or not, in the order shown and in black. Columns with check boxes or buttons are left out.
PrintedTable PrintedTableOf(CXTPReportControl& report);
