#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

#include <functional>

class CListID;
class CMenu;
class CStockKey;
class CToolMgr;
class CView;
class CWnd;

// Sent by a main frame to all its descendants.
constexpr UINT WM_COLOR_SET_CHANGED = WM_USER + 516;
constexpr UINT WM_FONTS_CHANGED = WM_USER + 521;
constexpr UINT WM_WORKSPACE_LEFT = WM_USER + 526;  // sent when the user leaves a work-space; wParam: its number

// The two pages that can be opened for every symbol
enum class SymbolPage { Technical, Trend };

// A main window, as the pages and panes in it see it.
class IMainFrame {
public:
    virtual CWnd& GetFrameWindow() = 0;
    virtual int GetFrameNo() const = 0;
    virtual CToolMgr* GetToolMgr() = 0;
    virtual CView* GetActiveWorkView() = 0;
    virtual int GetCurWorkspace() const = 0;
    virtual BOOL IsPlainFullScreen() const = 0;

    // Pages and commands
    virtual BOOL ExecuteCommandString(cstr command, int flags) = 0;
    // flag for ExecuteCommandString: the program or a stranger's page opens the page, not the user, so no order form
    // follows it
    static constexpr int OPEN_BY_ITSELF = 8;
    virtual void ExecuteFunction(int function, cstr argument) = 0;

    // ActWhenFree calls `act` and returns its result. If a dialog, a menu or a mouse drag is using the page, it returns
    // TRUE, and calls `act` when that has ended.
    virtual BOOL ActWhenFree(std::function<bool()> act) { return act(); }

    // True while the user is being logged in or out, until the frame has adapted to this. A question asked in that time
    // would hold it up.
    virtual BOOL IsChangingSession() const { return FALSE; }

    // Symbols
    virtual BOOL LookupSymbol(cstr typed, CString& id) = 0;
    virtual void RequestSymbolSearch() = 0;  // makes the next LookupSymbol open the search dialog, whatever was typed
    virtual BOOL OpenSymbolInActiveView(cstr id, BOOL queue) = 0;
    virtual BOOL OpenSymbolPage(cstr id, SymbolPage page) = 0;
    virtual BOOL GetSymbolPageUrl(cstr id, CString& url) = 0;
    virtual void SetSymbolBoxText(cstr text, BOOL focus, BOOL show, int handOn) = 0;
    virtual void AppendSymbolMenu(CMenu& menu, CStockKey* symbol) = 0;

    // Shows `list`, the active pane's symbol list, in the list boxes of the tool bars. `mode` is the pane's window
    // type.
    virtual void SetDockGridsList(int mode, const CListID* list) = 0;

protected:
    ~IMainFrame() = default;
};

// Returns the main frame that holds or owns a window or, without a window, the one used last. Null when there is none.
IMainFrame* GetMainFrame(CWnd* window = nullptr);
