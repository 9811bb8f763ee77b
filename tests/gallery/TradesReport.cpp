/*
 * Computes a large table of trades from nothing but the row number. The constructor adds the
 * columns and hands the control one record for all rows; whenever a cell is needed, GetItemMetrics
 * derives its text, colour and font anew. The same row therefore gives the same trade each time,
 * and no trade is stored.
 */
#include "tests/gallery/TradesReport.h"

namespace {

constexpr int tradeCount = 100000;

// The order must match `columns`: a column's item index is its position there, and GetItemMetrics
// switches on it.
enum Column { Number, Time, Name, Side, Price, Change, Percent, Volume, Amount, State };

constexpr struct {
    const char* title;
    int width;
    UINT alignment;
} columns[] = {
    {"序號", 56, DT_RIGHT},     {"時間", 80, DT_RIGHT}, {"商品", 112, DT_LEFT},  {"買賣", 44, DT_LEFT},
    {"成交", 68, DT_RIGHT},     {"漲跌", 72, DT_RIGHT}, {"漲幅%", 60, DT_RIGHT}, {"張數", 48, DT_RIGHT},
    {"價金(千)", 76, DT_RIGHT}, {"狀態", 76, DT_LEFT},
};

constexpr struct {
    const char* name;
    double reference;
    double tick;
} symbols[] = {
    {"東元(1504)", 51.4, 0.1},  {"台積電(2330)", 940, 1},  {"鴻海(2317)", 209, 0.5},     {"台達電(2308)", 405, 0.5},
    {"廣達(2382)", 292.5, 0.5}, {"陽明(2609)", 75.7, 0.1}, {"中華電(2412)", 124.5, 0.5},
};

class CTradeRecord : public CXTPReportRecord {
public:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
};

void CTradeRecord::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    const Theme& theme = GetTheme();
    const int row = args->pRow->GetIndex();
    // The unsigned product wraps at 32 bits, and the shift leaves 24 scattered bits. Row 0 gives
    // 10368889, whose remainder by 7 is 6, the last symbol.
    const std::uint32_t chance = (row + 1) * 2654435761U >> 8;
    const auto& symbol = symbols[chance % std::size(symbols)];
    // The cast comes before the subtraction, which would wrap in unsigned arithmetic. The change
    // runs from -10 to +12 ticks; row 0 gets -10 * 0.5 = -5.
    const double change = (static_cast<int>(chance / 7 % 23) - 10) * symbol.tick;
    // Dividing by 161 = 7 * 23 removes the parts already used for symbol and change. Row 0 gets 1
    // + 64403 % 60 = 24.
    const int volume = 1 + chance / 161 % 60;
    const bool buys = chance / 11 % 2;
    const bool partly = chance % 13 == 0;
    // Seven rows in a row share a second.
    const int seconds = Hms(90000) + row / 7;
    const COLORREF trend = change > 0 ? theme.up : change < 0 ? theme.down : theme.ink;
    const auto show = [&](cstr text, COLORREF color) {
        metrics->strText = text;
        metrics->clrForeground = color;
    };

    if (metrics->nColumnAlignment == DT_RIGHT)
        metrics->font = args->pControl->GetPaintManager()->m_figuresFont;
    switch (args->pColumn->GetItemIndex()) {
    case Number: return show(std::to_string(row + 1), theme.label);
    case Time:
        return show(fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60), theme.ink);
    case Name: return show(symbol.name, theme.name);
    case Side: return show(buys ? "買進" : "賣出", buys ? theme.up : theme.sell);
    case Price: return show(fmt::format("{:.2f}", symbol.reference + change), trend);
    case Change:
        return show(fmt::format("{}{:.2f}", change > 0 ? "▲" : change < 0 ? "▼" : "", std::abs(change)), trend);
    case Percent: return show(fmt::format("{:+.2f}", 100 * change / symbol.reference), trend);
    case Volume: return show(std::to_string(volume), theme.volume);
    // A lot is 1000 shares, so lots times price is already in thousands: 24 * 119.5 = 2868 for row
    // 0.
    case Amount: return show(fmt::format("{:.0f}", volume * (symbol.reference + change)), theme.ink);
    case State: return show(partly ? "部分成交" : "完全成交", partly ? theme.stale : theme.label);
    }
}

}  // namespace

CTradesReport::CTradesReport()
{
    for (const auto& column : columns)
        AddColumn(GetColumns()->GetCount(), column.title, column.width, column.alignment)->SetSortable(false);
    SetVirtualMode(std::make_unique<CTradeRecord>(), tradeCount);
}
