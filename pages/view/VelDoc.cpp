#include "pages/view/VelDoc.h"

#include "app/UrlMacros.h"
#include "app/settings/AppIni.h"
#include "app/settings/SysParam.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/RcFile.h"
#include "modules/log/Log.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageErrors.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/PageCommands.h"
#include "pages/view/PageServices.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PageView.h"

namespace {

constexpr UINT IDS_OPEN_FAILED = 35042;         // 開啟檔案失敗 ...
constexpr UINT IDS_SAVE_FAILED = 35043;         // 儲存頁面檔案失敗 ...
constexpr UINT IDS_SAVE_LAYOUT_FAILED = 35045;  // 儲存式樣檔案失敗 ...
constexpr UINT IDS_START_PAGE = 47291;          // 起始頁
constexpr UINT IDS_UNTITLED = 61443;            // 未命名%d
constexpr UINT IDS_SAVE_CHANGES = 61699;        // 是否儲存對 %s 的變更？
constexpr int lastUntitledNumber = 9999;

void ShowFileError(CWnd* owner, UINT formatId, cstr name, const Error& error)
{
    CString reason = error.textId ? LoadString(error.textId) : error.detail;
    if (error.textId && !error.detail.empty())
        reason += " (" + error.detail + ")";
    MainLog().Error("{}: {}", name, reason);
    ShowMessageBox(owner, Format(LoadString(formatId), name, reason));
}

CString TitleOf(const CPageUrl& url)
{
    if (url.GetModuleType() == 0)
        return LoadString(IDS_START_PAGE);
    if (const CString title = GetMenuConfig().GetUrlTitle(url.GetUrl());
        !title.empty() || url.GetKind() != UrlKind::Page)
        return title;
    const CString name = url.GetPath().substr(url.GetPath().find_last_of("/\\") + 1);
    return name.substr(0, name.rfind('.'));
}

// Counts how often a file has got new settings. Several work-spaces and their histories may hold the same page:
// an older copy must not go over a newer file unasked.
int& RevisionOf(cstr path)
{
    static std::map<CString, int> revisions;
    const CString systemName = GetRcFileName(path);
    return revisions[systemName.empty() ? CString(ResolvePath(ExpandUrlMacros(path)).string()) : systemName];
}

int OffsetOf(UINT command)
{
    if (command == PageCommand::Back || command == PageCommand::Forward)
        return command == PageCommand::Back ? -1 : 1;
    const auto number = static_cast<int>(command);
    return command > PageCommand::ForwardBase ? number - int{PageCommand::ForwardBase}
                                              : int{PageCommand::BackBase} - number;
}

}  // namespace

const MessageMap CvelDoc::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{PageCommand::Save}, &CvelDoc::OnSave},
        {Command{PageCommand::SaveAs}, &CvelDoc::OnSaveAs},
        {Command{PageCommand::SaveLayout}, &CvelDoc::OnSaveLayout},
        {UpdateCommand{PageCommand::Save, PageCommand::SaveLayout}, &CvelDoc::OnUpdateSave},
        {Command{PageCommand::Back, PageCommand::Forward}, &CvelDoc::OnGo},
        {Command{PageCommand::BackBase + 1, PageCommand::LastForward}, &CvelDoc::OnGo},
        {UpdateCommand{PageCommand::Back, PageCommand::Forward}, &CvelDoc::OnUpdateGo},
    }};

