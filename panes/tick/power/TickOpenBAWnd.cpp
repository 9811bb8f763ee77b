/*
 * Charts the orders at the open, one row per day in slots of fixed width, and leaves the painting
 * to CTickPlotWnd. Days are placed from the right edge, so a narrower plot drops the oldest ones.
 * CountHidden decides how many are dropped, and the scales, the first drawn row and the month
 * columns all follow it.
 */
#include "modules/quotes/History.h"
#include "modules/records/StockKey.h"
#include "modules/utility/Frequency.h"
#include "panes/tick/power/TickPlotWnd.h"
#include "platform/core/Calendar.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_BEFORE_OPEN = 23369;  // 開盤委買, 開盤委賣
constexpr int DAY_WIDTH = 12, BAR_WIDTH = 7;

bool HasOpeningOrders(const CStockAttr& symbol)
{
    constexpr int TYPES[] = {1, 2, 3, 4, 6, 9, 11, 16, 20, 23, 24};
    return std::ranges::count(TYPES, symbol.GetSymbolType()) > 0;
}

// A chart of the orders that were waiting at each open. It shows as many days as fit, the newest at the right.
class CTickOpenBAWnd : public CTickPlotWnd {
    const OrderRows& GetRows() const override { return m_days; }
    void ReadRows(CStockKey& symbol) override
    {
        // The first read asks for an update of the order series; later notifications go straight
        // to UpdateRows, which replaces the whole list.
        symbol.UpdateTick(TickSeries::Orders);
        UpdateRows(symbol);
    }
    void UpdateRows(CStockKey& symbol) override { m_days = ReadOpeningOrders(symbol, GetMarketPart()); }
    bool IsWaiting() const override
    {
        return NyDLacksHistory(GetStockKey()->GetBaseAttr().handle, FREQ_DAY, DataType::OpeningOrders,
                               GetOpeningOrdersKey(*GetStockKey(), GetMarketPart()));
    }
    int& GetMarketSetting() const override { return GetModeData().m_openBAMarket; }

    Look GetLook() const override
    {
        return {
            {IDS_BEFORE_OPEN, IDS_BEFORE_OPEN + 1}, BAR_WIDTH, Color::ChartPriceUp, Color::ChartPriceDown, true, true};
    }

    void PlaceScales(const CRect& plot, PlotScale& lines, PlotScale& gaps) const override
    {
        double highest = 0, widest = 0;
        // Hidden days do not count, so the scales fit the days in view and can change with the
        // width.
        for (const OrderRow& day : m_days | std::views::drop(CountHidden(plot))) {
            highest = std::max({highest, day.buy, day.sell});
            widest = std::max(widest, std::abs(day.GetGap()));
        }
        const int middle = plot.CenterPoint().y;
        lines = {{plot.left, plot.top, plot.right, middle}, 0, GetDayAxisEnd(highest)};
        // Both ends are equally far from 0, which puts the base of the bars in the middle of the
        // lower half.
        gaps = {{plot.left, middle, plot.right, plot.bottom}, -GetDayAxisEnd(widest), GetDayAxisEnd(widest)};
    }

    int GetFirstRow() const override { return CountHidden(GetPlot()); }

    int RowToX(int row) const override
    {
        // Of 100 rows the newest, 99, lies at right - 12 + 6, and each older one 12 pixels further
        // left.
        return GetPlot().right - (static_cast<int>(m_days.size()) - row) * DAY_WIDTH + DAY_WIDTH / 2;
    }

    std::vector<CPlotPainter::Column> GetColumns() const override
    {
        std::vector<CPlotPainter::Column> months;
        // Starts at the second row in view, because a label needs a row before it to compare
        // months with.
        for (int row = GetFirstRow() + 1; row < std::ssize(m_days); ++row) {
            const int date = m_days[row].key;
            if (MonthOf(date) != MonthOf(m_days[row - 1].key))
                months.push_back({Format("%4d/%02d", YearOf(date), MonthOf(date)), RowToX(row)});
        }
        return months;
    }

    CString FormatKey(int key) const override { return Format("%4d/%02d/%02d", YearOf(key), MonthOf(key), DayOf(key)); }

    int CountHidden(const CRect& plot) const
    {
        // A plot 365 wide has 30 slots, one of which stays free, so 100 days leave 71 hidden.
        // Below two slots all days are hidden.
        return std::max(static_cast<int>(m_days.size()) - std::max(plot.Width() / DAY_WIDTH - 1, 0), 0);
    }

    OrderRows m_days;
};

const TickView<CTickOpenBAWnd> view{TickKind::OpeningOrders, HasOpeningOrders};

}  // namespace
