#pragma once

#include "app/symbols/SymbolChange.h"
#include "platform/core/Types.h"

class CListID;
class CPaneFrame;
class CWnd;

// Modified: values for how much the user has changed on a page.
namespace Modified {
enum : int {
    View = 1,      // what the page shows, such as symbol, list or tab
    Settings = 2,  // settings that the user would miss if they were lost
};
}

// PageState: facts about a page that its panes need.
struct PageState {
    bool isSystem = false;
    bool isLocked = false;
    bool isRotating = false;                             // the pages of the set are shown in turn by a timer
    SymbolChange::By openedBy = SymbolChange::By::User;  // while the page is being opened: who opens it
    bool isWarrantPage = false;
    bool isSplitPage = false;  // the page is shown beside the main frame's work-space
    bool isZoomed = false;     // a single pane fills the page
    bool syncsSymbol = false;  // all pages of the set follow one symbol
    bool showsSyncState = false;
    bool showsCrossLine = true;
    bool hasOrderForm = false;  // the page has an order form, which takes over prices clicked in the page
    int paneCount = 1;
};

// The window that contains the pane frames. They find it among their parent windows.
class IPageView {
public:
    virtual CWnd& GetViewWindow() = 0;  // the window that gets WM_SHOW_SYMBOL and WM_SHOW_LIST
    virtual PageState GetPageState() const = 0;
    virtual void SetPageModified(int level, BOOL updateTitles, BOOL force) = 0;

    // Frames
    virtual CPaneFrame* GetActivePaneFrame() const = 0;
    virtual BOOL ActivateWindowFrame(CWnd* frameOrWindowInIt) = 0;
    // returns false, and tells the user, if there is no room for `count` more tabs
    virtual bool CheckRoomForTabs(int count) = 0;
    virtual void OnPaneFrameDestroyed(CPaneFrame* frame) = 0;
    // Returns the mouse cursor while the user picks the panes of a symbol group; otherwise 0.
    virtual UINT GetSyncPickCursor() const = 0;

    // Symbols and lists
    virtual CString GetSyncedSymbol() const = 0;  // returns the last symbol sent to all pages of the set; may be empty
    // Called when the user has chosen the symbol `id` in the pane `source`. Shows it in the tool bar and, with
    // `broadcast`, in the panes that follow.
    virtual void SetSymbolFromPane(cstr id, CWnd* source, BOOL openLinked, BOOL broadcast, cstr sendText,
                                   int editFlag) = 0;
    // If this page shows only certain symbols, opens the page that suits `id`. FALSE: nothing was opened.
    virtual BOOL OpenSymbolPage(cstr id, cstr listText) = 0;
    // Called when the user has chosen something in a pane. A page that turns by itself then stays for a whole interval,
    // and the order bar takes the page's symbol.
    virtual void TakeChoice() = 0;
    // Shows the page's symbol in the tool bar and the order bar, after the running message was handled.
    virtual void TellBarsSoon() = 0;
    // Shows the new symbol of the pane `source` in the other panes of its group, and on other pages that follow.
    virtual void SyncSymbolToGroup(CWnd* source, int syncId, cstr id) = 0;
    virtual void SyncListToGroup(CWnd* source, int syncId, const CListID& list) = 0;
    virtual void NotifyFrameOfList(int mode, const CListID* list) = 0;

protected:
    ~IPageView() = default;
};
