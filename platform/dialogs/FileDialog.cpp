/*
 * Lets the user browse folders in a list and name files to open, a file to save or a folder. While
 * the dialog runs, ShowFolder alone moves m_folder: it reads the folder and refills the list
 * through the chosen filter. A selection in the list is written to the name box as text and OnOK
 * reads that text back, so clicked and typed names take one path: GetTypedPaths, MakePath,
 * IsAcceptable. OnInitDialog must fill the filter box before its first ShowFolder, which depends
 * on the selection there.
 */
#include "platform/dialogs/FileDialog.h"

#include "platform/core/Calendar.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"

#include <fnmatch.h>
#include <sys/stat.h>

namespace {

constexpr UINT IDD_CHOOSE_FILE = 20000;
constexpr UINT IDI_FOLDER = 25358, IDI_FILE = 6001;

constexpr UINT IDS_OPEN_FILE = 20050;          // 開啟舊檔
constexpr UINT IDS_SAVE_FILE = 20051;          // 另存新檔
constexpr UINT IDS_CHOOSE_FOLDER = 20052;      // 選擇資料夾
constexpr UINT IDS_FILE_COLUMNS = 20053;       // 名稱,大小,修改日期
constexpr UINT IDS_FILE_NOT_FOUND = 20054;     // 找不到「%s」。
constexpr UINT IDS_REPLACE_FILE = 20055;       // 「%s」已經存在，要取代它嗎？
constexpr UINT IDS_FOLDER_UNREADABLE = 20056;  // 無法開啟資料夾「%s」。

enum ControlId {
    folderBox = 1121,
    nameBox,
    upButton = 1101,
    nameLabel = 1151,
    kindLabel,
    fileList = 26089,
    kindBox = 26139
};
// The values also index the comma-separated titles in IDS_FILE_COLUMNS, so both must keep the same
// order.
enum Column { nameColumn, sizeColumn, timeColumn };

struct FolderEntry {
    bool isFile;
    CString name;
    std::int64_t bytes;
    CTime changed;
};

const CRegConfig kept("FileDialog");

// The error_code overload doesn't throw: a missing or unreachable path simply counts as no folder.
bool IsFolder(const Path& path)
{
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}

// ListFolder returns the entries of a folder, with sub-folders first and without hidden names. nullopt: the folder
// cannot be read.
std::optional<std::vector<FolderEntry>> ListFolder(const Path& folder)
{
    std::vector<FolderEntry> entries;
    std::error_code error;
    for (std::filesystem::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        const CString name = at->path().filename().string();
        // stat follows links, so a link to a folder is listed as a folder, and one whose target is
        // gone is left out without failing the listing.
        if (struct stat facts{}; !name.starts_with('.') && stat(at->path().c_str(), &facts) == 0)
            entries.push_back({!S_ISDIR(facts.st_mode), name, facts.st_size, CTime(facts.st_mtime)});
    }
    std::ranges::sort(entries, [](const FolderEntry& a, const FolderEntry& b) {
        return a.isFile != b.isFile ? b.isFile : CompareNoCase(a.name, b.name) < 0;
    });
    // An error halfway through discards the entries read so far; otherwise part of a folder would
    // pass for the whole.
    return error ? std::nullopt : std::optional(entries);
}

// Counts up from the original stem: with a.txt and a(1).txt present it returns a(2).txt, not
// a(1)(1).txt.
CString FreeName(const Path& folder, const Path& name)
{
    Path free = name;
    for (int number = 1; FileExists(folder / free); ++number)
        free = fmt::format("{}({}){}", name.stem().string(), number, name.extension().string());
    return free.string();
}

// Tries the wanted folder, the remembered one and the home folder, and takes the first that can be
// opened. An empty path cannot be opened, so a value that isn't set falls through to the next; the
// root is the last resort.
Path FirstFolder(const Path& wanted)
{
    const CString last = kept.Load("", "LastFolder", "");
    for (const Path& folder : {wanted, Path(last.c_str()), Path(CString(std::getenv("HOME")).c_str())}) {
        std::error_code error;  // set when the folder is missing or may not be read
        if (std::filesystem::directory_iterator(folder, error); !error)
            return std::filesystem::absolute(folder);
    }
    return "/";
}

}  // namespace

