// CvelDoc: one page in several work-spaces and windows. All of them show the same drawings at once, but only the one
// where they were drawn saves them; symbols and settings are each one's own. All of it meets in the file.
#include "app/UrlMacros.h"
#include "pages/model/PageMerge.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneMessages.h"

namespace {

std::vector<CvelDoc*>& OpenDocuments()
{
    static std::vector<CvelDoc*> documents;
    return documents;
}

void ShowDrawings(const CvelDoc& document, const CPaneData& tab)
{
    if (CChildViewWnd* root = document.GetRootWindow())
        root->SendMessageToDescendants(WM_DRAWINGS_CHANGED, ToParam(tab.GetToolSymbol().c_str()));
}

CString Without(cstr drawings, cstr others)
{
    return MergeDrawings(drawings, others, {});
}

void ChangeDrawings(CPaneData& tab, cstr before, cstr now)
{
    tab.SetToolDataCommand(MergeDrawings(tab.GetToolDataCommand(), before, now));
}

}  // namespace

CvelDoc::CvelDoc()
{
    OpenDocuments().push_back(this);
}

CvelDoc::~CvelDoc()
{
    WithdrawDrawings();
    std::erase(OpenDocuments(), this);
}

void CvelDoc::BeforeListsReplaced()
{
    for (CvelDoc* document : OpenDocuments()) {
        document->AutoSaveSilently();
        document->m_awaitsLists = document->m_modifiedLevel == 0;
    }
}

void CvelDoc::AfterListsReplaced()
{
    for (CvelDoc* document : OpenDocuments()) {
        if (std::exchange(document->m_awaitsLists, false))
            document->SetModifiedLevel(0);
    }
}

void CvelDoc::OnFilesReplaced()
{
    for (CvelDoc* document : OpenDocuments())
        document->m_isFormer = true;
}

std::vector<CvelDoc*> CvelDoc::FindCopies() const
{
    std::vector<CvelDoc*> copies;
    std::ranges::copy_if(OpenDocuments(), std::back_inserter(copies), [this](const CvelDoc* other) {
        return other != this && m_found && other->m_found && m_isFormer == other->m_isFormer && !IsUntitled()
               && !other->IsUntitled() && FileKeyOf(other->m_url.GetPath()) == FileKeyOf(m_url.GetPath());
    });
    return copies;
}

bool CvelDoc::IsArrangedAnew() const
{
    return m_found && GetPartIds(*m_pages) != GetPartIds(*m_found);
}

// Another copy could no longer save by itself what was changed a moment ago in a pane that goes now.
void CvelDoc::SaveCopiesBeforeNewPanes() const
{
    if (!IsAutoSaveDue() || !IsArrangedAnew())
        return;
    for (CvelDoc* copy : FindCopies()) {
        if (copy->IsAutoSaveDue() && !copy->IsArrangedAnew())
            std::ignore = copy->WriteTo(copy->m_url.GetPath(), PageForm::WithLists);
    }
}

bool CvelDoc::ReplaceDrawings(const CMultiPageData* source) const
{
    bool hasChanged = false;
    for (const auto& [drawn, tab] : PairTabs(source ? *source : *m_pages, *m_pages)) {
        const CString before = tab->GetToolDataCommand(), drawings = source ? drawn->GetToolDataCommand() : CString();
        if (CPaneData* found = FindTab(*m_found, *tab))  // another copy shows them, but they are in no file any more
            found->SetToolDataCommand(Without(found->GetToolDataCommand(), drawings));
        tab->SetToolDataCommand(source ? MergeDrawings(before, {}, drawings) : CString());
        ShowDrawings(*this, *tab);
        hasChanged = hasChanged || !drawings.empty() || tab->GetToolDataCommand() != before;
    }
    return hasChanged;
}

bool CvelDoc::HasNewerPanes() const
{
    if (!HasOwnFile() || !IsOutdated() || (HasUnsavedWork() && !IsAutoSaveDue()))
        return false;
    if (GetPartIds(*m_pages) != StateOf(m_url.GetPath()).partIds)
        return true;
    const Result<LoadedPage> file = LoadFile(m_url.GetPath(), CarriedLists::Leave);
    return file
           && !std::ranges::equal(GetAllTabs(*file->pages), GetAllTabs(*m_pages), {}, &CPaneData::GetMode,
                                  &CPaneData::GetMode);
}

void CvelDoc::TakeOverPanes()
{
    if (!HasNewerPanes())
        return;
    SaveWhatNeedsNoQuestion();
    if (GetPartIds(*m_pages) == StateOf(m_url.GetPath()).partIds) {
        std::ignore = GoBy(0);
    } else if (Result<LoadedPage> content = LoadContent(m_url)) {  // GoBy would show the symbols in the old order
        ActivateSameParts(*content->pages, *m_pages);
        Show(m_url, std::move(*content), CString(GetTitle()));
    }
}

// After a change here. The copies have found it so, as it were: it is not theirs to save. What one of them has drawn
// and not saved yet stays its own, though, wherever it is moved.
void CvelDoc::ShareDrawings() const
{
    for (const CvelDoc* copy : FindCopies()) {
        for (const auto& [own, other] : PairTabs(*m_pages, *copy->m_pages)) {
            const CString before = other->GetToolDataCommand(), now = own->GetToolDataCommand();
            if (before == now)
                continue;
            CPaneData *ownFound = FindTab(*m_found, *own), *found = FindTab(*copy->m_found, *other);
            if (ownFound && found) {
                const CString made = Without(now, before);
                const CString theirs = Without(Without(before, found->GetToolDataCommand()), now);
                ChangeDrawings(*found, before, theirs.empty() ? now : Without(now, made));
                ChangeDrawings(*ownFound, theirs, theirs.empty() ? CString() : made);
            }
            other->SetToolDataCommand(now);
            ShowDrawings(*copy, *other);
        }
    }
}

// When what is not saved goes from here, refused by the user or into another file
void CvelDoc::WithdrawDrawings() const
{
    for (const CvelDoc* copy : FindCopies()) {
        for (const auto& [own, other] : PairTabs(*m_pages, *copy->m_pages)) {
            const CPaneData* found = FindTab(*m_found, *own);
            if (!found || own->GetToolDataCommand() == found->GetToolDataCommand())
                continue;
            for (CPaneData* tab : {FindTab(*copy->m_found, *other), other}) {
                if (tab)
                    ChangeDrawings(*tab, own->GetToolDataCommand(), found->GetToolDataCommand());
            }
            ShowDrawings(*copy, *other);
        }
    }
}

// When it comes into view: another copy may show drawings that are in no file yet, and so may this one. Those of the
// file may have come there since this one was left.
void CvelDoc::JoinDrawings() const
{
    const std::vector<CvelDoc*> copies = FindCopies();
    const std::shared_ptr<CMultiPageData> file = copies.empty() && IsOutdated() ? MergeWithFile() : nullptr;
    const CMultiPageData* const source = copies.empty() ? file.get() : copies.front()->m_pages.get();
    if (!source)
        return;
    for (const auto& [own, other] : PairTabs(*m_pages, *source)) {
        if (CPaneData* found = FindTab(*m_found, *own)) {
            const CString before = found->GetToolDataCommand(), now = own->GetToolDataCommand();
            found->SetToolDataCommand(MergeDrawings(other->GetToolDataCommand(), now, before));
            own->SetToolDataCommand(MergeDrawings(other->GetToolDataCommand(), before, now));
            ShowDrawings(*this, *own);
        }
    }
    ShareDrawings();
}
