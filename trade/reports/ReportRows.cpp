/*
 * Turns the broker's order records into the sorted rows of a report and keeps them current.
 * OrdersOf converts a record to orders or fills, AddEntry stores these in m_entries by key, and
 * m_lines holds the visible sequence as pointers to the entries. Assign replaces everything and
 * rebuilds the lines, while Update takes out and reinserts only the rows of one record. An entry's
 * lines must go before the entry itself does, and every change to a tick must pass through
 * CountTicks to keep m_checkable and m_checked right.
 */
#include "trade/reports/ReportRows.h"

#include <utility>

namespace {

// An order filled in part but not yet done counts as Unfinished, not as Filled. One that is done
// without any fill passes only under All.
bool Passes(OrderFilter filter, const NyTP_QUERYORDER_RECORD& record)
{
    const bool isAccepted = StageOf(record) != OrderStage::Refused;
    const bool isOver = StageOf(record) == OrderStage::Done;
    switch (filter) {
    case OrderFilter::Unfinished: return isAccepted && !isOver;
    case OrderFilter::Failed: return !isAccepted;
    case OrderFilter::Filled: return isAccepted && isOver && record.qtyMatched != 0;
    default: return true;
    }
}

// Joins the fills of an order to one: their total quantity and value, average price, and the time of the last one. The
// result has no fill number, and the key of the order.
NyTP_QUERYMATCH_RECORD SumOf(std::span<const NyTP_QUERYMATCH_RECORD> fills, cstr orderKey)
{
    // `fills` must not be empty. Fields that aren't set below keep the values of the last fill.
    NyTP_QUERYMATCH_RECORD sum = fills.back();
    const auto total = [&](auto valueOf) {
        double value = 0;
        for (const NyTP_QUERYMATCH_RECORD& fill : fills)
            value += std::invoke(valueOf, fill);
        return value;
    };
    // Must be set before the averages, which divide by it.
    sum.quantity = static_cast<int>(total(&NyTP_QUERYMATCH_RECORD::quantity));
    // Weights each price by quantity: 2 at 10 and 3 at 20 give (20 + 60) / 5 = 16. The lower limit
    // of 1 prevents a division by zero.
    const auto average = [&](auto priceOf) {
        return total([&](const auto& fill) { return priceOf(fill) * fill.quantity; }) / std::max(sum.quantity, 1);
    };
    sum.price = average([](const auto& fill) { return fill.price; });
    for (std::size_t leg = 0; leg < sum.legPrices.size(); ++leg)
        sum.legPrices[leg] = average([&](const auto& fill) { return fill.legPrices[leg]; });
    sum.amount = total(&NyTP_QUERYMATCH_RECORD::amount);
    sum.fee = total(&NyTP_QUERYMATCH_RECORD::fee);
    sum.tax = total(&NyTP_QUERYMATCH_RECORD::tax);
    sum.matchId.clear();
    sum.key = orderKey;
    return sum;
}

// Compares only the fields whose change is reported to the caller. A row that differs in others is
// still replaced, but silently.
bool SaysTheSame(const COrder& first, const COrder& second)
{
    const auto news = [](const COrder& order) {
        return std::tie(order.state, order.price, order.vol, order.matchVol, order.cancelVol, order.orderNo);
    };
    return news(first) == news(second);
}

// Returns a key by which orders and fills sort by time. matchId is compared by its length first, so that "10" comes
// after "9".
auto AgeOf(const COrder& order)
{
    return std::tuple<CTime, std::size_t, std::string_view, std::string_view>(order.createTime, order.matchId.size(),
                                                                              order.matchId, order.oid);
}

}  // namespace

std::vector<CString> CReportRows::Assign(std::span<const NyTP_QUERYORDER_RECORD> day, ReportRowOptions options)
{
    m_options = std::move(options);
    // The old entries live on until the end of the method, for the comparison and the ticks. Until
    // RebuildLines, m_lines still points to them and must not be read.
    const auto formerEntries = std::exchange(m_entries, {});
    m_arrivals = m_checkable = m_checked = 0;

    std::vector<CString> changed;
    for (const NyTP_QUERYORDER_RECORD& record : day) {
        for (COrder& order : OrdersOf(record)) {
            const auto found = formerEntries.find(order.orderKey);
            const Entry* former = found != formerEntries.end() ? &found->second : nullptr;
            if (!former || !SaysTheSame(former->order, order))
                changed.push_back(order.orderKey);
            AddEntry(std::move(order), former).arrival = m_arrivals++;
        }
    }
    RebuildLines();
    return changed;
}

