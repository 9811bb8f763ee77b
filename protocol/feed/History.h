#pragma once

#include "platform/core/String.h"

#include <array>
#include <compare>
#include <vector>

// One bar of a price history, or a single past trade: then all four prices are equal. Bars are sorted by date, time and
// sequence. Minute bars have the time of their start; weeks and longer the date of their last trading day.
struct VELHistData {
    int date = 0;  // yyyymmdd
    int displayDate = 0;
    int time = 0;  // hhmmss
    int sequence = 0;
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    double volume = 0;  // in the same unit as the quote's volume
    bool operator==(const VELHistData&) const = default;
};

struct BarLength {
    enum Unit { Tick, Minutes, Day, Week, Months };
    Unit unit = Day;
    int count = 1;            // number of minutes or months in a bar
    bool isAdjusted = false;  // adjusted for dividends; for days and longer only
    auto operator<=>(const BarLength&) const = default;
};

// TAData: a record of a data series; values that the type does not have are 0.
struct TAData {
    int date = 0;
    std::array<double, 4> values{};
    bool operator==(const TAData&) const = default;
};

using TextRow = std::vector<CString>;
using TextTable = std::vector<TextRow>;

// An item of a table that the server keeps for a symbol. date is -1 for items without a date.
struct DBItem {
    int date = -1;
    TextRow texts;
};

// A page of text that the server keeps for a symbol. A Chinese character takes two columns.
struct FixPage {
    int columns = 0;
    std::vector<CString> lines;
    bool operator==(const FixPage&) const = default;
};
