/*
 * Edits the advanced parameters in two ways. Plain settings are filled in by OnInitDialog() and
 * read back by OnApply(), with tables that pair control ids or texts with values. Home pages go
 * into m_values as soon as the user acts, because one set of controls serves all workspaces and
 * shows only the chosen one. Cancelling still drops them, as m_values is the sheet's own copy.
 * EnableDependents() disables the controls that other choices make pointless.
 */
#include "settings/system/SysparmTab2.h"

#include "app/RecentSymbols.h"
#include "modules/common/Messages.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/ComboBox.h"
#include "platform/system/Launch.h"
#include "web/WebAccess.h"

namespace {

using Values = SysParamValues;

constexpr UINT IDD_ADVANCED = 220;
constexpr UINT IDS_MAIN_PAGE = 6484;         // 主畫面
constexpr UINT IDS_QUOTE_WORKSPACE = 37373;  // " 報價 "
constexpr UINT IDS_CLEARED = 62504;          // 記錄清除完畢.

constexpr int IDC_KEYBOARD_ONE = 1196, IDC_KEYBOARD_TWO = 1197, IDC_KEYBOARD_HELP = 1104;
constexpr int IDC_CLEAR_RECENT = 1102;
constexpr int IDC_LAST_PAGES = 1201, IDC_HOME_PAGES = 1202, IDC_ASK_EACH_TIME = 1218;
constexpr int IDC_WORKSPACE = 26139, IDC_USE_CURRENT_PAGE = 1101;
constexpr int IDC_SYSTEM_HOME = 1198, IDC_SYSTEM_HOME_NAME = 1121, IDC_OWN_HOME = 1200, IDC_OWN_HOME_NAME = 1122;
constexpr int IDC_GRID_LINES = 26140, IDC_CHANGE_HINT = 26141, IDC_DELAY_WARNING = 26149;
constexpr int IDC_AUTO_SORT = 1224, IDC_SORT_SECS = 1123, IDC_CURSOR_FOLLOWS = 1225;
constexpr int LONGEST_SORT_SECS = 3600;

constexpr std::pair<int, bool Values::*> checkBoxes[] = {
    {1216, &Values::AutoSavePage},
    {1217, &Values::RemRecentSymbol},
    {IDC_ASK_EACH_TIME, &Values::LastPage},
    {1219, &Values::SingleTab},
    {1220, &Values::SingleFrameDockingInspect},
    {1221, &Values::LastTVMode},
    {1222, &Values::SingleBigTab},
    {1223, &Values::AlertHistDlgShow},
    {IDC_AUTO_SORT, &Values::FieldAutoSort},
    {IDC_CURSOR_FOLLOWS, &Values::FixCursorCommodity},
};

// OnApply() takes the index in the combo box as the row of this table, so the box must keep the
// order of the rows and not sort its texts. Index 1 gives GridLines::All. The two tables below
// work alike.
constexpr std::pair<UINT, Values::GridLines> gridLines[] = {
    {40132, Values::GridLines::None},     // 不顯示
    {40133, Values::GridLines::All},      // 顯示
    {40134, Values::GridLines::Upright},  // 垂直格線
};

constexpr std::pair<UINT, Values::ChangeHint> changeHints[] = {
    {40135, Values::ChangeHint::Frame},      // 顯示框線
    {40136, Values::ChangeHint::Ground},     // 顯示底色
    {40159, Values::ChangeHint::Underline},  // 顯示底線
    {40158, Values::ChangeHint::None},       // 不提示
};

// How the program says that quotes are delayed: by a card, or by a small icon (true).
constexpr std::pair<UINT, bool> delayWarnings[] = {
    {64992, false},  // 以卡片樣式顯示
    {64993, true},   // 以圖示顯示於右上方
};

void Offer(CComboBox& box, const auto& choices, auto chosen)
{
    for (const auto& [textId, value] : choices) {
        if (const int index = box.AddString(LoadString(textId)); value == chosen)
            box.SetCurSel(index);
    }
}

}  // namespace

