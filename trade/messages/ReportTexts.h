// The texts of reports, as popups and message centre show them.
#pragma once

#include "modules/trade/logic/Order.h"

struct ActReportContent {
    CString status, account, detail;  // the texts of a report; `detail` may have several lines
    CString time;

    bool operator==(const ActReportContent&) const = default;
};

// Formats a report. If the order has a `stateText`, that is used as the status.
ActReportContent GetReportContent(const COrder& report);

CString GetReportTitle(const COrder& report);
CString FormatFillText(const COrder& report);
CString FormatFailure(const COrder& order, bool isNewOrder);

// The text with which OpenTradeViewBySpec shows the report's order.
CString BuildActReportViewSpec(const COrder& report);
