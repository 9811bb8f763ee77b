/*
 * Chooses the text and background colours of quote values. Tables map a field number to a rule,
 * the rule turns the value and its symbol into a direction from -2 to 2, and ColorOf maps that to
 * a colour of the set. GetQuoteFieldColor puts exceptions before this path: stale prices first,
 * then the user's choice, then negative figures. GetLimitGround uses the same limit test for the
 * background, so text and background agree on when a price is at its limit. Symbol names take a
 * separate path, by the user's rights and the symbol's class.
 */
#include "ui/grid/FieldColors.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/QuoteValues.h"
#include "app/symbols/SymbolText.h"
#include "modules/login/Login.h"
#include "modules/login/LoginTypes.h"
#include "modules/records/StockKey.h"
#include "ui/style/ColorSet.h"

namespace {

// Neutral has to stay first: its value 0 is what CByField gives to a field without a row.
enum class Rule : char {
    Neutral,
    Up,
    Down,
    UpWhenPositive,
    DownWhenPositive,
    Sign,
    Negative,
    Price,           // coloured by comparison with the reference price and the day's limits
    PriceNoLimits,   // coloured by comparison with the reference price only
    PriceChange,     // coloured by the sign of the symbol's price change
    OddPriceChange,  // coloured by the sign of the price change in the odd-lot market
    LastTrade,       // coloured by the side of the last trade
};

// TrendRule: how a field is coloured if the user has chosen "by trend" for it.
enum class TrendRule : char { AsLastPrice, Neutral, Sign, OwnRule };

// Both ends belong to the range. The constructors are implicit so that a table row can mix single
// numbers and pairs: {199, 204} inside a row covers six fields, while a row of two bare numbers
// names two single fields.
struct FieldRange {
    constexpr FieldRange(int field)
        : FieldRange(field, field)
    {
    }
    constexpr FieldRange(int firstField, int lastField)
        : first(firstField)
        , last(lastField)
    {
    }

    int first;
    int last;
};

template <class Value>
class CByField {
public:
    // Rows are applied in order, so a later row wins where ranges overlap. The fill does not check
    // bounds: each range must lie within 0 to OddState, with its first field not above its last.
    CByField(std::initializer_list<std::pair<Value, std::vector<FieldRange>>> rows)
    {
        for (const auto& [value, ranges] : rows) {
            for (const auto [first, last] : ranges)
                std::fill(m_values.begin() + first, m_values.begin() + last + 1, value);
        }
    }

