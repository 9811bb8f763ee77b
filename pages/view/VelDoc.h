#pragma once

#include "app/symbols/SymbolChange.h"
#include "pages/view/NavMgr.h"
#include "pages/view/PageFile.h"
#include "platform/frames/Document.h"
#include "platform/settings/CrashNote.h"

#include <utility>

class CChildViewWnd;
class CvelView;

// CvelDoc holds an address and, for a page, its page set. It lives as long as its work-space, and opens one address
// after the other. If an address cannot be opened, the document keeps the one before.
class CvelDoc : public CDocument {
public:
    CvelDoc();
    ~CvelDoc() override;

    enum class Recent { Record, Skip };

    // Opens an address, which the view then shows.
    Result<> Open(cstr url, Recent recent = Recent::Record, SymbolChange::By by = SymbolChange::By::User);
    // Opens the page from its file, without the changes that were made here. `url` is its address.
    Result<> Reload(const CPageUrl& url);
    void OpenNewPage(const CLayout& layout = {});
    void OpenFromPageSet(const CMultiPageData& source);  // opens an untitled copy that the user may change
    // Notes that this work-space shows `url`. If the program dies while the note lives, the next start does not open
    // the page by itself.
    CCrashNote NoteRisk(const CPageUrl& url) const;
    void TrustPage() { m_risk = {}; }  // called once the page has proved that it does not end the program
    // Returns the notice about the page that was opened last, but only once.
    std::optional<Error> TakeNotice() { return std::exchange(m_notice, std::nullopt); }
    void ResetSystemPage();
    bool HasNewerPanes() const;  // true if the page's panes were changed in another window, and nothing is unsaved here
    void TakeOverPanes();        // as long as the user loses nothing by that
    // Returns who has opened the page: the user, the program or a timer. A page that he has not opened himself does not
    // take the focus from where he is typing.
    SymbolChange::By WhoOpens() const { return m_openedBy; }

    // History
    const CNavMgr& GetHistory() const { return m_history; }
    Result<> GoBy(int offset);  // a visit that cannot be opened is removed from the history
    // SetPageUrl and AddVisit only store an address, for a view that has gone there by itself.
    // SetPageUrl changes the address of the current visit; `by` tells who has led there.
    void SetPageUrl(const CPageUrl& url, SymbolChange::By by = SymbolChange::By::User);
    void AddVisit(const CPageUrl& url);  // adds a visit to the history
    // FollowView follows a web page that has gone to `url` by itself. `visits`: see CWebViewHost::m_onMoved.
    void FollowView(const CPageUrl& url, int visits);
    // Adapts the address and the history after a page file, or a folder of pages, was moved.
    void OnPagesMoved(const Path& from, const Path& to);
    void RecordVisit();  // puts the address into the list of recent pages

    const CPageUrl& GetPageUrl() const { return m_url; }
    // Returns an address that opens the page with the symbols, lists and tabs that it shows now.
    CString GetUrlToComeBack() const;
    // Returns the page's address. If the page was opened for a symbol, the address contains the one that is shown now.
    CPageUrl GetUrlForLink() const;
    // Null when the document shows no page.
    const std::shared_ptr<CMultiPageData>& GetMultiPageData() const { return m_pages; }
    CPageData* GetActivePageData() const { return m_pages ? m_pages->GetActivePage() : nullptr; }
    CChildViewWnd* GetRootWindow() const;
    bool IsPageDocument() const { return m_pages != nullptr; }
    bool IsWebPage() const { return m_url.GetKind() == UrlKind::Web || m_url.GetKind() == UrlKind::Web2; }
    bool IsStartPage() const { return m_url.GetModuleType() == 0; }
    // True when the address came with HELP_MARKER.
    bool GetHelpFlag() const { return !IsStartPage() && m_history.GetRecord() && m_history.GetRecord()->isHelp; }
    bool IsUntitled() const { return m_pages && m_url.GetPath().empty(); }
    bool IsSystemPage() const { return m_pages && m_pages->System; }
    static CString NextUntitledTitle();
    static CString TitleOf(const CPageUrl& url);

