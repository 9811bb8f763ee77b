/*
 * Computes lines from a data series that may have gaps. A gap travels as NaN: TARecord reads an
 * empty or nonexistent bar as NaN, arithmetic passes it on, and OrEmpty or a failed comparison
 * turns it into TA_EMPTY before it is shown. SumAcrossGaps and the running totals count gaps as 0
 * instead. Running values are kept in lines of their own, from which a later pass continues.
 */
#include "charts/formulas/Records.h"

#include "charts/formulas/Steps.h"

#include <limits>

using namespace steps;

namespace {

enum Breadth { RISING, FALLING, RISING_VOLUME, FALLING_VOLUME };

constexpr double MISSING = std::numeric_limits<double>::quiet_NaN();

double OrEmpty(double value)
{
    return std::isfinite(value) ? value : TA_EMPTY;
}

double OrZero(double value)
{
    return std::isfinite(value) ? value : 0;
}

auto Read(const TAColumns& bars, TAExpression expression)
{
    return [&bars, expression](int i) { return expression(TARecord(bars, i)); };
}

double Net(const TARecord& record)
{
    return record[0] - record[1];
}

double RisingShare(const TARecord& record)
{
    // A missing value makes the whole NaN, which differs from 0, so the result is NaN and not 50.
    // 30 rising and 20 falling issues give 60.
    return Percent(record[RISING], record[RISING] + record[FALLING], 50);
}

// The sum over the `period` bars that end with bar i. MISSING unless the first and the last of them have a value; gaps
// between them count 0.
double SumAcrossGaps(int i, int period, auto value)
{
    // A window that begins before bar 0 ends here too, because a negative bar reads as NaN: with
    // period 3, bar 1 asks for bar -1.
    if (period < 1 || std::isnan(value(i)) || std::isnan(value(i - period + 1)))
        return MISSING;
    return Sum(i, period, [&](int j) { return OrZero(value(j)); });
}

double SumOfValue(const TAColumns& bars, int i, int period, Breadth value)
{
    return SumAcrossGaps(i, period, [&](int j) { return TARecord(bars, j)[value]; });
}

void FillTotal(TALine shown, TALine carried, const TAPass& pass, auto value)
{
    // The total is carried through gaps, as the next bar and a later pass continue from it. Values
    // 5, none, 3 give 5, 5, 8 in `carried` and 5, empty, 8 in `shown`.
    Accumulate(
        carried, pass, [&] { return OrZero(value(pass.origin)); }, [&](int i) { return OrZero(value(i)); });
    Fill(shown, pass.origin, pass, [&](int i) { return std::isnan(value(i)) ? TA_EMPTY : carried[i]; });
}

}  // namespace

double TARecord::operator[](int value) const
{
    return m_bar >= 0 && m_bars.extra[value][m_bar] != TA_EMPTY ? m_bars.extra[value][m_bar] : MISSING;
}

void CalcExpression(const TAColumns& bars, TALine line, TAExpression expression, const TAPass& pass)
{
    Fill(line, 0, pass, [&](int i) { return OrEmpty(expression(TARecord(bars, i))); });
}

void CalcNetBuying(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    FillTotal(lines[0], lines[2], pass, Read(bars, [](const TARecord& record) { return record[0]; }));
    Fill(lines[1], pass.origin, pass, Of(bars.extra[0]));
}

void CalcNetTotal(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    FillTotal(lines[0], lines[1], pass, Read(bars, Net));
}

void CalcADR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // The ratio is shown on a logarithmic axis, which has no place for 0.
    Fill(lines[0], 0, pass, [&](int i) {
        // Without falling issues the ratio is infinite, or NaN if none rose either; both leave the
        // bar empty.
        const double ratio = SumOfValue(bars, i, p[0], RISING) / SumOfValue(bars, i, p[0], FALLING);
        return ratio > 0 ? OrEmpty(ratio) : TA_EMPTY;
    });
}

void CalcOBOS(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) { return OrEmpty(SumAcrossGaps(i, p[0], Read(bars, Net))); });
}

void CalcBBRatio(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    CalcExpression(bars, lines[0], RisingShare, pass);
    if (p[0] < 1)
        return;
    Fill(lines[1], p[0] - 1, pass, [&](int i) {
        // Here one gap anywhere in the window makes the sum NaN, which fails the comparison and
        // leaves the bar empty.
        const double sum = Sum(i, p[0], Read(bars, RisingShare));
        return sum > 0 ? sum / p[0] : TA_EMPTY;
    });
}

void CalcSTIX(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const int period = p[0];
    if (period < 1)
        return;
    const TALine average = lines[1], unbroken = lines[2];
    const auto share = Read(bars, RisingShare);
    // Counts the bars with data since the last gap, which sets the count back to 0. It must be
    // filled before the average, which restarts where the count is 1.
    const auto countOn = [&](int i, double count) { return std::isnan(share(i)) ? 0 : count + 1; };
    Recur(
        unbroken, 0, pass, [&] { return countOn(0, 0); }, countOn);

    // The average starts anew after each gap in the data. A value is shown only when the bars since the last gap fill a
    // period.
    Recur(
        average, 1, pass, [&] { return OrZero(share(1)); },
        [&](int i, double before) {
            return unbroken[i] > 1 ? before + ExponentialWeight(period) * (share(i) - before) : OrZero(share(i));
        });
    // With period 3, a run of bars first shows at its fourth.
    Fill(lines[0], 1, pass, [&](int i) { return unbroken[i] > period ? average[i] : TA_EMPTY; });
}

void CalcARMS(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    const TAExpression index = [](const TARecord& record) {
        if (record[FALLING] == 0 || record[RISING_VOLUME] == 0)
            return 1.0;
        return record[RISING] / record[FALLING] * record[FALLING_VOLUME] / record[RISING_VOLUME];
    };
    CalcExpression(bars, lines[0], index, pass);
}

void CalcOTI(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) {
        const auto sum = [&](Breadth value) { return SumOfValue(bars, i, OTI_PERIOD, value); };
        // Unlike in CalcARMS, a falling volume of 0 also gives 1 here, not 0.
        if (sum(FALLING) == 0 || sum(RISING_VOLUME) == 0 || sum(FALLING_VOLUME) == 0)
            return 1.0;
        return OrEmpty(sum(RISING) / sum(FALLING) * sum(FALLING_VOLUME) / sum(RISING_VOLUME));
    });
}

void CalcDistriIndex(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TAExpression balance = [](const TARecord& record) { return record[1] - record[0]; };
    // The divisor is the full period even across gaps: 8, none, none, 4 over four bars give 3. A
    // period below 1 yields MISSING, so its line stays empty.
    for (int line : {0, 1})
        Fill(lines[line], 0, pass,
             [&](int i) { return OrEmpty(SumAcrossGaps(i, p[line], Read(bars, balance)) / p[line]); });
    CalcExpression(bars, lines[2], balance, pass);
}
