/*
 * Lets the user build a short, ordered list of saved pages from a tree of his page folder. The
 * tree is filled once, and m_files links its items to paths. Changes go into m_chosen first, and
 * ShowChosen then rebuilds the list control from it, so that row numbers serve as indexes into
 * m_chosen. Nothing is stored until OnOK, so Cancel drops all the changes.
 */
#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "pages/config/CommonPages.h"
#include "pages/dialogs/FolderListCtrl.h"
#include "pages/dialogs/PageDialogs.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/windows/SeenPicture.h"

namespace {

constexpr UINT IDD_COMMON_PAGES = 200;
constexpr UINT IDS_NO_SAVED_PAGE = 21717;  // 尚未儲存任何頁面
constexpr UINT IDS_SAVE_FAILED = 62960;    // 常用頁面保存失敗
constexpr UINT IDS_TOO_MANY = 63510;       // 常用頁面數量達到上限20個
constexpr UINT IDS_EMPTY_NAME = 63511;     // 名稱不能為空白
constexpr UINT IDS_NAME_TWICE = 63512;     // 常用頁面名稱不能重複
constexpr int IDC_MOVE_UP = 1102, IDC_MOVE_DOWN = 1103, IDC_ADD = 1104, IDC_RENAME = 1105, IDC_REMOVE = 1106;
constexpr int IDC_PAGES = 26180, IDC_CHOSEN = 26181;

// Picks the common pages from the user's page folder, and names and orders them.
class CPageCommonDlg : public CDialog {
public:
    explicit CPageCommonDlg(CWnd* owner)
        : CDialog(IDD_COMMON_PAGES, owner)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;

    void OnAdd();
    void OnMove(UINT id);
    void OnRename() { m_list.EditLabel(m_list.GetNextItem(-1, LVNI_SELECTED)); }
    void OnRenamed(NMLVDISPINFO* edit, LRESULT* accepted);
    void OnRemove();
    void UpdateButtons();

    void AddFolder(const Path& folder, HTREEITEM parent);
    void ShowChosen(int selected);
    bool IsNameTaken(cstr name) const;

    CTreeCtrl m_tree;
    CListCtrl m_list;
    // Holds pages only: a tree item without an entry here is a folder or the placeholder text, and
    // cannot be added.
    std::map<HTREEITEM, Path> m_files;
    std::vector<CommonPage> m_chosen;
    CRowRemovals m_removals;
};

const MessageMap CPageCommonDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_ADD}, &CPageCommonDlg::OnAdd},
        {Notification{NM_DBLCLK, IDC_PAGES}, &CPageCommonDlg::OnAdd},
        {Command{IDC_MOVE_UP, IDC_MOVE_DOWN}, &CPageCommonDlg::OnMove},
        {Command{IDC_RENAME}, &CPageCommonDlg::OnRename},
        {Notification{LVN_ENDLABELEDIT, IDC_CHOSEN}, &CPageCommonDlg::OnRenamed},
        {Command{IDC_REMOVE}, &CPageCommonDlg::OnRemove},
        {Notification{TVN_SELCHANGED, IDC_PAGES}, &CPageCommonDlg::UpdateButtons},
        {Notification{LVN_ITEMCHANGED, IDC_CHOSEN}, &CPageCommonDlg::UpdateButtons},
    }};

BOOL CPageCommonDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    AddFolder(GetConfig().GetUserPageFolder(), TVI_ROOT);
    if (m_files.empty())
        m_tree.InsertItem(LoadString(IDS_NO_SAVED_PAGE), TVI_ROOT);
    // Unused slots of the fixed-size array have an empty address and are not shown.
    std::ranges::copy_if(LoadCommonPages(), std::back_inserter(m_chosen),
                         [](const CommonPage& page) { return !page.url.empty(); });
    ShowChosen(0);
    return TRUE;
}

void CPageCommonDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_PAGES, m_tree);
    DDX_Control(exchange, IDC_CHOSEN, m_list);
}

void CPageCommonDlg::OnOK()
{
    // The slots behind the chosen pages keep an empty address, which marks them as unused for the
    // next OnInitDialog. OnAdd's limit keeps the copy within the array.
    CommonPages pages;
    std::ranges::copy(m_chosen, pages.begin());
    if (SaveCommonPages(pages))
        EndDialog(IDOK);
    else
        ShowMessageBoxById(this, IDS_SAVE_FAILED);
}

