/*
 * Runs a file dialog around a CVELFolderListCtrl, which does the browsing and the file operations.
 * The list reports selection and folder changes by LVN_ITEMCHANGED, and the name field reports
 * typing; both end in UpdateControls, which derives the buttons, the OK text and the caption from
 * the current state. OK first tries to open a selected folder, and otherwise takes the file from
 * the name field or the selection and passes it to Accept. The choice between one column and
 * several is kept in the user settings, apart from the single dialog.
 */
#include "pages/dialogs/FolderDlg.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "platform/controls/Edit.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDS_CONFIRM_REPLACE = 35072;  // %s已經存在。你要取代它嗎？
constexpr UINT IDS_OPEN = 43700;             // 開啟(&O)
constexpr UINT IDM_DISPLAY = 11;
constexpr UINT ID_COLUMNS = 10000, ID_ONE_COLUMN = 10001;

bool ShowsOneColumn()
{
    return GetUserReg().Load("Settings", "DisplayStyle", 0) == 1;
}

}  // namespace

void ChooseListDisplay(const CWnd& button, CListCtrl& list)
{
    CMenu menu = CMenu::LoadPopup(IDM_DISPLAY);
    menu.CheckMenuRadioItem(ID_COLUMNS, ID_ONE_COLUMN, ShowsOneColumn() ? ID_ONE_COLUMN : ID_COLUMNS);
    const CRect place = button.GetWindowRect();
    // Returns 0 when the menu is closed without a choice, and the setting then stays as it is.
    if (const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD, place.left, place.bottom, button.GetParent())) {
        // Saved before the list is updated, because ApplyListDisplay reads the setting back.
        GetUserReg().Save("Settings", "DisplayStyle", chosen == ID_ONE_COLUMN);
        ApplyListDisplay(list);
    }
}

void ApplyListDisplay(CListCtrl& list)
{
    list.SetView(ShowsOneColumn() ? LVS_LIST : LVS_SMALLICON);
}

// The first entry covers the ids 1101 to 1104, so OnTool also gets delete and new folder.
const MessageMap CFolderDlg::s_messages{&CXTResizeDialog::s_messages,
                                        {
                                            {Command{IDC_UP, IDC_RENAME}, &CFolderDlg::OnTool},
                                            {Notification{LVN_ITEMCHANGED, IDC_LIST}, &CFolderDlg::OnSelectionChanged},
                                            {Notification{NM_DBLCLK, IDC_LIST}, &CFolderDlg::OnItemOpened},
                                            {ControlEvent{EN_CHANGE, IDC_NAME}, &CFolderDlg::OnNameTyped},
                                        }};

CFolderDlg::CFolderDlg(Setup setup, CWnd* owner)
    : CFolderDlg(std::move(setup), owner, std::make_unique<CVELFolderListCtrl>())
{
}

// The base class reads setup.templateId before setup is moved into m_setup, since bases are
// initialized first.
CFolderDlg::CFolderDlg(Setup setup, CWnd* owner, std::unique_ptr<CVELFolderListCtrl> list)
    : CXTResizeDialog(setup.templateId, owner)
    , m_list(std::move(list))
    , m_setup(std::move(setup))
{
}

std::optional<Path> CFolderDlg::Ask()
{
    // m_file stays empty when NeedsFile returns false, so OK then gives an empty path, not
    // nullopt.
    return DoModal() == IDOK ? std::optional(m_file) : std::nullopt;
}

BOOL CFolderDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    // Kept because UpdateControls replaces both texts and has to be able to put them back.
    m_caption = GetWindowText();
    m_okText = GetDlgItemText(IDOK);
    if (m_setup.descriptionId != 0)
        SetDlgItemText(m_setup.descriptionId, LoadString(m_setup.descriptionTextId));
    SetAnchors();
    LoadPlacement(fmt::format("FolderDlg{}", m_setup.templateId));
    if (m_setup.displayButton != 0)
        ApplyListDisplay(*m_list);
    m_list->Show(m_setup.root, m_setup.lastFolder ? *m_setup.lastFolder : Path(), m_setup.extension);
    SetDlgItemText(IDC_NAME, m_setup.proposedName);
    UpdateControls();
    GotoDlgCtrl(GetDlgItem(IDC_NAME) ? GetDlgItem(IDC_NAME) : m_list.get());
    return FALSE;
}

void CFolderDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_LIST, *m_list);
}

void CFolderDlg::OnOK()
{
    if (m_list->EnterSelection())
        return;
    if (NeedsFile()) {
        const FolderEntry* selected = m_list->GetSelection();
        const std::optional<Path> file = GetDlgItem(IDC_NAME) ? GetNamedFile()
                                         : selected           ? std::optional(selected->path)
                                                              : std::nullopt;
        if (!file || !Accept(*file))
            return;
        m_file = *file;
    }
    EndWithOK();
}

