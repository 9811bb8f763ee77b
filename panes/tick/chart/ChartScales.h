// Scales that map places and values to pixels, and back. They can be used for any chart.
#pragma once

#include <optional>

struct PlaceScale {
    int left = 0;  // x position of `firstPlace`
    int firstPlace = 0;
    double pixelsPerPlace = 1;

    int ToX(int place) const { return left + static_cast<int>((place - firstPlace) * pixelsPerPlace); }
    bool operator==(const PlaceScale&) const = default;
};

struct ValueScale {
    struct Anchor {
        double value = 0;
        int y = 0;
        bool operator==(const Anchor&) const = default;
    };

    int ToY(double value) const;
    double ToValue(int y) const;
    bool operator==(const ValueScale&) const = default;

    Anchor low;
    Anchor high;
    std::optional<Anchor> knee{};  // a value between low and high at which the scale changes its slope
    bool isLogarithmic = false;    // values below 1 are drawn like 1
};
