#pragma once

#include <cmath>
#include <cstdint>
#include <string_view>

// Random numbers that are the same for the same keys, with every compiler and library.
class CRandom {
public:
    CRandom() = default;

    // Begins a sequence from a seed and keys, which are numbers and texts: CRandom(seed, date, "2330.TW").
    template <class... Keys>
    explicit CRandom(std::uint64_t seed, const Keys&... keys)
        : m_state(seed)
    {
        (Absorb(keys), ...);
    }

    std::uint64_t Next()
    {
        std::uint64_t bits = m_state += 0x9E3779B97F4A7C15;
        bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        return bits ^ bits >> 31;
    }

    // Returns a number of at least 0 and below 1.
    double Uniform() { return static_cast<double>(Next() >> 11) * 0x1p-53; }
    double Between(double least, double most) { return least + Uniform() * (most - least); }
    int Below(int count) { return static_cast<int>(Next() % count); }
    bool Chance(double probability) { return Uniform() < probability; }

    // Returns a normally distributed number with mean 0 and deviation 1. The sum of four uniform numbers is near enough
    // for prices.
    double Normal()
    {
        const std::uint64_t bits = Next();
        const auto sum = (bits & 0xFFFF) + (bits >> 16 & 0xFFFF) + (bits >> 32 & 0xFFFF) + (bits >> 48);
        return (static_cast<double>(sum) / 0xFFFF - 2) * 1.7320508;
    }

    // A positive number with mean 1: mostly small, now and then large.
    double Skewed(double spread) { return std::exp(Normal() * spread - spread * spread / 2); }

private:
    void Absorb(std::int64_t key) { m_state = Next() ^ key; }
    void Absorb(std::string_view key)
    {
        for (const char letter : key)
            Absorb(static_cast<unsigned char>(letter));
    }

    std::uint64_t m_state = 0;
};

// A random wave with mean 0 and a deviation near 1. It gets a new random value at each whole `position`, and is smooth
// in between.
inline double SmoothNoise(std::uint64_t seed, double position)
{
    const auto knot = static_cast<std::int64_t>(std::floor(position));
    const double part = position - static_cast<double>(knot);
    return std::lerp(CRandom(seed, knot).Normal(), CRandom(seed, knot + 1).Normal(), part * part * (3 - 2 * part));
}
