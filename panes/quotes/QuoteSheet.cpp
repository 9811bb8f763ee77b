// The settings sheet of the quote table.

#include "app/StockMgrUtil.h"
#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "panes/quotes/QuoteModeData.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 21950;    // 一般
constexpr UINT IDS_PAGE_DISPLAY = 21951;    // 顯示
constexpr UINT IDS_LIST = 21952;            // 設定商品組合:
constexpr UINT IDS_COLUMN_SET = 21953;      // 選擇顯示欄位:
constexpr UINT IDS_NEW_SET = 21954;         // 新增
constexpr UINT IDS_EDIT_SET = 21955;        // 修改
constexpr UINT IDS_GRID_COUNT = 21956;      // 排列方式:
// The IDs up to 21961 are free for the further counts; the next one belongs to IDS_TURN_PAGES.
constexpr UINT IDS_ONE_GRID = 21957;        // 1欄, and so on
constexpr UINT IDS_TURN_PAGES = 21962;      // 自動換頁
constexpr UINT IDS_TURN_SECS = 21963;       // 換頁間隔(秒):
constexpr UINT IDS_LOCK_LIST = 21964;       // 永遠使用這組商品
constexpr UINT IDS_LOCK_CATEGORY = 21965;   // 鎖定分類
constexpr UINT IDS_SHOW_TRIANGLES = 21966;  // 漲跌欄位顯示漲跌符號
constexpr UINT IDS_SHOW_MARKS = 21967;      // 顯示撮合註記
constexpr UINT IDS_SHOW_TITLE = 7502;       // 顯示欄框標題
constexpr UINT IDS_PAGE_TRADES = 21985;     // 大單提示

using Data = CQuoteModeData;

// Returns the default set if the stored ID is no longer valid, and leaves the settings as they
// are. `settings` must be a CQuoteModeData, since the cast is not checked.
CString ValidTitleID(const CModeData& settings)
{
    cstr id = static_cast<const Data&>(settings).m_titleListID;
    return GetStockMgr()->IsValidTitleID(id) ? id : GetStockMgr()->GetDefaultTitleID();
}

// Replaces the plain getter, so that the field shows the default set in place of an invalid one.
// The choices are read from the title manager at each call of `items`, not when the field is
// built, so a set made in the meantime is among them.
SettingField ColumnSetField()
{
    SettingField field = ChoiceField(IDS_COLUMN_SET, &Data::m_titleListID, {});
    field.get = ValidTitleID;
    field.items = [] {
        ChoiceItems items;
        for (const CVELTitle& set : GetStockMgr()->GetTitleMgr().GetTitleList())
            items.emplace_back(set.GetID(), set.GetDispName());
        return items;
    };
    return field;
}

// Selects the new set by taking the last one in the list, so it relies on new sets being appended.
// If the dialog returns false, the settings stay unchanged.
void MakeColumnSet(CWnd& page, CModeData& settings)
{
    CVELTitleMgr& sets = GetStockMgr()->GetTitleMgr();
    if (DoTitleNewUI(sets, &page))
        static_cast<Data&>(settings).m_titleListID = sets.GetTitleList().back().GetID();
}

// Opens the editor at the set that the field shows. The settings are not written here; should the
// chosen set be gone afterwards, ValidTitleID falls back to the default.
void EditColumnSet(CWnd& page, CModeData& settings)
{
    DoTitleListUI(GetStockMgr()->GetTitleMgr(), &page, ValidTitleID(settings));
}

// The fields are tied to members of CQuoteModeData by member pointers; the interval also depends
// on m_cycleMode.
std::vector<SettingsPage> QuotePages()
{
    return {{IDS_PAGE_GENERAL,
             {
                 ListField(IDS_LIST, &Data::m_listID),
                 ColumnSetField(),
                 ButtonField(IDS_NEW_SET, MakeColumnSet),
                 ButtonField(IDS_EDIT_SET, EditColumnSet),
                 ChoiceField(IDS_GRID_COUNT, &Data::m_gridCount, NumberedItems(1, Data::MAX_GRIDS, IDS_ONE_GRID)),
                 CheckField(IDS_TURN_PAGES, &Data::m_cycleMode),
                 NumberField(IDS_TURN_SECS, &Data::m_cycleSecs, Data::CYCLE_SECS).When(&Data::m_cycleMode),
                 CheckField(IDS_LOCK_LIST, &Data::m_lockSymbol),
                 CheckField(IDS_LOCK_CATEGORY, &Data::m_lockGroup),
             }},
            {IDS_PAGE_DISPLAY,
             {
                 CheckField(IDS_SHOW_TITLE, &Data::m_showTitle),
                 CheckField(IDS_SHOW_TRIANGLES, &Data::m_showUpDownSymbol),
                 CheckField(IDS_SHOW_MARKS, &Data::m_showSuttle),
                 FontField(),
             }},
            {IDS_PAGE_TRADES, MakeConditionFields([](CModeData& settings) -> AlertConditions& {
                 // Returns a reference, so that the condition fields work on the settings object
                 // itself and not on a copy.
                 return static_cast<Data&>(settings).m_conditions;
             })}};
}

// Nothing here uses this object by name; its constructor does the work. It gets the function
// QuotePages rather than finished pages.
const SettingsSheet sheet{PaneMode::Quote, QuotePages};

}  // namespace
