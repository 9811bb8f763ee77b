#pragma once

#include "pages/view/SyncDlg.h"

class CListID;
class CPageData;
class CPageSplitWnd;
class CPageViewWnd;

// Carries a symbol or a list from one pane of a page view to those that follow it: the panes of its group, the other
// pages of a set that shows one symbol, or the panes that a page's rules name.
class CSymbolSync : public CCmdTarget {
public:
    explicit CSymbolSync(CPageViewWnd& view);

    // Functions for symbols from outside the page, which go to the active pane and those that follow it
    bool ReachesSymbolPane() const;  // true when the active pane or its group can show a symbol
    CString GetShownSymbol() const;  // symbol of the active pane, else of those that follow it
    // Forgets the symbol that the active pane has given to others, unless the pane belongs to a group. Call this before
    // another pane becomes active.
    void OnLeavePane();
    bool ShowSymbol(cstr symbol);
    bool ShowList(const CListID& list, cstr extra);

    // Functions for symbols and lists from a pane, which go to the panes that follow it
    void SpreadPickedSymbol(const CWnd* source, cstr symbol);
    void SpreadSymbol(const CWnd* source, int syncId, cstr symbol, const CListID* list = nullptr);
    void SpreadList(const CWnd* source, int syncId, const CListID& list);
    // shows the symbol in the panes that the page's rules name; false: the page has no rules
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
    bool m_isSpreading = false;  // true while a symbol is handed on, so that the panes which announce it are ignored

    // The pane that last gave a symbol to others, and that symbol. Panes that show lists do not keep it themselves.
    HWND m_chooser = nullptr;
    CString m_chosen;
};
