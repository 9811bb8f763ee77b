// CStockKey: the quote, read by field number.
#include "modules/records/StockKey.h"

#include "modules/records/OptionValues.h"
#include "modules/records/TradeSessions.h"
#include "platform/core/Calendar.h"

#include <cmath>

namespace {

// nullopt: the function does not know this field.
using Answer = std::optional<double>;

constexpr int LEVELS = std::tuple_size_v<BookSide>;
// The field holds a character, so its numeric value is the code of '0', which is 48, and not 0.
constexpr char NOT_DEFERRED = '0';

// Noon, the time that all trading dates get, so that the dates of two symbols can be compared.
constexpr int TIME_OF_TRADING_DATE = 120000;

// Returns one of 20 values of the order book. They are numbered by `offset`: five bid prices, their volumes, five ask
// prices, their volumes.
Answer BookField(const Quote& quote, int offset)
{
    // Callers pass the distance of any field from the first bid price, so this check is what turns
    // away fields outside the book, including those with lower numbers.
    if (offset < 0 || offset >= 4 * LEVELS)
        return std::nullopt;
    // Offset 7 is run 1, level 2: the third bid's volume. Offset 13 is run 2, level 3: the fourth
    // ask's price.
    const int run = offset / LEVELS;
    const BookLevel& level = (run < 2 ? quote.bids : quote.asks)[offset % LEVELS];
    return run % 2 == 0 ? level.price : level.volume;
}

// Returns NO_DOUBLE only if no level has a volume, which differs from a sum of 0. Missing levels
// are left out: 5, missing and 7 make 12. The first volume found replaces the marker by 0 before
// it is added.
double VolumeSum(const BookSide& side)
{
    double sum = NO_DOUBLE;
    for (const BookLevel& level : side) {
        if (level.volume != NO_VALUE)
            sum = std::max(sum, 0.0) + level.volume;
    }
    return sum;
}

int ChangeOf(int price, const Quote& quote)
{
    return CStockAttr::CalcPriceDiff(price, quote.reference);
}

int ChangePercentOf(int price, const Quote& quote)
{
    return CStockAttr::CalcPriceRatio(ChangeOf(price, quote), quote.reference);
}

// The share is cut off after three decimals, not rounded: its text rounds it to two.
double InnerShareOf(const Quote& quote)
{
    // Adds as double, because the sum of two large volumes might not fit an int. An inner volume
    // of 1 and an outer volume of 2 give 33333, which stands for 33.333 percent.
    const double both = double(quote.innerVolume) + quote.outerVolume;
    return both > 0 ? std::floor(quote.innerVolume * 100000.0 / both) : NO_DOUBLE;
}

// The share of a day's volume that is usually traded when `part` of the trading time has passed. Most is traded at the
// opening, and more at the close than at noon. With a night session the volume is assumed to grow evenly.
double UsualShareAt(double part, const TradeSessions& sessions)
{
    // A session that ends at an earlier clock time than it starts runs past midnight.
    const bool hasNight =
        std::ranges::any_of(sessions, [](const auto& session) { return session.end < session.start; });
    if (hasNight)
        return part;
    // The terms add up to about 0.03 at the start and 1 at the end. Halfway the share is 0.03 +
    // 0.3 + 0.257 + 0.002 = 0.589, so 1000 units traded by then lead to an estimate of 1697.
    return 0.03 + 0.6 * part + 0.26 * (1 - std::exp(-9 * part)) + 0.11 * std::exp(-8 * (1 - part));
}

double EstimatedVolumeOf(const Quote& quote, const CStockAttr& symbol)
{
    if (quote.state == TradingState::Closed || !quote.HasTraded())
        return NO_DOUBLE;
    double length = 0;
    double elapsed = 0;
    const TradeSessions sessions = GetTradeSessions(&symbol);
    // Clock times fall back to 0 at midnight. These seconds keep rising through a night session,
    // so that they can be subtracted and compared.
    const auto rising = [&](std::int64_t time) { return ToTradingSeconds(static_cast<int>(time), sessions); };
    for (const TradeSession& session : sessions) {
        length += rising(session.end) - rising(session.start);
        // A finished session counts in full, the present one up to the last trade, and one that
        // hasn't begun counts 0 instead of a negative time. In a session from 9:00 to 13:30, a
        // trade at 11:15 gives 8100 of 16200 seconds.
        elapsed += std::max(std::min(rising(quote.time), rising(session.end)) - rising(session.start), 0);
    }
    // Without elapsed time there is nothing to project from. The check also keeps the division by
    // `length` from running when there are no sessions.
    return elapsed > 0 ? std::round(quote.totalVolume / UsualShareAt(elapsed / length, sessions)) : NO_DOUBLE;
}

// Reads a field from any quote with this layout: GetDoubleField passes the ordinary quote and
// OddLotField the one for odd lots. A known field gets an answer even if the quote has no value
// for it, so the missing value is the final result and GetDoubleField asks no later source. Only
// nullopt lets the search go on.
Answer BoardLotField(const Quote& quote, int field)
{
    switch (field) {
    case Field::TradingDate: return CTime(quote.tradingDate, TIME_OF_TRADING_DATE).GetTime();
    case Field::TickDate: return quote.tradingDate;
    case Field::State: return quote.state;
    case Field::DeferredMatch: return NOT_DEFERRED;
    case Field::Time: return quote.time;
    case Field::Reference: return quote.reference;
    case Field::Open: return quote.open;
    case Field::High: return quote.high;
    case Field::Low: return quote.low;
    case Field::LimitUp: return quote.limitUp;
    case Field::LimitDown: return quote.limitDown;
    case Field::Settlement: return quote.settlement;
    case Field::Last: return quote.last;
    case Field::Bid: return quote.bids[0].price;
    case Field::Ask: return quote.asks[0].price;
    case Field::Average: return quote.average;
    case Field::Change: return ChangeOf(quote.last, quote);
    case Field::ChangePercent: return ChangePercentOf(quote.last, quote);
    case Field::PreviousTrade: return quote.previousTrade;
    case Field::Amplitude:
        return CStockAttr::CalcPriceRatio(CStockAttr::CalcPriceDiff(quote.high, quote.low), quote.reference);
    case Field::PreviousVolume: return quote.previousVolume;
    case Field::InnerVolume: return quote.innerVolume;
    case Field::OuterVolume: return quote.outerVolume;
    case Field::Volume: return quote.volume;
    case Field::TotalVolume: return quote.totalVolume;
    case Field::Side: return quote.side;
    case Field::InnerShare: return InnerShareOf(quote);
    case Field::TradedValue: return quote.tradedValue;
    case Field::OpenInterest: return quote.openInterest;
    case Field::BestBidVolume: return quote.bids[0].volume;
    case Field::BestAskVolume: return quote.asks[0].volume;
    case Field::BidVolumeSum: return VolumeSum(quote.bids);
    case Field::AskVolumeSum: return VolumeSum(quote.asks);
    // Fields without a case of their own may still be one of the 20 values of the book, which have
    // consecutive numbers.
    default: return BookField(quote, field - Field::BidPrice1);
    }
}

// Reads the result of a trial match. The match has no total volume or side of its own, so the
// total is that of the real trades and the side is Neither. Change and percentage compare the
// trial price with the same reference as real trades do.
Answer SimulatedField(const Quote& quote, int field)
{
    const SimulatedMatch& match = quote.simulated;
    switch (field) {
    case Field::SimulatedTime: return match.time;
    case Field::SimulatedPrice: return match.price;
    case Field::SimulatedVolume: return match.volume;
    case Field::SimulatedTotalVolume: return quote.totalVolume;
    case Field::SimulatedSide: return TradeSide::Neither;
    case Field::SimulatedChange: return ChangeOf(match.price, quote);
    case Field::SimulatedChangePercent: return ChangePercentOf(match.price, quote);
    default: return std::nullopt;
    }
}

// clang-format off
constexpr std::pair<int, int> oddAndBoardFields[] = {
    {Field::OddBid, Field::Bid},                   {Field::OddAsk, Field::Ask},
    {Field::OddLast, Field::Last},                 {Field::OddVolume, Field::Volume},
    {Field::OddState, Field::State},               {Field::OddDeferredMatch, Field::DeferredMatch},
    {Field::OddReference, Field::Reference},       {Field::OddPreviousTrade, Field::PreviousTrade},
    {Field::OddHigh, Field::High},                 {Field::OddLow, Field::Low},
    {Field::OddLimitUp, Field::LimitUp},           {Field::OddLimitDown, Field::LimitDown},
    {Field::OddInnerVolume, Field::InnerVolume},   {Field::OddOuterVolume, Field::OuterVolume},
    {Field::OddBidVolumeSum, Field::BidVolumeSum}, {Field::OddAskVolumeSum, Field::AskVolumeSum},
    {Field::OddTotalVolume, Field::TotalVolume},   {Field::OddTime, Field::Time},
    {Field::OddChange, Field::Change},             {Field::OddChangePercent, Field::ChangePercent},
    {Field::OddSide, Field::Side},
};
// clang-format on

char SideOfTrial(const Quote& quote)
{
    const int price = quote.simulated.price;
    // Without this check, a missing trial price would equal a missing best ask and count as a
    // trade at the ask.
    if (price == NO_VALUE)
        return TradeSide::Neither;
    // The ask is compared first, so it decides if bid and ask are equal.
    return price == quote.asks[0].price   ? TradeSide::AtAsk
           : price == quote.bids[0].price ? TradeSide::AtBid
                                          : TradeSide::Neither;
}

Answer OddLotField(const QuoteSnapshot& snapshot, int field)
{
    // OddBid must stay the lowest number of the odd-lot fields, because anything below it is
    // turned away here. Without a quote for odd lots, the later sources in GetDoubleField get
    // their turn.
    if (!snapshot.oddQuote || field < Field::OddBid)
        return std::nullopt;
    const Quote& odd = *snapshot.oddQuote;
    for (const auto& [oddField, boardField] : oddAndBoardFields) {
        // The odd-lot quote has the same layout, so the matching ordinary field is read from it,
        // including calculated ones such as the change.
        if (field == oddField)
            return BoardLotField(odd, boardField);
    }
    switch (field) {
    // The only field here that needs both quotes: it compares the last ordinary price with the
    // last price for odd lots.
    case Field::OddPriceGap: return CStockAttr::CalcPriceDiff(snapshot.quote.last, odd.last);
    case Field::OddTrialTime: return odd.simulated.time;
    case Field::OddTrialPrice: return odd.simulated.price;
    case Field::OddTrialVolume: return odd.simulated.volume;
    case Field::OddTrialSide: return SideOfTrial(odd);
    default: return BookField(odd, field - Field::OddBidPrice1);
    }
}

// Reads the fields of an emerging stock from the ordinary order book, if its market sends no fields for emerging
// stocks. Odd shares are 0 then.
Answer EmergingField(const Quote& quote, int field)
{
    // One range covers the bid and the ask levels, which requires the numbers for ask shares to
    // follow those for bid shares.
    const bool isOfLevel = field >= Field::EmergingBidShares1 && field < Field::EmergingAskShares1 + LEVELS;
    if (isOfLevel || field == Field::OddVolume || (field >= Field::TotalOddShares && field <= Field::AskOddShares))
        return 0;
    return BookField(quote, field - Field::EmergingBidPrice1);
}

// DerivedField computes fields that the market doesn't send from those that it does.
Answer DerivedField(const CStockKey& symbol, int field)
{
    const Quote& quote = symbol.GetQuote();
    // The inputs are read through the symbol and not from the quote, so that they can come from
    // any source that GetDoubleField knows. A derived field can thus build on another, as
    // VolumePerOrderGap does with two averages. A field must not depend on itself this way, or the
    // calls would never end.
    const auto average = [&](int volumeField, int countField) {
        return CStockAttr::CalcVolumeAverage(symbol.GetField(volumeField), symbol.GetField(countField));
    };
    const auto gap = [&](int buying, int selling) {
        return CStockAttr::CalcPriceDiff(symbol.GetField(buying), symbol.GetField(selling));
    };
    switch (field) {
    case Field::EstimatedVolume: return EstimatedVolumeOf(quote, symbol);
    case Field::BookBidVolume: return VolumeSum(quote.bids);
    case Field::BookAskVolume: return VolumeSum(quote.asks);
    case Field::TradedVolume: return quote.totalVolume;
    case Field::TradeCount: return quote.tradeCount;
    case Field::VolumePerTrade: return average(Field::TradedVolume, Field::TradeCount);
    case Field::VolumePerBuyOrder: return average(Field::BuyOrderVolume, Field::BuyOrderCount);
    case Field::VolumePerSellOrder: return average(Field::SellOrderVolume, Field::SellOrderCount);
    case Field::OrderVolumeGap: return gap(Field::BuyOrderVolume, Field::SellOrderVolume);
    case Field::OrderCountGap: return gap(Field::BuyOrderCount, Field::SellOrderCount);
    case Field::VolumePerOrderGap: return gap(Field::VolumePerBuyOrder, Field::VolumePerSellOrder);
    case Field::MatchCountGap: return gap(Field::BuyMatchCount, Field::SellMatchCount);
    // For other symbols this answers with NO_VALUE instead of nullopt, which ends the search.
    case Field::PreviousRate: return symbol.GetSymbolType() == SymbolType::Rate ? quote.reference : NO_VALUE;
    // As a number the pair is only its bid. QuoteTextField writes both prices.
    case Field::RatePair: return quote.bids[0].price;
    // The basis with its sign turned: the future's price less that of its underlying. NO_DOUBLE is
    // passed on as it is, because its negative would look like a real value.
    case Field::PriceGap: {
        const double basis = symbol.GetDoubleField(Field::Basis);
        return basis == NO_DOUBLE ? NO_DOUBLE : -basis;
    }
    default: return symbol.GetSymbolType() == SymbolType::EmergingStock ? EmergingField(quote, field) : std::nullopt;
    }
}

// Calculates a value of the option, such as its delta, from the present price of its underlying. The market sends such
// values, too, but they are older and follow another formula.
double ValueOfOption(const CStockKey& option, int field)
{
    // The underlying is set up and loaded anew for each field that is read, so the result follows
    // its present price.
    CStockKey underlying;
    underlying.Setup(option.GetSpotID());
    underlying.LoadQuote();
    return GetOptValue(option, field, underlying);
}

// Calculates the basis of a future from the present prices. The market sends it every few seconds only, so it wouldn't
// fit the prices beside it. NO_DOUBLE: the symbol is no future, or a price is missing.
double BasisOf(const CStockKey& future)
{
    CStockKey underlying;
    // Setup comes last, so an underlying is looked up only for a future that isn't a spread.
    if (future.GetSymbolType() != SymbolType::Futures || future.IsSpread() || !underlying.Setup(future.GetSpotID()))
        return NO_DOUBLE;
    underlying.LoadQuote();
    // The reference price stands in before the first trade, so there is a basis from the start of
    // the day.
    const int price = future.GetQuote().LastOrReference(), level = underlying.GetQuote().LastOrReference();
    // Each symbol converts its own price, since the two may have different decimals. An underlying
    // at 18000 and a future at 17950 give a basis of 50.
    return price > 0 && level > 0 ? underlying.PriceToDouble(level) - future.PriceToDouble(price) : NO_DOUBLE;
}

// The field with the odd shares of an emerging stock's volume; 0 for any other field.
int OddSharesFieldOf(int field)
{
    // Volumes and odd shares are numbered in parallel: the volume at volume1 + 2, the third level,
    // belongs to the shares at shares1 + 2.
    for (const auto& [volume1, shares1] : {std::pair(Field::EmergingBidVolume1, Field::EmergingBidShares1),
                                           std::pair(Field::EmergingAskVolume1, Field::EmergingAskShares1)}) {
        if (field >= volume1 && field < volume1 + LEVELS)
            return shares1 + (field - volume1);
    }
    switch (field) {
    case Field::Volume: return Field::OddVolume;
    case Field::TotalVolume: return Field::TotalOddShares;
    case Field::BidVolume1:
    case Field::BestBidVolume: return Field::BidOddShares;
    case Field::AskVolume1:
    case Field::BestAskVolume: return Field::AskOddShares;
    default: return 0;
    }
}

// Writes the odd shares behind the decimal point: 3 units of 1000 shares and 250 shares are "3.25". nullopt without odd
// shares.
std::optional<CString> EmergingVolumeText(const CStockKey& symbol, int field)
{
    // Expects a field for which OddSharesFieldOf isn't 0, which QuoteTextField checks before the
    // call.
    const int shares = symbol.GetField(OddSharesFieldOf(field));
    const int sharesPerUnit = symbol.GetField(Field::SharesPerUnit);
    if (shares <= 0 || sharesPerUnit <= 0)
        return std::nullopt;
    // A missing volume counts as 0 units, so 250 odd shares alone are "0.25".
    const double units = std::max(symbol.GetField(field), 0) + double(shares) / sharesPerUnit;
    // Rounds to three decimals, enough for single shares in a unit of 1000. The format then writes
    // no trailing zeros.
    return fmt::format("{}", std::round(units * 1000) / 1000);
}

std::optional<CString> QuoteTextField(const CStockKey& symbol, int field)
{
    // Returns even when there are no odd shares. The nullopt then makes GetDoubleFieldString
    // format the volume as a plain number.
    if (symbol.GetSymbolType() == SymbolType::EmergingStock && OddSharesFieldOf(field) != 0)
        return EmergingVolumeText(symbol, field);
    // Asks for the texts of two other fields, so the call back into GetFieldText doesn't repeat
    // itself.
    if (field == Field::RatePair)
        return symbol.GetFieldText(Field::Bid) + "/" + symbol.GetFieldText(Field::Ask);
    if (field == Field::Trend || field == Field::SecondTrend)
        return symbol.GetQuote().trend.data();
    return symbol.GetTextField(field);
}

}  // namespace

