/*
 * Holds a symbol's quotes, trades, series and past days and carries them from one day to the next.
 * OpenDay clears the day's data, Publish and AppendRow fill it, and CloseDay moves it into the
 * past. Attributes and profile are replaced by new objects rather than edited, so a reader's
 * shared pointer keeps its old content. The mutex is not recursive, so a method that holds it must
 * not call another one that locks it.
 */
#include "simulator/market/Instrument.h"

#include "simulator/catalog/ColorClasses.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

constexpr std::size_t DAYS_KEPT_IN_FULL = 3;

// A day without trades becomes a flat bar: all four prices are the reference price, and the volume
// is 0.
VELHistData DayBarOf(const Quote& quote)
{
    const int date = quote.tradingDate;
    if (!quote.HasTraded())
        return {date, date, 0, 0, quote.reference, quote.reference, quote.reference, quote.reference, 0};
    return {date, date, 0, 0, quote.open, quote.high, quote.low, quote.last, static_cast<double>(quote.totalVolume)};
}

}  // namespace

CInstrument::CInstrument(Listing listing)
{
    Relist(std::move(listing));
}

SharedAttr CInstrument::ShareAttr() const
{
    const std::scoped_lock lock(m_mutex);
    return m_attr;
}

std::shared_ptr<const Profile> CInstrument::ShareProfile() const
{
    const std::scoped_lock lock(m_mutex);
    return m_profile;
}

QuoteSnapshot CInstrument::Snapshot() const
{
    const std::scoped_lock lock(m_mutex);
    const std::optional<Quote> oddQuote = HasOddLots() ? std::optional(m_odd.quote) : std::nullopt;
    return {m_attr, m_board.quote, m_board.trades.Share(), oddQuote, m_odd.trades.Share(), m_further};
}

MinuteSeries CInstrument::Minutes(Lot lot) const
{
    const std::scoped_lock lock(m_mutex);
    // The builder is changed even in this const method, so the lock must cover the update as well
    // as the copy of the trades.
    return Of(lot).minutes.Update(Of(lot).trades.Share());
}

FieldSeries CInstrument::Series(int series) const
{
    const std::scoped_lock lock(m_mutex);
    // A lookup with find adds no entry for an unknown series, as operator[] would. The reader gets
    // an empty one.
    const auto found = m_series.find(series);
    return found == m_series.end() ? FieldSeries{} : FieldSeries{found->second.fields, found->second.values.Share()};
}

Past CInstrument::GetPast() const
{
    const std::scoped_lock lock(m_mutex);
    return m_past;
}

void CInstrument::Relist(Listing listing)
{
    listing.attr.numbers[Field::ColorClass] = ColorClassOf(listing.attr);
    const std::scoped_lock lock(m_mutex);
    m_attr = std::make_shared<const BaseAttr>(std::move(listing.attr));
    m_profile = std::make_shared<const Profile>(std::move(listing.profile));
}

void CInstrument::ForgetPast()
{
    const std::scoped_lock lock(m_mutex);
    m_past = {};
}

void CInstrument::Retire()
{
    const std::scoped_lock lock(m_mutex);
    // Only the quote is carried over, so trades and minute bars go. The waiting orders are then
    // emptied, as nobody can trade the contract any more.
    m_board = {m_board.quote};
    m_board.quote.bids = m_board.quote.asks = {};
    m_odd = {m_odd.quote};
    m_further = nullptr;
    m_series.clear();
    m_past.lastDays = {};
}

void CInstrument::OpenDay(const Quote& quote)
{
    const std::scoped_lock lock(m_mutex);
    if (!HasPast())
        m_past = {quote.tradingDate, quote.reference};
    // Figures that depend on the price are worked out again from the new reference price. This
    // happens on a copy, because readers may hold the current attributes.
    if (m_attr->numbers.contains(Field::EarningsPerShare)) {
        auto attr = std::make_shared<BaseAttr>(*m_attr);
        SetPriceFigures(*attr, *m_profile, quote.reference / PriceScale(*attr));
        m_attr = std::move(attr);
    }
    m_board = {quote};
    m_odd = {HasOddLots() ? quote : Quote{}};
    // The quote was copied from the board's, whose previous volume does not count for odd lots.
    m_odd.quote.previousVolume = 0;
    m_further = nullptr;
    m_series.clear();
}

void CInstrument::SetUsualDay(double trades, double lots)
{
    // The mirrors are set before this instrument's lock is taken, so no two instruments are locked
    // at once. Mirrors must not form a circle, or this would never end.
    for (CInstrument* mirror : mirrors)
        mirror->SetUsualDay(trades, lots);
    const std::scoped_lock lock(m_mutex);
    if (!m_past.finishedDays.empty())
        return;
    // There can be no more trades than lots: 500 trades and 300 lots are kept as 300 and 300.
    m_past.usualTrades = std::min(trades, lots);
    m_past.usualLots = lots;
}

void CInstrument::CloseDay()
{
    // Snapshot takes the lock itself, so it must come before the lock below.
    const QuoteSnapshot day = Snapshot();
    const std::scoped_lock lock(m_mutex);
    m_past.finishedDays.push_back(DayBarOf(day.quote));
    // A day that was read from the diary has no trades of its own, but may have those of the night before it. They
    // alone are not the day.
    if (m_profile->isMadeUp || day.trades.empty() || IsInNight(*m_attr, std::prev(day.trades.end())->time))
        return;
    // The oldest day makes room: after days 1, 2 and 3, closing day 4 leaves 2, 3 and 4.
    if (m_past.lastDays.size() == DAYS_KEPT_IN_FULL)
        m_past.lastDays.erase(m_past.lastDays.begin());
    m_past.lastDays.push_back(day);
}

void CInstrument::Publish(Lot lot, const Quote& quote, const Trade* trade)
{
    const std::scoped_lock lock(m_mutex);
    LotDay& day = lot == Lot::Board ? m_board : m_odd;
    // Quote and trade change under one lock, so no snapshot shows one without the other.
    day.quote = quote;
    if (trade)
        day.trades.Append(*trade);
}

void CInstrument::SetFurther(std::shared_ptr<const FieldValues> values)
{
    const std::scoped_lock lock(m_mutex);
    m_further = std::move(values);
}

void CInstrument::AppendRow(int series, Row row)
{
    const std::scoped_lock lock(m_mutex);
    Rows& rows = m_series[series];
    // The first row fixes the fields of the series. Later rows add only their values, so they must
    // have the same fields in the same order.
    const bool isFirst = rows.fields.empty();
    for (const auto& [field, value] : row) {
        if (isFirst)
            rows.fields.push_back(field);
        rows.values.Append(value);
    }
}

void CInstrument::ReplaceRows(int series, FieldSeries rows)
{
    // The new rows are built before the lock is taken, so readers wait only for the move.
    Rows replacement{std::move(rows.fields)};
    for (const double value : rows.values)
        replacement.values.Append(value);
    const std::scoped_lock lock(m_mutex);
    m_series[series] = std::move(replacement);
}
