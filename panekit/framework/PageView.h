#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CListID;
class CPaneFrame;
class CWnd;

// How much of a page has changed.
namespace Modified {
enum : int {
    View = 1,      // symbol, list, position
    Settings = 2,  // changes that the user would miss
};
}

// PageState: facts about a page that its panes need.
struct PageState {
    bool isSystem = false;
    bool isLocked = false;
    bool isRotating = false;     // the page set turns its pages by itself
    bool comesByItself = false;  // the user has not asked for what is shown just now
    bool isWarrantPage = false;
    bool isSplitPage = false;  // the view that the main frame shows beside its work-space
    bool isZoomed = false;     // a single pane fills the page
    bool syncsSymbol = false;  // all pages of the set follow one symbol
    bool showsSyncState = false;
    bool showsCrossLine = true;
    bool hasOrderForm = false;  // the page has an order form, which takes the prices clicked in the page
    int paneCount = 1;
};

// The window that hosts pane frames. They find it among their ancestors.
class IPageView {
public:
    virtual CWnd& GetViewWindow() = 0;  // takes WM_SHOW_SYMBOL and WM_SHOW_LIST
    virtual PageState GetPageState() const = 0;
    virtual void SetPageModified(int level, BOOL updateTitles, BOOL force) = 0;

    // Frames
    virtual CPaneFrame* GetActivePaneFrame() const = 0;
    virtual BOOL ActivateWindowFrame(CWnd* frameOrWindowInIt) = 0;
    virtual bool CheckRoomForTabs(int count) = 0;  // tells the user when the page set has none
    virtual void OnPaneFrameDestroyed(CPaneFrame* frame) = 0;
    virtual UINT GetSyncPickCursor() const = 0;  // 0 unless the user is picking the panes of a group

    // Symbols and lists
    virtual CString GetSyncedSymbol() const = 0;  // the last symbol that all pages followed; may be empty
    // The user picked a symbol in a pane.
    virtual void SetSymbolFromPane(cstr id, CWnd* source, BOOL openLinked, BOOL broadcast, cstr sendText,
                                   int editFlag) = 0;
    // TRUE: this page is made for one kind of symbol, and the one that suits the symbol has been asked for.
    virtual BOOL OpenSymbolPage(cstr id, cstr listText) = 0;
    // Called after a choice of the user: a page that turns by itself stays for a whole interval, and orders go on with
    // the chosen symbol.
    virtual void TakeChoice() = 0;
    virtual void TellBarsSoon() = 0;  // tells the bars on which symbol the page stands; SetPageModified does so too
    // A pane changed its own symbol: for the other pages, and for its group in this one.
    virtual void SyncSymbolToGroup(CWnd* source, int syncId, cstr id) = 0;
    virtual void SyncListToGroup(CWnd* source, int syncId, const CListID& list) = 0;
    virtual void NotifyFrameOfList(int mode, const CListID* list) = 0;

protected:
    ~IPageView() = default;
};