const MessageMap CFileDialog::s_messages{&CXTResizeDialog::s_messages,
                                         {
                                             {Command{upButton}, &CFileDialog::OnUp},
                                             {ControlEvent{CBN_SELCHANGE, kindBox}, &CFileDialog::OnFilterChosen},
                                             {Notification{LVN_ITEMCHANGED, fileList}, &CFileDialog::OnItemChanged},
                                             {Notification{NM_DBLCLK, fileList}, &CFileDialog::OnItemOpened},
                                         }};

CString ProposeFileName(CString title, cstr extension)
{
    title.Replace("/", "-");
    // An empty title stays empty instead of becoming a bare ".pdf".
    return title.empty() ? title : title + "." + extension;
}

CFileDialog::CFileDialog(BOOL open, cstr defaultExtension, cstr fileName, DWORD flags, cstr filter, CWnd* parent)
    : CFileDialog(open ? Purpose::Open : Purpose::Save, parent)
{
    m_flags = flags;
    m_defaultExtension = defaultExtension;
    // Skipping empty parts drops the closing "||", which leaves title and patterns in strict
    // pairs: "Text|*.txt|All|*.*||" gives four parts.
    m_filter = Split(filter, '|', EmptyParts::Skip);
    m_folder = ResolvePath(fileName).parent_path();
    m_firstName = ResolvePath(fileName).filename().string();
}

CFileDialog::CFileDialog(Purpose purpose, CWnd* parent)
    : CXTResizeDialog(IDD_CHOOSE_FILE, parent)
    , m_purpose(purpose)
    , m_title(LoadString(purpose == Purpose::Open   ? IDS_OPEN_FILE
                         : purpose == Purpose::Save ? IDS_SAVE_FILE
                                                    : IDS_CHOOSE_FOLDER))
{
}

BOOL CFileDialog::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetWindowText(m_title);
    const std::vector<CString> titles = Split(LoadString(IDS_FILE_COLUMNS), ',');
    m_files.InsertColumn(nameColumn, titles.at(nameColumn), LVCFMT_LEFT, 310);
    m_files.InsertColumn(sizeColumn, titles.at(sizeColumn), LVCFMT_RIGHT, 100);
    m_files.InsertColumn(timeColumn, titles.at(timeColumn), LVCFMT_LEFT, 150);
    // Written as title + 1 < size so that an empty filter adds nothing (size - 1 would wrap
    // around) and a title without patterns is left out.
    for (std::size_t title = 0; title + 1 < m_filter.size(); title += 2)
        m_kinds.AddString(m_filter[title]);
    m_kinds.SetCurSel(0);
    if (!m_filterLabel.empty())
        SetDlgItemText(kindLabel, m_filterLabel);
    ShowDlgItem(kindLabel, m_kinds.GetCount() > 0);
    ShowDlgItem(kindBox, m_kinds.GetCount() > 0);
    SetAnchors();
    LoadPlacement("FileDialog");
    if (m_flags & OFN_ALLOWMULTISELECT)
        m_files.ModifyStyle(LVS_SINGLESEL, 0);

    ShowFolder(FirstFolder(m_folder));
    // Taken after ShowFolder has normalized m_folder, because OnOK compares against it to see
    // whether the user went elsewhere.
    m_firstFolder = m_folder;
    // Must follow ShowFolder: FreeName looks for clashes in the folder now shown, and ShowFolder
    // empties this box when a folder is being chosen.
    SetDlgItemText(nameBox, m_flags & OFN_NEWNAME ? FreeName(m_folder, m_firstName.c_str()) : m_firstName);
    GotoDlgCtrl(GetDlgItem(nameBox));
    return FALSE;
}

void CFileDialog::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, fileList, m_files);
    DDX_Control(exchange, kindBox, m_kinds);
}

