/*
 * Shows the files and subfolders of one folder in a list control and carries out the user's file
 * operations on them. Fill is the one place that changes the folder shown: it reads the disk again
 * through ListFolder, keeps m_entries and the rows in the same order, and notifies the owner.
 * Operations change the disk first and then call Fill, so the list shows what is really there,
 * even after a failure. Pointers from GetEntry and GetSelection point into m_entries and hold only
 * until the next Fill.
 */
#include "pages/dialogs/FolderListCtrl.h"

#include "modules/common/Messages.h"
#include "modules/utility/FileUtil.h"
#include "pages/dialogs/MovedPages.h"
#include "pages/view/PageServices.h"

namespace fs = std::filesystem;

namespace {

constexpr UINT IDS_NAME_TAKEN = 35079;      // 你輸入的檔案名稱已經存在
constexpr UINT IDS_CONFIRM_DELETE = 47440;  // 是否確定刪除檔案
constexpr UINT IDS_NEW_FOLDER = 20220;      // 新資料夾
constexpr UINT IDS_FILE_FAILED = 20221;     // 無法完成檔案操作。
constexpr UINT IDI_FOLDER = 25358, IDI_PAGE = 6001;

// Renames the file or folder, and updates the bookmarks, links and open work-spaces that refer to it.
std::error_code Move(const Path& from, const Path& to)
{
    std::error_code failure;
    fs::rename(from, to, failure);
    if (failure)
        return failure;
    // Done only after the rename has succeeded, so no reference is pointed at a path that does not
    // exist.
    FollowMovedPages(from, to);
    if (const auto tell = GetPageServices().onPagesMoved)
        tell(from, to);
    return {};
}

}  // namespace

std::vector<FolderEntry> ListFolder(const Path& folder, cstr extension)
{
    std::vector<FolderEntry> entries;
    std::error_code ignored;
    // A folder that cannot be opened gives an empty list, not an exception.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, ignored)) {
        // Leaving links out also keeps callers that descend into each folder from running in a
        // circle.
        if (entry.is_directory(ignored) && !entry.is_symlink(ignored))
            entries.push_back({entry.path(), entry.path().filename().string(), true});
        else if (entry.is_regular_file(ignored) && EqualsNoCase(entry.path().extension().string(), extension))
            entries.push_back({entry.path(), entry.path().stem().string()});
    }
    std::ranges::sort(entries, [](const FolderEntry& a, const FolderEntry& b) {
        return a.isFolder != b.isFolder ? a.isFolder : CompareNoCase(a.name, b.name) < 0;
    });
    return entries;
}

const MessageMap CVELFolderListCtrl::s_messages{
    &CListCtrl::s_messages,
    {
        {WM_KEYDOWN, &CVELFolderListCtrl::OnKeyDown},
        {ReflectedNotification{LVN_ENDLABELEDIT}, &CVELFolderListCtrl::OnLabelEdited},
    }};

void CVELFolderListCtrl::Show(const Path& root, const Path& start, cstr extension)
{
    m_root = root;
    m_extension = extension;
    if (const Result<> made = MakeFolders(root); !made)
        ShowError(this, {IDS_FILE_FAILED, made.error().detail});
    std::error_code ignored;
    // An empty or deleted `start` is no directory and leads to `root` as well.
    Fill(fs::is_directory(start, ignored) && IsInsideFolder(start, root) ? start : root);
}

const FolderEntry* CVELFolderListCtrl::GetEntry(int index) const
{
    return index >= 0 && index < std::ssize(m_entries) ? &m_entries[index] : nullptr;
}

void CVELFolderListCtrl::MoveUp()
{
    if (CanMoveUp())
        Fill(m_folder.parent_path());
}

bool CVELFolderListCtrl::EnterSelection()
{
    const FolderEntry* entry = GetSelection();
    if (!entry || !entry->isFolder)
        return false;
    // Fill takes the path by value, as the entry it comes from is destroyed when m_entries is
    // replaced.
    Fill(entry->path);
    SetFocus();
    return true;
}

