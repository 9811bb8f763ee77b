/*
 * Builds a child page that shows the platform's controls in various states, such as checked,
 * disabled or wrongly filled in, with four buttons that open common dialogs. Create makes the
 * window, and OnInitDialog then fills it group by group. Every control goes through Add, which
 * creates it and keeps it in m_shown. The message map leads the four buttons to their handlers,
 * which show a dialog and drop its result. Places are fixed pixel numbers, so moving one group
 * means checking its neighbours.
 */
#include "tests/gallery/ControlsPage.h"

#include "platform/controls/CheckListBox.h"
#include "platform/controls/DateTimeCtrl.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/SliderCtrl.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/Static.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/controls/XTButton.h"
#include "platform/dialogs/ColorDialog.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr UINT IDI_FOLDER = 25358, IDI_PAGE = 6001, IDI_SAVE = 6003, IDI_PRINT = 6008;
constexpr UINT IDD_GENERAL_PAGE = 219, IDD_ADVANCED_PAGE = 220;

// Runs from 100 to 103, clear of IDOK (1) and IDCANCEL (2), which a dialog handles itself.
enum ControlId { messageButton = 100, fileButton, colorButton, sheetButton };

constexpr DWORD field = WS_BORDER | WS_TABSTOP;
// Year, month and day as one number. A fixed day keeps the page the same on every run.
constexpr int shownDate = 20250314;

// Takes a width and a height instead of the right and bottom edges: At(16, 8, 704, 108) reaches to
// x = 720 and y = 116.
constexpr CRect At(int x, int y, int width, int height = Measure::control)
{
    return {CPoint(x, y), CSize(width, height)};
}

}  // namespace

// Names the map of CDialog as its base, so messages without an entry here are still handled there.
const MessageMap CControlsPage::s_messages{&CDialog::s_messages,
                                           {
                                               {Command{messageButton}, &CControlsPage::OnMessageBox},
                                               {Command{fileButton}, &CControlsPage::OnFileDialog},
                                               {Command{colorButton}, &CControlsPage::OnColorDialog},
                                               {Command{sheetButton}, &CControlsPage::OnSheet},
                                           }};

void CControlsPage::Create(CWnd& parent)
{
    // A dialog template is measured in dialog units, so the size is converted first.
    CreateIndirect({.frame = DialogFrame::Child, .width = DialogUnitsFor(size.cx), .height = DialogUnitsFor(size.cy)},
                   &parent);
}

BOOL CControlsPage::OnInitDialog()
{
    // Must come first, because AddButtons registers its tips here.
    m_tips.Create(this);
    AddButtons();
    AddFields();
    AddChoices();
    AddLists();
    AddTabsAndCalendar();
    // TRUE leaves it to the dialog to set the first focus.
    return TRUE;
}

void CControlsPage::OnMessageBox()
{
    // The answer is dropped, so Yes and No do the same.
    MessageBox(this, "確定要刪除這一筆委託嗎？", "", MB_YESNO | MB_ICONQUESTION);
}

void CControlsPage::OnFileDialog()
{
    // TRUE asks for the dialog that opens a file. The filter is made of pairs of label and
    // pattern, parted by | and closed by ||.
    CFileDialog(TRUE, "csv", "", 0, "文字檔 (*.csv)|*.csv|所有檔案|*.*||", this).DoModal();
}

void CControlsPage::OnColorDialog()
{
    CColorDialog(GetTheme().accent, this).DoModal();
}

void CControlsPage::OnSheet()
{
    // The sheet refers to its pages by pointer. Declared before it, they are destroyed after it.
    CPropertyPage general(IDD_GENERAL_PAGE);
    CPropertyPage advanced(IDD_ADVANCED_PAGE);
    CPropertySheet sheet("系統參數", this);
    sheet.AddPage(&general);
    sheet.AddPage(&advanced);
    sheet.DoModal();
}

// Creates a visible child of the page and returns it as its own type, so that callers can set it
// up in the same statement. The reference stays valid while m_shown grows, because the vector
// moves only the pointers and not the controls.
template <class Control>
Control& CControlsPage::Add(const CRect& rect, DWORD style, cstr text, UINT id)
{
    CControl& control = *m_shown.emplace_back(std::make_unique<Control>());
    control.CreateEx(0, nullptr, text, WS_CHILD | WS_VISIBLE | style, rect, this, id);
    // The cast holds because the object was made as a Control just above.
    return static_cast<Control&>(control);
}

