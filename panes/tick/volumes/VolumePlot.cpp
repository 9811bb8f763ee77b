#include "panes/tick/volumes/VolumePlot.h"

#include <cmath>

namespace {

constexpr double EMPTY_AXIS = 12;
constexpr double HEADROOM = 1.2;
constexpr int WIDE_PLOT = 500;

double RoundUp(double value, double unit)
{
    return std::ceil(std::floor(value) / unit) * unit;
}

}  // namespace

int VolumePlot::PriceToY(int price) const
{
    const double share = 1.0 * (price - bottomPrice) / (topPrice - bottomPrice);
    return frame.bottom - 1 - inset - static_cast<int>(std::lround(share * (frame.Height() - 1 - 2 * inset)));
}

int VolumePlot::VolumeToX(double volume) const
{
    return frame.left + static_cast<int>((frame.Width() - 1) * volume / axisMax);
}

double GetVolumeAxisMax(double largestVolume)
{
    const double least = HEADROOM * largestVolume;
    if (least <= 0)
        return EMPTY_AXIS;
    if (least < 200)
        return RoundUp(least + 1, 20);
    if (least <= 600)
        return RoundUp(least, least <= 400 ? 40 : 80);
    const double power = std::pow(10, std::floor(std::log10(least)));
    return RoundUp(least, least >= 5 * power ? 2 * power : power);
}

int GetVolumeLabelCount(double axisMax, int plotWidth, int labelWidth)
{
    const int most = std::min(plotWidth / labelWidth, plotWidth > WIDE_PLOT ? 8 : 4);
    for (const int count : {8, 6, 5, 4, 3, 2, 1}) {
        if (count <= most && std::fmod(axisMax, count) == 0)
            return count;
    }
    return 0;
}
