/*
 * Values options with ValueOption, from the price of the underlying, the time left, a volatility
 * and an interest rate. GetOptValue is the entrance by field number: it has functions of their own
 * for the intrinsic and the time value, and passes other fields to GetOptField with the
 * underlying's volatility. CanBeValued guards these calculations, and NO_DOUBLE is the result if
 * it fails. Callers give and get volatilities as percentages, while OptionTerms holds fractions.
 */
#include "modules/records/OptionValues.h"

#include "platform/core/Calendar.h"

namespace {

constexpr double DAYS_PER_YEAR = 365;
// Hms turns a clock time written as hhmmss into seconds, so this is 86400.
constexpr double SECONDS_IN_A_DAY = Hms(240000);
constexpr int FIRST_PRICE_TIME = Hms(90000);
constexpr int EXPIRY_TIME = Hms(133000);
// A fraction, so the search for the implied volatility ends at 500 percent.
constexpr double HIGHEST_VOLATILITY = 5;
// Each step halves the range, so 40 steps narrow a range of 5 to about 5e-12.
constexpr int HALVINGS = 40;

OptionTerms TermsAt(const CStockAttr& option, double underlyingPrice)
{
    // Sets only what the intrinsic value needs. GetOptField adds the time, volatility and rate
    // before it calls ValueOption.
    return {option.GetBaseAttr().isCall, underlyingPrice, double(option.GetBaseAttr().strike)};
}

// Returns the time until the option expires. Includes the hours of the last day, which matter shortly before expiry.
double YearsToExpiry(const CStockKey& option, const CStockKey& underlying)
{
    // On the last trading day `days` is 0 and only the hours count: at 12:00, 1.5 hours are left,
    // or 0.0625 days.
    const int days = DayNumberOf(option.GetBaseAttr().lastTradingDate) - DayNumberOf(option.GetTradingDate());
    return (days + GetDaysToClose(underlying)) / DAYS_PER_YEAR;
}

double PriceOf(const CStockKey& symbol)
{
    return symbol.PriceToDouble(symbol.GetQuote().LastOrReference());
}

bool CanBeValued(const CStockKey& option, const CStockKey& underlying)
{
    return option.GetBaseAttr().strike > 0 && option.IsQuoteValid() && PriceOf(underlying) > 0;
}

// Returns the volatility at which the option is worth `price`. Finds it by repeated halving, because the value always
// rises with the volatility.
double ImpliedVolatility(OptionTerms terms, double price)
{
    // Changes the function's own copy of the terms, so the caller's volatility stays as it was.
    const auto priceAt = [&](double volatility) {
        terms.volatility = volatility;
        return ValueOption(terms).price;
    };
    double low = 1e-6;
    double high = HIGHEST_VOLATILITY;
    // No volatility within the limits gives such a price, and halving would just run to one end of
    // the range.
    if (price <= priceAt(low) || price >= priceAt(high))
        return NO_DOUBLE;
    for (int step = 0; step < HALVINGS; ++step) {
        const double middle = (low + high) / 2;
        (priceAt(middle) < price ? low : high) = middle;
    }
    return low * 100;
}

}  // namespace

double GetDaysToClose(const CStockKey& underlying)
{
    // Before the first trade the day counts from 9:00, which leaves 4.5 hours, or 0.1875 days. The
    // result is negative after 13:30.
    const int now = underlying.GetQuote().HasTraded() ? underlying.GetQuote().time : FIRST_PRICE_TIME;
    return (EXPIRY_TIME - now) / SECONDS_IN_A_DAY;
}

double GetOptField(const CStockKey& option, int field, const CStockKey& underlying, double volatility)
{
    if (!CanBeValued(option, underlying) || volatility <= 0)
        return NO_DOUBLE;
    OptionTerms terms = TermsAt(option, PriceOf(underlying));
    terms.years = YearsToExpiry(option, underlying);
    // Expired, for example after 13:30 on the last trading day.
    if (terms.years <= 0)
        return NO_DOUBLE;
    terms.volatility = volatility / 100;
    // The rate comes in hundredths of a percent: 175 becomes 0.0175. A missing rate counts as 0.
    terms.rate = std::max(underlying.GetDoubleField(Field::AnnualRate), 0.0) / 10000;

    const OptionValues values = ValueOption(terms);
    switch (field) {
    case Field::Delta: return values.delta;
    case Field::Gamma: return values.gamma;
    case Field::Theta: return values.theta;
    case Field::Vega: return values.vega;
    case Field::Rho: return values.rho;
    case Field::TheoreticalPrice: return values.price;
    case Field::ImpliedVolatility: return ImpliedVolatility(terms, option.PriceToDouble(option.GetQuote().last));
    default: return NO_DOUBLE;
    }
}

double GetOptInnerValue(const CStockKey& option, const CStockKey& underlying)
{
    return CanBeValued(option, underlying) ? IntrinsicValue(TermsAt(option, PriceOf(underlying))) : NO_DOUBLE;
}

double GetOptTimeValue(const CStockKey& option, const CStockKey& underlying)
{
    // The option must have traded, because PriceOf would otherwise fall back to the reference
    // price.
    if (!CanBeValued(option, underlying) || !option.GetQuote().HasTraded())
        return NO_DOUBLE;
    return PriceOf(option) - GetOptInnerValue(option, underlying);
}

bool IsOptionValue(int field)
{
    // CStockKey::GetDoubleField calculates only fields that are listed here, so a new case in
    // GetOptField needs an entry, too.
    constexpr int fields[] = {Field::IntrinsicValue,
                              Field::TimeValue,
                              Field::Delta,
                              Field::Gamma,
                              Field::Theta,
                              Field::Vega,
                              Field::Rho,
                              Field::TheoreticalPrice,
                              Field::ImpliedVolatility};
    return std::ranges::count(fields, field) > 0;
}

double GetOptValue(const CStockKey& option, int field, const CStockKey& underlying)
{
    switch (field) {
    case Field::IntrinsicValue: return GetOptInnerValue(option, underlying);
    case Field::TimeValue: return GetOptTimeValue(option, underlying);
    default: return GetOptField(option, field, underlying, underlying.GetDoubleField(Field::VolatilityParameter));
    }
}
