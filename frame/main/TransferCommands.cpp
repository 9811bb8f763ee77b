/*
 * Moves pages, symbol lists and settings out to files and back in at the frame's command. Each
 * handler asks a CSingleDBChecker before it opens or writes anything and gives up if the check
 * fails. Exports save the work-spaces first, so that the files hold their present state. Imports
 * of pages and lists report through TellOutcome. The import of settings saves the open pages,
 * replaces the files, reloads the settings in memory and only then reopens the pages.
 */
#include "frame/main/TransferCommands.h"

#include "app/FrameMgrInterface.h"
#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "frame/main/MainFrame.h"
#include "frame/manager/FrameMgr.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/PageNoTable.h"
#include "pages/dialogs/PageDialogs.h"
#include "pages/model/PagePackage.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/ModeDefaults.h"
#include "platform/dialogs/FileDialog.h"
#include "settings/transfer/SettingsTransfer.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_IMPORT_PAGES = 47400;   // 匯入頁面
constexpr UINT IDS_IMPORT_LISTS = 47401;   // 匯入自選股
constexpr UINT IDS_IMPORTED = 47404;       // 匯入成功
constexpr UINT IDS_IMPORT_FAILED = 47405;  // 匯入失敗
constexpr UINT IDS_LIST_FILES = 62984;     // 自選股檔
constexpr UINT IDS_TEXT_FILES = 62987;     // 文字檔案

// Returns nothing when the user cancels. The filter consists of pairs of name and pattern, each
// part followed by "|", with one more "|" at the end.
std::optional<Path> AskImportFile(CWnd* owner, UINT titleId, cstr extension, cstr filter)
{
    CFileDialog dialog(TRUE, extension, "", OFN_FILEMUSTEXIST, filter, owner);
    dialog.SetTitle(LoadString(titleId));
    return dialog.DoModal() == IDOK ? std::optional<Path>(dialog.GetPathName().c_str()) : std::nullopt;
}

// Tells the user that an import has failed, or what it has brought. `takers` names the new pages, or the lists that got
// the symbols; empty: he has cancelled.
void TellOutcome(CWnd* owner, const Result<CString>& takers)
{
    if (!takers)
        ShowError(owner, {IDS_IMPORT_FAILED, ReasonOf(takers.error())});
    else if (!takers->empty())
        ShowMessageBox(owner, LoadString(IDS_IMPORTED) + "\n\n" + *takers, MB_ICONINFORMATION);
}

// Returns the names of the new pages without folder and extension, cut to 300 bytes so that a
// large import still fits a message box. An error is passed on for TellOutcome to show.
Result<CString> ImportPageFile(const Path& file)
{
    // The leading "::" picks the global function, since the using directive also brings in a
    // command named ImportPages.
    const auto made = ::ImportPages(file, GetConfig().GetUserPageFolder(), GetConfig().GetFavoriteFolder());
    if (!made)
        return made.error();
    std::vector<CString> names;
    std::ranges::transform(*made, std::back_inserter(names), [](const Path& page) { return page.stem().string(); });
    constexpr int mostBytes = 300;
    return GetShortText(Join(names, ", "), mostBytes);
}

// Loads the imported settings at once, as the next pages need them. The notices of the change arrive later.
void ReloadImportedSettings()
{
    using namespace VelsCall;
    GetStockMgr()->GetSymbolListMgr().UpdateVELSymbolList();
    GetStockMgr()->GetTitleMgr().Update();
    GetPageNoTable().Load(GetConfig().GetUserDataFolder());
    LoadModeDefaults();

    // This notice stands outside the loop because it carries the kind of change, while the codes
    // below go out with an empty text.
    VELSCall("", -1, SymbolListsChanged, CVELSymbolListMgr::LIST_COUNT_CHANGED);
    for (const int code :
         {ColumnSetsChanged, PageNumbersChanged, AlertParametersChanged, ColorsChanged, FontsChanged, DockingChanged,
          GridLinesChanged, UpdateBackgroundChanged, DefaultExchangesChanged, SystemParametersChanged})
        VELSCall("", -1, code, "");
}

}  // namespace

