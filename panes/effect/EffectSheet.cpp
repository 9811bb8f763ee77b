// The settings sheet of the performance pane.
#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/effect/EffectModeData.h"
#include "platform/core/Calendar.h"

namespace {

using Data = CEffectModeData;
using Kind = SettingField::Kind;

constexpr UINT IDS_SYMBOL = 40362;            // 商品
constexpr UINT IDS_LIST = 5001;               // 商品組合
constexpr UINT IDS_LOCK = 23202;              // 鎖定商品
constexpr UINT IDS_SHOW_CODE = 23206;         // 顯示商品代碼
constexpr UINT IDS_ROTATE = 23203;            // 輪播商品
constexpr UINT IDS_SECONDS = 23204;           // 間隔秒數
constexpr UINT IDS_COMPARED = 44165;          // 比較商品
constexpr UINT IDS_PAGE_LOOK = 23510;         // 顯示
constexpr UINT IDS_FREQUENCY = 43655;         // 資料頻率
constexpr UINT IDS_FIRST_FREQUENCY = 60002;   // 日線圖
constexpr UINT IDS_PERIOD = 60037;            // 時間區間
// The names of the range modes are numbered in the order of the enum, so 23511 + SinceDay, that is
// 23512, also labels the date field of that mode.
constexpr UINT IDS_FIRST_RANGE_MODE = 23511;  // 最近
constexpr UINT IDS_FIRST_PRESET = 60012;      // 一個月
constexpr UINT IDS_FROM = 23514;              // 起始日
constexpr UINT IDS_TO = 23515;                // 結束日
constexpr UINT IDS_LINE_WIDTH = 23243;        // 線寬
constexpr UINT IDS_SHOW_GRID = 23422;         // 顯示格線
constexpr UINT IDS_SHOW_TITLE = 7502;         // 顯示欄框標題
constexpr UINT IDS_HIDE_PRICES = 23516;       // 隱藏價位列

// DateField returns a field of the settings sheet in which the user types a date. A text that is no date changes
// nothing.
SettingField DateField(UINT labelId, int Data::*date, int rangeMode)
{
    // The stored integer 20240105 appears as 2024/01/05.
    const auto get = [=](const CModeData& data) {
        return CTime(static_cast<const Data&>(data).*date, 0).Format("%Y/%m/%d");
    };
    const auto set = [=](CModeData& data, const SettingValue& text) {
        std::vector<CString> parts = Split(std::get<CString>(text), '/');
        // Missing parts become empty, then 0, and so make the date invalid. Parts after the third
        // are dropped: 2024/1/5/7 is read as 5 January 2024.
        parts.resize(3);
        const auto part = [&](int index) {
            // The limits keep each number within its digits of the date. A day of 101 could
            // otherwise carry into the month and turn 2024/1/101 into 1 February; as 99 it is
            // rejected.
            return std::clamp(ParseNumber<int>(Trimmed(parts[index])).value_or(0), 0, index == 0 ? 9999 : 99);
        };
        if (const int typed = MakeDate(part(0), part(1), part(2)); IsValidDate(typed))
            static_cast<Data&>(data).*date = typed;
    };
    // The field applies only in its own range mode, so the two dates of BetweenDays and the single
    // date of SinceDay aren't offered together.
    return SettingField{Kind::Text, labelId, get, set}.When<Data>(
        [=](const Data& data) { return data.m_rangeMode == rangeMode; });
}

SettingsPage ComparedPage()
{
    SettingsPage page{IDS_COMPARED};
    // Both functions capture `place` by value, since they are called after the loop has ended.
    // They index m_othersID directly and therefore need all six positions, which the constructor
    // and Validate provide.
    for (int place = 0; place < Data::MOST_OTHERS; ++place)
        page.fields.push_back({Kind::Symbol, IDS_COMPARED,
                               [=](const CModeData& data) { return static_cast<const Data&>(data).m_othersID[place]; },
                               [=](CModeData& data, const SettingValue& id) {
                                   // Duplicates are accepted here. CEffectPaneWnd::ApplyModeData
                                   // removes them and tells the user once the edited settings are
                                   // applied.
                                   static_cast<Data&>(data).m_othersID[place] = std::get<CString>(id);
                               }});
    return page;
}

// Describes three pages: the symbol, the compared symbols and the look. The limits for the seconds
// (3 to 180) and the line width (1 to 5) repeat those in CEffectModeData::s_settings and must be
// changed together with them. The choices for frequency, range mode and preset store their
// position as the value, so their texts must keep the order of the settings' values.
std::vector<SettingsPage> DescribePages()
{
    return {{IDS_SYMBOL,
             {
                 SymbolField(IDS_SYMBOL, &Data::m_symbolID),
                 ListField(IDS_LIST, &Data::m_listID),
                 CheckField(IDS_LOCK, &Data::m_lockSymbol),
                 CheckField(IDS_SHOW_CODE, &Data::m_showSymbolID),
                 CheckField(IDS_ROTATE, &Data::m_rotate),
                 NumberField(IDS_SECONDS, &Data::m_cycleTime, {3, 180}).When(&Data::m_rotate),
             }},
            ComparedPage(),
            {IDS_PAGE_LOOK,
             {
                 ChoiceField(IDS_FREQUENCY, &Data::m_freqType,
                             NumberedItems(0, Data::FREQ_TYPE_COUNT - 1, IDS_FIRST_FREQUENCY)),
                 ChoiceField(IDS_PERIOD, &Data::m_rangeMode,
                             NumberedItems(Data::Preset, Data::BetweenDays, IDS_FIRST_RANGE_MODE)),
                 ChoiceField(IDS_FIRST_RANGE_MODE, &Data::m_rangeType,
                             NumberedItems(0, Data::RANGE_TYPE_COUNT - 1, IDS_FIRST_PRESET))
                     .When<Data>([](const Data& data) { return data.m_rangeMode == Data::Preset; }),
                 DateField(IDS_FIRST_RANGE_MODE + Data::SinceDay, &Data::m_histDate, Data::SinceDay),
                 DateField(IDS_FROM, &Data::m_startDate, Data::BetweenDays),
                 DateField(IDS_TO, &Data::m_endDate, Data::BetweenDays),
                 NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, {1, 5}),
                 CheckField(IDS_SHOW_GRID, &Data::m_drawGrid),
                 CheckField(IDS_SHOW_TITLE, &Data::m_drawTitle),
                 CheckField(IDS_HIDE_PRICES, &Data::m_hidePrice),
                 FontField(),
             }}};
}

const SettingsSheet sheet{PaneMode::Effect, DescribePages};

}  // namespace