std::vector<CString> CReportRows::Update(const NyTP_QUERYORDER_RECORD& record)
{
    // Must run before any entry is removed: single fills that already have a row are recognized by
    // their key in m_entries and left out.
    std::vector<COrder> orders = OrdersOf(record);
    if (orders.empty() && m_definition->side == ReportSide::Orders)
        RemoveEntry(record.Key());  // the changed order no longer passes the filter

    std::vector<CString> changed;
    for (COrder& order : orders) {
        const auto found = m_entries.find(order.orderKey);
        // A copy, because RemoveEntry destroys the original.
        const std::optional<Entry> former = found != m_entries.end() ? std::optional(found->second) : std::nullopt;
        if (!former || !SaysTheSame(former->order, order))
            changed.push_back(order.orderKey);
        RemoveEntry(order.orderKey);
        Entry& entry = AddEntry(std::move(order), former ? &*former : nullptr);
        // Must be set before the search below, as IsAbove compares it last. An updated row keeps
        // its former number and so its place among equals.
        entry.arrival = former ? former->arrival : m_arrivals++;
        // A binary search, which works because m_lines is sorted and the entry's old lines are
        // gone. Both lines of an order answer alike, so no pair is split.
        InsertLines(entry,
                    std::ranges::partition_point(m_lines, [&](Line line) { return IsAbove(*line.entry, entry); }));
    }
    return changed;
}

void CReportRows::SortBy(std::optional<Sorting> sorting)
{
    m_sorting = sorting;
    // The stored keys belong to the former sort field, so all must be calculated anew before
    // sorting.
    for (auto& [key, entry] : m_entries)
        entry.sortKey = SortKeyOf(entry.order);
    RebuildLines();
}

std::optional<CReportRows::Row> CReportRows::GetRecordData(int index) const
{
    if (index < 0 || index >= GetCount())
        return std::nullopt;
    // The pointer leads into m_entries and is valid only until the entry is replaced or removed.
    return Row{&m_lines[index].entry->order, m_lines[index].leg};
}

int CReportRows::IndexOf(cstr key) const
{
    const auto entry = m_entries.find(key);
    if (entry == m_entries.end())
        return -1;
    // Finds the upper line of the entry, which is the first leg.
    return static_cast<int>(std::ranges::find(m_lines, &entry->second, &Line::entry) - m_lines.begin());
}

void CReportRows::ToggleCheck(int index)
{
    // The second row of an order can't toggle it, and an invalid index does nothing.
    if (const auto row = GetRecordData(index); row && row->leg == RowLeg::First)
        SetCheck(m_lines[index].entry->order, !row->order->isTicked);
}

void CReportRows::CheckOrders(const std::function<bool(const COrder&)>& isWanted)
{
    for (auto& [key, entry] : m_entries)
        SetCheck(entry.order, isWanted(entry.order));
}

std::vector<COrder> CReportRows::CollectCheckedOrders() const
{
    std::vector<COrder> orders;
    for (const Line& line : m_lines) {
        // Looking only at first legs returns an order with two rows just once.
        if (line.leg == RowLeg::First && line.entry->order.isTicked)
            orders.push_back(line.entry->order);
    }
    return orders;
}

std::vector<COrder> CReportRows::OrdersOf(const NyTP_QUERYORDER_RECORD& record) const
{
    std::vector<COrder> orders;
    const bool isOfFills = m_definition->side == ReportSide::Fills;
    std::vector<NyTP_QUERYMATCH_RECORD> fills;
    if (isOfFills || m_options.joinsFills)
        fills = FillsOf(record);

    // Foreign orders skip the filter. An order that fails it yields an empty result, which makes
    // Update remove its row.
    if (!isOfFills && (m_definition->market == ReportMarket::Overseas || Passes(m_options.filter, record))) {
        orders.emplace_back().ImportQueryResData(record);
        if (!fills.empty())
            orders.back().matchPrice = SumOf(fills, record.key).price;
    } else if (isOfFills && m_options.isSummary && !fills.empty()) {
        orders.emplace_back().ImportMatchResData(SumOf(fills, record.key));
    } else if (isOfFills) {
        for (const NyTP_QUERYMATCH_RECORD& fill : fills) {
            if (!Contains(fill.Key()))
                orders.emplace_back().ImportMatchResData(fill);
        }
    }
    // Runs before AddEntry, so what it adds can affect the sort key and whether the order can be
    // ticked. std::ref avoids a copy of the function.
    if (m_options.complete)
        std::ranges::for_each(orders, std::ref(m_options.complete));
    return orders;
}

