#pragma once

#include "protocol/feed/History.h"
#include "simulator/market/Instrument.h"

// Recipes make up figures that do not follow from a day's prices, such as holdings. The figures fit the day's bar and
// each other.

// Audience: the kinds of symbols that have a series.
namespace Audience {
enum : unsigned {
    Companies = 1 << 0,
    Funds = 1 << 1,
    Warrants = 1 << 2,
    Markets = 1 << 3,  // the main indices
    OtherIndices = 1 << 4,
    Futures = 1 << 5,
    Options = 1 << 6,
    Foreign = 1 << 7,  // foreign symbols, and Taiwan's emerging stocks
    Rates = 1 << 8,

    Shares = Companies | Funds,
    Indices = Markets | OtherIndices,
    Contracts = Futures | Options,
    Domestic = Shares | Indices,
    Traded = Shares | Warrants | Contracts | Foreign,
    All = ~0u,
};
}

unsigned AudienceOf(const BaseAttr& attr);

// Subject: the symbol whose figures are made up.
struct Subject {
    const BaseAttr& attr;
    const Profile& profile;
    const Past& past;
    std::uint64_t seed;  // seed of the market
    CString key;
};

// The number of values in a record of this series; 0: the symbol has no such series.
int RecipeKind(int dataType, const BaseAttr& attr);

// Makes up the series: a record for each day.
std::vector<TAData> Cook(int dataType, const Subject& subject, const SharedSeries<VELHistData>& days);

// Adds a day to the record of its week or month. Amounts are summed up; all other values are those of the last day.
void JoinPeriod(int dataType, TAData& period, const TAData& day);
