/*
 * Keeps a layout of main chart and sub-charts for each frequency and moves it between the pane,
 * page files, indicator sets and start parameters. DefaultLayouts is both the starting state and
 * the yardstick for files: loading begins with a copy of it, and saving writes records that differ
 * from it or already have an element. Frequency codes pass through IndexOf before they select a
 * layout. When a page is loaded, the base class comes first, because the translation of old
 * frequency codes needs the m_freq that was read.
 */
#include "charts/kline/settings/KChartModeData.h"

#include "app/StockMgrUtil.h"
#include "charts/kline/settings/FrequencyDefaults.h"
#include "market/RelatedSymbols.h"
#include "modules/lists/SymbolListMgr.h"

// The layouts are not listed here, since LoadChartRecords and SaveChartRecords handle them. A new
// bar width needs a wider range for StatusIdx as well as a row in barWidths.
const SettingsTable<CKChartModeData> CKChartModeData::s_settings{
    {"ShowTitle", &CKChartModeData::m_showTitle, Required},
    {"SymbolID", &CKChartModeData::m_symbolID},
    {"WatchListID", &CKChartModeData::m_listID},
    {"StatusIdx", &CKChartModeData::m_statusIdx, Optional, Range{0, 21}},
    {"LockSymbol", &CKChartModeData::m_lockSymbol, Required},
    {"Freq", &CKChartModeData::m_freq, Required, Range{FREQ_TICK, FREQ_NONE - 1}},
    {"ShowGrid", &CKChartModeData::m_showGrid},
    {"LineWidth", &CKChartModeData::m_lineWidth, Optional, Range{1, 10}},
    {"SymbolRotate", &CKChartModeData::m_symbolRotate},
    {"SymbolCycleTime", &CKChartModeData::m_symbolCycleTime, Optional, Range{1, 3600}},
    {"ShowSymbolID", &CKChartModeData::m_showSymbolID},
    {"ShowHighLowPrice", &CKChartModeData::m_showHighLowPrice},
    {"FixedShowInspectWnd", &CKChartModeData::m_fixedShowInspectWnd},
    {"InspWndWidth", &CKChartModeData::m_inspWndWidth, Optional, Range{0, 4000}},
    {"ShowPan", &CKChartModeData::m_showPan},
    {"ShowDR", &CKChartModeData::m_showDR},
    {"ShowTickSignal", &CKChartModeData::m_showTickSignal},
    {"NullSize", &CKChartModeData::m_nullSize, Optional, Range{0, 10000}, WriteIfChanged},
    {"TickNullSize", &CKChartModeData::m_tickNullSize, Optional, Range{0, 10000}, WriteIfChanged},
    {"UserDualSymbol", &CKChartModeData::m_userDualSymbol, Optional, WriteIfChanged},
    {"SyncTradeBar", &CKChartModeData::m_syncTradeBar, Optional, WriteIfChanged},
};

