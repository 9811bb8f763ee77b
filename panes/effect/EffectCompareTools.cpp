// CEffectCompareWnd: the values that it gives to the drawing tools and the inspector.
#include "app/symbols/SymbolText.h"
#include "charts/kline/model/BarWords.h"
#include "modules/utility/Frequency.h"
#include "panes/effect/EffectCompareWnd.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PERFORMANCE = 40571;     // 區間表現
constexpr UINT IDS_CHANGE_PERCENT = 41065;  // 漲跌幅
constexpr UINT IDS_NO_VALUE = 41169;        // N/A
constexpr UINT IDS_BAR_SUMMARY = 43766;     // %s 時間:%s 開:%.2f 高:%.2f 低:%.2f 收:%.2f 區間表現: %.2f%%
constexpr UINT IDS_WEEK = 60076;            // 第%d週

// Weeks start on Sunday, and the first holds New Year's Day.
int WeekOfYear(int date)
{
    const int newYear = MakeDate(YearOf(date), 1, 1);
    // Adding New Year's weekday, with Sunday as 0, fills up the first week. If January 1 is a
    // Wednesday (3), January 4 gives (3 + 3) / 7 + 1 = 1 and Sunday, January 5, gives (4 + 3) / 7
    // + 1 = 2.
    return (DayNumberOf(date) - DayNumberOf(newYear) + WeekdayOf(newYear)) / 7 + 1;
}

}  // namespace

CRect CEffectCompareWnd::GetValueAxisRect(int) const
{
    return {m_scale.rect.right, m_scale.rect.top, GetClientRect().right, m_scale.rect.bottom};
}

CRect CEffectCompareWnd::GetTimeAxisRect() const
{
    return {m_scale.rect.left, m_scale.rect.bottom, m_scale.rect.right, GetClientRect().bottom};
}

// GetBar describes date number `bar` of the chart to the drawing tools. The value is the return of the first curve that
// has a bar on that date.
CToolLogicPoint CEffectCompareWnd::GetBar(int area, int bar) const
{
    if (bar < 0 || bar >= GetBarCount(area))
        return {};
    // The result is used unchecked, which relies on every entry of m_dates having a bar in some
    // curve. ComputeSeries therefore has to rebuild the dates whenever the curves change. The main
    // symbol's curve comes first and so wins if it traded that day.
    const auto traded =
        std::ranges::find_if(m_curves, [&](const Curve& curve) { return curve.series.FindBarByKey(m_dates[bar]); });
    const double percent = *traded->series.GetPercentAt(m_dates[bar]);
    return {bar, percent, m_dates[bar], 0, percent, percent, percent, percent};
}

int CEffectCompareWnd::BarToX(int area, int bar) const
{
    // Gives the middle of the date's slot: with 4 dates on 400 pixels, bar 1 lies at 400 * 3 / 8 =
    // 150. The lower bound avoids a division by zero without dates.
    return m_scale.rect.left + m_scale.rect.Width() * (2 * bar + 1) / std::max(2 * GetBarCount(area), 1);
}

int CEffectCompareWnd::XToBar(int area, int x) const
{
    // The inverse of BarToX: 150 * 4 / 400 = 1. The result is not clamped, so an x right of the
    // plot gives an index past the last date, for which GetBar returns an empty point.
    return (x - m_scale.rect.left) * GetBarCount(area) / std::max(m_scale.rect.Width(), 1);
}

CString CEffectCompareWnd::FormatValue(int, double value) const
{
    return FormatFixed(value, 1);
}

CString CEffectCompareWnd::FormatBarTime(const ChartPlace& place) const
{
    const int frequency = GetSettings().GetFreqType(), date = place.point.date;
    // Only daily bars show the day. Weekly bars show the month and the week of the year, longer
    // ones just the month.
    const CString text = CTime(date, 0).Format(CFrequencyUtility::IsDAdjustD(frequency) ? "%Y/%m/%d" : "%Y/%m");
    return CFrequencyUtility::IsWAdjustW(frequency)
               ? CString(text + " " + Format(LoadString(IDS_WEEK), WeekOfYear(date)))
               : text;
}

CString CEffectCompareWnd::FormatPointText(const ChartPlace& place) const
{
    const Curve* main = GetMainCurve();
    // There is no text if the main symbol is unknown or has no bar on this date, even when other
    // curves do.
    const VELHistData* bar = main ? main->series.FindBarByKey(place.point.date) : nullptr;
    if (!bar)
        return {};
    const CStockKey& symbol = *main->symbol;
    return Format(LoadString(IDS_BAR_SUMMARY), GetSymbolDisplayText(symbol.GetID(), ShownId::Yes), FormatBarTime(place),
                  symbol.PriceToDouble(bar->open), symbol.PriceToDouble(bar->high), symbol.PriceToDouble(bar->low),
                  symbol.PriceToDouble(bar->close), place.point.value);
}

std::vector<InspectorRow> CEffectCompareWnd::BuildToolTexts(const ChartPlace& place)
{
    if (place.point.bar < 0)
        return {};
    std::vector<InspectorRow> rows{
        {LoadString(IDS_BAR_TIME), FormatBarTime(place), GetColors().GetColor(Color::Text), {}}};
    for (const Curve& curve : m_curves) {
        const std::vector<VELHistData>& bars = curve.series.GetBars();
        if (bars.empty())
            continue;
        // An empty value appears as the text for "no value", so every curve with bars has the same
        // four rows.
        const auto add = [&](UINT label, cstr value) {
            rows.push_back({LoadString(label),
                            value.empty() ? LoadString(IDS_NO_VALUE) : value,
                            GetColors().GetColor(curve.color),
                            {}});
        };
        const VELHistData* bar = curve.series.FindBarByKey(place.point.date);
        // The first bar has no predecessor, and std::prev would leave the array. The bar points
        // into `bars`, so comparing addresses is enough.
        const bool hasChange = bar && bar != bars.data();
        // The change is against the bar before: a close of 110 after 100 gives 10. The factor 1.0
        // prevents an integer division.
        const double change = hasChange ? (1.0 * bar->close / std::prev(bar)->close - 1) * 100 : 0;
        const std::optional<double> percent = curve.series.GetPercentAt(place.point.date);
        add(IDS_BAR_SYMBOL, GetSymbolDisplayText(curve.symbol->GetID(), ShownId::Yes));
        add(IDS_BAR_CLOSE, bar ? curve.symbol->GetPriceString(bar->close) : CString());
        add(IDS_CHANGE_PERCENT, hasChange ? Format(change > 0 ? "+%.2f%%" : "%.2f%%", change) : CString());
        add(IDS_PERFORMANCE, percent ? Format("%.2f%%", *percent) : CString());
    }
    return rows;
}
