// CvelDoc: finds out what has changed, and saves it.
#include "app/UrlMacros.h"
#include "app/commands/PageCommands.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/log/Log.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/Bookmarks.h"
#include "pages/model/PageMerge.h"
#include "pages/view/PageServices.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PageView.h"
#include "platform/core/ScopeExit.h"

namespace {

constexpr UINT IDS_OPEN_FAILED = 35042;         // 開啟檔案失敗 ...
constexpr UINT IDS_SAVE_FAILED = 35043;         // 儲存頁面檔案失敗 ...
constexpr UINT IDS_SAVE_LAYOUT_FAILED = 35045;  // 儲存式樣檔案失敗 ...
constexpr UINT IDS_SAVE_CHANGES = 61699;        // 是否儲存對 %s 的變更？
constexpr UINT IDS_SAVE_BESIDE = 61701;         // %s 的版面已在別處變更並儲存 ...

void ShowFileError(CWnd* owner, UINT formatId, cstr name, const Error& error)
{
    const CString reason = error.textId ? LoadString(error.textId) : error.detail;
    MainLog().Error("{}: {} ({})", name, reason, error.detail);
    const Path file = ResolvePath(name);
    const bool isOurs = file.native().starts_with((DataFolder() / "").native());
    ShowMessageBox(owner, Format(LoadString(formatId),
                                 isOurs ? CString(file.lexically_relative(DataFolder()).string()) : name, reason));
}

// True when the page's file is in the data folder, or the page is a built-in one. A link may lead to a file elsewhere,
// which must not be overwritten without a question.
bool LiesInDataFolder(cstr path)
{
    std::error_code failure;
    const Path file = std::filesystem::weakly_canonical(ResolvePath(ExpandUrlMacros(path)), failure);
    return !GetRcFileName(path).empty() || file.native().starts_with((DataFolder() / "").native());
}

// The subject of notes about unsaved pages
CString UnsavedIn(cstr workspace)
{
    return workspace + "\\Unsaved";
}

// Returns a file in `folder` that does not exist yet, for a page with this title.
Path NewPageFile(const Path& folder, cstr title)
{
    const auto fileOf = [&](cstr name) { return folder / (name + ".velp").c_str(); };
    const auto isTaken = [&](cstr name) { return FileExists(fileOf(name)); };
    // "alpha(1)", left unsaved again, becomes "alpha(2)" and not "alpha(1)(1)".
    const int number = title.ReverseFind('(') + 1;
    const CString original = title.Left(number - 1);
    const bool isNumbered = ParseNumber<int>(GetSubstringBefore(title.Mid(number), ")")) && isTaken(original);
    return fileOf(MakeUniqueBookmarkName(isNumbered ? original : title, isTaken));
}

}  // namespace

int CvelDoc::GetModifiedLevel() const
{
    return File().HasUnsavedDrawings() ? int{Modified::Settings} : m_changes.level;
}

void CvelDoc::SetModifiedLevel(int level, BOOL updateTitles, BOOL force)
{
    m_mayClose = m_mayClose && level < Modified::Settings;
    if (!force && level != 0)
        level = std::max(level, m_changes.level);
    if (!m_pages)
        return;
    // m_changes.found is null while the page is being opened, when there are no new drawings yet.
    if (level >= Modified::Settings && m_changes.found && ShareDrawings())
        return;
    if (level == 0)
        m_changes.found = m_pages->Clone();
    else if (GetView())
        GetView()->AutoSaveSoon();
    if (std::exchange(m_changes.level, level) != level && updateTitles)
        UpdateFrameTitles();
}

// Returns the title with a "*" for each level of unsaved changes. A built-in page has none if its changes are saved
// without a question.
CString CvelDoc::GetMarkedTitle() const
{
    return GetTitle() + (IsSystemPage() && !HasUnsavedWork() ? CString() : CString(GetModifiedLevel(), '*'));
}

bool CvelDoc::CanSave() const
{
    return m_pages && !IsSystemPage() && (GetAppIni().editSystemPage || GetActivePageData()->Content.empty());
}

BOOL CvelDoc::DoFileSave()
{
    if (!HasOwnFile() || !LiesInDataFolder(m_url.GetPath()))
        return DoSaveAs();
    SaveCopiesBeforeNewPanes();
    if (IsOutdated() && HasOtherPanesInFile())
        return ShowMessageBox(GetView(), Format(LoadString(IDS_SAVE_BESIDE), GetTitle()), MB_OKCANCEL) == IDOK
               && DoSaveAs();
    return SaveTo(m_url.GetPath(), PageForm::WithLists);
}