namespace {

// Up to this version the elements "Main" and "Sub" without a number hold one layout for all
// frequencies.
constexpr int LAST_VERSION_WITH_ONE_LAYOUT = 108;
constexpr int LAST_VERSION_WITHOUT_QUARTERS = 111;  // Up to this version the code of quarters stood for 20 minutes.
constexpr int SHEET_PAGES = 4;

struct BarWidth {
    int statusIdx;
    int pixels;
};

// Sorted by width, because StepBarWidth moves to the neighbouring row. The numbers are not in
// order: 21 is the narrowest bar and stands before 0.
constexpr BarWidth barWidths[] = {
    {21, 1},  {0, 3},   {1, 4},   {2, 6},   {3, 8},   {4, 10},  {5, 12},  {6, 14},  {7, 16},  {8, 18},  {9, 20},
    {10, 22}, {11, 24}, {12, 27}, {13, 30}, {14, 33}, {15, 36}, {16, 39}, {17, 42}, {18, 46}, {19, 50}, {20, 54},
};

// An unknown number gets the row of DEFAULT_STATUS_IDX. That row must stay in the table, or the
// recursion would not end.
const BarWidth* FindBarWidth(int statusIdx)
{
    const BarWidth* found = std::ranges::find(barWidths, statusIdx, &BarWidth::statusIdx);
    return found != std::end(barWidths) ? found : FindBarWidth(CKChartModeData::DEFAULT_STATUS_IDX);
}

// Shows volume, MACD and KD from the top down; the other sub-charts stay switched off.
KChartLayout MakeDefaultLayout(int frequency)
{
    constexpr int shownIndicators[] = {IndicatorId::Volume, IndicatorId::MACD, IndicatorId::KD};

    KChartLayout layout;
    SetDefaultMAPeriods(frequency, layout.main);
    for (int position = 0; position < std::ssize(shownIndicators); ++position) {
        layout.subs[position].SubChart = true;
        layout.subs[position].SetIndicatorID(shownIndicators[position]);
    }
    // Runs after the indicators are set, because the parameters depend on them. Sub-charts that
    // are switched off get parameters too, so they are ready when the user shows them.
    for (CKChartSubSetting& sub : layout.subs)
        sub.SetParams(GetDefaultIndicatorParams(frequency, sub.GetIndicatorID()));
    return layout;
}

// Built at the first call and shared from then on. The layout of FREQ_TICK is at index 0, which is
// the order that IndexOf expects.
const std::vector<KChartLayout>& DefaultLayouts()
{
    static const auto layouts = [] {
        std::vector<KChartLayout> all;
        for (int frequency = FREQ_TICK; frequency < FREQ_NONE; ++frequency)
            all.push_back(MakeDefaultLayout(frequency));
        return all;
    }();
    return layouts;
}

int IndexOf(int frequency)
{
    return (CFrequencyUtility::IsValid(frequency) ? frequency : FREQ_DAY) - FREQ_TICK;
}

// Calculates the areas' shares of the chart's height from the heights in pixels that old files have.
void DeriveShares(const std::vector<std::pair<double*, int>>& oldHeights)
{
    double total = 0;
    for (const auto& [share, height] : oldHeights)
        total += height;
    // A share that the file gave stays as it is. Heights of 300, 100 and 100 become 0.6, 0.2 and
    // 0.2; without any heights the total is 0 and the shares remain "not chosen".
    for (const auto& [share, height] : oldHeights)
        if (*share == 0 && total > 0)
            *share = height / total;
}

// Reads the child elements "Main" and "Sub", each with `suffix` after its name. Records without an element stay as they
// are.
void LoadLayout(IAttrSet& set, cstr suffix, int version, const KChartLayout& defaults, KChartLayout& layout)
{
    std::vector<std::pair<double*, int>> oldHeights;
    for (const auto& child : set.GetChildren("Main" + suffix)) {
        layout.main.LoadAttr(*child, version, defaults.main);
        // A main chart of type None takes no room, so its old height must not count in the total.
        if (layout.main.Type != MainChart::None)
            oldHeights.emplace_back(&layout.main.YRatio, child->Get<int>("Y").value_or(0));
    }
    for (const auto& child : set.GetChildren("Sub" + suffix)) {
        // An element without an index, or with one outside the array, is ignored.
        const int position = child->Get<int>("Index").value_or(-1);
        if (position < 0 || position >= std::ssize(layout.subs))
            continue;
        CKChartSubSetting& sub = layout.subs[position];
        sub.LoadAttr(*child, version, defaults.subs[position]);
        if (sub.SubChart)
            oldHeights.emplace_back(&sub.YRatio, child->Get<int>("Y").value_or(0));
    }
    // Has to wait until both loops are done, because each share depends on the sum of all heights.
    DeriveShares(oldHeights);
}

// Writes the child elements "Main" and "Sub". Those that exist already are always written: otherwise they would keep
// old values when the user has returned to the defaults.
void SaveLayout(IAttrSet& set, cstr suffix, const KChartLayout& defaults, const KChartLayout& layout)
{
    const CString mainName = "Main" + suffix, subName = "Sub" + suffix;
    if (layout.main != defaults.main || !set.GetChildren(mainName).empty())
        layout.main.SaveAttr(*set.GetChild(mainName), defaults.main);

    // Positions that already have an element in the file. An element without an index enters as
    // -1, which matches no position.
    std::set<int> present;
    for (const auto& child : set.GetChildren(subName))
        present.insert(child->Get<int>("Index").value_or(-1));
    for (int position = 0; position < std::ssize(layout.subs); ++position)
        if (layout.subs[position] != defaults.subs[position] || present.contains(position))
            layout.subs[position].SaveAttr(*set.GetKeyedChild(subName, "Index", position), defaults.subs[position]);
}

void SetAreaStates(KChartLayout& layout, AreaState::Value state)
{
    layout.main.State.value = state;
    for (CKChartSubSetting& sub : layout.subs)
        sub.State.value = state;
}

// One item of a start parameter such as "S0_1004_12_26_9", split at its underscores.
struct InitItem {
    std::vector<CString> fields;

