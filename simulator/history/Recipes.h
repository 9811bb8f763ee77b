#pragma once

#include "protocol/feed/History.h"
#include "simulator/market/Instrument.h"

// How the figures of a day that no price tells are made up, so that they fit the day's bar and each other.

// The kinds of symbols that a series is meant for.
namespace Audience {
enum : unsigned {
    Companies = 1 << 0,
    Funds = 1 << 1,
    Warrants = 1 << 2,
    Markets = 1 << 3,  // the main indices
    OtherIndices = 1 << 4,
    Futures = 1 << 5,
    Options = 1 << 6,
    Foreign = 1 << 7,  // emerging stocks, too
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

// The symbol whose figures are made up.
struct Subject {
    const BaseAttr& attr;
    const Profile& profile;
    const Past& past;
    std::uint64_t seed;  // seed of the market
    CString key;
};

// The number of values in a record; 0: there is no recipe, or none for this symbol.
int RecipeKind(int dataType, const BaseAttr& attr);

// Makes a record for each day.
std::vector<TAData> Cook(int dataType, const Subject& subject, const SharedSeries<VELHistData>& days);

// Lets a day join the record of its week or month: what flows adds up, all else is the day's.
void JoinPeriod(int dataType, TAData& period, const TAData& day);
