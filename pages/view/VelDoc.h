#pragma once

#include "app/symbols/SymbolChange.h"
#include "pages/view/NavMgr.h"
#include "pages/view/PageFile.h"
#include "platform/frames/Document.h"

#include <utility>

class CChildViewWnd;
class CvelView;

// CvelDoc: an address and, for a page, its page set. It lives as long as its work-space and is given one address after
// the other. Whatever fails leaves it as it was.
class CvelDoc : public CDocument {
public:
    CvelDoc();
    ~CvelDoc() override;

    enum class Recent { Record, Skip };

    // Opening; the view follows.
    Result<> Open(cstr url, Recent recent = Recent::Record, SymbolChange::By by = SymbolChange::By::User);
    void OpenNewPage(const CLayout& layout = {});
    void OpenFromPageSet(const CMultiPageData& source);  // a copy, untitled and free to be changed
    // a notice about what was opened last
    std::optional<Error> TakeNotice() { return std::exchange(m_notice, std::nullopt); }
    void ResetSystemPage();
    bool HasNewerPanes() const;  // another copy has changed the panes, and there is no unsaved work here
    void TakeOverPanes();
    // WhoOpens tells who brings the page that is being opened. Only a page opened by the user takes the keyboard.
    SymbolChange::By WhoOpens() const { return m_openedBy; }

    // History
    const CNavMgr& GetHistory() const { return m_history; }
    Result<> GoBy(int offset);  // a visit that cannot be opened is forgotten
    // For a root window that has moved on by itself; neither opens anything.
    void SetPageUrl(const CPageUrl& url);                 // the present visit has another address now
    void AddVisit(const CPageUrl& url);                   // a new visit has begun
    void OnPagesMoved(const Path& from, const Path& to);  // a file, or a folder with all it holds
    void RecordVisit();                                   // tells the list of recent pages

    // What is shown
    const CPageUrl& GetPageUrl() const { return m_url; }
    CString GetUrlToComeBack() const;  // a page opened with it shows the symbols that it shows now
    CPageUrl GetUrlForLink() const;    // the address with the symbol that is shown now, if the page was opened for one
    const std::shared_ptr<CMultiPageData>& GetMultiPageData() const { return m_pages; }  // null unless it is a page
    CPageData* GetActivePageData() const { return m_pages ? m_pages->GetActivePage() : nullptr; }
    CChildViewWnd* GetRootWindow() const;
    bool IsPageDocument() const { return m_pages != nullptr; }
    bool IsWebPage() const { return m_url.GetKind() == UrlKind::Web || m_url.GetKind() == UrlKind::Web2; }
    bool GetHelpFlag() const { return m_isHelp; }  // the address came with HELP_MARKER
    bool IsStartPage() const { return m_url.GetModuleType() == 0; }
    bool IsUntitled() const { return m_pages && m_url.GetPath().empty(); }
    bool IsSystemPage() const { return m_pages && m_pages->System; }
    static CString NextUntitledTitle();

    // Saving. These tell the user of a failure.
    int GetModifiedLevel() const;  // 0, or one of Modified
    // without `force`, only 0 lowers the level
    void SetModifiedLevel(int level, BOOL updateTitles = TRUE, BOOL force = FALSE);
    bool CanSave() const;
    BOOL DoFileSave();  // asks for a name when it has no file of its own
    BOOL DoSaveAs();
    void AutoSave();          // saves only what needs no question
    bool AutoSaveSilently();  // AutoSave when nobody can be told: a failure is logged
    static void AutoSaveAll();
    bool NeedsSaveQuestion() const;
    // For all open pages at once; `each` calls SaveModified or SaveBeside of each. False: the user keeps one open.
    static bool AskAboutAll(const std::function<bool()>& each);
    static void SaveAllBeside(const std::function<void()>& each);
    // Saves unsaved work as new pages, for a user who cannot be asked. Answers their names.
    std::vector<CString> SaveBeside();
    // Watch lists give way to others, of another user or machine. Panes whose list is missing there show some other
    // one meanwhile, but their pages keep it.
    static void BeforeListsReplaced();
    static void AfterListsReplaced();
    // Page files give way to others, too: pages opened from now on have nothing in common with those still shown.
    static void OnFilesReplaced();

    CString GetMarkedTitle() const;  // the title with "*" when something is not saved
    void SetTitle(cstr title) override;
    BOOL OnOpenDocument(cstr url) override { return Open(url).has_value(); }
    BOOL SaveModified() override;  // shows each unsaved page of the history in turn, and asks
    // Gives all pages the state of their files again: their user has been asked about the changes, and leaves.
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
    static CString TitleOf(const CPageUrl& url);
    Result<LoadedPage> LoadContent(const CPageUrl& url) const;
    void Show(const CPageUrl& url, LoadedPage content, cstr title, const CNavRecord* copied = nullptr);
    void ShowUntitled(std::shared_ptr<CMultiPageData> pages);
    CvelView* GetView() const;
    void AnnouncePage() const;

    // History
    void SaveStateBeforeLeave();
    bool GoTo(const CNavRecord* visit);

    // Other open copies of the page
    static std::vector<CvelDoc*>& OpenDocuments();
    static std::vector<CvelDoc*> FindOpen(cstr path);
    std::vector<CvelDoc*> FindCopies() const;
    bool IsArrangedAnew() const;
    void SaveCopiesBeforeNewPanes() const;
    static void ShowDrawings(cstr path);
    bool ShareDrawings();
    static void DropDrawings(cstr path);
    static void KeepUnsavedPages(cstr path);  // another page has taken the file at `path`

    // Saving
    CPageFile& File() const { return CPageFile::Of(m_url.GetPath()); }
    bool HasOwnFile() const { return m_pages && !IsUntitled() && !m_isPartial; }
    bool IsOutdated() const;
    std::shared_ptr<CMultiPageData> MergeInto(const Result<LoadedPage>& file) const;
    std::shared_ptr<CMultiPageData> MergeWithFile() const { return MergeInto(File().Read()); }
    bool HasOtherPanesInFile() const;
    bool CanSaveUnasked() const;
    bool IsAutoSaveDue() const;
    void SaveWhatNeedsNoQuestion();
    void ReturnToFile();
    bool HasUnsavedWork() const;
    bool IsLastCopy() const { return std::ranges::all_of(FindCopies(), &CvelDoc::m_mayClose); }
    bool HasWorkToLose() const;  // true: there is unsaved work that no other copy goes on showing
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
    // The page as the user found it, with the symbols of the address. Only what differs from it is saved.
    std::shared_ptr<const CMultiPageData> m_found;
    int m_modifiedLevel = 0;     // changed drawings do not count
    bool m_mayClose = false;     // the user has been asked about this copy
    bool m_awaitsLists = false;  // the page had no changes when the lists began to be replaced
    int m_revision = 0;          // the revision of the file when it was read or written here
    bool m_isPartial = false;    // the file holds more than could be read, and is never written
    bool m_isHelp = false;
    SymbolChange::By m_openedBy = SymbolChange::By::User;
    std::optional<Error> m_notice;
    CNavMgr m_history;
};

// "Opening failed", or "saving failed", with the name and the reason.
void ShowOpenError(CWnd* owner, cstr name, const Error& error);
void ShowSaveError(CWnd* owner, cstr name, const Error& error);