const MessageMap CTransferCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{FrameCommand::ExportPages}, &CTransferCommands::OnExport},
        {Command{ExportLists}, &CTransferCommands::OnExport},
        {Command{FrameCommand::ImportPages}, &CTransferCommands::OnImportPages},
        {Command{ImportLists}, &CTransferCommands::OnImportLists},
        {Command{ExportSettings}, &CTransferCommands::OnExportSettings},
        {Command{ImportSettings}, &CTransferCommands::OnImportSettings},
    }};

void CTransferCommands::OnExport(UINT command)
{
    CSingleDBChecker guard;
    if (!guard.Check(&m_frame))
        return;
    m_frame.GetWorkspaces().SaveSilently();
    if (command == ExportLists)
        DoSymbolExportUI(GetStockMgr()->GetSymbolListMgr(), &m_frame);
    else
        ::ExportPages(&m_frame);
}

void CTransferCommands::OnImportPages()
{
    // Declared at function level, so that the guard lives until the import is done and not just
    // while the file is chosen.
    CSingleDBChecker guard;
    const std::optional<Path> file =
        guard.Check(&m_frame) ? AskImportFile(&m_frame, IDS_IMPORT_PAGES, "velo", "velo Files (*.velo)|*.velo||")
                              : std::nullopt;
    if (file)
        TellOutcome(&m_frame, ImportPageFile(*file));
}

void CTransferCommands::OnImportLists()
{
    const CString filter =
        LoadString(IDS_LIST_FILES) + "(*.velsl)|*.velsl|" + LoadString(IDS_TEXT_FILES) + "(*.txt, *.csv)|*.txt;*.csv||";
    CSingleDBChecker guard;
    const std::optional<Path> file =
        guard.Check(&m_frame) ? AskImportFile(&m_frame, IDS_IMPORT_LISTS, "velsl", filter) : std::nullopt;
    if (file)
        TellOutcome(&m_frame, DoSymbolImportUI(GetStockMgr()->GetSymbolListMgr(), &m_frame, *file));
}

void CTransferCommands::OnExportSettings()
{
    if (CSingleDBChecker guard; guard.Check(&m_frame)) {
        // Work-spaces and desk are stored before the export dialog opens, so that it finds their
        // present state in the files.
        m_frame.GetWorkspaces().SaveSilently();
        m_frame.GetSettings().StoreDesk();
        ShowExportFiles(&m_frame, {}, VELSGetUserInfo(LoginItem::FullUserId) + ".velsf");
    }
}

void CTransferCommands::OnImportSettings()
{
    Path file;
    CString digest;
    // This guard ends with the if statement, so it isn't held while pages are saved. A second one
    // is made and checked for the import itself.
    if (CSingleDBChecker guard; !guard.Check(&m_frame) || !ShowImportDlg(&m_frame, file, digest))
        return;
    // Open pages are saved first, since they are loaded again after the import. Saving a page may ask for its name.
    if (!CFrameMgr::Get()->GetFrames().SaveModifiedPages())
        return;
    CSingleDBChecker guard;
    if (!guard.Check(&m_frame) || !ShowImportFiles(&m_frame, file, digest))
        return;
    ReloadImportedSettings();
    CBookmarkBar::RebuildInAllFrames();
    CvelDoc::OnFilesReplaced();
    // A null frame ends the loop, and frames that aren't a CMainFrame are skipped. Changes are
    // dropped because the pages were saved above and must now come from the imported files.
    for (int index = 0; IMainFrame* frame = GetFrameMgr()->GetFrameAt(index); ++index) {
        if (auto* mainFrame = dynamic_cast<CMainFrame*>(frame))
            mainFrame->GetWorkspaces().ReopenPages(CWorkspaces::Changes::Drop);
    }
    // Comes after the pages are open again, and for this frame only.
    m_frame.GetSettings().RestoreDesk();
    ShowMessageBoxById(&m_frame, IDS_IMPORTED, MB_ICONINFORMATION);
}
