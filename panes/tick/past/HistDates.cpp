#include "panes/tick/past/HistDates.h"

#include "modules/records/StockKey.h"
#include "platform/core/Calendar.h"

namespace {

constexpr int MONTHS = 6;

}  // namespace

CHistDates::CHistDates(std::vector<int> tradingDates, int today)
    : m_tradingDates(std::move(tradingDates))
    , m_today(today)
{
    std::erase_if(m_tradingDates, [](int date) { return !IsValidDate(date); });
    std::ranges::sort(m_tradingDates);
}

CHistDates CHistDates::Load(CStockKey& symbol)
{
    std::vector<int> dates;
    symbol.UpdateDBData(DBBlock::TradingDates);
    for (const DBItem& item : symbol.GetDBItems(DBBlock::TradingDates)) {
        for (cstr date : Split(item.texts.empty() ? CString() : item.texts.front(), ','))
            dates.push_back(ParseNumber<int>(date).value_or(0));
    }
    return {std::move(dates), symbol.IsQuoteValid() ? symbol.GetTradingDate() : CTime::GetCurrentTime().GetDate()};
}

int CHistDates::GetFirstDate() const
{
    return std::min(AddMonths(MakeDate(YearOf(m_today), MonthOf(m_today), 1), 1 - MONTHS), GetDefaultDate());
}

int CHistDates::GetDefaultDate() const
{
    const auto today = std::ranges::lower_bound(m_tradingDates, m_today);
    return today == m_tradingDates.begin() ? AddDays(m_today, -1) : *std::prev(today);
}

bool CHistDates::IsDateAvailable(int date) const
{
    return m_tradingDates.empty() || std::ranges::binary_search(m_tradingDates, date);
}