// Enter in a folder field or on a selected folder opens that folder; only the OK button itself picks one.
void CFileDialog::OnOK()
{
    // Joining paths drops m_folder if the right side is absolute, so both a whole path and a
    // relative one work here.
    if (GetDlgItem(folderBox)->HasFocus())
        return ShowFolder(m_folder / ResolvePath(Trimmed(GetDlgItemText(folderBox))));
    // Item data is 0 for a folder, as set in ShowFolder. It is read after the count has shown that
    // an item is selected, so item isn't -1 then.
    if (const int item = m_files.GetNextItem(-1, LVNI_SELECTED);
        m_files.HasFocus() && m_files.GetSelectedCount() == 1 && !m_files.GetItemData(item))
        return ShowFolder(m_folder / m_files.GetItemText(item).c_str());

    const std::vector<Path> files = GetTypedPaths();
    const Path& typed = files.front();
    // A folder in the name box is entered, not returned, unless a folder is wanted. An empty box
    // yields m_folder itself, so OK then just shows the same folder again.
    if (m_purpose != Purpose::Folder && IsFolder(typed)) {
        SetDlgItemText(nameBox, "");
        return ShowFolder(typed);
    }
    // Stops at the first bad file, so the user gets one complaint at a time, and m_chosen stays
    // untouched until every file has passed.
    if (!std::ranges::all_of(files, [this](const Path& file) { return IsAcceptable(file); }))
        return GotoDlgCtrl(GetDlgItem(nameBox));
    m_chosen.clear();
    for (const Path& file : files)
        m_chosen.push_back(file.string());
    m_chosenFilter = m_kinds.GetCurSel();
    // Accepting the folder in which the dialog opened leaves LastFolder alone, so a folder preset
    // by the caller doesn't displace the one the user chose earlier.
    if (const Path folder = m_purpose == Purpose::Folder ? typed : typed.parent_path(); folder != m_firstFolder)
        kept.Save("", "LastFolder", CString(folder.string()));
    EndDialog(IDOK);
}

// One name is written plainly, several as "a.txt" "b.txt", the form that GetTypedPaths takes
// apart. Folders are skipped unless a folder is wanted. With nothing to write, the box keeps its
// text, so a typed name survives a cleared selection.
void CFileDialog::OnItemChanged()
{
    std::vector<CString> names;
    for (const int item : m_files.GetSelectedItems()) {
        if (m_files.GetItemData(item) || m_purpose == Purpose::Folder)
            names.push_back(m_files.GetItemText(item));
    }
    if (!names.empty())
        SetDlgItemText(nameBox, names.size() == 1 ? names.front() : "\"" + Join(names, "\" \"") + "\"");
}

void CFileDialog::OnItemOpened(NMLISTVIEW* click)
{
    // iItem is negative for a click beside the items. OFN_NEEDSBUTTON holds back files but not
    // folders, which still open through OnOK.
    if (click->iItem >= 0 && !(m_flags & OFN_NEEDSBUTTON && m_files.GetItemData(click->iItem)))
        OnOK();
}

