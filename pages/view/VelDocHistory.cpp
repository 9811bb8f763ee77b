// CvelDoc: leaving an address, and coming back to it.
#include "app/UrlMacros.h"
#include "app/commands/PageCommands.h"
#include "modules/common/Messages.h"
#include "pages/model/PageMerge.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/PageServices.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "platform/core/ScopeExit.h"

namespace {

// Turns a command into a distance in the history, negative for back. Ids above ForwardBase count
// forward and all others count back: ForwardBase + 3 gives 3, BackBase + 2 gives -2. So the
// numbered back ids must not lie above ForwardBase.
int OffsetOf(UINT command)
{
    if (command == PageCommand::Back || command == PageCommand::Forward)
        return command == PageCommand::Back ? -1 : 1;
    const auto number = static_cast<int>(command);
    return command > PageCommand::ForwardBase ? number - int{PageCommand::ForwardBase}
                                              : int{PageCommand::BackBase} - number;
}

}  // namespace

// A step to a visit that does not exist counts as success. If the page cannot be loaded, its
// record is removed, the error is returned, and the page shown so far stays.
Result<> CvelDoc::GoBy(int offset)
{
    CNavRecord* visit = m_history.GetRecord(offset);
    if (!visit)
        return {};
    // Comes before the revision check, since its AutoSave may write the very file that the other
    // visit shows and begin a new revision.
    SaveStateBeforeLeave();
    CCrashNote risk = NoteRisk(visit->url);
    // In a newer file the panes may show something else, and a web page that the user has left would have no place.
    const bool isFileNewer = !visit->isUnsaved && visit->leftWindows.empty()
                             && visit->changes.revision != CPageFile::Of(visit->url.GetPath()).GetRevision();
    const std::optional<std::string> bytes = isFileNewer ? std::nullopt : visit->LoadCopy();
    Result<LoadedPage> content = bytes ? ParsePageFile(*bytes, CarriedLists::Leave) : Error{};
    const bool isCopy = content.has_value();
    if (isCopy) {
        *content = {content->pages, std::nullopt, visit->changes.isPartial};
        // MergePageSets later matches the tabs with changes.found by these ids, so the parsed copy
        // needs those it had when it was left.
        SetPartIds(*content->pages, visit->partIds);
    } else {
        visit->leftWindows.clear();  // without the copy nobody knows their panes
        content = LoadContent(visit->urlToComeBack.GetKind() == UrlKind::None ? visit->url : visit->urlToComeBack);
    }
    if (!content) {
        m_history.Remove(offset);
        return content.error();
    }
    // Must precede MoveBy: until then GetRecord() is still the record of the page being left.
    KeepUsedRoot();
    m_history.MoveBy(offset);
    Show(visit->url, std::move(*content), CString(visit->title));
    m_risk = std::move(risk);
    // A page from the copy gets back its level of unsaved changes and the revision it was based
    // on, so that IsOutdated notices if the file has been saved since.
    if (isCopy) {
        SetModifiedLevel(visit->changes.level);
        m_changes.revision = visit->changes.revision;
        if (visit->changes.found)
            m_changes.found = visit->changes.found;
    }
    return {};
}

void CvelDoc::SetPageUrl(const CPageUrl& url, SymbolChange::By by)
{
    const ScopedValue openedBy(m_openedBy, std::max(m_openedBy, by));
    m_url = url;
    if (CNavRecord* visit = m_history.GetRecord(); visit && !IsStartPage())
        visit->url = url;
    AnnouncePage();
}

void CvelDoc::OnPagesMoved(const Path& from, const Path& to)
{
    const auto follow = [&](CPageUrl url) {
        const CString former = url.GetPath();
        if (url.FollowMove(from, to))
            CPageFile::OnMoved(former, url.GetPath());
    };
    follow(m_url);
    for (const CNavRecord* visit : m_history.GetUnsavedVisits())
        follow(visit->url);
    // Before SetTitle, which gives the record a new title only if its address equals m_url.
    m_history.OnPagesMoved(from, to);
    if (m_url.FollowMove(from, to))
        SetTitle(TitleOf(m_url));
}