void CFolderDlg::EndWithOK()
{
    // Not reached on Cancel, which leaves the caller's folder unchanged.
    if (m_setup.lastFolder)
        *m_setup.lastFolder = m_list->GetFolder();
    EndDialog(IDOK);
}

BOOL CFolderDlg::OnCommand(WPARAM wParam, LPARAM lParam)
{
    // The button's id comes from Setup, so it cannot stand in the static message map. A click has
    // notification code 0 in the high word, so wParam equals the bare id.
    if (wParam != m_setup.displayButton)
        return CXTResizeDialog::OnCommand(wParam, lParam);
    ChooseListDisplay(*GetDlgItem(m_setup.displayButton), *m_list);
    return TRUE;
}

void CFolderDlg::OnTool(UINT id)
{
    switch (id) {
    case IDC_UP: return m_list->MoveUp();
    case IDC_DELETE: return m_list->DeleteSelection();
    case IDC_NEW_FOLDER: return m_list->NewFolder();
    default: return m_list->RenameSelection();
    }
}

void CFolderDlg::OnSelectionChanged()
{
    // A selected folder leaves the name field alone, so a typed name survives browsing.
    if (const FolderEntry* selected = m_list->GetSelection(); selected && !selected->isFolder)
        SetDlgItemText(IDC_NAME, selected->name);
    UpdateControls();
}

// Deselects the selected folder when the user types the name of a new file: OK would otherwise open the folder.
void CFolderDlg::OnNameTyped()
{
    if (const FolderEntry* selected = m_list->GetSelection(); selected && selected->isFolder)
        m_list->SetItemState(-1, 0, LVIS_SELECTED);
    UpdateControls();
}

void CFolderDlg::OnItemOpened()
{
    const bool isOnItem = m_list->GetSelection() != nullptr;  // false when the double click hit no item
    // Without a name field, a double click on a file acts as OK; with one, it only selects the
    // file, whose name is then in the field.
    if (isOnItem && !m_list->EnterSelection() && NeedsFile() && !GetDlgItem(IDC_NAME))
        OnOK();
}

// Controls below the list move with the dialog's lower edge; the fields and the list grow with its width.
void CFolderDlg::SetAnchors()
{
    const CRect list = GetDlgItemRect(IDC_LIST);
    for (const HWND handle : GetChildren()) {
        const CWnd* control = FromHandle(handle);
        const int id = control->GetDlgCtrlID();
        // A control below the list gets 1 for top and bottom and so moves without growing; the
        // list gets 0 and 1, so its lower edge alone follows the dialog.
        const double down = control->GetRectInParent().top >= list.bottom ? 1 : 0;
        const bool atRight = id == IDOK || id == IDCANCEL || id == m_setup.displayButton;
        const bool stretches = id == IDC_LIST || id == IDC_NAME || id == m_setup.descriptionId;
        SetResize(control, {atRight ? 1.0 : 0.0, down}, {atRight || stretches ? 1.0 : 0.0, id == IDC_LIST ? 1 : down});
    }
}

void CFolderDlg::UpdateControls()
{
    const FolderEntry* selected = m_list->GetSelection();
    const bool entersFolder = selected && selected->isFolder && !PicksOnly();
    const bool hasFile = GetDlgItem(IDC_NAME) ? !Trimmed(GetDlgItemText(IDC_NAME)).empty() : selected != nullptr;
    EnableDlgItem(IDC_UP, m_list->CanMoveUp());
    EnableDlgItem(IDC_DELETE, selected && !PicksOnly());
    EnableDlgItem(IDC_NEW_FOLDER, !PicksOnly());
    EnableDlgItem(IDC_RENAME, selected && !PicksOnly());
    EnableDlgItem(IDOK, entersFolder || hasFile || !NeedsFile());
    SetDlgItemText(IDOK, entersFolder ? LoadString(IDS_OPEN) : m_okText);
    // In the subfolder "a" of the root, a dialog titled "Save" shows "Save - a".
    SetWindowText(m_list->CanMoveUp()
                      ? CString(m_caption + " - " + m_list->GetFolder().lexically_relative(m_setup.root).string())
                      : m_caption);
}

// Returns the file that the user has named. Refuses names with "." or ";": titles are cut at the first dot, and paths
// in page addresses at the first ";".
std::optional<Path> CFolderDlg::GetNamedFile()
{
    const CString name = Trimmed(GetDlgItemText(IDC_NAME));
    GotoDlgCtrl(GetDlgItem(IDC_NAME));
    // A name with a forbidden character is passed on as an empty one, so that IsValidName does the
    // refusing in both cases.
    if (!CCheckFileName::IsValidName(this, name.FindOneOf(".;") >= 0 ? CString() : name))
        return std::nullopt;
    const Path file = m_list->GetFolder() / (name + m_setup.extension).c_str();
    if (FileExists(file) && !AskUser(this, Format(LoadString(IDS_CONFIRM_REPLACE), name)))
        return std::nullopt;
    return file;
}
