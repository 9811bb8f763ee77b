/*
 * Turns a symbol's bill records into the list of trades as amended, and converts the user's filter
 * between text and BillFilter. Update reads on from m_recordsRead and writes each correction or
 * cancellation over the trade it belongs to, which m_tradeOfSerial finds by serial number. Parsing
 * and writing must use the same form, because the list's text ends with an additional number.
 * FindFilterFault checks raw text separately, to tell the user which part is missing.
 */
#include "panes/bills/BillTrades.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/StockKey.h"

namespace {

constexpr unsigned IDS_CHOOSE_CATEGORY = 60309;  // 請選擇至少一個標的
constexpr unsigned IDS_CHOOSE_KIND = 60310;      // 請選擇至少一個類別
constexpr unsigned IDS_BAD_TENORS = 60311;       // 請重新設置天期

constexpr int PAGE_NUMBER = 10;  // the page's number, with which each filter text begins
constexpr std::size_t PARTS = 3;
constexpr int SERIES = TickSeries::Trades;

std::vector<int> NumbersOf(cstr list)
{
    std::vector<int> numbers;
    for (const CString& item : Split(list, ',')) {
        if (!item.empty())
            numbers.push_back(ToInt(item));
    }
    return numbers;
}

// Numbers outside 1 to Size - 1 are dropped. Bit 0 therefore stays clear, and a trade with
// category 0 or kind 0 fails such a filter.
template <std::size_t Size>
std::bitset<Size> SetOf(std::span<const int> numbers)
{
    std::bitset<Size> set;
    for (const int number : numbers) {
        if (number >= 1 && number < static_cast<int>(Size))
            set.set(number);
    }
    return set;
}

template <std::size_t Size>
CString ListOf(const std::bitset<Size>& set)
{
    std::vector<CString> numbers;
    for (std::size_t number = 1; number < Size; ++number) {
        if (set[number])
            numbers.push_back(std::to_string(number));
    }
    return Join(numbers, ",");
}

}  // namespace

CBillTrades::CBillTrades(CStockKey& symbol)
    : m_symbol(&symbol)
{
    symbol.UpdateTick(SERIES);
}

bool CBillTrades::Update()
{
    const int count = m_symbol->GetTickCurrentIndex(SERIES);
    if (count < m_recordsRead) {  // fewer records than before: a new day has begun
        m_trades.clear();
        m_tradeOfSerial.clear();
        m_recordsRead = 0;
    }
    const bool isNew = m_recordsRead < count;
    for (; m_recordsRead < count; ++m_recordsRead) {
        const auto value = [&](int field) { return m_symbol->GetTickField(SERIES, m_recordsRead, field); };
        BillTrade trade{value(Field::Time),          value(Field::BillSerial), value(Field::BillCategory),
                        value(Field::BillTradeKind), value(Field::BillTenor),  value(Field::Last),
                        value(Field::Volume),        value(Field::BillRemark), value(Field::Time)};
        // A skipped record still counts as read, so it is not looked at again.
        if (trade.serial <= 0 || !IsValidSecondOfDay(trade.time))
            continue;
        const auto amended = m_tradeOfSerial.find(trade.serial);
        if (trade.remark == BillRemarkKind::Ordinary) {
            // The index stays valid because m_trades only grows until both containers are cleared
            // together. If a serial number comes twice as an ordinary trade, later amendments go
            // to the newer entry.
            m_tradeOfSerial[trade.serial] = m_trades.size();
            m_trades.push_back(trade);
        } else if (amended != m_tradeOfSerial.end()
                   && m_trades[amended->second].remark != BillRemarkKind::Cancellation) {  // a cancellation is final
            // The amended trade keeps its place and its original time, while remarkTime holds the
            // time of the amendment. An amendment whose serial number is unknown is dropped.
            trade.time = m_trades[amended->second].time;
            m_trades[amended->second] = trade;
        }
    }
    return isNew;
}

bool BillFilter::Accepts(const BillTrade& trade) const
{
    const auto holds = [](const auto& set, int number) {
        // The range is checked first, since the numbers come from the data and the bitset's
        // operator[] does not check them.
        return number >= 0 && number < static_cast<int>(set.size()) && set[number];
    };
    return trade.tenorDays >= leastDays && (mostDays < 0 || trade.tenorDays <= mostDays)
           && holds(categories, trade.category) && holds(tradeKinds, trade.tradeKind)
           && (!showsCancelled || trade.remark == BillRemarkKind::Cancellation);
}

std::optional<BillFilter> ParseBillFilter(cstr text, BillFilter::Form form)
{
    std::vector<CString> parts = Split(text, '-');
    // Empty parts are dropped before counting, so "1--2" has two parts and is refused.
    std::erase(parts, "");
    if (parts.size() != PARTS)
        return std::nullopt;
    BillFilter filter;
    const std::vector<int> tenors = NumbersOf(parts[0]);
    // The first number is the page's and is skipped: "10,1,30" gives 1 to 30 days, and "10" alone
    // gives 0 days and no upper limit.
    filter.leastDays = tenors.size() > 1 ? tenors[1] : 0;
    filter.mostDays = tenors.size() > 2 ? tenors[2] : -1;
    filter.categories = SetOf<6>(NumbersOf(parts[1]));

    std::vector<int> kinds = NumbersOf(parts[2]);
    if (form == BillFilter::Form::List && !kinds.empty()) {
        // The last number is the switch for cancelled trades and must go before the kinds are
        // counted: "1,1" leaves kind 1, while "0" leaves none and so shows both kinds.
        filter.showsCancelled = kinds.back() == 0;
        kinds.pop_back();
        if (kinds.size() != 1)  // shows all kinds, unless the text names exactly one
            kinds = {1, 2};
    }
    filter.tradeKinds = SetOf<3>(kinds);
    return filter;
}

CString WriteBillFilter(const BillFilter& filter, BillFilter::Form form)
{
    CString text = fmt::format("{},{}", PAGE_NUMBER, filter.leastDays);
    // Without an upper limit the number is left out, which ParseBillFilter reads back as -1.
    if (filter.mostDays >= 0)
        text += fmt::format(",{}", filter.mostDays);
    text += '-' + ListOf(filter.categories) + '-' + ListOf(filter.tradeKinds);
    return form == BillFilter::Form::List ? CString(text + (filter.showsCancelled ? ",0" : ",1")) : text;
}

unsigned FindFilterFault(cstr text)
{
    std::vector<CString> parts = Split(text, '-');
    // Missing parts become empty ones, so that all three can be read. Empty parts are kept here,
    // unlike in ParseBillFilter, because their position tells which choice is missing.
    parts.resize(PARTS);
    if (parts[0].empty() || parts[0].find_first_not_of("0123456789,") != CString::npos)
        return IDS_BAD_TENORS;
    // In the list's form a number follows the kinds, so a third part such as ",1" means that no
    // kind was chosen.
    return parts[1].empty() ? IDS_CHOOSE_CATEGORY : parts[2].empty() || parts[2][0] == ',' ? IDS_CHOOSE_KIND : 0;
}
