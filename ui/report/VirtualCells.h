// The cells of the one row that stands for all in virtual mode. Ordinary cells do: their record gives the texts in
// GetItemMetrics, and the report's parent sets up ticks and buttons at VELT_NM_ITEM_PREDRAW.
#pragma once

#include "ui/report/ButtonCells.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ValueCells.h"

using CQuickRecordItemType = CXTPReportRecordItemText;
using CQuickRecordItemNumber = CReportRecordItemNumber;
using CRecordItemVirtualText = CXTPReportRecordItemText;
using CRecordItemVirtualCheck = CVeltRecItemCheck;
using CRecordItemVirtualButton = CVeltRecItemButton;
using CVirtualIconRecordButton = CVeltRecItemButton;  // our row buttons carry words