double CStockKey::GetDoubleField(int field) const
{
    // Without a valid quote, none of the sources below can be asked.
    if (!IsQuoteValid())
        return GetDoubleFieldValue(field);
    // The first source that knows the field decides, so the order matters: the quotes come first,
    // then values calculated from the underlying, then what else the snapshot holds, and derived
    // fields only if that has no value.
    if (const Answer value = BoardLotField(GetQuote(), field))
        return *value;
    if (const Answer value = SimulatedField(GetQuote(), field))
        return *value;
    if (const Answer value = OddLotField(m_day.snapshot, field))
        return *value;
    // The calculated value is final even if it is NO_DOUBLE, so the market's older value never
    // takes its place. A frozen symbol skips this step and the next, and keeps to the values of
    // its snapshot.
    if (GetSymbolType() == SymbolType::Option && !m_isFrozen && IsOptionValue(field))
        return ValueOfOption(*this, field);
    // Unlike an option's values, a basis that can't be calculated falls through to the one that
    // the market sent.
    if (const double basis = field == Field::Basis && !m_isFrozen ? BasisOf(*this) : NO_DOUBLE; basis != NO_DOUBLE)
        return basis;
    if (const double value = m_day.snapshot.FurtherField(field); value != NO_DOUBLE)
        return value;
    if (const Answer value = DerivedField(*this, field))
        return *value;
    return GetDoubleFieldValue(field);
}

double CStockKey::GetDoubleFieldString(int field, CString& text, TextOption option) const
{
    const double value = GetDoubleField(field);
    std::optional<CString> ownText = QuoteTextField(*this, field);
    // A field that has a text but no number returns 0, so that callers don't take it for missing.
    // The rate pair is excepted: its number is the bid, and without a bid it must stay missing.
    const bool isPureText = ownText && value == NO_DOUBLE && field != Field::RatePair;
    // `option` affects only texts made by FormatField. A text of the field's own is used as it is.
    text = ownText ? std::move(*ownText) : FormatField(field, value, option);
    return isPureText ? 0 : value;
}

int CStockKey::GetFieldString(int field, CString& text, TextOption option) const
{
    return ToFieldValue(GetDoubleFieldString(field, text, option));
}

CString CStockKey::GetFieldText(int field, TextOption option) const
{
    CString text;
    // The number is dropped; a field without a value shows in the text.
    GetDoubleFieldString(field, text, option);
    return text;
}

std::optional<double> CStockKey::GetStockValue() const
{
    // nullopt means that there is no valid quote. A traded value that is missing from a valid
    // quote is returned as the quote holds it.
    return IsQuoteValid() ? std::optional(GetQuote().tradedValue) : std::nullopt;
}
