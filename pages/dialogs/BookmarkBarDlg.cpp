/*
 * Edits one bookmark bar in a private copy of all bars, which reaches the storage only when the
 * user confirms. One tree offers pages, and m_pages maps its items to ready bookmarks; the other
 * shows the bar, and m_places maps its items to positions in the nested vectors. A handler looks
 * up the position, changes the vector and then has the second tree and its map rebuilt by
 * FillSelectedTree. The rebuild is needed after every insertion, removal or move, as these make
 * stored indices and pointers to nested vectors stale.
 */
#include "pages/dialogs/BookmarkBarDlg.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "pages/dialogs/BookmarkDialogs.h"
#include "pages/dialogs/BookmarkNameDlg.h"
#include "pages/dialogs/FolderPages.h"
#include "pages/model/PageUrl.h"

namespace {

constexpr UINT IDD_BOOKMARK_BAR = 25345;
constexpr UINT IDS_OWN_PAGES = 62924;      // 自定頁面
constexpr UINT IDS_NEW_FOLDER = 62933;     // 新增資料夾
constexpr UINT IDS_FOLDER_PROMPT = 62939;  // 請輸入資料夾名稱:
constexpr UINT IDI_BOOKMARK = 25357, IDI_FOLDER = 25358;
constexpr int IDC_MOVE_UP = 1102, IDC_MOVE_DOWN = 1103, IDC_ADD = 1104, IDC_RENAME = 1105, IDC_DELETE = 1106,
              IDC_NEW_FOLDER = 1107;
constexpr int IDC_GROUPS = 26139, IDC_OFFERED = 26180, IDC_CHOSEN = 26181;

}  // namespace

const MessageMap CBookMarkSetCur::s_messages{
    &CDialog::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, IDC_GROUPS}, &CBookMarkSetCur::OnContentGroupChanged},
        {Command{IDC_ADD}, &CBookMarkSetCur::OnAdd},
        {Notification{NM_DBLCLK, IDC_OFFERED}, &CBookMarkSetCur::OnAdd},
        {Command{IDC_MOVE_UP, IDC_MOVE_DOWN}, &CBookMarkSetCur::OnMove},
        {Command{IDC_RENAME}, &CBookMarkSetCur::OnRename},
        {Notification{TVN_ENDLABELEDIT, IDC_CHOSEN}, &CBookMarkSetCur::OnEndLabelEdit},
        {Command{IDC_DELETE}, &CBookMarkSetCur::OnDelete},
        {Command{IDC_NEW_FOLDER}, &CBookMarkSetCur::OnNewFolder},
        {Notification{TVN_SELCHANGED, IDC_OFFERED, IDC_CHOSEN}, &CBookMarkSetCur::UpdateButtons},
    }};

// m_bar refers to an element of m_bars, so m_bars must be declared first and must not grow or
// shrink while the dialog lives. An index out of range throws here; EditBookmarkBar checks it
// beforehand.
CBookMarkSetCur::CBookMarkSetCur(CWnd* owner, BookmarkModel bars, int bar, const std::vector<MenuEntry>& topMenus)
    : CDialog(IDD_BOOKMARK_BAR, owner)
    , m_bars(std::move(bars))
    , m_bar(m_bars.at(bar))
    , m_topMenus(topMenus)
{
}

BOOL CBookMarkSetCur::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetWindowText(GetWindowText() + " - " + m_bar.name);
    m_groups.AddString(LoadString(IDS_OWN_PAGES));
    for (const MenuEntry& menu : m_topMenus)
        m_groups.AddString(menu.text);
    // Selecting by code sends no CBN_SELCHANGE, so the handler is called by hand to fill the tree
    // of offered pages.
    m_groups.SetCurSel(0);
    OnContentGroupChanged();
    FillSelectedTree({});
    return TRUE;
}

void CBookMarkSetCur::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_GROUPS, m_groups);
    DDX_Control(exchange, IDC_OFFERED, m_offered);
    DDX_Control(exchange, IDC_CHOSEN, m_chosen);
}

void CBookMarkSetCur::OnOK()
{
    // After a failed save the dialog stays open with the edits intact.
    if (const Result<> saved = SaveBookmarkModel(m_bars))
        EndDialog(IDOK);
    else
        ShowError(this, saved.error());
}

