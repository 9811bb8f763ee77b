// The settings sheet of the news pane.

#include "news/filter/NewsFilterControls.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "panes/news/NewsModeData.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 21950;  // 一般
constexpr UINT IDS_SHOW_TITLE = 7502;     // 顯示欄框標題
constexpr UINT IDS_DISPLAY = 24711;       // 顯示方式:
constexpr UINT IDS_FIRST_TYPE = 24712;    // 表格顯示，只顯示標題, and so on
constexpr UINT IDS_SPEED = 24715;         // 速度:
constexpr UINT IDS_FIRST_SPEED = 24716;   // 快, 中, 慢
constexpr UINT IDS_ONLY_LIST = 24719;     // 只顯示自選組合
constexpr UINT IDS_LIST = 21952;          // 設定商品組合:
constexpr UINT IDD_NEWS_FILTER = 24710;

using Data = CNewsModeData;

// Passes the filter settings between the sheet and its controls: RefreshControls shows them and
// ApplyPage reads them back, returning the result of Read. The casts rely on the sheet being
// registered for PaneMode::News, whose settings are CNewsModeData.
class CNewsFilterPage : public CModePropertyPage {
public:
    CNewsFilterPage()
        : CModePropertyPage(IDD_NEWS_FILTER)
    {
    }

private:
    BOOL ApplyPage() override { return m_filter.Read(static_cast<Data&>(GetModeData())); }
    void RefreshControls() override { m_filter.Show(static_cast<Data&>(GetModeData())); }
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        // The filter's controls get each command first; the base class sees only what they do not
        // handle.
        return m_filter.OnCmdMsg(id, code, extra, handlerInfo)
               || CModePropertyPage::OnCmdMsg(id, code, extra, handlerInfo);
    }

    CNewsFilterControls m_filter{*this};
};

// Offers the types 1 to 3; TextAlone, which is 4, cannot be chosen here.
SettingField TypeField()
{
    SettingField field =
        ChoiceField(IDS_DISPLAY, &Data::m_type, NumberedItems(Data::List, Data::Ticker, IDS_FIRST_TYPE));
    // Replaces the plain setter, because the type alone does not decide whether the text is shown.
    // If the user closed the text earlier, m_showDetailWnd is false, and choosing ListAndText
    // would otherwise still show the list alone.
    field.set = [](CModeData& settings, const SettingValue& value) {
        Data& data = static_cast<Data&>(settings);
        data.m_type = std::get<int>(value);
        data.m_showDetailWnd = data.m_type == Data::ListAndText;
    };
    return field;
}

std::vector<SettingsPage> NewsPages()
{
    return {{IDS_PAGE_GENERAL,
             {
                 TypeField(),
                 ChoiceField(IDS_SPEED, &Data::m_speed, NumberedItems(1, 3, IDS_FIRST_SPEED))
                     .When<Data>([](const Data& data) { return data.m_type == Data::Ticker; }),
                 CheckField(IDS_ONLY_LIST, &Data::m_filterSymbol),
                 ListField(IDS_LIST, &Data::m_listID).When(&Data::m_filterSymbol),
                 CheckField(IDS_SHOW_TITLE, &Data::m_showTitle),
                 FontField(),
             }},
            {.makeOwnPage = [] { return std::make_unique<CNewsFilterPage>(); }}};
}

// Receives the function itself, not its result, so the pages are not built at this point.
const SettingsSheet sheet{PaneMode::News, NewsPages};

}  // namespace
