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

    // From outside, for the active pane and its followers
    bool ReachesSymbolPane() const;  // false: none of its panes would change
    CString GetShownSymbol() const;  // the active pane's, or what was chosen in it, or what its followers show
    void OnLeavePane();              // forgets a symbol that only this pane showed
    bool ShowSymbol(cstr symbol);
    bool ShowList(const CListID& list, cstr extra);

    // From a pane, for its followers
    void SpreadPickedSymbol(const CWnd* source, cstr symbol);
    void SpreadSymbol(const CWnd* source, int syncId, cstr symbol, const CListID* list = nullptr);
    void SpreadList(const CWnd* source, int syncId, const CListID& list);
    bool ApplyRulesToSymbol(cstr symbol);  // false: the page has no rules
    bool OpenSymbolPage(cstr symbol);      // false: this page takes any symbol

    bool ShowsState() const;
    UINT GetPickCursor() const;  // 0 unless the user is picking panes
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
    bool m_isSpreading = false;  // followers that announce their new symbol are not followed in turn

    // The last symbol that a pane gave to others: lists do not keep it, and not every follower can show it.
    HWND m_chooser = nullptr;
    CString m_chosen;
};