void CBookMarkSetCur::OnContentGroupChanged()
{
    m_pages.clear();
    m_offered.DeleteAllItems();
    // Entry 0 is the user's own pages, so the menus are shifted by one: entry 1 shows
    // m_topMenus[0].
    const int group = m_groups.GetCurSel();
    OfferPages(group > 0 ? m_topMenus.at(group - 1).children : ListPagesOfFolder(GetConfig().GetUserPageFolder()),
               TVI_ROOT);
    UpdateButtons();
}

void CBookMarkSetCur::OnAdd()
{
    // Folders are not in m_pages, so a double click on one adds nothing.
    const auto page = m_pages.find(m_offered.GetSelectedItem());
    if (page == m_pages.end())
        return;
    const Place target = FindTarget();
    const auto isTaken = [&](cstr name) { return IsBookmarkNameTaken(*target.siblings, name, false); };
    Insert(target, {MakeUniqueBookmarkName(page->second.name, isTaken), page->second.url});
}

void CBookMarkSetCur::OnMove(UINT id)
{
    // A copy, because FillSelectedTree clears the map that GetSelection points into. The exchange
    // stores the new index and returns the old one: moving index 2 up gives from = 2 and
    // place.index = 1. UpdateButtons enables a direction only where a neighbour exists, so the
    // selection is not null and both indices are valid.
    Place place = *GetSelection();
    const int from = std::exchange(place.index, place.index + (id == IDC_MOVE_UP ? -1 : 1));
    std::swap(place.siblings->at(from), place.Get());
    FillSelectedTree(place);
}

void CBookMarkSetCur::OnEndLabelEdit(NMTREEVIEW* edit, LRESULT* accepted)
{
    // FALSE: the tree does not take over the typed name by itself, because it is filled again after a change
    *accepted = FALSE;
    const auto found = m_places.find(edit->hItem);
    // No text means that the editing was cancelled.
    if (!edit->text || found == m_places.end())
        return;
    const Place place = found->second;
    CBookmark& edited = place.Get();
    const CString typed = Trimmed(*edit->text), name = edited.IsFolder() ? typed : AsBookmarkName(typed);
    if (name == edited.name)
        return;
    const bool isTaken = IsBookmarkNameTaken(*place.siblings, name, edited.IsFolder(), &edited);
    if (isTaken)
        ShowMessageBoxById(this, IDS_BOOKMARK_NAME_TAKEN);
    // A taken name has had its message already, so the second check is skipped for it. The call is
    // posted because the tree is still ending the current edit, and it captures copies since the
    // notification's data is gone by then.
    if (isTaken || !CheckBookmarkName(this, name)) {
        // opens the name for editing again, with the text that was refused
        PostCall(m_hWnd, [this, item = edit->hItem, typed] {
            if (CEdit* editor = m_chosen.EditLabel(item))
                editor->SetWindowText(typed);
        });
        return;
    }
    edited.name = name;
    FillSelectedTree(place);
}

void CBookMarkSetCur::OnDelete()
{
    if (!m_removals.Begin())
        return;
    Place place = *GetSelection();
    place.siblings->erase(place.siblings->begin() + place.index);
    // Selects the follower, or the new last one: removing index 2 of 3 gives min(2, 1) = 1.
    // Removing the only child gives -1, by which ShowChildren knows to select the parent folder.
    // The cast comes before the subtraction, as an unsigned 0 - 1 would wrap around.
    place.index = std::min(place.index, static_cast<int>(place.siblings->size()) - 1);
    FillSelectedTree(place);
}

void CBookMarkSetCur::OnNewFolder()
{
    CBookMarkAdd dialog(this, IDS_NEW_FOLDER, IDS_FOLDER_PROMPT);
    if (dialog.DoModal() != IDOK)
        return;
    const Place target = FindTarget();
    // target.level is the level that the new folder itself would get, so a folder at the deepest
    // permitted level is still accepted.
    if (target.level > CBookmark::MAX_FOLDER_LEVEL)
        ShowMessageBoxById(this, IDS_FOLDERS_TOO_DEEP);
    else if (IsBookmarkNameTaken(*target.siblings, dialog.GetName(), true))
        ShowMessageBoxById(this, IDS_BOOKMARK_NAME_TAKEN);
    else
        Insert(target, {dialog.GetName()});
}