BOOL CvelDoc::DoSaveAs()
{
    const auto ask = GetPageServices().askPageSavePath;
    CSingleDBChecker guard;
    if (!m_pages || !ask || !guard.Check(GetView()))
        return FALSE;
    const std::optional<PageSaveChoice> choice = ask(*GetView(), HasOwnFile() ? m_url.GetPath() : CString());
    if (!choice)
        return FALSE;

    // The first page has the document's name until the user renames it: saving under a new name renames both.
    CPageData& first = *m_pages->GetPage(0);
    const CString pageName = first.Name, title = choice->file.stem().string();
    if (pageName == GetTitle() && pageName != title)
        first.Name = m_pages->MakeUniquePageName(title);
    if (!SaveTo(choice->file.string(), choice->asSystemPage ? PageForm::System : PageForm::WithLists)) {
        first.Name = pageName;
        return FALSE;
    }
    if (auto* view = dynamic_cast<CPageViewWnd*>(GetRootWindow()))
        view->ShowActivePage();

    m_pages->System = choice->asSystemPage;
    MoveTo(choice->file);
    return TRUE;
}

void CvelDoc::MoveTo(const Path& file)
{
    const CString former = m_url.GetPath();
    m_changes.isPartial = false;
    m_url.Set(UrlKind::Page, file.string());
    m_history.GetRecord()->url = m_url;
    SetTitle(TitleOf(m_url));
    RecordVisit();
    DropDrawings(former);
}

std::vector<CString> CvelDoc::SaveBeside()
{
    m_mayClose = true;
    std::vector<CString> names;
    const auto save = [&](cstr title, CMultiPageData& pages, const std::function<Result<>(const Path&)>& write) {
        const Path file = NewPageFile(GetConfig().GetUserPageFolder(), title);
        pages.BecomeOwn();
        if (const Result<> saved = write(file); !saved)
            return MainLog().Error("{}: {}", file.string(), saved.error().detail);
        names.push_back(file.stem().string());
    };
    if (HasWorkToLose()) {
        save(GetTitle(), *m_pages, [&](const Path& file) {
            const Result<> saved = WriteTo(file.string(), PageForm::WithLists);
            if (saved)
                MoveTo(file);
            return saved;
        });
    }
    for (const CNavRecord* visit : m_history.GetUnsavedVisits()) {
        const std::optional<std::string> bytes = visit->LoadCopy();
        if (const Result<LoadedPage> left = bytes ? ParsePageFile(*bytes, CarriedLists::Leave) : Error{})
            save(visit->title, *left->pages, [&](const Path& file) {
                const Result<> saved = SavePageFile(file, *left->pages);
                CNavRecord& record = *m_history.GetRecord(*m_history.FindOffset(visit));
                record.isUnsaved = !saved;
                if (saved)
                    record.kept.reset();
                // forgets the copy in the history, so that going back opens the page's file
                if (saved && !record.url.GetPath().empty()) {
                    DropDrawings(record.url.GetPath());
                    record.DropCopy();
                }
                return saved;
            });
    }
    return names;
}

std::vector<Path> CvelDoc::SaveKeptPages(cstr workspace)
{
    std::vector<Path> saved;
    for (cstr note : CCrashNote::GetLeft(UnsavedIn(workspace))) {
        const Path kept = note.c_str();
        const Result<std::string> bytes = ReadFile(kept);
        if (!bytes)
            continue;  // saved at an earlier login, which could not write another page
        const Path file = NewPageFile(GetConfig().GetUserPageFolder(), kept.stem().string());
        if (const Result<> written = WriteFileAtomically(file, *bytes); !written) {
            MainLog().Error("{}: {}", file.string(), written.error().detail);
            return saved;  // the notes stay for the next login
        }
        std::error_code ignored;
        std::filesystem::remove(kept, ignored);
        saved.push_back(file);
    }
    CCrashNote::Forget(UnsavedIn(workspace));
    return saved;
}

// Copies what only a question can save into a file of its own, in case the program dies.
void CvelDoc::KeepForNextStart()
{
    const CString workspace = NameInNotes();
    if (workspace.empty() || !m_pages)
        return;
    std::unique_ptr<CKeptPage>& kept = m_history.GetRecord()->kept;
    if (!HasWorkToLose())
        return kept.reset();
    if (!kept)
        kept = std::make_unique<CKeptPage>(NewPageFile(GetConfig().GetConfigFolder() / "Unsaved", GetTitle()),
                                           UnsavedIn(workspace));
    const auto pages = m_pages->Clone();
    pages->BecomeOwn();
    if (const Result<> saved = SavePageFile(kept->GetFile(), *pages); !saved)
        MainLog().Error("{}: {}", kept->GetFile().string(), saved.error().detail);
}

void CvelDoc::AutoSave()
{
    if (IsAutoSaveDue())
        DoFileSave();
}

