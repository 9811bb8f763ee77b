/*
 * Turns a bar of the chart model into text for the tools, the inspector, a one-line summary and an
 * exported table. The methods take a slot, which is an index into the model's bars, while overlays
 * and indicators are asked by place in the model's window, so GetPlace converts between the two.
 * Changes are measured against a bar that the caller may choose, which lets charts with other
 * slots than bars share the code. The free functions for dates and times need no model and serve
 * other charts as well.
 */
#include "charts/kline/model/BarTexts.h"

#include "charts/kline/model/BarWords.h"
#include "charts/kline/model/TAObj.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr UINT IDS_CHANGE = 41064;          // 漲跌
constexpr UINT IDS_CHANGE_PERCENT = 41065;  // 漲跌幅
constexpr UINT IDS_DAY_MINUTE = 41200;      // %d日 %02d:%02d
constexpr UINT IDS_DAY_SECOND = 41201;      // %d日 %02d:%02d:%02d
constexpr UINT IDS_DATE = 41224;            // 日期
constexpr UINT IDS_OPEN_PRICE = 41225;      // 開盤價; then high, low and close
constexpr UINT IDS_BAR_SUMMARY = 43754;     // %s %s 開:%s 高:%s 低:%s 收:%s 量:%s 漲:%s 幅:%s

// A display date of 0 or less is passed over in favour of the bar's own date.
int ShownDateOf(const VELHistData& bar)
{
    return bar.displayDate > 0 ? bar.displayDate : bar.date;
}

CString FormatPeriod(const VELHistData& bar, int frequency)
{
    const int date = ShownDateOf(bar);
    if (CFrequencyUtility::IsYear(frequency))
        return std::to_string(YearOf(date));
    if (CFrequencyUtility::IsQHY(frequency)) {
        // A running period bears the date of its newest day. Its last month names it from the start.
        const int months = frequency == FREQ_QUARTER ? 3 : 6;
        // Rounds the month up to the last one of its period: month 5 gives (5 + 2) / 3 * 3 = 6 for
        // a quarter, and month 7 gives (7 + 5) / 6 * 6 = 12 for half a year.
        return fmt::format("{}/{:02}", YearOf(date), (MonthOf(date) + months - 1) / months * months);
    }
    return fmt::format("{}/{:02}/{:02}", YearOf(date), MonthOf(date), DayOf(date));
}

CString FormatTime(const VELHistData& bar)
{
    return CTime(ShownDateOf(bar), bar.time).Format("%H:%M:%S");
}

}  // namespace

CString FormatBarDate(const VELHistData& bar, int frequency)
{
    if (CFrequencyUtility::IsDayOrLonger(frequency))
        return FormatPeriod(bar, frequency);
    // The time is packed as hours, minutes and seconds in decimal digits: 93015 splits into 9, 30
    // and 15.
    const int day = DayOf(ShownDateOf(bar)), hour = bar.time / 10000, minute = bar.time / 100 % 100;
    return frequency == FREQ_TICK ? Format(LoadString(IDS_DAY_SECOND), day, hour, minute, bar.time % 100)
                                  : Format(LoadString(IDS_DAY_MINUTE), day, hour, minute);
}

CString FormatCursorTime(const VELHistData& bar, int frequency)
{
    if (CFrequencyUtility::IsDayOrLonger(frequency))
        return FormatPeriod(bar, frequency);
    return CTime(ShownDateOf(bar), bar.time).Format(frequency == FREQ_TICK ? "%m/%d %H:%M:%S" : "%m/%d %H:%M");
}

// Bars shorter than a day get a second row for the time. Its label is empty, so it reads as a
// continuation of the date.
std::vector<InspectorRow> MakeTimeRows(UINT label, const VELHistData& bar, int frequency, COLORREF color)
{
    std::vector<InspectorRow> rows{{LoadString(label), FormatPeriod(bar, frequency), color, {}}};
    if (!CFrequencyUtility::IsDayOrLonger(frequency))
        rows.push_back({{}, FormatTime(bar), color, {}});
    return rows;
}