Result<> CvelDoc::Open(cstr text, Recent recent)
{
    CString plain = text;
    plain.Replace(";KeloHELP", "");
    const bool replacesVisit = plain.Replace(";ReplaceCurNav", "") > 0 && m_history.GetRecord();
    CPageUrl url;
    if (!url.Parse(plain))
        return Error{IDS_BAD_URL, {}};
    if (url.GetKind() == UrlKind::Page && url.GetPath().empty()) {
        OpenNewPage();
        return {};
    }

    const CWaitCursor wait;
    SaveStateBeforeLeave();
    Result<LoadedPage> content = LoadContent(url);
    if (!content)
        return content.error();
    if (url.GetModuleType() != 0) {
        const bool reuses = replacesVisit && !m_history.GetRecord()->isUnsaved;
        CNavRecord& visit = reuses ? *m_history.GetRecord() : m_history.AddVisit();
        visit.DropCopy();
        visit.url = url;
    }
    Show(url, std::move(*content), TitleOf(url));
    if (recent == Recent::Record)
        RecordVisit();
    return {};
}

void CvelDoc::OpenNewPage(const CLayout& layout)
{
    auto pages = std::make_shared<CMultiPageData>(layout);
    pages->ShowTab = GetSysParam().SingleBigTab;
    ShowUntitled(std::move(pages));
}

void CvelDoc::OpenFromPageSet(const CMultiPageData& source)
{
    auto pages = source.Clone();
    if (pages->System)
        pages->System = pages->Lock = false;
    ShowUntitled(std::move(pages));
}

void CvelDoc::ResetSystemPage()
{
    velRcDoResetSysFileByName(GetRcFileName(m_url.GetPath()));
    m_modifiedLevel = 0;
    ++RevisionOf(m_url.GetPath());
    if (const Result<> opened = Open(m_url.GetUrl() + ";ReplaceCurNav", Recent::Skip); !opened)
        ShowOpenError(GetView(), GetTitle(), opened.error());
}

Result<> CvelDoc::GoBy(int offset)
{
    const CNavRecord* visit = m_history.GetRecord(offset);
    if (!visit)
        return {};
    SaveStateBeforeLeave();
    const bool isFileNewer = !visit->isUnsaved && visit->revision != RevisionOf(visit->url.GetPath());
    const std::optional<std::string> bytes = isFileNewer ? std::nullopt : visit->LoadCopy();
    Result<LoadedPage> content = bytes ? ParsePageFile(*bytes) : Error{};
    const bool isCopy = content.has_value();
    if (isCopy)
        *content = {content->pages, std::nullopt, visit->isPartial};
    else
        content = LoadContent(visit->url);
    if (!content) {
        m_history.Remove(offset);
        return content.error();
    }
    m_history.MoveBy(offset);
    Show(visit->url, std::move(*content), CString(visit->title));
    if (isCopy) {
        m_revision = visit->revision;
        SetModifiedLevel(visit->modifiedLevel);
    }
    return {};
}

CString CvelDoc::GetUrlToComeBack() const
{
    CString symbol, list;
    if (!m_pages || m_url.GetQuery().empty() || !GetRootWindow() || !GetRootWindow()->GetCurrentSymbol(symbol))
        return m_url.GetUrl();
    if (GetRootWindow()->GetCurrentListText(list))
        symbol += "|" + list;
    const int tab = GetActivePageData()->GetAssignedTab();
    return ComposePageUrl(UrlKind::Page, m_url.GetPath(),
                          fmt::format("{};PageTab,{};PaneTab,{}", symbol, m_pages->Active, tab));
}

CChildViewWnd* CvelDoc::GetRootWindow() const
{
    return GetView() ? GetView()->GetRootWindow() : nullptr;
}

CString CvelDoc::NextUntitledTitle()
{
    static int number = 0;
    number = number % lastUntitledNumber + 1;
    return Format(LoadString(IDS_UNTITLED), number);
}

void CvelDoc::SetModifiedLevel(int level, BOOL updateTitles, BOOL force)
{
    if (!force && level != 0)
        level = std::max(level, m_modifiedLevel);
    if (m_pages && std::exchange(m_modifiedLevel, level) != level && updateTitles)
        UpdateFrameTitles();
}

bool CvelDoc::CanSave() const
{
    return m_pages && !IsSystemPage() && (GetAppIni().editSystemPage || GetActivePageData()->Content.empty());
}

