// Pushed reports become orders. Quantities come out in shares or contracts, and `report.flags` tells what happened.
// Nothing comes of a record that is no report, is marked as not to be told, or has an impossible time.
#pragma once

#include "modules/trade/logic/Order.h"

// Flags that only the telling of reports knows, beside ReportFlag.
namespace MoreReportFlag {
constexpr int PreOrder = 0x02, OnlyWhenFailed = 0x800, PriceChange = 0x1000;
}

// ReportOrigin: the channel that a record came on.
struct ReportOrigin {
    CString tsid;
    CString accountId, accountText;
    int accountKind = AccountKind::Any;
};

std::optional<COrder> ReadKeyedReport(cstr text, const ReportOrigin& origin);  // reads numbered fields
std::optional<COrder> ReadFixedReport(cstr text, const ReportOrigin& origin);  // reads fields at fixed places

bool HasFailed(const COrder& report);
int GetReportKind(int dealType);  // answers a ReportKind