    // A field outside the table gets the same value as one without a row, so callers may pass
    // unknown field numbers.
    Value operator[](int field) const { return field >= 0 && field < std::ssize(m_values) ? m_values[field] : Value{}; }

private:
    std::array<Value, Field::OddState + 1> m_values{};
};

using namespace Field;

// rules: how each field is coloured. Fields that the embedded market never sends have no name here, only a number.
// clang-format off
const CByField<Rule> rules{
    {Rule::Up, {OuterVolume, BuyOrderVolume, BuyOrderCount, StocksAtAsk, Advancing, AtLimitUp, AdvancingTurnover,
                433, 434, 443, 444, 447, 449}},
    {Rule::Down, {InnerVolume, SellOrderVolume, SellOrderCount, StocksAtBid, Declining, AtLimitDown, DecliningTurnover,
                  436, 437, 442, 445, 448, 450}},
    {Rule::UpWhenPositive, {VolumePerBuyOrder, 122, 435}},
    {Rule::DownWhenPositive, {VolumePerSellOrder, 123, 438}},
    {Rule::Sign, {Change, SimulatedChange, SimulatedChangePercent, OddChange, 163, 167, 180, {199, 204}, 269}},
    {Rule::Negative, {EarningsPerShare, NetWorthPerShare, PriceEarningsRatio, 154, 162, {275, 277}, {279, 283}, 287, 297,
                      301, 303, 304, 314, 383}},
    {Rule::Price, {{Reference, LimitDown}, {BidPrice1, BidPrice1 + 4}, {AskPrice1, AskPrice1 + 4}, Settlement, {Last, Ask},
                   Average, {PreviousTrade, 85}, {OddBid, OddLast}, 268, SimulatedPrice, OddTrialPrice, OddHigh, OddLow}},
    {Rule::PriceNoLimits, {RatePair, PreviousRate}},
    {Rule::PriceChange, {ChangePercent, 270}},
    {Rule::OddPriceChange, {OddChangePercent}},
    {Rule::LastTrade, {Volume, SimulatedVolume, OddVolume, OddTrialVolume}},
};

// Fields without a row here follow the last price, because AsLastPrice is the first value of
// TrendRule.
const CByField<TrendRule> trends{
    {TrendRule::Neutral, {{ID, TradingDate}, Time, InnerShare, 81, 99, 100, Field::Trend, 129, MarketValue, 134, 135, 152, 153,
                      {FullName, EnglishFullName}, 160, 161, ShortName, SecondTrend, 253}},
    {TrendRule::Sign, {38, Basis, Field::IntrinsicValue, EarningsPerShare, TimeValue, 154, 162}},
    {TrendRule::OwnRule, {{Reference, LimitDown}, {BidPrice1, BidPrice1 + 4}, {AskPrice1, AskPrice1 + 4}, Settlement, {Last, Ask},
                      {Average, ChangePercent}, {PreviousTrade, 85}, RatePair, {268, 270}}},
};
// clang-format on

constexpr int ODD_TRIAL_SIDE = 871;
constexpr int TYPE_WITHOUT_ORDER_SIZES = 10;

// Price directions: 1 up, -1 down, and twice that at a day's limit.
constexpr int AT_LIMIT = 2;

// NO_VALUE marks missing data and must not be read as a number, so it gives 0 like a true zero.
int SignOf(int value)
{
    return value == NO_VALUE ? 0 : (value > 0) - (value < 0);
}

// Gives 1, -1 or 0 for above, below or equal. If either side is missing there is nothing to
// compare, and the result is 0 too.
int Compare(int value, int reference)
{
    return value == NO_VALUE || reference == NO_VALUE ? 0 : (value > reference) - (value < reference);
}

int AgainstReference(const CStockKey& symbol, int price)
{
    // A price of 0 means that there is no price, except for a spread: that is a difference between
    // two prices and can really be 0.
    const bool isPrice = price != MARKET_PRICE && (price != 0 || symbol.IsSpread());
    return isPrice ? Compare(price, symbol.GetField(Reference)) : 0;
}

// Gives 2 at the upper limit, -2 at the lower one and 0 elsewhere. The validity check comes first,
// so that a placeholder equal to an unset limit does not count as a limit price.
int AgainstLimits(const CStockKey& symbol, int price)
{
    if (!IsValidValueForKind(price, symbol.GetSymbolType(), symbol.GetSubType()))
        return 0;
    return price == symbol.GetField(LimitUp) ? AT_LIMIT : (price == symbol.GetField(LimitDown) ? -AT_LIMIT : 0);
}

// During simulated matching, Side and Change are read from the fields that MapPeriodCodeToField
// gives for them, so the direction belongs to the quote then in force.
int ShownField(const CStockKey& symbol, int field)
{
    return IsSimulatedMatchingQuote(&symbol) ? MapPeriodCodeToField(field) : field;
}

int DirectionOfLastTrade(const CStockKey& symbol, int field)
{
    // The volume of an index is coloured by the movement of the index instead of a trade side:
    // last value 101 after 100 gives 1. Without a previous value it stays neutral.
    if (field == Volume && symbol.IsIndex())
        return symbol.GetField(PreviousTrade) > 0 ? Compare(symbol.GetField(Last), symbol.GetField(PreviousTrade)) : 0;
    // This covers the two odd-lot fields; the next step replaces it for the two others in the
    // LastTrade row. A new field in that row needs a side field here, or it would use
    // ODD_TRIAL_SIDE.
    int sideField = field == OddVolume ? OddSide : ODD_TRIAL_SIDE;
    if (field == Volume || field == SimulatedVolume)
        sideField = field == Volume ? ShownField(symbol, Side) : SimulatedSide;
    const int side = symbol.GetField(sideField);
    // A trade at the ask gives 1, one at the bid gives -1, and any other side gives 0.
    return (side == TradeSide::AtAsk) - (side == TradeSide::AtBid);
}

int DirectionByRule(const CStockKey& symbol, int field, int value)
{
    // For symbols of this type the two "when positive" rules stay neutral even if the value is
    // above 0.
    const bool isPositive = value > 0 && symbol.GetSymbolType() != TYPE_WITHOUT_ORDER_SIZES;
    switch (rules[field]) {
    case Rule::Up: return 1;
    case Rule::Down: return -1;
    case Rule::UpWhenPositive: return isPositive;
    case Rule::DownWhenPositive: return -isPositive;
    case Rule::Sign: return SignOf(value);
    // A limit takes precedence over the reference price. With a reference of 100 and an upper
    // limit of 110, a price of 110 gives 2, while 105 falls through to the next rule and gives 1.
    case Rule::Price:
        if (const int limit = AgainstLimits(symbol, value))
            return limit;
        [[fallthrough]];
    case Rule::PriceNoLimits: return AgainstReference(symbol, value);
    case Rule::PriceChange: return SignOf(symbol.GetField(ShownField(symbol, Change)));
    case Rule::OddPriceChange: return SignOf(symbol.GetField(OddChange));
    case Rule::LastTrade: return DirectionOfLastTrade(symbol, field);
    case Rule::Neutral:
    // Negative figures get their colour in GetQuoteFieldColor, before this method is called. What
    // arrives here is drawn as plain text.
    case Rule::Negative: break;
    }
    return 0;
}

COLORREF ColorOf(const CColorSet& colors, int direction)
{
    // Ordered by direction, from -2 to 2. Adding AT_LIMIT makes the index: -2 becomes 0, and 2
    // becomes 4. A direction outside that range would read past the array.
    constexpr int numbers[] = {Color::DownLimitText, Color::PriceDown, Color::Text, Color::PriceUp, Color::UpLimitText};
    return colors.GetColor(numbers[direction + AT_LIMIT]);
}

// Returns AT_LIMIT if `value` is the last price and this is at the upper limit. Otherwise compares the last price with
// the reference price: 1 above it, -1 below it.
int DirectionOfLastPrice(const CStockKey& symbol, int value)
{
    const int last = symbol.GetField(Last);
    return value == last && AgainstLimits(symbol, last) == AT_LIMIT ? AT_LIMIT : AgainstReference(symbol, last);
}

// `sense` is 1 or -1 and multiplies the direction before the colour is looked up. With -1, a price
// at the upper limit changes from 2 to -2 and takes the text colour of the lower limit.
COLORREF GetTrendFieldColor(const CColorSet& colors, const CStockKey& symbol, int field, int value, int sense)
{
    switch (trends[field]) {
    case TrendRule::AsLastPrice: return ColorOf(colors, sense * DirectionOfLastPrice(symbol, value));
    case TrendRule::Sign: return GetSignColor(colors, value);
    case TrendRule::OwnRule: return ColorOf(colors, sense * DirectionByRule(symbol, field, value));
    case TrendRule::Neutral: break;
    }
    return ColorOf(colors, 0);
}

// IsMovingPrice: true for prices that look wrong when quotes are old. The day's open, high and low do not.
bool IsMovingPrice(int field)
{
    // The fields from Reference to LimitDown, and Settlement, follow the Price rule but are left
    // out here, so they keep their colours while quotes are old.
    return (rules[field] == Rule::Price && !(field >= Reference && field <= LimitDown) && field != Settlement)
           || rules[field] == Rule::PriceNoLimits;
}

// AreOld: true also for an expired contract, whose last prices would look like today's.
bool AreOld(const CStockKey& symbol)
{
    return AreQuotesOld() || symbol.HasExpired();
}

}  // namespace