    // Returns `missing` only if the field is absent. A field that is present but not a number
    // counts as 0, so "M" gives candles while "M_x" gives type 0, the close line.
    int Number(size_t field, int missing) const
    {
        return field < fields.size() ? ParseNumber<int>(fields[field]).value_or(0) : missing;
    }
};

// "M_0_2" gives a close line on a logarithmic scale. A type outside the enumeration becomes
// candles, and any scale other than 2 becomes linear.
void ApplyInitMainItem(const InitItem& item, CKChartMainSetting& main)
{
    const int type = item.Number(1, MainChart::Candles);
    main.Type = type >= 0 && type < MainChart::Count ? type : MainChart::Candles;
    main.Coord = item.Number(2, 0) == PriceScale::Logarithmic ? PriceScale::Logarithmic : PriceScale::Linear;
}

// Sets up the sub-charts that a start parameter names. An item without a text takes the text of the item before.
void ApplyInitSubItems(const std::vector<InitItem>& items, KChartLayout& layout)
{
    constexpr int DEFAULT_INDICATOR = 27;
    constexpr size_t TEXT_FIELD = 6;

    // Only the sub-charts named by the items remain visible. This also switches off the one for
    // news.
    for (CKChartSubSetting& sub : layout.subs)
        sub.SubChart = false;
    CString text;
    for (const InitItem& item : items) {
        // Comes before the position is checked, so even a skipped item passes its text on to the
        // next.
        if (item.fields.size() > TEXT_FIELD)
            text = item.fields[TEXT_FIELD];
        // Reads the one character after the "S". A missing or non-numeric one means position 0,
        // and a single digit cannot be negative, so only the upper bound needs a check.
        const int position = ParseNumber<int>(item.fields[0].substr(1, 1)).value_or(0);
        if (position >= std::ssize(layout.subs))
            continue;
        CKChartSubSetting& sub = layout.subs[position];
        sub.SubChart = true;
        sub.SetIndicatorID(item.Number(1, DEFAULT_INDICATOR));
        // "S0_1004_12_26_9" yields 12, 26, 9 and 0; LimitParams then brings numbers that are out
        // of range into it.
        sub.nParam = {item.Number(2, 0), item.Number(3, 0), item.Number(4, 0), item.Number(5, 0)};
        sub.LimitParams();
        sub.Param = text;
    }
}

}  // namespace

// Leaves out the news sub-chart, whose position follows those of the indicators, and any area
// hidden by a maximized one.
std::vector<int> KChartLayout::GetShownPositions() const
{
    std::vector<int> positions;
    for (int position = 0; position < INDICATOR_POSITIONS; ++position)
        if (subs[position].IsShown())
            positions.push_back(position);
    return positions;
}

CKChartModeData::CKChartModeData()
    : m_layouts(DefaultLayouts())
{
}

KChartLayout& CKChartModeData::GetLayout(int frequency)
{
    return m_layouts[IndexOf(frequency)];
}

const KChartLayout& CKChartModeData::GetLayout(int frequency) const
{
    return m_layouts[IndexOf(frequency)];
}

// If the main chart is absent and no indicator is shown either, candles keep the chart from being
// empty. With sub-chart 1 maximized the main chart counts as None, but position 1 is shown, so the
// result stays None.
int CKChartModeData::GetMainChartType(int frequency) const
{
    const KChartLayout& layout = GetLayout(frequency);
    const int type = layout.main.GetType();
    return type == MainChart::None && layout.GetShownPositions().empty() ? MainChart::Candles : type;
}

// Falls back to the symbol in the tick layout, the same one that InitCompareSymbol tests.
CString CKChartModeData::GetCompareSymbol() const
{
    const CString& own = GetMainSetting(m_freq).CompareSymbol;
    return own.empty() ? GetMainSetting(FREQ_TICK).CompareSymbol : own;
}

// Keeps a symbol that is already there, and does nothing as long as there is no stock manager.
// Without a benchmark the symbol comes from the pane's list.
void CKChartModeData::InitCompareSymbol()
{
    if (!GetMainSetting(FREQ_TICK).CompareSymbol.empty() || !GetStockMgr())
        return;
    const auto benchmark = GetBenchmarkID(m_symbolID);
    SetCompareSymbol(benchmark ? *benchmark : GetStockMgr()->GetValidSymbolID(&m_listID));
}

bool CKChartModeData::HasMaximizedArea(int frequency) const
{
    // Looking at the main chart is enough: MaximizeArea makes it either Maximized or Hidden, and
    // RestoreAreas makes it Normal.
    return GetMainSetting(frequency).State.value != AreaState::Normal;
}

