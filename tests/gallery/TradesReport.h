#pragma once

#include "platform/report/ReportControl.h"

// A table of 100,000 made-up trades, whose rows are made when they are painted.
class CTradesReport : public CXTPReportControl {
public:
    CTradesReport();
};
