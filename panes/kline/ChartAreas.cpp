/*
 * Changes which areas the K-line chart shows at the current frequency. An area number counts what
 * is visible, with 0 for the main chart, while a position is an index into the layout's sub-chart
 * settings, where hidden entries leave gaps. The functions keep at least one area, which
 * GetFocusedPosition relies on.
 */
#include "panes/kline/ChartAreas.h"

namespace {

constexpr UINT IDS_LAST_AREA = 43525;        // 不可刪除，至少需有一主圖或副圖存在！
constexpr UINT IDS_SUB_CHARTS_FULL = 43526;  // 不可再增加，已存在五個副圖！

std::vector<int> GetShownPositions(const CKChartModeData& settings)
{
    return settings.GetLayout(settings.m_freq).GetShownPositions();
}

// Returns the area that has the focus: 0 is the main chart, n the n-th of the sub-charts shown.
int GetFocusedArea(const CKChartModeData& settings)
{
    if (!TakesIndicators(settings.GetMainChartType(settings.m_freq)))
        return 0;
    const int first = settings.IsMainChartShown(settings.m_freq) ? 0 : 1;
    const int wanted = settings.m_focusIndex;
    // An outdated focus falls back to the first area. With the main chart hidden and two
    // sub-charts, both 0 and 3 become 1.
    return wanted >= first && wanted <= std::ssize(GetShownPositions(settings)) ? wanted : first;
}

}  // namespace

bool CanShowMainChart(const CKChartModeData& settings, int mainChart)
{
    return mainChart != MainChart::None || !GetShownPositions(settings).empty();
}

int GetFocusedPosition(const CKChartModeData& settings)
{
    const int area = GetFocusedArea(settings);
    // If positions 0, 2 and 3 are shown, area 2 is position 2.
    return area == 0 ? CKChartModeData::MAIN_CHART : GetShownPositions(settings)[area - 1];
}

Result<int> InsertSubChart(CKChartModeData& settings)
{
    KChartLayout& layout = settings.GetLayout(settings.m_freq);
    std::vector<CKChartSubSetting> subs;
    for (const int position : layout.GetShownPositions())
        subs.push_back(layout.subs[position]);
    if (subs.size() == KChartLayout::INDICATOR_POSITIONS)
        return Error{IDS_SUB_CHARTS_FULL};

    // Area n is the n-th sub-chart, so index n lies directly below it. With positions 1 and 3
    // shown and area 1 focused, the new chart gets index 1, the old ones move to 0 and 2, and the
    // focus becomes 2.
    const int position = GetFocusedArea(settings);
    CKChartSubSetting& added = *subs.emplace(subs.begin() + position);
    added.SubChart = true;
    settings.ApplyFreqDefaults(settings.m_freq, added);
    // `added` refers into the vector, so it must be filled in before this call.
    subs.resize(KChartLayout::INDICATOR_POSITIONS);
    std::ranges::copy(subs, layout.subs.begin());
    settings.m_focusIndex = position + 1;
    return position;
}

Result<> RemoveFocusedArea(CKChartModeData& settings)
{
    const int subCharts = static_cast<int>(GetShownPositions(settings).size());
    if (subCharts + settings.IsMainChartShown(settings.m_freq) == 1)
        return Error{IDS_LAST_AREA};

    const int position = GetFocusedPosition(settings);
    if (position == CKChartModeData::MAIN_CHART) {
        settings.SetMainChartTypeAll(MainChart::None);
    } else {
        settings.GetSubSetting(settings.m_freq, position).SubChart = false;
        // subCharts still counts the removed one: focus 3 of three becomes 2.
        settings.m_focusIndex = std::min(settings.m_focusIndex, subCharts - 1);
    }
    return {};
}

void SliceIntoAreas(CKChartModeData& settings, int count)
{
    settings.SetMainChartTypeAll(MainChart::Candles);
    // A count of 4 shows the first three positions, since the main chart is the fourth area.
    for (int position = 0; CKChartSubSetting & sub : settings.GetLayout(settings.m_freq).subs)
        sub.SubChart = ++position < count;
    settings.m_focusIndex = 0;
}
