// CvelDoc: the same page in several work-spaces and windows. All these copies of the page show the same drawings, and
// saving one copy saves them. Symbols and settings belong to each copy, and are merged into the file when that copy is
// saved.
#include "app/UrlMacros.h"
#include "pages/model/PageMerge.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/core/ScopeExit.h"

std::vector<CvelDoc*>& CvelDoc::OpenDocuments()
{
    static std::vector<CvelDoc*> documents;
    return documents;
}

CvelDoc::CvelDoc()
{
    OpenDocuments().push_back(this);
}

CvelDoc::~CvelDoc()
{
    std::erase(OpenDocuments(), this);
    DropDrawings(m_url.GetPath());
    for (const CNavRecord* visit : m_history.GetUnsavedVisits())
        DropDrawings(visit->url.GetPath());
}

void CvelDoc::AutoSaveAll()
{
    std::ranges::for_each(OpenDocuments(), &CvelDoc::AutoSaveSilently);
}

void CvelDoc::ReplaceLists(const std::function<void()>& replace)
{
    AutoSaveAll();
    std::vector<CvelDoc*> unchanged = OpenDocuments();
    std::erase_if(unchanged, [](const CvelDoc* document) { return document->m_changes.level != 0; });
    replace();
    for (CvelDoc* document : OpenDocuments()) {
        if (std::ranges::count(unchanged, document) > 0)
            document->SetModifiedLevel(0);
    }
}

void CvelDoc::OnFilesReplaced()
{
    CPageFile::ForgetAll();
    for (CvelDoc* document : OpenDocuments())
        document->m_history.DropCopies();
}

std::vector<CvelDoc*> CvelDoc::FindOpen(cstr path)
{
    std::vector<CvelDoc*> open;
    std::ranges::copy_if(OpenDocuments(), std::back_inserter(open), [&](const CvelDoc* document) {
        return document->m_changes.found && !document->IsUntitled()
               && CPageFile::AreSame(document->m_url.GetPath(), path);
    });
    return open;
}

std::vector<CvelDoc*> CvelDoc::FindCopies() const
{
    std::vector<CvelDoc*> copies = FindOpen(m_url.GetPath());
    std::erase(copies, this);
    return copies;
}

bool CvelDoc::IsArrangedAnew() const
{
    return m_changes.found && GetPartIds(*m_pages) != GetPartIds(*m_changes.found);
}

// Saves the changes of other windows before this one saves the page with other panes. Later they might no longer fit
// the file.
void CvelDoc::SaveCopiesBeforeNewPanes() const
{
    if (!IsAutoSaveDue() || !IsArrangedAnew())
        return;
    for (CvelDoc* copy : FindCopies()) {
        if (copy->IsAutoSaveDue() && !copy->IsArrangedAnew())
            std::ignore = copy->WriteTo(copy->m_url.GetPath(), PageForm::WithLists);
    }
}

bool CvelDoc::HasNewerPanes() const
{
    if (!HasOwnFile() || !IsOutdated() || (HasUnsavedWork() && !IsAutoSaveDue()))
        return false;
    if (GetPartIds(*m_pages) != File().GetPartIds())
        return true;
    const Result<LoadedPage> file = File().Read();
    return file
           && !std::ranges::equal(GetAllTabs(*file->pages), GetAllTabs(*m_pages), {}, &CPaneData::GetMode,
                                  &CPaneData::GetMode);
}

bool CvelDoc::LosesUsedTab(const CMultiPageData& next) const
{
    std::set<int> used;
    if (const CChildViewWnd* root = GetRootWindow())
        root->SendMessageToDescendants(WM_ASK_USED_TABS, ToParam(&used));
    for (const auto& tab : GetAllTabs(next))
        used.erase(tab->partId);
    return !used.empty();
}

void CvelDoc::TakeOverPanes()
{
    if (!HasNewerPanes())
        return;
    const ScopedValue openedBy(m_openedBy, SymbolChange::By::Itself);
    SaveWhatNeedsNoQuestion();
    if (Result<LoadedPage> content = LoadContent(m_url); content && !LosesUsedTab(*content->pages)) {
        ActivateSameParts(*content->pages, *m_pages);
        ShowSameSymbols(*content->pages, *m_pages);
        Show(m_url, std::move(*content), CString(GetTitle()));
    }
}

void CvelDoc::ShowDrawings(cstr path)
{
    for (CvelDoc* copy : FindOpen(path)) {
        for (const CPaneData* tab : CPageFile::Draw(CPageFile::Of(path).GetShownDrawings(), *copy->m_pages)) {
            if (CChildViewWnd* root = copy->GetRootWindow())
                root->SendMessageToDescendants(WM_DRAWINGS_CHANGED, ToParam(tab->GetToolSymbol().c_str()));
        }
        copy->UpdateFrameTitles();
    }
}

// Shows the drawings on this page in all windows that have the same page open. Returns false when none have changed.
bool CvelDoc::ShareDrawings()
{
    if (!File().TakeDrawings(*m_pages))
        return false;
    for (CvelDoc* copy : FindOpen(m_url.GetPath())) {
        copy->m_mayClose = false;
        if (copy->GetView())
            copy->GetView()->AutoSaveSoon();
    }
    ShowDrawings(m_url.GetPath());
    return true;
}

// Removes the unsaved drawings of the page at `path`, unless a window that stays open still shows them.
void CvelDoc::DropDrawings(cstr path)
{
    if (!std::ranges::all_of(FindOpen(path), &CvelDoc::m_mayClose))
        return;
    CPageFile::Of(path).DropUnsavedDrawings();
    ShowDrawings(path);
}

// KeepUnsavedPages turns open pages with unsaved work on the file `path` into untitled pages, so that the user is still
// asked about them.
void CvelDoc::KeepUnsavedPages(cstr path)
{
    const CPageUrl untitled(UrlKind::Page, "");
    for (CvelDoc* document : OpenDocuments()) {
        for (const CNavRecord* visit : document->m_history.GetUnsavedVisits()) {
            if (CPageFile::AreSame(visit->url.GetPath(), path))
                document->m_history.GetRecord(*document->m_history.FindOffset(visit))->url = untitled;
        }
    }
    for (CvelDoc* copy : FindOpen(path)) {
        if (copy->HasUnsavedWork()) {
            copy->m_changes.level = copy->GetModifiedLevel();
            copy->m_url = copy->m_history.GetRecord()->url = untitled;
        }
    }
}
