/*
 * Measures volume, mostly in relation to price moves. Small helpers turn a bar into a signed share
 * of its volume or a relative change, and the formulas pass these to the loops of Steps.h, which
 * fill, average or accumulate them. Whatever compares a bar with the one before must start at bar
 * 1 or later. Running lines continue from their own stored value before the pass.
 */
#include "charts/formulas/Volumes.h"

#include "charts/formulas/Steps.h"

#include <functional>

using namespace steps;

namespace {

// Returns 1 if the close has risen, -1 if it has fallen, else 0.
int Direction(const TAColumns& bars, int i)
{
    return (CloseChange(bars, i) > 0) - (CloseChange(bars, i) < 0);
}

double RelativeChange(const TAColumns& bars, int i)
{
    return Ratio(CloseChange(bars, i), bars.close[i - 1], 0);
}

// The bar's volume, times the share of the bar's range that `move` covers.
double VolumeShare(const TAColumns& bars, int i, double move)
{
    return Ratio(bars.volume[i] * move, bars.high[i] - bars.low[i], 0);
}

double AccumulatedVolume(const TAColumns& bars, int i)
{
    // The whole volume counts for a close at the high, its negative for one at the low. Range 100
    // to 110, close 108 and volume 1000 give 600.
    return VolumeShare(bars, i, 2 * bars.close[i] - bars.low[i] - bars.high[i]);
}

// An index that follows the close only on bars for which counts(volume, volume of the bar before) is true.
void FillVolumeIndex(TALine line, const TAColumns& bars, const TAPass& pass, auto counts)
{
    Recur(
        line, pass.origin, pass, [] { return 1.0; },
        [&](int i, double index) {
            return counts(bars.volume[i], bars.volume[i - 1]) ? index * (1 + RelativeChange(bars, i)) : index;
        });
}

}  // namespace

void CalcVolMA(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    Fill(lines[0], 0, pass, Of(bars.volume));
    for (int line = 1; int period : p)
        Average(lines[line++], 0, pass, period, Of(bars.volume));
}

void CalcVAO(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) { return AccumulatedVolume(bars, i); });
}

void CalcTAPI(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) { return Ratio(bars.volume[i], bars.close[i], TA_EMPTY); });
}

void CalcVR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    constexpr double NO_SELLERS = 1000;
    if (p[0] < 1)
        return;
    // Returns the volume of the bars with a rising (side 1) or falling close (side -1). A bar with an unchanged close
    // counts half for each side.
    const auto volumeOfSide = [&](int i, int side) {
        // The factor is 2, 1 or 0 before halving. Volumes of 100 rising, 60 falling and 40
        // unchanged give 120 against 80, shown as 150.
        return Sum(i, p[0], [&](int j) { return bars.volume[j] * (1 + side * Direction(bars, j)) / 2; });
    };
    // Begins at p[0], as the window's oldest bar also needs the close before it.
    Fill(lines[0], p[0], pass, [&](int i) { return Percent(volumeOfSide(i, 1), volumeOfSide(i, -1), NO_SELLERS); });
}

void CalcVRC(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] >= 1)
        Fill(lines[0], p[0], pass,
             [&](int i) { return Percent(bars.volume[i] - bars.volume[i - p[0]], bars.volume[i - p[0]], 0); });
}

void CalcPVC(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    Fill(lines[0], p[0] - 1, pass, [&](int i) {
        const double average = Sum(i, p[0], Of(bars.volume)) / p[0];
        return Percent(bars.volume[i] - average, average, 0);
    });
}

void CalcMFI(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    const auto flow = [&](int i) { return bars.volume[i] * TripleTypicalPrice(bars, i); };
    // An unchanged price counts as outflow.
    const auto inflow = [&](int i) {
        return TripleTypicalPrice(bars, i) > TripleTypicalPrice(bars, i - 1) ? flow(i) : 0;
    };
    Fill(lines[0], p[0], pass, [&](int i) { return Percent(Sum(i, p[0], inflow), Sum(i, p[0], flow), 50); });
}

void CalcEMV(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    Fill(lines[0], 1, pass, [&](int i) {
        return Ratio((MedianPrice(bars, i) - MedianPrice(bars, i - 1)) * (bars.high[i] - bars.low[i]), bars.volume[i],
                     0);
    });
    Average(lines[1], 1, pass, p[0], Of(lines[0]));
}

void CalcOBV(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    // Unlike the totals below, this one runs from bar 0, and the origin only decides which value
    // becomes the base.
    AccumulateAroundOrigin(lines, pass, 1, [&](int i) { return Direction(bars, i) * bars.volume[i]; });
}

void CalcVA(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    const auto step = [&](int i) { return AccumulatedVolume(bars, i); };
    // The origin's own step is counted too; it needs no earlier bar, so the origin may be bar 0.
    Accumulate(
        lines[0], pass, [&] { return step(pass.origin); }, step);
}

void CalcVVA(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    const auto step = [&](int i) { return VolumeShare(bars, i, bars.close[i] - bars.open[i]); };
    Accumulate(
        lines[0], pass, [&] { return step(pass.origin); }, step);
}

void CalcCV(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    const auto firstValue = [&] { return bars.volume[pass.origin] * bars.close[pass.origin]; };
    Accumulate(lines[0], pass, firstValue, [&](int i) { return bars.volume[i] * CloseChange(bars, i); });
}

void CalcPVT(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    // The origin counts 0 because its change would need the bar before. Volume 200 with a close up
    // from 50 to 51 adds 4.
    Accumulate(
        lines[0], pass, [] { return 0.0; }, [&](int i) { return bars.volume[i] * RelativeChange(bars, i); });
}

void CalcNVI(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    // Bars with the same volume as the one before move neither this index nor that of CalcPVI.
    FillVolumeIndex(lines[0], bars, pass, std::less{});
}

void CalcPVI(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    FillVolumeIndex(lines[0], bars, pass, std::greater{});
}
