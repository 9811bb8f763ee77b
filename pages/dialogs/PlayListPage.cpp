/*
 * Lets the user fill a play list by moving pages from a tree of offered pages into an ordered list
 * box. m_list.items holds the result, and the rows of m_chosen mirror it, so a row number serves
 * directly as an index into the items. m_offered maps tree items to the pages they stand for;
 * folders and the placeholder text have no entry there. Changes to the items end in ShowChosen,
 * which rebuilds the rows and lets UpdateButtons block commands that would run out of range.
 */
#include "pages/dialogs/PlayListPage.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/utility/FileUtil.h"
#include "pages/dialogs/FolderPages.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_PLAY_LIST = 215;
constexpr UINT IDS_FIRST_SOURCE = 47390;   // 自定頁面, 我的最愛, 大盤, 報價, 個股
constexpr UINT IDS_NO_SAVED_PAGE = 21718;  // 沒有其他已儲存的頁面
constexpr UINT IDS_NO_PAGE = 21724;        // 沒有其他頁面
constexpr UINT IDS_EMPTY_NAME = 63511;     // 名稱不能為空白
constexpr UINT IDS_BAD_NAME = 35071;       // 檔案名稱格式不正確
constexpr UINT IDS_NAME_TAKEN = 35079;     // 你輸入的檔案名稱已經存在
constexpr UINT IDS_NO_PAGES = 35084;       // 請加入要自動輪播的頁面
constexpr int IDC_ADD = 1101, IDC_REMOVE = 1102, IDC_MOVE_UP = 1103, IDC_MOVE_DOWN = 1104;
constexpr int IDC_SECONDS = 1121, IDC_NAME = 1122, IDC_SPIN = 26109;
constexpr int IDC_TREE = 26089, IDC_CHOSEN = 26090, IDC_SOURCES = 26139;
constexpr int leastSeconds = 5, mostSeconds = 120;

// A value is both the row in m_sources and the offset from IDS_FIRST_SOURCE, so the enum, the rows
// and the five consecutive strings must keep the same order.
enum Source { ownPages, favorites, firstMenu, sourceCount = firstMenu + 3 };

}  // namespace

bool CheckPlayListName(CWnd& owner, cstr name, const std::vector<CPlayList>& others)
{
    const bool isPlain = IsValidFileName(name) && name.find_first_of(". ") == CString::npos;
    const bool isTaken = std::ranges::find(others, name, &CPlayList::name) != others.end();
    if (isPlain && !isTaken)
        return true;
    // The order of the tests picks the message: a name that is both malformed and taken is
    // reported as malformed.
    ShowMessageBoxById(&owner, name.empty() ? IDS_EMPTY_NAME : isPlain ? IDS_NAME_TAKEN : IDS_BAD_NAME);
    return false;
}

const MessageMap CSubAutoDlg::s_messages{&CPropertyPage::s_messages,
                                         {
                                             {ControlEvent{CBN_SELCHANGE, IDC_SOURCES}, &CSubAutoDlg::FillTree},
                                             {Command{IDC_ADD}, &CSubAutoDlg::OnAdd},
                                             {Notification{NM_DBLCLK, IDC_TREE}, &CSubAutoDlg::OnAdd},
                                             {Command{IDC_REMOVE}, &CSubAutoDlg::OnRemove},
                                             {Command{IDC_MOVE_UP, IDC_MOVE_DOWN}, &CSubAutoDlg::OnMove},
                                             {Notification{TVN_SELCHANGED, IDC_TREE}, &CSubAutoDlg::UpdateButtons},
                                             {ControlEvent{LBN_SELCHANGE, IDC_CHOSEN}, &CSubAutoDlg::UpdateButtons},
                                         }};

// The initializers read m_list, not the moved-from `list`, so m_list must stay declared before
// m_isNew and m_seconds. The time shown is that of the last item, or 5 seconds for an empty list.
CSubAutoDlg::CSubAutoDlg(CPlayList list, const std::vector<CPlayList>& others, const std::vector<MenuEntry>& topMenus)
    : CPropertyPage(IDD_PLAY_LIST)
    , m_list(std::move(list))
    , m_isNew(m_list.name.empty())
    , m_others(others)
    , m_topMenus(topMenus)
    , m_seconds(m_list.items.empty() ? leastSeconds : m_list.items.back().seconds)
{
}

BOOL CSubAutoDlg::OnInitDialog()
{
    CPropertyPage::OnInitDialog();
    GetDlgItemAs<CSpinButtonCtrl>(IDC_SPIN)->SetRange(leastSeconds, mostSeconds);
    EnableDlgItem(IDC_NAME, m_isNew);
    for (int source = 0; source < sourceCount; ++source)
        m_sources.AddString(LoadString(IDS_FIRST_SOURCE + source));
    // GetSource reads this selection, so it must be set before FillTree. Selecting by code sends
    // no CBN_SELCHANGE, hence the direct call.
    m_sources.SetCurSel(ownPages);
    FillTree();
    ShowChosen(static_cast<int>(m_list.items.size()) - 1);
    return TRUE;
}

void CSubAutoDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_SOURCES, m_sources);
    DDX_Control(exchange, IDC_TREE, m_tree);
    DDX_Control(exchange, IDC_CHOSEN, m_chosen);
    DDX_Text(exchange, IDC_NAME, m_list.name);
    DDX_Text(exchange, IDC_SECONDS, m_seconds);
    DDV_MinMaxInt(exchange, m_seconds, leastSeconds, mostSeconds);
}

