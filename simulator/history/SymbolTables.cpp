#include "simulator/history/SymbolTables.h"

#include "platform/core/Calendar.h"
#include "simulator/history/RelatedProducts.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr int DAYS_OF_VOLUME_BY_PRICE = 9;  // ten with today
constexpr int FINISHED_DAY_COUNT = 260;

std::vector<DBItem> VolumeByPriceOfPastDays(const CPastDays& past, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    std::map<int, std::int64_t, std::greater<>> shares;
    for (int index = std::max(0, days.size() - DAYS_OF_VOLUME_BY_PRICE); index < days.size(); ++index) {
        const QuoteSnapshot day = past.Day(instrument, days[index].date);
        for (const Trade& trade : day.trades)
            shares[trade.price] += std::int64_t{trade.volume} * attr->tradingUnit;
    }
    std::vector<DBItem> items;
    for (const auto& [price, count] : shares)
        items.push_back({days.back().date, {PriceText(*attr, price), std::to_string(count)}});
    return items;
}

std::vector<DBItem> FinishedDays(const CPastDays& past, const CInstrument& instrument)
{
    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    std::vector<DBItem> items;
    for (const VELHistData& day : days | std::views::reverse | std::views::take(FINISHED_DAY_COUNT))
        items.push_back({day.date, {PriceText(*attr, day.close)}});
    return items;
}

// Date, description, kind. A company pays each summer, and every third year in shares too.
std::vector<DBItem> ExRights(const CPastDays& past, const CInstrument& instrument)
{
    constexpr double YIELD = 0.03;
    constexpr int SUMMER_DAYS = 60;

    const SharedAttr attr = instrument.ShareAttr();
    const SharedSeries<VELHistData> days = past.Bars(instrument, {BarLength::Day});
    std::vector<DBItem> items;
    if (attr->type != SymbolType::Stock || attr->subType != SubType::Common || days.empty())
        return items;
    const int code = ToInt(attr->id);
    for (int year = YearOf(days.front().date) + 1; year <= YearOf(days.back().date); ++year) {
        const int due = AddDays(MakeDate(year, 7, 1), code % SUMMER_DAYS);
        const auto day = std::ranges::lower_bound(days, due, {}, &VELHistData::date);
        if (day == days.end())
            break;
        const bool withShares = (year + code) % 3 == 0;
        const CString cash = fmt::format("現金股利 {:.2f} 元", day->close / PriceScale(*attr) * YIELD);
        items.push_back({day->date,
                         {std::to_string(day->date), withShares ? CString(cash + "，股票股利 0.50 元") : cash,
                          withShares ? "3" : "1"}});
    }
    return items;
}

// Of a sector's index as of one of its stocks.
std::vector<DBItem> SectorMembers(const CInstrumentTable& table, const CInstrument& instrument)
{
    const auto own = instrument.ShareProfile();
    if (!own->memberIds.empty())
        return {{.texts = {Join(own->memberIds, ",")}}};
    if (own->sector == Profile::NO_SECTOR)
        return {};
    for (const CInstrument* other : table.Listed()) {
        if (const auto profile = other->ShareProfile(); profile->sector == own->sector && !profile->memberIds.empty())
            return SectorMembers(table, *other);
    }
    return {};
}

FieldSeries VolumeByPrice(const CInstrument& instrument)
{
    struct Volumes {
        double all = 0, inner = 0, outer = 0;
    };
    std::map<int, Volumes, std::greater<>> byPrice;
    const QuoteSnapshot today = instrument.Snapshot();
    for (const Trade& trade : today.trades) {
        Volumes& volumes = byPrice[trade.price];
        volumes.all += trade.volume;
        volumes.inner += trade.side == TradeSide::AtBid ? trade.volume : 0;
        volumes.outer += trade.side == TradeSide::AtAsk ? trade.volume : 0;
    }
    std::vector<double> values;
    for (const auto& [price, volumes] : byPrice)
        values.insert(values.end(), {1.0 * price, volumes.all, volumes.inner, volumes.outer});
    return {{Field::Last, Field::Volume, Field::InnerVolume, Field::OuterVolume}, SharedSeries(std::move(values))};
}

