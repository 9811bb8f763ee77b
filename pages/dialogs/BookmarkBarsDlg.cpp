// Dialogs that make, rename, order and delete bookmark bars, and one that adds a page to a bar.
#include "modules/common/Messages.h"
#include "pages/config/Bookmarks.h"
#include "pages/dialogs/BookmarkDialogs.h"
#include "pages/dialogs/BookmarkNameDlg.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/TreeCtrl.h"

namespace {

constexpr UINT IDD_ORDER = 25346, IDD_ADD_PAGE = 25359;
constexpr UINT IDS_NEW_BAR = 62931;     // 新增書籤工具列
constexpr UINT IDS_RENAME_BAR = 62935;  // 更改書籤工具列名稱
constexpr UINT IDS_BAR_PROMPT = 62938;  // 請輸入工具列名稱:
constexpr UINT IDI_FOLDER = 25358;
constexpr int IDC_UP = 1101, IDC_DOWN = 1102, IDC_BARS = 26089, IDC_NAME = 1121, IDC_FOLDERS = 26180;

// Reports a failure to the user itself, so callers only need the result to decide whether to close
// or what to return.
bool Save(CWnd* owner, const BookmarkModel& bars)
{
    const Result<> saved = SaveBookmarkModel(bars);
    if (!saved)
        ShowError(owner, saved.error());
    return saved.has_value();
}

// std::ssize is signed, so the comparison with the signed index needs no cast. Callers use this
// before they index the model.
bool Has(const BookmarkModel& bars, int bar)
{
    return bar >= 0 && bar < std::ssize(bars);
}

// Lets the user change the order of the bars. It works on its own copy, loaded when the dialog
// object is made, and writes it on OK. Rows and elements of m_bars share their index, so every
// swap has to be made in both.
class CBookMarkSetSequ : public CDialog {
public:
    CBookMarkSetSequ(CWnd* owner, int selected)
        : CDialog(IDD_ORDER, owner)
        , m_selected(selected)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_BARS, m_list); }
    void OnOK() override;

    void OnMove(UINT id);
    void UpdateButtons();

    BookmarkModel m_bars = LoadBookmarkModel();
    const int m_selected;
    CListBox m_list;
};

const MessageMap CBookMarkSetSequ::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_UP, IDC_DOWN}, &CBookMarkSetSequ::OnMove},
        {ControlEvent{LBN_SELCHANGE, IDC_BARS}, &CBookMarkSetSequ::UpdateButtons},
    }};

BOOL CBookMarkSetSequ::OnInitDialog()
{
    CDialog::OnInitDialog();
    for (const CBookmark& bar : m_bars)
        m_list.AddString(bar.name);
    m_list.SetCurSel(m_selected);
    UpdateButtons();
    return TRUE;
}

void CBookMarkSetSequ::OnOK()
{
    // The dialog stays open when saving fails, so the new order is not lost.
    if (Save(this, m_bars))
        EndDialog(IDOK);
}

void CBookMarkSetSequ::OnMove(UINT id)
{
    // Moving row 2 up gives from = 2 and to = 1. UpdateButtons disables a direction that would
    // leave the list, for which at would throw.
    const int from = m_list.GetCurSel(), to = from + (id == IDC_UP ? -1 : 1);
    std::swap(m_bars.at(from), m_bars.at(to));
    // Only the two swapped rows change, so their texts are replaced instead of filling the list
    // again. Setting the selection by code sends no LBN_SELCHANGE, hence the explicit update of
    // the buttons.
    for (const int index : {from, to})
        m_list.SetText(index, m_bars[index].name);
    m_list.SetCurSel(to);
    UpdateButtons();
}

void CBookMarkSetSequ::UpdateButtons()
{
    const int index = m_list.GetCurSel();
    EnableDlgItem(IDC_UP, index > 0);
    EnableDlgItem(IDC_DOWN, index >= 0 && index + 1 < m_list.GetCount());
}

// Adds one page to a bar or to one of its folders. The tree shows folders only, and m_folders
// leads from its items to the elements of m_bars, so that OnOK can append straight to the chosen
// one. As m_bar refers into m_bars, m_bars must be declared before it.
class CBookMarkAddPageDlg : public CDialog {
public:
    CBookMarkAddPageDlg(CWnd* owner, BookmarkModel bars, int bar, cstr title, cstr url)
        : CDialog(IDD_ADD_PAGE, owner)
        , m_bars(std::move(bars))
        , m_bar(m_bars.at(bar))
        , m_title(AsBookmarkName(title))
        , m_url(url)
    {
    }

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_FOLDERS, m_tree); }
    void OnOK() override;

    void AddFolder(CBookmark& folder, HTREEITEM parent);
    UINT FindObstacle(cstr name, const CBookmark& folder) const;

    BookmarkModel m_bars;
    CBookmark& m_bar;
    const CString m_title, m_url;
    CTreeCtrl m_tree;
    std::map<HTREEITEM, CBookmark*> m_folders;
};

