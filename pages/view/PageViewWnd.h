#pragma once

#include "app/symbols/SymbolChange.h"
#include "pages/model/MultiPageData.h"
#include "pages/view/ChildViewWnd.h"
#include "panekit/framework/PageView.h"

class CPageOptions;
class CPageSplitWnd;
class CPageTabs;
class CPaneEditor;
class CPaneWnd;
class CSymbolSync;

// Shows a page set: the tabs of its pages at the left, and the panes of the active page. A page gets its windows when
// it is first shown. Commands go to the active pane, then to the view, then to its parts.
class CPageViewWnd : public CChildViewWnd, public IPageView {
public:
    CPageViewWnd();
    ~CPageViewWnd() override;

    // Pages
    CMultiPageData& GetPages() const { return *m_pages; }
    CPageData* GetActivePageData() const { return m_pages->GetActivePage(); }
    CPageSplitWnd* GetActivePageSplit() const { return m_shown; }
    // Returns the window that shows the page; null until it has been shown.
    CPageSplitWnd* FindPageSplit(const CPageData* page) const;
    // shows the active page and all tabs, after any change of the set's pages
    void ShowActivePage();

    // The panes of the active page. GetPaneFrameAt returns null when there is no such pane.
    int GetPaneFrameCount() const;
    CPaneFrame* GetPaneFrameAt(int index) const;
    CPaneWnd* GetActivePaneWnd() const;

    bool IsPaneZoomed() const;
    bool IsEditable() const { return !m_pages->System && !m_pages->Lock; }
    bool IsPlainFullScreen() const;
    void UpdateLayout();
    bool CheckRoomForTabs(int count) override;
    // tells the order form which symbol the page shows, and who has changed it
    void LetOrdersFollow(SymbolChange::By by);

    // Overrides of CChildViewWnd
    void InitialUpdate() override;
    void OnViewShown(BOOL shown) override;
    void ReleaseDocumentData() override;
    BOOL GetCurrentSymbol(CString& id) const override;
    CString GetShownSymbol() const override;
    BOOL GetCurrentListText(CString& list) const override;
    BOOL CanTakeSymbol(cstr id) const override;
    BOOL CanGoBack() const override;
    void GoBack() override;
    CString GetPlace() const override;
    void ReturnToPlace(cstr place) override;
    BOOL PreviewKey(UINT key) override;
    BOOL HandleTypedCode(CString& code) override;
    BOOL HandleKey(UINT key) override;

    // Overrides of IPageView
    CWnd& GetViewWindow() override { return *this; }
    PageState GetPageState() const override;
    void SetPageModified(int level, BOOL updateTitles = TRUE, BOOL force = FALSE) override;
    CPaneFrame* GetActivePaneFrame() const override;
    BOOL ActivateWindowFrame(CWnd* window) override;
    void OnPaneFrameDestroyed(CPaneFrame*) override {}
    UINT GetSyncPickCursor() const override;
    CString GetSyncedSymbol() const override { return m_pages->syncedSymbol; }
    void SetSymbolFromPane(cstr id, CWnd* source, BOOL openLinked, BOOL broadcast, cstr sendText,
                           int editFlag) override;
    BOOL OpenSymbolPage(cstr id, cstr listText) override;
    void TakeChoice() override;
    void TellBarsSoon() override;
    void SyncSymbolToGroup(CWnd* source, int syncId, cstr id) override;
    void SyncListToGroup(CWnd* source, int syncId, const CListID& list) override;
    void NotifyFrameOfList(int mode, const CListID* list) override;

    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate();
    void OnDestroy();

private:
    void RestartIntervals();  // begins anew to count the time after which pages, tabs and panes turn by themselves
    // Restarts the intervals when the user picks a symbol, so that the page stays for a whole interval.
    void KeepPicked();

    void OnPaint();
    void OnSetFocus();
    void OnTimer(UINT_PTR id);
    void OnColorSetChanged() { Invalidate(); }
    LRESULT OnTabChosen(WPARAM index, LPARAM);
    LRESULT OnTabMenu(WPARAM screenPoint, LPARAM);
    LRESULT OnSymbolMessage(WPARAM symbol, LPARAM);
    LRESULT OnListMessage(WPARAM list, LPARAM extra);
    LRESULT OnSymbolToAllPanes(WPARAM symbol, LPARAM by);

    CRect GetPanesRect() const;

    std::shared_ptr<CMultiPageData> m_pages;
    std::vector<std::unique_ptr<CPageSplitWnd>> m_splits;
    CPageSplitWnd* m_shown = nullptr;
    bool m_isReleased = false;  // true: the document shows another page now, and changes on this one no longer count

    std::unique_ptr<CPageTabs> m_tabs;
    std::unique_ptr<CPageOptions> m_options;
    std::unique_ptr<CPaneEditor> m_editor;
    std::unique_ptr<CSymbolSync> m_sync;
};