// Overwrites the states of all areas, so another area can be maximized without a call of
// RestoreAreas in between. `position` is MAIN_CHART or an index into subs; at() throws for others.
void CKChartModeData::MaximizeArea(int frequency, int position)
{
    KChartLayout& layout = GetLayout(frequency);
    SetAreaStates(layout, AreaState::Hidden);
    (position == MAIN_CHART ? layout.main.State : layout.subs.at(position).State).value = AreaState::Maximized;
}

void CKChartModeData::RestoreAreas(int frequency)
{
    SetAreaStates(GetLayout(frequency), AreaState::Normal);
}

void CKChartModeData::ApplyFreqDefaults(int frequency, CKChartSubSetting& sub) const
{
    const int id = sub.GetIndicatorID();
    sub.SetParams(m_paramMemory.LookupTADefaultParams(id).value_or(GetDefaultIndicatorParams(frequency, id)));
}

// Remembers the parameters of the indicators in the sub-charts. Goes from the bottom up: if an indicator is shown
// twice, the parameters of the upper one are kept.
void CKChartModeData::RememberFreqParams(int frequency)
{
    for (int position = KChartLayout::INDICATOR_POSITIONS - 1; position >= 0; --position) {
        // Sub-charts that are switched off are remembered as well, but the news position is not
        // visited.
        const CKChartSubSetting& sub = GetSubSetting(frequency, position);
        m_paramMemory.Remember(sub.GetIndicatorID(), sub.GetParams());
    }
}

int CKChartModeData::GetBarWidth() const
{
    return FindBarWidth(m_statusIdx)->pixels;
}

// Steps through rows, not through numbers. From number 3 (8 pixels) one step up leads to number 4
// (10 pixels); from number 0 one step down leads to number 21 (1 pixel), and a further one returns
// false and changes nothing.
bool CKChartModeData::StepBarWidth(int step)
{
    const auto next = FindBarWidth(m_statusIdx) - barWidths + step;
    if (next < 0 || next >= std::ssize(barWidths))
        return false;
    m_statusIdx = barWidths[next].statusIdx;
    return true;
}

bool CKChartModeData::IsShowTickSignal() const
{
    // The comparison admits the close line, candles and OHLC bars, which are the first types of
    // the enumeration.
    return m_showTickSignal && m_freq == FREQ_DAY && GetMainChartType(FREQ_DAY) <= MainChart::OhlcBars;
}

bool CKChartModeData::LoadStyle(IAttrSet& set, int version, CString& styleKey, bool& isChecked)
{
    const auto frequency = set.Get<int>("Freq");
    const auto checked = set.Get<bool>("BCheck");
    // Checked before anything is assigned, so a failed call leaves the settings and both output
    // arguments untouched.
    if (!frequency || !checked)
        return false;
    styleKey = set.GetText("StrKey").value_or("");
    isChecked = *checked;
    m_freq = CFrequencyUtility::IsValid(*frequency) ? *frequency : FREQ_DAY;
    LoadChartRecords(set, version);
    return true;
}

void CKChartModeData::SaveStyle(IAttrSet& set, cstr styleKey, bool isChecked) const
{
    set.SetText("StrKey", styleKey);
    set.Set("BCheck", isChecked);
    set.Set("Freq", m_freq);
    SaveChartRecords(set);
}

void CKChartModeData::Validate()
{
    CSymbolModeData::Validate();
    // In a pane whose list has the type Symbols, m_symbolID is left alone.
    if (GetStockMgr() && m_listID.GetType() != ListType::Symbols) {
        if (m_symbolID.empty())
            m_symbolID = GetStockMgr()->GetValidSymbolID(GetListID(TRUE));
        // An emerging stock (TE) may have been listed (TW) since the page was saved.
        m_symbolID = GetStockMgr()->GetSymbolListMgr().ReplaceSymbolListExchID(m_symbolID, "TE", "TW");
    }
    if (!CFrequencyUtility::IsValid(m_freq))
        m_freq = FREQ_DAY;
    // A shorter list is filled with allowed pages, and a longer one is cut.
    m_showPan.resize(SHEET_PAGES, 1);
    // One NO_PARAMETER among the values before the last is enough to replace the whole set: {12,
    // -1, 9, 2} does not keep its 12. The last value is not examined.
    for (const auto& row : CFrequencyUtility::ALL)
        for (CKChartSubSetting& sub : GetLayout(row.code).subs)
            if (std::count(sub.nParam.begin(), sub.nParam.end() - 1, CKChartSubSetting::NO_PARAMETER) > 0)
                ApplyFreqDefaults(row.code, sub);
}

