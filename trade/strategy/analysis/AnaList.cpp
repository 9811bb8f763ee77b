/*
 * Selects what the analysis view shows from a calculated result: the lines of values, the point
 * nearest to a price, and the ratio of opposing deltas. `legs` and `result` belong together: line
 * i of the result is that of leg i, and the last line is the whole combination. Without a result
 * there are no lines, and DescribeWhatIsMissing gives the reason.
 */
#include "trade/strategy/analysis/AnaList.h"

#include "platform/resources/Resources.h"

#include <cmath>

namespace {

constexpr UINT IDS_BUY = 37143;          // 買進
constexpr UINT IDS_SELL = 37144;         // 賣出
constexpr UINT IDS_COMBINATION = 37360;  // 組合部位
constexpr UINT IDS_LEG_NAME = 37361;     // %s-%s
constexpr UINT IDS_NOTHING_YET = 20045;  // 尚無資料
constexpr UINT IDS_NO_QUOTE = 25701;     // 「%s」沒有報價，請輸入價位
constexpr UINT IDS_NO_INDEX = 25714;     // 尚無加權指數報價

using OptionCalcEng::Point;

constexpr CAnaList::ValueKind valueKinds[] = {{37353, &Point::profit}, {37354, &Point::delta}, {37355, &Point::gamma},
                                              {37356, &Point::theta},  {37357, &Point::vega},  {37358, &Point::rho}};

}  // namespace

std::span<const CAnaList::ValueKind> CAnaList::GetValueKinds()
{
    return valueKinds;
}

std::vector<CAnaList::Line> CAnaList::GetShownLines() const
{
    std::vector<Line> lines;
    // Selections below FirstLeg include the combination, which has the leg number -1. Higher ones
    // show a single leg.
    if (result && selection < FirstLeg)
        lines.push_back({LoadString(IDS_COMBINATION), -1, result->lines.back()});
    for (int leg = 0; result && leg < std::ssize(legs); ++leg) {
        if (selection == AllLines || selection == FirstLeg + leg)
            lines.push_back({NameOf(legs[leg]), leg, result->lines[leg]});
    }
    return lines;
}

int CAnaList::FindPoint(double price) const
{
    // Needs a result. With a lowest price of 20000 and a step of 10, 20014 gives 1.4 and so point
    // 1. Prices outside the range get the first or last point.
    const int point = static_cast<int>(std::lround((price - result->lowest) / result->step));
    return std::clamp(point, 0, static_cast<int>(result->lines.back().size()) - 1);
}

std::optional<double> CAnaList::GetDeltaNeutralRatio(int point) const
{
    double rising = 0, falling = 0;
    for (std::size_t leg = 0; leg < legs.size(); ++leg) {
        const double delta = result->lines[leg][point].delta;
        (delta > 0 ? rising : falling) += std::abs(delta);
    }
    // Deltas of 0.5, 0.3 and -0.4 give 0.8 / 0.4 = 2. If one side is missing there is nothing to
    // balance, and no ratio.
    return rising > 0 && falling > 0 ? std::optional(rising / falling) : std::nullopt;
}

CString CAnaList::DescribeWhatIsMissing() const
{
    if (result)
        return {};
    if (legs.empty())
        return LoadString(IDS_NOTHING_YET);
    // Names the first leg without a price, and blames the index only if all legs have one.
    const auto unquoted = std::ranges::find_if_not(legs, HasPrice);
    return unquoted != legs.end() ? Format(LoadString(IDS_NO_QUOTE), unquoted->FormatSymbolString())
                                  : LoadString(IDS_NO_INDEX);
}

CString CAnaList::NameOf(const COrder& leg)
{
    return Format(LoadString(IDS_LEG_NAME), LoadString(leg.bs == NyT_BS::Sell ? IDS_SELL : IDS_BUY),
                  leg.FormatSymbolString());
}
