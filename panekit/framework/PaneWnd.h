#pragma once

#include "panekit/framework/PageView.h"
#include "panekit/framework/PaneData.h"
#include "panekit/framework/PaneMessages.h"
#include "platform/windows/Wnd.h"

class CColorSet;
class CMenu;
class CStockKey;
class CStockList;
class CToolMgr;
class CToolPaneBase;
class IPrintable;
struct PrintedTable;

// The window of one window type in one tab. It gets the events of the stock manager (WM_QUOTE_EVENT ...) from
// WM_CREATE to WM_DESTROY. The base runs the font commands and the settings sheet.
// Whatever needs a frame, a page or a main frame does nothing without one.
class CPaneWnd : public CWnd {
public:
    enum class DefaultButtons { Hidden, Shown };

    // Creates the window hidden, with the window type of `tab`.
    BOOL Create(CWnd* parent, const CRect& rect, std::shared_ptr<CPaneData> tab);

    // Called when the tab is first shown; overrides fill the window, then call the base, which sets IsReady.
    virtual void InitialUpdate();
    virtual void SetTabActive(BOOL /*active*/) {}  // called when a ready pane's tab was shown or hidden
    virtual void OnViewVisible(BOOL /*shown*/) {}  // called when the page of a ready pane was shown or hidden
    virtual BOOL PrepareClose();
    // The page's way back leads through the active pane first: see CChildViewWnd::CanGoBack.
    virtual BOOL CanGoBack() const { return FALSE; }
    virtual void GoBack() {}
    bool IsReady() const { return m_isReady && !m_isClosing; }
    bool IsVisibleTab() const { return (GetStyle() & WS_VISIBLE) != 0; }

    // The window type and its settings. Both are set before WM_CREATE. Only an unassigned window has no settings.
    int GetMode() const { return m_mode; }
    CPaneData* GetPaneData() const { return m_tab.get(); }
    CModeData* GetModeData(int mode) const { return m_tab ? m_tab->GetModeData(mode) : nullptr; }
    CModeData* GetActiveModeData() const { return GetModeData(m_mode); }
    template <class Data>
    Data& GetSettings() const
    {
        return static_cast<Data&>(*GetModeData(Data::MODE));
    }
    virtual BOOL CanOpenSettings(BOOL hasSettings) const { return hasSettings; }
    // Shows the settings sheet. After OK, passes the edited copy to ApplyModeData and marks the page as modified. The
    // window may be gone on return.
    void EditSettings(int firstPage = 0, DefaultButtons buttons = DefaultButtons::Shown);
    // Copies `edited` into the settings and repaints. Overrides first compare `edited` with the old settings, then call
    // the base, then rebuild what depends on the changes.
    virtual void ApplyModeData(CModeData* edited);
    virtual void OnFontChanged() { Invalidate(); }
    virtual void OnColorSetChanged() { Invalidate(); }
    CColorSet& GetColorSet() const;

    // Symbol and list
    virtual BOOL GetSymbol(CString& id) const;  // the symbol in the settings
    virtual CStockList* GetStockList() const { return nullptr; }
    virtual BOOL GetListName(CString& text) const;  // the pane's list as CListID::ToString writes it
    // TRUE: the pane can show this symbol, and is not locked to another one.
    virtual BOOL AcceptsSymbol(cstr id) const;
    BOOL GetSymbolTitle(CString& title) const;  // "symbol|list"

    // Titles
    virtual void GetDefaultTitle(CString& title, BOOL longForm) const;  // the name of the window type
    CString GetTabTitle(BOOL longForm) const;  // the user's name for the tab, or else GetDefaultTitle

    // OnSyncCommand and the functions below are offered each key and command before the page uses it. TRUE: the pane
    // has used it.
    virtual int OnSyncCommand(int /*key*/) { return 0; }
    virtual BOOL RunKeyText(CString& /*code*/) { return FALSE; }
    virtual BOOL RunKeyCode(UINT key, BOOL& passOn);
    virtual BOOL CopyToClipboard() { return FALSE; }

