#pragma once

#include "platform/core/String.h"

#include <array>
#include <compare>
#include <vector>

// A bar of a finished day. Keys (date, time, sequence) strictly rise along a history.
// Minute bars carry the time of their start; weeks and longer the date of their last trading day.
// A past tick is a bar whose four prices are equal.
struct VELHistData {
    int date = 0;  // yyyymmdd
    int displayDate = 0;
    int time = 0;  // hhmmss
    int sequence = 0;
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    double volume = 0;  // in the units of the quote
    bool operator==(const VELHistData&) const = default;
};

struct BarLength {
    enum Unit { Tick, Minutes, Day, Week, Months };
    Unit unit = Day;
    int count = 1;            // of minutes or months
    bool isAdjusted = false;  // for dividends; days and longer only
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

// The items of a symbol's table, with the date of each (-1: none).
struct DBItem {
    int date = -1;
    TextRow texts;
};

// A page of text that the server keeps for a symbol. A Chinese character takes two columns.
struct FixPage {
    int columns = 0;
    std::vector<CString> lines;  // a line for each row
    bool operator==(const FixPage&) const = default;
};
