// The day's bill trades as they stand after corrections and cancellations, and the user's choice of them.
#pragma once

#include "platform/core/String.h"

#include <bitset>
#include <map>
#include <optional>
#include <vector>

class CStockKey;

struct BillTrade {
    int time = 0;  // when the trade was made, in seconds since midnight
    int serial = 0;
    int category = 0;
    int tradeKind = 0;
    int tenorDays = 0;
    int rate = 0;
    int volume = 0;
    int remark = 0;  // BillRemarkKind of the last correction or cancellation
    int remarkTime = 0;

    bool operator==(const BillTrade&) const = default;
};

class CBillTrades {
public:
    explicit CBillTrades(CStockKey& symbol);  // follows the trades of `symbol`, which must outlive this object

    bool Update();  // Reads the trades that are new. False: there were none.
    const std::vector<BillTrade>& Get() const { return m_trades; }  // the trades in the order of their times

private:
    const CStockKey* m_symbol;
    std::vector<BillTrade> m_trades;
    std::map<int, std::size_t> m_tradeOfSerial;
    int m_recordsRead = 0;
};

// The user's choice of trades to show. Its text, such as "10,1,30-1,2,3-1,2", has three parts: the page's number with
// the range of tenors in days, the categories, and the kinds of trade. The trade list adds one more number at the end:
// 0 shows only cancelled trades.
struct BillFilter {
    enum class Form { Chart, List };

    int leastDays = 1;
    int mostDays = -1;                    // the longest tenor that is shown, in days; -1: no limit
    std::bitset<6> categories{0b111110};  // bit n: category n is shown
    std::bitset<3> tradeKinds{0b110};
    bool showsCancelled = false;

    bool Accepts(const BillTrade& trade) const;
    bool operator==(const BillFilter&) const = default;
};

// Reads a filter. Returns nothing unless `text` has three parts.
std::optional<BillFilter> ParseBillFilter(cstr text, BillFilter::Form form);
CString WriteBillFilter(const BillFilter& filter, BillFilter::Form form);
// Returns 0 if the filter `text` is complete, or else the id of the message that tells the user what is wrong.
unsigned FindFilterFault(cstr text);