void CFileDialog::SetAnchors()
{
    SetResize(folderBox, SZ_TOP_LEFT, SZ_TOP_RIGHT);
    SetResize(upButton, SZ_TOP_RIGHT, SZ_TOP_RIGHT);
    SetResize(fileList, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int label : {nameLabel, kindLabel})
        SetResize(label, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    for (const int box : {nameBox, kindBox})
        SetResize(box, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    for (const int button : {IDOK, IDCANCEL})
        SetResize(button, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
}

void CFileDialog::ShowFolder(const Path& folder)
{
    // Read before anything is changed: if the folder can't be read, the dialog stays where it was.
    const auto entries = ListFolder(folder);
    if (!entries) {
        MessageBox(this, Format(LoadString(IDS_FOLDER_UNREADABLE), folder.string()), m_title, MB_ICONEXCLAMATION);
        return;
    }
    // Gives one spelling per path without a closing slash: "/a/b/.." becomes "/a/b/../", then
    // "/a/", then "/a". With a slash left at the end, parent_path in OnUp would merely remove it.
    // The root stays "/".
    m_folder = (folder / "").lexically_normal().parent_path();
    SetDlgItemText(folderBox, m_folder.string());
    EnableDlgItem(upButton, m_folder.has_relative_path());
    // An empty name stands for the shown folder. A name left from the previous folder would be
    // joined to the new one.
    if (m_purpose == Purpose::Folder)
        SetDlgItemText(nameBox, "");

    m_files.DeleteAllItems();
    for (const FolderEntry& entry : *entries) {
        if (entry.isFile && !FitsFilter(entry.name))
            continue;
        const int item = m_files.InsertItem(m_files.GetItemCount(), entry.name);
        m_files.SetItemData(item, entry.isFile);
        m_files.SetItemIcon(item, entry.isFile ? IDI_FILE : IDI_FOLDER);
        // Rounds up, so a file of 1 byte shows 1 KB and one of 1025 bytes 2 KB; an empty file
        // shows 0 KB.
        m_files.SetItemText(item, sizeColumn, entry.isFile ? fmt::format("{} KB", (entry.bytes + 1023) / 1024) : "");
        m_files.SetItemText(item, timeColumn, entry.changed.Format("%Y/%m/%d %H:%M"));
    }
}

// Called for files only, so folders stay visible under any filter. Without a filter all files fit,
// except when choosing a folder, where none do. Filter k has its patterns at 2k + 1: the second
// one (k = 1) reads m_filter[3].
bool CFileDialog::FitsFilter(cstr name) const
{
    if (m_kinds.GetCurSel() < 0)
        return m_purpose != Purpose::Folder;
    return std::ranges::any_of(Split(m_filter[2 * m_kinds.GetCurSel() + 1], ';'), [&](cstr pattern) {
        // "*.*" is tested by itself because fnmatch would demand a dot and hide a file such as
        // README.
        return pattern == "*.*" || fnmatch(Trimmed(pattern).c_str(), name.c_str(), FNM_CASEFOLD) == 0;
    });
}

std::vector<Path> CFileDialog::GetTypedPaths() const
{
    const CString text = Trimmed(GetDlgItemText(nameBox));
    // The minimum of three characters rules out a lone quote, for which size - 2 below would wrap
    // around, and an empty pair.
    if (!(m_flags & OFN_ALLOWMULTISELECT) || text.size() < 3 || !text.starts_with('"') || !text.ends_with('"'))
        return {MakePath(text)};
    std::vector<Path> paths;
    constexpr std::string_view between = "\" \"";
    // Without its outer quotes, "a.txt" "b.txt" reads a.txt" "b.txt, and splitting at the inner
    // quote, space, quote gives the two names.
    for (const auto name : std::views::split(std::string_view(text).substr(1, text.size() - 2), between))
        paths.push_back(MakePath(CString(std::string_view(name.begin(), name.end()))));
    return paths;
}

// Turns a name into a full path and adds the default extension if the name has none: "report"
// becomes report.txt. An existing folder keeps its name, and so does an existing file when
// opening. When saving, "report" gets the extension even if such a file exists. "v1.2" already
// counts as having one.
Path CFileDialog::MakePath(cstr name) const
{
    if (name.IsEmpty())
        return m_folder;
    Path path = (m_folder / name.c_str()).lexically_normal();
    const bool isThere = IsFolder(path) || (m_purpose == Purpose::Open && FileExists(path));
    if (!isThere && !path.has_extension() && !m_defaultExtension.IsEmpty())
        path.replace_extension(m_defaultExtension.c_str());
    return path;
}

bool CFileDialog::IsAcceptable(const Path& file)
{
    // When saving, the file itself may be new, so its folder is what must exist, and what the
    // message names if it doesn't.
    const Path needed = m_purpose == Purpose::Save ? file.parent_path() : file;
    if (m_purpose == Purpose::Open ? !FileExists(needed) : !IsFolder(needed)) {
        MessageBox(this, Format(LoadString(IDS_FILE_NOT_FOUND), needed.string()), m_title, MB_ICONEXCLAMATION);
        return false;
    }
    if (m_purpose != Purpose::Save || !(m_flags & OFN_OVERWRITEPROMPT) || !FileExists(file))
        return true;
    const CString question = Format(LoadString(IDS_REPLACE_FILE), file.filename().string());
    // No is the default button, so a hasty Enter doesn't replace the file; anything but Yes
    // returns to the dialog.
    return MessageBox(this, question, m_title, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
}

CFolderPickerDialog::CFolderPickerDialog(const Path& initialFolder, CWnd* parent)
    : CFileDialog(Purpose::Folder, parent)
{
    SetInitialDir(initialFolder);
}