void CvelDoc::AddVisit(const CPageUrl& url)
{
    SaveStateBeforeLeave();
    const bool isHelp = GetHelpFlag();
    m_history.AddVisit().isHelp = isHelp;
    SetPageUrl(url);
    SetTitle(TitleOf(url));
}

// Follows a step that the view has already made, so it loads no panes. A positive `visits` adds
// one record, zero removes the next one, and a negative number moves back, -2 by two records.
void CvelDoc::FollowView(const CPageUrl& url, int visits)
{
    const ScopedValue openedBy(m_openedBy, SymbolChange::By::Itself);
    if (visits > 0)
        return AddVisit(url);
    if (visits == 0)
        return m_history.RemoveNext();
    if (const CNavRecord* visit = m_history.GetRecord(visits)) {
        m_history.MoveBy(visits);
        SetPageUrl(visit->url);
        // leftRoot: the website as the user has left it at this visit. Without it, what he has typed there would be
        // gone. Posted, since the page that has moved here is still in its own function.
        PostCall(GetView()->GetSafeHwnd(), [this, visit] {
            // By the time this runs the user may have gone elsewhere. Comparing first means that
            // `visit` is read only while it is the current record.
            if (m_history.GetRecord() == visit && visit->leftRoot)
                GetView()->OnInitialUpdate();
        });
    }
}

void CvelDoc::RecordVisit()
{
    if (const auto record = GetPageServices().onPageVisited; record && !IsStartPage())
        record(*this);
}

void CvelDoc::SetTitle(cstr title)
{
    if (CNavRecord* visit = m_history.GetRecord(); visit && visit->url == m_url)
        visit->title = title;
    CDocument::SetTitle(title);
}

void CvelDoc::OnGo(UINT command)
{
    if (command == PageCommand::Back && GetRootWindow() && GetRootWindow()->CanGoBack())
        return GetRootWindow()->GoBack();
    const CNavRecord* visit = m_history.GetRecord(OffsetOf(command));
    // Copied now, because GoBy removes the record when opening fails.
    const CString title = visit ? visit->title : CString();
    if (const Result<> opened = GoBy(OffsetOf(command)); !opened)
        ShowOpenError(GetView(), title, opened.error());
    else if (const std::optional<Error> notice = TakeNotice())
        ShowError(GetView(), *notice);
}

void CvelDoc::OnUpdateGo(CCmdUI* item)
{
    const bool hasOwnStep = item->m_nID == PageCommand::Back && GetRootWindow() && GetRootWindow()->CanGoBack();
    item->Enable(hasOwnStep || m_history.GetRecord(OffsetOf(item->m_nID)));
}

void CvelDoc::SaveStateBeforeLeave()
{
    if (IsStartPage() || !m_history.GetRecord())
        return;
    CNavRecord& visit = *m_history.GetRecord();
    if (!m_pages)
        return visit.url.SetState(GetRootWindow() ? GetRootWindow()->GetPlace() : CString());
    // Saving comes first: it can reset the level and change the revision, which are then copied
    // into the record.
    AutoSave();
    visit.urlToComeBack.Parse(GetUrlToComeBack());
    visit.partIds = GetPartIds(*m_pages);
    visit.changes = m_changes;
    // An unchanged page needs no basis for a merge: when it is shown again from its copy,
    // SetModifiedLevel(0) clones a new one.
    if (m_changes.level == 0)
        visit.changes.found = nullptr;
    visit.isUnsaved = HasWorkToLose();
    KeepForNextStart();
    if (const Result<std::string> bytes = FormatPageFile(*m_pages, PageForm::Plain))
        visit.KeepCopy(*bytes);
}

void CvelDoc::KeepUsedRoot()
{
    if (CNavRecord* const visit = m_history.GetRecord(); visit && GetView())
        visit->leftRoot = GetView()->TakeUsedRoot();
}

// False if the visit is no longer in the history or its page fails to load. Offset 0 succeeds
// without loading the page again.
bool CvelDoc::GoTo(const CNavRecord* visit)
{
    const std::optional<int> offset = m_history.FindOffset(visit);
    return offset && (*offset == 0 || GoBy(*offset));
}