    // Returns the rows to print when this pane is printed alone, or with other tables. Null: the pane is no table, and
    // is printed as a picture. Called while the colours are those for paper.
    virtual std::unique_ptr<PrintedTable> PreparePrint();
    // MakePrintout returns the sheets of a pane that lays them out itself when it is printed alone; null: it does not.
    virtual std::shared_ptr<IPrintable> MakePrintout() { return nullptr; }

    // The chart that the drawing tools work in; null: none.
    virtual CToolPaneBase* GetToolChild() const { return nullptr; }
    virtual void ActivateDrawTools(BOOL active);
    // TRUE: the pane uses the typed character itself; FALSE: it goes to the symbol box
    virtual BOOL WantsToolKeys(MSG* /*message*/) { return FALSE; }
    CToolMgr* GetToolMgr();

    CPaneFrame* GetPaneFrame() const;
    virtual IPageView* GetPageViewWnd() const;
    PageState GetPageState() const;
    CPaneWnd* GetActivePaneWnd() const;  // the active pane of the page
    bool IsPageLocked() const { return GetPageState().isLocked; }
    bool IsMultiPane() const { return GetPageState().paneCount > 1; }

    // Telling frame and page
    void ActivateFrame();
    void RefreshActiveFrame();  // passes a changed list on to the frame and, in a MultiSync pane, to the other tabs
    void RefreshFrameTabs();    // shows a changed title on the pane's tab
    void SetPageModified(int level, BOOL updateTitles = TRUE, BOOL force = FALSE);
    void BroadcastSymbol(cstr id = {});  // shows `id`, or else the pane's own symbol, in all panes that follow this one
    void BroadcastSymbolList();
    void SetPageSymbol(cstr id, BOOL openLinked, BOOL broadcast, cstr sendText = {}, int editFlag = -1);
    void OpenLink(int function, cstr symbol);

    // Shows the menu, after adding the entry for system pages and calling AdjustContextMenu. The choice arrives as
    // WM_COMMAND.
    void ShowContextMenu(CMenu& menu, CPoint screenPoint);
    virtual void AdjustContextMenu(CMenu* /*menu*/) {}
    static void AppendAlertMenuItem(CMenu& menu);
    void HandleMenuCommand(UINT command, CStockKey* symbol);  // runs a command chosen from a symbol's menu

    BOOL PreTranslateMessage(MSG* message) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    // The Paint functions are called in this order. The device context starts with the font of the settings and the
    // colours of the style.
    virtual void PaintBackground(CDC* dc);  // must fill the whole window, or the previous picture shows through
    virtual void PaintContent(CDC*) {}
    virtual void PaintOverlay(CDC*) {}

    // Called for WM_SHOW_SYMBOL and WM_SHOW_LIST. TRUE: the pane has accepted the symbol or list.
    virtual BOOL OnSymbolSync(cstr /*symbol*/) { return FALSE; }
    virtual BOOL OnListSync(const CListID& /*list*/, cstr /*extra*/) { return FALSE; }

    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDestroy();
    void OnPaint();
    void OnCancelMode();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);  // shows a menu with the entries that all panes have

private:
    LRESULT OnShowSymbol(WPARAM symbol, LPARAM);
    LRESULT OnShowList(WPARAM list, LPARAM extra);
    void OnFontsChanged();
    void OnFontSize(UINT command);
    void OnUpdateFontSize(CCmdUI* item);
    void OnSettings() { EditSettings(); }
    void OnUpdateSettings(CCmdUI* item);
    void OnSystemPageSettings();
    void OnDefaultFonts();
    void OnOpenSymbolPage(UINT command);
    void OnUpdateOpenSymbolPage(CCmdUI* item);

    bool IsRotating() const;  // the pane's frame or its page rotates

    std::shared_ptr<CPaneData> m_tab;
    int m_mode = PaneMode::Unassigned;
    bool m_isReady = false;
    bool m_isClosing = false;
};