    // DoFileSave, DoSaveAs and AutoSave tell the user when saving fails.
    int GetModifiedLevel() const;  // 0 when nothing has changed, else a value of Modified
    // Stores how much was changed, as a value of Modified. Without `force`, a lower value than before is ignored,
    // except 0.
    void SetModifiedLevel(int level, BOOL updateTitles = TRUE, BOOL force = FALSE);
    bool CanSave() const;
    BOOL DoFileSave();  // asks for a name when the page has no file
    BOOL DoSaveAs();
    void AutoSave();          // saves only what needs no question
    bool AutoSaveSilently();  // like AutoSave, but only logs a failure
    static void AutoSaveAll();
    bool NeedsSaveQuestion() const;
    // AskAboutAll asks the user about all unsaved pages, and SaveAllBeside saves them as new pages. For this `each`
    // must call SaveModified, or SaveBeside, for every open document.
    static bool AskAboutAll(const std::function<bool()>& each);
    static void SaveAllBeside(const std::function<void()>& each);
    // Saves unsaved work as new pages without asking the user. Returns their names.
    std::vector<CString> SaveBeside();
    // Saves as new pages what was unsaved in a work-space, named as in notes, when the program died. Returns their
    // files.
    static std::vector<Path> SaveKeptPages(cstr workspace);
    // Runs `replace`, which brings the watch lists of another user or machine. Pages without changes before count as
    // unchanged afterwards, even if they show another list then.
    static void ReplaceLists(const std::function<void()>& replace);
    // Forgets what is known about all page files, after these were replaced. Pages that are opened later then share
    // nothing with those that are still shown.
    static void OnFilesReplaced();

    CString GetMarkedTitle() const;  // the title with "*" when something is not saved
    void SetTitle(cstr title) override;
    BOOL OnOpenDocument(cstr url) override { return Open(url).has_value(); }
    BOOL SaveModified() override;  // shows each unsaved page of the history, and asks about it
    // Drops the changes that the user did not want to save: all pages return to the state of their files.
    static void DropRefusedChanges();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnSave() { DoFileSave(); }
    void OnSaveAs() { DoSaveAs(); }
    void OnSaveLayout();
    void OnUpdateSave(CCmdUI* item);
    void OnGo(UINT command);
    void OnUpdateGo(CCmdUI* item);

    // Opening
    Result<LoadedPage> LoadContent(const CPageUrl& url) const;
    void Show(const CPageUrl& url, LoadedPage content, cstr title);
    void ShowUntitled(std::shared_ptr<CMultiPageData> pages);
    CvelView* GetView() const;
    CString NameInNotes() const;
    void AnnouncePage() const;

    // History
    void SaveStateBeforeLeave();
    void KeepUsedRoot();  // keeps the website that the user leaves at the present visit, if he was at work there
    bool GoTo(const CNavRecord* visit);

    // All open documents, and those among them that show the same page
    static std::vector<CvelDoc*>& OpenDocuments();
    static std::vector<CvelDoc*> FindOpen(cstr path);
    std::vector<CvelDoc*> FindCopies() const;
    bool IsArrangedAnew() const;
    bool LosesUsedTab(const CMultiPageData& next) const;  // true if `next` lacks a tab in which the user is at work
    void SaveCopiesBeforeNewPanes() const;
    static void ShowDrawings(cstr path);
    bool ShareDrawings();
    static void DropDrawings(cstr path);
    // called when another page was saved at `path`: open pages with unsaved work on the old file become untitled
    static void KeepUnsavedPages(cstr path);

    // Saving
    CPageFile& File() const { return CPageFile::Of(m_url.GetPath()); }
    bool HasOwnFile() const { return m_pages && !IsUntitled() && !m_changes.isPartial; }
    bool IsOutdated() const;
    std::shared_ptr<CMultiPageData> MergeInto(const Result<LoadedPage>& file) const;
    std::shared_ptr<CMultiPageData> MergeWithFile() const { return MergeInto(File().Read()); }
    bool HasOtherPanesInFile() const;
    bool CanSaveUnasked() const;
    bool IsAutoSaveDue() const;
    void SaveWhatNeedsNoQuestion();
    void KeepForNextStart();
    void ReturnToFile();
    bool HasUnsavedWork() const;
    bool IsLastCopy() const { return std::ranges::all_of(FindCopies(), &CvelDoc::m_mayClose); }
    bool HasWorkToLose() const;  // true if closing this page would lose changes that no other window shows
    bool SaveOrAsk();
    // saves pages that were changed in another window while the user was asked about one
    static bool SaveChangedMeanwhile();
    static void ForgetAnswers();
    void MoveTo(const Path& file);
    using Drawings = CPageFile::Drawings;
    BOOL SaveTo(cstr path, PageForm form, Drawings drawings = Drawings::Save);
    Result<> WriteTo(cstr path, PageForm form, Drawings drawings = Drawings::Save);

    CPageUrl m_url;
    std::shared_ptr<CMultiPageData> m_pages;
    PageChanges m_changes;
    CCrashNote m_risk;        // about the page that was just opened
    bool m_mayClose = false;  // true: the user was already asked about the changes on this page
    SymbolChange::By m_openedBy = SymbolChange::By::User;
    std::optional<Error> m_notice;
    CNavMgr m_history;
};

// Tells the user that `name` could not be opened, and why.
void ShowOpenError(CWnd* owner, cstr name, const Error& error);
void ShowSaveError(CWnd* owner, cstr name, const Error& error);
