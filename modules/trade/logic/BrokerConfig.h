// Records of a broker's configuration.
#pragma once

#include "platform/core/String.h"

struct CMarketInfo {
    CString code;  // what follows the last "." of a quote id
    CString name;
    int marketNumber = 0;
    int tradeType = 0;
};

struct CCurrencyInfo {
    CString code, name;
};

namespace ReportKind {
enum : int { Securities = 1, Derivatives = 2, Currency = 3, Emerging = 4 };
}

namespace ReportFlag {
enum : int { Order = 0x01, Fill = 0x04, NoHoldingRefresh = 0x10, Cancel = 0x20, QuantityChange = 0x40, Failed = 0x80 };
}

// How the reports with one ReportCode are treated.
struct CActReportInfo {
    int code = 0;
    int flags = 0;
    CString text;
    int show = 1;
};
