#pragma once

#include "trade/strategy/StrategyLegs.h"

// The analysed legs, what was last worked out for them, and which of it the user looks at.
struct CAnaList {
    enum Selection : int { AllLines = 0, Combination = 1, FirstLeg = 2 };

    struct ValueKind {
        UINT nameId;
        double OptionCalcEng::Point::*value;
    };
    static std::span<const ValueKind> GetValueKinds();  // profit, then the Greeks

    struct Line {
        CString name;
        int leg;  // -1: the combination
        std::span<const OptionCalcEng::Point> points;
    };

    // Empty without a result. The combination, where it is shown, comes first.
    std::vector<Line> GetShownLines() const;
    int GetPriceAt(int point) const { return result->lowest + point * result->step; }
    int FindPoint(double price) const;  // the point nearest to `price`

    std::optional<double> GetDeltaNeutralRatio(int point) const;  // long against short, in money
    CString DescribeWhatIsMissing() const;                        // why there is no result

    static CString NameOf(const COrder& leg);

    std::vector<COrder> legs;
    std::optional<OptionCalcEng::Analysis> result;
    int selection = Combination;  // at first the combination alone: single legs would press its curve flat
    int valueKind = 0;
};
