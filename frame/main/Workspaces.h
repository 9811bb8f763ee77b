#pragma once

#include "app/MainFrameInterface.h"
#include "frame/main/LastPages.h"
#include "pages/view/VelDocTemplate.h"
#include "platform/core/Files.h"
#include "platform/menus/Menu.h"
#include "platform/windows/CmdTarget.h"

class CChildViewWnd;
class CLayout;
class CListID;
class CMainFrame;

// WorkspaceKind: what a work-space shows. Only the trade work-space has no document.
enum class WorkspaceKind { None, Quotes, Reports, Trade, Web };

// The numbered work-spaces of one main frame with their tabs, one of them shown, and the page that each holds.
class CWorkspaces : public CCmdTarget {
public:
    static constexpr int TRADE_WORKSPACE = 3;

    static constexpr int OPEN_QUIETLY = 2;   // flag for OpenPageUrl: a failure shows no message
    static constexpr int OPEN_UNLISTED = 4;  // flag for OpenPageUrl: the page is not added to the recent pages
    static constexpr int OPEN_BY_ITSELF = IMainFrame::OPEN_BY_ITSELF;
    static constexpr int OPEN_IN_PLAY = 16;  // flag for OpenPageUrl: the automatic play opens the page, and goes on

    explicit CWorkspaces(CMainFrame& frame);

    void OpenAll();
    void OnLoggedIn();
    void OnLoggedOut();
    void ShowLoginState();  // shows the state in work-spaces without a page
    bool SaveModified();    // asks about unsaved pages; false: the user wants to keep one open
    void SaveSilently();    // saves changed pages, as far as this needs no question
    std::vector<CString> SaveBeside();
    void SaveLastPages();
    void OpenLastPages();  // opens the pages that were shown last, with the same symbols
    enum class Changes { Drop, Keep };
    // opens the pages from their files; Changes::Keep leaves those open that have unsaved changes
    void ReopenPages(Changes changes);
    void OnPagesMoved(const Path& from, const Path& to);
    void CloseAll();
    void GiveUpPages();  // closes all pages, as they belong to another user

    // Add makes a work-space, or changes the caption of an existing one. When Remove closes the current one, the quotes
    // are shown.
    void Add(int workspace, WorkspaceKind kind, cstr caption);
    void Remove(int workspace);
    WorkspaceKind GetKind(int workspace) const;

    bool& ShowsSyncState() { return m_documents.m_showsSyncState; }
    int GetCurrent() const { return m_current; }
    bool Switch(int workspace);  // shows another work-space; false: there is none with this number

    // Functions for the pages in the work-spaces. `url` may also be the path of a page file or link file.
    CvelDoc* GetActiveDoc() const { return m_documents.FindDocument(m_current); }
    bool CanOpen(cstr url) const;
    bool OpenPageUrl(cstr url, int flags);
    void NewPage(const CLayout& layout);
    bool ShowsPage() const;
    CMenu MakeHistoryMenu(UINT backOrForward) const;

    // Returns the symbol of the active pane or, while a symbol's menu is open, the symbol of the menu.
    CString GetCurrentSymbol() const;
    CString GetShownSymbol() const;
    CString GetSymbolToHandOn() const;
    // adds the page's symbol to the address, so that the next page shows it, too
    CString WithPageSymbol(cstr url) const;
    CString WithActiveList(cstr symbol) const;
    bool IsQuoteTableActive() const;
    bool ShowSymbol(cstr id);
    void ShowList(const CListID& list);
    bool RunTypedCommand(CString code);
    void OnEscape();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnSwitch(UINT command);
    void OnDigitKey(UINT command);
    void OnTradeWorkspace() { Switch(TRADE_WORKSPACE); }
    void OnWebWorkspace();
    void OnHome();
    void OnOpenHeldBackPage();
    void OnCopyToNewPage();
    void OnUpdateCopyToNewPage(CCmdUI* item);

    CChildViewWnd* GetRootWindow() const;
    bool IsPaneZoomed() const;
    CvelDoc* BringUpDocument(cstr url = {});
    void StoreShownPages();
    CString NameInNotes(int workspace) const;
    void SaveKeptPages();
    void HoldBackPages();
    void AdjustBars(WorkspaceKind left, WorkspaceKind shown);
    void OpenFirstPage();

    CMainFrame& m_frame;
    CvelDocTemplate m_documents;
    std::map<int, WorkspaceKind> m_kinds;
    int m_current = -1, m_lastQuotes = 0;
    CString m_user;  // the user whose pages are shown
    bool m_hasOfferedLastPages = false;
    LastPages m_lastPages;  // pages that are opened when their work-space is first shown
};
