// The words of a report.
#pragma once

#include "modules/trade/logic/Order.h"

struct ActReportContent {
    CString status, account, detail;  // `detail` may have several lines
    CString time;

    bool operator==(const ActReportContent&) const = default;
};

// The order's `stateText`, where it has one, stands for the status.
ActReportContent GetReportContent(const COrder& report);

CString GetReportTitle(const COrder& report);
CString FormatFillText(const COrder& report);
CString FormatFailure(const COrder& order, bool isNewOrder);

// Specification with which OpenTradeViewBySpec shows the order.
CString BuildActReportViewSpec(const COrder& report);
