// CStockKey: bars and data series of finished days.
#include "modules/records/StockKey.h"

#include "modules/quotes/History.h"

namespace {

// Returns the bars from `first` up to but not including `end`, cut to what exists: of 10 bars, -5
// to 3 gives the first three. `end` is limited first, so that `first` can be kept from passing it.
std::vector<VELHistData> Slice(const SharedSeries<VELHistData>& bars, std::int64_t first, std::int64_t end)
{
    end = std::clamp<std::int64_t>(end, 0, bars.size());
    return {bars.begin() + std::clamp<std::int64_t>(first, 0, end), bars.begin() + end};
}

// Returns where the bars with this date and time begin and end. If there are none, both are the index at which such a
// bar would be inserted.
std::pair<std::int64_t, std::int64_t> FindKey(const SharedSeries<VELHistData>& bars, BarKey key)
{
    // Treats the last bar as the match; without bars both ends are 0.
    if (key.date == BarKey::NEWEST)
        return {std::max(bars.size() - 1, 0), bars.size()};
    const auto keyOf = [&](const VELHistData& bar) {
        // For ANY_SEQUENCE each bar gets the key's own sequence, so bars of the same date and time
        // count as equal.
        return std::tuple(bar.date, bar.time, key.sequence == BarKey::ANY_SEQUENCE ? key.sequence : bar.sequence);
    };
    // A binary search, which needs the bars sorted by date, time and sequence.
    const auto same = std::ranges::equal_range(bars, std::tuple(key.date, key.time, key.sequence), {}, keyOf);
    return {same.begin() - bars.begin(), same.end() - bars.begin()};
}

}  // namespace

SharedSeries<VELHistData> CStockKey::GetHistData(int frequency) const
{
    return NyDGetHistData(Handle(), frequency);
}

std::vector<VELHistData> CStockKey::GetNewKData(int frequency, int first, int end) const
{
    return Slice(GetHistData(frequency), first, end);
}

std::vector<VELHistData> CStockKey::GetNewKData(int frequency, BarKey key, int count, BarRange range) const
{
    const SharedSeries<VELHistData> bars = GetHistData(frequency);
    const auto [first, end] = FindKey(bars, key);
    // If the key matches bars 5 and 6 and `count` is 3, the four cases give bars 4 to 6, 2 to 4, 5
    // to 7 and 7 to 9. Slice shortens a range that passes either end.
    switch (range) {
    case BarRange::UpToKey: return Slice(bars, end - count, end);
    case BarRange::BeforeKey: return Slice(bars, first - count, first);
    case BarRange::FromKey: return Slice(bars, first, first + count);
    case BarRange::AfterKey: return Slice(bars, end, end + count);
    }
    return {};
}

int CStockKey::GetHistAckDate() const
{
    return NyDGetHistAckDate(Handle());
}

int CStockKey::GetTADataKind(int dataType, int frequency) const
{
    return NyDGetTADataKind(Handle(), dataType, frequency);
}

std::vector<TAData> CStockKey::GetNewTAData(int dataType, int frequency, cstr key, int endDate, int count) const
{
    std::vector<TAData> records = NyDGetTAData(Handle(), dataType, frequency, key);
    // Keeps the records of `endDate` itself. The records must be in ascending order of date.
    if (endDate != BarKey::NEWEST)
        records.erase(std::ranges::upper_bound(records, endDate, {}, &TAData::date), records.end());
    // Leaves the newest `count` records: a larger count keeps them all, a negative one keeps none.
    records.erase(records.begin(), records.end() - std::clamp<std::ptrdiff_t>(count, 0, std::ssize(records)));
    return records;
}