BOOL CvelDoc::DoFileSave()
{
    return HasOwnFile() ? SaveTo(m_url.GetPath(), PageForm::WithLists) : DoSaveAs();
}

BOOL CvelDoc::DoSaveAs()
{
    const auto ask = GetPageServices().askPageSavePath;
    CSingleDBChecker guard;
    if (!m_pages || !ask || !guard.Check(GetView()))
        return FALSE;
    const std::optional<PageSaveChoice> choice = ask(*GetView(), HasOwnFile() ? m_url.GetPath() : CString());
    if (!choice || !SaveTo(choice->file.string(), choice->asSystemPage ? PageForm::System : PageForm::WithLists))
        return FALSE;
    m_isPartial = false;
    m_pages->System = choice->asSystemPage;
    m_url.Set(UrlKind::Page, choice->file.string());
    m_history.GetRecord()->url = m_url;
    SetTitle(TitleOf(m_url));
    RecordVisit();
    return TRUE;
}

void CvelDoc::AutoSave()
{
    if (IsAutoSaveDue())
        DoFileSave();
}

void CvelDoc::AutoSaveSilently()
{
    if (const Result<> saved = IsAutoSaveDue() ? WriteTo(m_url.GetPath(), PageForm::WithLists) : Result<>(); !saved)
        MainLog().Error("{}: {}", m_url.GetPath(), saved.error().detail);
}

bool CvelDoc::NeedsSaveQuestion() const
{
    return (HasUnsavedWork() && !IsAutoSaveDue()) || !m_history.GetUnsavedVisits().empty();
}

void CvelDoc::SetTitle(cstr title)
{
    if (CNavRecord* visit = m_history.GetRecord(); visit && visit->url == m_url)
        visit->title = title;
    CDocument::SetTitle(title);
}

BOOL CvelDoc::SaveModified()
{
    if (!SaveOrAsk())
        return FALSE;
    const CNavRecord* shown = m_history.GetRecord();
    for (const CNavRecord* visit : m_history.GetUnsavedVisits()) {
        if (GoTo(visit) && !SaveOrAsk())
            return FALSE;
    }
    GoTo(shown);
    return TRUE;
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
    else
        item->Enable(CanSave() && (services.askPageSavePath || (item->m_nID == PageCommand::Save && HasOwnFile())));
}

void CvelDoc::OnGo(UINT command)
{
    const CNavRecord* visit = m_history.GetRecord(OffsetOf(command));
    const CString title = visit ? visit->title : CString();
    if (const Result<> opened = GoBy(OffsetOf(command)); !opened)
        ShowOpenError(GetView(), title, opened.error());
    else if (const std::optional<Error> notice = TakeNotice())
        ShowError(GetView(), *notice);
}

void CvelDoc::OnUpdateGo(CCmdUI* item)
{
    item->Enable(m_history.GetRecord(OffsetOf(item->m_nID)) != nullptr);
}

Result<LoadedPage> CvelDoc::LoadContent(const CPageUrl& url)
{
    if (!FindRootWindowMaker(url))
        return Error{url.GetKind() == UrlKind::Module ? IDS_NO_SUCH_MODULE : IDS_BAD_URL, {}};
    if (url.GetKind() != UrlKind::Page)
        return LoadedPage{};
    Result<LoadedPage> content = LoadPage(ExpandUrlMacros(url.GetPath()));
    if (content)
        content->pages->ApplyUrlParam(url.GetQuery());
    return content;
}

void CvelDoc::SaveStateBeforeLeave()
{
    if (!m_pages)
        return;
    AutoSave();
    CNavRecord& visit = *m_history.GetRecord();
    visit.modifiedLevel = m_modifiedLevel;
    visit.revision = m_revision;
    visit.isPartial = m_isPartial;
    visit.isUnsaved = HasUnsavedWork();
    if (const Result<std::string> bytes = FormatPageFile(*m_pages, PageForm::Plain))
        visit.KeepCopy(*bytes);
}

