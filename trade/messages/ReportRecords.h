// Turns pushed reports into orders. Quantities are in shares or contracts, and `report.flags` tells what happened.
// Returns nothing for a record that isn't a report, is marked as not to be shown, or has an invalid time.
#pragma once

#include "modules/trade/logic/Order.h"

// Flags in addition to ReportFlag, used only for showing reports.
namespace MoreReportFlag {
constexpr int PreOrder = 0x02, OnlyWhenFailed = 0x800, PriceChange = 0x1000;
}

// ReportOrigin: the connection on which a record arrived.
struct ReportOrigin {
    CString tsid;
    CString accountId, accountText;
    int accountKind = AccountKind::Any;
};

// reads a record whose fields are numbered
std::optional<COrder> ReadKeyedReport(cstr text, const ReportOrigin& origin);
// reads a record whose fields are at fixed positions
std::optional<COrder> ReadFixedReport(cstr text, const ReportOrigin& origin);

bool HasFailed(const COrder& report);
int GetReportKind(int dealType);  // returns a ReportKind
