#pragma once

#include "modules/xml/AttrSet.h"

// PaneRatios: place of the bar between orders and fills, as a share of the pane. 0: in the middle.
struct PaneRatios {
    double first = 0;   // fraction of the height, when the fills are below the orders
    double second = 0;  // fraction of the width, when the fills are beside the orders
};

template <>
struct AttrText<PaneRatios> {
    static CString Write(const PaneRatios& ratios) { return fmt::format("{:f},{:f}", ratios.first, ratios.second); }

    static std::optional<PaneRatios> Read(cstr text)
    {
        const std::vector<CString> parts = Split(text, ',');
        const auto share = [&](std::size_t place) {
            const double value = place < parts.size() ? ParseNumber<double>(Trimmed(parts[place])).value_or(0) : 0;
            return value > 0 ? std::min(value, 1.0) : 0;
        };
        return PaneRatios{share(0), share(1)};
    }
};
