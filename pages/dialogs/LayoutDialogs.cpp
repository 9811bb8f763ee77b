/*
 * Shows layouts as drawings in an icon list, to choose the layout of a new page or the file to
 * save one in. CPageNewDlg loads the layouts into m_layouts in its constructor and later adds one
 * list row for each, so a row number is also an index into m_layouts. OnOK keeps the picked row in
 * s_chosen, from which GetLayout answers after the dialog has closed.
 */
#include "app/settings/Config.h"
#include "pages/dialogs/FolderDlg.h"
#include "pages/dialogs/PageDialogs.h"
#include "platform/drawing/ImageList.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_NEW_PAGE = 201, IDD_SAVE_LAYOUT = 204;
constexpr UINT IDS_NEW_PAGE_HINT = 47700;  // 選擇你要的版式。
constexpr UINT firstLayoutName = 47302, lastLayoutName = 47329;
constexpr int IDC_HINT = 5951, IDC_LAYOUTS = 26089;
constexpr CSize previewSize{80, 56};

// A list that shows a drawing of each item's layout.
template <class List>
class CWithPreviews : public List {
public:
    // Must be set before the list draws its first item, because DrawItemPicture calls it without
    // asking whether it holds a function.
    std::function<Result<CLayout>(int index)> m_layoutOf;

private:
    void PreSubclassWindow() override
    {
        List::PreSubclassWindow();
        m_room.Create(previewSize.cx, previewSize.cy);
        this->SetImageList(&m_room, LVSIL_NORMAL);
        this->SetView(LVS_ICON);
    }
    void DrawItemPicture(CDC& dc, int index, const CRect& place) override
    {
        // An item whose layout can't be loaded falls back to the picture of the base list.
        if (const Result<CLayout> layout = m_layoutOf(index))
            layout->DrawPreview(&dc, place);
        else
            List::DrawItemPicture(dc, index, place);
    }

    CImageList m_room;  // empty pictures, which only reserve the room for the drawings of the layouts
};

class CPageNewDlg : public CXTResizeDialog {
public:
    explicit CPageNewDlg(CWnd* owner);

    // Refers into m_layouts, so the caller must copy the layout before the dialog is destroyed, as
    // AskLayout does.
    const CLayout& GetLayout() const { return m_layouts[s_chosen].second; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override { DDX_Control(exchange, IDC_LAYOUTS, m_list); }
    void OnOK() override;
    void OnSelectionChanged() { EnableDlgItem(IDOK, m_list.GetSelectedCount() > 0); }

    static inline int s_chosen = 0;  // the layout chosen last, selected when the dialog opens again
    std::vector<std::pair<CString, CLayout>> m_layouts;
    CWithPreviews<CListCtrl> m_list;
};

const MessageMap CPageNewDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {Notification{LVN_ITEMCHANGED, IDC_LAYOUTS}, &CPageNewDlg::OnSelectionChanged},
        {Notification{NM_DBLCLK, IDC_LAYOUTS}, &CPageNewDlg::OnOK},
    }};

CPageNewDlg::CPageNewDlg(CWnd* owner)
    : CXTResizeDialog(IDD_NEW_PAGE, owner)
{
    for (UINT id = firstLayoutName; id <= lastLayoutName; ++id) {
        // The string is a file name, whose part before the first dot becomes the label: 3_1.vels
        // is listed as 3_1. Layouts that fail to load are left out.
        const CString file = LoadString(id);
        if (const Result<CLayout> layout = LoadLayoutFromRcFile(file))
            m_layouts.emplace_back(file.substr(0, file.find('.')), *layout);
    }
    // The user's layouts come after the ones from the resources, so adding or deleting them
    // doesn't shift the indexes of those.
    for (const FolderEntry& own : ListFolder(GetConfig().GetUserLayoutFolder(), ".vels")) {
        if (const Result<CLayout> layout = LoadLayoutFile(own.path); layout && !own.isFolder)
            m_layouts.emplace_back(own.name, *layout);
    }
    // The function keeps a pointer to this dialog, which therefore must not be moved or copied.
    m_list.m_layoutOf = [this](int index) { return m_layouts[index].second; };
}

BOOL CPageNewDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetDlgItemText(IDC_HINT, LoadString(IDS_NEW_PAGE_HINT));
    SetResize(IDC_HINT, SZ_TOP_LEFT, SZ_TOP_RIGHT);
    SetResize(IDC_LAYOUTS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int id : {IDOK, IDCANCEL})
        SetResize(id, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    LoadPlacement("PageNewDlg");
    for (const auto& [name, layout] : m_layouts)
        m_list.InsertItem(m_list.GetItemCount(), name);
    // s_chosen may lie behind the end of the list, since the user can delete layouts.
    m_list.SelectItem(std::min(s_chosen, m_list.GetItemCount() - 1));
    GotoDlgCtrl(&m_list);
    // FALSE tells Windows to leave the focus on the list, where it was just put.
    return FALSE;
}

void CPageNewDlg::OnOK()
{
    // A double click on the empty part of the list also ends up here, with nothing selected.
    if (m_list.GetSelectedCount() == 0)
        return;
    s_chosen = m_list.GetNextItem(-1, LVNI_SELECTED);
    EndDialog(IDOK);
}

}  // namespace

std::optional<CLayout> AskLayout(CWnd* owner)
{
    CPageNewDlg dialog(owner);
    return dialog.DoModal() == IDOK ? std::optional(dialog.GetLayout()) : std::nullopt;
}

std::optional<Path> AskLayoutSavePath(CWnd* owner)
{
    auto list = std::make_unique<CWithPreviews<CVELFolderListCtrl>>();
    // The dialog takes over the list, but the object stays at its place on the heap, so the
    // captured reference remains valid.
    list->m_layoutOf = [&shown = *list](int index) { return LoadLayoutFile(shown.GetEntry(index)->path); };
    return CFolderDlg({.templateId = IDD_SAVE_LAYOUT, .root = GetConfig().GetUserLayoutFolder(), .extension = ".vels"},
                      owner, std::move(list))
        .Ask();
}
