// The settings sheet of the screening pane.

#include "app/StockMgrUtil.h"
#include "app/settings/AppIni.h"
#include "modules/lists/SymbolListMgr.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/signals/SignalModeData.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/News.h"

namespace {

using Data = CSignalModeData;

constexpr UINT IDS_PAGE_CONDITIONS = 27800;  // 條件
constexpr UINT IDS_PAGE_FILTERS = 27801;     // 過濾
constexpr UINT IDS_PAGE_DISPLAY = 21951;     // 顯示
constexpr UINT IDS_ALERT_LISTS = 27802;      // 選擇條件:
// GetAlertListName adds 0 for keys that end in .TW, 1 for .HK and 2 for the others, so the three
// strings must keep this order.
constexpr UINT IDS_FIRST_REGION = 27807;     // 台股, 港股, 陸股
constexpr UINT IDS_BY_EXCHANGE = 27810;      // 只顯示以下市場
// FilterFields counts up from here, from 27811 to 27816, in the order of its list of parts. The
// two orders must stay the same.
constexpr UINT IDS_FIRST_PART = 27811;       // 上市, then the other parts of exchanges
constexpr UINT IDS_AVERAGE_BELOW = 27818;    // 均量低於
// The market's index in m_limits is added to this ID.
constexpr UINT IDS_FIRST_PRICE = 27819;      // 上海A股價格高於, then the other markets
constexpr UINT IDS_ONLY_LIST = 24719;        // 只顯示自選組合
constexpr UINT IDS_LIST = 21952;             // 設定商品組合:
constexpr UINT IDS_DISPLAY = 24711;          // 顯示方式:
constexpr UINT IDS_TABLE = 24720;            // 表格顯示
constexpr UINT IDS_TICKER = 24714;           // 跑馬燈顯示
constexpr UINT IDS_SPEED = 24715;            // 速度:
constexpr UINT IDS_FIRST_SPEED = 24716;      // 快, 中, 慢
constexpr UINT IDS_SHOW_TABS = 27825;        // 顯示頁籤
constexpr UINT IDS_ROTATE = 27826;           // 輪播
constexpr UINT IDS_CYCLE_SECONDS = 27827;    // 輪播秒數:
constexpr UINT IDS_COLUMNS = 27828;          // 顯示欄位:
// The grid takes its titles from the same strings, so a column has the same name here and in the
// table.
constexpr UINT IDS_FIRST_COLUMN = 42051;     // 時間, then the other columns
constexpr UINT IDS_SHOW_DB = 27829;          // 是否顯示DB

// The upper bound of all limit fields. For a price, which has two decimals, it means 1,000,000.00;
// an average volume has no decimals, so there it means 100,000,000.
constexpr int MOST_HUNDREDTHS = 100'000'000;

// All alert lists but those that report the user's own limits. The settings sheet stores the chosen lists as indices
// into this result.
std::vector<CString> GetPlainAlertLists()
{
    // The groups are joined into one flat vector, so an index counts on across the groups.
    std::vector<CString> keys;
    for (const SymbolGroup& group : GetStockMgr()->GetSymbolListMgr().GetGroups(GroupClass::AlertLists))
        std::ranges::copy_if(group.symbols, std::back_inserter(keys), [](cstr key) { return !IsConditionList(key); });
    return keys;
}

CString GetAlertListName(cstr key)
{
    CString name;
    GetStockMgr()->LookUpSymbolGetString(Field::Name, key, "", name);
    const int region = key.ends_with(".TW") ? 0 : key.ends_with(".HK") ? 1 : 2;
    return LoadString(IDS_FIRST_REGION + region) + "  " + name;
}

// The alert lists to show, in the order of their tabs.
SettingField AlertListsField()
{
    // Both functions below capture a copy of this vector. An index therefore means the same key
    // when the choice is read and when it is stored, even if the alert lists change in between.
    const std::vector<CString> keys = GetPlainAlertLists();
    ChoiceItems items;
    // The item numbers follow the positions in keys, which the getter and the setter rely on.
    for (int number = 0; cstr key : keys)
        items.emplace_back(number++, GetAlertListName(key));
    return {SettingField::Kind::Ordered, IDS_ALERT_LISTS,
            [keys](const CModeData& data) {
                constexpr int NONE = -1;  // an empty choice would mean all lists, so NONE stands for no list
                // SyncConditionAlerts changes the settings, and the data here is const, so it
                // works on a copy that is thrown away afterwards.
                Data settings = static_cast<const Data&>(data);
                settings.SyncConditionAlerts();  // chooses the first list in a new pane, which has none yet
                OrderedChoice choice;
                for (cstr key : settings.m_alertIDs) {
                    // A stored key that is no longer among the lists is left out. With lists A, B
                    // and C and the stored keys C and A, ticked becomes {2, 0}, which keeps the
                    // order of the tabs.
                    if (const auto found = std::ranges::find(keys, key); found != keys.end())
                        choice.ticked.push_back(static_cast<int>(found - keys.begin()));
                }
                // Copied before NONE is added, so the order holds nothing but indices of real
                // lists.
                choice.order = choice.ticked;
                if (choice.ticked.empty())
                    choice.ticked = {NONE};
                return choice;
            },
            [keys](CModeData& data, const SettingValue& value) {
                Data& settings = static_cast<Data&>(data);
                settings.m_alertIDs.clear();
                // The order of the ticked numbers becomes the order of m_alertIDs, and so that of
                // the numbered tabs.
                for (const int number : std::get<OrderedChoice>(value).ticked)
                    settings.m_alertIDs.push_back(keys.at(number));
                settings.m_alertSelectIDs = settings.m_alertIDs;
                settings.SyncConditionAlerts();
            },
            [items] { return items; }};
}

// A check box for one part of an exchange. It replaces the setter of CheckField, because
// FollowExchangeParts has to run after each change of a part, once the new value is stored. The
// field depends on m_filterByExch.
SettingField PartField(UINT label, bool Data::*part)
{
    SettingField field = CheckField(label, part);
    field.set = [part](CModeData& data, const SettingValue& value) {
        static_cast<Data&>(data).*part = std::get<int>(value) != 0;
        static_cast<Data&>(data).FollowExchangeParts();
    };
    return std::move(field).When(&Data::m_filterByExch);
}

// Makes a field for one member of one market's limits. Check boxes and numbers share it, since
// both travel as an int: a bool is read as 0 or 1 and cast back to T when stored.
template <class T>
SettingField LimitField(SettingField::Kind kind, UINT label, int market, T Data::Limits::*member)
{
    return {.kind = kind,
            .labelId = label,
            .get = [=](const CModeData& data) -> SettingValue {
                // The braces forbid a narrowing conversion, so a member of a type that may not fit
                // into an int does not compile.
                return int{static_cast<const Data&>(data).m_limits[market].*member};
            },
            .set =
                [=](CModeData& data, const SettingValue& value) {
                    static_cast<Data&>(data).m_limits[market].*member = static_cast<T>(std::get<int>(value));
                },
            .range = {0, MOST_HUNDREDTHS},
            .isBeside = true};
}

// The choice of the lists comes first, followed by the shared condition fields. The function
// passed to them returns a reference, so that they edit this pane's own m_conditions in place.
std::vector<SettingField> ConditionFields()
{
    std::vector<SettingField> fields{AlertListsField()};
    std::ranges::move(
        MakeConditionFields([](CModeData& data) -> AlertConditions& { return static_cast<Data&>(data).m_conditions; },
                            GetLeastSignalledVolume),
        std::back_inserter(fields));
    return fields;
}

std::vector<SettingField> FilterFields()
{
    std::vector<SettingField> fields{CheckField(IDS_BY_EXCHANGE, &Data::m_filterByExch)};
    for (UINT label = IDS_FIRST_PART;
         bool Data::*part : {&Data::m_listed, &Data::m_overTheCounter, &Data::m_hkStocks, &Data::m_hkDerivatives,
                             &Data::m_shanghai, &Data::m_shenzhen}) {
        fields.push_back(PartField(label, part));
        // The comparison uses the label before it is incremented: the first part, 27811, starts a
        // new line, and the five after it stand beside it.
        fields.back().isBeside = label++ != IDS_FIRST_PART;
    }
    for (int market = 0; market < Data::MARKET_COUNT; ++market) {
        // Builds the test for a number field from the check box that governs it. The market is
        // captured by value, because the test is used after the loop has moved on.
        const auto isOn = [market](bool Data::Limits::*filter) {
            return [=](const Data& data) { return data.m_limits[market].*filter; };
        };
        fields.push_back(
            LimitField(SettingField::Kind::Check, IDS_FIRST_PRICE + market, market, &Data::Limits::filtersPrice));
        // LimitField puts its fields beside the previous one. Undoing this for the first field of
        // a market gives each market a line of its own, with two pairs of check box and number.
        fields.back().isBeside = false;
        fields.push_back(LimitField(SettingField::Kind::Number, 0, market, &Data::Limits::price)
                             .When<Data>(isOn(&Data::Limits::filtersPrice)));
        // The price is stored in hundredths: 1250 stands for 12.50.
        fields.back().decimals = 2;
        fields.push_back(
            LimitField(SettingField::Kind::Check, IDS_AVERAGE_BELOW, market, &Data::Limits::filtersAverageVolume));
        fields.push_back(LimitField(SettingField::Kind::Number, 0, market, &Data::Limits::averageVolume)
                             .When<Data>(isOn(&Data::Limits::filtersAverageVolume)));
    }
    fields.push_back(CheckField(IDS_ONLY_LIST, &Data::m_symbolList));
    fields.push_back(ListField(IDS_LIST, &Data::m_listID).When(&Data::m_symbolList));
    return fields;
}

// ColumnsField returns the field of the settings sheet in which the user chooses the columns and their order. Time,
// symbol and message always stay in their places.
SettingField ColumnsField()
{
    return {.kind = SettingField::Kind::Ordered,
            .labelId = IDS_COLUMNS,
            .get =
                [](const CModeData& data) {
                    // The shown columns become the ticked ones. The order starts empty and gets
                    // just the optional columns, as the fixed ones are not offered.
                    OrderedChoice choice{{}, static_cast<const Data&>(data).m_shownColumns};
                    std::ranges::copy_if(static_cast<const Data&>(data).m_columnOrder, std::back_inserter(choice.order),
                                         Data::IsOptional);
                    return choice;
                },
            .set =
                [](CModeData& data, const SettingValue& value) {
                    const auto& choice = std::get<OrderedChoice>(value);
                    std::vector<int>& order = static_cast<Data&>(data).m_columnOrder;
                    // The fixed columns, left out by the getter, are put back around the chosen
                    // order. If the user moves TotalVolume before Price, the result starts with
                    // Time, Symbol and TotalVolume, and ends with Message. Unticked columns are
                    // told apart by m_shownColumns.
                    order = {Data::Time, Data::Symbol};
                    order.insert(order.end(), choice.order.begin(), choice.order.end());
                    order.push_back(Data::Message);
                    static_cast<Data&>(data).m_shownColumns = choice.ticked;
                },
            .items = [] { return NumberedItems(Data::Price, Data::TotalVolume, IDS_FIRST_COLUMN + Data::Price); }};
}

std::vector<SettingField> DisplayFields()
{
    // The test for fields that matter just to the table: tabs, rotation and columns. The speed has
    // the opposite test, for the ticker.
    const auto isTable = [](const Data& data) { return data.m_type == Data::Table; };
    std::vector<SettingField> fields{
        ChoiceField(IDS_DISPLAY, &Data::m_type, {{Data::Table, IDS_TABLE}, {Data::Ticker, IDS_TICKER}}),
        ChoiceField(IDS_SPEED, &Data::m_speed, NumberedItems(1, 3, IDS_FIRST_SPEED)).When<Data>([](const Data& data) {
            return data.m_type == Data::Ticker;
        }),
        CheckField(IDS_SHOW_TABS, &Data::m_showTab).When<Data>(isTable),
        CheckField(IDS_ROTATE, &Data::m_rotate).When<Data>(isTable),
        NumberField(IDS_CYCLE_SECONDS, &Data::m_cycleSecs, {3, 180}).When(&Data::m_rotate).Beside(),
        ColumnsField().When<Data>(isTable),
        FontField(),
    };
    // Only editors of system pages can switch off m_showDB: without it, other users could never open these settings
    // again.
    if (GetAppIni().editSystemPage)
        fields.push_back(CheckField(IDS_SHOW_DB, &Data::m_showDB));
    return fields;
}

// Each call reads the alert lists and the editSystemPage setting anew, because the fields are
// built from their present values.
std::vector<SettingsPage> SignalPages()
{
    return {{IDS_PAGE_CONDITIONS, ConditionFields()},
            {IDS_PAGE_FILTERS, FilterFields()},
            {IDS_PAGE_DISPLAY, DisplayFields()}};
}

const SettingsSheet sheet{PaneMode::Signal, SignalPages};

}  // namespace