CReportRows::Entry& CReportRows::AddEntry(COrder order, const Entry* former)
{
    // A tick is lost once the order can no longer be cancelled.
    order.isTicked = former && former->order.isTicked && CanBeChecked(order);
    CountTicks(order, 1);
    Entry& entry = m_entries[order.orderKey];
    // Must come before the move below, which empties `order`.
    entry.sortKey = SortKeyOf(order);
    entry.order = std::move(order);
    return entry;
}

void CReportRows::RemoveEntry(cstr key)
{
    const auto found = m_entries.find(key);
    if (found == m_entries.end())
        return;
    // Removes both legs while the entry they point to still exists.
    std::erase_if(m_lines, [&](Line line) { return line.entry == &found->second; });
    CountTicks(found->second.order, -1);
    m_entries.erase(found);
}

void CReportRows::InsertLines(Entry& entry, std::vector<Line>::iterator before)
{
    // The second leg goes in first and the first leg is then put before it: at position 4, they
    // end up as first leg 4, second leg 5. The returned iterator is needed because insert can
    // invalidate the old one.
    if (entry.order.HasTwoLegs())
        before = m_lines.insert(before, {&entry, RowLeg::Second});
    m_lines.insert(before, {&entry, RowLeg::First});
}

void CReportRows::CountTicks(const COrder& order, int step)
{
    m_checkable += CanBeChecked(order) ? step : 0;
    m_checked += order.isTicked ? step : 0;
}

void CReportRows::SetCheck(COrder& order, bool checked)
{
    // Takes the order out of the counts in its old state and adds it in the new one, so a repeated
    // tick isn't counted twice.
    CountTicks(order, -1);
    order.isTicked = checked && CanBeChecked(order);
    CountTicks(order, 1);
}

ReportSortKey CReportRows::SortKeyOf(const COrder& order) const
{
    // The cell has the default leg, so an order with two legs sorts by its first.
    return m_sorting ? GetSortKey(m_sorting->field, {order, m_definition->market}) : ReportSortKey();
}

// The sort order of the rows. It distinguishes all entries, so a row's place doesn't depend on when it was added.
bool CReportRows::IsAbove(const Entry& first, const Entry& second) const
{
    // With keys 5 and 8 in descending order, 5 < 8 is true but isAscending is false, so 5 isn't
    // above 8.
    if (m_sorting && first.sortKey != second.sortKey)
        return (first.sortKey < second.sortKey) == m_sorting->isAscending;

    if (m_definition->market != ReportMarket::Overseas) {
        if (const auto order = AgeOf(first.order) <=> AgeOf(second.order); order != 0)
            return order > 0;
    } else if (m_definition->side == ReportSide::Orders) {
        // Long-lived limit orders come first, and within each group the newest.
        const auto rank = [](const COrder& order) {
            return std::pair(order.priceType == NyT_PT::LongLivedLimit, order.createTime);
        };
        if (rank(first.order) != rank(second.order))
            return rank(first.order) > rank(second.order);
    }
    // Decides remaining ties and the unsorted overseas fills, which stay in the order of the
    // broker's records.
    return first.arrival < second.arrival;
}

void CReportRows::RebuildLines()
{
    std::vector<Entry*> sorted;
    sorted.reserve(m_entries.size());
    for (auto& [key, entry] : m_entries)
        sorted.push_back(&entry);
    // Sorts entries rather than lines, so that the legs of an order stay together.
    std::ranges::sort(sorted, [this](const Entry* first, const Entry* second) { return IsAbove(*first, *second); });
    m_lines.clear();
    for (Entry* entry : sorted)
        InsertLines(*entry, m_lines.end());
}
