#include "panes/bills/RateChart.h"

#include "panes/tick/chart/ChartDay.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TITLE = 60300;           // 票券成交利率分時圖
constexpr UINT IDS_UNITS_AND_DATE = 60307;  // 單位：%，百萬元。 資料日期：
constexpr UINT IDS_MILLIONS = 60330;        // 百萬
constexpr int MINUTE = 60, HALF_HOUR = 30 * MINUTE, NOON = 12 * 60 * MINUTE;

template <class Base>
class CRateSource : public Base {
public:
    using Base::Base;

    CString FormatPrice(int rate) const override { return FormatBillRate(this->GetSymbol(), rate); }
    CString FormatPriceChange(int rate, int reference) const override
    {
        const int change = CStockAttr::CalcPriceDiff(rate, reference);
        const CString text = this->GetSymbol().GetPriceString(change == NO_VALUE ? NO_VALUE : std::abs(change));
        return change == NO_VALUE || change == 0 ? text : CString((change > 0 ? '+' : '-') + text);
    }
    CString FormatVolume(double volume, double) const override { return FormatFixed(volume, 0); }
    CString FormatVolumeLabel(double volume, const ScaleMarks& marks) const override
    {
        return FormatScaleValue(volume, marks);
    }
    CString GetVolumeUnit(double) const override { return LoadString(IDS_MILLIONS); }
    CString GetEmptyText() const override { return LoadString(IDS_NO_TRADES_YET); }
};

// Gives the chart one trade for each minute: its average rate. Each new record rebuilds the whole day, because it may
// correct an earlier trade.
class CBillRateSource : public CRateSource<CCollectedChartSource> {
public:
    CBillRateSource(CStockKey& symbol, const BillFilter& filter)
        : CRateSource(symbol)
        , m_filter(filter)
        , m_trades(symbol)
    {
        Update();
    }

    void Update() override
    {
        if (!m_trades.Update())
            return;
        ClearTrades();
        m_day = m_minutes = {};
        m_minute = {};
        for (const BillTrade& trade : m_trades.Get()) {
            if (trade.remark != BillRemarkKind::Cancellation && trade.rate > 0 && trade.volume > 0
                && m_filter.Accepts(trade))
                Add(trade);
        }
        CloseMinute();
    }

    int GetReferencePrice() const override
    {
        return m_minutes.low > 0 ? (m_minutes.low + m_minutes.high) / 2 : NO_VALUE;
    }
    std::optional<PriceRange> GetLimits() const override { return std::nullopt; }

    // The reference price above is only the middle of the day's rates, so a rise is told by that of the symbol.
    int GetPriceColor(int rate, int) const override
    {
        const int reference = GetSymbol().GetQuote().reference;
        return reference > 0 ? CRateSource::GetPriceColor(rate, reference) : Color::PriceNormal;
    }

    int GetDayPrice(int field) const override
    {
        const int price = field == Field::Open   ? m_day.open
                          : field == Field::High ? m_day.high
                          : field == Field::Low  ? m_day.low
                                                 : 0;
        return price > 0 ? price : NO_VALUE;
    }

    // The time axis ends at noon until there are later trades. Then it grows by half hours.
    CTimeAxis MakeTimeAxis(int allowanceSecs) const override
    {
        TradeSessions sessions = GetTradeSessions(&GetSymbol());
        if (!sessions.empty() && sessions.front().end > NOON) {
            const int last = GetTrades().empty() ? 0 : GetTrades().back().time;
            const int late = std::max(last - NOON - allowanceSecs + HALF_HOUR, 0) / HALF_HOUR;
            sessions.front().end = std::min<std::int64_t>(sessions.front().end, NOON + late * HALF_HOUR);
        }
        return {sessions, allowanceSecs};
    }

private:
    struct DayPrices {
        int open = 0, high = 0, low = 0;

        void Include(int price)
        {
            open = open == 0 ? price : open;
            high = std::max(high, price);
            low = low == 0 ? price : std::min(low, price);
        }
    };
    struct OpenMinute {
        int time = 0;
        int volume = 0;
        double rateTimesVolume = 0;
    };