// The price of the last trade up to that second, else the reference.
int PriceAt(const QuoteSnapshot& day, int seconds)
{
    const auto later = std::ranges::upper_bound(day.trades, seconds, {}, &Trade::time);
    return later == day.trades.begin() ? day.quote.reference : later[-1].price;
}

FieldSeries BasisByMinute(const CInstrument& instrument, const CInstrument& index, const CInstrument& futures)
{
    const QuoteSnapshot spot = index.Snapshot();
    const QuoteSnapshot contract = futures.Snapshot();
    const MinuteSeries minutes = instrument.Minutes(Lot::Board);
    std::vector<double> values;
    for (int i = 0; i < minutes.size(); ++i) {
        const int end = minutes[i].time + 59;
        values.insert(values.end(),
                      {1.0 * minutes[i].time, PriceAt(spot, end) / PriceScale(*spot.attr) - PriceAt(contract, end)});
    }
    return {{Field::Time, Field::MinuteBasis}, SharedSeries(std::move(values))};
}

// Each row gets the day's volume so far of the trades above and below the price before them.
FieldSeries WithMoveVolumes(const FieldSeries& rows, const CInstrument& instrument)
{
    const QuoteSnapshot today = instrument.Snapshot();
    const MinuteSeries minutes = instrument.Minutes(Lot::Board);
    std::vector<double> values;
    double up = 0, down = 0;
    int price = today.quote.reference;
    const Trade* trade = today.trades.begin();
    for (int i = 0; i < minutes.size(); ++i) {
        for (; trade != today.trades.end() && trade->time < minutes[i].time + 60; price = trade++->price) {
            up += trade->price > price ? trade->volume : 0;
            down += trade->price < price ? trade->volume : 0;
        }
        values.insert(values.end(), {1.0 * minutes[i].time, rows.Get(i, Field::MinuteBasis), up, down});
    }
    return {{Field::Time, Field::MinuteBasis, Field::AdvancingTurnover, Field::DecliningTurnover},
            SharedSeries(std::move(values))};
}

FieldSeries OddPriceGaps(const CInstrument& instrument)
{
    const QuoteSnapshot today = instrument.Snapshot();
    std::vector<double> values;
    for (const Trade& trade : today.oddTrades)
        values.insert(values.end(), {1.0 * trade.time, 1.0 * PriceAt(today, trade.time) - trade.price});
    return {{Field::Time, Field::Basis}, SharedSeries(std::move(values))};
}

}  // namespace

std::vector<DBItem> SymbolTable(const CInstrumentTable& table, const CPastDays& past, const CInstrument& instrument,
                                int block)
{
    switch (block) {
    case DBBlock::VolumeByPrice: return VolumeByPriceOfPastDays(past, instrument);
    case DBBlock::FinishedDays: return FinishedDays(past, instrument);
    case DBBlock::ExRights: return ExRights(past, instrument);
    case DBBlock::RelatedProducts: return RelatedProducts(table, instrument);
    case DBBlock::SectorMembers:
    case DBBlock::SectorPeers: return SectorMembers(table, instrument);
    default: return {};
    }
}

FieldSeries SymbolSeries(const CInstrumentTable& table, const CInstrument& instrument, int series)
{
    if (series == TickSeries::VolumeByPrice)
        return VolumeByPrice(instrument);
    if (series == TickSeries::OddPriceGap)
        return OddPriceGaps(instrument);
    if (series != TickSeries::MinuteStatistics)
        return instrument.Series(series);

    const SharedAttr attr = instrument.ShareAttr();
    if (attr->id == MARKET_INDEX_ID)
        return BasisByMinute(instrument, instrument, *table.Find(NEAR_FUTURES_ID));
    if (attr->type == SymbolType::Futures && attr->subType != SubType::Spread)
        return WithMoveVolumes(BasisByMinute(instrument, *table.Find(MARKET_INDEX_ID), instrument), instrument);
    return WithMoveVolumes({}, instrument);
}