bool CvelDoc::AutoSaveSilently()
{
    SaveCopiesBeforeNewPanes();
    const Result<> saved = IsAutoSaveDue() ? WriteTo(m_url.GetPath(), PageForm::WithLists) : Result<>();
    if (!saved)
        MainLog().Error("{}: {}", m_url.GetPath(), saved.error().detail);
    KeepForNextStart();
    return saved.has_value();
}

bool CvelDoc::NeedsSaveQuestion() const
{
    return (HasWorkToLose() && !IsAutoSaveDue()) || !m_history.GetUnsavedVisits().empty();
}

bool CvelDoc::AskAboutAll(const std::function<bool()>& each)
{
    const ScopeExit afterAll(ForgetAnswers);
    return each() && SaveChangedMeanwhile();
}

void CvelDoc::SaveAllBeside(const std::function<void()>& each)
{
    const ScopeExit afterAll(ForgetAnswers);
    each();
}

BOOL CvelDoc::SaveModified()
{
    bool mayClose = SaveOrAsk();
    const CNavRecord* shown = m_history.GetRecord();
    for (const CNavRecord* visit : m_history.GetUnsavedVisits()) {
        const CPageFile& file = CPageFile::Of(visit->url.GetPath());
        const bool isAtStake = visit->url.GetPath().empty() || visit->changes.level >= Modified::Settings
                               || (file.HasUnsavedDrawings() && !file.AreDrawingsRefused());
        mayClose = mayClose && (!isAtStake || !GoTo(visit) || SaveOrAsk());
    }
    if (mayClose)
        GoTo(shown);
    else
        ForgetAnswers();
    m_mayClose = mayClose;
    return mayClose;
}

bool CvelDoc::SaveChangedMeanwhile()
{
    const auto changed = std::ranges::find(OpenDocuments(), false, &CvelDoc::m_mayClose);
    if (changed == OpenDocuments().end())
        return true;
    if (CvelView* view = (*changed)->GetView(); view && (*changed)->NeedsSaveQuestion())
        view->GetTopLevelWindow()->SetForegroundWindow();
    return (*changed)->SaveModified() && SaveChangedMeanwhile();
}

void CvelDoc::ForgetAnswers()
{
    for (CvelDoc* document : OpenDocuments())
        document->m_mayClose = false;
    CPageFile::ForgetRefusals();
}

void CvelDoc::DropRefusedChanges()
{
    CPageFile::DropAllUnsavedDrawings();
    for (CvelDoc* document : OpenDocuments())
        document->ReturnToFile();
}

void CvelDoc::ReturnToFile()
{
    for (const CNavRecord* visit : m_history.GetUnsavedVisits()) {
        const int offset = *m_history.FindOffset(visit);
        if (visit->url.GetPath().empty())
            m_history.Remove(offset);
        else
            m_history.GetRecord(offset)->DropCopy();
    }
    if (!HasUnsavedWork())
        return ShowDrawings(m_url.GetPath());
    if (IsUntitled() || !Reload(m_url)) {
        std::ignore = Open(START_PAGE_URL, Recent::Skip);
        m_history.Remove(0);
    }
}

void CvelDoc::OnSaveLayout()
{
    CSingleDBChecker guard;
    if (!guard.Check(GetView()))
        return;
    const CLayout layout = GetActivePageData()->GetLayout();
    if (const std::optional<Path> file = GetPageServices().askLayoutSavePath(*GetView())) {
        if (const Result<> saved = SaveLayoutFile(*file, layout); !saved)
            ShowFileError(GetView(), IDS_SAVE_LAYOUT_FAILED, file->string(), saved.error());
    }
}

void CvelDoc::OnUpdateSave(CCmdUI* item)
{
    const PageServices& services = GetPageServices();
    if (item->m_nID == PageCommand::SaveLayout)
        item->Enable(m_pages && services.askLayoutSavePath);
    else if (item->m_nID == PageCommand::Save && IsSystemPage())
        item->Enable(HasUnsavedWork());
    else
        item->Enable(CanSave() && (services.askPageSavePath || (item->m_nID == PageCommand::Save && HasOwnFile())));
}

bool CvelDoc::IsOutdated() const
{
    return m_changes.revision != File().GetRevision();
}

// Returns the page in `file` with the changes that the user has made here. Null when the two cannot be merged.
std::shared_ptr<CMultiPageData> CvelDoc::MergeInto(const Result<LoadedPage>& file) const
{
    if (!m_changes.found || !file || file->isPartial)
        return nullptr;
    // Without a common tab, the file was replaced from outside, and its parts have new numbers. They get those of
    // m_changes.found, by which MergePageSets matches them.
    if (PairTabs(*file->pages, *m_changes.found).empty())
        SetPartIds(*file->pages, GetPartIds(*m_changes.found));
    return MergePageSets(*file->pages, *m_changes.found, *m_pages);
}

// True if another window has saved other panes, so that the changes made here do not fit the file.
bool CvelDoc::HasOtherPanesInFile() const
{
    const Result<LoadedPage> file = File().Read();
    return m_changes.found && file && !MergeInto(file);
}

