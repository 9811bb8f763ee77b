#pragma once

#include "pages/view/SyncDlg.h"

class CListID;
class CPageData;
class CPageSplitWnd;
class CPageViewWnd;

// CSymbolSync: shows a symbol or list that was chosen in one pane in all panes that follow it, such as those of its
// group.
class CSymbolSync : public CCmdTarget {
public:
    explicit CSymbolSync(CPageViewWnd& view);

    // Functions for symbols from outside the page, which go to the active pane and those that follow it
    bool ReachesSymbolPane() const;  // true when the active pane or its group can show a symbol
    CString GetShownSymbol() const;  // symbol of the active pane, else of those that follow it
    // Forgets which symbol was chosen in the active pane, unless the pane belongs to a group. Call this before another
    // pane becomes active.
    void OnLeavePane();
    bool ShowSymbol(cstr symbol);
    bool ShowList(const CListID& list, cstr extra);

    // Functions for symbols and lists from a pane, which go to the panes that follow it
    void SpreadPickedSymbol(const CWnd* source, cstr symbol);
    void SpreadSymbol(const CWnd* source, int syncId, cstr symbol, const CListID* list = nullptr);
    void SpreadList(const CWnd* source, int syncId, const CListID& list);
    // shows the symbol in the panes that the page's Content names for it; false: it names none
    bool ApplyRulesToSymbol(cstr symbol);
    // If this is a built-in page for one kind of symbol, opens the page that suits `symbol`. False for any other page.
    bool OpenSymbolPage(cstr symbol);

    bool ShowsState() const;
    UINT GetPickCursor() const;  // returns the cursor that is shown while the user is picking panes, else 0
    void EndPicking() { m_dialog.Finish(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnSetSync();
    void OnLeaveSync();
    void OnShowState();
    void OnSyncPages();
    void OnUpdateCommand(CCmdUI* item);

    CPageSplitWnd& Split() const;
    int GetActiveSyncID() const;
    bool& StateSwitch() const;
    void FollowOnOtherPage(const CPageData& page, cstr symbol, const CListID* list);
    bool ApplyRulesToList(const CListID& list, cstr extra);
    void JoinGroup(CPaneFrame& frame, int syncId);
    void OnGroupsChanged();

    CPageViewWnd& m_view;
    CSyncDlg m_dialog;
    // true while a symbol is being sent to other panes, whose own reports about it are ignored
    bool m_isSpreading = false;

    // m_chooser: the pane in which a symbol was last chosen for other panes; m_chosen: this symbol.
    HWND m_chooser = nullptr;
    CString m_chosen;
};
