#include "panes/hongkong/HKQueueRows.h"

#include "panes/tick/orders/TickHKBrokerData.h"

std::vector<HKQueueRow> BuildQueueRows(const CTickHKBrokerData& queue, int side)
{
    std::vector<HKQueueRow> rows;
    int distance = 0;
    for (const CHKBrokerItem& level : queue.GetLevels(side)) {
        if (distance > 0)
            rows.push_back({fmt::format("{}{}s", side == CTickHKBrokerData::Bids ? '-' : '+', distance), {}, true});
        ++distance;
        for (const int broker : level.brokers)
            rows.push_back({FormatBrokerNumber(broker), FindBrokerName(broker)});
        if (level.brokers.empty())
            rows.emplace_back();
    }
    return rows;
}

int CalcQueueStride(int rowCount, int rowsInView, int columns)
{
    const int rowsInAll = rowsInView * columns;
    return std::min(rowCount % rowsInAll, rowsInView) + rowsInView * (rowCount / rowsInAll);
}
