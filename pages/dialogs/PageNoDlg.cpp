/*
 * Edits which page belongs to which page number, and lists and prints the numbers in use.
 * CPageNoDlg changes the shared table at once with every link or unlink, through SetPage, which
 * first notes the old address in m_before. OK therefore only has to save the table, while Cancel
 * writes the noted addresses back. Rows of that dialog stand for consecutive numbers from
 * FIRST_USER_NUMBER on, and the code converts between the two by adding or subtracting it, so the
 * list must not be sorted or filtered.
 */
#include "pages/dialogs/PageNoDlg.h"

#include "modules/login/Login.h"
#include "pages/dialogs/PageDialogs.h"
#include "platform/printing/Printing.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_PAGE_NUMBERS = 206, IDD_PAGE_NUMBER_LIST = 209;
constexpr UINT IDS_NUMBER_COLUMN = 44310;  // 快捷頁碼
constexpr UINT IDS_TITLE_COLUMN = 44311;   // 對應頁面名稱
constexpr int IDC_LINK = 1101, IDC_UNLINK = 1102, IDC_SHOW_ALL = 1103, IDC_NUMBERS = 26089;
// These belong to the dialog with the list of all numbers, so 1101 and 1102 don't clash with the
// buttons above.
constexpr int IDC_PRINT = 1101, IDC_CLOSE = 1102, IDC_ALL_NUMBERS = 1152;
constexpr int numberColumnWidth = 100;

// Gives an empty text for reserved numbers and for those without an entry; the list of all numbers
// uses that to skip them.
CString TitleOf(int number)
{
    const auto entry = CPageNoTable::IsReserved(number) ? std::nullopt : GetPageNoTable().GetEntry(number);
    return entry ? entry->title : CString();
}

void AddColumns(CListCtrl& list)
{
    list.InsertColumn(0, LoadString(IDS_NUMBER_COLUMN), LVCFMT_LEFT, numberColumnWidth);
    list.InsertColumn(1, LoadString(IDS_TITLE_COLUMN));
}

// Appends at the end, so the rows stay in the order in which the numbers are added.
void AddRow(CListCtrl& list, int number)
{
    list.SetItemText(list.InsertItem(list.GetItemCount(), std::to_string(number)), 1, TitleOf(number));
}

// Lists all page numbers that are in use.
class CPageNoListDlg : public CXTResizeDialog, private IPrintable {
public:
    explicit CPageNoListDlg(CWnd* owner)
        : CXTResizeDialog(IDD_PAGE_NUMBER_LIST, owner)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int rowsPerPage = 40;

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_ALL_NUMBERS, m_list); }
    // The dialog is passed twice: as the window that owns the print dialog and as the IPrintable
    // that draws the pages.
    void OnPrintButton() { PrintWithDialog(*this, *this); }
    void OnCloseButton() { EndDialog(IDOK); }

    BOOL OnPreparePrinting(CPrintInfo* info) override;
    void OnPrint(CDC* dc, CPrintInfo* info) override;

    CListCtrl m_list;
};

const MessageMap CPageNoListDlg::s_messages{&CXTResizeDialog::s_messages,
                                            {
                                                {Command{IDC_PRINT}, &CPageNoListDlg::OnPrintButton},
                                                {Command{IDC_CLOSE}, &CPageNoListDlg::OnCloseButton},
                                            }};

BOOL CPageNoListDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_ALL_NUMBERS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int id : {IDC_PRINT, IDC_CLOSE})
        SetResize(id, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    AddColumns(m_list);
    // Starts at 0, unlike the editing dialog, so entries below the user's range are listed too.
    for (int number = 0; number <= CPageNoTable::LAST_NUMBER; ++number) {
        if (!TitleOf(number).empty())
            AddRow(m_list, number);
    }
    // Done after the rows are added, since the width depends on their text. On the last column
    // this value also fills the rest of the list.
    m_list.SetColumnWidth(1, LVSCW_AUTOSIZE_USEHEADER);
    return TRUE;
}

BOOL CPageNoListDlg::OnPreparePrinting(CPrintInfo* info)
{
    info->title = GetWindowText();
    // Rounds up: 40 rows give 79 / 40 = 1 page, 41 give 80 / 40 = 2. An empty list would give 0,
    // so the maximum makes it one page with just the heading.
    info->pageCount = std::max((m_list.GetItemCount() + rowsPerPage - 1) / rowsPerPage, 1);
    return TRUE;
}

void CPageNoListDlg::OnPrint(CDC* dc, CPrintInfo* info)
{
    // The 5 extra lines are two of margin at the top, one for the heading and two left free at the
    // bottom.
    const int lineHeight = info->m_rectDraw.Height() / (rowsPerPage + 5);
    CPoint at(2 * lineHeight, 2 * lineHeight);
    // Draws one line and moves the position down, so the order of the calls is the order on paper.
    const auto printLine = [&](cstr number, cstr title, int weight) {
        dc->SetFont(CFont(FACE_INTERFACE, lineHeight * 2 / 3, weight));
        dc->TextOut(at.x, at.y, number);
        dc->TextOut(at.x + 5 * lineHeight, at.y, title);
        at.y += lineHeight;
    };
    dc->SetTextColor(RGB(0, 0, 0));
    dc->SetBkMode(TRANSPARENT);
    printLine(LoadString(IDS_NUMBER_COLUMN), LoadString(IDS_TITLE_COLUMN), FW_BOLD);
    // Pages count from 1. With 41 rows, page 1 prints rows 0 to 39 and page 2 starts at row 40 and
    // ends there, because the item count is the lower limit.
    for (int row = (info->m_nCurPage - 1) * rowsPerPage;
         row < std::min(info->m_nCurPage * rowsPerPage, m_list.GetItemCount()); ++row)
        printLine(m_list.GetItemText(row, 0), m_list.GetItemText(row, 1), FW_NORMAL);
}

}  // namespace

