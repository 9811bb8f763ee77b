/*
 * Adds up trades, waiting orders, and rising and falling members for an index, or makes such
 * figures up. BreadthOfMembers and BooksOfMembers go over the members and feed their quotes and
 * order books to the Add methods. The Imagine functions read only the index itself: its move since
 * the last close becomes a lean between -1 and 1, which shifts shares from one side to the other.
 * Both ways fill the same structs.
 */
#include "simulator/market/Breadth.h"

#include <span>

namespace {

constexpr int EFFECTIVE_LEVELS = 2;
constexpr double IMAGINED_DOLLARS_A_LOT = 60'000;

// LeanOf returns how strongly the index has risen (up to 1) or fallen (down to -1) since the last close.
double LeanOf(const CInstrument& index)
{
    const Quote& quote = index.Current();
    // If dailyMove is 0.01, a rise of 1.5% gives tanh(1), about 0.76. Larger moves come near 1 but
    // do not pass it.
    return std::tanh((1.0 * quote.LastOrReference() / quote.reference - 1) / (1.5 * index.GetProfile().dailyMove));
}

}  // namespace

void Activity::Add(const Quote& quote)
{
    volume += quote.totalVolume;
    trades += quote.tradeCount;
    turnover += quote.tradedValue / DOLLARS_PER_INDEX_UNIT;
}

void WaitingOrders::Add(const CInstrument& instrument, int levels)
{
    // Dollars for one unit at a price of 1, so that the loop needs only price times volume.
    const double amountOfUnit = DollarsOf(instrument.Attr(), Lot::Board, 1, 1) / DOLLARS_PER_INDEX_UNIT;
    const auto addSide = [&](const BookSide& side, double& volume, double& amount) {
        for (const BookLevel& level : std::span(side.data(), levels)) {
            if (level.price == NO_VALUE)
                break;
            volume += level.volume;
            amount += amountOfUnit * level.price * level.volume;
        }
    };
    addSide(instrument.Current().bids, bidVolume, bidAmount);
    addSide(instrument.Current().asks, askVolume, askAmount);
}

void MarketBreadth::Add(const Quote& quote)
{
    // A member without trades belongs to no group, not even to the unchanged ones, and has no
    // volume to divide by below.
    if (!quote.HasTraded())
        return;
    const double turnover = quote.tradedValue / DOLLARS_PER_INDEX_UNIT;
    // The turnover of each member is rounded before it is added: 2.4 and 2.4 make 4 in a group,
    // but 4.8 in activity.
    const auto addIf = [rounded = std::round(turnover)](Group& group, bool belongs) {
        group.count += belongs;
        group.turnover += belongs ? rounded : 0;
    };
    activity.Add(quote);
    addIf(advancing, quote.last > quote.reference);
    addIf(declining, quote.last < quote.reference);
    addIf(unchanged, quote.last == quote.reference);
    addIf(atLimitUp, quote.last == quote.limitUp);
    addIf(atLimitDown, quote.last == quote.limitDown);
    addIf(atBid, quote.side == TradeSide::AtBid);
    addIf(atAsk, quote.side == TradeSide::AtAsk);
    addIf(atHigh, quote.last == quote.high);
    addIf(atLow, quote.last == quote.low);
    // With a turnover of 100 and an inner volume of 30 out of 40, 75 goes to the inner side.
    innerTurnover += turnover * quote.innerVolume / quote.totalVolume;
    outerTurnover += turnover * quote.outerVolume / quote.totalVolume;
}

MarketBreadth BreadthOfMembers(const CInstrument& index)
{
    MarketBreadth breadth;
    for (const CInstrument* member : index.members)
        breadth.Add(member->Current());
    return breadth;
}