// The row for the cursor's value follows the rows of the area the cursor is in, so it's added
// either after the prices or inside the loop over the indicators.
std::vector<InspectorRow> CBarTexts::BuildToolTexts(const ChartPlace& place) const
{
    const int slot = place.point.bar;
    const VELHistData& bar = m_model.GetBars()[slot];

    std::vector rows = MakeTimeRows(IDS_BAR_TIME, bar, m_model.GetFrequency(), m_model.GetChartColor(Color::Text));
    rows.push_back(MakeRow(IDS_BAR_SYMBOL, m_symbol.GetName()));
    AddPrices(slot, rows);
    // For the first bar, slot - 1 is -1, and both change rows then show the text for a missing
    // value.
    rows.push_back(MakeRow(IDS_CHANGE, FormatChange(slot, slot - 1)));
    rows.push_back(MakeRow(IDS_CHANGE_PERCENT, FormatChangePercent(slot, slot - 1)));
    if (place.area == 0)
        rows.push_back(MakeRow(IDS_BAR_CURSOR, FormatValue(0, place.point.value)));

    AddOverlays(slot, rows);
    for (int area = 1; area <= m_model.GetSubChartCount(); ++area) {
        const CTASubBase* indicator = m_model.GetSubChart(area);
        // An area can be without an indicator. It's skipped, but the numbering of the others
        // stays.
        if (!indicator)
            continue;
        indicator->GetLegendItems(m_symbol, GetPlace(slot), rows, {.withUnit = true});
        if (area == place.area)
            rows.push_back(MakeRow(IDS_BAR_CURSOR,
                                   FormatValue(area, place.point.value) + indicator->GetUnitTextForCursor(m_symbol)));
    }
    return rows;
}

CInspectWnd::RowGroups CBarTexts::BuildInspectorTexts(int slot) const
{
    const VELHistData& bar = m_model.GetBars()[slot];
    const int frequency = m_model.GetFrequency();

    // Group 0 holds the bar, group 1 the overlays, and area n goes to group n + 1: three sub
    // charts need 5 groups, and the last uses index 4. An area without an indicator leaves its
    // group empty, so the later ones keep their index.
    CInspectWnd::RowGroups groups(2 + m_model.GetSubChartCount());
    groups[0] = {MakeRow(IDS_BAR_TIME, FormatCursorTime(bar, frequency))};
    AddPrices(slot, groups[0]);
    groups[0].push_back(MakeRow(IDS_CHANGE, FormatChange(slot, slot - 1)));
    groups[0].push_back(MakeRow(IDS_BAR_VOLUME, FormatVolume(slot)));
    groups[0].push_back(MakeRow(IDS_CHANGE_PERCENT, FormatChangePercent(slot, slot - 1)));

    for (const CTAObj::Indicator& overlay : m_model.GetOverlays()) {
        overlay.lines->AddExtraLegendItems(groups[1]);
        overlay.lines->GetLegendItems(m_symbol, GetPlace(slot), groups[1]);
    }
    for (int area = 1; area <= m_model.GetSubChartCount(); ++area) {
        if (const CTASubBase* indicator = m_model.GetSubChart(area)) {
            indicator->AddExtraLegendItems(groups[area + 1]);
            indicator->GetLegendItems(m_symbol, GetPlace(slot), groups[area + 1], {.withUnit = true});
        }
    }
    return groups;
}

CString CBarTexts::FormatPointText(int slot, int slotBefore) const
{
    const VELHistData& bar = m_model.GetBars()[slot];
    // The arguments must stay in the order of the placeholders in IDS_BAR_SUMMARY.
    return Format(LoadString(IDS_BAR_SUMMARY), m_symbol.GetName(), FormatBarDate(bar, m_model.GetFrequency()),
                  m_symbol.GetPriceString(bar.open), m_symbol.GetPriceString(bar.high),
                  m_symbol.GetPriceString(bar.low), m_symbol.GetPriceString(bar.close), FormatVolume(slot),
                  FormatChange(slot, slotBefore), FormatChangePercent(slot, slotBefore));
}

CString CBarTexts::FormatValue(int area, double value) const
{
    // Prices are stored without a decimal point: 12345 with 2 decimal places stands for 123.45.
    // How many digits are shown depends on m_cursorDecimals alone.
    if (area == 0)
        return FormatFixed(value / std::pow(10, m_symbol.GetDecimalPt()), m_cursorDecimals);
    const CTASubBase* indicator = m_model.GetSubChart(area);
    return indicator ? indicator->FormatAxisValue(m_symbol, value) : GetNoValueText();
}

CString CBarTexts::FormatVolume(int slot) const
{
    const double volume = m_model.GetBars()[slot].volume;
    // A negative volume means that there is none to show; zero is shown as a number.
    if (volume < 0)
        return GetNoValueText();
    // Number and unit are both chosen by the highest volume, so they agree with each other and
    // don't switch from bar to bar. Including this bar's volume covers one that exceeds the
    // model's highest.
    const double highest = std::max(volume, m_model.GetHighestVolume());
    return FormatSymbolVolume(m_symbol, volume, highest, m_model.GetLotSize())
           + GetVolumeUnitTextByValue(m_symbol, highest);
}

