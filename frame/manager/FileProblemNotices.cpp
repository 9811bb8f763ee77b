/*
 * Settings still in memory are flushed and failed writes tried again before anything is reported,
 * so a problem that has passed by then is not counted among the unwritten files. ShowFileProblems
 * reports through notices, ShowUnwrittenFiles through a message box. Both name files relative to
 * the data folder, one on a line.
 */
#include "frame/manager/FileProblemNotices.h"

#include "app/settings/Config.h"
#include "frame/manager/NoticeStack.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "platform/resources/Resources.h"
#include "platform/settings/FileProblems.h"

namespace {

constexpr UINT IDS_FILE_DAMAGED = 20500;  // 設定檔已損毀，無法採用損毀的部分。原檔案保留於：\n%s
constexpr UINT IDS_FILE_NOT_WRITTEN = 20501;  // 無法寫入設定檔，原有內容未被更動：\n%s

CString NamesOf(const std::vector<Path>& files)
{
    std::vector<CString> names;
    std::ranges::transform(files, std::back_inserter(names),
                           [](const Path& file) { return file.lexically_relative(DataFolder()).string(); });
    return Join(names, "\n");
}

CString NameOf(const FileProblem& problem)
{
    CString name = NamesOf({problem.file});
    // A reasonId of 0 adds nothing; otherwise the reason stands on a line of its own below the
    // file name.
    if (problem.reasonId)
        name += "\n" + LoadString(problem.reasonId);
    return name;
}

}  // namespace

void ShowFileProblems(CNoticeStack& notices)
{
    CRegConfig::Flush();
    RetryUnwrittenFiles();

    // One notice lists all files, since of several notices only the newest are visible.
    std::map<FileProblem::Kind, std::vector<CString>> files;
    for (const FileProblem& problem : TakeFileProblems()) {
        MainLog().Error("{}: {}", problem.file.string(), problem.detail);
        // Grouping by kind keeps the two texts apart: two damaged files and one unwritten file
        // give two notices, the first with two names.
        files[problem.kind].push_back(NameOf(problem));
    }
    for (const auto& [kind, names] : files) {
        const bool isDamaged = kind == FileProblem::Kind::Damaged;
        const CString text = LoadString(isDamaged ? IDS_FILE_DAMAGED : IDS_FILE_NOT_WRITTEN);
        notices.Show({.text = Format(text, Join(names, "\n")), .mustBeSeen = isDamaged});
    }
}

void ShowUnwrittenFiles(CWnd* owner)
{
    CRegConfig::Flush();
    // The box appears only if files are still unwritten after this last attempt.
    if (const std::vector<Path> lost = RetryUnwrittenFiles(); !lost.empty())
        ShowMessageBox(owner, Format(LoadString(IDS_FILE_NOT_WRITTEN), NamesOf(lost)), MB_ICONEXCLAMATION);
}