// CanSaveUnasked returns whether the changes can be saved without asking the user. False if he has deleted the page's
// file, or if the file now has other panes.
bool CvelDoc::CanSaveUnasked() const
{
    return GetModifiedLevel() != 0 && HasOwnFile() && LiesInDataFolder(m_url.GetPath())
           && (IsSystemPage()
               || (FileExists(ResolvePath(ExpandUrlMacros(m_url.GetPath()))) && (!IsOutdated() || MergeWithFile())));
}

bool CvelDoc::IsAutoSaveDue() const
{
    return GetSysParam().AutoSavePage && CanSaveUnasked();
}

bool CvelDoc::HasUnsavedWork() const
{
    if (!m_pages || (IsSystemPage() && GetSysParam().AutoSavePage && !File().HasWriteFailed()))
        return false;
    return IsUntitled() ? !m_pages->IsEmpty() : GetModifiedLevel() >= Modified::Settings;
}

bool CvelDoc::HasWorkToLose() const
{
    return HasUnsavedWork() && (m_changes.level >= Modified::Settings || IsLastCopy());
}

void CvelDoc::SaveWhatNeedsNoQuestion()
{
    const bool isOnlyView = m_changes.level == Modified::View && !IsSystemPage();
    if (IsAutoSaveDue())
        DoFileSave();
    else if (isOnlyView && CanSaveUnasked())
        SaveTo(m_url.GetPath(), PageForm::WithLists, Drawings::Leave);
}

// SaveOrAsk saves the page if that needs no question, and otherwise asks the user whether to save it. False: he wants
// to keep the page open, or saving has failed.
bool CvelDoc::SaveOrAsk()
{
    SaveWhatNeedsNoQuestion();
    if (!HasWorkToLose() || (m_changes.level < Modified::Settings && File().AreDrawingsRefused()))
        return true;
    const int answer = ShowMessageBox(GetView(), Format(LoadString(IDS_SAVE_CHANGES), GetTitle()), MB_YESNOCANCEL);
    if (answer == IDNO && !IsUntitled())
        File().RefuseDrawings(IsLastCopy());
    return answer == IDNO || (answer == IDYES && DoFileSave());
}

BOOL CvelDoc::SaveTo(cstr path, PageForm form, Drawings drawings)
{
    const Result<> saved = WriteTo(path, form, drawings);
    const CString systemName = GetRcFileName(path);
    if (!saved)
        ShowSaveError(GetView(), systemName.empty() ? path : systemName, saved.error());
    return saved.has_value();
}

Result<> CvelDoc::WriteTo(cstr path, PageForm form, Drawings drawings)
{
    const CString systemName = GetRcFileName(path);
    const std::shared_ptr<CMultiPageData> merged =
        path == m_url.GetPath() ? MergeInto(File().Open(CarriedLists::Leave)) : nullptr;
    CPageFile& file = CPageFile::Of(path);
    if (merged && drawings == Drawings::Save)
        CPageFile::Draw(file.GetShownDrawings(), *merged);
    const CMultiPageData& pages = merged ? *merged : *m_pages;
    const Result<> saved = systemName.empty() ? SavePageFile(ResolvePath(ExpandUrlMacros(path)), pages, form)
                                              : SaveSystemPageCopy(systemName, pages);
    if (!saved) {
        file.OnWriteFailed();
        UpdateFrameTitles();
        return saved;
    }
    if (!CPageFile::AreSame(path, m_url.GetPath()))
        KeepUnsavedPages(path);
    file.OnWritten(pages, drawings);
    const bool isOutdated = IsOutdated();
    if (m_changes.level >= Modified::Settings || path != m_url.GetPath() || isOutdated)
        file.BeginRevision();
    // If another window has saved changes that are not shown here, the revision stays one behind, and this page counts
    // as outdated.
    m_changes.revision = file.GetRevision() - (merged && isOutdated ? 1 : 0);
    SetModifiedLevel(0);
    m_history.GetRecord()->kept.reset();
    ShowDrawings(path);
    if (const auto note = GetPageServices().onPageSaved)
        note(*this);
    return {};
}

void ShowOpenError(CWnd* owner, cstr name, const Error& error)
{
    // Shows only the page's name: the rest of an address, with symbols and tabs, means nothing to the user.
    CPageUrl url;
    const bool isPage = name.Contains("://") && url.Parse(name) && url.GetKind() == UrlKind::Page;
    ShowFileError(owner, IDS_OPEN_FAILED, isPage ? CString(Path(url.GetPath().c_str()).stem().string()) : CString(name),
                  error);
}

void ShowSaveError(CWnd* owner, cstr name, const Error& error)
{
    ShowFileError(owner, IDS_SAVE_FAILED, name, error);
}
