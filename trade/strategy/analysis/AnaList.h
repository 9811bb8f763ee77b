#pragma once

#include "trade/strategy/StrategyLegs.h"

// The analysed legs, the result of the last calculation, and which part of it is shown.
struct CAnaList {
    enum Selection : int { AllLines = 0, Combination = 1, FirstLeg = 2 };

    struct ValueKind {
        UINT nameId;
        double OptionCalcEng::Point::*value;
    };
    static std::span<const ValueKind> GetValueKinds();  // profit, then the Greeks

    struct Line {
        CString name;
        int leg;  // index of the leg that this line shows; -1: the line of the whole combination
        std::span<const OptionCalcEng::Point> points;
    };

    // Lines to draw: first the combination, if it is chosen, then the legs. Empty if there is no result.
    std::vector<Line> GetShownLines() const;
    int GetPriceAt(int point) const { return result->lowest + point * result->step; }
    int FindPoint(double price) const;  // returns the index of the calculated point that is nearest to `price`

    // Sum of the positive deltas, divided by that of the negative ones.
    std::optional<double> GetDeltaNeutralRatio(int point) const;
    CString DescribeWhatIsMissing() const;  // why there is no result

    static CString NameOf(const COrder& leg);

    std::vector<COrder> legs;
    std::optional<OptionCalcEng::Analysis> result;
    // selection: at first only the combination is shown, because the curves of single legs would make its own curve
    // look flat.
    int selection = Combination;
    int valueKind = 0;
};