BOOL CBookMarkAddPageDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    // The suggestion is checked against the bar and not against a single folder, just as
    // FindObstacle does later. It therefore does not depend on which folder the user selects.
    SetDlgItemText(IDC_NAME, MakeUniqueBookmarkName(m_title, [&](cstr name) { return m_bar.HasBookmark(name); }));
    AddFolder(m_bar, TVI_ROOT);
    // The root item is the bar itself, so without another choice the page goes to its top level.
    m_tree.SelectItem(m_tree.GetRootItem());
    GotoDlgCtrl(GetDlgItem(IDC_NAME));
    return FALSE;
}

void CBookMarkAddPageDlg::OnOK()
{
    const CString name = AsBookmarkName(Trimmed(GetDlgItemText(IDC_NAME)));
    const auto selected = m_folders.find(m_tree.GetSelectedItem());
    // Without a selected item the bar serves as the folder.
    CBookmark& folder = selected == m_folders.end() ? m_bar : *selected->second;
    if (!CheckBookmarkName(this, name))
        return GotoDlgCtrl(GetDlgItem(IDC_NAME));
    // The obstacle is the ID of the message to show; 0 means that nothing stands in the way.
    if (const UINT obstacle = FindObstacle(name, folder)) {
        ShowMessageBoxById(this, obstacle);
        return;
    }
    // The page has to be in the model before saving, since the whole model is written. If that
    // fails it is taken out again, or the next attempt would find its own name taken.
    folder.children.push_back({name, m_url});
    if (Save(this, m_bars))
        EndDialog(IDOK);
    else
        folder.children.pop_back();
}

void CBookMarkAddPageDlg::AddFolder(CBookmark& folder, HTREEITEM parent)
{
    const HTREEITEM item = m_tree.InsertItem(folder.name, parent);
    m_tree.SetItemIcon(item, IDI_FOLDER);
    m_folders[item] = &folder;
    // The loop needs a reference, because the address of the child is stored in m_folders; the
    // address of a copy would be useless after the step.
    for (CBookmark& child : folder.children) {
        if (child.IsFolder())
            AddFolder(child, item);
    }
    m_tree.Expand(item, TVE_EXPAND);
}

UINT CBookMarkAddPageDlg::FindObstacle(cstr name, const CBookmark& folder) const
{
    // A full folder is reported first, even if the name is taken too.
    if (folder.children.size() >= CBookmark::MAX_CHILDREN)
        return IDS_TOO_MANY_BOOKMARKS;
    return m_bar.HasBookmark(name) ? IDS_BOOKMARK_NAME_TAKEN : 0;
}

}  // namespace

std::optional<int> AddBookmarkBar(CWnd* owner)
{
    CBookMarkAdd dialog(owner, IDS_NEW_BAR, IDS_BAR_PROMPT);
    if (dialog.DoModal() != IDOK)
        return std::nullopt;
    // The model is loaded after the dialog has closed, so it includes what was saved in the
    // meantime.
    BookmarkModel bars = LoadBookmarkModel();
    const bool isFull = bars.size() >= CBookmark::MAX_BARS;
    if (isFull || IsBookmarkNameTaken(bars, dialog.GetName(), true)) {
        ShowMessageBoxById(owner, isFull ? IDS_TOO_MANY_BARS : IDS_BOOKMARK_NAME_TAKEN);
        return std::nullopt;
    }
    bars.push_back({dialog.GetName()});
    // The new bar is the last one: with 3 bars before, the result is 3. Cancelling, a full model,
    // a taken name and a failed save all give no index.
    return Save(owner, bars) ? std::optional(static_cast<int>(bars.size()) - 1) : std::nullopt;
}

bool RenameBookmarkBar(CWnd* owner, int bar)
{
    BookmarkModel bars = LoadBookmarkModel();
    if (!Has(bars, bar))
        return false;
    CBookMarkAdd dialog(owner, IDS_RENAME_BAR, IDS_BAR_PROMPT, bars[bar].name);
    // A name that differs only in case counts as unchanged and is not saved. This also keeps the
    // bar's own name from being reported as taken below.
    if (dialog.DoModal() != IDOK || EqualsNoCase(dialog.GetName(), bars[bar].name))
        return false;
    if (IsBookmarkNameTaken(bars, dialog.GetName(), true)) {
        ShowMessageBoxById(owner, IDS_BOOKMARK_NAME_TAKEN);
        return false;
    }
    bars[bar].name = dialog.GetName();
    return Save(owner, bars);
}

bool DeleteBookmarkBar(CWnd* owner, int bar)
{
    BookmarkModel bars = LoadBookmarkModel();
    if (!Has(bars, bar))
        return false;
    // The folders and bookmarks of the bar go with it. The user is not asked here, so a
    // confirmation is up to the caller.
    bars.erase(bars.begin() + bar);
    return Save(owner, bars);
}

bool ArrangeBookmarkBars(CWnd* owner, int selected)
{
    // `selected` is just the row marked at the start. The result is true after a successful save,
    // even if the order is the same as before.
    return CBookMarkSetSequ(owner, selected).DoModal() == IDOK;
}

bool AddPageToBookmarks(CWnd* owner, int bar, cstr title, cstr url)
{
    BookmarkModel bars = LoadBookmarkModel();
    // Has reads the model before it is moved into the dialog; && guarantees this order. A bar that
    // does not exist gives false without a message.
    return Has(bars, bar) && CBookMarkAddPageDlg(owner, std::move(bars), bar, title, url).DoModal() == IDOK;
}