bool AreQuotesOld()
{
    // Without a stock manager, quotes do not count as old.
    return GetStockMgr() && !GetStockMgr()->IsRealTime();
}

COLORREF GetQuoteFieldColor(const CColorSet& colors, const CStockKey* symbol, int field, int value,
                            UserFieldColors user)
{
    if (!symbol)
        return ColorOf(colors, 0);
    // Comes before the user's choice, so that a colour picked for the field cannot hide that the
    // price is stale.
    if (IsMovingPrice(field) && AreOld(*symbol))
        return colors.GetColor(Color::DelayedState);
    const std::optional<COLORREF> chosen = user == UserFieldColors::Heed ? colors.GetFieldColor(field) : std::nullopt;
    // The two special values must be handled before the plain colour below, or they would be used
    // as RGB values. An empty choice equals neither of them.
    if (chosen == FIELD_COLOR_BY_TREND || chosen == FIELD_COLOR_BY_REVERSED_TREND)
        return GetTrendFieldColor(colors, *symbol, field, value, chosen == FIELD_COLOR_BY_TREND ? 1 : -1);
    if (chosen)
        return colors.ReadableOn(colors.GetColor(Color::BG), *chosen);
    // `value` has no fractions, so -0.4 would count as 0.
    if (rules[field] == Rule::Negative && value != NO_VALUE && (value < 0 || symbol->GetDoubleField(field) < 0))
        return colors.GetColor(Color::NegativeData);
    return ColorOf(colors, DirectionByRule(*symbol, field, value));
}

