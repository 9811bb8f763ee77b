/*
 * Asks for the page to open, the path to save a page under and the link file of a favourite, and
 * edits the favourites. Each dialog is a CFolderDlg that gets its folder, extension and controls
 * from a Setup; the subclasses add just their own controls and override hooks such as Accept,
 * which has the last word on a chosen file. Ask returns the path or nothing, and the functions at
 * the end pass that on.
 */
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/utility/FileUtil.h"
#include "pages/config/PageNoTable.h"
#include "pages/dialogs/FolderDlg.h"
#include "pages/dialogs/PageDialogs.h"
#include "pages/dialogs/PageNoDlg.h"
#include "platform/controls/SpinButtonCtrl.h"

namespace {

constexpr UINT IDD_OPEN_PAGE = 202, IDD_SAVE_PAGE = 203, IDD_ADD_FAVORITE = 205, IDD_EDIT_FAVORITES = 211;
constexpr UINT IDS_NUMBER_TAKEN = 43507;  // 此快捷頁碼已被設定,是否覆蓋？
constexpr UINT IDS_OPEN_HINT = 47701;     // 請點選要開啟的檔案名稱。
constexpr UINT IDS_SAVE_HINT = 47702;     // 請將自訂頁面命名。
constexpr int IDC_FAVORITES_DISPLAY = 1105, IDC_SAVE_DISPLAY = 1106, IDC_OPEN_DISPLAY = 1108;
// Ids need to be unique only within one dialog: 1106 is the display button when saving a page, but
// the page number button when editing favourites.
constexpr int IDC_PAGE_NUMBERS = 1106, IDC_SYSTEM_PAGE = 1217, IDC_OPEN_HINT = 5952, IDC_SAVE_HINT = 5953;

// Shared by the dialogs for adding and for editing favourites. Fields not named here keep their
// defaults, so these dialogs remember no last folder.
CFolderDlg::Setup FavoritesSetup(UINT templateId, cstr proposedName = {})
{
    return {.templateId = templateId,
            .root = GetConfig().GetFavoriteFolder(),
            .extension = ".vell",
            .displayButton = IDC_FAVORITES_DISPLAY,
            .proposedName = proposedName};
}

class CPageSaveDlg : public CFolderDlg {
public:
    using CFolderDlg::CFolderDlg;

