/*
 * Turns prices and volumes into pixels, and picks a round end and a number of parts for the volume
 * axis.
 */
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

// In a frame from 0 to 101 with an inset of 10, the lowest price lies at 90 and the highest at 10.
// The two prices must differ.
int VolumePlot::PriceToY(int price) const
{
    const double share = 1.0 * (price - bottomPrice) / (topPrice - bottomPrice);
    const int height = frame.Height() - 1 - 2 * inset;
    return std::clamp(static_cast<int>(frame.bottom - 1 - inset - share * height), frame.top, frame.bottom - 1);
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
    // Adding 1 keeps the end above an exact multiple: 180 gives 200.
    if (least < 200)
        return RoundUp(least + 1, 20);
    if (least <= 600)
        return RoundUp(least, least <= 400 ? 40 : 80);
    const double power = std::pow(10, std::floor(std::log10(least)));
    // 54000 has the power 10000 and goes up in steps of 20000, to 60000.
    return RoundUp(least, least >= 5 * power ? 2 * power : power);
}

int GetVolumeLabelCount(double axisMax, int plotWidth, int labelWidth, int gap)
{
    const auto divides = [&](int count) { return std::fmod(axisMax, count) == 0; };
    const int label = std::max(labelWidth, gap);
    const int fitting = plotWidth / (label + gap);
    if (fitting < 2)
        return plotWidth >= 3 * label / 2 + 2 * gap ? 2 : plotWidth >= label / 2 + gap ? 1 : 0;
    if (fitting > 8 && plotWidth > WIDE_PLOT)
        return divides(8) ? 8 : divides(6) ? 6 : divides(5) ? 5 : 4;
    // Three parts must divide the axis evenly. Otherwise, with labels of 30 and gaps of 12, 130
    // pixels get 2 parts and 150 get 4.
    if (fitting == 3 && !divides(3))
        return plotWidth - label / 2 < 3 * (label + gap) ? 2 : 4;
    return std::min(fitting, 4);
}