void CPageCommonDlg::OnAdd()
{
    // A double click comes here even when the Add button is disabled, so the item has to be
    // checked again.
    const auto file = m_files.find(m_tree.GetSelectedItem());
    if (file == m_files.end())
        return;
    if (m_chosen.size() >= CommonPages().size()) {
        ShowMessageBoxById(this, IDS_TOO_MANY);
        return;
    }
    const CString title = file->second.stem().string();
    CString name = title;
    // With "news" and "news(1)" in the list, another page file "news" is added as "news(2)".
    for (int number = 1; IsNameTaken(name); ++number)
        name = fmt::format("{}({})", title, number);
    m_chosen.push_back({MacroizeUrl("page://" + file->second.string()), name});
    ShowChosen(static_cast<int>(m_chosen.size()) - 1);
}

void CPageCommonDlg::OnMove(UINT id)
{
    // UpdateButtons disables the move that would leave the list: in row 0, moving up would give
    // `to` = -1, for which at() throws.
    const int from = m_list.GetNextItem(-1, LVNI_SELECTED), to = from + (id == IDC_MOVE_UP ? -1 : 1);
    std::swap(m_chosen.at(from), m_chosen.at(to));
    ShowChosen(to);
}

void CPageCommonDlg::OnRenamed(NMLVDISPINFO* edit, LRESULT* accepted)
{
    // FALSE: the list does not take over the typed name by itself, because it is filled again after a change
    *accepted = FALSE;
    // No text means that the user cancelled the edit.
    if (!edit->text)
        return;
    const CString name = Trimmed(*edit->text);
    CString& old = m_chosen[edit->iItem].name;
    // The page's own name is exempt from the check, so that "news" can become "News".
    if (name.empty() || (!EqualsNoCase(name, old) && IsNameTaken(name)))
        ShowMessageBoxById(this, name.empty() ? IDS_EMPTY_NAME : IDS_NAME_TWICE);
    else
        old = name;
    ShowChosen(edit->iItem);
}

void CPageCommonDlg::OnRemove()
{
    if (!m_removals.Begin())
        return;
    const int index = m_list.GetNextItem(-1, LVNI_SELECTED);
    m_chosen.erase(m_chosen.begin() + index);
    // Selects the row that moved up into the gap, or the new last one: removing row 2 of rows 0 to
    // 2 selects row 1. An emptied list gives -1.
    ShowChosen(std::min(index, static_cast<int>(m_chosen.size()) - 1));
}

void CPageCommonDlg::UpdateButtons()
{
    const int index = m_list.GetNextItem(-1, LVNI_SELECTED);
    EnableDlgItem(IDC_ADD, m_files.contains(m_tree.GetSelectedItem()));
    EnableDlgItem(IDC_MOVE_UP, index > 0);
    EnableDlgItem(IDC_MOVE_DOWN, index >= 0 && index + 1 < m_list.GetItemCount());
    EnableDlgItem(IDC_RENAME, index >= 0);
    EnableDlgItem(IDC_REMOVE, index >= 0);
}

// Adds the pages in `folder` to the tree below `parent`. Folders without pages are left out.
void CPageCommonDlg::AddFolder(const Path& folder, HTREEITEM parent)
{
    for (const FolderEntry& entry : ListFolder(folder, ".velp")) {
        const HTREEITEM item = m_tree.InsertItem(entry.name, parent);
        if (entry.isFolder)
            AddFolder(entry.path, item);
        else
            m_files[item] = entry.path;
        // The item is needed as a parent before it is known whether the folder holds pages. Empty
        // subfolders are removed inside the recursive call, so a folder that held nothing else has
        // no children left here and goes too.
        if (entry.isFolder && !m_tree.ItemHasChildren(item))
            m_tree.DeleteItem(item);
    }
}

void CPageCommonDlg::ShowChosen(int selected)
{
    m_list.DeleteAllItems();
    for (const CommonPage& page : m_chosen)
        m_list.InsertItem(m_list.GetItemCount(), page.name);
    m_list.SelectItem(selected);
    // Called directly, so that the buttons are also right when the list is empty and no row gets
    // selected.
    UpdateButtons();
}

bool CPageCommonDlg::IsNameTaken(cstr name) const
{
    return std::ranges::any_of(m_chosen, [&](const CommonPage& page) { return EqualsNoCase(page.name, name); });
}

}  // namespace

void EditCommonPages(CWnd* owner)
{
    CPageCommonDlg(owner).DoModal();
}