    void Add(const BillTrade& trade)
    {
        m_day.Include(trade.rate);
        const int time = trade.time - trade.time % MINUTE;
        if (time != m_minute.time)
            CloseMinute();
        m_minute.time = time;
        m_minute.volume += trade.volume;
        m_minute.rateTimesVolume += 1.0 * trade.rate * trade.volume;
    }

    void CloseMinute()
    {
        if (m_minute.volume > 0) {
            const int rate = static_cast<int>(m_minute.rateTimesVolume / m_minute.volume);
            m_minutes.Include(rate);
            AddTrade(m_minute.time, rate, m_minute.volume);
        }
        m_minute = {};
    }

    BillFilter m_filter;
    CBillTrades m_trades;
    DayPrices m_day;      // the day's open, high and low, by the rates of single trades
    DayPrices m_minutes;  // the day's open, high and low, by the average rates of the minutes
    OpenMinute m_minute;
};

}  // namespace

CString FormatBillRate(const CStockAttr& symbol, int rate)
{
    return symbol.GetPriceString(rate > 0 ? rate : NO_VALUE);  // a cancellation may come without a rate
}

CString FormatBillDate(const CStockKey* symbol)
{
    const int date = symbol ? symbol->GetTradingDate() : 0;
    return date > 0 ? Format("%d/%02d/%02d", YearOf(date), MonthOf(date), DayOf(date)) : CString("--/--/--");
}

std::unique_ptr<CChartSource> CTickChartModuleWnd::MakeSource(CStockKey& symbol)
{
    return std::make_unique<CRateSource<CChartSource>>(symbol);
}

void CTickChartModuleWnd::AdaptSettings(CTickModeData& copy) const
{
    copy.ResetChartToPlain();
    copy.m_chart = TickChartStyle::Minutes;
    copy.m_yScale = PriceRangeMode::Automatic;
    copy.m_volume = VolumeDisplay::OwnArea;
    copy.m_showBenchmark = false;
}

void CTickChartChequeRateModuleWnd::SetFilter(const BillFilter& filter)
{
    m_filter = filter;
    Reload();
}

// Trades after the end of the time axis make the chart load again, with a longer axis.
void CTickChartChequeRateModuleWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    CTickChartModuleWnd::OnNyDDataNotify(event, notice, changed);
    if (const CChartDay* day = GetDay();
        changed && day && !day->GetTrades().empty() && !day->GetTimeAxis().Contains(day->GetTrades().back().time))
        Reload();
}

std::unique_ptr<CChartSource> CTickChartChequeRateModuleWnd::MakeSource(CStockKey& symbol)
{
    return std::make_unique<CBillRateSource>(symbol, m_filter);
}

CRect CTickChartChequeRateModuleWnd::GetChartRect(const CChartDay&) const
{
    CRect rect = GetClientRect();
    rect.top += GetTitleFont().GetHeight() + GetNoteFont().GetHeight() + 2 * Measure::cellPadding;
    return rect;
}

void CTickChartChequeRateModuleWnd::ComposeBands(CBoard& board, const CChartDay& day)
{
    const COLORREF color = GetColors().GetColor(Color::Text);
    CRect line = GetClientRect().Deflated(Measure::cellPadding, 0);
    line.bottom = line.top + GetTitleFont().GetHeight() + Measure::cellPadding;
    board.AddText(line, LoadString(IDS_TITLE), color, GetTitleFont(), DT_CENTER);
    line.top = line.bottom;
    line.bottom = line.top + GetNoteFont().GetHeight() + Measure::cellPadding;
    board.AddText(line, LoadString(IDS_UNITS_AND_DATE) + FormatBillDate(&day.GetSymbol()), color, GetNoteFont(),
                  DT_RIGHT);
}

const CFontRef& CTickChartChequeRateModuleWnd::GetTitleFont() const
{
    return GetModeData().GetLargerFont(FontKind::Text);
}

const CFontRef& CTickChartChequeRateModuleWnd::GetNoteFont() const
{
    return GetModeData().GetSmallerFont(FontKind::Text);
}