// Exports just the bars in view, one row each, below a row of labels. If no bars are shown, the
// table is empty and has no labels either.
TextTable CBarTexts::ExportData() const
{
    TextTable table;
    for (int shown = 0; shown < m_model.GetWindow().shown; ++shown) {
        const std::vector<InspectorRow> cells = BuildExportTexts(m_model.GetView().GetFirst() + shown);
        // The first bar supplies the labels for the whole table, so each bar has to produce its
        // cells in the same order.
        if (table.empty())
            std::ranges::transform(cells, std::back_inserter(table.emplace_back()), &InspectorRow::label);
        std::ranges::transform(cells, std::back_inserter(table.emplace_back()), &InspectorRow::value);
        // Cuts or fills the row to the number of labels, which keeps the table rectangular if a
        // bar yields more or fewer cells.
        table.back().resize(table.front().size());
    }
    return table;
}

std::vector<InspectorRow> CBarTexts::BuildExportTexts(int slot) const
{
    const VELHistData& bar = m_model.GetBars()[slot];
    const int frequency = m_model.GetFrequency();
    // Passing FREQ_DAY makes FormatPeriod write the full date for quarters and half years too,
    // instead of their last month. Only years stay short.
    const CString date = FormatPeriod(bar, CFrequencyUtility::IsYear(frequency) ? FREQ_YEAR : FREQ_DAY);

    std::vector cells = CFrequencyUtility::IsDayOrLonger(frequency)
                            ? std::vector{MakeRow(IDS_BAR_TIME, date)}
                            : std::vector{MakeRow(IDS_DATE, date), MakeRow(IDS_BAR_TIME, FormatTime(bar))};
    // Relies on the text numbers for open, high, low and close following each other in this order.
    for (UINT label = IDS_OPEN_PRICE; const int price : {bar.open, bar.high, bar.low, bar.close})
        cells.push_back(MakeRow(label++, m_symbol.GetPriceString(price)));
    AddOverlays(slot, cells);
    for (int area = 1; area <= m_model.GetSubChartCount(); ++area)
        if (const CTASubBase* indicator = m_model.GetSubChart(area))
            indicator->GetVolumeLegendItems(m_symbol, GetPlace(slot), cells);
    return cells;
}

InspectorRow CBarTexts::MakeRow(UINT label, cstr value) const
{
    return {LoadString(label), value, m_model.GetChartColor(Color::Text), {}};
}

void CBarTexts::AddPrices(int slot, std::vector<InspectorRow>& rows) const
{
    const VELHistData& bar = m_model.GetBars()[slot];
    for (const auto& [label, price] : {std::pair{IDS_BAR_OPEN, bar.open},
                                       {IDS_BAR_HIGH, bar.high},
                                       {IDS_BAR_LOW, bar.low},
                                       {IDS_BAR_CLOSE, bar.close}})
        rows.push_back(MakeRow(label, m_symbol.GetPriceString(price)));
}

void CBarTexts::AddOverlays(int slot, std::vector<InspectorRow>& rows) const
{
    for (const CTAObj::Indicator& overlay : m_model.GetOverlays())
        overlay.lines->GetLegendItems(m_symbol, GetPlace(slot), rows);
}

// The bar's place in the model's window. Returns -1 outside the view, where the indicators may lack values.
int CBarTexts::GetPlace(int slot) const
{
    const int place = m_model.SlotToPlace(slot);
    // The indicators receive -1 for a bar out of view and must treat it as having no value.
    return place >= m_model.GetFirstPlace() && place <= m_model.GetLastPlace() ? place : -1;
}

// A negative slotBefore means that there's no bar to compare with.
CString CBarTexts::FormatChange(int slot, int slotBefore) const
{
    const CKBarSeries& bars = m_model.GetBars();
    return slotBefore >= 0
               ? m_symbol.GetPriceString(CStockAttr::CalcPriceDiff(bars[slot].close, bars[slotBefore].close))
               : GetNoValueText();
}

CString CBarTexts::FormatChangePercent(int slot, int slotBefore) const
{
    const CKBarSeries& bars = m_model.GetBars();
    // A missing earlier bar counts as a close of 0, so the one test below covers both cases and
    // prevents a division by zero.
    const double before = slotBefore >= 0 ? bars[slotBefore].close : 0;
    // Dividing by the absolute value keeps the sign equal to the direction of the move, even for
    // negative prices: from -200 to -150 gives 50 * 100 / 200 = 25.00%.
    return before != 0 ? CString(FormatFixed((bars[slot].close - before) * 100 / std::abs(before), 2) + "%")
                       : GetNoValueText();
}
