// CvelDoc: opening an address. Its history is in VelDocHistory.cpp, its saving in VelDocSaving.cpp, what it shares with
// other copies of its page in VelDocCopies.cpp.
#include "pages/view/VelDoc.h"

#include "app/UrlMacros.h"
#include "app/commands/PageCommands.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/Messages.h"
#include "modules/lists/RcFile.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/MenuConfig.h"
#include "pages/model/PageErrors.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDocTemplate.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PageView.h"
#include "platform/core/ScopeExit.h"

namespace {

constexpr UINT IDS_UNTITLED = 61443;  // 未命名%d
constexpr UINT IDS_ASK_RESET_PAGE = 61700;  // %s 的版面、商品與各項設定都將回復為出廠值。確定要回復嗎？
constexpr UINT IDS_ASK_DELETE_LINES = 61702;  // 是否一併刪除此頁面所有商品的分析線？
constexpr int lastUntitledNumber = 9999;

// Some built-in pages have a form for narrow windows, with the greatest width at the end of its name. An address that
// contains "FitMonitor" means the form for this window. Without such a form, changes to the page hold at every width.
void FitToWidth(CPageUrl& url, int width)
{
    const CString name = GetRcFileName(url.GetPath()), suffix = width <= 800 ? "_800" : width <= 1024 ? "_1024" : "";
    CString query = url.GetQuery();
    if (query.Replace("FitMonitor", "") == 0 || name.empty())
        return;
    const bool hasForm = velRcLoadFile(name + suffix) != velRcLoadFile(name);
    url.Set(UrlKind::Page, url.GetPath() + (hasForm ? suffix : ""), query);
}

// Returns the names of all that one file holds. Each may be a page of its own to the user: the menus have some of them.
CString NamesOfParts(const CMultiPageData& pages)
{
    std::vector<CString> names;
    for (const auto& page : pages.pages) {
        if (pages.GetPageCount() > 1)
            names.push_back(page->Name);
        std::ranges::transform(page->GetTabs(), std::back_inserter(names), &CPaneData::GetPaneName);
    }
    std::erase(names, "");
    return Join(names, "、");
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

Result<> CvelDoc::Open(cstr text, Recent recent, SymbolChange::By by)
{
    const ScopedValue openedBy(m_openedBy, std::max(m_openedBy, by));
    CString plain = text;
    const bool isHelp = plain.Replace(HELP_MARKER, "") > 0;
    const bool replacesVisit = plain.Replace(";ReplaceCurNav", "") > 0;
    CPageUrl url;
    if (!url.Parse(plain))
        return Error{IDS_BAD_URL, {}};
    if (url.GetKind() == UrlKind::Page && url.GetPath().empty()) {
        OpenNewPage();
        return {};
    }

    if (const CWnd* view = GetView())
        FitToWidth(url, view->GetTopLevelWindow()->GetClientRect().Width());
    const CWaitCursor wait;
    SaveStateBeforeLeave();
    CCrashNote risk = NoteRisk(url);
    Result<LoadedPage> content = LoadContent(url);
    if (!content)
        return content.error();
    if (content->pages)  // removes ";PG," and ";Tabs,", which only say what the page shows at first
        url.Set(UrlKind::Page, url.GetPath(), GetSubstringBefore(GetSubstringBefore(url.GetQuery(), ";PG,"), ";Tabs,"));
    if (url.GetModuleType() != 0) {
        KeepUsedRoot();
        CNavRecord* const shown = m_history.GetRecord();
        // A visit with work stays behind ←: the user's unsaved changes, or what he has typed into a web page.
        const bool hasWork = shown && (shown->isUnsaved || shown->leftRoot || LosesUsedTab(CMultiPageData()));
        const bool reuses = shown && !hasWork && (replacesVisit || shown->url == url);
        CNavRecord& visit = reuses ? *shown : m_history.AddVisit();
        visit.DropCopy();
        visit.url = url;
        visit.isHelp = isHelp;
    }
    Show(url, std::move(*content), TitleOf(url));
    m_risk = std::move(risk);
    // Profiles and web pages are recorded later, since their names are known only after loading.
    if (recent == Recent::Record && !IsWebPage() && url.GetKind() != UrlKind::Profile)
        RecordVisit();
    return {};
}

CCrashNote CvelDoc::NoteRisk(const CPageUrl& url) const
{
    const CString place = NameInNotes();
    if (place.empty() || url.GetModuleType() == 0)
        return {};
    CCrashNote::Forget(place);
    // A new page is not noted: its address would open an empty one.
    return url.GetPath().empty() ? CCrashNote() : CCrashNote(place, MacroizeUrl(url.GetUrl()));
}

Result<> CvelDoc::Reload(const CPageUrl& url)
{
    SetModifiedLevel(0);
    return Open(url.GetUrl() + ";ReplaceCurNav", Recent::Skip);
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
    pages->BecomeOwn();
    ShowUntitled(std::move(pages));
}

void CvelDoc::ResetSystemPage()
{
    const CString parts = NamesOfParts(*m_pages);
    if (!AskUser(GetView(), Format(LoadString(IDS_ASK_RESET_PAGE), parts.empty() ? GetTitle() : parts)))
        return;
    AutoSaveSilently();
    const CString path = m_url.GetPath(), name = GetRcFileName(path);
    CPageFile& file = File();
    const auto hasLines = [](const CPageFile::DrawingsByTab& drawings) {
        return !std::ranges::all_of(drawings | std::views::values, &CString::empty);
    };
    if ((hasLines(file.GetStoredDrawings()) || hasLines(file.GetShownDrawings()))
        && AskUser(GetView(), LoadString(IDS_ASK_DELETE_LINES)))
        file.ForgetDrawings();
    const CPageFile::DrawingsByTab stored = file.GetStoredDrawings();
    velRcDoResetSysFileByName(name);
    file.BeginRevision();
    const Result<LoadedPage> fresh = file.Open(CarriedLists::Leave);
    if (fresh && !CPageFile::Draw(stored, *fresh->pages).empty()) {
        if (const Result<> saved = SaveSystemPageCopy(name, *fresh->pages); !saved)
            ShowSaveError(GetView(), name, saved.error());
    }
    if (const Result<> opened = Reload(m_url); !opened)
        ShowOpenError(GetView(), GetTitle(), opened.error());
}

CString CvelDoc::GetUrlToComeBack() const
{
    if (!m_pages || IsUntitled())
        return m_url.GetUrl();
    const CString url = m_url.GetUrl() + (m_url.GetQuery().empty() ? "?" : "");
    return url + (HasUnsavedWork() && m_changes.found ? *m_changes.found : *m_pages).GetShownTabs();
}

// Returns the page's address. If the page was opened for a symbol, the address has the one that is shown now.
CPageUrl CvelDoc::GetUrlForLink() const
{
    const UrlKind kind = m_url.GetKind();
    const CString& query = m_url.GetQuery();
    const CString opened = query.substr(0, query.find_first_of("|;"));
    const CPageData* page = GetActivePageData();
    const CModeData* settings = page ? page->GetActivePaneData(page->Active)->GetActiveModeData() : nullptr;
    CString shown;
    // Asks the pane's settings for the symbol first. In a table of options GetShownSymbol may return a single contract,
    // but the page opens with the product.
    if (!(settings && settings->GetSymbol(shown) && !shown.empty()) && GetRootWindow())
        shown = GetRootWindow()->GetShownSymbol();
    const bool isOfSymbol =
        !shown.empty() && SymbolExists(opened) && (kind == UrlKind::Page || kind == UrlKind::Module);
    return isOfSymbol ? CPageUrl(kind, m_url.GetPath(), shown + query.substr(opened.size())) : m_url;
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

CString CvelDoc::TitleOf(const CPageUrl& url)
{
    if (const CString title = GetMenuConfig().GetUrlTitle(url.GetUrl()); !title.empty() && url.GetModuleType() != 0)
        return title;
    if (url.GetKind() != UrlKind::Page) {
        const RootWindowKind* kind = FindRootWindowKind(url);
        return kind && kind->titleId ? LoadString(kind->titleId) : CString();
    }
    if (const CString builtIn = GetRcFileName(url.GetPath()); !builtIn.empty())
        // Built-in pages have the same file name in all languages, so it is translated here.
        return TranslateText(WithoutScreenWidth(builtIn));
    const CString name = url.GetPath().substr(url.GetPath().find_last_of("/\\") + 1);
    return name.substr(0, name.rfind('.'));
}

Result<LoadedPage> CvelDoc::LoadContent(const CPageUrl& url) const
{
    const RootWindowKind* kind = FindRootWindowKind(url);
    if (!kind)
        return Error{url.GetKind() == UrlKind::Module ? IDS_NO_SUCH_MODULE : IDS_BAD_URL, {}};
    if (const Result<> allowed = kind->check ? kind->check(url, GetView()) : Result<>(); !allowed)
        return allowed.error();
    if (url.GetKind() != UrlKind::Page)
        return LoadedPage{};
    Result<LoadedPage> content = CPageFile::Of(url.GetPath()).Open(CarriedLists::Join);
    if (content)
        content->pages->ApplyUrlParam(url.GetQuery());
    return content;
}

void CvelDoc::Show(const CPageUrl& url, LoadedPage content, cstr title)
{
    if (CChildViewWnd* root = GetRootWindow())
        root->ReleaseDocumentData();
    m_url = url;
    m_pages = std::move(content.pages);
    m_changes = {.revision = File().GetRevision(), .isPartial = content.isPartial};
    m_notice = std::move(content.notice);
    SetTitle(title);
    AnnouncePage();
    if (CvelView* view = GetView())
        view->OnInitialUpdate();
    SetModifiedLevel(0);  // while panes set themselves up they report changes that the user has not made
    m_mayClose = false;
    ShowDrawings(url.GetPath());
}

void CvelDoc::ShowUntitled(std::shared_ptr<CMultiPageData> pages)
{
    SaveStateBeforeLeave();
    KeepUsedRoot();
    const CPageUrl url(UrlKind::Page, "");
    m_history.AddVisit().url = url;
    Show(url, {std::move(pages)}, NextUntitledTitle());
    m_risk = NoteRisk(url);
}

CvelView* CvelDoc::GetView() const
{
    return dynamic_cast<CvelView*>(GetFirstView());
}

CString CvelDoc::NameInNotes() const
{
    const auto* workspaces = static_cast<const CvelDocTemplate*>(GetDocTemplate());
    return workspaces ? workspaces->NameInNotes(*this) : CString();
}

void CvelDoc::AnnouncePage() const
{
    if (const auto* workspaces = static_cast<const CvelDocTemplate*>(GetDocTemplate()))
        workspaces->AnnouncePage(*this);
}
