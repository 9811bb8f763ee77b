/*
 * Lets the caller's `write` function produce a file, either at a path chosen in a dialog or in the
 * Mail folder, from where it is attached to a mail. Both ways go through Write, which shows the
 * reason of a failure, so callers need only the yes or no.
 */
#include "modules/common/Exporting.h"

#include "modules/common/Messages.h"
#include "modules/utility/FileUtil.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/system/Launch.h"

namespace {

constexpr UINT IDS_NO_MAIL_PROGRAM = 24710;  // 無法開啟郵件程式。
constexpr UINT IDS_EXPORTED = 47402;         // 匯出成功
constexpr UINT IDS_EXPORT_FAILED = 47403;    // 匯出失敗
constexpr int daysToMail = 1;

bool Write(CWnd* owner, const ExportFile& what, const Path& file)
{
    const Result<> written = what.write(file);
    if (!written)
        ShowError(owner, {IDS_EXPORT_FAILED, ReasonOf(written.error())});
    return written.has_value();
}

}  // namespace

bool ExportToFile(CWnd* owner, const ExportFile& what)
{
    // The dialog takes the extension without its dot: "list.csv" gives "csv". The name must have
    // an extension, since substr(1) throws on an empty string.
    CFileDialog dialog(FALSE, Path(what.name.c_str()).extension().string().substr(1), what.name, OFN_OVERWRITEPROMPT,
                       what.filter, owner);
    dialog.SetTitle(LoadString(what.titleId));
    // After a cancel, nothing is written.
    if (dialog.DoModal() != IDOK || !Write(owner, what, dialog.GetPathName().c_str()))
        return false;
    ShowMessageBoxById(owner, IDS_EXPORTED, MB_ICONINFORMATION);
    return true;
}

bool ExportToMail(CWnd* owner, const ExportFile& what)
{
    const Path file = MakeMailPath(what.name);
    // The mail is started only if the file was written.
    return Write(owner, what, file) && MailFile(owner, LoadString(what.titleId), file);
}

Path MakeMailPath(cstr name)
{
    const Path folder = DataFolder() / "Mail";
    // Old files are removed when the next path is made, not after mailing, when the mail program
    // may still need them.
    CVelcUtil::PruneOldFiles(folder, "*", daysToMail);
    return folder / name.c_str();
}

bool MailFile(CWnd* owner, cstr subject, const Path& file)
{
    if (StartProgram("xdg-email", {"--utf8", "--subject", subject, "--attach", file.string()}))
        return true;
    ShowMessageBoxById(owner, IDS_NO_MAIL_PROGRAM);
    return false;
}
