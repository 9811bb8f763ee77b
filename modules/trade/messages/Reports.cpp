/*
 * Picks the new details out of an account update, sorts them by time and turns their values into
 * the letters, prices and padded numbers of a record. An OrderReport only refers to its order and
 * detail, so it must not outlive the update.
 */
#include "modules/trade/messages/Reports.h"

#include <cmath>

double OrderReport::LegPrice(int leg) const
{
    // Only a fill has prices per leg. Other reports give the detail's price to the first leg and 0
    // to the second.
    if (IsFill())
        return detail.legPrices.at(leg);
    return leg == 0 ? detail.price : 0;
}

char OrderReport::OffsetDigit() const
{
    switch (order.offset) {
    case NyT_OFFSET::Open: return '0';
    case NyT_OFFSET::Close: return '1';
    case NyT_OFFSET::DayTrade: return '2';
    default: return ' ';
    }
}

std::vector<OrderReport> NewReportsOf(const AccountUpdate& update)
{
    // A multimap keeps reports with equal date and time in the order in which they were added, so
    // the details of one order stay in sequence.
    std::multimap<std::pair<int, int>, OrderReport> byTime;
    for (const auto& [order, firstNewDetail] : update.orders) {
        for (std::size_t i = firstNewDetail; i < order.details.size(); ++i) {
            const NyTP_ORDER_DETAIL& detail = order.details[i];
            // A refusal at index 0 is the direct answer; later ones are kept.
            if (i > 0 || detail.action != DetailAction::Refused)
                byTime.emplace(std::pair(detail.date, detail.time), OrderReport{order, detail});
        }
    }
    std::vector<OrderReport> reports;
    for (const auto& [time, report] : byTime)
        reports.push_back(report);
    return reports;
}

char SideLetter(int side)
{
    if (side == NyTP_Side::None)
        return ' ';
    return side == NyTP_Side::Buy ? NyT_BS::Buy : NyT_BS::Sell;
}

CFixedRecord& CFixedRecord::Text(std::size_t at, std::size_t width, std::string_view text)
{
    // A start beyond the record throws instead of writing outside it.
    text.copy(&m_text.at(at), std::min(width, m_text.size() - at));
    return *this;
}

CFixedRecord& CFixedRecord::Number(std::size_t at, std::size_t width, double number)
{
    // With a width of 4, 12 gives "0012", but 12345 loses its last digit and gives "1234".
    return Text(at, width, fmt::format("{:0{}}", std::llround(number), width));
}