void CVELFolderListCtrl::DeleteSelection()
{
    const FolderEntry* entry = GetSelection();
    if (!entry || !AskUser(this, LoadString(IDS_CONFIRM_DELETE) + "\n\n" + entry->name))
        return;
    std::error_code failure;
    // Takes a folder with everything in it. Part of it may be gone even when a failure is
    // reported.
    fs::remove_all(entry->path, failure);
    Report(failure);
    Fill(m_folder);
}

void CVELFolderListCtrl::RenameSelection()
{
    if (GetSelection())
        EditLabel(GetNextItem(-1, LVNI_SELECTED));
}

void CVELFolderListCtrl::NewFolder()
{
    std::error_code failure;
    Path folder = m_folder / LoadString(IDS_NEW_FOLDER).c_str();
    for (int number = 2; fs::exists(folder, failure); ++number)
        folder = m_folder / fmt::format("{} ({})", LoadString(IDS_NEW_FOLDER), number);
    if (const Result<> made = MakeFolders(folder); !made)
        ShowError(this, {IDS_FILE_FAILED, made.error().detail});
    Fill(m_folder, folder);
    // Does nothing when the folder could not be made, as no row is selected then.
    RenameSelection();
}

void CVELFolderListCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const bool control = IsKeyDown(VK_CONTROL);
    if (key == VK_BACK) {
        MoveUp();
    } else if (key == VK_DELETE) {
        DeleteSelection();
    } else if (control && key == 'V') {
        Paste();
    } else if (control && (key == 'C' || key == 'X') && GetSelection()) {
        m_taken = GetSelection()->path;
        m_isCut = key == 'X';
    } else {
        CListCtrl::OnKeyDown(key, repeat, flags);
    }
}

void CVELFolderListCtrl::OnLabelEdited(NMLVDISPINFO* edit, LRESULT* accepted)
{
    // FALSE: the list does not take over the typed name by itself, because it is filled again after a change
    *accepted = FALSE;
    const FolderEntry* entry = GetEntry(edit->iItem);
    const CString name = Trimmed(edit->text.value_or(""));
    if (!entry || name.empty() || name == entry->name || !CCheckFileName::IsValidName(this, name))
        return;
    // Rows show files without their extension, so it is put back: "plan" becomes "plan.velp" when
    // the list shows .velp files.
    const Path target = m_folder / (entry->isFolder ? name : CString(name + m_extension)).c_str();
    if (!IsFree(target))
        return;
    Report(Move(entry->path, target));
    Fill(m_folder, target);
}

void CVELFolderListCtrl::Fill(Path folder, const Path& selected)
{
    DeleteAllItems();
    m_folder = std::move(folder);
    m_entries = ListFolder(m_folder, m_extension);
    for (const FolderEntry& entry : m_entries) {
        const int index = InsertItem(GetItemCount(), entry.name);
        SetItemIcon(index, entry.isFolder ? IDI_FOLDER : IDI_PAGE);
        if (entry.path == selected)
            SelectItem(index);
    }
    // The owner has to update its caption and buttons even when the new folder has no row to
    // select.
    NMLISTVIEW change;
    SendNotification(LVN_ITEMCHANGED, &change.hdr);
}

void CVELFolderListCtrl::Paste()
{
    const Path target = m_folder / m_taken.filename();
    // A folder cannot be pasted into one of its own subfolders. Pasting into the folder it came
    // from ends in IsFree, as its name is still taken there.
    if (m_taken.empty() || IsInsideFolder(m_folder, m_taken) || !IsFree(target))
        return;
    std::error_code failure;
    // A cut path is used up by the first paste, also when the move fails, whereas a copied one can
    // be pasted again.
    if (m_isCut)
        failure = Move(std::exchange(m_taken, {}), target);
    else
        fs::copy(m_taken, target, fs::copy_options::recursive | fs::copy_options::skip_symlinks, failure);
    Report(failure);
    Fill(m_folder, target);
}

bool CVELFolderListCtrl::IsFree(const Path& target)
{
    std::error_code ignored;
    if (!fs::exists(target, ignored))
        return true;
    ShowMessageBoxById(this, IDS_NAME_TAKEN);
    return false;
}

void CVELFolderListCtrl::Report(const std::error_code& failure)
{
    if (failure)
        ShowError(this, {IDS_FILE_FAILED, failure.message()});
}