std::optional<COLORREF> GetLimitGround(const CColorSet& colors, const CStockKey& symbol, int field, int value)
{
    // A stale price gets no limit background, because its text is then drawn in the DelayedState
    // colour, which is not meant for one.
    const bool hasGround = rules[field] == Rule::Price && !(IsMovingPrice(field) && AreOld(symbol));
    const int limit = hasGround ? AgainstLimits(symbol, value) : 0;
    if (limit == 0)
        return std::nullopt;
    const bool isReversed = colors.GetFieldColor(field) == FIELD_COLOR_BY_REVERSED_TREND;
    // Reversal swaps the backgrounds along with the text: at the upper limit with a reversed
    // trend, both sides of the comparison are true, and the lower limit's background is returned.
    return colors.GetColor((limit > 0) != isReversed ? Color::PriceUpLimitBK : Color::PriceDownLimitBK);
}

COLORREF GetPriceColor(const CColorSet& colors, const CStockKey* symbol, int price)
{
    // AgainstReference stays within -1 to 1, so the limit text colours cannot appear here, where
    // no matching background is drawn.
    return ColorOf(colors, symbol ? AgainstReference(*symbol, price) : 0);
}

COLORREF GetSignColor(const CColorSet& colors, int value)
{
    return ColorOf(colors, SignOf(value));
}

// `colors` must not be null. Without a stock manager the rights check is skipped and the name gets
// the colour of class 0.
COLORREF GetSymbolNameColor(cstr id, const CColorSet* colors)
{
    const CStockMgrUtil* stocks = GetStockMgr();
    if (stocks && !stocks->IsSymbolExchAuthorized(id)) {
        if (!SymbolExists(id))
            return colors->GetColor(Color::SymbolIDNameNoData);
        // Before the login, the user's rights are unknown, so the name keeps its usual colour.
        if (VELSGetConnState() == ConnState::In)
            return colors->GetColor(Color::SymbolIDTextNoData);
    }
    int colorClass = 0;
    if (stocks)
        stocks->LookUpSymbolGetInt(ColorClass, id, "", colorClass);
    return colors->ReadableOn(colors->GetColor(Color::BG), colors->GetSymbolClassColor(colorClass));
}