void CControlsPage::AddButtons()
{
    const Theme& theme = GetTheme();
    // The frame is a sibling of the buttons and not their parent, so their places count from the
    // page's corner too.
    Add<CStatic>(At(16, 8, 704, 108), SS_GROUPBOX, "按鈕");
    Add<CButton>(At(28, 34, 92), WS_TABSTOP | BS_DEFPUSHBUTTON, "確定(&K)");
    Add<CButton>(At(128, 34, 92), WS_TABSTOP, "取消(&C)");
    Add<CButton>(At(228, 34, 92), WS_TABSTOP | WS_DISABLED, "套用");
    // BS_PUSHLIKE makes a check box look like a button that stays down while it is checked.
    Add<CButton>(At(328, 34, 92), WS_TABSTOP | BS_AUTOCHECKBOX | BS_PUSHLIKE, "五檔置中").SetCheck(BST_CHECKED);
    Add<CButton>(At(516, 34, 92), WS_TABSTOP, "買進").SetColors({{theme.limitUp, theme.limitInk}});
    Add<CButton>(At(616, 34, 92), WS_TABSTOP, "賣出").SetColors({{theme.sell, theme.ground}});

    Add<CButton>(At(28, 74, 92), WS_TABSTOP, "訊息...", messageButton);
    Add<CButton>(At(128, 74, 92), WS_TABSTOP, "檔案...", fileButton).SetIconId(IDI_FOLDER);
    Add<CButton>(At(228, 74, 92), WS_TABSTOP, "色彩...", colorButton);
    Add<CButton>(At(328, 74, 92), WS_TABSTOP, "設定...", sheetButton);
    Add<CStatic>(At(608, 74, 100), SS_LINK | SS_CENTERIMAGE, "查看更多資訊");
    // Three buttons, 30 wide and 34 apart, stand at 484, 518 and 552. The last ends at 582, before
    // the link at 608.
    int x = 484;
    for (const auto& [icon, tip] : {std::pair{IDI_PAGE, "新頁"}, {IDI_SAVE, "儲存"}, {IDI_PRINT, "列印"}}) {
        auto& button = Add<CXTButton>(At(x, 74, 30), BS_AUTOCHECKBOX | BS_PUSHLIKE);
        button.SetXButtonStyle(BS_XT_TWOSTATE);
        button.SetIconId(icon);
        button.SetChecked(icon == IDI_SAVE);
        m_tips.AddTool(&button, tip);
        x += 34;
    }
}

void CControlsPage::AddFields()
{
    Add<CStatic>(At(16, 124, 424, 222), SS_GROUPBOX, "輸入");
    int y = 150;
    // The titles stand at y = 150, 188, 226, 264 and 302. The fields below repeat these numbers,
    // so a changed step has to be changed there too.
    for (const char* title : {"商品(&S):", "密碼:", "張數:", "帳號:", "時間:"}) {
        Add<CStatic>(At(28, y, 64), SS_CENTERIMAGE, title);
        y += 38;
    }
    Add<CEdit>(At(96, 150, 162), field, "台積電 2330", symbolFieldId).SetSel(0, 9);
    Add<CEdit>(At(266, 150, 162), field).SetCueBanner("輸入代碼或名稱");
    Add<CEdit>(At(96, 188, 162), field | ES_PASSWORD, "password");
    Add<CEdit>(At(266, 188, 162), field | WS_DISABLED, "停用");
    Add<CEdit>(At(96, 226, 143), field | ES_NUMBER | ES_RIGHT, "12");
    // UDS_AUTOBUDDY ties the arrows to the control created just before, so this line must directly
    // follow the number field. That field ends at 96 + 143 = 239, and the arrows start at 238 to
    // share its border.
    Add<CSpinButtonCtrl>(At(238, 226, 20), UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ARROWKEYS).SetRange(1, 499);
    Add<CEdit>(At(266, 226, 162), field | ES_RIGHT, "9999.99").SetWrongEntry(true);
    for (const auto& [x, style] : {std::pair{96, CBS_DROPDOWNLIST}, {266, CBS_DROPDOWN}}) {
        auto& combo = Add<CComboBox>(At(x, 264, 162), field | style);
        for (const char* account : {"證券 0012345", "期貨 0067890"})
            combo.AddString(account);
        // The comparison serves as the index: the plain list gets 0, the first account, and the
        // editable one gets 1, the second.
        combo.SetCurSel(style == CBS_DROPDOWN);
    }
    Add<CDateTimeCtrl>(At(96, 302, 162), field).SetTime({shownDate, 0});
    // The time is written as one number too: 132451 is 13:24:51.
    Add<CDateTimeCtrl>(At(266, 302, 162), field | DTS_TIMEFORMAT).SetTime({shownDate, 132451});
}

