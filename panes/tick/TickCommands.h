#pragma once

#include "platform/core/Types.h"

// The commands of a tick pane's menu.
namespace TickCommand {
enum : UINT {
    BenchmarksFromBar = 7103,
    ShowTitle = 7502,
    Benchmarks = 7511,
    Indicator = 7512,
    KindBase = 7515,        // the first of a range: add a TickKind
    PriceLabelBase = 7570,  // the first of a range: add a PriceLabelMode
    PriceRangeBase = 7572,  // the first of a range: add a PriceRangeMode
};
}
