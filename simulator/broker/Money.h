#pragma once

#include <cmath>
#include <cstdint>
#include <optional>
#include <string_view>

// The broker calculates with integers only, so that replaying its journal gives exactly the same amounts.
namespace Broker {

using Money = std::int64_t;     // NT$, or cents of a foreign currency
using Price = std::int64_t;     // 1/10,000 NT$ or index point
using Quantity = std::int64_t;  // shares or contracts
using Rate = std::int64_t;      // a percentage as an integer: 1,000,000 is 1 %

constexpr Price priceScale = 10'000;
constexpr Price highestPrice = 1'000'000 * priceScale;  // an order with this price or a higher one is refused
constexpr Rate ratePerPercent = 1'000'000;

// The journal stores these numbers: never change one.
enum class Currency { TWD = 0, HKD = 1, USD = 2 };
constexpr const char* currencyCodes[] = {"TWD", "HKD", "USD"};

constexpr const char* CodeOf(Currency currency)
{
    return currencyCodes[static_cast<int>(currency)];
}

constexpr std::optional<Currency> FindCurrency(std::string_view code)
{
    for (std::size_t i = 0; i < std::size(currencyCodes); ++i) {
        if (code == currencyCodes[i])
            return Currency(i);
    }
    return std::nullopt;
}

// Units of Money in a dollar of the currency.
constexpr int UnitsOf(Currency currency)
{
    return currency == Currency::TWD ? 1 : 100;
}

constexpr double ToDollars(Money money, Currency currency)
{
    return static_cast<double>(money) / UnitsOf(currency);
}

// Answers value * part / whole, rounded towards zero, without overflow in between.
constexpr std::int64_t Portion(std::int64_t value, std::int64_t part, std::int64_t whole)
{
    __extension__ using Wide = __int128;
    return static_cast<std::int64_t>(static_cast<Wide>(value) * part / whole);
}

// The value of `quantity` at that price. Fractions of a dollar are dropped, as the exchange does.
constexpr Money AmountOf(Price perUnit, Quantity quantity)
{
    return Portion(perUnit, quantity, priceScale);
}

constexpr Money AtRate(Money amount, Rate rate)
{
    return Portion(amount, rate, 100 * ratePerPercent);
}

// Reads a price. A value that is no number, or too large for any market, becomes a price that every check refuses.
inline Price ToPrice(double value)
{
    constexpr double beyondAnyMarket = 1e9;
    return std::llround((std::abs(value) < beyondAnyMarket ? value : beyondAnyMarket) * priceScale);
}

constexpr double FromPrice(Price price)
{
    return static_cast<double>(price) / priceScale;
}

}  // namespace Broker
