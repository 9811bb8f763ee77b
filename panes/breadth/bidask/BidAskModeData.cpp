/*
 * Defines the bid/ask pane's settings: the pages on which the user edits them, the names under
 * which they are stored, and the checks that bring them into range. The choice of stock categories
 * exists twice, as the number m_dataType and as the flags m_bidAskSet. Editing a flag updates the
 * number, and Validate rebuilds the flags from the number, so the number is what counts. Chart ids
 * count from 0, but m_type counts from 1.
 */
#include "panes/breadth/bidask/BidAskModeData.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockAttr.h"

#include <numeric>

namespace {

using Data = CBidAskModeData;

constexpr UINT IDS_CHART_PAGE = 28431;       // 圖形
constexpr UINT IDS_STATISTICS_PAGE = 28433;  // 統計
constexpr UINT IDS_MARKET = 28440;           // 市場
constexpr UINT IDS_FREQUENCY = 28441;        // 資料頻率
constexpr UINT IDS_ONE_MINUTE = 28442, IDS_FIVE_MINUTES = 28443, IDS_EVERY_RECORD = 28444;
constexpr UINT IDS_VALUES = 28450, IDS_PER_PERIOD = 28451, IDS_TOTALS = 28452;
constexpr UINT IDS_FIRST_CATEGORY = 28453;  // 一般股票
constexpr UINT IDS_WITH_LIMITS = 28457;     // 含漲跌停價委託
constexpr UINT IDS_FIRST_COLUMN = 28470;    // 時間
constexpr UINT IDS_FIRST_CHART = 44030;     // 委買委賣均張

// Each category owns one decimal digit of m_dataType, in the order of m_bidAskSet: 1100 means the
// first two categories.
constexpr int CATEGORY_DIGITS[] = {1000, 100, 10, 1};

// Lists the market indices: the last symbol of each exchange's group. A group that ends in a futures contract has no
// index, and is left out.
ChoiceItems GetMarkets()
{
    ChoiceItems markets;
    for (const SymbolGroup& category : GetStockMgr()->GetSymbolListMgr().GetGroups(GroupClass::Exchanges)) {
        for (const SymbolGroup& group : category.groups) {
            if (!group.symbols.empty() && CStaticKey(group.symbols.back()).GetSymbolType() != SymbolType::Futures)
                markets.emplace_back(group.symbols.back(), group.name);
        }
    }
    return markets;
}

SettingField CategoryField(int category)
{
    SettingField field = FlagField(IDS_FIRST_CATEGORY + category, &Data::m_bidAskSet, category);
    // Replaces the field's own setter, because a flag changed alone would be undone by the next
    // Validate. The flags 1, 0, 1, 1 give 1000 + 10 + 1 = 1011. m_bidAskSet must already hold one
    // entry for each category, which Validate ensures; with more, the sum would read past
    // CATEGORY_DIGITS.
    field.set = [category](CModeData& settings, const SettingValue& value) {
        Data& data = static_cast<Data&>(settings);
        data.m_bidAskSet[category] = std::get<int>(value) != 0;
        data.m_dataType = std::inner_product(data.m_bidAskSet.begin(), data.m_bidAskSet.end(), CATEGORY_DIGITS, 0);
    };
    return field;
}

std::vector<SettingsPage> MakePages()
{
    std::vector<SettingField> table{
        CheckField(IDS_SHOW_TABLE, &Data::m_showTable),
        ChoiceField(IDS_VALUES, &Data::m_perPeriod, {{1, IDS_PER_PERIOD}, {0, IDS_TOTALS}})};
    // Column 0, the time, has no check box, so the flag of a column is at `column - 1`.
    for (int column = 1; column < Data::COLUMN_COUNT; ++column) {
        table.push_back(FlagField(GetBidAskColumnTitleID(column), &Data::m_showCol, column - 1));
        // Puts four boxes on a line: columns 1, 5, 9 and so on start a new one.
        table.back().isBeside = column % 4 != 1;
    }
    // The list of charts starts at 0 and the chart type at 1, but both start with the same title,
    // so id 0 and type 1 name the same chart.
    return {{IDS_GENERAL_PAGE,
             {ChoiceField(IDS_MARKET, &Data::m_id, GetMarkets()),
              ChoiceField(IDS_FREQUENCY, &Data::m_freq,
                          {{BidAskFreq::OneMinute, IDS_ONE_MINUTE},
                           {BidAskFreq::FiveMinutes, IDS_FIVE_MINUTES},
                           {BidAskFreq::EveryRecord, IDS_EVERY_RECORD}}),
              CheckField(IDS_SHOW_PANE_TITLE, &Data::m_showTitle), FontField()}},
            {IDS_CHART_PAGE,
             {CheckField(IDS_SHOW_CHART, &Data::m_showChart), CheckField(IDS_SHOW_TABS, &Data::m_showTab).Beside(),
              OrderedField(IDS_STATISTICS_PAGE, &Data::m_chartIDs, &Data::m_selectChartIDs,
                           NumberedItems(0, Data::CHART_COUNT - 1, IDS_FIRST_CHART)),
              ChoiceField(IDS_CHART_TYPE, &Data::m_type, NumberedItems(1, Data::CHART_COUNT, IDS_FIRST_CHART)),
              CheckField(IDS_ROTATE, &Data::m_rotate),
              NumberField(IDS_CYCLE_SECONDS, &Data::m_cycleSecs, CYCLE_SECONDS).When(&Data::m_rotate).Beside(),
              NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, LINE_WIDTHS)}},
            {IDS_TABLE_PAGE, table},
            {IDS_STATISTICS_PAGE,
             {CategoryField(0), CategoryField(1), CategoryField(2), CategoryField(3),
              CheckField(IDS_WITH_LIMITS, &Data::m_upDownLimit)}}};
}

