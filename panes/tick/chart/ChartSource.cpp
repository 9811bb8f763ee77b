/*
 * Answers the chart's questions about a day from the symbol's record and quote, or from trades
 * that a derived class adds one at a time. Added trades go into a growing series, whose shared
 * form is both what the chart reads and what the minutes are built from. Clearing empties all of
 * these together and raises the edition.
 */
#include "panes/tick/chart/ChartSource.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/ExchAuthUtil.h"
#include "ui/numbers/VolumeTexts.h"
#include "ui/style/Colors.h"

CChartSource::CChartSource(CStockKey& symbol)
    : m_symbol(symbol)
{
    m_symbol.UpdateTick(TickSeries::Minutes);
}

CChartSource::CChartSource(std::unique_ptr<CStockKey> symbol)
    : CChartSource(*symbol)
{
    // The reference m_symbol stays valid, because the move changes the owner of the symbol and not
    // its address.
    m_ownSymbol = std::move(symbol);
}

CChartSource::~CChartSource() = default;

CTimeAxis CChartSource::MakeTimeAxis(int allowanceSecs) const
{
    return {GetTradeSessions(&m_symbol), allowanceSecs};
}

int CChartSource::GetReferencePrice() const
{
    return m_symbol.GetQuote().reference;
}

std::optional<PriceRange> CChartSource::GetLimits() const
{
    return MakeLimits(m_symbol.GetQuote().limitDown, m_symbol.GetQuote().limitUp);
}

int CChartSource::GetPriceColor(int price, int reference) const
{
    return price > reference ? Color::PriceUp : price < reference ? Color::PriceDown : Color::PriceNormal;
}

std::optional<TradeStatus> CChartSource::GetStatus() const
{
    return GetTradeStatus(m_symbol.GetField(Field::State), m_symbol.GetField(Field::DeferredMatch));
}

int CChartSource::GetDelayMinutes() const
{
    const bool isLate = CExchAuthUtil::IsDelay(m_symbol.GetExchID(), m_symbol.GetField(Field::Entitlement));
    return isLate ? std::max(0, m_symbol.GetField(Field::DelayMinutes)) : 0;
}

CString CChartSource::FormatPriceChange(int price, int reference) const
{
    return m_symbol.GetPriceChangeString(price, reference);
}

CString CChartSource::FormatVolume(double volume, double highest) const
{
    return FormatSymbolVolume(m_symbol, volume, highest, GetSharesPerCountedUnit(m_symbol));
}

CString CChartSource::FormatVolumeLabel(double volume, const ScaleMarks& marks) const
{
    const int shares = GetSharesPerCountedUnit(m_symbol);
    // The value and the marks must be scaled alike: with 1000 shares per unit, a label 5 with step
    // 1 becomes 5000 with step 1000.
    return FormatSymbolScaleValue(m_symbol, volume * shares,
                                  {marks.step * shares, marks.reach * shares, marks.finer, marks.withSuffix});
}

CString CChartSource::GetVolumeUnit(double highest) const
{
    return GetVolumeUnitTextByValue(m_symbol, highest);
}

bool CChartSource::IsPrice(int value) const
{
    return IsValidValueForKind(value, m_symbol.GetSymbolType(), m_symbol.GetSubType());
}

std::optional<PriceRange> CChartSource::MakeLimits(int down, int up) const
{
    // There are no limits unless both are valid prices and the lower one is really lower.
    return IsPrice(down) && IsPrice(up) && down < up ? std::optional(PriceRange{down, up}) : std::nullopt;
}

void CCollectedChartSource::AddTrade(int time, int price, int volume)
{
    // Keeps the running total: volumes 5 and 3 get the totals 5 and 8.
    const int totalBefore = m_sharedTrades.empty() ? 0 : m_sharedTrades.back().totalVolume;
    m_trades.Append({time, price, volume, totalBefore + volume, NO_VALUE, NO_VALUE, TradeSide::Neither});
    m_sharedTrades = m_trades.Share();
    m_minutes = m_minuteBuilder.Update(m_sharedTrades);
}

void CCollectedChartSource::ClearTrades()
{
    m_trades = {};
    m_sharedTrades = {};
    m_minuteBuilder = {};
    m_minutes = {};
    // The edition is not reset with the rest, since only a higher number makes the chart read
    // earlier trades again.
    ++m_edition;
}
