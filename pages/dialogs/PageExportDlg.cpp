/*
 * Lets the user select pages, and optionally all favourites, and writes them to a file or mails
 * them. CPageExportDlg extends the folder dialog with a mail button and a check box; both ways out
 * take their data from DescribeExport and pass their result to End. UpdateControls keeps the two
 * export buttons disabled while there is nothing to export, so DescribeExport can rely on a
 * selected page or a ticked box.
 */
#include "app/settings/Config.h"
#include "modules/common/Exporting.h"
#include "pages/dialogs/FolderDlg.h"
#include "pages/dialogs/PageDialogs.h"
#include "pages/model/PagePackage.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_EXPORT_PAGES = 213;
constexpr UINT IDS_EXPORT_PAGES = 47407;  // 匯出頁面
constexpr UINT IDS_HINT = 47703;  // 請選取要匯出頁面的名稱。Ctrl+鼠標左鍵可以選取多個頁面一次匯出。
constexpr UINT IDS_FAVORITES = 43791;  // 我的最愛
constexpr int IDC_DISPLAY = 1105, IDC_MAIL = 1106, IDC_FAVORITES = 1107, IDC_HINT = 5954;

// The list in the export dialog, where the user only selects pages: its keys must not delete or move them.
class CExportListCtrl : public CVELFolderListCtrl {
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Calls CListCtrl directly and so skips the key handling of the folder list, the class in
    // between.
    void OnKeyDown(UINT key, UINT repeat, UINT flags) { CListCtrl::OnKeyDown(key, repeat, flags); }
};

// Names the map of the base class first, so that messages without an entry here still reach the
// folder list.
const MessageMap CExportListCtrl::s_messages{&CVELFolderListCtrl::s_messages,
                                             {
                                                 {WM_KEYDOWN, &CExportListCtrl::OnKeyDown},
                                             }};

class CPageExportDlg : public CFolderDlg {
public:
    CPageExportDlg(Setup setup, CWnd* owner)
        : CFolderDlg(std::move(setup), owner, std::make_unique<CExportListCtrl>())
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    bool PicksOnly() const override { return true; }
    void OnOK() override { End(ExportToFile(this, DescribeExport())); }
    void OnMail() { End(ExportToMail(this, DescribeExport())); }
    // Also runs when the favourites box is clicked, since that alone can make an export possible.
    void UpdateControls() override
    {
        CFolderDlg::UpdateControls();
        const bool hasAny = m_list->GetSelection() || IsDlgButtonChecked(IDC_FAVORITES);
        EnableDlgItem(IDOK, hasAny);
        EnableDlgItem(IDC_MAIL, hasAny);
        // Without links in the favourites folder there is nothing to tick the box for.
        EnableDlgItem(IDC_FAVORITES, !ListFolder(GetConfig().GetFavoriteFolder(), ".vell").empty());
    }

    // An export that was cancelled or failed leaves the dialog open with its selection, so the
    // user can try again.
    void End(bool isDone)
    {
        if (isDone)
            EndWithOK();
    }
    ExportFile DescribeExport() const;
};

const MessageMap CPageExportDlg::s_messages{&CFolderDlg::s_messages,
                                            {
                                                {Command{IDC_MAIL}, &CPageExportDlg::OnMail},
                                                {Command{IDC_FAVORITES}, &CPageExportDlg::UpdateControls},
                                            }};

// Describes the export without doing it; the function inside runs later, once the target file is
// known.
ExportFile CPageExportDlg::DescribeExport() const
{
    std::vector<Path> entries;
    for (const int index : m_list->GetSelectedItems())
        entries.push_back(m_list->GetEntry(index)->path);
    // The favourites go in as one entry, their whole folder, beside the paths of the selected
    // pages.
    if (IsDlgButtonChecked(IDC_FAVORITES))
        entries.push_back(GetConfig().GetFavoriteFolder());
    // Null if only the favourites are ticked. The proposed file name is then 我的最愛.velo, while a
    // selected page "first" gives first.velo.
    const FolderEntry* first = m_list->GetSelection();
    // The list of entries is captured by value, because the function is used after this method has
    // returned.
    return {IDS_EXPORT_PAGES, (first ? first->name : LoadString(IDS_FAVORITES)) + ".velo",
            "velo Files (*.velo)|*.velo||", [entries](const Path& file) {
                return ExportPages(file, entries, GetConfig().GetUserPageFolder(), GetConfig().GetFavoriteFolder());
            }};
}

}  // namespace

void ExportPages(CWnd* owner)
{
    // Static, so the next export can start in the folder where the last one ended.
    static Path lastFolder;
    CPageExportDlg({.templateId = IDD_EXPORT_PAGES,
                    .root = GetConfig().GetUserPageFolder(),
                    .extension = ".velp",
                    .lastFolder = &lastFolder,
                    .displayButton = IDC_DISPLAY,
                    .descriptionId = IDC_HINT,
                    .descriptionTextId = IDS_HINT},
                   owner)
        .DoModal();
}