const MessageMap CSysparmTab2::s_messages{
    &CPropertyPage::s_messages,
    {
        {Command{IDC_CLEAR_RECENT}, &CSysparmTab2::OnClearRecentSymbols},
        {Command{IDC_KEYBOARD_HELP}, &CSysparmTab2::OnKeyboardHelp},
        {Command{IDC_SYSTEM_HOME, IDC_OWN_HOME}, &CSysparmTab2::OnHomePageKind},
        {Command{IDC_USE_CURRENT_PAGE}, &CSysparmTab2::OnUseCurrentPage},
        {ControlEvent{CBN_SELCHANGE, IDC_WORKSPACE}, &CSysparmTab2::ShowHomePage},
        {Command{IDC_LAST_PAGES, IDC_HOME_PAGES}, &CSysparmTab2::EnableDependents},
        {Command{IDC_AUTO_SORT}, &CSysparmTab2::EnableDependents},
    }};

CSysparmTab2::CSysparmTab2(SysParamValues& values, PageSource currentPage)
    : CPropertyPage(IDD_ADVANCED)
    , m_values(values)
    , m_currentPage(std::move(currentPage))
{
}

BOOL CSysparmTab2::OnInitDialog()
{
    CheckRadioButton(IDC_KEYBOARD_ONE, IDC_KEYBOARD_TWO, IDC_KEYBOARD_ONE + m_values.KeyBoardType);
    CheckRadioButton(IDC_LAST_PAGES, IDC_HOME_PAGES, m_values.UseLastPage ? IDC_LAST_PAGES : IDC_HOME_PAGES);
    for (const auto& [id, flag] : checkBoxes)
        CheckDlgButton(id, m_values.*flag);
    Offer(*GetDlgItemAs<CComboBox>(IDC_GRID_LINES), gridLines, m_values.GridLineType);
    Offer(*GetDlgItemAs<CComboBox>(IDC_CHANGE_HINT), changeHints, m_values.ShowDataUpdateBkClr);
    Offer(*GetDlgItemAs<CComboBox>(IDC_DELAY_WARNING), delayWarnings, m_values.MiniWarningMsg);

    CComboBox& workspaces = *GetDlgItemAs<CComboBox>(IDC_WORKSPACE);
    for (int number = 1; number <= Values::HOME_PAGE_COUNT; ++number)
        workspaces.AddString(LoadString(IDS_QUOTE_WORKSPACE) + std::to_string(number));
    // A workspace must be chosen before ShowHomePage() runs, since that reads the index from this
    // box. Index 0 is the workspace labelled 1.
    workspaces.SetCurSel(0);
    SetDlgItemText(IDC_SYSTEM_HOME_NAME, GetSubstringBefore(LoadString(IDS_MAIN_PAGE), "\n"));
    ShowHomePage();
    // Must follow the setting of the radio buttons and check boxes, whose state it reads.
    EnableDependents();

    EnableDlgItem(IDC_KEYBOARD_HELP, IsExternalUrl(GetHelpUrl()));
    return CPropertyPage::OnInitDialog();
}

void CSysparmTab2::DoDataExchange(CDataExchange* exchange)
{
    // The seconds are read and checked here and not in OnApply(). DDX_Text must come first, as
    // DDV_MinMaxInt checks the number that was just read. Both 1 and 3600 are accepted.
    DDX_Text(exchange, IDC_SORT_SECS, m_values.FieldAutoSortSecs);
    DDV_MinMaxInt(exchange, m_values.FieldAutoSortSecs, 1, LONGEST_SORT_SECS);
}