void CKChartModeData::SetDefault()
{
    CSymbolModeData::SetDefault();
    m_listID = {};
    m_symbolID.clear();
}

BOOL CKChartModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isComplete = CSymbolModeData::LoadAttr(set, version);
    // Must come before any use of m_freq, since the old code would otherwise select the layout of
    // quarters.
    if (m_freq == FREQ_QUARTER && version <= LAST_VERSION_WITHOUT_QUARTERS)
        m_freq = FREQ_20_MIN;
    // A page saved at ticks opens at one minute. LoadStyle has no such rule and keeps ticks.
    if (m_freq == FREQ_TICK)
        m_freq = FREQ_1_MIN;
    LoadChartRecords(*set, version);
    return isComplete;
}

BOOL CKChartModeData::SaveAttr(IAttrSet* set, int version) const
{
    const BOOL isSaved = CSymbolModeData::SaveAttr(set, version);
    SaveChartRecords(*set);
    return isSaved;
}

void CKChartModeData::LoadChartRecords(IAttrSet& set, int version)
{
    // Starts from the defaults so that records without an element do not keep values from before
    // the loading.
    m_layouts = DefaultLayouts();
    if (version <= LAST_VERSION_WITH_ONE_LAYOUT) {
        // A copy of the layout of days serves as the base. Every frequency then receives it,
        // including the moving-average periods of days, before the numbered elements are read over
        // it.
        KChartLayout shared = GetLayout(FREQ_DAY);
        LoadLayout(set, "", version, GetLayout(FREQ_DAY), shared);
        std::ranges::fill(m_layouts, shared);
    }
    for (int stored = FREQ_TICK; stored < FREQ_NONE; ++stored) {
        // The element keeps the number under which the old file stored it, but its contents and
        // defaults belong to 20 minutes.
        const bool wasRenumbered = stored == FREQ_QUARTER && version <= LAST_VERSION_WITHOUT_QUARTERS;
        const int index = IndexOf(wasRenumbered ? FREQ_20_MIN : stored);
        LoadLayout(set, std::to_string(IndexOf(stored)), version, DefaultLayouts()[index], m_layouts[index]);
    }
}

// Element names end in the layout's index, as LoadChartRecords expects: ticks are "Main0" and
// "Sub0". Changing the frequency codes would therefore change the meaning of saved files.
void CKChartModeData::SaveChartRecords(IAttrSet& set) const
{
    for (const auto& row : CFrequencyUtility::ALL) {
        const int index = IndexOf(row.code);
        SaveLayout(set, std::to_string(index), DefaultLayouts()[index], m_layouts[index]);
    }
}

void CKChartModeData::SetInitSymbolParam(cstr head)
{
    const CString before = m_symbolID;
    CSymbolModeData::SetInitSymbolParam(head);
    // An unchanged symbol does not trigger a search for a benchmark.
    if (m_symbolID != before)
        InitCompareSymbol();
}

void CKChartModeData::SetInitModeParam(cstr tail)
{
    // Groups the items by their first letter, so the groups may come in any order. Within a group
    // the order is kept, which the S items need for passing on their texts.
    // "M_1_2,S0_1004_12_26_9" gives one item under M and one under S.
    std::map<char, std::vector<InitItem>> items;
    for (const CString& text : Split(tail, ','))
        if (!text.empty())
            items[text.front()].push_back({Split(text, '_')});

    // If there are several M items, only the first counts.
    if (items.contains('M'))
        ApplyInitMainItem(items['M'].front(), GetMainSetting(FREQ_DAY));
    if (items.contains('S'))
        ApplyInitSubItems(items['S'], GetLayout(FREQ_DAY));
    // Follows the S items because ApplyInitSubItems switches off every sub-chart of the layout it
    // works on, news included.
    if (items.contains('N'))
        GetSubSetting(m_freq, KChartLayout::NEWS_POSITION).SubChart = true;
}

void CKChartModeData::ResetUnpinned()
{
    CSymbolModeData::ResetUnpinned();
    m_inspWndWidth = DEFAULT_INSPECTOR_WIDTH;
    // A pinned symbol survives. Otherwise it is cleared in all layouts, so that InitCompareSymbol
    // can choose a new one.
    if (!m_userDualSymbol)
        SetCompareSymbol("");
}
