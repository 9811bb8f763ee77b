#pragma once

#include "protocol/feed/OptionMath.h"
#include "simulator/market/Instrument.h"

// CPriceModel: the fair prices of symbols, before they are rounded to price steps. One random walk moves the market and
// one each sector. Stocks follow both, and have a walk of their own; contracts follow the index.
class CPriceModel {
public:
    // Begins a day. All prices stand at their references, until ApplyGap moves them to the open. Levels are index
    // points.
    void StartDay(std::uint64_t seed, int date, double indexLevel);
    void ApplyGap();
    void AdvanceTo(int seconds);

    // Sets the index to what its members are worth now. Until the next call it moves with the market.
    void SetIndexLevel(double level);
    double IndexLevel() const;

    // Returns how active trading is now, as a multiple of what is usual at this time of day.
    double Excitement() const { return std::exp(m_excitement); }

    // The implied volatility of the index, as a fraction a year. It rises when the market falls.
    double ImpliedVolatility() const { return INDEX_VOLATILITY * Fear(); }

    // Moves the symbol's own random walk on to the present second.
    void Walk(CInstrument& instrument) const;

    // The fair price, scaled like the symbol's prices. It may lie outside the price limits.
    double FairPrice(const CInstrument& instrument) const;
    OptionTerms TermsOf(const CInstrument& optionOrWarrant) const;

private:
    double Fear() const;
    double WanderingPrice(const CInstrument& instrument) const;
    double FuturesLevel(int expiry) const;

    CRandom m_random;
    int m_date = 0;
    int m_seconds = 0;
    double m_market = 0;  // moves of the market and the sectors (m_sectors) since the last close, as logarithms
    std::vector<double> m_sectors;
    double m_momentum = 0;  // the part of the market's move that goes on in one direction for some minutes
    double m_basisNoise = 0;
    double m_excitement = 0;
    double m_indexReference = 0;
    double m_indexLevelWithoutMarket = 0;
};

// The terms of an option or warrant on `date`. `underlying`: price of its underlying in points or dollars.
OptionTerms TermsAt(const BaseAttr& attr, double underlying, int date, int seconds);

// Returns by which factor a future is dearer than the index, because of the interest until its expiry.
double CarryUntil(int expiry, int date);

// Rounds to the nearest price that the symbol can have.
int NearestPrice(const BaseAttr& attr, double price);
