/*
 * Shows the stored play lists in a dialog and returns the one that the user picks. The lists are
 * loaded when the dialog object is made, and each change goes to the vector in memory first, then
 * through SaveAndShow to the file and back into the view. Because changes are saved at once,
 * closing the dialog without a choice does not undo them. A row's index is also the index in the
 * vector, on which the handlers rely.
 */
#include "modules/common/Messages.h"
#include "pages/dialogs/FolderDlg.h"
#include "pages/dialogs/PageDialogs.h"
#include "pages/dialogs/PlayListPage.h"
#include "platform/dialogs/PropertySheet.h"

namespace {

constexpr UINT IDD_AUTO_PLAY = 214;
constexpr UINT IDS_ADD_LIST = 47380;       // 新增自動播放
constexpr UINT IDS_MODIFY_LIST = 47381;    // 修改自動播放
constexpr UINT IDS_REALLY_DELETE = 47440;  // 是否確定刪除檔案
constexpr UINT IDI_PLAY_LIST = 6017;
constexpr int IDC_ADD = 1101, IDC_MODIFY = 1102, IDC_DELETE = 1103, IDC_RENAME = 1104, IDC_DISPLAY = 1105;
constexpr int IDC_LISTS = 26089;

// Keeps the play lists, saving each change at once, and lets the user pick one.
class CAutoPlayDlg : public CDialog {
public:
    CAutoPlayDlg(CWnd* owner, const std::vector<MenuEntry>& topMenus)
        : CDialog(IDD_AUTO_PLAY, owner)
        , m_topMenus(topMenus)
    {
    }

    // Stays empty unless OnOK finds a selected row.
    std::optional<CPlayList> m_picked;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_LISTS, m_view); }
    void OnOK() override;

    void OnAdd();
    void OnModify();
    void OnDelete();
    void OnRename() { m_view.EditLabel(GetSelection()); }
    void OnRenamed(NMLVDISPINFO* edit, LRESULT* accepted);
    void OnDisplay() { ChooseListDisplay(*GetDlgItem(IDC_DISPLAY), m_view); }
    void UpdateButtons();

    int GetSelection() const { return m_view.GetNextItem(-1, LVNI_SELECTED); }
    bool Edit(CPlayList& list, UINT captionId);
    void SaveAndShow(int selected);
    void ShowLists(int selected);

    // Only a reference, so the caller's menus must outlive the dialog.
    const std::vector<MenuEntry>& m_topMenus;
    std::vector<CPlayList> m_lists = LoadPlayLists();
    CListCtrl m_view;
};

const MessageMap CAutoPlayDlg::s_messages{&CDialog::s_messages,
                                          {
                                              {Command{IDC_ADD}, &CAutoPlayDlg::OnAdd},
                                              {Command{IDC_MODIFY}, &CAutoPlayDlg::OnModify},
                                              {Command{IDC_DELETE}, &CAutoPlayDlg::OnDelete},
                                              {Command{IDC_RENAME}, &CAutoPlayDlg::OnRename},
                                              {Command{IDC_DISPLAY}, &CAutoPlayDlg::OnDisplay},
                                              {Notification{LVN_ENDLABELEDIT, IDC_LISTS}, &CAutoPlayDlg::OnRenamed},
                                              {Notification{LVN_ITEMCHANGED, IDC_LISTS}, &CAutoPlayDlg::UpdateButtons},
                                              {Notification{NM_DBLCLK, IDC_LISTS}, &CAutoPlayDlg::OnOK},
                                          }};

BOOL CAutoPlayDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    ApplyListDisplay(m_view);
    ShowLists(0);
    m_view.SetFocus();
    // FALSE tells Windows that the focus has been set here; TRUE would move it to the default
    // control.
    return FALSE;
}

void CAutoPlayDlg::OnOK()
{
    // A double click arrives here too, even one beside the rows, when nothing may be selected.
    if (GetSelection() < 0)
        return;
    m_picked = m_lists[GetSelection()];
    EndDialog(IDOK);
}

void CAutoPlayDlg::OnAdd()
{
    // The new list joins m_lists only after the user confirms, so a cancelled one leaves no trace
    // but an unused ID.
    CPlayList list{"", NewPlayListId(), {}};
    if (!Edit(list, IDS_ADD_LIST))
        return;
    m_lists.push_back(list);
    SaveAndShow(static_cast<int>(m_lists.size()) - 1);
}

void CAutoPlayDlg::OnModify()
{
    // Needs a selection, since at throws for -1; UpdateButtons disables the button without one.
    // Edit writes straight into the element of m_lists, so only saving is left to do.
    if (Edit(m_lists.at(GetSelection()), IDS_MODIFY_LIST))
        SaveAndShow(GetSelection());
}

void CAutoPlayDlg::OnDelete()
{
    if (ShowMessageBoxById(this, IDS_REALLY_DELETE, MB_YESNO | MB_ICONEXCLAMATION) != IDYES)
        return;
    m_lists.erase(m_lists.begin() + GetSelection());
    SaveAndShow(-1);
}

void CAutoPlayDlg::OnRenamed(NMLVDISPINFO* edit, LRESULT* accepted)
{
    // FALSE: the list does not take over the typed name by itself, because it is filled again after a change
    *accepted = FALSE;
    CString& name = m_lists[edit->iItem].name;
    const CString typed = edit->text.value_or("");
    // A missing text was turned into an empty one above, so both end the renaming without a
    // message. The comparison with the old name must come before the check, which is given m_lists
    // with the old name still in it.
    if (typed.empty() || typed == name || !CheckPlayListName(*this, typed, m_lists))
        return;
    name = typed;
    SaveAndShow(edit->iItem);
}

void CAutoPlayDlg::UpdateButtons()
{
    // The braces around IDOK give it the type of the other elements, as a braced list in a loop
    // needs a single type.
    for (const int button : {IDC_MODIFY, IDC_DELETE, IDC_RENAME, int{IDOK}})
        EnableDlgItem(button, GetSelection() >= 0);
}

bool CAutoPlayDlg::Edit(CPlayList& list, UINT captionId)
{
    CSubAutoDlg page(list, m_lists, m_topMenus);
    CPropertySheet sheet(captionId, this);
    sheet.AddPage(&page);
    if (sheet.DoModal() != IDOK)
        return false;
    // The caller's list is assigned only after OK, so it keeps its old content when the sheet is
    // cancelled.
    list = page.GetList();
    return true;
}

void CAutoPlayDlg::SaveAndShow(int selected)
{
    // After a failed save the change stays in m_lists and is shown. The next successful save
    // writes it as well, because the whole vector is passed each time.
    if (const Result<> saved = SavePlayLists(m_lists); !saved)
        ShowError(this, saved.error());
    ShowLists(selected);
    m_view.SetFocus();
}

void CAutoPlayDlg::ShowLists(int selected)
{
    m_view.DeleteAllItems();
    // Rows are appended in the order of m_lists. Sorting the view would make the handlers change
    // the wrong list.
    for (const CPlayList& list : m_lists)
        m_view.SetItemIcon(m_view.InsertItem(m_view.GetItemCount(), list.name), IDI_PLAY_LIST);
    m_view.SelectItem(selected);
    UpdateButtons();
}

}  // namespace

std::optional<CPlayList> AskPlayList(CWnd* owner, const std::vector<MenuEntry>& topMenus)
{
    CAutoPlayDlg dialog(owner, topMenus);
    dialog.DoModal();
    return dialog.m_picked;
}
