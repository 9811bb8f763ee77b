// The day's bill trades as they stand after corrections and cancellations, and the user's choice of them.
#pragma once

#include "platform/core/String.h"

#include <bitset>
#include <map>
#include <optional>
#include <vector>

class CStockKey;

struct BillTrade {
    int time = 0;  // when the trade was made
    int serial = 0;
    int category = 0;
    int tradeKind = 0;
    int tenorDays = 0;
    int rate = 0;
    int volume = 0;
    int remark = 0;  // a BillRemarkKind: the last thing that happened to it
    int remarkTime = 0;

    bool operator==(const BillTrade&) const = default;
};

class CBillTrades {
public:
    explicit CBillTrades(CStockKey& symbol);  // follows the trades of `symbol`, which must outlive this object

    bool Update();                                                  // reads what is new; false: nothing
    const std::vector<BillTrade>& Get() const { return m_trades; }  // the trades in the order of their times

private:
    const CStockKey* m_symbol;
    std::vector<BillTrade> m_trades;
    std::map<int, std::size_t> m_tradeOfSerial;
    int m_recordsRead = 0;
};

// BillFilter: the trades that are shown. Its text passes between the filter page and the views, and stays with the
// visit of the history: "10,1,30-1,2,3-1,2", that is the page's own number and the tenors, the categories, the kinds of
// trade. For the list another number follows: 0 shows only what was cancelled.
struct BillFilter {
    enum class Form { Chart, List };

    int leastDays = 1;
    int mostDays = -1;                    // -1: any
    std::bitset<6> categories{0b111110};  // a bit for each category, by its number
    std::bitset<3> tradeKinds{0b110};
    bool showsCancelled = false;

    bool Accepts(const BillTrade& trade) const;
    bool operator==(const BillFilter&) const = default;
};

std::optional<BillFilter> ParseBillFilter(cstr text, BillFilter::Form form);  // nothing unless `text` has three parts
CString WriteBillFilter(const BillFilter& filter, BillFilter::Form form);
// 0, or the text that says what is missing in the user's choice.
unsigned FindFilterFault(cstr text);
