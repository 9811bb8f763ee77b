#include "panes/tick/orders/TickHKBrokerData.h"

#include "modules/records/StockKey.h"

#include <ranges>
#include <utility>

namespace {

constexpr std::size_t QUOTED_LEVELS = 5;

// Reads the numbers of a record one by one. IsSound() is false when there were too few, or a count was impossible.
class CRunReader {
public:
    explicit CRunReader(std::span<const int> run)
        : m_rest(run)
    {
    }

    bool IsSound() const { return m_isSound; }
    bool AtEnd() const { return m_rest.empty(); }

    int Next()
    {
        m_isSound &= !AtEnd();
        return AtEnd() ? 0 : std::exchange(m_rest, m_rest.subspan(1)).front();
    }

    // Reads a count of items. Each item needs at least one more number, so a larger count is wrong.
    std::size_t NextCount()
    {
        const std::size_t count = std::max(Next(), 0);
        m_isSound &= count <= m_rest.size();
        return m_isSound ? count : 0;
    }

private:
    std::span<const int> m_rest;
    bool m_isSound = true;
};

template <class Sides>
void ReadBrokers(Sides& sides, CRunReader& reader)
{
    for (CHKBrokerItem& level : sides | std::views::join)
        std::ranges::generate(level.brokers, [&] { return reader.Next(); });
}

}  // namespace

void CTickHKBrokerData::FollowQueue(CStockKey* symbol)
{
    for (const int series : SERIES) {
        if (symbol)
            symbol->UpdateTick(series);
    }
}

bool CTickHKBrokerData::Load(const CStockKey& symbol)
{
    Reset();
    const int* series =
        std::ranges::find_if(SERIES, [&](int number) { return symbol.GetTickCurrentIndex(number) > 0; });
    if (symbol.GetExchID() != Exchange::HongKong || series == std::end(SERIES))
        return false;
    std::vector<int> run;
    for (int index = 0; index < symbol.GetTickCurrentIndex(*series); ++index)
        run.push_back(symbol.GetTickField(*series, index, Field::Last));
    return series == SERIES ? LoadCompact(run) : LoadFull(run, symbol);
}

// Reads a record in the compact layout: two level counts; price, quantity and broker count of each level; the brokers;
// up to five order counts for each side.
bool CTickHKBrokerData::LoadCompact(std::span<const int> run)
{
    CRunReader reader(run);
    for (auto& side : m_sides)
        side.assign(reader.NextCount(), {});
    for (CHKBrokerItem& level : m_sides | std::views::join) {
        level.price = reader.Next();
        level.quantity = reader.Next();
        level.brokers.resize(reader.NextCount());
    }
    ReadBrokers(m_sides, reader);
    for (auto& side : m_sides) {
        for (std::size_t level = 0; level < QUOTED_LEVELS && !reader.AtEnd(); ++level) {
            if (const int count = reader.Next(); level < side.size())
                side[level].orderCount = count;
        }
    }
    if (!reader.IsSound())
        Reset();
    return reader.IsSound();
}

// Reads a record in the full layout: an unused number; two level counts; the best price of each side that has levels;
// quantity and order count of up to five levels for each side; the broker count of each level; the brokers. Levels are
// one price step apart.
bool CTickHKBrokerData::LoadFull(std::span<const int> run, const CStockAttr& stock)
{
    CRunReader reader(run);
    reader.Next();
    for (auto& side : m_sides)
        side.assign(reader.NextCount(), {});
    for (const Side side : {Bids, Asks}) {
        int price = m_sides[side].empty() ? NO_VALUE : reader.Next();
        for (CHKBrokerItem& level : m_sides[side])
            level.price =
                std::exchange(price, side == Bids ? stock.FindLowerPrice(price) : stock.FindUpperPrice(price));
    }
    for (auto& side : m_sides) {
        for (CHKBrokerItem& level : side | std::views::take(QUOTED_LEVELS)) {
            level.quantity = reader.Next();
            level.orderCount = reader.Next();
        }
    }
    for (CHKBrokerItem& level : m_sides | std::views::join)
        level.brokers.resize(reader.NextCount());
    ReadBrokers(m_sides, reader);
    if (!reader.IsSound())
        Reset();
    return reader.IsSound();
}

int CTickHKBrokerData::GetLevelCount() const
{
    return static_cast<int>(std::max(m_sides[Bids].size(), m_sides[Asks].size()));
}

const CHKBrokerItem& CTickHKBrokerData::GetLevel(int level, int side) const
{
    static const CHKBrokerItem none;
    const bool exists = (side == Bids || side == Asks) && level >= 0 && level < std::ssize(m_sides[side]);
    return exists ? m_sides[side][level] : none;
}

CString FormatBrokerNumber(int number)
{
    return fmt::format("{:04}", number);
}

CString FindBrokerName(int number)
{
    for (const TextRow& row : CStockKey::GetInfoArray(InfoTable::HongKongBrokers)) {
        if (row.size() == 3 && ToInt(row[0]) <= number && number <= ToInt(row[1]))
            return row[2];
    }
    return {};
}
