/*
 * Picks a company's ex-dividend day from its ID and turns a dividend into a price factor.
 */
#include "simulator/history/Dividends.h"

#include "platform/core/Calendar.h"
#include "simulator/clock/TradingDays.h"

Dividend DividendOn(const BaseAttr& attr, int date)
{
    constexpr int SUMMER_DAYS = 60;
    if (!attr.hasAdjustedBars || MonthOf(date) < 7 || MonthOf(date) > 9)
        return Dividend::None;
    const int code = ToInt(attr.id);
    const int due = AddDays(MakeDate(YearOf(date), 7, 1), code % SUMMER_DAYS);
    // Leaves just the first trading day on or after `due`: ID 1234 gives 1234 % 60 = 34, so August
    // 4.
    if (date < due || PreviousTradingDay(date) >= due)
        return Dividend::None;
    return (YearOf(date) + code) % 3 == 0 ? Dividend::CashAndShares : Dividend::Cash;
}

double PriceFactorOf(Dividend dividend)
{
    if (dividend == Dividend::None)
        return 1;
    return (1 - CASH_YIELD) / (dividend == Dividend::CashAndShares ? 1 + SHARE_DIVIDEND : 1);
}