// BooksOfMembers adds up the order books of the index's members. Made-up members, which come last, are left out,
// because they have no order books while the market is not live.
MemberBooks BooksOfMembers(const CInstrument& index)
{
    // partition_point searches by halving, so it finds the right end only if no made-up member
    // stands before another one.
    const std::span members(index.members.begin(), std::ranges::partition_point(index.members, [](const auto* member) {
                                return !member->GetProfile().isMadeUp;
                            }));
    const auto valueOf = [](const CInstrument* member) {
        return member->GetProfile().shares * member->Current().reference;
    };
    double wholeValue = 0;
    for (const CInstrument* member : members)
        wholeValue += valueOf(member);

    MemberBooks books;
    for (const CInstrument* member : members) {
        books.all.Add(*member);
        books.effective.Add(*member, EFFECTIVE_LEVELS);
        // Compares with the average without a division. For values of 50, 30 and 10 the average is
        // 30, so the first two count.
        if (valueOf(member) * static_cast<double>(members.size()) >= wholeValue)
            books.weighted.Add(*member);
    }
    return books;
}

MarketBreadth ImagineBreadth(const CInstrument& index, int seconds)
{
    // The totalVolume of an index holds its turnover, as ImagineActivity uses it too, so the
    // shares below are shares of money.
    const Quote& quote = index.Current();
    const double lean = LeanOf(index);
    const auto group = [&](double share) {
        return MarketBreadth::Group{static_cast<int>(share * MemberCountOf(index.GetProfile())),
                                    std::round(share * quote.totalVolume)};
    };
    const double mood = 0.05 * SmoothNoise(index.motion.waveSeed + 1, seconds / 120.0);

    MarketBreadth breadth;
    breadth.advancing = group(0.45 + 0.38 * lean);
    breadth.declining = group(0.45 - 0.38 * lean);
    // Takes the rest, so that the three groups add up to all members. With a lean of 0.5 the
    // shares are 0.64, 0.26 and about 0.1.
    breadth.unchanged = {MemberCountOf(index.GetProfile()) - breadth.advancing.count - breadth.declining.count,
                         quote.totalVolume - breadth.advancing.turnover - breadth.declining.turnover};
    if (index.Attr().exchange != Exchange::Emerging) {  // emerging stocks have no price limits
        breadth.atLimitUp = group(0.012 * (1 + lean));
        breadth.atLimitDown = group(0.008 * (1 - lean));
    }
    breadth.atAsk = group(0.48 + 0.1 * lean + mood);
    breadth.atBid = group(0.48 - 0.1 * lean - mood);
    breadth.outerTurnover = quote.outerVolume;
    breadth.innerTurnover = quote.innerVolume;
    return breadth;
}

Activity ImagineActivity(const CInstrument& index)
{
    constexpr double LOTS_A_TRADE = 1.8;
    const double turnover = index.Current().totalVolume;
    // A turnover of 600 is 6,000,000 dollars, which makes 100 lots and 56 trades.
    const double lots = std::round(turnover * DOLLARS_PER_INDEX_UNIT / IMAGINED_DOLLARS_A_LOT);
    return {lots, std::ceil(lots / LOTS_A_TRADE), turnover};
}

MemberBooks ImagineBooks(const CInstrument& index, int seconds)
{
    const double mood = 0.1 * LeanOf(index) + 0.08 * SmoothNoise(index.motion.waveSeed + 2, seconds / 300.0);
    const auto books = [&](double shareOfDay) {
        const double bids = index.Attr().averageVolume * shareOfDay * (1 + mood);
        const double asks = index.Attr().averageVolume * shareOfDay * (1 - mood);
        const double lotsPerAmount = DOLLARS_PER_INDEX_UNIT / IMAGINED_DOLLARS_A_LOT;
        return WaitingOrders{bids * lotsPerAmount, bids, asks * lotsPerAmount, asks};
    };
    // The order is that of the fields in MemberBooks. The last two stand for parts of the first,
    // so their shares must stay below its share.
    return {books(0.05), books(0.02), books(0.03)};
}
