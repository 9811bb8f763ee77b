#pragma once

#include <vector>

// The grid of valid prices: which price step holds in which band of prices. Prices and steps are scaled by `decimals`.
struct SpreadRule {
    static constexpr int OPEN_END = -1;

    struct Band {
        int from = 0;
        int below = OPEN_END;
        int step = 1;
    };

    int number = 0;
    int decimals = 0;
    int fixedStep = 0;  // the same step for all prices; 0: `bands` give the steps
    std::vector<Band> bands;

    int StepAt(int price) const;
    int RoundDown(int price) const;
    int RoundUp(int price) const;
    int NextAbove(int price) const { return RoundUp(price + 1); }
    int NextBelow(int price) const { return RoundDown(price - 1); }
    bool IsOnGrid(int price) const { return RoundDown(price) == price; }
};
