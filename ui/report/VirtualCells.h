// Cells for virtual mode, in which one record stands for all rows. Ordinary cell classes are used: the record returns
// the texts in GetItemMetrics, and the report's parent sets up check boxes and buttons at VELT_NM_ITEM_PREDRAW.
#pragma once

#include "ui/report/ButtonCells.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ValueCells.h"

using CQuickRecordItemType = CXTPReportRecordItemText;
using CQuickRecordItemNumber = CReportRecordItemNumber;
using CRecordItemVirtualText = CXTPReportRecordItemText;
using CRecordItemVirtualCheck = CVeltRecItemCheck;
using CRecordItemVirtualButton = CVeltRecItemButton;
using CVirtualIconRecordButton = CVeltRecItemButton;  // a button with a text instead of an icon