BOOL CSubAutoDlg::OnApply()
{
    if (m_isNew && !CheckPlayListName(*this, m_list.name, m_others))
        return FALSE;
    if (m_list.items.empty())
        ShowMessageBoxById(this, IDS_NO_PAGES);
    // The list has one time for all its pages: items with 5, 10 and 20 seconds open as 20 and are
    // all stored with 20.
    for (CPlayItem& item : m_list.items)
        item.seconds = m_seconds;
    return !m_list.items.empty();
}

void CSubAutoDlg::FillTree()
{
    // The keys are handles of tree items, so they must go together with the items that are deleted
    // next.
    m_offered.clear();
    m_tree.DeleteAllItems();
    AddToTree(GetSource(), TVI_ROOT);
    if (m_offered.empty())
        m_tree.InsertItem(LoadString(m_sources.GetCurSel() == ownPages ? IDS_NO_SAVED_PAGE : IDS_NO_PAGE));
    m_tree.SelectItem(m_tree.GetRootItem());
    UpdateButtons();
}

void CSubAutoDlg::OnAdd()
{
    HTREEITEM item = m_tree.GetSelectedItem();
    // Double-clicks get here even while the Add button is disabled. For a folder or the
    // placeholder, extract returns an empty node and nothing happens.
    const auto offered = m_offered.extract(item);
    if (!offered)
        return;
    // The page goes below the selected row, or to the end when none is selected: with four rows
    // and row 1 selected it is inserted at 2.
    const int place = m_chosen.GetCurSel() < 0 ? m_chosen.GetCount() : m_chosen.GetCurSel() + 1;
    m_list.items.insert(m_list.items.begin() + place, offered.mapped());
    while (item != TVI_ROOT && !m_tree.ItemHasChildren(item))
        m_tree.DeleteItem(std::exchange(item, m_tree.GetParentItem(item)));
    ShowChosen(place);
}

void CSubAutoDlg::OnRemove()
{
    if (!m_removals.Begin())
        return;
    const int index = m_chosen.GetCurSel();
    m_list.items.erase(m_list.items.begin() + index);
    // Keeps the selection at the same place: removing row 2 of three selects row 1, and removing
    // the only row gives -1, which selects nothing.
    ShowChosen(std::min(index, static_cast<int>(m_list.items.size()) - 1));
    // The removed page may belong to the source on display, so the tree is built anew to offer it
    // again.
    FillTree();
}

void CSubAutoDlg::OnMove(UINT id)
{
    // Both buttons share this handler, so the id decides the direction. UpdateButtons disables the
    // one that would leave the list.
    const int from = m_chosen.GetCurSel(), to = from + (id == IDC_MOVE_UP ? -1 : 1);
    std::swap(m_list.items.at(from), m_list.items.at(to));
    ShowChosen(to);
}

void CSubAutoDlg::UpdateButtons()
{
    const int index = m_chosen.GetCurSel();
    EnableDlgItem(IDC_ADD, m_offered.contains(m_tree.GetSelectedItem()));
    EnableDlgItem(IDC_REMOVE, index >= 0);
    EnableDlgItem(IDC_MOVE_UP, index > 0);
    EnableDlgItem(IDC_MOVE_DOWN, index >= 0 && index + 1 < m_chosen.GetCount());
}

// Returns the pages that the user can choose from: his own, his favourites or those of a menu, as he has set in
// m_sources.
std::vector<MenuEntry> CSubAutoDlg::GetSource() const
{
    const int source = m_sources.GetCurSel();
    if (source == ownPages)
        return ListPagesOfFolder(GetConfig().GetUserPageFolder());
    if (source == favorites)
        return ListPagesOfFolder(GetConfig().GetFavoriteFolder());
    const auto named = std::ranges::find(m_topMenus, LoadString(IDS_FIRST_SOURCE + source), &MenuEntry::text);
    if (named != m_topMenus.end())
        return named->children;
    // When no menu has the text of the source, its position counts: source 4 takes m_topMenus[2],
    // or nothing if there are fewer than three menus.
    return source - firstMenu < std::ssize(m_topMenus) ? m_topMenus[source - firstMenu].children
                                                       : std::vector<MenuEntry>();
}

// Adds the pages to the tree below `parent`. Pages that are chosen already are left out, and so are folders without
// pages.
void CSubAutoDlg::AddToTree(const std::vector<MenuEntry>& entries, HTREEITEM parent)
{
    for (const MenuEntry& entry : entries) {
        const HTREEITEM item = m_tree.InsertItem(entry.text, parent);
        // The children come first, because whether any of them stayed decides below if a folder is
        // kept. A page that is chosen already also stays, as a mere folder, while it has children
        // on offer.
        AddToTree(entry.children, item);
        if (!entry.url.empty() && std::ranges::find(m_list.items, entry.url, &CPlayItem::url) == m_list.items.end())
            m_offered[item] = {entry.text, entry.url};
        else if (!m_tree.ItemHasChildren(item))
            m_tree.DeleteItem(item);
    }
}

void CSubAutoDlg::ShowChosen(int selected)
{
    m_chosen.ResetContent();
    for (const CPlayItem& item : m_list.items)
        m_chosen.AddString(item.name);
    m_chosen.SetCurSel(selected);
    UpdateButtons();
}