BOOL CSysparmTab2::OnApply()
{
    // The state of the second button, 0 or 1, is also the distance that OnInitDialog() adds to
    // IDC_KEYBOARD_ONE to find the button to check.
    m_values.KeyBoardType = IsDlgButtonChecked(IDC_KEYBOARD_TWO);
    m_values.UseLastPage = IsDlgButtonChecked(IDC_LAST_PAGES);
    for (const auto& [id, flag] : checkBoxes)
        m_values.*flag = IsDlgButtonChecked(id);
    m_values.GridLineType = gridLines[GetDlgItemAs<CComboBox>(IDC_GRID_LINES)->GetCurSel()].second;
    m_values.ShowDataUpdateBkClr = changeHints[GetDlgItemAs<CComboBox>(IDC_CHANGE_HINT)->GetCurSel()].second;
    m_values.MiniWarningMsg = delayWarnings[GetDlgItemAs<CComboBox>(IDC_DELAY_WARNING)->GetCurSel()].second;
    // The user can select his own page for a workspace without ever having taken one. Such a
    // workspace goes back to the system page, so that no custom home page is stored without an
    // address.
    for (int workspace = 0; workspace < Values::HOME_PAGE_COUNT; ++workspace) {
        if (m_values.GetHomePageUrl(workspace).empty())
            m_values.SetHomePage(workspace, Values::HOME_PAGE_SYSTEM, {});
    }
    return TRUE;
}

void CSysparmTab2::OnClearRecentSymbols()
{
    // Takes effect at once, so cancelling the sheet does not bring the symbols back.
    GetRecentSymbolMgr().ClearRecentSymbols();
    ShowMessageBoxById(this, IDS_CLEARED, MB_ICONINFORMATION);
}

void CSysparmTab2::OnKeyboardHelp()
{
    OpenDefaultBrowser(GetHelpUrl());
}

void CSysparmTab2::OnHomePageKind(UINT radio)
{
    const int workspace = GetChosenWorkspace();
    // The address is kept even if the system page is chosen, so that a user who switches back to
    // his own page finds it again.
    m_values.SetHomePage(workspace, radio == IDC_OWN_HOME ? Values::HOME_PAGE_CUSTOM : Values::HOME_PAGE_SYSTEM,
                         m_values.GetHomePageUrl(workspace));
}

void CSysparmTab2::OnUseCurrentPage()
{
    const Result<CString> page = m_currentPage();
    if (!page)
        return ShowError(this, page.error());
    m_values.SetHomePage(GetChosenWorkspace(), Values::HOME_PAGE_CUSTOM, *page);
    ShowHomePage();
}

void CSysparmTab2::ShowHomePage()
{
    const int workspace = GetChosenWorkspace();
    // CheckDlgButton() does not clear the other button of the pair, so both are set here.
    CheckDlgButton(IDC_SYSTEM_HOME, m_values.GetHomePageType(workspace) == Values::HOME_PAGE_SYSTEM);
    CheckDlgButton(IDC_OWN_HOME, m_values.GetHomePageType(workspace) == Values::HOME_PAGE_CUSTOM);
    // The stored text has the form "title@address", and only the title is shown.
    SetDlgItemText(IDC_OWN_HOME_NAME, GetSubstringBefore(m_values.GetHomePageUrl(workspace), "@"));
}

void CSysparmTab2::EnableDependents()
{
    const bool usesLastPages = IsDlgButtonChecked(IDC_LAST_PAGES);
    EnableDlgItem(IDC_ASK_EACH_TIME, usesLastPages);
    // The box is cleared as well as disabled, since OnApply() reads disabled boxes too and would
    // otherwise store LastPage as true.
    if (!usesLastPages)
        CheckDlgButton(IDC_ASK_EACH_TIME, false);
    for (const int id : {IDC_SYSTEM_HOME, IDC_OWN_HOME, IDC_USE_CURRENT_PAGE})
        EnableDlgItem(id, !usesLastPages);

    // Whether sorting is available comes from the parameters in force, not from the edited copy.
    // The interval and the cursor option also need the sort box to be checked.
    EnableDlgItem(IDC_AUTO_SORT, GetSysParam().IsRealTimeSortEnabled());
    for (const int id : {IDC_SORT_SECS, IDC_CURSOR_FOLLOWS})
        EnableDlgItem(id, GetSysParam().IsRealTimeSortEnabled() && IsDlgButtonChecked(IDC_AUTO_SORT));
}

int CSysparmTab2::GetChosenWorkspace() const
{
    return GetDlgItemAs<CComboBox>(IDC_WORKSPACE)->GetCurSel();
}
