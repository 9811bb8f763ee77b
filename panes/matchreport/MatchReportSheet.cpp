// The settings sheet of the match-report pane.

#include "news/reports/ReportChoiceControls.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "panes/matchreport/MatchReportModeData.h"

namespace {

constexpr UINT IDS_PAGE_DISPLAY = 21951;  // 顯示
constexpr UINT IDS_SHOW_TITLE = 7502;     // 顯示欄框標題
constexpr UINT IDS_DISPLAY = 24711;       // 顯示方式:
constexpr UINT IDS_TABLE = 24720;         // 表格顯示
constexpr UINT IDS_TICKER = 24714;        // 跑馬燈顯示
constexpr UINT IDS_SPEED = 24715;         // 速度:
constexpr UINT IDS_FIRST_SPEED = 24716;   // 快, 中, 慢
constexpr UINT IDD_REPORT_CHOICE = 24711;

using Data = CMatchReportModeData;

// A page with its own dialog template, because the choice of reports does not fit the rows of
// described fields. It passes data, keys and commands on to m_choice.
class CReportChoicePage : public CModePropertyPage {
public:
    CReportChoicePage()
        : CModePropertyPage(IDD_REPORT_CHOICE)
    {
    }

private:
    void ReadModeData(const CModeData& settings) override { m_choice.Show(static_cast<const Data&>(settings)); }
    void WriteModeData(CModeData& settings) override { m_choice.Read(static_cast<Data&>(settings)); }
    BOOL PreTranslateMessage(MSG* message) override
    {
        // The controls see each key before the page does, so a key they take does not reach the
        // usual dialog handling. Commands follow the same order below.
        return m_choice.TakeKey(*message) || CModePropertyPage::PreTranslateMessage(message);
    }
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override
    {
        return m_choice.OnCmdMsg(id, code, extra, handlerInfo)
               || CModePropertyPage::OnCmdMsg(id, code, extra, handlerInfo);
    }

    CReportChoiceControls m_choice{*this};
};

std::vector<SettingsPage> MatchReportPages()
{
    // The first page is made by a function, which creates a new page object at each call. On the
    // second page, the speed depends on m_showType being nonzero, which holds for Ticker (1) but
    // not for Table (0); the title row has the opposite condition. Speeds 1 to 3 take consecutive
    // texts, so the default 2 reads as medium.
    return {{.makeOwnPage = [] { return std::make_unique<CReportChoicePage>(); }},
            {IDS_PAGE_DISPLAY,
             {
                 ChoiceField(IDS_DISPLAY, &Data::m_showType, {{Data::Table, IDS_TABLE}, {Data::Ticker, IDS_TICKER}}),
                 ChoiceField(IDS_SPEED, &Data::m_speed, NumberedItems(1, 3, IDS_FIRST_SPEED)).When(&Data::m_showType),
                 CheckField(IDS_SHOW_TITLE, &Data::m_showTitle).When<Data>([](const Data& data) {
                     return data.m_showType == Data::Table;
                 }),
                 FontField(),
             }}};
}

// Ties these pages to the match-report pane mode.
const SettingsSheet sheet{PaneMode::MatchReport, MatchReportPages};

}  // namespace
