// The settings sheet of the option table.

#include "modules/lists/TitleMgr.h"
#include "modules/records/OptionValues.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "trade/options/OptionCells.h"
#include "trade/options/OptionModeData.h"
#include "trade/options/OptionProducts.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 21950;  // 一般
constexpr UINT IDS_TURN_PAGES = 21962;    // 自動換頁
constexpr UINT IDS_TURN_SECS = 21963;     // 換頁間隔(秒):
constexpr UINT IDS_PAGE_COLUMNS = 22460;  // 欄位
constexpr UINT IDS_PRODUCT = 22461;       // 商品:
constexpr UINT IDS_CONTENT = 22462;       // 內容:
// First of a run of ids: the four display types take 22463 to 22466, right up to the next
// constant. A text added or moved here shifts the meaning of the stored numbers.
constexpr UINT IDS_BOTH_SIDES = 22463;    // T型; the other display types follow
constexpr UINT IDS_ARRANGEMENT = 22467;   // 排列方式:
constexpr UINT IDS_BY_MONTH = 22468;      // 依月份, then 依履約價
constexpr UINT IDS_HEADINGS = 22470;      // 欄位標題:
constexpr UINT IDS_QUOTE_FIELDS = 22471;  // 報價欄位, then 合約月份
constexpr UINT IDS_STRIKE_ORDER = 22473;  // 履約價:
constexpr UINT IDS_ASCENDING = 22474;     // 由小到大, then 由大到小
constexpr UINT IDS_LOWER_AREA = 22476;    // 商品報價
constexpr UINT IDS_ARBITRAGE = 43452;     // 套利價差
constexpr UINT IDS_COLUMNS = 22477;       // 顯示欄位:
constexpr UINT IDS_FIT_COLUMNS = 22478;   // 自動計算欄位寬度

using Data = COptionModeData;

// Starts as a plain choice on m_symbolID without items, then replaces how the value is read,
// written and listed. Reading and writing go through GetSymbol and SetSymbol of the settings.
SettingField ProductField()
{
    SettingField field = ChoiceField(IDS_PRODUCT, &Data::m_symbolID, {});
    field.get = [](const CModeData& settings) {
        CString product;
        settings.GetSymbol(product);
        return product;
    };
    field.set = [](CModeData& settings, const SettingValue& product) {
        settings.SetSymbol(std::get<CString>(product));
    };
    // This is a function and not a finished list, so the login rights and the catalogue are read
    // when the choices are asked for, not when the field is built.
    field.items = [] {
        ChoiceItems items;
        for (const OptionProduct& product : GetAllowedProducts())
            items.emplace_back(product.symbol, product.name + " (" + product.group + ")");
        return items;
    };
    return field;
}

// Lists all columns to choose from: those shown now, then those that only options have, then all others.
ChoiceItems ColumnItems()
{
    std::vector<int> others = CVELTitleMgr::GetNamedFields();
    // The partition is stable, so within the option values and within the other fields the order
    // of GetNamedFields is kept.
    std::ranges::stable_partition(others, IsOptionValue);
    // The list begins with the columns of a default-constructed Data. With 5, 2 there and 7, 2, 5,
    // 9 in `others`, the result is 5, 2, 7, 9: a field already listed is not added again.
    std::vector<int> fields = Data().m_titleID;
    for (const int field : others) {
        if (std::ranges::count(fields, field) == 0)
            fields.push_back(field);
    }
    ChoiceItems items;
    for (const int field : fields)
        items.emplace_back(field, GetOptionFieldTitle(field));
    return items;
}

SettingField ColumnsField()
{
    SettingField field = OrderedField(IDS_COLUMNS, &Data::m_titleID, &Data::m_titleID, ColumnItems());
    // Only the ticked columns are stored; the unticked ones leave no trace in the settings. The
    // cast is unchecked, so this field may only be used with settings that are a COptionModeData.
    field.set = [](CModeData& settings, const SettingValue& choice) {
        static_cast<Data&>(settings).m_titleID = std::get<OrderedChoice>(choice).ticked;
    };
    return field;
}

std::vector<SettingsPage> OptionPages()
{
    // Conditions for the fields below. Arrangement, strike order and the lower area depend on the
    // table being shown instead of spreads, the headings on a list by strike, and the arbitrage
    // columns on calls and puts being shown together.
    const auto isTable = [](const Data& data) { return !data.ShowsSpreads(); };
    const auto isByStrike = [](const Data& data) { return data.GetListKind() == OptionListKind::Strikes; };
    const auto showsBoth = [](const Data& data) { return data.m_showType == OptionDisplay::Both; };
    // The numbered choices are stored as numbers from 1, so the order of their texts has to agree
    // with the values that the rest of the program compares, such as OptionDisplay::Both.
    return {{IDS_PAGE_GENERAL,
             {
                 ProductField(),
                 ChoiceField(IDS_CONTENT, &Data::m_showType, NumberedItems(1, 4, IDS_BOTH_SIDES)),
                 ChoiceField(IDS_ARRANGEMENT, &Data::m_type, NumberedItems(1, 2, IDS_BY_MONTH)).When<Data>(isTable),
                 ChoiceField(IDS_HEADINGS, &Data::m_fieldType, NumberedItems(1, 2, IDS_QUOTE_FIELDS))
                     .When<Data>(isByStrike),
                 ChoiceField(IDS_STRIKE_ORDER, &Data::m_priceSortType, NumberedItems(1, 2, IDS_ASCENDING))
                     .When<Data>(isTable),
                 CheckField(IDS_LOWER_AREA, &Data::m_showQuote).When<Data>(isTable),
                 CheckField(IDS_ARBITRAGE, &Data::m_showArbitrage).When<Data>(showsBoth),
                 CheckField(IDS_TURN_PAGES, &Data::m_cycleMode),
                 NumberField(IDS_TURN_SECS, &Data::m_cycleSec, Data::CYCLE_SECS).When(&Data::m_cycleMode),
             }},
            {IDS_PAGE_COLUMNS,
             {
                 ColumnsField(),
                 CheckField(IDS_FIT_COLUMNS, &Data::m_fitColumnWidth),
                 FontField(),
             }}};
}

// Nothing else here refers to this object; constructing it is what ties the pages to the option
// pane. OptionPages is passed as a function because static objects of other files may not exist
// yet at this point.
const SettingsSheet sheet{PaneMode::Option, OptionPages};

}  // namespace
