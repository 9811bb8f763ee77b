#pragma once

#include "platform/report/ReportControl.h"

// 100,000 made-up trades in virtual mode.
class CTradesReport : public CXTPReportControl {
public:
    CTradesReport();
};