void CvelDoc::Show(const CPageUrl& url, LoadedPage content, cstr title)
{
    if (CChildViewWnd* root = GetRootWindow())
        root->ReleaseDocumentData();
    m_url = url;
    m_pages = std::move(content.pages);
    m_isPartial = content.isPartial;
    m_notice = std::move(content.notice);
    m_modifiedLevel = 0;
    m_revision = RevisionOf(url.GetPath());
    SetTitle(title);
    if (CvelView* view = GetView())
        view->OnInitialUpdate();
    SetModifiedLevel(0);  // panes that fill themselves have changed nothing
}

void CvelDoc::ShowUntitled(std::shared_ptr<CMultiPageData> pages)
{
    SaveStateBeforeLeave();
    const CPageUrl url(UrlKind::Page, "");
    m_history.AddVisit().url = url;
    Show(url, {std::move(pages)}, NextUntitledTitle());
}

void CvelDoc::RecordVisit()
{
    if (const auto record = GetPageServices().onPageVisited; record && !IsStartPage())
        record(*this);
}

bool CvelDoc::GoTo(const CNavRecord* visit)
{
    const std::optional<int> offset = m_history.FindOffset(visit);
    return offset && (*offset == 0 || GoBy(*offset));
}

bool CvelDoc::IsOutdated() const
{
    return m_revision != RevisionOf(m_url.GetPath());
}

// Nobody is asked about a system page, so there the last change of settings wins.
bool CvelDoc::IsAutoSaveDue() const
{
    if (m_modifiedLevel == 0 || !HasOwnFile() || !GetSysParam().AutoSavePage)
        return false;
    return !IsOutdated() || (IsSystemPage() && m_modifiedLevel >= Modified::Settings);
}

bool CvelDoc::HasUnsavedWork() const
{
    if (!m_pages || IsSystemPage())
        return false;
    return IsUntitled() ? !m_pages->IsEmpty() : m_modifiedLevel >= Modified::Settings;
}

// When saving fails the user is asked, and so may still close the window.
bool CvelDoc::SaveOrAsk()
{
    const bool isOnlyView = m_modifiedLevel == Modified::View && HasOwnFile() && !IsSystemPage() && !IsOutdated();
    if (IsAutoSaveDue() || isOnlyView)
        DoFileSave();
    if (!HasUnsavedWork())
        return true;
    const int answer = ShowMessageBox(GetView(), Format(LoadString(IDS_SAVE_CHANGES), GetTitle()), MB_YESNOCANCEL);
    return answer == IDNO || (answer == IDYES && DoFileSave());
}

BOOL CvelDoc::SaveTo(cstr path, PageForm form)
{
    const Result<> saved = WriteTo(path, form);
    if (!saved)
        ShowSaveError(GetView(), path, saved.error());
    return saved.has_value();
}

Result<> CvelDoc::WriteTo(cstr path, PageForm form)
{
    const CString systemName = GetRcFileName(path);
    const Result<> saved = systemName.empty() ? SavePageFile(ResolvePath(ExpandUrlMacros(path)), *m_pages, form)
                                              : SaveSystemPageCopy(systemName, *m_pages);
    if (!saved)
        return saved;
    if (m_modifiedLevel >= Modified::Settings || path != m_url.GetPath() || IsOutdated())
        ++RevisionOf(path);
    m_revision = RevisionOf(path);
    SetModifiedLevel(0);
    return {};
}

CvelView* CvelDoc::GetView() const
{
    return dynamic_cast<CvelView*>(GetFirstView());
}

void ShowOpenError(CWnd* owner, cstr name, const Error& error)
{
    ShowFileError(owner, IDS_OPEN_FAILED, name, error);
}

void ShowSaveError(CWnd* owner, cstr name, const Error& error)
{
    ShowFileError(owner, IDS_SAVE_FAILED, name, error);
}