const SettingsSheet sheet{PaneMode::BidAsk, MakePages};

}  // namespace

// DataType's range of 0 to 9999 leaves room for the four digits of CATEGORY_DIGITS. Ranges given
// here concern single values; Validate handles what depends on other settings, and the lists.
const SettingsTable<Data> Data::s_settings{
    {"ShowTitle", &Data::m_showTitle, Optional, WriteIfChanged},
    {"TopSize", &Data::m_topSize, Optional, Range{0, 1'000'000}, WriteIfChanged},
    {"DownSize", &Data::m_downSize, Optional, Range{0, 1'000'000}, WriteIfChanged},
    {"ID", &Data::m_id, Required},
    {"ShowChart", &Data::m_showChart, Optional, WriteIfChanged},
    {"ShowTab", &Data::m_showTab, Optional, WriteIfChanged},
    {"ShowTable", &Data::m_showTable, Optional, WriteIfChanged},
    {"Freq", &Data::m_freq, Required},
    {"Type", &Data::m_type, Optional, Range{1, CHART_COUNT}, WriteIfChanged},
    {"Rotate", &Data::m_rotate, Optional, WriteIfChanged},
    {"CycleTime", &Data::m_cycleSecs, Optional, STORED_CYCLE_SECONDS},
    {"LineWidth", &Data::m_lineWidth, Optional, LINE_WIDTHS, WriteIfChanged},
    {"DataMode", &Data::m_perPeriod},
    {"DataType", &Data::m_dataType, Optional, Range{0, 9999}},
    {"UpDownLimit", &Data::m_upDownLimit},
    {"ChartID", &Data::m_chartIDs},
    {"SelectChartID", &Data::m_selectChartIDs},
    {"ShowCol", &Data::m_showCol},
    {"BidAskSet", &Data::m_bidAskSet},
};

void CBidAskModeData::Validate()
{
    CModeData::Validate();
    // With the chart hidden the table must show, or the pane would have neither.
    m_showTable |= !m_showChart;
    // Any other value, including an unknown one from a file, becomes five minutes.
    if (m_freq != BidAskFreq::OneMinute && m_freq != BidAskFreq::EveryRecord)
        m_freq = BidAskFreq::FiveMinutes;
    // Takes the default from a fresh object, so that it is defined in one place only.
    if (m_type < 1 || m_type > CHART_COUNT)
        m_type = CBidAskModeData().m_type;
    for (std::vector<int>* ids : {&m_chartIDs, &m_selectChartIDs})
        std::erase_if(*ids, [](int id) { return id < 0 || id >= CHART_COUNT; });
    // A shorter stored list keeps its flags, and the columns it lacks are shown.
    m_showCol.resize(COLUMN_COUNT, 1);
    m_bidAskSet.clear();
    // Reads the digits from the left; any digit but 0 switches its category on. 1020 gives the
    // flags 1, 0, 1, 0.
    for (const int digit : CATEGORY_DIGITS)
        m_bidAskSet.push_back(m_dataType / digit % 10 != 0);
}

// Loads the settings. In older page files the frequency is a number of minutes.
BOOL CBidAskModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isComplete = CModeData::LoadAttr(set, version);
    // Only the 1 needs translating here; Validate turns values it does not know into FiveMinutes.
    if (m_freq == 1)
        m_freq = BidAskFreq::OneMinute;
    return isComplete;
}

std::vector<int> CBidAskModeData::GetChartList() const
{
    // The selected charts come first, then the whole stored list, then all charts in their natural
    // order. The result is thus never empty, and StepChart relies on that when it divides by its
    // size.
    if (!m_chartIDs.empty())
        return m_selectChartIDs.empty() ? m_chartIDs : m_selectChartIDs;
    std::vector<int> all(CHART_COUNT);
    std::iota(all.begin(), all.end(), 0);
    return all;
}

bool CBidAskModeData::IsExchangeSymbol(cstr id)
{
    // Builds the list of markets anew for each call, so the answer follows the current symbol
    // groups. An index that GetMarkets leaves out does not count.
    return std::ranges::count(GetMarkets(), SettingValue(id), &ChoiceItem::value) > 0;
}

UINT GetBidAskColumnTitleID(int column)
{
    // The titles must keep consecutive ids in the order of the columns, because callers reach them
    // by adding an offset.
    return IDS_FIRST_COLUMN + column;
}

UINT GetBidAskChartTitleID(int type)
{
    // Type 1 has the first title, hence the `- 1`.
    return IDS_FIRST_CHART + type - 1;
}
