/*
 * Exports the user's settings to a file, and imports them in two steps. ShowImportDlg lets him
 * choose a file, checks it and asks for consent; ShowImportFiles later opens it again and installs
 * it. The path and digest handed from one to the other tie the installation to the contents he
 * agreed to. After a successful import the system parameters in memory are loaded anew, adjusted
 * and saved.
 */
#include "settings/transfer/SettingsTransfer.h"

#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/common/Exporting.h"
#include "modules/common/Messages.h"
#include "modules/utility/TextUtil.h"
#include "pages/model/PageFile.h"
#include "platform/dialogs/FileDialog.h"
#include "settings/transfer/SettingsArchive.h"

namespace {

constexpr UINT IDS_EXPORT_SETTINGS = 6497;    // 匯出系統設定
constexpr UINT IDS_IMPORT_SETTINGS = 6498;    // 匯入系統設定
constexpr UINT IDS_SETTINGS_FILES = 46700;    // 系統設定檔
constexpr UINT IDS_REPLACE_SETTINGS = 46701;  // 匯入後，目前的系統參數、自選股 ... 確定要匯入嗎？
constexpr UINT IDS_LEFT_OUT = 46703;          // 下列檔案已損毀，沒有匯出：...
constexpr UINT IDS_IMPORT_FAILED = 47405;     // 匯入失敗

CString FileFilter()
{
    return LoadString(IDS_SETTINGS_FILES) + "(*.velsf)|*.velsf||";
}

void ShowImportFailure(CWnd* owner, const Error& error)
{
    ShowError(owner, {IDS_IMPORT_FAILED, ReasonOf(error)});
}

// Loads the imported system parameters. SaveSettingByAcc keeps its value, since it tells how the files of this machine
// are stored. Home pages that lead to a foreign site are dropped: they open by themselves at each start.
void TakeOverParameters(const Path& sourceFolder)
{
    CSysParam& parameters = GetSysParam();
    const bool byAccount = parameters.SaveSettingByAcc;
    parameters.Reload(sourceFolder);
    parameters.SaveSettingByAcc = byAccount;
    for (int workspace = 0; workspace < CSysParam::HOME_PAGE_COUNT; ++workspace) {
        const CString page = parameters.GetHomePageUrl(workspace);
        // Only the part behind an "@" is judged: for "a@b" that is "b".
        if (!MayOpenByItself(page.Contains("@") ? GetSubstringAfter(page, "@") : page))
            parameters.SetHomePage(workspace, CSysParam::HOME_PAGE_SYSTEM, {});
    }
    for (CString* page : {&parameters.CustomPage0, &parameters.CustomPage1}) {
        if (IsUrlText(*page))  // these are files; an address would open in place of a symbol's page
            page->clear();
    }
    // The installed file still holds the imported values, so without saving, the dropped pages
    // would be back at the next start.
    parameters.Save();
}

}  // namespace

void ShowExportFiles(CWnd* owner, const Path& folder, cstr name)
{
    std::vector<CString> leftOut;
    const auto write = [&](const Path& file) -> Result<> {
        const auto archive = CSettingsArchive::Collect(GetConfig().GetUserFolder(), GetConfig().GetPersonFolder());
        if (!archive)
            return archive.error();
        // Set even if saving fails afterwards, so the message below also depends on the result of
        // the export.
        leftOut = archive->GetLeftOut();
        return archive->Save(file);
    };
    const ExportFile what{IDS_EXPORT_SETTINGS, (folder / name.c_str()).string(), FileFilter(), write};
    if (ExportToFile(owner, what) && !leftOut.empty())
        ShowMessageBox(owner, Format(LoadString(IDS_LEFT_OUT), Join(leftOut, "\n")), MB_ICONEXCLAMATION);
}

// Returns true only if the file is sound and the user agrees. `file` and `digest` are set before
// he is asked, so after false they may have changed and must not be used.
bool ShowImportDlg(CWnd* owner, Path& file, CString& digest)
{
    CFileDialog dialog(TRUE, "velsf", "", OFN_FILEMUSTEXIST, FileFilter(), owner);
    dialog.SetTitle(LoadString(IDS_IMPORT_SETTINGS));
    if (dialog.DoModal() != IDOK)
        return false;
    const Path chosen(dialog.GetPathName().c_str());
    const Result<CSettingsArchive> archive = CSettingsArchive::Open(chosen);
    if (!archive) {
        ShowImportFailure(owner, archive.error());
        return false;
    }
    file = chosen;
    // Computed from what Open kept, without the pages it dropped, so it can differ from the digest
    // stored in the file. ShowImportFiles computes it in the same way.
    digest = archive->GetDigest();
    return AskUser(owner, LoadString(IDS_REPLACE_SETTINGS));
}

bool ShowImportFiles(CWnd* owner, const Path& file, cstr digest)
{
    Result<CSettingsArchive> archive = CSettingsArchive::Open(file);
    // The file may have been replaced since the user agreed. Another sound archive would pass
    // Open, but not this comparison.
    if (archive && archive->GetDigest() != digest)
        archive = Error{0, file.string()};
    const Result<> installed =
        archive ? archive->Install(GetConfig().GetUserFolder(), GetConfig().GetPersonFolder()) : archive.error();
    // After a failure the parameters in memory stay as they were, like the files.
    if (installed)
        TakeOverParameters(archive->GetSourceFolder());
    else
        ShowImportFailure(owner, installed.error());
    return installed.has_value();
}
