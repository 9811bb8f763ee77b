/*
 * Rounds prices down or up by the step that StepAt finds.
 */
#include "protocol/feed/SpreadRule.h"

int SpreadRule::StepAt(int price) const
{
    if (fixedStep > 0)
        return fixedStep;
    for (const Band& band : bands) {
        if (band.from <= price && (band.below == OPEN_END || price < band.below))
            return band.step;
    }
    return 1;
}

int SpreadRule::RoundDown(int price) const
{
    const int step = StepAt(price);
    // The second modulo keeps the remainder non-negative: price -3 with step 5 gives -5.
    return price - (price % step + step) % step;
}

int SpreadRule::RoundUp(int price) const
{
    const int below = RoundDown(price);
    return below == price ? price : below + StepAt(price);
}