// A double click on a row does the same as the link button. A change of selection updates the
// buttons.
const MessageMap CPageNoDlg::s_messages{&CXTResizeDialog::s_messages,
                                        {
                                            {Command{IDC_LINK}, &CPageNoDlg::OnLink},
                                            {Notification{NM_DBLCLK, IDC_NUMBERS}, &CPageNoDlg::OnLink},
                                            {Command{IDC_UNLINK}, &CPageNoDlg::OnUnlink},
                                            {Command{IDC_SHOW_ALL}, &CPageNoDlg::OnShowAll},
                                            {Notification{LVN_ITEMCHANGED, IDC_NUMBERS}, &CPageNoDlg::UpdateButtons},
                                        }};

CPageNoDlg::CPageNoDlg(CWnd* owner)
    : CXTResizeDialog(IDD_PAGE_NUMBERS, owner)
{
}

BOOL CPageNoDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    AddColumns(m_list);
    // Adds a row for every number in the range, also for unused ones, so that row 0 is
    // FIRST_USER_NUMBER and no row is missing in between.
    for (int number = CPageNoTable::FIRST_USER_NUMBER; number <= CPageNoTable::LAST_NUMBER; ++number)
        AddRow(m_list, number);
    m_list.SelectItem(0);
    SetResize(IDC_NUMBERS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int id : {IDC_LINK, IDC_UNLINK})
        SetResize(id, SZ_TOP_RIGHT, SZ_TOP_RIGHT);
    for (const int id : {IDC_SHOW_ALL, IDOK})
        SetResize(id, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    LoadPlacement("PageNoDlg");
    m_list.SetColumnWidth(1, LVSCW_AUTOSIZE_USEHEADER);
    return TRUE;
}

void CPageNoDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_NUMBERS, m_list);
}

void CPageNoDlg::OnOK()
{
    // The table already holds the changes; this writes them to disk and announces them.
    SavePageNumbers();
    EndDialog(IDOK);
}

// Takes back only what was changed here: a page may have been renamed meanwhile, and keeps its number. Renaming also
// saves the numbers, as they were then.
void CPageNoDlg::OnCancel()
{
    // An address that was empty before removes the entry again, just as OnUnlink does.
    for (const auto& [number, page] : m_before)
        GetPageNoTable().SetUserEntry(number, page.url);
    // If nothing was changed here, the file is left alone.
    if (!m_before.empty())
        GetPageNoTable().Save();
    EndDialog(IDCANCEL);
}

void CPageNoDlg::OnLink()
{
    // A double click arrives even while the button is disabled, so its state is checked here for
    // both ways in. It also guarantees a selected row for the code below.
    if (!GetDlgItem(IDC_LINK)->IsWindowEnabled())
        return;
    const std::optional<Path> file = AskPageToOpen(this);
    // Done even after a cancel, because a rename in that dialog stays in effect.
    for (int row = 0; row < m_list.GetItemCount(); ++row)  // pages may have been renamed there
        m_list.SetItemText(row, 1, TitleOf(CPageNoTable::FIRST_USER_NUMBER + row));
    // With several rows selected, the page goes to the first one only.
    if (file)
        SetPage(m_list.GetNextItem(-1, LVNI_SELECTED), file->string());
}

void CPageNoDlg::OnUnlink()
{
    // An empty path removes the user's entry. Unlike linking, this works on all selected rows.
    for (const int row : m_list.GetSelectedItems())
        SetPage(row, "");
}

void CPageNoDlg::OnShowAll()
{
    ShowPageNumberList(this);
}

void CPageNoDlg::UpdateButtons()
{
    const std::vector<int> rows = m_list.GetSelectedItems();
    // The test for an empty selection must come first, since front() needs an element. Only the
    // first row is tested, as it is the one that OnLink changes.
    EnableDlgItem(IDC_LINK, !rows.empty() && !CPageNoTable::IsReserved(CPageNoTable::FIRST_USER_NUMBER + rows.front()));
    // One selected row with a user entry is enough; for the others, unlinking changes nothing.
    EnableDlgItem(IDC_UNLINK, std::ranges::any_of(rows, [](int row) {
                      return GetPageNoTable().HasUserEntry(CPageNoTable::FIRST_USER_NUMBER + row);
                  }));
}

void CPageNoDlg::SetPage(int row, cstr path)
{
    const int number = CPageNoTable::FIRST_USER_NUMBER + row;
    CPageNoTable& table = GetPageNoTable();
    // Must run before the table is changed. try_emplace keeps the first value: if a number goes
    // from page A to B and is then unlinked, A stays noted and Cancel restores it. An empty
    // address stands for a number that had no entry.
    m_before.try_emplace(number, table.HasUserEntry(number) ? table.GetEntry(number)->url : CString());
    table.SetUserEntry(number, path);
    // Reads the title back from the table, since that derives it from the new address.
    m_list.SetItemText(row, 1, TitleOf(number));
    // Needed here because the selection stays the same, while the unlink button depends on the
    // entry just changed.
    UpdateButtons();
}

void SavePageNumbers()
{
    // The change is announced only if the numbers were really written.
    if (GetPageNoTable().Save())
        VELSCall("", -1, VelsCall::PageNumbersChanged, "");
}

void EditPageNumbers(CWnd* owner)
{
    CPageNoDlg(owner).DoModal();
}

void ShowPageNumberList(CWnd* owner)
{
    CPageNoListDlg(owner).DoModal();
}
