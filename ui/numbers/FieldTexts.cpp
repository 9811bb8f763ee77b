#include "ui/numbers/FieldTexts.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/SymbolTypes.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr double WAN = 1e4;
constexpr double YI = 1e8;
constexpr double MILLION = 1e6;
// Added to a number before rounding. A half may be stored as slightly less, and would be rounded down.
constexpr double NUDGE = 1e-8;

bool IsIn(int field, int first, int last)
{
    return field >= first && field <= last;
}

// True for foreign indices whose volume is an amount of money.
bool CountsMoney(const CStockKey& symbol)
{
    const int subType = symbol.GetSubType();
    return symbol.GetSymbolType() == SymbolType::ForeignIndex
           && (subType == 1 || subType == 2 || subType == 101 || subType == 201);
}

bool CountsHands(const CStockKey& symbol)
{
    return symbol.GetSymbolType() == SymbolType::ForeignStock && symbol.GetSubType() == 1;
}

// True for order book fields of some foreign stocks: these count shares, while the trades count lots.
bool CountsShares(const CStockKey& symbol, int field)
{
    constexpr int BOOK_FIELDS[] = {Field::BidVolume1,    Field::AskVolume1,    Field::BookBidVolume,
                                   Field::BookAskVolume, Field::BestBidVolume, Field::BestAskVolume,
                                   Field::BidVolumeSum,  Field::AskVolumeSum};
    const int subType = symbol.GetSubType();
    return symbol.GetSymbolType() == SymbolType::ForeignStock && (subType == 5 || IsIn(subType, 501, 505))
           && std::ranges::count(BOOK_FIELDS, field) > 0;
}

// True for fields that count orders or trades, not volumes.
bool IsCount(int field)
{
    return field == Field::BuyOrderCount || field == Field::SellOrderCount || field == Field::TradeCount;
}

// The number of decimals for an index. A single trade of a small index gets four, because it would be shown as 0 with
// two.
int IndexDecimals(const CStockKey& symbol, int field, int finer)
{
    const int smallVolume = finer ? 30000 : 120000;
    const bool isOrderFigure = IsIn(field, Field::BuyOrderVolume, Field::SellOrderCount)
                               || field == Field::BookBidVolume || field == Field::BookAskVolume
                               || IsIn(field, Field::TradedVolume, Field::TradeCount);
    const bool isSmallTrade = field == Field::Volume && symbol.GetSymbolType() != SymbolType::MarketIndex
                              && symbol.GetField(Field::PreviousVolume) <= smallVolume;
    return isOrderFigure ? 2 : (isSmallTrade ? 4 : 2) + finer;
}

CString FormatVolume(const CStockKey& symbol, int field, double value, int finer)
{
    if (value == NO_DOUBLE || !std::isfinite(value))
        return NO_VALUE_TEXT;
    const int type = symbol.GetSymbolType();
    const double unit = IsCount(field) ? 1 : std::max(symbol.GetField(Field::TradingUnit), 1);
    const double amount = value * unit;
    if (amount == 0)
        return "0";
    if (IsStockIndexType(type))
        return FormatFixed(amount / WAN + NUDGE, IndexDecimals(symbol, field, finer));
    if (type == 31 || type == 32)
        return amount < 0 ? NO_VALUE_TEXT : CString(FormatFixed(amount / MILLION, 0));
    if (CountsShares(symbol, field))
        return FormatNumberKMBT(value, false);
    if (CountsMoney(symbol))
        return FormatFixed(amount / YI, symbol.GetField(Field::PreviousVolume) * unit >= 10 * YI ? 2 + finer : 4);
    if ((type == SymbolType::ForeignIndex || type == SymbolType::ForeignStock) && !CountsHands(symbol))
        return FormatNumberKMBT(amount, false);
    return FormatFixed(value, finer);  // the volume is already in the unit that is shown: lots, contracts or hands
}

}  // namespace

CString FormatNumberWanYi(double value, bool withDecimals)
{
    const double size = std::abs(value);
    if (size < WAN)
        return FormatFixed(value, withDecimals ? std::min(CountDecimals(std::round(value * 100) / 100), 2) : 0);
    const double scaled = value / (size < YI ? WAN : YI);
    const int decimals = std::abs(scaled) < 10 ? 2 : (std::abs(scaled) < 100 ? 1 : 0);
    return FormatFixed(scaled, decimals) + LoadString(size < YI ? IDS_UNIT_TEN_THOUSAND : IDS_UNIT_HUNDRED_MILLION);
}

bool IsVolumeField(int field)
{
    using namespace Field;
    return IsIn(field, PreviousVolume, OuterVolume) || IsIn(field, BidVolume1, BidVolume1 + 4)
           || IsIn(field, AskVolume1, AskVolume1 + 4) || IsIn(field, BuyOrderVolume, SellOrderCount)
           || IsIn(field, Volume, TotalVolume) || IsIn(field, AdvancingTurnover, UnchangedTurnover)
           || IsIn(field, EstimatedVolume, TradeCount) || IsIn(field, BestBidVolume, BestAskVolume)
           || IsIn(field, BidVolumeSum, AskVolumeSum) || IsIn(field, OrderVolumeGap, OrderCountGap)
           || IsIn(field, SimulatedVolume, SimulatedTotalVolume) || field == BookBidVolume || field == BookAskVolume;
}

CString FormatFieldValue(const CStockKey& symbol, int field, double value)
{
    return FormatVolume(symbol, field, value, 0);
}

CString FormatFieldValueFine(const CStockKey& symbol, int field, double value)
{
    return FormatVolume(symbol, field, value, 1);
}

CString FormatFieldNumber(const CStockKey& symbol, int field)
{
    const double value = symbol.GetDoubleField(field);
    const bool countsLots = symbol.GetSymbolType() == SymbolType::ForeignStock && !CountsHands(symbol);
    if (!countsLots || !IsVolumeField(field) || IsCount(field) || value == NO_DOUBLE)
        return symbol.GetFieldText(field);
    return FormatFixed(value * (CountsShares(symbol, field) ? 1 : GetSharesPerCountedUnit(symbol)), 0);
}

CString GetVolumeUnitText(const CStockKey& symbol)
{
    if (IsStockIndexType(symbol.GetSymbolType()) || CountsMoney(symbol))
        return LoadString(IDS_UNIT_HUNDRED_MILLION);
    return GetVolumeUnitTextByValue(symbol, 0);
}