void CControlsPage::AddChoices()
{
    Add<CStatic>(At(452, 124, 268, 222), SS_GROUPBOX, "選項");
    Add<CButton>(At(464, 150, 116, 24), WS_TABSTOP | BS_AUTOCHECKBOX, "記住帳號").SetCheck(BST_CHECKED);
    Add<CButton>(At(464, 178, 116, 24), WS_TABSTOP | BS_AUTO3STATE, "部分欄位").SetCheck(BST_INDETERMINATE);
    Add<CButton>(At(464, 206, 116, 24), WS_TABSTOP | BS_AUTOCHECKBOX, "自動登入");
    // WS_GROUP starts the set of three radio buttons, and the line below them carries it again to
    // end the set. Without these marks, choosing one could clear radio buttons outside the set.
    Add<CButton>(At(592, 150, 116, 24), WS_TABSTOP | WS_GROUP | BS_AUTORADIOBUTTON, "現股").SetCheck(BST_CHECKED);
    Add<CButton>(At(592, 178, 116, 24), WS_TABSTOP | BS_AUTORADIOBUTTON, "融資");
    Add<CButton>(At(592, 206, 116, 24), WS_TABSTOP | WS_DISABLED | BS_AUTORADIOBUTTON, "融券");
    Add<CStatic>(At(464, 238, 244, 3), WS_GROUP | SS_ETCHEDHORZ);
    Add<CSliderCtrl>(At(456, 248, 260), WS_TABSTOP).SetPos(35);
    Add<CProgressCtrl>(At(464, 286, 244, 16), 0).SetPos(70);
    const SCROLLINFO range{.nMax = 99, .nPage = 30, .nPos = 20};
    Add<CScrollBar>(At(464, 314, 244, 18), WS_BORDER | SBS_HORZ).SetScrollInfo(&range);
}

void CControlsPage::AddLists()
{
    auto& list = Add<CCheckListBox>(At(16, 358, 160, 156), field);
    for (const char* name : {"成交", "漲跌", "漲幅%", "單量", "總量", "買進", "賣出", "最高", "最低", "昨收"})
        list.AddString(name);
    for (const int item : {0, 1, 2, 4})
        list.SetCheck(item, BST_CHECKED);
    // The selected row is separate from the checks; row 1 shows both at once.
    list.SetCurSel(1);

    auto& tree = Add<CTreeCtrl>(At(188, 358, 200, 156), field | TVS_EDITLABELS);
    for (const char* folderName : {"大盤看盤", "個股分析", "期貨選擇權"}) {
        const HTREEITEM folder = tree.InsertItem(folderName);
        tree.SetItemIcon(folder, IDI_FOLDER);
        for (const char* pageName : {"走勢圖", "技術分析", "成交明細"})
            tree.SetItemIcon(tree.InsertItem(pageName, folder), IDI_PAGE);
    }
    // Goes from the first folder to the second and selects its first page, so a nested item is
    // shown as selected.
    tree.SelectItem(tree.GetChildItem(tree.GetNextSiblingItem(tree.GetRootItem())));

    auto& table = Add<CListCtrl>(At(400, 358, 320, 156), field | LVS_REPORT);
    table.InsertColumn(0, "交易所", LVCFMT_LEFT, 150);
    table.InsertColumn(1, "開盤", LVCFMT_RIGHT, 84);
    table.InsertColumn(2, "收盤", LVCFMT_RIGHT, 84);
    // Sets only the arrow in the header. The lines below are already in order of opening time,
    // from 08:45 to 09:30, and a new one has to keep that order.
    table.GetHeaderCtrl()->SetSortMark(1, SortMark::Ascending);
    for (const char* line :
         {"期貨交易所 08:45 13:45", "證券交易所 09:00 13:30", "櫃買中心 09:00 13:30", "香港交易所 09:30 16:00"}) {
        const int item = table.InsertItem(table.GetItemCount(), "");
        int column = 0;
        // Each word fills one column, so a name must not contain a space.
        for (cstr text : Split(line, ' '))
            table.SetItemText(item, column++, text);
    }
    table.SelectItem(1);
}

void CControlsPage::AddTabsAndCalendar()
{
    const CSize calendarSize = CMonthCalCtrl::GetIdealSize();
    // The tabs take the width that the calendar leaves. They end at 708 less its width, and it
    // starts at 720 less its width, so 12 pixels stay between them.
    auto& tabs = Add<CTabCtrl>(At(16, 526, 692 - calendarSize.cx, calendarSize.cy), WS_TABSTOP);
    for (const char* title : {"連線記錄", "系統通告", "版本資訊"})
        tabs.InsertItem(tabs.GetItemCount(), title);
    // The text field is a child of the page and not of the tabs, so the rectangle is taken in the
    // page's coordinates. AdjustRect with FALSE then reduces it to the area below the tab titles.
    CRect page = tabs.GetRectInParent();
    tabs.AdjustRect(FALSE, &page);
    Add<CEdit>(page.Deflated(Measure::groupGap, Measure::groupGap), field | ES_MULTILINE,
               "08:30:02 連線至登入伺服器\r\n08:30:02 登入成功\r\n08:30:03 下載商品資料\r\n"
               "08:30:05 報價與回報均已連線。多行的文字在右緣換行，也可以選取、複製與復原。");

    auto& calendar = Add<CMonthCalCtrl>({CPoint(720 - calendarSize.cx, 526), calendarSize}, field);
    calendar.SetCurSel(shownDate);
}