    // Filled in by Accept, while the check box still exists; AskPageSavePath reads it after the
    // dialog has closed.
    bool m_asSystemPage = false;

private:
    BOOL OnInitDialog() override
    {
        // The choice of a system page is visible only if the application's ini settings allow
        // editing such pages.
        ShowDlgItem(IDC_SYSTEM_PAGE, GetAppIni().editSystemPage);
        return CFolderDlg::OnInitDialog();
    }
    bool Accept(const Path&) override
    {
        m_asSystemPage = IsDlgButtonChecked(IDC_SYSTEM_PAGE);
        return true;
    }
};

class CAddFavDlg : public CFolderDlg {
public:
    using CFolderDlg::CFolderDlg;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    bool Accept(const Path& file) override;
    void OnUseNumber();
};

const MessageMap CAddFavDlg::s_messages{&CFolderDlg::s_messages,
                                        {
                                            {Command{IDC_USE_NUMBER}, &CAddFavDlg::OnUseNumber},
                                        }};

BOOL CAddFavDlg::OnInitDialog()
{
    // Negative if all numbers are in use; the last number is proposed then, and Accept asks before
    // it replaces that entry.
    const int free = GetPageNoTable().FindFreeNumber();
    auto* spin = GetDlgItemAs<CSpinButtonCtrl>(IDC_NUMBER_SPIN);
    spin->SetRange(CPageNoTable::FIRST_USER_NUMBER, CPageNoTable::LAST_NUMBER);
    spin->SetPos(free < 0 ? CPageNoTable::LAST_NUMBER : free);
    // Brings the number field and its spin button in line with the check box before the dialog
    // appears.
    OnUseNumber();
    return CFolderDlg::OnInitDialog();
}

// Returning false keeps the dialog open. Without the check box ticked, the page numbers aren't
// touched.
bool CAddFavDlg::Accept(const Path& file)
{
    if (!IsDlgButtonChecked(IDC_USE_NUMBER))
        return true;
    int number = 0;
    // TRUE means from the controls to the variables. The range is checked after the text was read,
    // and one test of HasFailed covers both steps.
    CDataExchange exchange(*this, TRUE);
    DDX_Text(&exchange, IDC_NUMBER, number);
    DDV_MinMaxInt(&exchange, number, CPageNoTable::FIRST_USER_NUMBER, CPageNoTable::LAST_NUMBER);
    if (exchange.HasFailed())
        return false;
    // Asks only if the number already has a user entry; a free one counts as a yes.
    const int answer =
        GetPageNoTable().HasUserEntry(number) ? ShowMessageBoxById(this, IDS_NUMBER_TAKEN, MB_YESNOCANCEL) : IDYES;
    if (answer == IDYES) {
        // The number refers to the link file of the favourite, not to the page behind it.
        GetPageNoTable().SetUserEntry(number, file.string());
        SavePageNumbers();
    } else if (answer == IDNO) {
        GotoDlgCtrl(GetDlgItem(IDC_NUMBER));
    }
    // Yes replaces the entry. No goes back to the number field for another choice. Cancel accepts
    // the favourite but leaves the number with its present page.
    return answer != IDNO;
}

void CAddFavDlg::OnUseNumber()
{
    for (const int id : {IDC_NUMBER, IDC_NUMBER_SPIN})
        EnableDlgItem(id, IsDlgButtonChecked(IDC_USE_NUMBER));
}

class CEditFavDlg : public CFolderDlg {
public:
    using CFolderDlg::CFolderDlg;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The dialog is for managing the links, so it can be closed with OK without a file being
    // chosen.
    bool NeedsFile() const override { return false; }
    void OnPageNumbers() { EditPageNumbers(this); }
};

const MessageMap CEditFavDlg::s_messages{&CFolderDlg::s_messages,
                                         {
                                             {Command{IDC_PAGE_NUMBERS}, &CEditFavDlg::OnPageNumbers},
                                         }};

}  // namespace

std::optional<Path> AskPageToOpen(CWnd* owner)
{
    // A static of its own, so that opening and saving each remember their folder separately.
    static Path lastFolder;
    // These values are matched to the fields of Setup by position, so their order must follow its
    // declaration.
    return CFolderDlg({IDD_OPEN_PAGE, GetConfig().GetUserPageFolder(), ".velp", &lastFolder, IDC_OPEN_DISPLAY,
                       IDC_OPEN_HINT, IDS_OPEN_HINT},
                      owner)
        .Ask();
}

std::optional<PageSaveChoice> AskPageSavePath(CWnd* owner, cstr currentPath)
{
    static Path lastFolder;
    const Path current = ResolvePath(currentPath);
    // Proposes the name of a page that exists, such as "first" for first.velp; for a new page the
    // field starts empty.
    const CString name = FileExists(current) ? current.stem().string() : "";
    // A named object, because m_asSystemPage is still needed after Ask has returned.
    CPageSaveDlg dialog({IDD_SAVE_PAGE, GetConfig().GetUserPageFolder(), ".velp", &lastFolder, IDC_SAVE_DISPLAY,
                         IDC_SAVE_HINT, IDS_SAVE_HINT, name},
                        owner);
    const std::optional<Path> file = dialog.Ask();
    return file ? std::optional(PageSaveChoice{*file, dialog.m_asSystemPage}) : std::nullopt;
}

std::optional<Path> AskFavoritePath(CWnd* owner, cstr title)
{
    CString proposedName = MakeFileName(title);
    proposedName.Replace(".", "-");  // the dialog refuses both, and the title of a foreign page begins with its host
    proposedName.Replace(";", "-");
    return CAddFavDlg(FavoritesSetup(IDD_ADD_FAVORITE, proposedName), owner).Ask();
}

void EditFavorites(CWnd* owner)
{
    CEditFavDlg(FavoritesSetup(IDD_EDIT_FAVORITES), owner).DoModal();
}