void CBookMarkSetCur::UpdateButtons()
{
    const Place* place = GetSelection();
    EnableDlgItem(IDC_ADD, m_pages.contains(m_offered.GetSelectedItem()));
    EnableDlgItem(IDC_MOVE_UP, place && place->index > 0);
    EnableDlgItem(IDC_MOVE_DOWN, place && place->index + 1 < std::ssize(*place->siblings));
    EnableDlgItem(IDC_RENAME, place);
    EnableDlgItem(IDC_DELETE, place);
}

// Adds the pages to the tree below `parent`. Folders without pages are left out.
void CBookMarkSetCur::OfferPages(const std::vector<MenuEntry>& entries, HTREEITEM parent)
{
    for (const MenuEntry& entry : entries) {
        const HTREEITEM item = m_offered.InsertItem(entry.text, parent);
        // The children go first, so that the test below sees which of them remained. A folder that
        // holds only empty folders thus disappears too. An entry with an address of its own is
        // kept in any case.
        OfferPages(entry.children, item);
        if (!entry.url.empty())
            m_pages[item] = {AsBookmarkName(entry.text),
                             IsUrlText(entry.url) ? entry.url : CString("page://" + entry.url)};
        else if (!m_offered.ItemHasChildren(item))
            m_offered.DeleteItem(item);
    }
}

void CBookMarkSetCur::FillSelectedTree(const Place& selected)
{
    // `selected` must not refer into m_places, which is emptied before it is used. The old item
    // handles have to go as well, since the tree may give them out again.
    m_chosen.DeleteAllItems();
    m_places.clear();
    ShowChildren(m_bar.children, TVI_ROOT, 1, selected);
    UpdateButtons();
}

void CBookMarkSetCur::ShowChildren(std::vector<CBookmark>& children, HTREEITEM parent, int level, const Place& selected)
{
    for (int index = 0; index < std::ssize(children); ++index) {
        CBookmark& child = children[index];
        const HTREEITEM item = m_chosen.InsertItem(child.name, parent);
        m_chosen.SetItemIcon(item, child.IsFolder() ? IDI_FOLDER : IDI_BOOKMARK);
        m_places[item] = {&children, index, level};
        ShowChildren(child.children, item, level + 1, selected);
        // Expanding works only once the item has children, so it follows the recursion.
        m_chosen.Expand(item, TVE_EXPAND);
        // Vectors are compared by address, which identifies the folder. With index -1 no child can
        // match, and the folder that owns the emptied vector is selected instead. The bar itself
        // has no item, so emptying it selects nothing.
        const bool isEmptied = &child.children == selected.siblings && selected.index < 0;
        if (isEmptied || (&children == selected.siblings && index == selected.index)) {
            m_chosen.SelectItem(item);
            m_chosen.EnsureVisible(item);
        }
    }
}

const CBookMarkSetCur::Place* CBookMarkSetCur::GetSelection() const
{
    const auto found = m_places.find(m_chosen.GetSelectedItem());
    return found == m_places.end() ? nullptr : &found->second;
}

// Returns where a new bookmark goes: into the selected folder, else behind the selected bookmark, else to the end.
CBookMarkSetCur::Place CBookMarkSetCur::FindTarget()
{
    const Place* place = GetSelection();
    if (!place)
        return {&m_bar.children, static_cast<int>(m_bar.children.size())};
    // A folder at level 1 with 4 children gives index 4 at level 2. A bookmark at index 2 gives
    // index 3 among the same siblings and at the same level.
    if (CBookmark& selected = place->Get(); selected.IsFolder())
        return {&selected.children, static_cast<int>(selected.children.size()), place->level + 1};
    return {place->siblings, place->index + 1, place->level};
}

void CBookMarkSetCur::Insert(const Place& target, CBookmark bookmark)
{
    if (target.siblings->size() >= CBookmark::MAX_CHILDREN) {
        ShowMessageBoxById(this, IDS_TOO_MANY_BOOKMARKS);
        return;
    }
    // The index now belongs to the new bookmark, so passing the target on selects it. The vector
    // itself stays where it is even if its elements move.
    target.siblings->insert(target.siblings->begin() + target.index, std::move(bookmark));
    FillSelectedTree(target);
}

bool EditBookmarkBar(CWnd* owner, int bar, const std::vector<MenuEntry>& topMenus)
{
    BookmarkModel bars = LoadBookmarkModel();
    // The range check must come first, because the constructor would throw for a bad index. The
    // result is true only after the edited bars were saved.
    return bar >= 0 && bar < std::ssize(bars)
           && CBookMarkSetCur(owner, std::move(bars), bar, topMenus).DoModal() == IDOK;
}
